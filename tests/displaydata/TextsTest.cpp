#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"
#include "tests/displaydata/Data.h"

#include <gtest/gtest.h>

#include <regex>

namespace Kesk::Tests {

// Every "$Group.Name$" in the sources and the data, with a file that uses it.
static std::map<std::string, std::string> FindKeys() {
    static const std::set<std::string> kinds = {".cpp", ".h", ".xml", ".layout", ".looknfeel"};
    static const std::regex key(R"(\$[A-Za-z]\w*(\.\w+)+\$)");
    std::map<std::string, std::string> keys;
    std::filesystem::recursive_directory_iterator entry(SourceFolder());
    for (; entry != std::filesystem::recursive_directory_iterator(); ++entry) {
        std::string name = entry->path().filename().string();
        if (name.starts_with(".") || name == "tests" || name == "build" || name == "run")
            entry.disable_recursion_pending();
        else if (kinds.contains(entry->path().extension().string())) {
            std::string text = ReadFile(entry->path());
            for (std::sregex_iterator found(text.begin(), text.end(), key), end; found != end; ++found)
                if (!found->str().starts_with("$Runtime."))
                    keys.emplace(found->str(), entry->path().lexically_relative(SourceFolder()).string());
        }
    }
    return keys;
}

TEST(Texts, EveryKeyHasOneInEachLanguage) {
    DataFolder data;
    auto keys = FindKeys();
    EXPECT_TRUE(keys.contains("$Npc.Murkle$"));
    for (const wchar_t* language : {L"English", L"Korean"}) {
        Config::ConfigInstance().Set(L"Locale", L"Language", language);
        Locale::Translator translator;
        std::string missing;
        for (const auto& [key, file] : keys)
            if (std::wstring text = StringUtil::FromUtf8(key); translator.Translate(text) == text)
                missing += key + " in " + file + "\n";
        EXPECT_TRUE(missing.empty()) << StringUtil::ToUtf8(language) << " texts are missing:\n" << missing;
    }
}

}

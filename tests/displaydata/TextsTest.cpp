#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"
#include "tests/displaydata/Data.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

TEST(Texts, EveryKeyHasOneInEachLanguage) {
    DataFolder data;
    auto keys = FindInSources(R"(\$[A-Za-z]\w*(\.\w+)+\$)");
    std::erase_if(keys, [](const auto& key) { return key.first.starts_with("$Runtime."); });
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

/*
 * Collects the text keys that the sources use and checks that English and Korean have a text for
 * each. Some keys are written out in full, while others are put together from the short names
 * passed to message calls or given to state icons. The source file is kept with its key, so that a
 * failure tells where the text is needed.
 */
#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"
#include "tests/displaydata/Data.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

TEST(Texts, EveryKeyHasOneInEachLanguage) {
    DataFolder data;
    auto keys = FindInSources(R"(\$[A-Za-z]\w*(\.\w+)+\$)");
    std::erase_if(keys, [](const auto& key) { return key.first.starts_with("$Runtime."); });
    // The match ends just before the closing quote, so the last quote in it is the one that opens
    // the CommandLine value.
    for (const auto& [line, file] : FindInSources(R"re(Group="\w+" CommandLine="\w+(?="| pressed"))re"))
        keys.erase("$Key." + line.substr(line.rfind('"') + 1) + '$'); // a stage fills in its key
    for (auto& [call, file] :
        FindInSources(R"call(\b(notices\.Box|Message|SystemChatText|LabelText)\(L"\w+"[,)])call")) {
        size_t name = call.find('"') + 1;
        std::string group = call.starts_with("SystemChat") ? "$UI.Global.SystemChat."
                            : call.starts_with("Label")    ? "$UI.Global.Label."
                                                           : "$UI.Global.MessageBox.";
        // Here the match includes the closing quote: Message(L"NotEnoughMoney") gives
        // $UI.Global.MessageBox.NotEnoughMoney$.
        keys.emplace(group + call.substr(name, call.rfind('"') - name) + '$', file);
    }
    for (const auto& [look, file] : FindInSources(R"re(Name="\w+" IconName="Mirvo/state)re"))
        keys.emplace("$State." + look.substr(6, look.find('"', 6) - 6) + '$', file);
    // One known key for each way of collecting. Without them, a pattern that no longer matches
    // would leave fewer keys to check and the test would still pass.
    EXPECT_TRUE(keys.contains("$Npc.Murkle$") && keys.contains("$State.Might$") &&
                keys.contains("$UI.Global.MessageBox.NotEnoughMoney$"));
    for (const wchar_t* language : {L"English", L"Korean"}) {
        Config::ConfigInstance().Set(L"Locale", L"Language", language);
        Locale::Translator translator;
        std::string missing;
        // Translate gives back an unknown key unchanged, which is how a missing text is noticed.
        for (const auto& [key, file] : keys)
            if (std::wstring text = StringUtil::FromUtf8(key); translator.Translate(text) == text)
                missing += key + " in " + file + "\n";
        EXPECT_TRUE(missing.empty()) << StringUtil::ToUtf8(language) << " texts are missing:\n" << missing;
    }
}

}

#include "gui/clientlogic/ChatRules.h"

#include "net/protocol/stage/Party.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using ChatRulesTest = Tests::StateTest;

TEST_F(ChatRulesTest, WhatIsSaidGoesOutOnceAndNotTooOften) {
    Enter();
    auto said = [this](const std::wstring& text, Constants::ChatTypes type = Constants::NormalChat) {
        state.chat.Say(text, type);
        std::wstring sent;
        for (const auto& chat : server.Take<ToServer::Chat>()) sent += Format(L"%d %s;", chat.chattype, chat.message);
        return sent;
    };
    EXPECT_EQ(said(L""), L"");
    EXPECT_EQ(said(L"hello", Constants::TeamChat), Format(L"%d hello;", Constants::TeamChat));
    EXPECT_EQ(said(L"/nonsense"), L"");
    int refused = 0;
    for (int again = 0; again < 20; ++again) refused += said(L"buy").empty();
    EXPECT_GT(refused, 0);
    EXPECT_EQ(lines.back(), LabelText(L"NotUseChat"));
    state.Update(9);
    EXPECT_EQ(said(L"again"), L"");
    state.Update(2);
    EXPECT_NE(said(L"again"), L"") << "after ten seconds";
}

}

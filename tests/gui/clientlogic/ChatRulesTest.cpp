/*
 * Plays a user who talks, against a fake server, and checks what leaves the client and what it
 * shows. The tests act on the chat or the notices of the state and then read the messages the
 * server has got, or the signals that were raised. Take empties the server's list, so a check sees
 * just what was sent since the one before.
 */
#include "gui/clientlogic/ChatRules.h"

#include "net/protocol/stage/Party.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using ChatRulesTest = Tests::StateTest;

TEST_F(ChatRulesTest, WhatIsSaidGoesOutOnceAndNotTooOften) {
    Enter();
    // Joins whatever one call sends, so a text sent twice gives two entries and fails like one not
    // sent.
    auto said = [this](const std::wstring& text, Constants::ChatTypes type = Constants::NormalChat) {
        state.chat.Say(text, type);
        std::wstring sent;
        for (const auto& chat : server.Take<ToServer::Chat>()) sent += Format(L"%d %s;", chat.chattype, chat.message);
        return sent;
    };
    EXPECT_EQ(said(L""), L"");
    EXPECT_EQ(said(L"hello", Constants::TeamChat), Format(L"%d hello;", Constants::TeamChat));
    EXPECT_EQ(said(L"/nonsense"), L"");
    // Words after an emote's command are dropped, and its key goes out instead of the translated
    // text.
    for (const wchar_t* more : {L"", L" everybody"})
        EXPECT_EQ(said(L'/' + Locale::LocalizeText(L"$Emote.Cheer$") + more),
            Format(L"%d $Emote.Cheer$;", Constants::EmoteChat));
    int refused = 0;
    // No time passes in this loop. It asks that some of the twenty repeats are refused, not which
    // is the first.
    for (int again = 0; again < 20; ++again) refused += said(L"buy").empty();
    EXPECT_GT(refused, 0);
    EXPECT_EQ(lines.back(), LabelText(L"NotUseChat"));
    state.chat.SetIconVisible(ChatRules::CinemaIcon, true);
    EXPECT_EQ(server.Take<ToServer::Chat>().size(), 1u) << "others see at once that he watches a film";
    // 9 seconds lie within the block and 9 + 2 = 11 beyond it. The refused try at 9 does not begin
    // the wait anew, or the one at 11 would fail too.
    state.Update(9);
    EXPECT_EQ(said(L"again"), L"");
    state.Update(2);
    EXPECT_NE(said(L"again"), L"") << "after ten seconds";
}

// Other clients read them.
TEST_F(ChatRulesTest, AnIconIsShownAndHiddenByAnAgreedWord) {
    Enter();
    for (auto [icon, shown, word] : {std::tuple(ChatRules::CinemaIcon, true, L"cinema::show"),
             {ChatRules::CinemaIcon, false, L"cinema::unshow"}, {ChatRules::RemoteShopIcon, true, L"remoteshop::show"},
             {ChatRules::RemoteShopIcon, false, L"remoteshop::unshow"}}) {
        state.chat.SetIconVisible(icon, shown);
        EXPECT_EQ(server.Take<ToServer::Chat>().at(0).message, word);
        EXPECT_EQ(ChatRules::ParseIconCommand(word), std::pair(icon, shown));
        // TellIcon repeats the present state without changing it, so a hidden icon is answered
        // with its unshow word.
        state.chat.TellIcon(icon);
        EXPECT_EQ(server.Take<ToServer::Chat>().at(0).message, word) << "also when another one's is answered";
    }
}

TEST_F(ChatRulesTest, AMessageIsWrittenShownAndHeard) {
    std::wstring told;
    auto written = state.notices.line.Connect([&](const ChatLine& line) { told += Format(L"line %d ", line.type); });
    auto shown = state.notices.message.Connect([&](int kind, auto&) { told += Format(L"message %d ", kind); });
    auto heard = state.notices.sound.Connect([&](const std::wstring& sound) { told += sound; });
    // The three signals append to one string, so their order counts as well: line, message, sound.
    for (const auto& [tell, wanted] : std::initializer_list<std::pair<std::function<void()>, std::wstring>>{
             {[&] { state.notices.SystemMessage(L"Rain"); },
                 Format(L"line %d message 1 SystemMessage", Constants::SystemInfoChat)},
             {[&] { state.notices.ServerMessage(L"Rain"); },
                 Format(L"line %d message 0 ServerMessage", Constants::SystemChat)},
             {[&] { state.notices.ServerMessage(L"Rain", false); },
                 Format(L"line %d message 0 ", Constants::SystemChat)}}) {
        told.clear();
        tell();
        EXPECT_EQ(told, wanted);
    }
}

}

/*
 * Takes what the player types in a stage and sends it on: a command to its handler, words for
 * party or guild to the community, the rest to state.chat. The line opens by Enter, Tab, a click
 * on the chat window or a whisper started in the messenger, and SendChat closes it. One line leads
 * to the next through `address`, which sending fills and OnEnter opens with, while `begun` tells
 * OnChange what it may strip. Talk that comes in from messenger, party and guild is turned into
 * chat lines here too.
 */
#include "gui/stageguimodule/talk/CChattingEditDlg.h"

#include "displaydata/DisplayDatabase.h"
#include "displaydata/ForbiddenWords.h"
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/item/PlayerStore.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Constants;

CChattingEditDlg::CChattingEditDlg(StageGUIBase& gui, CChattingDlg& chat)
    : StageDialog(gui, L"ChattingEdit",
          {
              {L"", On::Tab, [this] { OnTab(); }},
              {L"", On::Escape, [this] { Hide(); }},
              {L"", On::Change, [this] { OnChange(); }},
              {L"", On::Blur, [this] { OnBlur(); }},
          },
          chat.GetRoot()),
      chat(chat), commands([this](const ChatLine& line) { state.notices.line(line); }) {
    input.replyTarget = &state.session.hero.replyTarget;
    chat.At(L"/EditBoxArea").Bind(On::Click, [this] { Open(); });
    Hear(gui.commands[L"Enter"], [this](const auto&) { OnEnter(); });
    Hear(gui.commands[L"Tab"], [this](const auto&) {
        if (!state.place.IsPvp() && !IsTyping()) Open();
    });
    Hear(state.match.began, [this] {
        if (IsVisible()) Hide(); // the player needs the keys now
    });
    Hear(state.mission.cinema, [this](bool on) {
        // The flag is taken only when a cinema ends, so its start can't clear what OnBlur has set.
        // Visibility is tested last: the flag is used up even if the line was closed meanwhile.
        if (!on && std::exchange(isInterrupted, false) && IsVisible()) input.Activate();
    });
    AddCommands();
    HearCommunity();
}

void CChattingEditDlg::AddCommands() {
    // Falls back on the GUI's own command signals. A name that has none gives false.
    commands.others = [this](const std::wstring& name, const std::wstring& argument) {
        auto* signal = Find(gui.commands, name);
        return signal && (*signal)(argument);
    };
    auto& handlers = commands.handlers;
    for (auto [name, type] : {std::pair(L"TradeBuy", TradeBuyChat), {L"TradeSell", TradeSellChat}})
        handlers[name] = [this, type](const std::wstring& text) {
            // Trade talk belongs to squares: elsewhere the words are dropped here, as Voices drops
            // such lines on arrival.
            if (state.place.IsSquare()) state.chat.Say(MirvoBase::ReplaceForbiddenWords(text), type);
        };
    handlers[L"Guild"] = [this](const std::wstring& text) {
        if (text.empty()) return;
        IGuildGUI& guild = GetGuild();
        if (!guild.HasGuild()) return state.notices.Chat(GuildChat, SystemChatText(L"Guild_NotJoinedGuild"));
        // SendChat empties the address before it runs the command, so what is set here lasts for
        // the next line.
        if (guild.SendGuildChat(text)) address = L"@ ";
        else commands.TellUnsent(GuildChat);
    };
    handlers[L"Invite"] = [this](const std::wstring& name) {
        if (state.place.IsSquare() && !name.empty()) gui.ProcessCommand(L"InviteParty " + name);
    };
    handlers[L"Emotion"] = [this](const auto&) {
        std::wstring list;
        for (const auto& emote : MirvoBase::DisplayDatabase::Instance().EmoticonChatTable)
            list += (list.empty() ? L"/" : L", /") + Locale::LocalizeText(emote.Command);
        state.notices.Chat(SystemInfoChat, Locale::LocalizeText(L"$Chat.Emotes$\n") + list);
    };
}

void CChattingEditDlg::HearCommunity() {
    Hear(GetMessenger().systemLine, [this](const auto& text) { state.notices.Chat(SystemInfoChat, text); });
    Hear(GetMessenger().startWhisper, [this](const auto& name) {
        Open();
        // Open does nothing while the chat window is off screen, and then there is no line to
        // address.
        if (!IsVisible()) return;
        const std::wstring whisper = L"/w " + name + L' ';
        input.Address(whisper);
        // Only if the input took the address as it is may OnChange strip it later; with other text
        // in the line, nothing must be cut off.
        begun = input.GetText() == whisper ? whisper : L"";
    });
    Hear(GetParty().privateMessage, [this](const auto& sender, const auto& text) {
        commands.WhisperReceived(sender, text, L"WhisperRecieveChat");
    });
    Hear(GetParty().userAbsent, [this](const std::wstring& name) {
        // The next line must not go to somebody who isn't there: for Ann, "/w Ann " is forgotten,
        // in whatever case the name was written.
        if (StringUtil::EqualNoCase(address, L"/w " + name + L' ')) address.clear();
    });
    Hear(GetParty().roomChat, [this](const auto& sender, const auto& text) {
        state.notices.Chat(TeamChat, SystemChatText(L"Chatting_Party") + sender + L" : " + text, L"PartyChat");
    });
    Hear(GetGuild().chatLine, [this](const std::wstring& sender, const std::wstring& text) {
        // A line without a sender has nobody to block and gets no prefix.
        if (sender.empty()) state.notices.Chat(GuildChat, text);
        else if (!GetMessenger().IsBlocked(sender))
            state.notices.Chat(GuildChat, SystemChatText(L"Stage_GuildChatFrontMessage") + sender + L" : " + text);
    });
    // Comes last, so that whatever this raises finds the handlers above in place.
    GetParty().ReadWhispers();
}

void CChattingEditDlg::Open(const std::wstring& text) {
    if (!chat.GetRoot().IsOnScreen()) return;
    Show();
    // After a failed send the text is the player's own line, not an address. `begun` then stays
    // empty, or a '/' typed at its end would make OnChange throw the line away.
    begun = commands.unsent ? L"" : text;
    if (!text.empty()) input.SetText(text);
    input.Activate();
}

// A command, or words to somebody else, take the place of the address with which the line began.
void CChattingEditDlg::OnChange() {
    const std::wstring text = input.GetText();
    // Applies only to the very first character after the address: "@ " followed by '/' gives "@
    // /", which becomes "/". In "@ hi/" the sizes differ and the text stays. `begun` is emptied
    // before SetText, so a change raised by that call strips nothing more.
    const bool isNext = !begun.empty() && text.size() == begun.size() + 1 && text.starts_with(begun);
    if (isNext && std::wstring_view(L"/!@").find(text.back()) != std::wstring_view::npos)
        input.SetText(text.substr(std::exchange(begun, {}).size()));
}

// Where nothing is written the hint comes back.
void CChattingEditDlg::OnBlur() {
    // If the focus went because the whole GUI was hidden, the line stays open for the cinema's end
    // to activate it again. Otherwise an empty line closes through the base class, as there is no
    // text to memorize.
    isInterrupted = !gui.GetRoot().IsVisible();
    if (!isInterrupted && IsVisible() && input.GetText().empty()) StageDialog::Hide();
}

void CChattingEditDlg::Hide() {
    input.MemorizeLastText();
    StageDialog::Hide();
}

void CChattingEditDlg::OnEnter() {
    if (IsVisible()) return input.Activate();
    // With Shift in a match the line opens without an address, since SendChat picks the team by
    // itself. It tests the key again at sending, so what counts is whether Shift is held then.
    bool toTeam = state.place.IsPvp() && (gui.IsHeld(L"LShift") || gui.IsHeld(L"RShift"));
    Open(toTeam ? L"" : address.empty() ? Locale::LocalizeText(chat.tabs.GetCurrentPage().DefaultString) : address);
}

// On to the next place where the player can type, or back to the game.
void CChattingEditDlg::OnTab() {
    // Emptied before Hide, which would otherwise memorize a line that the player gave up.
    input.SetText({});
    Hide();
    if (!GetMessenger().TakeKeyboardFocus()) GetParty().FocusRoomChat();
}

void CChattingEditDlg::SendChat(const std::wstring& line) {
    Hide();
    // Both are cleared before the command runs, because running it may set them. After a whisper
    // to Ann the next line begins with "/w Ann ", and an unsent line comes back whole.
    address.clear();
    commands.whisperedTo.clear();
    if (commands.Run(line)) {
        if (commands.unsent) address = line;
        else if (!commands.whisperedTo.empty()) address = L"/w " + commands.whisperedTo + L' ';
        return;
    }
    if (line.starts_with(L'/')) {
        // What no command has taken can only be an emote: "/dance now" is looked up as "dance". An
        // emote that is found goes on to Say below like other words.
        if (!MirvoBase::DisplayDatabase::Instance().FindEmoticon(SplitFirstWord(line.substr(1)).first))
            return commands.TellUnknown();
        if (state.store.IsOwn()) return state.notices.Box(L"Store_EmoticonChat_Impossible");
    }
    // The Party tab means two things: in a square its lines go to the party's room chat, elsewhere
    // they are said as TeamChat. A line with a slash is an emote by now and never goes to the
    // party.
    bool toParty = chat.tabs.GetCurrentPage().Command == L"Party" && !line.empty() && !line.starts_with(L'/');
    if (toParty && state.place.IsSquare()) {
        if (!GetParty().SendRoomChat(line)) state.notices.Chat(TeamChat, SystemChatText(L"Party_NotJoined"));
        return;
    }
    bool toTeam =
        toParty || state.place.spectator || (state.place.IsPvp() && (gui.IsHeld(L"LShift") || gui.IsHeld(L"RShift")));
    state.chat.Say(MirvoBase::ReplaceForbiddenWords(line), toTeam ? TeamChat : NormalChat);
}

}

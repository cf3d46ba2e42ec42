/*
 * Sends what the player types to the room or channel, his team, his guild or a chat command, and
 * gathers the lines that come from those sources in the tabs. Typed lines pass from the input
 * through SendChat, and lines to be shown end in AddChatting. Whispers, messenger and guild lines
 * arrive by signals that are connected only between Show and Hide. ResetLines has to be called
 * whenever the player changes between channel and room, as it decides whether team chat is
 * possible.
 */
#include "gui/pvp/PvPChattingDlg.h"

#include "base/Log.h"
#include "displaydata/ForbiddenWords.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "runtime/locale/Locale.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Constants;
using Locale::LocalizeText;

static bool IsShiftHeld() { return MirvoCEGUI::MirvoCEGUIInstance().GetEvent().shift; }

PvPChattingDlg::PvPChattingDlg(View parent, IPvPGUI::IEventListener& listener)
    : Dialog(L"PvPChattingDlg",
          {
              {L"/ChattingEdit", On::Change, [this] { ShowHint(); }},
              {L"/ChattingEdit", On::Escape, ReleaseKeyboard},
          },
          parent),
      listener(listener), tabs(At(L"/Window"), L"PvPChattingTabInfo.xml", L"PvPChattingSettingDlgInfo.xml"),
      input(At(L"/ChattingEdit"),
          [this](const std::wstring& line) {
              SendChat(line);
              // A line that could not be sent is put back, so that the player need not type it
              // again.
              if (commands.unsent) input.SetText(line);
          }),
      commands([this](const ChatLine& line) { AddChatting(line); }) {
    // Points into the session, so the target of a reply is shared with whatever else uses the
    // hero's replyTarget.
    input.replyTarget = &GUIManager::Instance().GetSession().hero.replyTarget;
    commands.handlers[L"Guild"] = [this](const std::wstring& text) { SendGuildChat(text); };
    commands.handlers[L"Help"] = [this](const auto&) {
        AddChatting({SystemInfoChat, LocalizeText(L"$UI.PvP.Label.ChatHelp$"), L"Default"});
    };
    ShowHint();
}

void PvPChattingDlg::Show() {
    Dialog::Show();
    using Text = const std::wstring&;
    heard = {
        GetParty().privateMessage.Connect([this](Text sender, Text text) {
            Log(Level::Info, L" GUIManagerInstance().GetFirstChatMessageQue()  - %s ", sender);
            commands.WhisperReceived(sender, text, L"WhisperChat");
        }),
        GetMessenger().wrote.Connect([this](Text name, Text text) { commands.ShowSent(name, text); }),
        GetMessenger().systemLine.Connect([this](Text text) {
            AddChatting({WhisperChat, MirvoBase::ReplaceForbiddenWords(text)});
        }),
        GetMessenger().startWhisper.Connect([this](Text name) {
            input.Address(L"/w " + name + L' ');
            input.Activate();
        }),
        GetGuild().chatLine.Connect([this](Text sender, Text text) {
            if (GetMessenger().IsBlocked(sender)) return;
            // An empty sender stays empty and gets no guild prefix, so that AddSpokenLine shows
            // the bare text without a colon.
            AddSpokenLine(
                sender.empty() ? sender : LocalizeText(L"$UI.Global.SystemChat.Stage_GuildChatFrontMessage$") + sender,
                text, GuildChat);
        }),
    };
    // Has to follow the connections above: a whisper that it signals would otherwise find no
    // handler here.
    GetParty().ReadWhispers();
}

void PvPChattingDlg::Hide() {
    heard.clear();
    tabs.HideSettings();
    At(L"/ChattingEdit").Blur();
    Dialog::Hide();
}

// The line is taken by value because team lines get their prefix here, whichever way they come in.
void PvPChattingDlg::AddChatting(ChatLine line) {
    if (line.type == TeamChat) line.text = LocalizeText(L"$UI.Global.SystemChat.Chatting_Team$") + line.text;
    tabs.AddChatting(line);
}

// "Ann" and "hi" become "Ann : hi". Without a speaker the text stands alone.
void PvPChattingDlg::AddSpokenLine(const std::wstring& speaker, const std::wstring& text, int type) {
    AddChatting({type, speaker.empty() ? text : Format(L"%s : %s", speaker, text)});
}

// A team line that was begun but not sent does not carry over: the next line goes to everybody
// again.
void PvPChattingDlg::ResetLines(bool inRoom) {
    canTeamChat = inRoom;
    toTeam = false;
    ShowHint();
    tabs.Clear();
    const std::wstring& hero = GUIManager::Instance().GetSession().hero.name;
    // What the input remembers belongs to one hero. It is forgotten only when another hero plays,
    // not at each change of room.
    if (std::exchange(writer, hero) != hero) input.Forget();
    if (inRoom) AddChatting({SystemChat, LocalizeText(L"$UI.Global.Label.PvP_TeamChatHelp$")});
}

// The empty line sends nothing, but lets SendChat note whether Shift is held for the line to come.
void PvPChattingDlg::Activate() {
    SendChat({});
    input.Activate();
}

void PvPChattingDlg::SendChat(const std::wstring& typed) {
    // Takes the choice made for this line and sets the one for the next. With Shift held in a room
    // an empty line sets toTeam, then the typed line finds it true, goes to the team and sets it
    // back to false.
    bool isForTeam = std::exchange(toTeam, typed.empty() && canTeamChat && IsShiftHeld());
    ShowHint();
    std::wstring line = MirvoBase::ReplaceForbiddenWords(typed);
    if (line.empty() || commands.Run(line)) return;
    // Commands have been tried by now, so a slash here begins none that is known. It must not go
    // out as ordinary chat.
    if (line.starts_with(L'/')) return commands.TellUnknown();
    // The guild tab sends plain lines to the guild, but a line begun with Shift still goes to the
    // team.
    if (!isForTeam && tabs.GetCurrentPage().Command == L"Guild") SendGuildChat(line);
    else listener.Chat(line, isForTeam);
}

// Serves both the guild command and the guild tab. Empty text is dropped silently, a failed
// sending is reported, and a player without a guild is told so.
void PvPChattingDlg::SendGuildChat(const std::wstring& text) {
    IGuildGUI& guild = GetGuild();
    if (text.empty()) return;
    if (guild.HasGuild() && !guild.SendGuildChat(text)) commands.TellUnsent(GuildChat);
    if (!guild.HasGuild()) AddChatting({SystemChat, LocalizeText(L"$UI.Global.SystemChat.Guild_NotJoinedGuild$")});
}

void PvPChattingDlg::ShowHint() {
    At(L"/Hint").SetText(LocalizeText(toTeam ? L"$UI.PvP.Label.TeamChatHint$" : L"$UI.PvP.Label.ChatHint$"));
    At(L"/Hint").SetVisible(At(L"/ChattingEdit").GetText().empty());
}

}

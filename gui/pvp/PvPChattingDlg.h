#pragma once

#include "base/Signal.h"
#include "gui/chat/ChatCommands.h"
#include "gui/chat/ChatInput.h"
#include "gui/chat/ChatTabs.h"
#include "gui/pvp/IPvPGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The chat of the channel or the room. While it is shown, whispers and the guild's lines come here.
class PvPChattingDlg : public Dialog {
public:
    PvPChattingDlg(View parent, IPvPGUI::IEventListener& listener);

    void Show() override;
    void Hide() override;

    void AddChatting(ChatLine line);
    void AddSpokenLine(const std::wstring& speaker, const std::wstring& text, int type);

    // For another room, or the channel. Only rooms have teams.
    void ResetLines(bool inRoom);

    // With Shift the next line is for the team.
    void Activate();

private:
    void SendChat(const std::wstring& typed);
    void SendGuildChat(const std::wstring& text);
    void ShowHint();

    IPvPGUI::IEventListener& listener;
    ChatTabs tabs;
    ChatInput input;
    ChatCommands commands;
    std::wstring writer; // the hero whose lines the input remembers
    bool canTeamChat = false, toTeam = false;
    std::vector<std::shared_ptr<void>> heard;
};

}

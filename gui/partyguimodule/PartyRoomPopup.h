#pragma once

#include "gui/partyguimodule/CommunityChat.h"
#include "gui/partyguimodule/PartyListWindow.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Community::PartyPlayerRegistry;

// The party room that the player is in: its members, its chat, and the way to a stage.
class PartyRoomPopup : public RollUpDialog {
public:
    explicit PartyRoomPopup(PartyGUI& gui);

    void Fill(const CommunityRoomInfo& room, const std::vector<std::wstring>& names, const PartyPlayerRegistry& players,
        PlayerInfo::State own);
    void AddChatLine(const std::wstring& text, int type) { chat.lines.AddLine({type, text}); }
    void ClearChat() { chat.lines.Clear(); }

private:
    // A long title ends in dots, so that the facts behind it are seen.
    void SetTitle(const std::wstring& title, const std::wstring& facts);

    View body = At(L"/Body");
    RowList<std::wstring> members;
    CommunityChat chat;
};

}

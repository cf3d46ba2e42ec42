#pragma once

#include "community/PartyRecords.h"
#include "gui/core/RowList.h"
#include "gui/partyguimodule/RollUpDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

class PartyGUI;
using Community::CommunityRoomInfo, Community::PlayerInfo;

// The party rooms of the server, by category.
class PartyListWindow : public RollUpDialog {
public:
    explicit PartyListWindow(PartyGUI& gui);

    void SetRooms(std::vector<CommunityRoomInfo> listed);
    void AddOrUpdateRoom(const CommunityRoomInfo& room);
    const CommunityRoomInfo* FindRoom(const std::wstring& channel) const;

private:
    void ShowRooms();

    std::vector<CommunityRoomInfo> rooms;
    RowList<std::wstring> rows; // by channel
};

// Who is in a listed room, for a few seconds.
class PartyPlayerPreviewWindow : public Dialog {
public:
    PartyPlayerPreviewWindow() : Dialog(L"PatryPlayerPreviewWindow") {}

    void ShowAt(Math::Vector2 place);
    void AddPlayer(const PlayerInfo& player);
    void Update(float seconds);
    int GetRequestDelay() const { return int(10 - shownFor); }

private:
    void ShowPlayers();

    std::vector<PlayerInfo> players;
    RowList<std::wstring> rows{At(L"/List"), L"PartyPreviewRow.layout"};
    float shownFor = 0;
};

// Face, name and level in a row.
void FillPlayerRow(View row, const PlayerInfo& player);

}

#pragma once

#include "gui/core/Dialog.h"
#include "gui/core/RowList.h"
#include "gui/pvp/IPvPGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The rooms of the channel. They are sorted when a column's head is clicked, and then keep their places.
class PvPRoomList : public Dialog {
public:
    struct RoomListEntry {
        PvpRoomInfo info;
        uint32_t players = 1, spectators = 0;
    };

    PvPRoomList(View parent, IPvPGUI::IEventListener& listener, std::function<void()> openRoomCreate);

    void SetRoomList(const std::vector<PvpRoomInfo>& list, const std::vector<std::pair<uint32_t, uint32_t>>& counts);
    void AddRoom(const PvpRoomInfo& info);
    void RemoveRoom(uint32_t id);
    void UpdateRoom(const PvpRoomInfo& info);
    void SetRoomUserCount(uint32_t id, uint32_t players, uint32_t spectators);
    void SetRoomStatus(uint32_t id, uint32_t status);
    const PvpRoomInfo* GetRoomInfo(uint32_t id);

    // As a player; a private room asks for its password first.
    void Join(const PvpRoomInfo& info);
    void AskPassword(uint32_t id);
    void AskSpectate(uint32_t id);

private:
    RoomListEntry* Find(uint32_t id);
    void Change(uint32_t id, const std::function<void(RoomListEntry&)>& change);
    void Refresh();
    void ShowChoice();
    void SortBy(size_t column);
    void MarkHead(const std::wstring& mark) const;
    void TryJoinRoom();

    IPvPGUI::IEventListener& listener;
    std::vector<RoomListEntry> rooms;
    RowList<uint32_t> rows;
    std::optional<size_t> sortColumn;
    bool descending = false;
    std::wstring sortCaption; // without its mark
};

}

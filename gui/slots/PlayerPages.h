#pragma once

#include "community/PvPInfo.h"
#include "gui/core/Dialog.h"
#include "gui/slots/Slot.h"

#include <deque>

// What the windows about a player have alike. Each stands at the left top of its parent, 288 pixels wide.
namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What somebody wears, only to be looked at. 256 high.
class EquipmentPage : Dialog {
public:
    EquipmentPage(View parent, std::function<SlotContent(uint8_t position)> source);

private:
    std::deque<Slot> slots;
};

// A player's PvP level, wins and ranks, from the server's web page. 168 high.
class PvpRecordPage : Dialog {
public:
    explicit PvpRecordPage(View parent);
    void Ask(const std::wstring& characterName);

private:
    void RenderPvPInfoText();

    PvPInfo record{[this] { RenderPvPInfoText(); }};
};

// A player's guild with its mark, which may come later. 72 high.
class GuildPage : Dialog {
public:
    explicit GuildPage(View parent);

    // The id is the mark's, and the number that is shown unless another is given.
    void Set(int id, const std::wstring& name, int members, const std::wstring& number = {});
    void Clear();

private:
    void ShowMark() const;

    int guildId = 0;
    std::shared_ptr<void> heard;
};

}

/*
 * Builds a slot for each equipment and costume place and ties it to the caller's source and
 * handlers by position.
 */
#include "gui/slots/EquipmentSlotTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// By position in bag 0.
constexpr const wchar_t* Paths[] = {L"EquipItem/BodySlot", L"EquipItem/LegsSlot", L"EquipItem/HandSlot",
    L"EquipItem/FootSlot", L"EquipItem/HeadSlot", L"EquipItem/ArmsSlot", L"EquipItem/SupportSlot",
    L"EquipItem/RingSlot01", L"EquipItem/RingSlot02", L"EquipItem/NecklaceSlot", L"EquipItem/EaringSlot01",
    L"EquipItem/Earing02", L"CashItem/BodySlot", L"CashItem/LegSlot", L"CashItem/HandSlot", L"CashItem/FootSlot",
    L"CashItem/HeadSlot", L"CashItem/ArmsSlot", L"CashItem/SupportSlot", L"CashItem/Faceslot", L"CashItem/BackSlot",
    L"CashItem/LowerSlot", L"CashItem/Etc1Slot", L"CashItem/Etc2Slot"};

EquipmentSlotTable::EquipmentSlotTable(
    View parent, std::function<SlotContent(uint8_t)> source, std::function<Slot::Handlers(uint8_t)> handlers)
    : tabs(L"EquipmentSlots", {}, parent) {
    // The index in Paths is the position that source and handlers receive, so 12 is the costume's
    // body slot; reordering the table would move items to other places. Each slot keeps its own
    // copy of source, which outlives the constructor's parameter.
    for (uint8_t position = 0; position < std::size(Paths); ++position)
        slots.emplace_back(
            tabs.At(Paths[position]), [=] { return source(position); },
            handlers ? handlers(position) : Slot::Handlers{});
    tabs.GetRoot().SetVisible(true);
}

}

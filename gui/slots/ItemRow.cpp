/*
 * Lays out one numbered cell of an item list and fills it with a slot, a name and a background.
 * The constructor fixes its place, and Set may then be called again for new content, also for an
 * empty one.
 */
#include "gui/slots/ItemRow.h"

#include "gui/clientlogic/item/ItemRules.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using namespace ClientLogic::Item;

ItemRow::ItemRow(View list, const std::wstring& layout, int number, float width, Slot::Handlers handlers, int columns)
    : Dialog(layout, {}, list), slot(At(L"/Slot"), {}, std::move(handlers), GetRoot()), odd(number / columns % 2) {
    View row = GetRoot();
    float height = row.GetSize().y;
    row.SetProperty(L"Name", Format(L"Row%d", number + 1));
    row.SetSize(width, height);
    row.SetPosition(float(number % columns) * width, float(number / columns) * height);
    row.SetVisible(true);
}

void ItemRow::Set(const SlotContent& content, bool selected) {
    constexpr uint32_t Grades[] = {View::TextColor, 0xFF9BD596, 0xFF8BBFF5, 0xFFCDA5F1, 0xFFFFBF82};
    const ItemInfo* item = content.stack.info;
    slot.Show(content);
    GetRoot().SetImage(selected ? L"Mirvo/row-selected" : odd ? L"Mirvo/row-odd" : L"");
    SetName(item ? BuildItemName(*item, content.stack.instance) : L"");
    At(L"/Name").SetColor(Grades[item && IsWearable(*item) ? std::clamp(item->EquipLv, 0, 4) : 0]);
}

void ItemRow::SetName(const std::wstring& text) {
    View name = At(L"/Name");
    name.SetText(text);
    // The normal font comes back before measuring, or a short name would keep the small letters of
    // a long one before it.
    name.SetProperty(L"Font", nameFont);
    if (name.GetTextHeight() > name.GetSize().y) name.SetProperty(L"Font", L"White10BoldFont");
}

}

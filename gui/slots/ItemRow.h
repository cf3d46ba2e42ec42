#pragma once

#include "gui/core/Dialog.h"
#include "gui/slots/Slot.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A line of a list: a slot with the item's name beside it. The whole line takes the mouse. Its layout, "ItemRow" or
// "SmallItemRow", also has the texts "/Amount" and, if it is the large one, "/Note", and "/Price" for a MoneyField.
class ItemRow : public Dialog {
public:
    // The lines of a list are numbered in reading order, and share its width.
    ItemRow(
        View list, const std::wstring& layout, int number, float width, Slot::Handlers handlers = {}, int columns = 1);

    void Set(const SlotContent& content, bool selected = false);
    // In place of the item's own. One that is too long gets smaller letters.
    void SetName(const std::wstring& text);

private:
    Slot slot;
    bool odd;
    const std::wstring nameFont = At(L"/Name").GetProperty(L"Font");
};

}

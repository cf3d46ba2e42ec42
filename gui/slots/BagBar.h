#pragma once

#include "gui/clientlogic/item/Bags.h"
#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// How long a rented bag lasts; the gap stands between the label and the time.
std::wstring DescribeTerm(const Bags::Bag& bag, const wchar_t* gap);

// The five tabs by which the player chooses a bag; they tell how long a rented one lasts.
class BagBar {
public:
    // The text of this key stands on the bags that the player hasn't got.
    BagBar(View parent, const Bags& bags, std::wstring lockedText);

    void Refresh();

    // Of the chosen bag.
    ItemPosition GetPosition(uint8_t place) const { return {uint8_t(bags.firstNumber + selected), place}; }
    bool IsOpen() const { return bags.FindBag(bags.firstNumber + selected)->IsOpen(); }

    Signal<> chosen;

private:
    View GetButton(int index) const;

    Dialog buttons;
    const Bags& bags;
    std::wstring lockedText;
    int selected = 0;
};

}

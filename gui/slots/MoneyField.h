#pragma once

#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// "102 gold 3 silver 5 copper", without the parts that are 0.
std::wstring GetMoneyText(uint64_t amount);

// An amount as three numbers with their coins, at the right end of a window. It needs 150 pixels.
class MoneyField {
public:
    static constexpr uint32_t Plain = View::TextColor, Gain = 0xFF7FDC6C, Lack = 0xFFFF6A4D;

    explicit MoneyField(View parent);
    void Set(uint64_t amount, uint32_t color = Plain) const;

private:
    Dialog coins;
};

}

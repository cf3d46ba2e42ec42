#pragma once

#include "gui/slots/NumberDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Asks for an amount of money.
class CMoneyDlg : public NumberDialog {
public:
    CMoneyDlg();

    // The second command runs when the player cancels, or is asked for another number. Closing the window runs neither.
    void Ask(uint32_t limit, std::function<void(uint32_t)> answer, std::function<void()> cancelled = {});
    void Cancel() override { Finish(false); }

private:
    uint64_t GetMoney() const;
    void Finish(bool accepted);

    uint32_t limit = 0;
    std::function<void(uint32_t)> answer;
    std::function<void()> cancelled;
};

}

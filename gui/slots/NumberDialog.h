#pragma once

#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Asks for numbers. Until it is answered it has the keyboard, unless the player types elsewhere. There is one at a
// time.
class NumberDialog : public Dialog {
public:
    ~NumberDialog() override;
    void Show() override;
    virtual void Cancel() { Hide(); }

protected:
    NumberDialog(
        const std::wstring& layout, const std::vector<std::wstring>& spinners, const std::vector<Binding>& bindings);

private:
    View typedIn; // the last field
    std::shared_ptr<void> clicks, keys;
    static inline NumberDialog* newest = nullptr;
};

}

#pragma once

#include "gui/core/Dialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A window that its button "/RollUp", or a double click on its title, shrinks to its title bar, hiding "/Body". It
// opens at full height.
class RollUpDialog : public Dialog {
public:
    RollUpDialog(const std::wstring& layout, const std::vector<Binding>& bindings);
    void Show() override;

private:
    void RollUp(bool up);

    std::optional<float> fullHeight; // while it is rolled up
};

}

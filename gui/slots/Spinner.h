#pragma once

#include "gui/core/View.h"

namespace CEGUI {
class Spinner;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A field for a whole number, with its two arrows.
class Spinner {
public:
    explicit Spinner(View view);

    void Reset(int least, int most, int value) const;
    void SetValue(int value) const;
    int GetValue() const;
    void OnChange(std::function<void()> command) const;

private:
    CEGUI::Spinner* spinner;
};

}

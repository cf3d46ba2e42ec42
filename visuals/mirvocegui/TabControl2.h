#pragma once

#include <CEGUI/widgets/TabButton.h>
#include <CEGUI/widgets/TabControl.h>

#include <algorithm>

namespace Kesk::Vorxen::MirvoCEGUI::Widgets {

// Lets its buttons be reached, as for a tooltip of each.
class TabControl2 : public CEGUI::TabControl {
public:
    static inline const CEGUI::String WidgetTypeName{"Mirvo/TabControl"};

    using TabControl::TabControl;

    bool IsExistSelectTabButton() const {
        return std::ranges::any_of(d_tabButtonVector, &CEGUI::TabButton::isSelected);
    }

    // Null when there are fewer.
    CEGUI::TabButton* GetTabButton(size_t index) const {
        return index < d_tabButtonVector.size() ? d_tabButtonVector[index] : nullptr;
    }
};

}

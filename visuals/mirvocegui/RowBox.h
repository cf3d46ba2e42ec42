#pragma once

#include <CEGUI/widgets/ItemEntry.h>
#include <CEGUI/widgets/ItemListbox.h>

#include <functional>
#include <utility>

namespace Kesk::Vorxen::MirvoCEGUI::Widgets {

// A list that scrolls over more rows than it has windows. Its owner places these, and knows which row is chosen.
class RowBox : public CEGUI::ItemListbox {
public:
    static inline const CEGUI::String WidgetTypeName{"Mirvo/RowBox"};

    using ItemListbox::ItemListbox;

    void SetContentHeight(float height) {
        if (std::exchange(contentHeight, height) != height) layoutItemWidgets();
    }

    std::function<void(CEGUI::ItemEntry& row)> clicked;

private:
    // Twice, for the scroll bar may come or go, which changes the width.
    void layoutItemWidgets() override {
        for (int turn = 0; turn < 2; ++turn) configureScrollbars({0, contentHeight});
    }
    CEGUI::Sizef getContentSize() const override { return {0, contentHeight}; }
    void notifyItemClicked(CEGUI::ItemEntry* row) override {
        if (clicked) clicked(*row);
    }

    float contentHeight = 0;
};

}

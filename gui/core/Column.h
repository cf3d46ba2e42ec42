#pragma once

#include "gui/core/View.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// Puts parts of a window one below the other, each at its own left edge and width.
class Column {
public:
    explicit Column(float top) : bottom(top) {}

    void Add(View part, float gap, bool shown = true) {
        part.SetVisible(shown);
        // A pane scrolls as far as its hidden parts reach, too.
        part.SetPosition(part.GetPosition().x, shown ? bottom + gap : 0);
        if (shown) bottom += gap + part.GetSize().y;
    }

    // As high as it needs to be; an empty text takes no room.
    void AddText(View part, std::wstring text, float gap) {
        while (text.ends_with(L'\n')) text.pop_back();
        part.SetText(text);
        part.SetSize(part.GetSize().x, part.GetTextHeight());
        Add(part, gap, !text.empty());
    }

    float GetBottom() const { return bottom; }

private:
    float bottom;
};

}

#pragma once

#include "gui/core/View.h"

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The part below this one that shows the text, or none.
inline View FindText(View parent, const std::wstring& text) {
    if (!parent || !parent.IsOnScreen()) return {};
    if (parent.GetText() == text) return parent;
    for (size_t i = 0; i < parent.Get()->getChildCount(); ++i)
        if (View found = FindText(parent.Get()->getChildAtIdx(i), text)) return found;
    return {};
}

}

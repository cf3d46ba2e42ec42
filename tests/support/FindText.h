#pragma once

#include "base/StringUtil.h"
#include "gui/core/View.h"

#include <CEGUI/GUIContext.h>
#include <CEGUI/System.h>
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

// What the box asks or tells that the player has to answer first, or nothing.
inline std::wstring GetBoxText() {
    const View box = CEGUI::System::getSingleton().getDefaultGUIContext().getModalWindow();
    return box.Find(L"Box/Text").GetText();
}

// The colour of a view's text or picture, as ARGB.
inline uint32_t GetColor(View view) {
    for (const wchar_t* name : {L"TextColour", L"ImageColour", L"NormalTextColour"})
        if (view && view.Get()->isPropertyPresent(StringUtil::ToUtf8(name))) {
            const std::wstring color = view.GetProperty(name); // four equal corners: the last one
            return uint32_t(std::stoul(color.substr(color.size() - 8), nullptr, 16));
        }
    return 0;
}

}

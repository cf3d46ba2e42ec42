#pragma once

#include "tests/support/FindText.h"
#include "tests/support/ShownText.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// What a window shows, a line for each part that says something: its text with a colour, its pictures, and whether it
// is chosen or off. They stand as one reads them; no places and sizes, which depend on the fonts.
inline std::string ReadShown(View view) {
    if (!view.IsOnScreen() || view.Get()->getName() == "__auto_titlebar__")
        return {}; // which repeats the window's text
    const CEGUI::Window& window = *view.Get();
    auto is = [&](const char* what) { return window.isPropertyPresent(what) && window.getProperty(what) == "true"; };
    std::string line = is("MaskText") ? std::string(view.GetText().size(), '*') : StringUtil::ToUtf8(view.GetText());
    std::ranges::replace(line, '\n', '/');
    if (!line.empty())
        if (uint32_t color = GetColor(view)) line += Format(" #%06X", color & 0xFFFFFF);
    for (const char* picture : {"Image", "Icon", "OverImage"})
        if (window.isPropertyPresent(picture))
            if (std::string image = window.getProperty(picture).c_str(); !image.empty() && !image.starts_with("VT_"))
                line += " <" + image + ">";
    if (is("Selected")) line += " chosen";
    if (window.isDisabled()) line += " off";
    if (!line.empty()) line += '\n';
    std::vector<View> parts;
    for (size_t i = 0; i < window.getChildCount(); ++i) parts.push_back(window.getChildAtIdx(i));
    std::ranges::stable_sort(parts, {}, [](View part) { return std::pair(part.GetArea().top, part.GetArea().left); });
    for (View part : parts) line += ReadShown(part);
    return line;
}

using Tests::ExpectShown;
inline void ExpectShown(
    View window, const std::string& name, std::source_location test = std::source_location::current()) {
    ExpectShown(ReadShown(window), name, test);
}

}

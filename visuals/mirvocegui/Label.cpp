/*
 * Draws outlined text in two passes and prepares texts for windows that wrap or shorten them.
 * Shortening::parse calls TrimLines for word-wrapped text and Shorten for the rest.
 */
#include "visuals/mirvocegui/Label.h"

#include "visuals/mirvocegui/Letters.h"

#include <CEGUI/falagard/WidgetLookFeel.h>

namespace Kesk::Vorxen::MirvoCEGUI {

template <> const CEGUI::String Label::WidgetTypeName("Mirvo/Label");
template <> const CEGUI::String TextRow::WidgetTypeName("Mirvo/TextRow");

void OutlinedText::render() {
    float lineHeight = d_window->getFont()->getLineSpacing();
    Letters::outline = lineHeight >= 40 ? 3 : lineHeight >= 20 ? 1.5f : 1.1f;
    getLookNFeel().getStateImagery("Outline").render(*d_window);
    // All fonts share this value, so left above 0 it would thicken whatever is drawn afterwards.
    Letters::outline = 0;
    getLookNFeel().getStateImagery("Enabled").render(*d_window);
}

// Blanks wait until a letter follows them: "a  \n b " becomes "a\n b", and those at the very end
// are never added.
CEGUI::String TrimLines(const CEGUI::String& text) {
    CEGUI::String trimmed, blanks;
    for (CEGUI::utf32 letter : text) {
        if (letter == ' ' || letter == '\t' || letter == '\r') blanks += letter;
        else {
            if (letter != '\n') trimmed += blanks;
            trimmed += letter;
            blanks.clear();
        }
    }
    return trimmed;
}

CEGUI::String Shorten(const CEGUI::String& text, const CEGUI::Font& font, float width) {
    size_t end = text.find('\n');
    if (end != CEGUI::String::npos)
        return Shorten(text.substr(0, end), font, width) + "\n" + Shorten(text.substr(end + 1), font, width);
    // Text that is up to one unit too wide still stays whole.
    if (font.getTextExtent(text) <= width + 1) return text;
    const CEGUI::String dots = "...";
    // Room too narrow for the dots counts as 0, which leaves the dots alone.
    size_t count = font.getCharAtPixel(text, std::max(0.0f, width - font.getTextExtent(dots)));
    while (count > 0 && text[count - 1] == ' ') --count;
    return text.substr(0, count) + dots;
}

}

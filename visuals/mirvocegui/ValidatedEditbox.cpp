#include "visuals/mirvocegui/ValidatedEditbox.h"

#include <CEGUI/Font.h>
#include <CEGUI/WindowRendererSets/Core/Editbox.h>

namespace Kesk::Vorxen::MirvoCEGUI {

const CEGUI::String ValidatedEditbox::WidgetTypeName("Mirvo/Editbox");

ValidatedEditbox::ValidatedEditbox(const CEGUI::String& type, const CEGUI::String& name) : Editbox(type, name) {
    matcher.setRegexString(getValidationString());
    setValidator(&matcher);
}

ValidatedEditbox::~ValidatedEditbox() { setValidator(nullptr); }

struct Scroll : CEGUI::FalagardEditbox {
    static constexpr auto Offset = &Scroll::d_lastTextOffset;
};

// The library would leave a text where a longer one was scrolled to, with its beginning out of sight. The renderer's
// type is told in a plugin, where the sanitizer can't look it up.
[[gnu::no_sanitize("vptr")]] void ValidatedEditbox::onTextChanged(CEGUI::WindowEventArgs& event) {
    constexpr float Margins = 20;
    if (auto* renderer = static_cast<CEGUI::FalagardEditbox*>(getWindowRenderer());
        renderer && getFont() && getFont()->getTextExtent(getText()) < getPixelSize().d_width - Margins)
        renderer->*Scroll::Offset = 0;
    Editbox::onTextChanged(event);
}

void ValidatedEditbox::Matcher::setRegexString(const CEGUI::String& pattern) {
    regex = std::regex(pattern.c_str());
    text = pattern;
}

CEGUI::RegexMatcher::MatchState ValidatedEditbox::Matcher::getMatchStateOfString(const CEGUI::String& typed) const {
    return std::regex_match(typed.c_str(), regex) ? MS_VALID : MS_INVALID;
}

}

#include "visuals/mirvocegui/ValidatedEditbox.h"

namespace Kesk::Vorxen::MirvoCEGUI {

const CEGUI::String ValidatedEditbox::WidgetTypeName("Mirvo/Editbox");

ValidatedEditbox::ValidatedEditbox(const CEGUI::String& type, const CEGUI::String& name) : Editbox(type, name) {
    matcher.setRegexString(getValidationString());
    setValidator(&matcher);
}

ValidatedEditbox::~ValidatedEditbox() { setValidator(nullptr); }

void ValidatedEditbox::Matcher::setRegexString(const CEGUI::String& pattern) {
    regex = std::regex(pattern.c_str());
    text = pattern;
}

CEGUI::RegexMatcher::MatchState ValidatedEditbox::Matcher::getMatchStateOfString(const CEGUI::String& typed) const {
    return std::regex_match(typed.c_str(), regex) ? MS_VALID : MS_INVALID;
}

}

/*
 * Gives the library's edit box a matcher based on std::regex, which the constructor hands over
 * with the box's current pattern.
 */
#pragma once

#include <CEGUI/RegexMatcher.h>
#include <CEGUI/widgets/Editbox.h>

#include <regex>

namespace Kesk::Vorxen::MirvoCEGUI {

// The library as installed can't check what is typed; this edit box brings its own matcher.
class ValidatedEditbox : public CEGUI::Editbox {
public:
    static const CEGUI::String WidgetTypeName;

    ValidatedEditbox(const CEGUI::String& type, const CEGUI::String& name);
    ~ValidatedEditbox() override;

protected:
    void onTextChanged(CEGUI::WindowEventArgs& event) override;

private:
    // The whole text must match. There is no partial state, so a half-typed entry counts as
    // invalid.
    class Matcher : public CEGUI::RegexMatcher {
    public:
        void setRegexString(const CEGUI::String& text) override;
        const CEGUI::String& getRegexString() const override { return text; }
        MatchState getMatchStateOfString(const CEGUI::String& typed) const override;

    private:
        CEGUI::String text;
        std::regex regex;
    };

    // The base class has only a pointer to it, so the destructor withdraws it first.
    Matcher matcher;
};

}

#pragma once

#include <CEGUI/DefaultRenderedStringParser.h>
#include <CEGUI/WindowRenderer.h>
#include <CEGUI/widgets/DefaultWindow.h>
#include <CEGUI/widgets/ItemEntry.h>

namespace Kesk::Vorxen::MirvoCEGUI {

// Each line of a text, ending in dots where it is wider than this.
CEGUI::String Shorten(const CEGUI::String& text, const CEGUI::Font& font, float width);

// Without the blanks at the ends of its lines: CEGUI tries for ever to break those that don't fit.
CEGUI::String TrimLines(const CEGUI::String& text);

// A window whose text ends in dots where it doesn't fit, unless its lines are broken. So many units are no room for it.
template <class Base, int Margins> class Shortening : public Base, CEGUI::DefaultRenderedStringParser {
public:
    static const CEGUI::String WidgetTypeName;

    Shortening(const CEGUI::String& type, const CEGUI::String& name) : Base(type, name) {}

private:
    CEGUI::RenderedStringParser& getRenderedStringParser() const override { return const_cast<Shortening&>(*this); }

    CEGUI::RenderedString parse(
        const CEGUI::String& text, const CEGUI::Font* font, const CEGUI::ColourRect* colours) override {
        bool isBroken =
            this->isPropertyPresent("HorzFormatting") && this->getProperty("HorzFormatting").find("WordWrap") == 0;
        float width = this->getPixelSize().d_width - Margins;
        return DefaultRenderedStringParser::parse(
            isBroken ? TrimLines(text) : Shorten(text, *this->getFont(), width), font, colours);
    }

    // Whatever has changed: the text, its font, its room or its format.
    void drawSelf(const CEGUI::RenderingContext& context) override {
        if (this->d_needsRedraw) this->d_renderedStringValid = false;
        Base::drawSelf(context);
    }
};

using Label = Shortening<CEGUI::DefaultWindow, 0>;
using TextRow = Shortening<CEGUI::ItemEntry, 16>;
template <> const CEGUI::String Label::WidgetTypeName;
template <> const CEGUI::String TextRow::WidgetTypeName;

// Draws the state "Outline" of a look with letters that are thicker, the more the larger they are, then "Enabled".
class OutlinedText : public CEGUI::WindowRenderer {
public:
    static inline const CEGUI::String TypeName{"Mirvo/OutlinedText"};

    explicit OutlinedText(const CEGUI::String& name) : WindowRenderer(name) {}
    void render() override;
};

}

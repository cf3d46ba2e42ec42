#pragma once

#include <CEGUI/widgets/DefaultWindow.h>

namespace Kesk::Vorxen::MirvoCEGUI {

// The picture behind a whole page, which covers any screen. Where an imageset has one called "Wide" around its
// "Picture", that is shown, so that the page and what is painted for it stay together.
class Backdrop : public CEGUI::DefaultWindow {
public:
    static inline const CEGUI::String WidgetTypeName{"Mirvo/Backdrop"};

    using DefaultWindow::DefaultWindow;

private:
    void drawSelf(const CEGUI::RenderingContext& context) override;
};

}

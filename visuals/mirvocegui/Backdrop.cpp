/*
 * Enlarges its picture until it covers the screen, just before the window draws itself.
 */
#include "visuals/mirvocegui/Backdrop.h"

#include <CEGUI/Image.h>
#include <CEGUI/ImageManager.h>

namespace Kesk::Vorxen::MirvoCEGUI {

void Backdrop::drawSelf(const CEGUI::RenderingContext& context) {
    std::string name = getProperty("Image").c_str();
    auto& images = CEGUI::ImageManager::getSingleton();
    // The new name is stored in the property, so later calls find no "/Picture" to replace.
    if (std::string wide = name.substr(0, name.find('/')) + "/Wide";
        name.ends_with("/Picture") && images.isDefined(wide))
        setProperty("Image", name = wide);
    if (images.isDefined(name)) {
        CEGUI::Sizef size = images.get(name).getRenderedSize(), screen = getRootContainerSize();
        // A picture of 800 by 600 on a screen of 1920 by 1080 grows by 1922 / 800, to 1922 by
        // 1441.5.
        size = size * std::max({1.0f, (screen.d_width + 2) / size.d_width, (screen.d_height + 2) / size.d_height});
        setSize({{0, size.d_width}, {0, size.d_height}});
    }
    DefaultWindow::drawSelf(context);
}

}

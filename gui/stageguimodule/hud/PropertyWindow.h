#pragma once

#include "gui/drawing/Fade.h"
#include "gui/drawing/ScreenAnimationList.h"
#include "gui/stageguimodule/hud/Overlay.h"

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What the last three blows that the player dealt or took were made of, the newest on top.
class PropertyWindow : public Overlay {
public:
    explicit PropertyWindow(StageGUIBase& gui);
    void Update(float seconds) override;

private:
    struct Entry {
        ScreenAnimationList property, direction;
        Fade time{2};
    };

    void ShowProperty(uint32_t flags, bool dealt);
    void DrawContent(Math::Vector2 corner) override;

    std::deque<Entry> entries;
};

}

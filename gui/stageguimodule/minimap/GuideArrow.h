#pragma once

#include "gui/drawing/Fade.h"
#include "gui/drawing/ScreenSprite.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"
#include "runtime/audio/IAudio.h"
#include "stagerenderer/Held.h"

#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The arrow beside the player that shows him the way, for a while or until he is there.
class GuideArrow : public Feature {
public:
    explicit GuideArrow(StageGUIBase& gui);
    void Update(float seconds) override;

    // In eighths, clockwise from away from the viewer.
    static int GetDirection(Math::Vector3 way);
    bool IsShown() const { return arrow.has_value(); }

private:
    struct Goal {
        uint32_t id;
        Math::Vector3 position;
        bool oneShot;
        bool pointed = false;
        Fade interval = {};
    };

    void Start(uint32_t id, uint32_t pingType, Math::Vector3 position);
    void Stop(uint32_t id);
    void Point();

    StageGUIBase& gui;
    std::optional<Goal> goal;
    std::optional<AnimatedScreenSprite> arrow;
    Mirvo::StageRenderer::Held<Audio::ISound> sound;
};

}

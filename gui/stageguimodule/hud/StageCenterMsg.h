#pragma once

#include "gui/drawing/Fade.h"
#include "gui/stageguimodule/hud/Overlay.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Large words in the middle: the name of the stage, or what its events announce.
class StageCenterMsg : public Overlay {
public:
    explicit StageCenterMsg(StageGUIBase& gui);
    void Update(float seconds) override { fade.Update(seconds); }

private:
    void SetMessage(const std::wstring& key, const std::wstring& font);
    void DrawContent(Math::Vector2 corner) override;

    Label label;
    Fade fade;
};

}

#pragma once

#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A spectator's camera: it follows a player, or goes where the keys and the minimap send it.
class SpectatorController : public Feature {
public:
    explicit SpectatorController(StageGUIBase& gui);
    ~SpectatorController() override;
    void Update(float seconds) override;

    // The camera is free when there is nobody of this serial.
    void SetTarget(uint32_t serial);
    void PreviousTarget() { SetTarget(GetNext(-1)); }
    void NextTarget() { SetTarget(GetNext(1)); }

private:
    void AddTargetPlayer(uint32_t serial);
    void RemoveTargetPlayer(uint32_t serial);
    uint32_t GetNext(int direction) const;
    void MarkOpponents(uint32_t of); // nobody's with 0
    void MoveCamera(Math::Vector3 to);
    float GetOverstep(Math::Vector3 position) const; // how far it lies in the margin or beyond

    Mirvo::StageRenderer::StageRenderer& scene;
    std::vector<uint32_t> players; // as they came
    Math::Vector2 bounds;
    std::optional<Math::Vector3> heading; // while a key is held
    bool teamMarkers = true;
};

}

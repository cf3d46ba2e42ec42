#pragma once

#include "stagerenderer/wrapper/CameraMoves.h"
#include "stagerenderer/wrapper/IWrapper.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

// Follows the hero, changes views, plays the moves of actions and events, and shakes.
class Camera : public IWrapper {
public:
    explicit Camera(Scene& scene);
    void SetEnable(bool on) override;
    void Add(Object& object) override;
    void Remove(Object& object) override;
    void ChangeAction(Object& character, uint32_t action) override;
    void ChangeStatus(Object& object, const Status& status) override;
    void Notify(const std::wstring& name, const std::wstring& value) override;
    void EventRaised(const MirvoBase::EventManager::EventInfo& event, int side) override;
    void SetLocalPlayer() override { moving = moving && !scene.hero; }
    void SetTargetSpectator(uint32_t serial) override { actionMovesOn = cameraEffect && serial; }
    void Moved(float seconds) override;

private:
    using View = MirvoBase::Info::CameraInfo::View;

    struct Quake {
        float delay, remaining, lifetime, power;
        Vector3 at;
        uint32_t source = 0; // the object that it follows
        bool timed = true;   // else it lasts as long as its source
    };

    void GoTo(View view, bool fixed);
    void GoToZoomLevel();
    void StartMove(const MirvoBase::EventManager::EventInfo& event, int side);
    void QuakeFor(uint32_t action, Vector3 at);
    void AddQuake(const auto& info, Vector3 at, uint32_t source = 0, bool timed = true);
    void AdvanceView(float seconds);
    float Shake(Vector3 lookAt, float seconds);

    const MirvoBase::Info::CameraInfo& info;
    const bool cameraEffect;
    bool actionMovesOn = cameraEffect;

    View defaultView = info.Default, inventoryView = info.Inventory, view = defaultView, goal = view;
    size_t zoomLevel = info.UserZoom.size(); // behind the last one is the default view
    bool fixedView = false;                  // no action moves and no quakes
    float sideOffset = view.Position, goalSideOffset = sideOffset;
    std::optional<float> viewTime, sideTime; // of their transitions

    ControlSequence sequence;
    Vector3 sequenceDirection;
    float sequenceOffset = 0;

    EventMove move;
    bool moving = false, returning = false;
    std::vector<Quake> quakes;
};

}

#pragma once

#include "stagerenderer/wrapper/IWrapper.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

struct Steps {
    Held<Audio::ISound> sound;
    std::optional<int32_t> runningOn; // the floor
};

// The sound of running and dashing, by floor and runner.
class Footstep : public Tracked<Steps> {
public:
    explicit Footstep(Scene& scene);
    void ChangeAction(Object& character, uint32_t action) override;

private:
    void Step(Object& object, Steps& steps, float seconds) override;

    std::map<std::wstring, std::wstring> walkInfo;
};

}

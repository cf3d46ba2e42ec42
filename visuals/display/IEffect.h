#pragma once

#include "base/Math.h"
#include "base/com_ptr.h"

namespace Kesk::Vorxen::Display {

class ICharacter;
struct EffectLook;

// A running effect. One that is released plays to its end; one without an end goes with its last holder.
class IEffect : public ReferenceCounted {
public:
    // From its beginning.
    void Start() { playing = true, before = -1, time = 0; }
    void Stop() { playing = false; }
    bool IsPlaying() const { return playing; }

private:
    friend class IStage;

    explicit IEffect(const EffectLook& look) : look(look) {}

    const EffectLook& look;
    const ICharacter* host = nullptr; // the figure that it follows
    Math::Vector3 position, direction, scale{1, 1, 1};
    double before = -1, time = 0; // in the last frame, and now
    bool playing = true;
};

}

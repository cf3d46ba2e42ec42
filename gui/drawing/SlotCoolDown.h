#pragma once

#include "visuals/mirvocegui/VirtualTexture.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The shadow on a slot that cools down: a clock's hand takes it away from twelve o'clock on.
class SlotCoolDown : public MirvoCEGUI::VirtualTexture {
public:
    explicit SlotCoolDown(const std::wstring& name, float side = 32) : VirtualTexture(name, {side, side}) {}

    // In degrees. From 0 on nothing is seen until it grows, from 360 on no more.
    void SetAngle(float degrees);
    void SetActive(bool on) { active = on; }
    bool IsActive() const { return active; }
    void Reset() { active = false, angle = 0; }

    void DrawContent() override;

private:
    float angle = 0;
    bool active = false;
};

}

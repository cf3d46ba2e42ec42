#pragma once

#include "gui/drawing/FlashBase.h"
#include "gui/stageguimodule/frame/StageDialog.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct Hit;

// Praises a feat with a short movie; a new one replaces the one that runs.
class KillImpactDisplay : public StageDialog {
public:
    explicit KillImpactDisplay(StageGUIBase& gui);
    void Update(float seconds) override;
    void Hide() override;

private:
    void ShowKillCount(int count);
    void Struck(const Hit& hit);
    void OnActionEvent(uint32_t actor, uint32_t target);
    void CountMultiHit();
    void Play(const std::wstring& path);

    FlashBase movie;
    const float timeOut;
    float remaining = 0;
    int multiHitCount = 0;
    float multiHitTime = 0; // since the first of them
};

}

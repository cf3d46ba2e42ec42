#pragma once

#include "stagerenderer/wrapper/IWrapper.h"

// Effects that tell something about an object for as long as it holds.
namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

class QuestEffect : public Tracked<Held<Display::IEffect>> {
public:
    using Tracked::Tracked;
    void SetQuestMark(Object& object, uint8_t mark) override;
};

class FamiliarEffect : public IWrapper {
public:
    using IWrapper::IWrapper;
    void SelectFamiliar(Object& familiar, bool selected) override;
    void Remove(Object& object) override;

private:
    uint32_t serial = 0;
    Held<Display::IEffect> selection;
};

// Shows who carries a PvP item, unless he is invisible.
class PvpItemEffect : public Tracked<Held<Display::IEffect>> {
public:
    using Tracked::Tracked;
    void AddPvpItem(Object& player) override;
    void UsePvpItem(Object& player) override { Lose(player, L"UsePvpItem"); }
    void DropPvpItem(Object& player) override { Lose(player, L"DropPvpItem"); }
    void Dead(Object& object, bool dead) override;
    void ChangeState(Object& object, const StateBundleInfo& bundle, bool on) override;

private:
    void Lose(Object& player, const wchar_t* effect);
};

}

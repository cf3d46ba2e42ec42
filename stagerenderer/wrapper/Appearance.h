#pragma once

#include "stagerenderer/wrapper/IWrapper.h"

// Whether and as what characters are seen.
namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

// What worn items do to their wearer.
class EquipEffect : public IWrapper {
public:
    using IWrapper::IWrapper;
    void ChangeEquipment(Object& player, const Equipment& change) override;
};

// What state bundles do to a figure. The entry holds their effects by bundle.
class StateEffect : public Tracked<std::map<uint32_t, Held<Display::IEffect>>> {
public:
    using Tracked::Tracked;
    void ChangeState(Object& object, const StateBundleInfo& bundle, bool on) override;
    void SetLocalPlayer() override;
    void Moved(float seconds) override;

private:
    void ChangeInvisibility(Object& object);
    void HideFromOpponents(Object& object);
    void Morph(Object& object, const StateBundleInfo& bundle, const std::wstring& into);
    void Unmorph(Object& object);
};

// Characters fade in, ghosts are faint, and a player who leaves fades out.
class CharacterTransparent : public IWrapper {
public:
    using IWrapper::IWrapper;
    void Add(Object& object) override;
    void Remove(Object& object) override;
    void Dead(Object& object, bool dead) override;
    void Hide(Object& object, bool hide) override;
    void Update(float seconds) override;

private:
    struct Fade {
        com_ptr<Display::ICharacter> display; // may outlive its object
        float alpha, goal, secondsForAll;
    };

    void Start(Object& object, float from, float goal, float secondsForAll);

    std::map<uint32_t, Fade> fades;
};

}

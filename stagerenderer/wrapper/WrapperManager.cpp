/*
 * Builds the list of wrappers and passes on the arrival and removal of objects and the choice of
 * the local player. The order of the appends is the order in which Each calls the wrappers. Track
 * and Forget reach all of them, while Add and Remove go to those that are switched on.
 */
#include "stagerenderer/wrapper/WrapperManager.h"

#include "runtime/config/Config.h"
#include "stagerenderer/wrapper/Appearance.h"
#include "stagerenderer/wrapper/Camera.h"
#include "stagerenderer/wrapper/Diagram.h"
#include "stagerenderer/wrapper/Effects.h"
#include "stagerenderer/wrapper/Footstep.h"
#include "stagerenderer/wrapper/Marks.h"
#include "stagerenderer/wrapper/Motion.h"
#include "stagerenderer/wrapper/ReactionEffect.h"
#include "stagerenderer/wrapper/StateGlowEffect.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

WrapperManager::WrapperManager(Scene& scene) : scene(scene) {
    Append<ActionVelocity>(L"ActionVelocity");
    Append<Gravity>(L"Gravity");
    Append<ProjectileVelocity>(L"ProjectileVelocity");
    Append<Rotation>(L"Rotation");
    Append<PositionRevision>(L"PositionRevision");
    Append<Footstep>(L"Footstep");
    Append<ActionEffect>(L"ActionEffect");
    Append<ReactionEffect>(L"ReactionEffect");
    Append<ProjectileEffect>(L"ProjectileEffect");
    Append<MISCEffect>(L"MISCEffect");
    Append<ScreenFilter>(L"ScreenFilter");
    Append<JewelEffect>(L"JewelEffect");
    Append<Camera>(L"Camera");
    Append<Diagram>(L"Diagram");
    Append<EquipEffect>(L"EquipEffect");
    Append<StateEffect>(L"StateEffect");
    Append<StateGlowEffect>(L"StateGlowEffect");
    Append<CharacterTransparent>(L"CharacterTransparent");
    Append<PvpItemEffect>(L"PvpItemEffect");
    Append<BossEffect>(L"BossEffect");
    Append<QuestEffect>(L"QuestEffect");
    Append<FamiliarEffect>(L"FamiliarEffect");

    // Has to follow the appends, since SetEnable looks for entries by name and passes over a name
    // it doesn't find.
    SetEnable(L"Diagram", Setting(L"stagerenderer", L"Diagram", false));
    for (auto name : {L"JewelEffect", L"ProjectileEffect", L"MISCEffect", L"Footstep"})
        SetEnable(name, Setting(L"stagerenderer", L"enableEffect", false));
}

void WrapperManager::Add(Object& object) {
    // Wrappers that are switched off track the object too, so one that is switched on later has
    // been told of it.
    for (Entry& entry : wrappers) entry.wrapper->Track(object);
    Each(&IWrapper::Add, object);
}

void WrapperManager::Remove(Object& object) {
    // The wrappers hear of the removal while the object is still tracked. If it was the hero, the
    // hero becomes 0 before Forget ends the tracking.
    Each(&IWrapper::Remove, object);
    if (object.serial == scene.hero) SetLocalPlayer(0);
    for (Entry& entry : wrappers) entry.wrapper->Forget(object);
}

void WrapperManager::SetLocalPlayer(uint32_t serial) {
    // Set first, because the wrappers are called without the serial.
    scene.hero = serial;
    Each(&IWrapper::SetLocalPlayer);
}

void WrapperManager::SetEnable(std::wstring_view name, bool on) {
    // The exchange stores the new state and yields the old one, so a wrapper is told just of real
    // changes.
    for (Entry& entry : wrappers)
        if (entry.name == name && std::exchange(entry.enabled, on) != on) entry.wrapper->SetEnable(on);
}

}

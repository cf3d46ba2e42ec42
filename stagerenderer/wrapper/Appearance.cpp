/*
 * Decides whether a character is seen, how transparent it is and which model it shows. Worn items,
 * state bundles and fades each hide a figure under a reason of their own. The state handlers read
 * the object's states, which must already contain the change they are told about. Transparency is
 * shared: a fade sets it in Update, and Moved then limits it for the invisible.
 */
#include "stagerenderer/wrapper/Appearance.h"

#include "Info/InfoDatabase.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

void EquipEffect::ChangeEquipment(Object& player, const Equipment& change) {
    // Wear must come first, since the next line reads its result. If two worn items hide the
    // player, taking one off leaves the other's position in the set and he stays hidden.
    player.states.Wear(change.on, change.off, change.position);
    player.Hide(Object::ByItem, player.states.WearsInvisibility());
}

void StateEffect::ChangeState(Object& object, const StateBundleInfo& bundle, bool on) {
    if (!object.IsCharacter()) return;
    for (const StateBundleInfo::State& state : bundle.states) {
        if (state.type == StateInfo::INVISIBLE) ChangeInvisibility(object);
        else if (state.type == StateInfo::MORPH && on) Morph(object, bundle, state.params.text(L"objectName"));
        else if (state.type == StateInfo::MORPH) Unmorph(object);
        else if (state.type == StateInfo::FREEZE && on) object.display->Pause(bundle.duration);
        else if (state.type == StateInfo::FREEZE && !object.states.Has(StateInfo::FREEZE)) object.display->Resume();
    }
    // Filed under the bundle's hash, so a renewed bundle replaces its effect instead of adding a
    // second one.
    if (on) Of(object)[bundle.name.hash] = scene.PlayOn(bundle.EffectPath, object);
    else Of(object).erase(bundle.name.hash);
}

void StateEffect::ChangeInvisibility(Object& object) {
    HideFromOpponents(object);
    // Moved may have lowered the figure to 0.5, and no fade need be running to raise it. The
    // object's alpha is the value to return to, 0.3 for a ghost.
    if (!object.states.Has(StateInfo::INVISIBLE)) object.display->SetAlpha(object.alpha);
    const Object* hero = scene.FindSomebody(scene.hero);
    if (!hero) Log(Level::Data, L" StateEffect::ChangeState() - CameraTarget is NULL!!!");
    else if (!scene.spectatorMode && hero->team != object.team)
        Log(Level::Info, L"Set Visible: local[%d/T%d] , target[%d/T%d]", object.serial, object.team, hero->serial,
            hero->team);
}

void StateEffect::HideFromOpponents(Object& object) {
    const Object* hero = scene.FindSomebody(scene.hero);
    // With no hero and no spectator mode nobody counts as a friend, so the invisible stay hidden
    // until SetLocalPlayer goes through them again.
    bool seen = scene.spectatorMode || (hero && hero->team == object.team);
    object.Hide(Object::ByState, object.IsCharacter() && object.states.Has(StateInfo::INVISIBLE) && !seen);
}

void StateEffect::SetLocalPlayer() {
    for (auto& [serial, object] : scene.objects) HideFromOpponents(object);
}

// After the fades, which set the same value: for their friends the invisible are half transparent.
void StateEffect::Moved(float) {
    // The smaller value wins: a solid figure drops from 1 to 0.5, a ghost at 0.3 stays as it is.
    for (auto& [serial, object] : scene.objects)
        if (object.states.Has(StateInfo::INVISIBLE))
            object.display->SetAlpha(std::min(0.5f, object.display->GetAlpha()));
}

void StateEffect::Morph(Object& object, const StateBundleInfo& bundle, const std::wstring& into) {
    const NonPlayerInfo* form = Database::DatabaseInstance().npcInfoManager.Retrieve(into);
    // An unknown form leaves model, scale and transformInfo alone, so Unmorph later has nothing to
    // undo.
    if (!form)
        return Log(Level::Error,
            L"[StateEffect::ChangeState] Unable to find npc information for morphing. [stateBundle : %s/ npcInfo : %d]",
            bundle.name.text, Hash(into));
    object.transformInfo = form;
    scene.stage->ChangeModel(*object.display, form->AnimationPath);
    object.display->SetScale(form->Scale);
    object.Perform(form->StartAction.hash ? form->StartAction.hash : Hash(DefaultAnimation));
}

void StateEffect::Unmorph(Object& object) {
    // Reads and clears the form in one step. A second call, or one after a failed morph, ends here
    // and doesn't restart the animation.
    if (!std::exchange(object.transformInfo, nullptr)) return;
    const auto& classes = Database::DatabaseInstance().generalInfoManager.GeneralInfos.CharacterInfos;
    const NonPlayerInfo* npc = object.npcInfo;
    scene.stage->ChangeModel(*object.display, npc ? npc->AnimationPath : classes[object.classType].Resource);
    object.display->SetScale(npc ? npc->Scale : Vector3{1, 1, 1});
    object.Perform(Hash(DefaultAnimation));
}

void CharacterTransparent::Add(Object& object) { Start(object, 0, 1, 2); }

// Replaces a fade that is still running. The object's alpha takes the goal at once, not the
// present value, and Hide and ChangeInvisibility rely on that.
void CharacterTransparent::Start(Object& object, float from, float goal, float secondsForAll) {
    if (!object.IsCharacter()) return;
    // A figure hidden by an earlier fade must be shown again, or the new fade would run unseen.
    object.Hide(Object::ByFade, false);
    object.alpha = goal;
    object.display->SetAlpha(from);
    // The fade holds the figure itself, so a player's figure can go on fading after Erase has
    // dropped the object.
    fades[object.serial] = {object.display, from, goal, secondsForAll};
}

void CharacterTransparent::Remove(Object& object) {
    fades.erase(object.serial);
    // Only a player who can be seen fades out. Others leave no fade behind.
    if (!object.IsPlayer() || object.hidden) return;
    object.display->PlayAnimation(DefaultAnimation);
    Start(object, object.display->GetAlpha(), 0, 3); // a ghost doesn't turn solid
}

void CharacterTransparent::Dead(Object& object, bool dead) {
    constexpr float Ghost = 0.3f;
    dead ? Start(object, 1, Ghost, 1) : Start(object, Ghost, 1, 1);
}

// A repeated call doesn't restart the fade, and who comes hidden isn't shown first.
void CharacterTransparent::Hide(Object& object, bool hide) {
    // The goal tells which way the figure is already heading: 0 means hidden or on its way there.
    // Hiding starts from 1, or from 0 if nothing is visible yet, and showing starts from 0.
    if (hide != (object.alpha == 0)) Start(object, hide && object.display->GetAlpha() > 0, !hide, 1);
}

void CharacterTransparent::Update(float seconds) {
    for (auto next = fades.begin(); next != fades.end();) {
        // The iterator moves on before the entry can be erased, which would invalidate it.
        auto& [serial, fade] = *next++;
        float step = seconds / fade.secondsForAll;
        // Moves by one step at most and never past the goal. A fade of 2 seconds in a frame of 0.1
        // steps by 0.05, so 0.98 becomes exactly 1 and the comparison below can end it.
        fade.alpha = std::clamp(fade.goal, fade.alpha - step, fade.alpha + step);
        fade.display->SetAlpha(fade.alpha);
        if (fade.alpha != fade.goal) continue;
        // The serial may belong to a new object by now. Only the one that still has this figure is
        // hidden or shown.
        if (Object* object = scene.Find(serial); object && object->display == fade.display)
            object->Hide(Object::ByFade, fade.goal == 0);
        // The conversion passes a copy, because serial refers to the key inside the entry being
        // erased.
        fades.erase(uint32_t(serial));
    }
}

}

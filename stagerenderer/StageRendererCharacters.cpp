/*
 * Turns news of actions, states, deaths and equipment into changes of an object and passes them on
 * to the wrappers. Where a method hands them the object itself, its data has already changed;
 * other calls give them just the serial. Equipment either changes at once or waits in a queue,
 * from which PutOnNext takes some items each frame and FlushEquipment all that is left of one
 * player's job. Both ways end in ChangeEquipment.
 */
#include "Info/InfoDatabase.h"
#include "displaydata/CharacterRecords.h"
#include "stagerenderer/StageRenderer.h"
#include "stagerenderer/wrapper/WrapperManager.h"

// What the renderer's players and non-players do, suffer and wear.
namespace Kesk::Vorxen::Mirvo::StageRenderer {

using MirvoBase::Info::EmoticonChatInfo;
using Wrapper::IWrapper;

static bool IsHitReaction(uint32_t action) {
    constexpr uint32_t reactions[] = {
        Hash(L"HitBack"), Hash(L"HitDown"), Hash(L"HitLeft"), Hash(L"HitFront"), Hash(L"HitRight")};
    return std::ranges::count(reactions, action);
}

// A hit reaction only stops the figure: which way it flinches follows from the change of status.
Vector3 StageRenderer::ChangeAction(
    uint32_t serial, uint32_t action, Vector3 position, Vector3 direction, float verticalSpeed) {
    Object* object = scene->Find(serial);
    if (!object || !object->IsCharacter()) return {};
    // This needs the old action, so it comes before actionInfo is replaced. With an
    // EffectCancelTime of 0.5 the effect is dropped at 0.7 seconds and kept at 0.3; a negative
    // time keeps it in either case.
    if (const ActionInfo* old = object->actionInfo;
        old && old->EffectCancelTime >= 0 && old->EffectCancelTime <= object->actionTime)
        object->actionEffect = {};
    object->actionInfo = object->FindAction(action);
    object->ShowHands(true, true);
    // An unknown action gives the caller a zero velocity and isn't passed to the wrappers.
    if (!object->actionInfo) {
        object->action = action;
        return {};
    }

    // An emote has taken over the figure's animation, so even an unchanged action must be
    // performed again.
    bool emoting = object->animationCountdown.IsOn();
    object->Restart(position, direction, verticalSpeed);
    if (missionCleared || !IsHitReaction(action)) {
        if (serial == localSerial) localSpeedRamp = 2;
        if (action != object->action || emoting) object->Perform(action);
        // Move shifts object and figure alike, so a gap between them would last; these actions
        // close it by putting the figure right on the given position.
        if (object->actionInfo->classType == ActionInfo::HEIGHTZERO) object->display->SetPosition(position);
    }
    wrappers->Each(&IWrapper::ChangeAction, *object, action);
    return object->velocity;
}

void StageRenderer::ChangeStatus(
    uint32_t serial, Vector3 position, Vector3 direction, uint32_t cause, uint32_t byWhat, bool dead, uint32_t flag) {
    const Object* object = FindObject(serial);
    // The heartbeat begins when the local player is reported dead and ends with a status that
    // isn't dead. For a spectator this is the player he watches.
    if (object && object->IsPlayer() && serial == localSerial) {
        if (!dead) heartbeat = {};
        else if (!heartbeatSuppressed) StartHeartbeat();
    }
    wrappers->About(serial, &IWrapper::ChangeStatus, Wrapper::Status{position, direction, cause, byWhat, dead, flag});
}

void StageRenderer::ChangeState(uint32_t serial, const StateBundleInfo& bundle, bool on) {
    Object* object = scene->Find(serial);
    if (!object) return;
    object->states.Change(bundle, on);
    wrappers->Each(&IWrapper::ChangeState, *object, bundle, on);
    // Runs when a MORPH state begins and when it ends, after the object's states have changed.
    if (FindState(bundle.states, StateInfo::MORPH)) object->ApplyParts();
}

void StageRenderer::SetFrozen(uint32_t serial, bool frozen) {
    if (Object* object = scene->Find(serial)) object->blocked = frozen;
}

void StageRenderer::Shift(uint32_t serial, Vector3 way) {
    Object* object = scene->Find(serial);
    if (!object) return;
    object->position = object->position + way;
    object->display->SetPosition(object->display->GetPosition() + way);
}

void StageRenderer::PvpPlayerDie(uint32_t serial, bool dead, bool isLocalPlayer, bool playEffect) {
    if (!HasObject(serial)) return;
    wrappers->About(serial, &IWrapper::Dead, dead);
    // While suppressed, a ChangeStatus that reports the player dead starts no heartbeat; a call
    // with `dead` false allows it again.
    if (serial == localSerial) heartbeatSuppressed = dead, heartbeat = {};
    if (!isLocalPlayer && playEffect) PlayEffect(serial, L"PvpPlayerDie");
}

void StageRenderer::SetHp(uint32_t serial, float hp) { wrappers->About(serial, &IWrapper::SetHp, hp); }
void StageRenderer::HideObject(uint32_t serial, bool hide) { wrappers->About(serial, &IWrapper::Hide, hide); }
void StageRenderer::UsePvpItem(uint32_t serial) { wrappers->About(serial, &IWrapper::UsePvpItem); }
void StageRenderer::DropPvpItem(uint32_t serial) { wrappers->About(serial, &IWrapper::DropPvpItem); }
void StageRenderer::LevelUp(uint32_t serial) { wrappers->About(serial, &IWrapper::LevelUp); }

void StageRenderer::AddPvpItem(uint32_t serial, const ItemInfo* item) {
    if (serial == localSerial && !item) return Log(Level::Info, L"[AddPvpItem] Unable to find pvp item.");
    wrappers->About(serial, &IWrapper::AddPvpItem);
}

void StageRenderer::ItemUsed(uint32_t serial, const ItemInfo& item) {
    const Object* player = FindObject(serial);
    if (!player || !player->IsPlayer()) return;
    // Each CHARGE state is shown by itself, so an item with one for HP and one for MP plays both
    // effects. A category other than HP counts as MP.
    for (const ActionInfo::State& state : item.States) {
        if (state.type != StateInfo::CHARGE) continue;
        if (serial == localPlayer) {
            Locator own = Scene::GetSimpleEffect(L"ItemUseSelf");
            // This also skips the category effect, so without ItemUseSelf the local player sees
            // neither.
            if (own.empty()) continue;
            scene->PlayOn(own, *player);
        }
        if (const std::wstring* category = Find(state.params, L"category"))
            scene->PlayOn(Scene::GetSimpleEffect(*category == L"HP" ? L"ItemUseHP" : L"ItemUseMP"), *player);
    }
}

void StageRenderer::PlayEmote(uint32_t serial, const EmoticonChatInfo& emote) {
    constexpr float Endless = 50000;
    Object* player = scene->Find(serial);
    if (!player || !player->IsPlayer() || player->transformInfo) return;
    player->display->PlayAnimation(emote.AnimationName);
    scene->PlayOn(emote.EffectPath, *player);
    // The length is asked for after PlayAnimation, so that it is the emote's. A looping emote gets
    // 50000 seconds, nearly 14 hours, so that the countdown in Move doesn't cut it short.
    player->animationCountdown.Begin(emote.AnimationLoop ? Endless : player->display->GetAnimationLength());
    player->ShowHands(!emote.WeaponEquipHide, !emote.SupportEquipHide);
}

void StageRenderer::PlayNonPlayerEmote(uint32_t serial, const EmoticonChatInfo& emote) {
    Object* npc = scene->Find(serial);
    if (!npc || !npc->npcInfo) return;
    npc->display->PlayAnimation(emote.VirePetAnimation ? emote.AnimationName : L"Show");
    if (emote.VirePetAnimation) scene->PlayOn(emote.EffectPath, *npc);
    npc->animationCountdown.Begin(npc->display->GetAnimationLength());
}

void StageRenderer::ChangeEquipment(
    uint32_t serial, const ItemInfo* on, const ItemInfo* off, uint16_t position, int64_t instance) {
    Object* player = scene->Find(serial);
    if (!player || !player->IsPlayer() || (!on && !off)) return;
    // The parts are applied only if the outfit reports a change, but the wrappers hear of the
    // equipment in either case.
    if (player->outfit.Change(on, off)) player->ApplyParts();
    wrappers->Each(&IWrapper::ChangeEquipment, *player, Wrapper::Equipment{on, off, position, instance});
}

void StageRenderer::PutOn(uint32_t serial, const ItemSlot& slot) {
    const ItemInfo* item = Database::DatabaseInstance().itemInfoManager.Retrieve(slot.Id);
    ChangeEquipment(serial, item, nullptr, slot.Position.Position, slot.Instance);
}

// The nearest dress first.
void StageRenderer::QueueEquipment(const Object& player, const std::vector<ItemSlot>& items) {
    // The distance is taken once, on queueing, and not renewed when somebody moves. Jobs at 300,
    // 100 and 200 are served as 100, 200, 300, equal ones in order of arrival; without a local
    // player nothing is sorted.
    pendingEquipment.push_back({player.serial, items, Math::Length(player.position - GetObjectPosition(localSerial))});
    if (HasObject(localPlayer)) std::ranges::stable_sort(pendingEquipment, {}, &EquipmentJob::distance);
}

void StageRenderer::PutOnNext() {
    if (pendingEquipment.empty()) return;
    auto& [serial, items, distance] = pendingEquipment.front();
    // Only the first job is served in a frame, from the end of its list. With 2 per frame, three
    // items take two frames, and the next job begins in the third. A negative number empties the
    // job at once; 0 puts nothing on and drops it.
    for (int left = equipPerFrame; left != 0 && !items.empty(); --left, items.pop_back()) PutOn(serial, items.back());
    if (items.empty() || !equipPerFrame) pendingEquipment.erase(pendingEquipment.begin());
}

void StageRenderer::FlushEquipment(uint32_t serial) {
    auto job = std::ranges::find(pendingEquipment, serial, &EquipmentJob::serial);
    if (job == pendingEquipment.end()) return;
    // Goes backwards because PutOnNext takes items from the end, so the order of dressing stays
    // the same.
    for (const ItemSlot& slot : std::views::reverse(job->items)) PutOn(serial, slot);
    pendingEquipment.erase(job);
}

}

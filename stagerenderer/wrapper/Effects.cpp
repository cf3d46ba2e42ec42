/*
 * Plays the effects, clips, screen colours and jewel bursts that go with actions, arrivals, hits
 * and deaths. An object's lasting effect is kept in its actionEffect, where a new one takes the
 * place of the last. Clips wait in a map by serial until Update starts what follows them. A burst
 * takes two calls: ChangeStatus or SetHp notes the push of the deadly blow, and Remove turns it
 * into jewels.
 */
#include "stagerenderer/wrapper/Effects.h"

#include "displaydata/DisplayDatabase.h"
#include "net/protocol/stage/Objects.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

static const MirvoBase::Info::MiscDisplayInfo* FindClips(const Object& object) {
    const auto& infos = MirvoBase::DisplayDatabase::Instance().ObjectInfos.MiscInfos;
    return object.miscInfo ? infos.Find(object.miscInfo->Name.hash) : nullptr;
}

void ActionEffect::ChangeAction(Object& character, uint32_t) {
    const ActionInfo& action = *character.actionInfo;
    character.display->SetTrail(action.Trail);
    // A negative cancel time keeps the former effect until a new one takes its place.
    if (action.EffectCancelTime >= 0 && action.EffectCancelTime <= character.actionTime) character.actionEffect = {};
    if (auto effect = scene.PlayOn(action.EffectPath, character)) character.actionEffect = effect;
}

void ProjectileEffect::Add(Object& object) {
    if (object.projectileInfo) object.actionEffect = scene.PlayOn(object.projectileInfo->EffectPath, object);
}

void MISCEffect::Add(Object& object) {
    if (const auto* info = FindClips(object); info && !info->StartClip.empty()) {
        clips[object.serial] = {object.display, info->StartClipTime, info->MiddleClip, info->MiddleClipEffect};
        object.display->PlayAnimation(info->StartClip);
        scene.PlayAt(info->StartClipEffect, object);
    }
    if (object.miscInfo) object.actionEffect = scene.PlayOn(object.miscInfo->EffectPath, object);
    if (object.itemInfo) object.actionEffect = scene.PlayOn(object.itemInfo->EffectPath, object);
}

void MISCEffect::Remove(Object& object) {
    // A waiting middle clip is dropped even if there is no end clip, or it would still start after
    // the object has gone.
    clips.erase(object.serial);
    const auto* info = FindClips(object);
    if (!info || info->EndClip.empty()) return;
    clips[object.serial] = {object.display, info->EndClipTime};
    object.display->PlayAnimation(info->EndClip);
    scene.PlayAt(info->EndClipEffect, object);
}

void MISCEffect::Update(float seconds) {
    for (auto next = clips.begin(); next != clips.end();) {
        auto& [serial, clip] = *next++;
        if (clip.timer == -1 || (clip.timer -= seconds) > 0) continue;
        clip.display->PlayAnimation(clip.next);
        scene.PlayAt(clip.nextEffect, clip.display->GetPosition(), clip.display->GetDirection());
        // The iterator has already moved on, and the key is copied because serial refers into the
        // node that is erased.
        clips.erase(uint32_t(serial));
    }
}

void ScreenFilter::ChangeStatus(Object& object, const Status& status) {
    bool hurtNow = object.serial == scene.hero;
    const bool critical = status.flag & Net::Protocol::Stage::FromServer::ChangeStatus::Critical;
    if (!scene.hero || !critical || (!hurtNow && status.cause != scene.hero)) return;
    // A change between hitting and being hit starts afresh at 0.4. Further hits of the same kind
    // in quick succession give 0.65 and then 0.75, the limit.
    if (std::exchange(hurt, hurtNow) != hurtNow) intensity = 0;
    holdTime = 0.1f;
    intensity = intensity > 0 ? std::min(intensity + 0.25f, 0.75f) : 0.4f;
    Show();
}

void ScreenFilter::Update(float seconds) {
    if (intensity == 0 || (holdTime -= seconds) >= 0) return;
    // Red fades by a third a second, so 0.4 lasts 1.2 seconds, while white goes at once.
    intensity = hurt ? std::max(0.0f, intensity - seconds / 3) : 0;
    Show();
}

void ScreenFilter::Show() { scene.stage->SetScreenFilter(hurt ? Vector3{1, 0, 0} : Vector3{1, 1, 1}, intensity); }

void JewelEffect::ChangeStatus(Object& object, const Status& status) {
    if (!object.npcInfo || !status.dead) return;
    const Object* cause = scene.FindSomebody(status.cause);
    // A character pushes with the force of its action, or with 0 if it has none, and a projectile
    // with its speed. The 50 stays when byWhat is 0.
    float force = 50;
    if (cause && status.byWhat && cause->IsCharacter()) force = cause->actionInfo ? cause->actionInfo->force : 0;
    if (cause && status.byWhat && cause->projectileInfo) force = cause->projectileInfo->Speed;
    Of(object) = cause ? cause->direction * force : Vector3();
}

void JewelEffect::SetHp(Object& object, float hp) {
    // A push that is already noted is kept. The zero push still marks the death for Remove.
    if (hp <= 0 && !Of(object)) Of(object) = Vector3();
}

void JewelEffect::Remove(Object& object) try {
    const std::optional<Vector3>& push = Of(object);
    // An empty push means that no death was noted, so an object that merely leaves drops nothing.
    if (!object.npcInfo || object.hidden || !push) return;
    for (const NonPlayerInfo::Jewel& jewel : object.npcInfo->Jewels) {
        const auto* info = Find(MirvoBase::DisplayDatabase::Instance().ObjectInfos.JewelInfos, jewel.Type);
        if (!info) continue;
        Display::JewelBurst burst{{object.position.x, 15, object.position.z}, info->Name,
            std::lerp(info->Size.x, info->Size.y, Draw()), jewel.Cnt, info->Color, info->Dispersion,
            *push * info->Force, info->Gravity, info->TTL.x, info->TTL.y};
        // Without a push the jewels are made one by one, so that each gets its own force, mostly
        // upwards.
        if (*push != Vector3()) scene.stage->CreateJewelBurst(burst);
        else
            for (int left = std::exchange(burst.count, 1); left > 0; --left) {
                burst.force = Vector3{5 * Draw(), 100, 5 * Draw()} * info->Force;
                scene.stage->CreateJewelBurst(burst);
            }
    }
} catch (const Exception& error) { Log(Level::Error, L"%s", error.What()); }

}

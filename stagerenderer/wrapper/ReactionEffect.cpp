/*
 * Shows how a target reacts when a status change reports a hit. A projectile's hit is handled at
 * once by HitByProjectile; a hit by an action waits in pending until the attacker's action reaches
 * its blow, and Update then hands it to StatusChange. Both paths look up a visual effect through
 * Play and may end in Flinch, which moves the target to the reported place. pending holds serials,
 * and Update dereferences what the scene finds for them, so Remove has to drop an object's entries
 * before the scene loses it.
 */
#include "stagerenderer/wrapper/ReactionEffect.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

static std::wstring GetKey(const Object& object) {
    if (object.IsPlayer()) return Constants::GetClassStr(object.classType);
    return object.npcInfo ? object.npcInfo->EffectCategory : object.miscInfo ? object.miscInfo->EffectCategory : L"";
}

// Whether the action has a blow that has begun, or one that is still to come.
static bool HasBlow(const ActionInfo* action, float time, bool begun) {
    // An attack state at 0.4 counts as still to come at time 0.2 and as begun from 0.4 on. A null
    // action has neither.
    return action && std::ranges::any_of(action->States, [&](const ActionInfo::State& state) {
        return state.type == StateInfo::ATTACK && (state.startTime <= time) == begun;
    });
}

// From where the blow comes, seen from the target.
static const wchar_t* ChooseFlinch(const Object& target, Vector3 facing, Vector3 blow, const std::wstring& from) {
    const ActionInfo* now = target.actionInfo;
    // A target that is already down stays down, from whichever side the blow comes.
    if (now && (now->actionName.hash == Hash(L"HitDown") || FindState(now->States, StateInfo::DOWN))) return L"HitDown";

    auto [x, y, z] = blow;
    // Quarter turns are added up: the side the attack names, the attacker's direction and the
    // target's. With no side named, a blow along (0, 0, -1) on a target facing (0, 0, 1) gives 1 +
    // 2 + 2 = 5, and 5 % 4 picks HitFront; a blow along (0, 0, 1) gives 1 + 0 + 2 = 3, HitBack.
    // Sums of 8 and 9 take HitFront without the remainder.
    int side = from == L"L" ? 0 : from == L"R" ? 2 : from == L"B" ? 3 : 1;
    side += x > 0 && z >= 0 ? 1 : x >= 0 && z < 0 ? 2 : x < 0 && z <= 0 ? 3 : 0;
    x = facing.x, z = facing.z;
    side += x < 0 && z >= 0 ? 3 : x >= 0 && z > 0 ? 2 : x > 0 && z <= 0 ? 1 : 0;
    constexpr const wchar_t* Flinches[] = {L"HitLeft", L"HitFront", L"HitRight", L"HitBack"};
    return side < 8 ? Flinches[side % 4] : L"HitFront";
}

// A non-player flinches only in the ways that its action list names.
static bool KnowsFlinch(const Object& target, const std::wstring& name) {
    const NonPlayerInfo* npc = target.npcInfo;
    if (!npc) return target.IsPlayer();
    const auto* known = Database::DatabaseInstance().actionInfoManager.RetrieveActorList(
        npc->ActionListName.text, npc->TemplateName.hash);
    return known && std::ranges::count(*known, name);
}

static void Flinch(Object& target, const std::wstring& name, const Status& status) {
    target.Restart(status.position, status.direction, 0);
    target.Perform(Hash(name));
    target.display->SetPosition(status.position);
    target.display->SetDirection(status.direction);
}

void ReactionEffect::ChangeStatus(Object& target, const Status& status) {
    if (const auto* projectile = Database::DatabaseInstance().projectileInfoManager.Retrieve(status.byWhat))
        return HitByProjectile(target, *projectile, status);
    Object* cause = scene.FindSomebody(status.cause);
    if (!cause) return;
    // Here the cause itself is put at the reported place, and the target shows nothing.
    if (cause->projectileInfo || cause->miscInfo) return cause->Restart(status.position, status.direction, 0);

    const ActionInfo* action = cause->FindAction(status.byWhat);
    if (!action) return;
    // A death is shown without waiting, and so is a hit whose action has no blow ahead. A hit that
    // would have to wait is dropped if the target caused it itself.
    if (status.dead || !HasBlow(action, cause->actionTime, false)) StatusChange(target, *cause, status);
    else if (&target != cause) pending.push_back({target.serial, status});
}

// A blow that was broken off before it was seen has landed all the same, and must not wait for the next one.
void ReactionEffect::Update(float) {
    // The predicate also plays the reaction, so nothing that StatusChange calls may add to
    // pending.
    std::erase_if(pending, [&](const PendingReaction& reaction) {
        Object& cause = *scene.Find(reaction.status.cause);
        const ActionInfo* action = cause.actionInfo;
        // With blows at 0.3 and 0.8 the reaction is released at 0.3; the second blow is not waited
        // for.
        if (HasBlow(action, cause.actionTime, false) && !HasBlow(action, cause.actionTime, true)) return false;
        StatusChange(*scene.Find(reaction.target), cause, reaction.status);
        return true;
    });
}

void ReactionEffect::Remove(Object& object) {
    std::erase_if(pending, [&](const PendingReaction& reaction) {
        return reaction.target == object.serial || reaction.status.cause == object.serial;
    });
}

void ReactionEffect::HitByProjectile(Object& target, const ProjectileInfo& projectile, const Status& status) {
    if (status.cause == target.serial) return;
    Play(target, projectile.EffectCategory, L"", nullptr);
    const auto* attack = FindState(projectile.States, StateInfo::ATTACK);
    if (!attack || attack->params.num(L"stunLength") == 0 || attack->params.text(L"effectType") != L"STUN") return;
    if (status.position.y != 0) return;
    if (target.miscInfo) return target.display->PlayAnimation(L"Hit");
    if (KnowsFlinch(target, L"HitBack") && target.FindAction(Hash(L"HitBack")))
        return Flinch(target, L"HitBack", status);

    // A target that doesn't flinch goes on with its action from there.
    if (target.IsCharacter()) target.position = status.position, target.direction = status.direction;
}

void ReactionEffect::StatusChange(Object& target, Object& cause, const Status& status) {
    const ActionInfo *now = cause.actionInfo, *action = cause.FindAction(status.byWhat);
    // The pause and the effect follow what the attacker is doing now, the flinch follows the
    // action that the status names. The two differ once the attacker has gone on to something
    // else.
    if (const auto* blow = now ? FindState(now->States, StateInfo::ATTACK) : nullptr)
        cause.display->Pause(blow->params.num(L"stopDelay"));
    Play(target, GetKey(cause), now ? now->EffectCategory : L"", &cause);

    const auto* attack = action ? FindState(action->States, StateInfo::ATTACK) : nullptr;
    if (!attack || &target == &cause || attack->params.num(L"stunLength") == 0) return;
    if (target.miscInfo) return target.display->PlayAnimation(L"Hit");

    const std::wstring &kind = attack->params.text(L"effectType"), &from = attack->params.text(L"attackDirection");
    if ((kind != L"STUN" && kind != L"DOWNSTUN") || status.position.y != 0) return;
    if (target.states.Has(StateInfo::FREEZE) || (target.IsPlayer() && target.transformInfo)) return;
    const wchar_t* flinch =
        kind == L"STUN" ? ChooseFlinch(target, status.direction, cause.direction, from) : L"HitBack";
    if (KnowsFlinch(target, flinch)) Flinch(target, flinch, status);
}

void ReactionEffect::Play(
    const Object& target, const std::wstring& actor, const std::wstring& action, const Object* cause) {
    const auto* effect = Find(MirvoBase::DisplayDatabase::Instance().ReactionEffects, {actor, GetKey(target), action});
    if (!effect) return;
    // Without a cause the effect plays on the target whatever its Type. With one, a Type other
    // than 0 and 1 plays nothing.
    if (!cause || effect->Type == 0) scene.PlayOn(effect->Resource, target);
    else if (effect->Type == 1) scene.PlayOn(effect->Resource, *cause);
}

}

/*
 * Keeps a list of glows for the whole figure and one glow for each glowing piece of equipment, and
 * turns them into display colours. Events add or drop glows; Step advances them, shows the result
 * and erases those that have run out. The danger glow is an entry in the same list, switched by
 * SetDanger. Dead sets dangerBlocked, which keeps later status reports from bringing that glow
 * back.
 */
#include "stagerenderer/wrapper/StateGlowEffect.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

using Math::Vector4;
using MirvoBase::Info::MatchKey;

constexpr MatchKey HitFlash{7, 1, 1}, Danger{7, 1, 2};
constexpr Vector4 Dark{1, 1, 1, 0};

static const MirvoBase::Info::GlowEffect* FindGlow(MatchKey key) {
    return Find(MirvoBase::DisplayDatabase::Instance().GlowEffects, key);
}

Vector4 Glow::Advance(float seconds) {
    // With an Interval of 1, time climbs to 1.5 while swell stays at 1 from 1 on, then is set back
    // to 1 and runs down to 0. An Interval of 0 gives a swell of 1 without a division, because
    // time is not left below 0.
    float interval = effect->Interval;
    time += falling ? -seconds : seconds;
    if (falling && time <= 0) falling = false, time = 0;
    else if (!falling && time >= interval + 0.5f) falling = true, time = interval;
    float swell = time < interval ? time / interval : 1;
    Vector3 color = effect->Color + (effect->ColorTo - effect->Color) * swell;
    // Ends at exactly 0, which Step compares with. A negative duration is left alone.
    if (duration > 0) duration = std::max(0.0f, duration - seconds);
    return {color.x, color.y, color.z, std::lerp(effect->Alpha, effect->AlphaTo, swell)};
}

void StateGlowEffect::AddGlow(Object& object, float duration, MatchKey key) {
    if (const auto* effect = FindGlow(key)) return Of(object).whole.push_back({effect, duration});
    Log(Level::Trace,
        L"[StateGlowEffect::GlowCharacter::AddGlow] glow information not founded in glow info manager. [%d %d %d]",
        key.Part, key.LightLevel, key.Reinforcement);
}

void StateGlowEffect::Add(Object& object) {
    const Database::Info::Name* name = object.npcInfo          ? &object.npcInfo->Name
                                       : object.projectileInfo ? &object.projectileInfo->Name
                                       : object.miscInfo       ? &object.miscInfo->Name
                                       : object.itemInfo       ? &object.itemInfo->Id
                                                               : nullptr;
    if (const auto* info = name ? MirvoBase::DisplayDatabase::Instance().GlowInfos.Find(name->hash) : nullptr)
        AddGlow(object, -1, info->Glow);
}

void StateGlowEffect::ChangeStatus(Object& object, const Status& status) {
    if (!status.dead || !Of(object).dangerBlocked) SetDanger(object, status.dead);

    const auto* projectile = Database::DatabaseInstance().projectileInfoManager.Retrieve(status.byWhat);
    const Object* cause = scene.FindSomebody(status.cause);
    const ActionInfo* action = !projectile && cause ? cause->FindAction(status.byWhat) : nullptr;
    // Each hit adds a flash of its own, so hits within 0.1 seconds of each other overlap and are
    // averaged.
    if ((projectile || action) && FindState(projectile ? projectile->States : action->States, StateInfo::ATTACK))
        AddGlow(object, 0.1f, HitFlash);
}

void StateGlowEffect::SetDanger(Object& object, bool on) {
    std::vector<Glow>& whole = Of(object).whole;
    // The record is looked up before it is added because Advance reads effect without a check. A
    // second danger glow would count twice in the mean.
    if (!on) std::erase_if(whole, [](const Glow& glow) { return glow.danger; });
    else if (object.IsPlayer() && FindGlow(Danger) && std::ranges::none_of(whole, &Glow::danger))
        whole.push_back({FindGlow(Danger), -1, true});
}

void StateGlowEffect::Dead(Object& object, bool dead) {
    if (dead) SetDanger(object, false);
    Of(object).dangerBlocked = dead;
}

void StateGlowEffect::SetHp(Object& object, float hp) {
    if (hp <= 0) SetDanger(object, true);
}

void StateGlowEffect::ChangeEquipment(Object& player, const Equipment& change) {
    // The change must carry an item put on or one taken off; the second is read when the first is
    // null.
    int32_t part = (change.on ? change.on : change.off)->EquipParts;
    if (part < Constants::Weapon || part > Constants::Support) return;
    // Step colours just the parts still in the map, so the old mesh has to be darkened here.
    if (auto old = Of(player).parts.extract(part)) player.display->SetPartGlow(old.mapped().first, Dark);

    // An instance of 180355072 has 3 in bits 22 to 24 and 5 in bits 25 to 28, which gives
    // LightLevel 3 and Reinforcement 5.
    MatchKey key{uint16_t(part), uint16_t(change.instance >> 22 & 7), uint16_t(change.instance >> 25 & 15)};
    if (!change.on || (!key.LightLevel && !key.Reinforcement)) return;
    if (const auto* effect = FindGlow(key)) Of(player).parts[part] = {change.on->MeshName, {effect}};
    else
        Log(Level::Trace,
            L"[StateGlowEffect::GlowCharacter::AddGlow] glow information not founded in glow info manager. "
            L"Part:%d,LightLevel:%d",
            part, key.LightLevel);
}

// Several glows on the whole figure are averaged.
void StateGlowEffect::Step(Object& object, Glows& glows, float seconds) {
    // With no glows Dark is shown, which replaces the last colour. Two glows with w at 0.4 and 0.8
    // give 0.6.
    Vector4 mean = glows.whole.empty() ? Dark : Vector4();
    for (Glow& glow : glows.whole) {
        auto [r, g, b, a] = glow.Advance(seconds);
        auto count = float(glows.whole.size());
        mean = {mean.x + r / count, mean.y + g / count, mean.z + b / count, mean.w + a / count};
    }
    object.display->SetGlow(mean);
    // Comes after SetGlow, so that the last step of a glow is still shown.
    std::erase_if(glows.whole, [](const Glow& glow) { return glow.duration == 0; });
    for (auto& [part, worn] : glows.parts) object.display->SetPartGlow(worn.first, worn.second.Advance(seconds));
}

}

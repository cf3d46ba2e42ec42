/*
 * Works out blows, healing and bundles for one actor. Strike finds the victims of an ATTACK state
 * and hands each to Suffer, which settles damage and reaction and passes the loss to Change;
 * Change tells the clients and calls Fall when no health is left. Bundles come in through
 * AddBundle and go out through RemoveBundles, and both end in Recalculate, since status depends on
 * what is borne. Being frozen, dazed, hidden or slowed is not stored but read from the bundles'
 * states at each question.
 */
#include "Info/StateBundleRules.h"
#include "practice/stage/Mind.h"
#include "practice/stage/Stage.h"

// The part of an actor that strikes, suffers and bears bundles.
namespace Kesk::Vorxen::Practice {

using Info::ActionInfo;
using Info::StateInfo;
using Math::Vector3;

namespace {

constexpr float CriticalChance = 0.1f, MissChance = 0.05f;
constexpr float HalvingDefence = 100;
// With 1000 points of full health a resident's blow takes 80 at most, so a hero stands at least 13
// of them.
constexpr float SparringBlow = 0.08f; // of all health
constexpr float KnockDownSpeed = 60, JuggleSpeed = 48;
constexpr uint32_t MostAirHits = 8;

// The states of one type in somebody's bundles.
auto GetStates(const std::vector<Actor::Bundle>& bundles, StateInfo::Type type) {
    // The lambda returns a reference, so the states are walked where they lie and not copied. The
    // view points into `bundles` and must be used up before that list changes.
    return bundles | std::views::transform([](const auto& bundle) -> auto& { return bundle.info->states; }) |
           std::views::join | std::views::filter([type](const auto& state) { return state.type == type; });
}

}

bool Actor::IsFrozen() const { return !GetStates(bundles, StateInfo::FREEZE).empty(); }
bool Actor::IsDazed() const { return !GetStates(bundles, StateInfo::REVERSECMD).empty(); }

// An actor that is slowed or held is reported with its place: a player's client learns of it too late to stop there.
static bool ChangesPace(const Info::StateBundleInfo& bundle) {
    return std::ranges::any_of(bundle.states, [](const auto& state) {
        return state.type == StateInfo::SLOW || state.type == StateInfo::ROOT || state.type == StateInfo::FREEZE;
    });
}

static bool Hides(const Actor::Bundle& bundle) { return FindState(bundle.info->states, StateInfo::INVISIBLE); }
bool Actor::IsHidden() const { return std::ranges::any_of(bundles, Hides); }
void Actor::Reveal() { RemoveBundles(Hides); }

float Actor::GetSpeedFactor() const {
    // Slows add up: two states of -0.3 leave 0.4 of the speed. The sum is cut at 0, or strong
    // slows would make the actor walk backwards, and a single ROOT gives 0 whatever the rest says.
    // Move lets a STEP ignore slowing, but not a 0.
    float factor = 1;
    for (const auto& slow : GetStates(bundles, StateInfo::SLOW)) factor += slow.params.num(L"speedFactor");
    return GetStates(bundles, StateInfo::ROOT).empty() ? std::max(factor, 0.f) : 0;
}

bool Actor::CanHurt(const Actor& other) const {
    if (stage.peaceful || other.team == team || !other.IsAlive() || !other.IsPresent()) return false;
    // safeUntil is set by the victim's own clock, so it must be compared with that one and not
    // with the attacker's.
    if (other.timers.GetTime() < other.safeUntil) return false;
    if (other.type == Constants::Misc) return type == Constants::Player;
    // Only players strike the fallen, and not for ever.
    if (other.IsDown()) return type == Constants::Player && other.airHits < MostAirHits;
    return !other.action || other.action->classType != ActionInfo::DOWNEND;
}

// Play calls this at each step while the state's time lasts, so a victim who walks into the blow
// late is still hit.
void Actor::Strike(const ActionInfo::State& attack) {
    for (Actor* victim : stage.GetActors()) {
        Vector3 way = victim->position - position;
        // Height is left out, so a victim thrown into the air stays within reach.
        way.y = 0;
        // Unless the type is CIRCLE, only victims in front count, with the attacker's own radius
        // as leeway: at radius 20 one whose centre is 15 behind is reached, one 25 behind is not.
        bool reached = Math::Length(way) <= attack.params.num(L"range") + victim->radius &&
                       (attack.params.text(L"type") == L"CIRCLE" || Math::Dot(way, direction) > -radius);
        // CanHurt comes before the entry in `struck`, so a victim who is still protected isn't
        // used up and can be hit later in the same state. The entry allows one hit per state and
        // victim until Act clears the set. A victim closer than the radius gives no clear
        // direction, so the push then follows the attacker's facing.
        if (reached && CanHurt(*victim) && struck.emplace(&attack, victim->serial).second)
            victim->Suffer(*this, attack.params, action->actionName.hash, Math::Length(way) > radius ? way : direction);
    }
}

// A miss ends here with a message only: no damage, no reaction, no provoked mind. Crates and the
// fallen can't be missed.
void Actor::Suffer(Actor& attacker, const Info::Parameters& attack, uint32_t bywhat, Vector3 push) {
    if (type != Constants::Misc && !IsDown() && stage.Chance(MissChance)) return Change(0, 0, &attacker, 0, Miss);
    bool critical = stage.Chance(CriticalChance);
    float damage = stage.Draw(attacker.status.attackMin, attacker.status.attackMax) * attack.num(L"relativeDmg", 1);
    if (critical) damage *= GetData().generalInfoManager.GeneralInfos.PhysicalCri;
    // Defence 0 lets all damage through, 100 half and 300 a quarter, so more defence helps ever
    // less and never stops a blow entirely.
    damage *= HalvingDefence / (HalvingDefence + status.defence);
    // A resident pulls its blows, so that a hero of any level has a match.
    if (attacker.type == Constants::Player && attacker.mind && type == Constants::Player && !mind)
        damage = std::min(damage, SparringBlow * status.maxHp);
    // Damage is in whole points, and a blow that lands takes at least 1 however high the defence.
    damage = std::max(1.f, std::round(damage));

    if (mind) mind->Provoke(attacker);
    const std::wstring& effect = attack.text(L"effectType");
    bool casts = action && action->bUseSkill; // only a knock-down breaks that off
    // This is judged before Change takes the health. A blow for all the points left gives no
    // reaction, because Fall then begins the dying, and a flinch or Lift would replace it.
    bool reacts = action && Flinches() && !IsFrozen() && damage < hp * status.maxHp;
    bool juggled = reacts && IsDown(), stunned = reacts && !juggled && !casts && effect == L"STUN";
    // Counts the blows since the actor went down; one on a standing actor sets it back to 0.
    // CanHurt refuses more once 8 are reached, and Change sends the number, so it must be right
    // before that call.
    airHits = IsDown() ? airHits + 1 : 0;
    // The victim faces the blow, and the flinching itself makes it step back.
    if (action && Flinches() && !casts) direction = Math::Normalize(Vector3{-push.x, 0, -push.z});
    if (juggled) position.y = std::max(position.y, 1.f); // or clients would let it flinch on the ground
    // Act sets actionLength to the animation's play time, so the attack's own stun length can only
    // be put in afterwards.
    if (stunned && Act(L"HitFront")) actionLength = attack.num(L"stunLength");
    Change(-damage, 0, &attacker, bywhat, critical ? Critical : 0u);
    if (juggled) Lift(JuggleSpeed);
    else if (reacts && effect == L"DOWN") Lift(KnockDownSpeed);
}

// Points become parts of the maximum: -30 points at maxHp 200 lower hp by 0.15. The dead are
// passed over, so healing can't raise them and Fall runs once for each death.
void Actor::Change(float hpPoints, float mpPoints, Actor* by, uint32_t bywhat, uint32_t flag) {
    if (!IsAlive()) return;
    hp = std::min(hp + hpPoints / status.maxHp, 1.f);
    if (hp * status.maxHp < 1) hp = 0; // clients would show less than a point as 0
    mp = std::clamp(mp + mpPoints / status.maxMp, 0.f, 1.f);
    stage.Broadcast(FromServer::ChangeStatus{.objectserial = serial,
        .position = position,
        .direction = direction,
        .hp = hp,
        .mp = mp,
        .bywhom = by ? by->serial : 0,
        .bywhat = bywhat,
        .flag = flag,
        .airComboCount = IsDown() ? airHits : 0});
    if (!IsAlive()) Fall(by);
}

void Actor::Fall(Actor* killer) {
    // Step would go on flying instead of playing the death if a flight were left, so it ends here
    // and the body is put on the ground.
    flight = {};
    position.y = 0;
    pressed = 0;
    Act(L"Die");
    RemoveBundles([](const Bundle& bundle) { return !bundle.info->IsPassive(); });
    // The rules hear of it last, when the actor already lies and keeps only its passive bundles.
    stage.rules->Fell(*this, killer);
}

void Actor::Heal(const ActionInfo::State& healing) {
    if (healing.type == StateInfo::SELFHEAL) return Change(healing.params.num(L"hp"), 0, this);
    // The dead of the team need no test here, since Change ignores them.
    for (Actor* healed : stage.GetActors())
        if (healed->team == team && Math::Length(healed->position - position) <= healing.params.num(L"range"))
            healed->Change(healing.params.num(L"regenAmount"), 0, this);
}

void Actor::Consume(const Info::ItemInfo& item) {
    for (const auto& state : item.States) {
        if (state.type != StateInfo::CHARGE) continue;
        bool isMagic = state.params.text(L"category") == L"MP";
        float points = state.params.num(L"value");
        // A RATE value is a part of the maximum: 0.3 with maxHp 500 gives 150 points.
        if (state.params.text(L"type") == L"RATE") points *= isMagic ? status.maxMp : status.maxHp;
        Change(isMagic ? 0 : points, isMagic ? points : 0, this, item.Id.hash);
    }
    for (const auto& condition : item.StateBundleConditions) Bestow(condition);
}

// Range type 0 is the actor itself; else a good bundle goes to its team around it, a bad one to its enemies.
void Actor::Bestow(const Info::StateBundleInfo::Condition& condition) {
    constexpr int32_t Hostile = 2;
    const auto* bundle = GetData().stateBundleInfoManager.Retrieve(condition.name.hash);
    // An unknown name also goes this way, and AddBundle drops it.
    if (!bundle || !condition.rangeType || condition.params.empty()) return AddBundle(condition.name.hash, *this);
    for (Actor* other : stage.GetActors())
        if (Math::Length(other->position - position) <= condition.params[0] + other->radius &&
            (bundle->allianceType == Hostile ? CanHurt(*other) : other->team == team))
            other->AddBundle(condition.name.hash, *this);
}

void Actor::AddBundle(Database::NameHash name, const Actor& giver) {
    const auto* info = GetData().stateBundleInfoManager.Retrieve(name);
    if (!info || !action || !IsAlive()) return;
    const auto replaced = Info::FindReplaced(GetBundleInfos(), *info); // as every client does
    // A bundle of the same category and subcategory makes room too, so receiving the same one
    // again starts its age anew instead of stacking it.
    RemoveBundles([&](const Bundle& held) {
        return std::ranges::count(replaced, held.info) ||
               (held.info->categoryName.hash == info->categoryName.hash &&
                   held.info->subCategoryName.hash == info->subCategoryName.hash);
    });
    bundles.push_back({info, giver.serial});
    // Level 0 tells clients that a bundle has ended, so a bundle without a level is sent as 1.
    stage.Broadcast(FromServer::ChangeStage{serial, info->name.hash, std::max<uint32_t>(info->level, 1)});
    if (IsFree() && ChangesPace(*info)) Report();
    auto fills = [&](const wchar_t* category) {
        return Info::HasFill(info->states, category, type == Constants::NonPlayer);
    };
    Recalculate(fills(L"MAXHP"), fills(L"MAXMP"));
}

void Actor::RemoveBundles(const std::function<bool(const Bundle&)>& ends) {
    for (size_t i = 0; i < bundles.size();) {
        // This is a copy because the entry is erased before its info is used. After erasing, `i`
        // stays, as the next bundle has moved to that place.
        const Bundle bundle = bundles[i];
        if (!ends(bundle)) {
            ++i;
            continue;
        }
        bundles.erase(bundles.begin() + i);
        stage.Broadcast(FromServer::ChangeStage{serial, bundle.info->name.hash, 0});
        if (IsFree() && ChangesPace(*bundle.info)) Report();
        Recalculate();
    }
}

// Every client does these sums too, so only a death is told.
void Actor::StepBundles(float seconds) {
    for (Bundle& bundle : bundles) bundle.age += seconds;
    if (!IsAlive()) return;
    // Losses are gathered in `next` and not in hp, because Change does nothing for an actor whose
    // hp is already 0, and the death would go untold.
    float next = hp;
    hpRegen.Tick(next, uint32_t(status.maxHp), seconds);
    mpRegen.Tick(mp, uint32_t(status.maxMp), seconds);
    for (auto& entry : status.hpRegeneration) entry.Tick(next, uint32_t(status.maxHp), seconds);
    for (auto& entry : status.mpRegeneration) entry.Tick(mp, uint32_t(status.maxMp), seconds);
    // Less than one point counts as dead, as in Change, but only when health has sunk in this
    // step. The giver of the newest bundle is named as the killer.
    if (next * status.maxHp < 1 && next < hp) return Kill(bundles.empty() ? nullptr : stage.Find(bundles.back().giver));
    hp = std::min(next, 1.f);
    mp = std::clamp(mp, 0.f, 1.f);
    // A duration of 0 means that time doesn't end the bundle. This must come after the loops
    // above, since removing one replaces the status whose lists they walk.
    if (!bundles.empty())
        RemoveBundles([](const Bundle& bundle) { return bundle.info->duration && bundle.age > bundle.info->duration; });
}

std::vector<const Info::StateBundleInfo*> Actor::GetBundleInfos() const {
    std::vector<const Info::StateBundleInfo*> infos;
    for (const Bundle& bundle : bundles) infos.push_back(bundle.info);
    return infos;
}

Actor::Status Actor::Summarize(const Info::StatusValues& values) {
    // Change and others divide by the maxima, so these are at least 1. Fractions are cut off:
    // 249.7 becomes 249.
    auto whole = [](const Info::Stat& stat) { return std::max(1.f, std::trunc(stat.value)); };
    return {whole(values.maxHp), whole(values.maxMp), values.attackMin.value, values.attackMax.value,
        std::max(0.f, values.defence.value), values.hpRegenList, values.mpRegenList};
}

void Actor::Recalculate(bool fillHp, bool fillMp) {
    Status before = std::exchange(status, Calculate());
    // hp and mp are parts of a maximum, so both the old and the new one are needed to carry them
    // over. The dead are never filled, or a new status would bring them back to life.
    hp = Info::KeepPoints(hp, before.maxHp, status.maxHp, fillHp && IsAlive());
    mp = Info::KeepPoints(mp, before.maxMp, status.maxMp, fillMp);
}

}

/*
 * Builds the lines of a skill's tooltip: first the level that the player has, then the one after
 * it. ParseSkillToolTip frames both parts with name and level, and a temporary LevelDetail fills
 * them from the actions, projectiles and state bundles in the database. Its methods hand their
 * texts to Add, where an empty text means no line, so a value that doesn't apply drops out without
 * a test by the caller. The order of calls matters: it is the order of the lines, and the first
 * range found keeps out later ones.
 */
#include "gui/slots/SkillToolTipParser.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/item/ItemRules.h"
#include "gui/core/SkillToolTip.h"
#include "gui/slots/ItemToolTipParser.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using namespace Database::Info;
using ClientLogic::Item::GetLabel;
using SkillGroup = SkillInfoList::SkillGroup;

namespace {

// A fraction of single precision may lie just below the whole number that it stands for.
int Whole(double value) { return int(value * 1.000001); }

std::wstring Number(double value) { return std::to_wstring(Whole(value)); }
// A single precision 0.29 times 100 is 28.9999992; Whole lifts it to 29.00003 before it cuts, so
// the text is 29% and not 28%.
std::wstring Percent(double fraction) { return Number(fraction * 100) + L"%"; }
// The empty text for 0 or less is what makes Add leave out a duration that a skill doesn't have.
std::wstring Seconds(double value) { return value > 0 ? FormatValue(float(value)) + GetLabel(L"Second_Label") : L""; }
std::wstring Positive(double value) { return value > 0 ? Number(value) : L""; }
std::wstring Decimal(double value) { return FormatValue(float(value)); }

// A line that shows one parameter of a state, unless its text is empty.
struct StateRow {
    StateInfo::Type type;
    const wchar_t *label, *parameter;
    std::wstring (*text)(double);
    const wchar_t* font = L"SkillAddStatus";
};

// One state gives a line for each row of its type, in this order: SLEEP has three. What needs a
// choice between labels or formats is in the switch of ParseSkillStateLine instead, and CLEAR uses
// both.
constexpr StateRow StateRows[] = {
    {StateInfo::LESSMP, L"CastProbability_Label", L"probability", Percent},
    {StateInfo::MAGICAMR, L"HpRegen_Label", L"regen", Decimal},
    {StateInfo::MAGICAMR, L"AmoreIncrease_Label", L"defence", Positive},
    {StateInfo::CLEAR, L"AtkRange_Label", L"range", Number, L"SkillRange"},
    {StateInfo::RESURRECTION, L"Hp_Recover_Label", L"regenRate", Percent},
    {StateInfo::WEAKEN, L"WeakRate_Label", L"lowerRate", Percent},
    {StateInfo::ROOT, L"BuffDuration_Label", L"duration", Seconds, L"SkillGlobalTimeFont"},
    {StateInfo::ROOT, L"Damage_Label", L"damage", Positive, L"SkillDamage"},
    {StateInfo::SLEEP, L"AtkRange_Label", L"range", Number, L"SkillRange"},
    {StateInfo::SLEEP, L"BuffDuration_Label", L"duration", Seconds, L"SkillGlobalTimeFont"},
    {StateInfo::SLEEP, L"Probability_Label", L"curse", Percent},
    {StateInfo::CRIATK, L"CastProbability_Label", L"probability", Percent},
    {StateInfo::CRIMAGIC, L"CastProbability_Label", L"probability", Percent},
    {StateInfo::TAUNT, L"Radius_Label", L"range", Number, L"SkillRange"},
    {StateInfo::TAUNT, L"BuffDuration_Label", L"duration", Seconds, L"SkillGlobalTimeFont"},
    {StateInfo::MINIMIZE, L"Probability_Label", L"probability", Percent},
    {StateInfo::IGNOREDMG, L"Probability_Label", L"probability", Percent},
    {StateInfo::REFLECTION, L"Counterattack_Label", L"damage", Number},
    {StateInfo::DEVINESHD, L"BuffDuration_Label", L"duration", Seconds, L"SkillGlobalTimeFont"},
    {StateInfo::ADDBUFFWHENHIT, L"CastProbability_Label", L"probability", Percent},
};

// Keyed by the category of an INCSTAT state; a category that isn't here gives no line.
const std::map<std::wstring, const wchar_t*> StatLabels = {{L"STR", L"Str_Label"}, {L"INT", L"Int_Label"},
    {L"DEX", L"Dex_Label"}, {L"VIT", L"Vit_Label"}, {L"ATKMIN", L"MinAtkIncrease_Label"},
    {L"ATKMAX", L"MaxAtkIncrease_Label"}, {L"DEF", L"AmoreIncrease_Label"}, {L"MAXHP", L"HpIncrease_Label"},
    {L"MAXMP", L"MpIncrease_Label"}};
// The type parameter of a RESIST state is the index, so the order must stay: 0 gives
// ResistFire_Label and 9 ResistPhysical_Label.
constexpr const wchar_t* SkillElements[] = {
    L"Fire", L"Water", L"Ice", L"Lightning", L"Land", L"Wind", L"Poison", L"Light", L"Curse", L"Physical"};

// The numbers of one ATTACK or DAMAGE state. damage is the most that it does, a fraction if
// relative is set, and minRate is the part of it that is the least.
struct SkillDamageInfo {
    float range = 0, damage = 0, minRate = 0;
    bool relative = false;
    std::optional<float> backstab;

    static SkillDamageInfo Read(const StateBundleInfo::State& state) {
        const Parameters& params = state.params;
        SkillDamageInfo info{0, params.num(L"maxDmg"), params.num(L"minDmgRate"), false, {}};
        // A DAMAGE state leaves the range at 0, so AddRange shows none for it.
        if (state.type == StateInfo::DAMAGE) return info;
        info.range = params.num(L"range");
        // maxDmg goes first: relativeDmg counts only in a state that has no maxDmg.
        info.relative = params.contains(L"relativeDmg") && !params.contains(L"maxDmg");
        if (info.relative) info.damage = params.num(L"relativeDmg");
        if (params.contains(L"backstabDmg")) info.backstab = params.num(L"backstabDmg");
        return info;
    }
};

// Levels count from 1 and Skills from 0, so level 1 is Skills[0]. Level 0 and levels past the end
// give null, which callers must expect.
const SkillInfoList::SkillInfo* GetLevelInfo(const SkillGroup& group, int level) {
    return level >= 1 && size_t(level) <= group.Skills.size() ? group.Skills[level - 1].Info : nullptr;
}

// The lines that tell what one level of a skill does. Those of a level to come are all in one font.
class LevelDetail {
public:
    // All the work is done here, and the lines go straight into the caller's list; the object
    // isn't needed afterwards.
    LevelDetail(ToolTipLines& lines, const SkillGroup& group, int level, Constants::ClassType classType, bool isNext)
        : lines(lines), isNext(isNext), kind(SkillToolTip::GetNameKind(group)),
          facts(group, uint8_t(level), classType) {
        const SkillInfoList::SkillInfo* skill = GetLevelInfo(group, level);
        if (!skill) return;
        // Must come before the damage and the healing, so that the range of the projectile's
        // flight wins over the ranges in their states.
        AddProjectiles();
        // Healing is looked for only when an active skill has no attack at all.
        if (kind == Active && !AddDamage()) AddHealing();
        AddRange(facts.GetFirstStateValue());
        Add(L"SkillUseMp", L"MpConsumption_Label", Positive(skill->Mp));
        Add(L"SkillUseHp", L"HpConsumption_Label", Positive(skill->Hp));

        std::wstring casting = Seconds(facts.GetEffectValue());
        // A buff without a casting time says so with a label, while an active skill just has no
        // such line.
        if (kind == Buff && casting.empty()) casting = GetLabel(L"Prompt_Label");
        Add(L"SkillPlayTime", L"SkillPlayTime_Label", Seconds(facts.GetTotalPlayTime()), Right);
        if (kind != Passive) Add(L"SkillActiveTime", L"CastingTime_Label", casting, Right);
        Add(L"SkillCoolDownTime", L"CoolDownTime_Label", Seconds(skill->Cooldown), Right);

        // ActionName is first taken as an action of the class. A passive skill without such an
        // action uses the same hash as the name of a state bundle.
        if (database.actionInfoManager.RetrieveByClass(classType, skill->ActionName.hash)) ParseSkillActionStates();
        else if (kind == Passive) AddBundle(skill->ActionName.hash);

        for (const auto& reagent : skill->Reagents)
            if (const ItemInfo* item = database.itemInfoManager.Retrieve(reagent.Name.hash))
                Add(L"SkillUseReagent", L"NeedReagentCount_Label",
                    Format(L"%s (%d%s)", ClientLogic::Item::GetItemDisplayName(*item), reagent.Cnt,
                        GetLabel(L"CountUnit_Label")),
                    Across);
    }

private:
    enum { Active, Buff, Passive };
    // The values go to AddToolTipLine as plain numbers, so their order counts.
    enum Placement { Across, Left, Right };

    void Add(const wchar_t* font, const std::wstring& label, const std::wstring& value, Placement placement = Left) {
        if (value.empty()) return;
        AddToolTipLine(lines, placement == Right ? 2 : 1, placement, isNext ? L"SkillNextDiscription" : font,
            GetLabel(label) + L" : " + value);
    }

    // Only the first one that is found is shown.
    void AddRange(float range, const wchar_t* font = L"SkillRange") {
        // The flag is set only for a range above 0, so a missing range doesn't use up the one
        // line.
        if (range > 0 && !std::exchange(rangeShown, true)) Add(font, L"AtkRange_Label", Number(range));
    }

    void AddProjectiles() {
        if (int count = facts.GetHitCount(); count > 0)
            Add(L"SkillProjectileCount", L"ProjectileCount_Label",
                Number(count) + GetLabel(L"ProjectileCountUnit_Label"));
        const ProjectileInfo* projectile = facts.GetProjectileInfo();
        if (!projectile || projectile->ShootType == projectile->Standing) return;
        // How far it flies: 1.5 seconds at a speed of 20 give 30. Below 1 the cut leaves 0, and no
        // range is shown.
        AddRange(float(Whole(projectile->Duration * projectile->Speed)));
        // No range has been tried before this method, so rangeShown tells here that the line just
        // above was added.
        if (rangeShown && projectile->ShootType == projectile->Homing)
            Add(L"SkillRange", L"InducationRate_Label", Positive(projectile->SpinLimit));
    }

    const ProjectileInfo* FindProjectile(Database::NameHash name) const {
        return database.projectileInfoManager.Retrieve(name);
    }

    // A projectile that makes another one hits with that one alone.
    void CollectAttacks(const ProjectileInfo& projectile, std::vector<SkillDamageInfo>& attacks, bool follow) const {
        for (const auto& state : projectile.States) {
            if (state.type == StateInfo::ATTACK || state.type == StateInfo::DAMAGE)
                attacks.push_back(SkillDamageInfo::Read(state));
            if (!follow || state.type != StateInfo::CREATEPROJECTILE || !state.params.contains(L"name")) continue;
            // What was gathered so far gives way to the attacks of the new projectile. That one is
            // read with follow off, so projectiles that make each other can't recurse without end.
            attacks.clear();
            if (const ProjectileInfo* made = FindProjectile(state.params.text(L"name")))
                CollectAttacks(*made, attacks, false);
        }
    }

    // Gathers the attacks along the chain, but shows the first alone. The result tells whether
    // there was one, even if its damage is 0 and gives no line, and so decides whether AddHealing
    // runs.
    bool AddDamage() {
        std::vector<SkillDamageInfo> attacks;
        for (const ActionInfo* action : facts.GetChain()) {
            for (const auto& state : action->States)
                if (state.type == StateInfo::ATTACK) attacks.push_back(SkillDamageInfo::Read(state));
            for (const auto& linked : action->projectiles)
                if (const ProjectileInfo* projectile = FindProjectile(linked.projectileName.hash))
                    CollectAttacks(*projectile, attacks, true);
        }
        if (attacks.empty()) return false;
        const SkillDamageInfo& attack = attacks.front();
        // With a minRate of 0.8, a most of 200 gives 160~200, and a relative one of 1.5 gives
        // 120%~150%.
        auto span = [&](double most) {
            auto text = attack.relative ? Percent : Number;
            return attack.damage > 0 ? text(attack.minRate * most) + L"~" + text(most) : L"";
        };
        Add(L"SkillDamage", L"Atck_Label", span(attack.damage));
        // backstab multiplies the damage: 200 with 1.5 gives a most of 300, and minRate applies to
        // that again.
        if (attack.backstab) Add(L"SkillDamage", L"BackAtk_Label", span(attack.damage * *attack.backstab));
        AddRange(attack.range, L"SkillNextDiscription");
        return true;
    }

    // Returns whether the state heals at all, so that the search in the other AddHealing can stop
    // at it.
    bool AddHealing(const StateBundleInfo::State& state) {
        const Parameters& params = state.params;
        auto heal = [&](const wchar_t* parameter) {
            Add(L"SkillHealHp", L"Hp_Recover_Label", Number(params.num(parameter)));
        };
        if (state.type == StateInfo::SELFHEAL) heal(L"hp");
        else if (state.type == StateInfo::AREAHEAL) {
            heal(L"regenAmount");
            AddRange(params.num(L"range"));
        } else if (state.type != StateInfo::CHARGE) return false;
        else if (params.text(L"category") == L"HP") heal(L"value");
        else Add(L"SkillHealMp", L"Mp_Recover_Label", Number(params.num(L"value")));
        return true;
    }

    // Shows the first healing state in the chain. An action with projectiles is judged by the
    // states of its first projectile, not by its own, and is passed over if that projectile isn't
    // found.
    void AddHealing() {
        for (const ActionInfo* action : facts.GetChain()) {
            const auto* states = &action->States;
            if (!action->projectiles.empty()) {
                const ProjectileInfo* projectile = FindProjectile(action->projectiles.front().projectileName.hash);
                if (!projectile) continue;
                states = &projectile->States;
            }
            if (std::ranges::any_of(*states, [&](const auto& state) { return AddHealing(state); })) return;
        }
    }

    // A bundle of a projectile has its duration after its states, in another font, and is left out
    // when it has no states; other bundles begin with the duration.
    void AddBundle(uint32_t name, bool ofProjectile = false) {
        const StateBundleInfo* bundle = database.stateBundleInfoManager.Retrieve(name);
        if (!bundle || (ofProjectile && bundle->states.empty())) return;
        if (!ofProjectile) Add(L"SkillGlobalTimeFont", L"BuffDuration_Label", Seconds(bundle->duration));
        for (const auto& state : bundle->states) ParseSkillStateLine(state);
        if (ofProjectile) Add(L"SkillBuffDelayTime", L"BuffDuration_Label", Seconds(bundle->duration));
    }

    void ParseSkillActionStates() {
        bool projectileDone = false;
        for (const ActionInfo* action : facts.GetChain()) {
            for (const auto& state : action->States) ParseSkillStateLine(state);
            for (const auto& condition : action->stateBundleConditions) AddBundle(condition.name.hash);
            // Only the first action that has projectiles shows their bundles. The flag isn't
            // touched by actions without any, because the test for empty comes first.
            if (action->projectiles.empty() || std::exchange(projectileDone, true)) continue;
            if (const ProjectileInfo* projectile = FindProjectile(action->projectiles.front().projectileName.hash))
                for (const auto& condition : projectile->StateBundleConditions) AddBundle(condition.name.hash, true);
        }
    }

    void ParseSkillStateLine(const StateBundleInfo::State& state) {
        const Parameters& params = state.params;
        const bool isRate = params.text(L"type") == L"RATE";
        auto add = [&](const std::wstring& label, const std::wstring& value) { Add(L"SkillAddStatus", label, value); };

        if (state.type == StateInfo::ROOT) Add(L"SkillStateEffect", L"Curse_Label", GetLabel(L"MakeItFrozen_Label"));
        // The rows of the table come before what the switch adds, so for CLEAR the range stands
        // above the cure.
        for (const StateRow& row : StateRows)
            if (row.type == state.type) Add(row.font, row.label, row.text(params.num(row.parameter)));

        switch (state.type) {
        case StateInfo::INCSTAT:
            if (auto label = StatLabels.find(params.text(L"category")); label != StatLabels.end())
                add(label->second, (isRate ? Percent : Number)(params.num(L"value")));
            break;
        case StateInfo::RESIST:
            // As size_t a -1 becomes the largest number, so this one comparison turns away
            // negative types as well as those past the end. An amount of 3 is shown as 15.
            if (size_t element = params.integer(L"type", -1); element < std::size(SkillElements))
                add(Format(L"Resist%s_Label", SkillElements[element]), Number(params.num(L"amount") * 5));
            break;
        case StateInfo::CLEAR:
            // Sort 2 is shown as 100%, without a look at debuffRate.
            add(L"CurePower_Label", Percent(params.integer(L"sort") == 2 ? 1 : params.num(L"debuffRate")));
            // A label whose text begins with $ is not shown.
            if (const std::wstring& cured = GetLabel(params.text(L"subCategoryName")); !cured.starts_with(L'$'))
                add(L"CancellationTaget_Label", cured);
            break;
        case StateInfo::REGENHP:
        case StateInfo::REGENMP:
            if (float speed = params.num(L"speed"); speed > 0)
                add(state.type == StateInfo::REGENHP ? L"HpRegen_Label" : L"MpRegen_Label",
                    isRate ? FormatValue(speed * 100) + L"%" : FormatValue(speed));
            break;
        case StateInfo::SLOW: {
            float factor = params.num(L"speedFactor");
            // The sign chooses the labels and the number is shown without it: 0.3 is faster by
            // 30%, -0.3 slower by 30%. A factor of 0 counts as slow.
            bool fast = factor > 0;
            Add(L"SkillStateEffect", fast ? L"Buff_Label" : L"Curse_Label",
                GetLabel(fast ? L"Fast_Label" : L"Slowly_Label"));
            add(fast ? L"HeightSpeed_Label" : L"LowSpeed_Label", Percent(std::abs(factor)));
            break;
        }
        default: break;
        }
    }

    const Database::InfoDatabase& database = Database::DatabaseInstance();
    ToolTipLines& lines;
    bool isNext, rangeShown = false;
    int kind;
    SkillToolTip facts;
};

}

// Level 0 stands for a skill not yet learned: the part for the present level is left out, and only
// level 1 is shown, as the next. Levels outside the group are clamped first.
ToolTipLines ParseSkillToolTip(const SkillGroup& group, int level, Constants::ClassType classType) {
    ToolTipLines lines;
    level = std::clamp(level, 0, int(group.Skills.size()));
    auto name = [&](int shown) { return Format(L"%s Lv%d", Locale::LocalizeText(group.DisplayName), shown); };
    auto describe = [&](int shown) {
        if (const auto* skill = GetLevelInfo(group, shown))
            AddToolTipLine(
                lines, 1, 0, L"SkillDiscription", L"\n" + DecodeToolTipText(Locale::LocalizeText(skill->Description)));
    };

    if (level > 0) {
        // The top is CommonerMaxLv, not the number of entries in Skills. At the top the tooltip
        // ends after the present level.
        bool isTop = level >= group.CommonerMaxLv;
        AddToolTipLine(lines, 1, 1, L"SkillName", name(level));
        AddToolTipLine(lines, 2, 2, L"SkillLevel",
            Format(L"(%d/%s)", level, isTop ? GetLabel(L"MaxSkill") : Number(group.CommonerMaxLv)));
        LevelDetail(lines, group, level, classType, false);
        describe(level);
        if (isTop) return lines;
        AddToolTipLine(lines, 4, 0, L"SkillDiscription", L"------------------------------");
    }
    // May be null below the top too, if Skills has no such entry; then the needed level is given
    // as 0 and LevelDetail adds nothing.
    const auto* next = GetLevelInfo(group, level + 1);
    AddToolTipLine(lines, 1, 1, L"NextSkillName", name(level + 1));
    AddToolTipLine(lines, 2, 2, L"NextSkillLimitLevel",
        Format(L"(%s : %d)", GetLabel(L"NextSkillAcquireLevel_Label"), next ? next->Level : 0));
    LevelDetail(lines, group, level + 1, classType, true);
    // The next level has no description of its own under a learned one; for an unlearned skill
    // this is the only place where it appears.
    if (level == 0) describe(1);
    return lines;
}

}

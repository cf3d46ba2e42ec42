/*
 * Keeps the learnt levels and running cool-downs of skills as the server reports them, and sends
 * the requests to cast and to level up. What a skill costs and needs is read from the tables of
 * the player's class at each call, and nothing of it is stored here. A key press enters
 * CheckUseSkill, which tests what the client can know and lets CastSkillRequest send the Cast.
 * Cool-downs start and reagents are used up later, in CastSkill, when the server's own Cast
 * message names the local player.
 */
#include "gui/clientlogic/SkillBook.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "gui/clientlogic/item/Inventory.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Display.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Database::DatabaseInstance, Database::Info::FindNamed, Locale::LocalizeText;

SkillBook::SkillBook(StageState& stage) : Feature(stage) {
    Receive<FromServer::CharacterInfo>([this](const auto& m) { SetSkillPoint(m.skillpoint); });
    Receive<FromServer::SkillPoint>([this](const auto& m) { SetSkillPoint(m.skillpoint); });
    Receive<FromServer::ListSkill>([this](const auto& m) {
        // The list replaces all levels, so a skill that it leaves out counts as not learnt.
        levels.clear();
        for (const Skill& skill : m.listskill) levels[skill.Id] = skill.Level;
        changed();
    });
    Receive<FromServer::SetSkillLevel>(
        [this](const auto& m) { SkillLevelChanged(m.skillgoupid, m.skilllevel, m.LeftSkillPoint); });
    Receive<FromServer::Cast>([this](const auto& m) {
        const Group* group = Find(m.skillgroupid);
        // Cool-downs and reagents belong to the local player alone, so a cast by someone else ends
        // here, as does a group that his class lacks.
        if (group && state.objects.IsLocal(m.playerserial)) CastSkill(*group, m.skilllevel);
    });
    // The status carries the bonus levels that GetPlusLevel reads, so effective levels may change
    // without any skill message.
    Hear(state.player.statusChanged, [this](const auto&) { changed(); });
    Hear(state.objects.died, [this](const PlayerData& player, uint32_t) {
        if (state.objects.IsLocal(player.serial)) coolDowns.clear();
    });
    Hear(state.objects.hit, [this](const Hit& hit) {
        if (hit.flags & Hit::ResetsCoolDowns && state.objects.IsLocal(hit.target.serial)) coolDowns.clear();
    });
}

void SkillBook::Update(float seconds) {
    saidNeedMagic.Update(seconds);
    // Finished entries stay in the map. Their elapsed time stops at the total, so they no longer
    // count as running.
    for (auto& [hash, coolDown] : coolDowns) coolDown.Update(seconds);
}

std::span<const SkillBook::Group> SkillBook::GetGroups() const {
    auto& lists = DatabaseInstance().skillInfoManager.SkillInfoLists;
    const auto* list = FindNamed(lists, Constants::GetClassHash(state.player.classType));
    // An unknown class gives an empty span, so callers can loop over it without a test.
    return list ? list->SkillGroups : std::span<const Group>();
}

std::span<const SkillBook::Category> SkillBook::GetCategories() const {
    auto& lists = DatabaseInstance().skillInfoManager.SkillCategorys;
    const auto* list = FindNamed(lists, Constants::GetClassHash(state.player.classType));
    return list ? list->Categorys : std::span<const Category>();
}

const SkillBook::Group* SkillBook::Find(uint32_t hash) const {
    auto groups = GetGroups();
    // The pointer leads into the database, not into the local span, and so stays good after the
    // return.
    return FindNamed(groups, hash);
}

const SkillBook::LevelInfo* SkillBook::GetLevelInfo(const Group& group, int level) {
    // Levels count from 1 and the array from 0: level 3 reads Skills[2]. Level 0, a skill not
    // learnt, gives null, as does a level past the last entry.
    return level >= 1 && level <= std::ssize(group.Skills) ? group.Skills[level - 1].Info : nullptr;
}

int SkillBook::GetLearnedLevel(uint32_t hash) const { return FindOrEmpty(levels, hash); }
int SkillBook::GetPlusLevel(uint32_t hash) const { return FindOrEmpty(state.player.status.skillLevelBonus, hash); }
CoolDown SkillBook::GetCoolDown(uint32_t hash) const { return FindOrEmpty(coolDowns, hash); }

bool SkillBook::HasLearnedAny() const {
    return std::ranges::any_of(levels, [](const auto& entry) { return entry.second > 0; });
}

bool SkillBook::CanLevelUp(uint32_t hash) const {
    const Group* group = Find(hash);
    int learned = GetLearnedLevel(hash);
    const LevelInfo* next = group ? GetLevelInfo(*group, learned + 1) : nullptr;
    // `next` is null whenever the group is, so the line below may use `group` without a test of
    // its own.
    if (points <= 0 || !next || state.player.level < next->Level) return false;
    // With a CommonerMaxLv of 5, a skill at 4 may still rise and one at 5 may not. The first point
    // is exempt from this limit.
    if (learned > 0 && learned >= group->CommonerMaxLv) return false;
    // Preceding skills are measured by GetLevel, so bonus levels from equipment help to meet them,
    // while the limit above looks at learnt levels only.
    return std::ranges::all_of(
        next->PrecedingSkills, [this](const auto& before) { return GetLevel(before.GroupName.hash) >= before.Lv; });
}

void SkillBook::RequestSetSkillLevel(uint32_t hash) { state.link.Request(ToServer::SetSkillLevel{hash, 1}); }

// Hash 0 with level 0 resets all skills.
void SkillBook::SkillLevelChanged(uint32_t hash, int level, int pointsLeft) {
    if (Find(hash)) levels[hash] = level;
    else if (!hash && !level) levels.clear();
    else return Log(Level::Info, L"GUI:Error can not found skill info");
    // Levels and link are brought up to date first, because SetSkillPoint raises `changed` and its
    // listeners may read both.
    state.link.Answered();
    SetSkillPoint(pointsLeft);
}

void SkillBook::SetSkillPoint(int total) {
    points = total;
    changed();
}

void SkillBook::CheckUseSkill(uint32_t hash) {
    if (state.player.IsFrozen()) return state.notices.Chat(Constants::ErrorChat, LabelText(L"NotUseSkillFreezeState"));
    const Group* group = Find(hash);
    // Bonus levels can't lift a cast above CommonerMaxLv: 5 learnt and 3 from equipment with a
    // limit of 6 use the data of level 6. An effective level of 0 finds no data, and the press is
    // ignored below.
    const LevelInfo* skill =
        group ? GetLevelInfo(*group, std::min<int>(GetLevel(hash), group->CommonerMaxLv)) : nullptr;
    if (!skill || IsPassive(*group) || GetCoolDown(hash).IsRunning()) return;
    std::wstring missing = ListMissingReagents(*skill);
    if (!missing.empty())
        return state.notices.SystemMessage(LocalizeText(L"$UI.Global.MessageBox.NeedReagent$") + missing);
    // The result is kept because `cast` may be raised only for a request that really went out. A
    // dead player gets neither that signal nor the complaint about magic.
    const bool sent = CastSkillRequest(hash);
    if (state.player.dead) return;
    // The server decides whether the magic suffices, but refuses silently. No box, and no line for each press: in a
    // fight that key is pressed often.
    if (state.player.mpRatio * float(state.player.maxMp) >= skill->Mp) {
        if (sent) cast(skill->ActionName.hash);
        return;
    }
    // The chat line is held back for four seconds after it was shown, while the sound below comes
    // with each such press.
    if (!saidNeedMagic.IsOn()) {
        state.notices.message(FromServer::DisplayText::ChatNotice, LocalizeText(L"$UI.Global.MessageBox.NeedMagic$"));
        saidNeedMagic.Begin(4);
    }
    state.notices.sound(L"SystemMessage");
}

std::wstring SkillBook::ListMissingReagents(const LevelInfo& skill) const {
    std::wstring list;
    for (const auto& [name, needed] : skill.Reagents) {
        // Needing 5 and carrying 3 lists 2. An empty result means that nothing is missing, which
        // is what the caller tests.
        int missing = needed - state.inventory.GetItemCount(name.hash);
        if (missing <= 0) continue;
        const auto* item = DatabaseInstance().itemInfoManager.Retrieve(name.hash);
        list += Format(L"%s%s %d%s", list.empty() ? L"" : L",", item ? LocalizeText(item->DisplayName) : name.text,
            missing, LocalizeText(L"$UI.Global.ToolTipLabel.CountUnit_Label$"));
    }
    return list;
}

bool SkillBook::CastSkillRequest(uint32_t hash) {
    // The Cast goes by Send, not Request: it neither waits behind a pending request nor holds up
    // the next one. A locked player is refused without a box.
    if (state.place.IsSquare()) state.notices.Box(L"Square_UseSkill_Impossible");
    else if (state.place.IsPvp() && !state.match.started) state.notices.Box(L"PvP_UnStart_UseSkill_Impossible");
    else if (!state.objects.IsLocalPlayerUseSkillLocked()) return state.link.Send(ToServer::Cast{hash}), true;
    return false;
}

void SkillBook::CastSkill(const Group& group, int level) {
    // A cast also cools down the skills of the same category that have a level above 0, by the
    // category's time, which the player's factor doesn't shorten.
    auto categories = GetCategories();
    if (const Category* category = FindNamed(categories, group.Category.hash))
        for (const Group& sibling : GetGroups())
            if (sibling.Category.hash == group.Category.hash && GetLevel(sibling.Name.hash) > 0)
                coolDowns[sibling.Name.hash].Start(category->Cooldown);

    const LevelInfo* skill = GetLevelInfo(group, level);
    if (!skill) return;
    // This comes on top of the category's time, and the longer one wins, since Start never
    // shortens: 3 s from the category and 2 s from the skill leave 3 s.
    coolDowns[group.Name.hash].Start(skill->Cooldown * state.player.GetCoolDownFactor());
    for (const auto& [name, count] : skill->Reagents) state.inventory.Consume(name.hash, count);
}

}

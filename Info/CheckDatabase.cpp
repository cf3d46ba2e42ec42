/*
 * Loads the game database and walks its records group by group, looking up the items, actions,
 * projectiles, state bundles and stages that they name. A check passes the source file and the
 * record to At, then calls Need, or one of the Need helpers, with the result of a lookup. The
 * checks share the loaded database, load, which finds the file of a record, and problems, the list
 * handed back at the end. The database is made together with the checker, and no check builds on
 * the result of another.
 */
#include "Info/CheckDatabase.h"

#include "Info/Enchant/Enchant.h"
#include "Info/InfoDatabase.h"
#include "Info/ReferenceChecker.h"
#include "base/xml/Parser.h"

namespace Kesk::Vorxen::Database {

using namespace Info;

namespace {

// The public methods go through one part of the database each; the private ones look up a single
// reference or walk the states and conditions that several kinds of record have in common.
class Checker : public ReferenceChecker {
public:
    void CheckActions() {
        // The loops bind records by reference because load.sources is keyed by the address of the
        // record in the database. A copy would have another address and lose its file.
        for (const auto& [name, actions] : database->actionInfoManager.actionMap) {
            std::wstring source = load.sources[&actions];
            for (const auto& [key, action] : actions.actions) {
                At(source, name + L"/" + key);
                // The map key and the action's own name are stored separately, so they can differ.
                // Lookups go by the key, while messages show the name.
                Need(key == action.actionName.text, L"action of its key's name:", action.actionName);
                // Links were resolved to pointers when the database was read. A null
                // linkedActionInfo is a link that found no action, and actionName then tells which
                // one was wanted.
                for (const auto* links : {&action.linkedActions, &action.linkedActionsWhenHit})
                    for (const auto& link : *links) Need(link.linkedActionInfo, L"action", link.actionName);
                for (const auto& link : action.projectiles) NeedProjectile(link.projectileName);
                CheckStates(action.States);
                CheckConditions(action.stateBundleConditions);
            }
            // An actor's list holds plain action names, which must exist in the same template as
            // the list.
            for (const auto& [actor, list] : actions.actorList) {
                At(source, name + L"/" + actor);
                for (const std::wstring& action : list) Need(actions.Retrieve(action), L"action", action);
            }
        }
    }

    // Reading takes a wrong name for none at all.
    void CheckActionNames() {
        // Several templates can come from one file. The set keeps each path once, so a file is
        // parsed once and its problems aren't repeated.
        std::set<std::wstring> files;
        for (const auto& [name, actions] : database->actionInfoManager.actionMap) files.insert(load.sources[&actions]);
        for (const std::wstring& file : files)
            load.Try(file, [&] {
                // The loaded records no longer show a misspelt class or input, so the XML is
                // parsed again and its raw text compared.
                Xml::Parser document(Resource::ResourceInstance().Read(file), file);
                CheckActionNames(file, document.GetRoot());
            });
    }

    void CheckItems() {
        const ItemInfoManager& manager = database->itemInfoManager;
        for (const auto& [key, item] : manager.Items) {
            At(item, key, item.Id);
            // A class limit is either an index below ClassCount or the special value EveryClass,
            // which stands outside that range and has to be allowed by itself.
            Need(item.Limits.Class < Constants::ClassCount || item.Limits.Class == ItemInfo::Limit::EveryClass,
                L"class", item.Limits.Class);
            CheckStates(item.States);
            CheckConditions(item.StateBundleConditions);
            NeedFile(item.AnimationPath);
        }
        for (const auto& [key, item] : manager.UnidentifiedItems) {
            At(item, key, item.Id);
            // An unidentified item turns into one of these results, so they are looked up among
            // the ordinary items, not the unidentified ones.
            for (const auto& result : item.ProbabilityTables) NeedItem(result.Id);
        }
        At(L"Database/Items/Item_SetInfos.xml", L"set");
        for (const SetItemInfo& set : manager.SetItemList) {
            for (uint32_t item : set.Items) NeedItem(item);
            for (const auto& effect : set.SetEffects) {
                CheckStates(effect.States);
                CheckConditions(effect.StateBundleConditions);
            }
        }
        At(L"Database/Items/Enchant/DailyItems.xml", L"week");
        // Runs over the seven days and not over the list, so that missing days are found too: a
        // list of six entries fails for day 6. The size test comes first and guards the index.
        for (uint32_t day = 0; day < 7; ++day)
            Need(day < database->dailyItems.size() && database->dailyItems[day].size() >= 2, L"two items on day", day);
        for (const auto& day : database->dailyItems)
            for (const DailyItemInfo& item : day) NeedItem(item.ItemHash);
    }

    void CheckObjects() {
        for (const auto& [key, npc] : database->npcInfoManager.Npcs) {
            At(npc, key, npc.Name);
            const auto* actions = database->actionInfoManager.Retrieve(npc.TemplateName.hash);
            Need(actions, L"action template", npc.TemplateName);
            // Without a template there is nothing to search, and the line above has told of it
            // already. "!actions ||" lets the later checks pass, which avoids a null access and a
            // string of follow-up problems for one cause.
            Need(!actions || actions->Retrieve(npc.StartAction.hash), L"action", npc.StartAction);
            Need(!actions || actions->actorList.contains(npc.ActionListName.text), L"action list", npc.ActionListName);
            for (const auto* choices : {&npc.OffensiveSkills.NormalSkills, &npc.OffensiveSkills.AggressiveSkills})
                for (const auto& choice : *choices)
                    for (const auto& skill : choice.Skills)
                        Need(!actions || actions->Retrieve(skill.SkillName.hash), L"action", skill.SkillName);
            NeedFile(npc.AnimationPath);
            for (const auto& item : npc.Items) NeedItem(item.Name);
            // These names belong to the separate table of unidentified items, so NeedItem would
            // look in the wrong place.
            for (const Name& item : npc.UnidentifiedItems)
                Need(database->itemInfoManager.RetrieveUnidentified(item.hash), L"unidentified item", item);
            NeedStat(npc.BasicStat);
            CheckStates(npc.States);
        }
        for (const auto& [key, misc] : database->miscInfoManager.MISCs) {
            At(misc, key, misc.Name);
            for (const auto& item : misc.Items) NeedItem(item.Name);
            CheckStates(misc.States);
            NeedFile(misc.AnimationPath);
        }
        for (const auto& [key, projectile] : database->projectileInfoManager.Projectiles) {
            At(projectile, key, projectile.Name);
            CheckStates(projectile.States);
            CheckConditions(projectile.StateBundleConditions);
            NeedFile(projectile.AnimationPath);
        }
        for (const auto& [key, bundle] : database->stateBundleInfoManager.stateBundles) {
            At(bundle, key, bundle.name);
            CheckStates(bundle.states);
        }
        for (const auto& [key, stat] : database->statusInfoManager.BasicStatMap) {
            At(stat, key, stat.Name);
            // A stat table without levels is told as lacking its second row.
            Need(!stat.Levels.empty(), L"second row in", stat.Name);
        }
    }

    void CheckClasses() {
        const SkillInfoManager& manager = database->skillInfoManager;
        At(L"Database/GeneralInfos.xml", L"CharacterInfos");
        // Rows are found by class number, so the list must reach the last class. The message names
        // that last number, ClassCount - 1, whichever row is the first to be absent.
        Need(database->generalInfoManager.GeneralInfos.CharacterInfos.size() >= Constants::ClassCount, L"row for class",
            uint32_t(Constants::ClassCount - 1));
        // The name from GetClassStr leads to the stats and the action template, the hash from
        // GetClassHash to the skill lists. A class needs all four.
        for (int type = Constants::Duz; type < Constants::ClassCount; ++type) {
            std::wstring name = Constants::GetClassStr(type);
            At(L"Database", name);
            NeedStat(name);
            Need(database->actionInfoManager.Retrieve(name), L"action template", name);
            Need(FindNamed(manager.SkillCategorys, Constants::GetClassHash(type)), L"skill category list", name);
            Need(FindNamed(manager.SkillInfoLists, Constants::GetClassHash(type)), L"skill list", name);
        }
        for (const SkillInfoList& list : manager.SkillInfoLists) CheckSkills(list);
    }

    // Actions and categories are found by the hash of the list's own name, so a skill list, its
    // template and its category list must share one name. Either pointer may be null here.
    void CheckSkills(const SkillInfoList& list) {
        const auto* actions = database->actionInfoManager.Retrieve(list.Name.hash);
        const auto* categories = FindNamed(database->skillInfoManager.SkillCategorys, list.Name.hash);
        for (const auto& skill : list.Skills) {
            At(load.sources[&list], list.Name.text + L"/" + skill.Name.text);
            // A passive skill names a state bundle instead.
            bool isPassive = database->stateBundleInfoManager.Retrieve(skill.ActionName.hash);
            // Unlike in CheckObjects, a missing template counts against every skill here that
            // isn't passive, since the state bundle is the other way for the name to be valid.
            Need(isPassive || (actions && actions->Retrieve(skill.ActionName.hash)), L"action", skill.ActionName);
            for (const auto& preceding : skill.PrecedingSkills)
                Need(list.FindSkillGroup(preceding.GroupName.hash), L"skill group", preceding.GroupName);
            for (const auto& reagent : skill.Reagents) NeedItem(reagent.Name);
        }
        for (const auto& group : list.SkillGroups) {
            At(load.sources[&list], list.Name.text + L"/" + group.Name.text);
            // A null category list fails this test as well, so all groups of such a list are told.
            Need(
                categories && FindNamed(categories->Categorys, group.Category.hash), L"skill category", group.Category);
            // Info is the link from the group to its skill; null means that none was found under
            // this name.
            for (const auto& skill : group.Skills) Need(skill.Info, L"skill", skill.Name);
        }
    }

    void CheckStages() {
        for (const auto& [key, stage] : database->stageInfoManager.stages) {
            At(stage, key, stage.Id);
            NeedFile(stage.MapPath);
            NeedFile(stage.MoveMapName);
            NeedFile(stage.ScriptName);
        }
        for (const auto& [key, group] : database->stageGroupManager.StageGroups) {
            At(L"Database/StageGroups.xml", group.Name.text);
            NeedKey(key, group.Name);
            // Stages and StageHashes run in parallel by level. Where the pointer is null, the hash
            // at the same index is what remains to name the stage.
            for (size_t level = 0; level < group.Stages.size(); ++level)
                Need(group.Stages[level], L"stage", group.StageHashes[level]);
        }
        // An index entry joins a stage with its drop table and its probability table. Both are
        // pointers that stay null when their hash led nowhere.
        for (const auto& [info, table, probability] : database->stageInfoManager.itemStageInfoContainer.Index) {
            At(L"Database/Stages/PVP/PvpItemStageInfo.xml", info->Name.text);
            Need(table, L"drop table", info->DropTableHash);
            Need(probability, L"drop probability", info->DropProbabilityHash);
        }
        for (const auto& table : database->stageInfoManager.itemStageInfoContainer.DropTables) {
            At(L"Database/Stages/PVP/PvpItemStageInfo.xml", table.Name.text);
            // The table is a list of lists; join flattens it, as the place of an item in it
            // doesn't matter here.
            for (uint32_t item : table.Table | std::views::join) NeedItem(item);
        }
    }

    void CheckQuests() {
        for (const auto& [key, quest] : database->questInfoManager.quests) {
            At(L"Database/QuestInfos.xml", L"quest " + std::to_wstring(key));
            if (quest.AcceptLocation.StageGroupHash) NeedStage(quest.AcceptLocation); // else anywhere
            NeedNonPlayer(quest.AcceptSourceHash);
            for (uint32_t target : quest.CompleteTarget) NeedNonPlayer(target);
            // A target may be a misc object or a non-player. The misc objects are tried first, and
            // a hash found in neither is told as a missing non-player.
            for (const auto& objective : quest.Objectives)
                for (uint32_t target : objective.Condition.Targets)
                    if (!database->miscInfoManager.Retrieve(target)) NeedNonPlayer(target);
            for (const auto* condition : {&quest.AcceptCondition, &quest.CompleteCondition}) {
                for (const auto& item : condition->Items) NeedItem(item.ItemHash);
                for (const StageLocation& license : condition->Licenses) NeedStage(license);
            }
            for (const auto* reward : {&quest.AcceptReward, &quest.CompleteReward}) {
                // A hash of zero means that the reward has no bundle, so it isn't looked up.
                if (reward->StateBundleHash) NeedBundle(reward->StateBundleHash);
                for (const auto* items : {&reward->Items, &reward->SelectableItems})
                    for (const auto& item : *items) NeedItem(item.ItemHash);
                for (const StageLocation& license : reward->Licenses) NeedStage(license);
            }
        }
    }

    void CheckEnchanting() {
        const Enchant::EnchantTableManager& tables = database->enchantTableManager;
        // Tells whether one of the probability sets has this hash.
        auto findSet = [](const std::vector<Enchant::ProbabilityInfo>& sets, uint32_t hash) {
            return std::ranges::count(sets, hash, &Enchant::ProbabilityInfo::Hash) > 0;
        };

        At(L"Database/Items/Enchant/Requirement.xml", L"Requirement");
        // These item hashes are constants in the code and not read from the XML, so the tables
        // have to contain them for reinforcement to name real items.
        NeedItem(Enchant::ReinforcementMineral);
        for (uint32_t jewel : Enchant::LightReinforcementJewels) NeedItem(jewel);

        At(L"Database/Items/Enchant/Catalyst.xml", L"Catalysts");
        for (const Enchant::CatalystTable& catalyst : tables.Catalysts) {
            NeedItem(catalyst.ItemHash);
            // A catalyst may serve either kind of reinforcement, so its set has to be in one of
            // the two tables, not in both.
            Need(findSet(tables.Reinforcement.Probability, catalyst.ProbabilityTableHash) ||
                     findSet(tables.LightReinforcement.Probability, catalyst.ProbabilityTableHash),
                L"probability set", catalyst.ProbabilityTableHash);
        }

        for (const Enchant::MagicalAttachInfo& scroll : tables.MagicalAttach.ScrollList) {
            At(L"Database/Items/Enchant/MagicalAttach.xml", L"scroll " + std::to_wstring(scroll.Hash));
            NeedItem(scroll.Hash);
            NeedItems(scroll.Requirements);
            for (const StateBundleInfo& bundle : scroll.StateBundles) CheckStates(bundle.states);
        }

        // The key of the map is the item that the recipe is for. It is checked along with the
        // ingredients and the results.
        for (const auto& [item, recipe] : tables.alchemy) {
            At(L"Database/Items/Enchant/Alchemy.xml", L"recipe " + std::to_wstring(item));
            NeedItem(item);
            NeedItems(recipe.Requirements);
            // Results are lists of items within a list, hence the call with one inner list at a
            // time.
            for (const auto& result : recipe.Results) NeedItems(result);
        }

        At(L"Database/Items/Enchant/CashEnchant.xml", L"CashEnchant");
        for (const auto& options : tables.CashEnchant)
            for (const auto& [index, option] : options) {
                CheckStates(option.States);
                CheckConditions(option.StateBundleConditions);
            }
    }

private:
    using ReferenceChecker::At;

    // Walks the element tree depth first. Names are tested by a round trip: the text becomes an
    // enum value and that becomes text again, and a name the enum doesn't know fails to come back
    // the same. The children follow after the element's own tests, because the nested calls go
    // through At with their own line.
    void CheckActionNames(const std::wstring& file, const Xml::Element& element) {
        using Input = ActionInfo::LinkedAction::Input;
        // A setting can be an attribute or an element of its own: for the key "input" both
        // input="A" on some element and an element input with value="A" give "A".
        auto get = [&](const wchar_t* key) { return element.Get(element.Is(key) ? L"value" : key); };
        At(file, L"line " + std::to_wstring(element.GetLine()));
        // An element without a class type gives an empty text and is passed over, as most tags
        // have none to test.
        if (std::wstring type = get(L"classType"); !type.empty())
            Need(ActionInfo::ActionClassToString(ActionInfo::StringToActionClass(type)) == type, L"action class", type);
        // One text may hold several inputs with spaces between them; they are tested one by one,
        // so a single wrong word is named alone.
        for (const std::wstring& input : StringUtil::Split(get(L"input"), L' '))
            Need(Input::InputToString(Input::StringToInput(input)) == input, L"input", input);
        for (const Xml::Element& child : element) CheckActionNames(file, child);
    }

    // For records that have a source of their own and a key in their map. It also compares the key
    // with the name, which the two-argument form can't do. The using declaration above keeps that
    // form visible, since this overload would hide it.
    template <class R> void At(const R& source, uint32_t key, const Name& name) {
        At(load.sources[&source], name.text);
        NeedKey(key, name);
    }

    // Reference can be made from a bare hash or from a name, so the helpers serve records that
    // keep either. The lookup goes by the hash alone.
    void NeedItem(const Reference& name) { Need(database->itemInfoManager.Retrieve(name.hash), L"item", name); }
    void NeedItems(const std::vector<Enchant::RequiredItem>& items) {
        for (const Enchant::RequiredItem& item : items) NeedItem(item.ItemHash);
    }
    void NeedNonPlayer(const Reference& name) {
        Need(database->npcInfoManager.Retrieve(name.hash), L"non-player", name);
    }
    void NeedProjectile(const Reference& name) {
        Need(database->projectileInfoManager.Retrieve(name.hash), L"projectile", name);
    }
    void NeedBundle(const Reference& name) {
        Need(database->stateBundleInfoManager.Retrieve(name.hash), L"state bundle", name);
    }
    void NeedStat(const Reference& name) {
        Need(database->statusInfoManager.GetStatTable(name.hash), L"basic stat", name);
    }
    // Level is an index into the stages of the group: a group of three stages takes levels 0 to 2.
    // A missing group is told once, and the level is then left alone.
    void NeedStage(const StageLocation& place) {
        const StageGroup* group = database->stageGroupManager.Retrieve(place.StageGroupHash);
        Need(group, L"stage group", place.StageGroupHash);
        Need(!group || place.Level < group->Stages.size(), L"stage of level", place.Level);
    }
    // A template because the records keep their states in different types. The three state types
    // tested here name another record in their parameters; other states pass unchecked.
    template <class State> void CheckStates(const std::vector<State>& states) {
        for (const State& state : states) {
            // This type keeps the name under "objectName", the two below under "name".
            if (state.type == StateInfo::MORPH) NeedNonPlayer(state.params.text(L"objectName"));
            if (state.type == StateInfo::CREATENPC) NeedNonPlayer(state.params.text(L"name"));
            if (state.type == StateInfo::CREATEPROJECTILE) NeedProjectile(state.params.text(L"name"));
        }
    }

    // A condition refers to its state bundle by name, and that bundle must exist.
    void CheckConditions(const std::vector<StateBundleInfo::Condition>& conditions) {
        for (const auto& condition : conditions) NeedBundle(condition.name);
    }

    // Made from load, so load must be ready before this member. The records have to stay at their
    // addresses while the checks run, as load.sources is searched by address.
    std::unique_ptr<InfoDatabase> database = std::make_unique<InfoDatabase>(load);
};

}

// The problems are copied out of the checker, which then frees the whole database. The order of
// the calls doesn't matter to the checks themselves.
std::vector<std::wstring> CheckDatabase() {
    Checker checker;
    checker.CheckActions();
    checker.CheckActionNames();
    checker.CheckItems();
    checker.CheckObjects();
    checker.CheckClasses();
    checker.CheckStages();
    checker.CheckQuests();
    checker.CheckEnchanting();
    return checker.problems;
}

}

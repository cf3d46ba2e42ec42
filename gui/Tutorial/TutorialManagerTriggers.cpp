/*
 * Connects the game's events, the windows and the server's messages to the lessons. The four Hear
 * methods subscribe once, from the constructor; their handlers either offer something through
 * StartTutorial and StartHelp or, when IsCurrentStep confirms the right step, move the running
 * lesson on or skip it. CheckSurroundings finds by polling what no event here tells: dummies,
 * enemies, quest givers, items and players close by. Lessons that point at an object share target,
 * which is set once the lesson has started and cleared when it is done with.
 */
#include "Info/InfoDatabase.h"
#include "gui/Tutorial/TutorialManager.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/QuestSystem.h"
#include "gui/clientlogic/SkillBook.h"
#include "gui/clientlogic/item/Inventory.h"
#include "gui/clientlogic/item/Shop.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Objects.h"
#include "net/protocol/stage/Quests.h"
#include "net/protocol/stage/Trade.h"
#include "stagerenderer/StageRenderer.h"

// What starts a lesson or a help, and what moves a lesson on.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Database::DatabaseInstance, Database::Info::ActionInfo, Database::Info::ItemInfo;

constexpr uint32_t TrainingDummy = StringUtil::Hash(L"SimpleBlueDummyZ84");
constexpr float Near = 100;

void TutorialManager::HearArrival() {
    Hear(state.objects.added, [this](const ObjectData& object) {
        // The player's own arrival starts the offers for the place; another player's matters only
        // outside the square.
        if (state.objects.IsLocal(object.serial)) LocalPlayerCreated();
        else if (object.AsPlayer() && !IsStage(L"square")) StartHelp(CompanionsHelp);
    });
    Hear(state.mission.title, [this](bool campfire) { TitleShown(campfire); });
    // A lesson that is still open when the mission is cleared is given up, not completed.
    Hear(state.mission.cleared, [this](bool) {
        if (tutorial) tutorial->Skip();
    });
    Hear(gui.eventRaised, [this](const auto& event) {
        constexpr int BossGauges = 10;
        if (event.Type == BossGauges && event.DisplayType) helpBar.CloseHelp();
    });
}

void TutorialManager::LocalPlayerCreated() {
    // Before the test for the square, so the buttons of earlier helps come back in every place.
    helpBar.ShowHelpButtons();
    if (!state.place.IsSquare()) return;
    for (Help help : {SquareHelp, ChatHelp, PartiesHelp, RingHelp}) StartHelp(help);
    StartTutorial(Walking);
    // Walking is complete either from before or because StartTutorial has just marked it for a
    // player beyond its level; in both cases the next lesson is tried at once. If Walking has
    // started, it isn't complete and this is passed over.
    if (table.IsTutorialComplete(hero, Table::Basic, Walking)) StartTutorial(ChoosingStage);
    // Comes last because the first lesson to start keeps the others out.
    if (CanPayWeapon()) StartTutorial(ShopHint);
}

void TutorialManager::TitleShown(bool campfire) {
    if (!campfire) {
        if (IsStage(L"000101")) StartTutorial(FirstMission);
        else if (IsStage(L"000103")) StartTutorial(0, Table::Combo);
        return;
    }
    StartHelp(CampfireHelp);
    auto choices = GetTopOf(L"/MirvoVoteStageEndPopup");
    // The balloon hangs on the vote window, so without that window there is nothing to explain.
    if (!choices || (!IsStage(L"000101") && !IsStage(L"000102"))) return;
    campfireBalloon = TutorialPopup::CreateTooltipDlg({.Value = L"$UI.Tutorial.BasicTutorial.Camp01b$",
                                                          .ShowTime = 8,
                                                          .Position = {{-0.5f, 0}, {-1, -4}},
                                                          .VertAlignment = 2},
        gui.GetRoot());
    // Placed at once, without waiting for the next Update, which then keeps it on the window.
    campfireBalloon->SetPosition(choices);
}

void TutorialManager::HearWindows() {
    // Each row moves a lesson when a window opens or closes at one of its steps. Closing the stage
    // selection is read by the step: at 2 no stage point was chosen yet, so the lesson is skipped;
    // opening the button menu leads to 3, where closing is what comes next.
    static constexpr struct {
        std::wstring_view layout;
        bool shown;
        Basic lesson;
        size_t step;
        void (Tutorial::*move)();
    } Rows[] = {
        {L"MirvoStageSelectBase", true, ChoosingStage, 1, &Tutorial::Next},
        {L"MirvoStageSelectPointButtonMenu", true, ChoosingStage, 2, &Tutorial::Next},
        {L"MirvoStageSelectBase", false, ChoosingStage, 2, &Tutorial::Skip},
        {L"MirvoStageSelectBase", false, ChoosingStage, 3, &Tutorial::Next},
        {L"MirvoInventory", true, Bag, 1, &Tutorial::Next},
        {L"MirvoSkillPopup", true, Learning, 1, &Tutorial::Next},
    };
    Hear(gui.windowShown, [this](const std::wstring& layout, bool shown) {
        for (const auto& row : Rows)
            if (row.layout == layout && row.shown == shown && IsCurrentStep(row.lesson, row.step))
                std::invoke(row.move, *tutorial);
        // The player may open these windows before the lesson says so.
        if (shown && layout == L"MirvoStageSelectBase" && IsCurrentStep(ChoosingStage, 0)) tutorial->GoToStep(2);
        // Opening the window from step 1 would lead to step 2 by the table above, so from step 0
        // it goes straight there.
        if (shown && layout == L"MirvoSkillPopup" && IsCurrentStep(Learning, 0)) tutorial->GoToStep(2);
        if (shown && layout == L"MirvoSkillPopup" && state.skills.points > 0) StartHelp(SkillsHelp);
        // Marks the bag lesson as needless if it isn't running; if it is, Learned leaves it alone
        // and the table above moves it.
        if (shown && layout == L"MirvoInventory") Learned(Bag);

        // True when any window closes while neither quest window is on the screen. While the link
        // waits the lesson is kept, as the server's Offer or ChangeState can still move it on.
        bool leftQuests = !shown && !GetTopOf(L"/NpcQuestListWindow") && !GetTopOf(L"/QuestDetails");
        if (leftQuests && IsCurrentStep(TakingQuest, 1) && !state.link.IsWaiting()) tutorial->Skip();
    });
    Hear(gui.clicked, [this](const WorldClick& click) { // the list is open by now
        // Only the character that the lesson points at counts here; a quest taken from another is
        // handled under ChangeState.
        if (click.npc == target && GetTopOf(L"/NpcQuestListWindow") && IsCurrentStep(TakingQuest, 0)) tutorial->Next();
    });
}

void TutorialManager::HearFights() {
    Hear(state.objects.hit, [this](const Hit& hit) {
        if (!state.objects.IsLocal(hit.attacker) || state.objects.IsLocal(hit.target.serial)) return;
        // Striking takes a blow on anyone else, DownAttack only one on the enemy it points at.
        if (!IsCurrentStep(Striking, 1) && !(IsCurrentStep(DownAttack, 0) && hit.target.serial == target)) return;
        // Cleared before the enemy can be removed: if this blow kills it, the removal no longer
        // matches target and doesn't skip the lesson.
        target = 0;
        marker = {};
        tutorial->Next();
    });
    Hear(state.objects.died, [this](const PlayerData& player, uint32_t) {
        if (tutorial && state.objects.IsLocal(player.serial)) tutorial->Skip();
    });
    Hear(state.objects.removed, [this](const ObjectData& object) {
        // The object to strike is gone before the player hit it, so the step can't be fulfilled.
        if (object.serial == target && (IsCurrentStep(Striking, 1) || IsCurrentStep(DownAttack, 0))) tutorial->Skip();
    });
    Receive<FromServer::ChangeAction>([this](const auto& m) { ChangeAction(m.objectserial, m.animation); });
    Hear(state.objects.levelUp, [this](const PlayerData& player, bool story) {
        // Level-ups of other players come here too, and so do those without the story flag;
        // neither starts anything.
        if (!story || !state.objects.IsLocal(player.serial)) return;
        StartTutorial(Learning);
        if (!IsStage(L"square")) StartHelp(LevelsHelp);
        if (player.level >= 25) StartHelp(SmithyHelp);
    });
}

void TutorialManager::ChangeAction(uint32_t serial, uint32_t hash) {
    // The combo lesson waits at step 2 for the player's own action whose hash equals that of the
    // scene's Combo. Returning early loses nothing, since no other lesson can start or be at its
    // step meanwhile.
    if (IsCurrentStep(0, 2, Table::Combo)) {
        if (state.objects.IsLocal(serial) && hash == StringUtil::Hash(tutorial->GetScene().Combo)) tutorial->Next();
        return;
    }
    const NpcData* npc = state.objects.FindNpc(serial);
    // The action is looked up by the character's template together with the animation's hash;
    // without an entry nothing is known about it and the method ends.
    const auto* action = npc && npc->team != 1
                             ? DatabaseInstance().actionInfoManager.Retrieve(npc->info->TemplateName.hash, hash)
                             : nullptr;
    if (!action) return;
    // The enemy has got up again before the blow, so the chance that the lesson was about has
    // passed.
    if (IsCurrentStep(DownAttack, 0) && serial == target && action->classType == ActionInfo::STAND) tutorial->Skip();
    if (tutorial || action->classType != ActionInfo::DOWNSTART || GetDistance(serial) >= Near) return;
    StartTutorial(DownAttack);
    // Without this a refused lesson would still leave a marker on the enemy.
    if (!tutorial) return;
    target = serial;
    marker = gui.scene.CreateEffectOn(L"Display/Effect/SpaceBarPoint/SpaceBarPoint.xml", serial);
}

void TutorialManager::HearBusiness() {
    Receive<FromServer::AcquireItem>([this](const auto& m) { ItemAcquired(m.itemid); });
    Receive<FromServer::Buy>([this](const auto& m) { ItemAcquired(m.itemid); });
    Receive<FromServer::DropItem>([this](const auto& m) {
        // The slot that the message names decides: an empty one starts nothing.
        const auto& rest = state.inventory.At(MakePosition(m.bag, m.pos));
        if (rest && rest.info->ItemType == ItemInfo::Equipment) StartHelp(EquipmentHelp);
    });
    Receive<FromServer::EnterShop>([this](const auto& m) {
        // Tested because the message names a player, who may be somebody else.
        if (state.objects.IsLocal(m.playerserial)) EnterShop(m.shopnumber);
    });
    Receive<FromServer::RequestTrade>([this](const auto&) {
        if (state.doing.trading) StartHelp(TradeHelp);
    });
    Receive<FromServer::Quest::Offer>([this](const auto&) {
        if (IsCurrentStep(TakingQuest, 1)) tutorial->Next();
    });
    Receive<FromServer::Quest::ChangeState>([this](const auto& m) {
        // Other changes of a quest teach nothing; what follows is for one that has just been taken
        // up.
        if (m.NewState != Quest::Working) return;
        StartHelp(QuestsHelp);
        // Also skips a quest hint that is still on the screen, as its question has been answered.
        Learned(TakingQuest);
        if (IsCurrentStep(TakingQuest, 1) || IsCurrentStep(ChoosingStage, 0)) tutorial->Next();
        if (IsCurrentStep(TakingQuest, 0)) tutorial->GoToStep(2); // from a list that was open, or from somebody else
    });
}

void TutorialManager::ItemAcquired(uint32_t hash) {
    const ItemInfo* item = DatabaseInstance().itemInfoManager.Retrieve(hash);
    if (!item) return;
    // An unidentified item leads to the help on chests alone, and not to the bag lesson below.
    if (item->ItemType == ItemInfo::Unidentified) return StartHelp(ChestsHelp);
    if (item->ItemType == ItemInfo::Equipment && int(item->Limits.Class) == state.player.classType)
        StartHelp(EquipmentHelp);
    bool drinkable = item->ItemType == ItemInfo::Misc || item->ItemType == ItemInfo::Instant;
    // Known by its Id, whatever the case: one such as Red_Potion is lowered to red_potion and
    // matches.
    if (drinkable && StringUtil::ToLower(item->Id.text).find(L"potion") != std::wstring::npos) StartHelp(PotionsHelp);
    if (!IsStage(L"000101")) StartTutorial(Bag);
}

void TutorialManager::EnterShop(int number) {
    constexpr int Bank = 0, Weapons = 1, Armour = 3;
    // Steps 0 and 1 are the way to the shop, so arriving ends both, even if the player came in
    // before Follow saw him near.
    if (number == Weapons && (IsCurrentStep(ShopWalk, 0) || IsCurrentStep(ShopWalk, 1))) {
        marker = {};
        tutorial->GoToStep(2);
    }
    // If the shop hint is running, the walk is marked as complete here; when the hint then
    // finishes, StartTutorial refuses the walk and End shows no guide.
    if (number == Weapons) Learned(ShopWalk);
    // Number 0 gives the help on the bank, 1 to 3 the one on buying, and any other number neither.
    if (number >= Bank && number <= Armour) StartHelp(number == Bank ? BankHelp : BuyingHelp);
    StartHelp(ShopsHelp);
}

// A better weapon than the player began with.
bool TutorialManager::CanPayWeapon() const {
    // At level 1 nothing passes, since an item must need more than level 1 and no more than the
    // player has.
    return std::ranges::any_of(Shop::GetGoods(Constants::Weapon), [this](const ItemInfo* item) {
        return item->Price <= state.player.money && item->Limits.Level > 1 &&
               item->Limits.Level <= state.player.level && int(item->Limits.Class) == state.player.classType;
    });
}

// Once a second.
void TutorialManager::CheckSurroundings() {
    auto isDummy = [](const ObjectData& object) {
        return object.type == Constants::Misc && object.hash == TrainingDummy;
    };
    auto isEnemy = [&](const ObjectData& object) {
        return object.AsNpc() && object.AsNpc()->team != state.player.team;
    };
    // Sets target only if the lesson has really started, so a refused one leaves it untouched. A
    // serial of 0 means that FindNearest found nobody.
    auto offer = [&](Basic lesson, uint32_t serial) {
        if (tutorial || !serial) return;
        StartTutorial(lesson);
        if (tutorial) target = serial;
    };
    if (!state.mission.ended) {
        // The order is the priority: once a lesson has started, the later offers return at once. A
        // dummy counts up to 100 away, an enemy up to 66 and only outside the square.
        offer(Striking, FindNearest(isDummy, Near));
        if (!state.place.IsSquare()) offer(Striking, FindNearest(isEnemy));
    }
    // Finishing the hint doesn't mark the hint itself, so it is the completed quest lesson that
    // keeps it from coming back.
    if (!questHintSkipped && !table.IsTutorialComplete(hero, Table::Basic, TakingQuest))
        offer(QuestHint, FindNearestQuestNpc());
    if (FindNearest([](const ObjectData& object) { return object.type == Constants::Item; }, Near))
        StartHelp(ItemsHelp);
    // About every fourth second; the count is tested first, so the search is left out the other
    // three times. AsPlayer serves as the test, its result being read as true or false.
    if (++checks % 4 == 0 && FindNearest(&ObjectData::AsPlayer)) StartHelp(PlayersHelp);
}

// Only the place's Id is lowered, so id has to be given in lower case.
bool TutorialManager::IsStage(const wchar_t* id) const { return StringUtil::ToLower(state.place.info->Id.text) == id; }

float TutorialManager::GetDistance(uint32_t serial) const {
    return Math::Length(gui.scene.GetObjectPosition(serial) - gui.scene.GetObjectPosition(state.player.serial));
}

// Never the player himself; 0 for none.
uint32_t TutorialManager::FindNearest(const std::function<bool(const ObjectData&)>& fits, float within) const {
    uint32_t nearest = 0;
    for (const ObjectData& object : state.objects.All()) {
        // The limit shrinks to the best distance so far. With 60, 40 and 50 inside a limit of 66,
        // the first two are taken in turn and 50 is dropped; at equal distance the earlier object
        // stays.
        if (state.objects.IsLocal(object.serial) || GetDistance(object.serial) >= within || !fits(object)) continue;
        within = GetDistance(object.serial);
        nearest = object.serial;
    }
    return nearest;
}

uint32_t TutorialManager::FindNearestQuestNpc() const {
    // Only a character with a quest to give now counts, and only within the default distance of
    // 66.
    return FindNearest([this](const ObjectData& object) {
        return object.AsNpc() && state.quests.CalculateQuestMark(object.hash) == QuestSystem::Available;
    });
}

}

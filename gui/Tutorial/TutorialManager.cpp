/*
 * Runs one lesson at a time, from StartTutorial, which may refuse it, to End, which clears it away
 * and may start the one that follows. Update drives this each frame: it moves the lesson's time
 * on, ends it when its outcome says so, looks around once a second and puts the lesson where
 * GetFollowed points. runningKind and runningIndex tell which lesson tutorial holds and mean
 * nothing while it is empty. Helps take a shorter way, through StartHelp to the help bar.
 */
#include "gui/Tutorial/TutorialManager.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr Math::Vector3 WeaponShop{517, 0.5f, 1036}, ShopBalloon{507.06f, 0.5f, 1047.97f};
constexpr float DoubleTapWindow = 0.2f, ShopInSight = 90;

TutorialManager::TutorialManager(StageGUIBase& gui, TutorialHelpBar& helpBar)
    : Feature(gui.state), gui(gui), helpBar(helpBar), table(MirvoBase::DisplayDatabase::Instance().TutorialInfoTable) {
    for (const wchar_t* action :
        {L"L", L"R", L"U", L"D", L"LU", L"RU", L"LD", L"RD", L"A", L"B", L"DOWNATTCK", L"DASH"})
        Hear(gui.commands[action], [this, action](const std::wstring& phase) {
            // Letting go of R starts the wait, so a second press within 0.2 s counts as a double
            // tap in OnInput. The view makes the comparison one of characters; action alone is a
            // bare pointer.
            if (phase == L"pressed") OnInput(action);
            else if (std::wstring_view(action) == L"R") secondTap.Begin(DoubleTapWindow);
        });
    HearArrival();
    HearWindows();
    HearFights();
    HearBusiness();
}

// Neither this class nor the help bar asks the table to save anywhere else.
TutorialManager::~TutorialManager() { table.SaveTutorialCompleteTable(); }

// A player beyond the lesson's level never gets it, and a ghost gets none.
void TutorialManager::StartTutorial(int index, Table::Kind kind) {
    // A refusal isn't reported: callers that go on to set a target or a marker look at tutorial
    // afterwards.
    if (tutorial || !state.player.IsCreated() || state.player.dead || table.IsTutorialComplete(hero, kind, index))
        return;
    const auto* record = kind == Table::Combo ? table.GetComboTutorialInfo(state.player.classType, index)
                                              : table.GetBasicTutorialInfo(index);
    if (!record) return;
    if (state.player.level > table.GetTutorialLevel(kind, index)) return table.SetTutorialComplete(hero, kind, index);
    runningKind = kind;
    runningIndex = index;
    tutorial.emplace(*record, gui, gui.GetRoot());
}

void TutorialManager::StartHelp(Help index) {
    const auto* help = table.FindTutorialInfo(index);
    if (!help || !state.player.IsCreated() || table.IsTutorialComplete(hero, Table::Help, index)) return;
    // With limits of 5 and 10, level 11 marks the help as complete, 5 to 10 offer it, and 4 does
    // nothing, so that it can still come later.
    if (state.player.level > help->UpperLimitLevel) table.SetTutorialComplete(hero, Table::Help, index);
    else if (state.player.level >= help->LowerLimitLevel) helpBar.AddHelp(index);
}

bool TutorialManager::IsCurrentStep(int index, size_t step, Table::Kind kind) const {
    return tutorial && runningKind == kind && runningIndex == index && tutorial->GetCurrentStep() == step;
}

void TutorialManager::Update(float seconds) {
    if (state.doing.watchingCinema || !state.player.IsCreated()) return;
    secondTap.Update(seconds);
    if (campfireBalloon) {
        campfireBalloon->Update(seconds);
        campfireBalloon->SetPosition(GetTopOf(L"/MirvoVoteStageEndPopup"));
    }
    // Relies on Running being the zero value: without a lesson End must not be called.
    if (auto outcome = tutorial ? tutorial->Update(seconds) : Tutorial::Running) End(outcome);
    if ((sinceCheck += seconds) > 1) {
        sinceCheck = 0;
        CheckSurroundings();
    }
    // Last, so that a lesson begun above, by End or by CheckSurroundings, is placed in the same
    // frame.
    if (tutorial) Follow();
}

// The two hints only ask whether the player wants their lessons.
void TutorialManager::End(Tutorial::Outcome outcome) {
    // Kept before a new lesson overwrites the running pair. The kind matters: Walking is 0, and so
    // is the first combo lesson, which must not lead on to ChoosingStage.
    std::optional<int> basic = runningKind == Table::Basic ? std::optional(runningIndex) : std::nullopt;
    tutorial.reset();
    marker = {};
    target = 0;
    if (basic == ShopWalk) gui.ProcessCommand(L"RemoveGuide 0");
    // A skipped lesson isn't marked as complete, so it may be offered again; only the quest hint
    // then stays away, as long as this object lives.
    if (outcome == Tutorial::Skipped) questHintSkipped |= basic == QuestHint;
    else if (basic == QuestHint) {
        if ((target = FindNearestQuestNpc())) StartTutorial(TakingQuest);
    } else if (basic == ShopHint) {
        StartTutorial(ShopWalk);
        // ShopWalk was refused, for instance because it is complete, so there is no walk to guide
        // or mark.
        if (!tutorial) return;
        gui.ProcessCommand(Format(L"ShowGuide 0 5 %g %g", WeaponShop.x, WeaponShop.z));
        marker = gui.scene.CreateEffect(L"Display/Effect/StorePoint/StorePoint.xml", WeaponShop);
    } else {
        // Must come before the next StartTutorial, which replaces runningKind and runningIndex.
        table.SetTutorialComplete(hero, runningKind, runningIndex);
        if (basic == Walking) StartTutorial(ChoosingStage);
    }
}

void TutorialManager::Learned(Basic lesson) {
    bool running = tutorial && runningKind == Table::Basic;
    if (running && lesson == TakingQuest && runningIndex == QuestHint) tutorial->Skip();
    // If the lesson itself is running, it is left to go on, and End marks it when it is finished.
    if (!running || runningIndex != lesson) table.SetTutorialComplete(hero, Table::Basic, lesson);
}

void TutorialManager::OnInput(const std::wstring& action) {
    if (!tutorial) return;
    const std::wstring& awaited = tutorial->GetScene().Input;
    // A scene that awaits "rr" ignores the first tap, since only a press during the wait gets past
    // this.
    bool doubleTap = action == L"R" && secondTap.IsOn();
    if (action == awaited || (doubleTap && StringUtil::ToLower(awaited) == L"rr")) tutorial->Next();
}

void TutorialManager::Follow() {
    tutorial->SetPosition(GetFollowed());
    Math::Vector3 toShop = WeaponShop - gui.scene.GetObjectPosition(state.player.serial);
    if (IsCurrentStep(ShopWalk, 0) && Math::Length(toShop) < ShopInSight) tutorial->Next();
}

std::optional<Math::Vector2> TutorialManager::GetFollowed() const {
    if (IsCurrentStep(ChoosingStage, 1)) return GetTopOf(L"/MainSquareButton/JoinStage");
    if (IsCurrentStep(ChoosingStage, 2)) return GetTopOf(L"/MirvoStageSelectBase/StageSelectPointer");
    if (IsCurrentStep(ChoosingStage, 3)) return GetTopOf(L"/MirvoStageSelectPointButtonMenu");
    if (IsCurrentStep(TakingQuest, 1)) return GetTopOf(L"/NpcQuestListWindow");
    if (IsCurrentStep(ShopWalk, 1)) return gui.ToScreen(ShopBalloon);
    if (state.objects.Find(target)) return gui.ToScreen(target, L"Head");
    return {};
}

std::optional<Math::Vector2> TutorialManager::GetTopOf(const std::wstring& path) const {
    // Also serves as a test of whether a window is on the screen. A window with left 100, width 60
    // and top 40 gives {130, 40}.
    View window = gui.GetRoot().Find(path);
    if (!window.IsOnScreen()) return {};
    Math::Rect area = window.GetArea();
    return Math::Vector2{area.left + area.Width() / 2, area.top};
}

}

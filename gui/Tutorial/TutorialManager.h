#pragma once

#include "base/Wait.h"
#include "gui/Tutorial/Tutorial.h"
#include "gui/Tutorial/TutorialHelpBar.h"
#include "stagerenderer/Held.h"
#include "visuals/display/IEffect.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct ObjectData;

// Decides when a lesson or a help comes, and moves the lesson on as the player does what it asks. Nobody calls it: it
// listens. What a character has seen is kept in the display database's table.
class TutorialManager : public Feature {
public:
    TutorialManager(StageGUIBase& gui, TutorialHelpBar& helpBar);
    ~TutorialManager() override;
    void Update(float seconds) override;

private:
    using Table = MirvoBase::Info::TutorialInfoTable;

    // Lessons by their numbers in the data.
    enum Basic {
        ShopHint = -4,
        QuestHint,
        Walking = 0,
        ChoosingStage,
        FirstMission,
        Striking,
        DownAttack,
        TakingQuest = 6,
        ShopWalk,
        Bag = 9,
        Learning,
    };
    enum Help {
        ItemsHelp,
        ChestsHelp,
        EquipmentHelp,
        PotionsHelp,
        QuestsHelp,
        SkillsHelp,
        ShopsHelp = 7,
        BuyingHelp,
        BankHelp,
        SquareHelp,
        ChatHelp,
        LevelsHelp,
        SmithyHelp = 14,
        PartiesHelp,
        PlayersHelp,
        TradeHelp,
        RingHelp,
        CampfireHelp,
        CompanionsHelp,
    };

    // TutorialManager.cpp
    void StartTutorial(int index, Table::Kind kind = Table::Basic);
    void StartHelp(Help index);
    bool IsCurrentStep(int index, size_t step, Table::Kind kind = Table::Basic) const;
    void End(Tutorial::Outcome outcome);
    void Learned(Basic lesson); // the player did by himself what it would teach
    void OnInput(const std::wstring& action);
    void Follow();
    std::optional<Math::Vector2> GetFollowed() const;
    std::optional<Math::Vector2> GetTopOf(const std::wstring& path) const;

    // TutorialManagerTriggers.cpp
    void HearArrival();
    void HearWindows();
    void HearFights();
    void HearBusiness();
    void LocalPlayerCreated();
    void TitleShown(bool campfire);
    void ChangeAction(uint32_t serial, uint32_t action);
    void ItemAcquired(uint32_t hash);
    void EnterShop(int number);
    bool CanPayWeapon() const;
    void CheckSurroundings();
    bool IsStage(const wchar_t* id) const;
    float GetDistance(uint32_t serial) const;
    uint32_t FindNearest(const std::function<bool(const ObjectData&)>& fits, float within = 66) const;
    uint32_t FindNearestQuestNpc() const;

    StageGUIBase& gui;
    TutorialHelpBar& helpBar;
    Table& table;
    const std::wstring& hero = state.session.hero.name;

    std::optional<Tutorial> tutorial;
    Table::Kind runningKind = Table::Basic;
    int runningIndex = 0;
    uint32_t target = 0; // the serial that the lesson points at
    Mirvo::StageRenderer::Held<Display::IEffect> marker;
    std::unique_ptr<TutorialPopup> campfireBalloon;

    bool questHintSkipped = false;
    Wait secondTap;
    float sinceCheck = 0;
    int checks = 0;
};

}

#pragma once

#include "gui/clientlogic/Match.h"
#include "gui/drawing/FlashBase.h"
#include "gui/stageguimodule/frame/ResultHero.h"
#include "gui/stageguimodule/match/PvpState.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The end of a match: who won, the score and the reward. When its movie ends the player goes back to his room.
class PvpResultPopup : public StageDialog {
public:
    explicit PvpResultPopup(StageGUIBase& gui);

private:
    void Start();
    void Judge();
    void SetSpectatorMode();
    void CreateHero();
    void Refresh() override;
    void ShowVerdict(const std::wstring& team, bool hasWon) const;
    void ShowGoldReward() const;
    void Close();

    PvpState board;
    FlashBase movie;
    ResultHero hero;
    std::optional<Match::Team> winner;
    bool won = false; // for a spectator: blue did
};

// What its movie writes about the player's experience.
std::map<std::wstring, std::wstring> GetPvpExpTexts(const StageState& state);

}

/*
 * Offers the players of the stage in a combo box and passes the choice to the camera's controller.
 * The list is rebuilt when objects come or go or the target changes, so a target picked by other
 * means shows up here too. The id of a choice is its index in serials, which leads back to the
 * player.
 */
#include "gui/stageguimodule/match/SpectatorMainSideBar.h"

#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

static uint32_t GetTeamColor(int team) {
    return team == Match::Blue ? 0xFF72AAFF : team == Match::Red ? 0xFFF36C32 : View::TextColor;
}

static std::wstring GetDisplayText(const PlayerData* player) {
    constexpr int NoTeam = 255;
    if (player->team == NoTeam) return L"NoSelect";
    return LocalizeText(player->team == Match::Blue ? L"[$UI.PvP.Label.Blue$] " : L"[$UI.PvP.Label.Red$] ") +
           player->name;
}

// The buttons and the combo box use the controller by reference, so it must outlive this bar.
SpectatorMainSideBar::SpectatorMainSideBar(StageGUIBase& gui, SpectatorController& controller)
    : StageDialog(gui, L"SpectatorMainSideBar",
          {
              {L"/ComboBox", On::Change, [this] { OnChosen(); }},
              {L"/RotateChaseCamForward.Button", On::Click, [&controller] { controller.PreviousTarget(); }},
              {L"/RotateChaseCamBackward.Button", On::Click, [&controller] { controller.NextTarget(); }},
              {L"/MessengerButton", On::Click, [&gui] { gui.ProcessCommand(L"Community"); }},
              {L"/ExitSpectator.Button", On::Click, [&gui] { gui.ProcessCommand(L"Menu"); }},
          }),
      controller(controller) {
    Watch(state.objects.added);
    Watch(state.objects.removed);
    Watch(state.match.spectatorChanged);
    Show();
    Log(Level::Info, L"SpectatorMainSideBar Created.");
}

SpectatorMainSideBar::~SpectatorMainSideBar() { Log(Level::Info, L"SpectatorMainSideBar Destroyed."); }

void SpectatorMainSideBar::Refresh() {
    std::vector<const PlayerData*> players;
    for (const PlayerData& player : state.objects.All<PlayerData>()) players.push_back(&player);
    std::ranges::sort(players, {}, [](const PlayerData* player) { return std::tie(player->team, player->name); });

    serials.clear(); // meanwhile no choice is the spectator's
    // Id 0 stands for the free camera: its serial 0 belongs to no player, and SetTarget then frees
    // the camera. The first player after sorting gets id 1, the second id 2.
    std::vector<uint32_t> listed{0};
    choice.ClearChoices();
    choice.AddChoice(LocalizeText(L"$UI.Pvp.Label.FreeCamMode$"), 0);
    int chosen = 0;
    for (const PlayerData* player : players) {
        if (player->serial == state.match.spectatorTarget) chosen = int(listed.size());
        choice.AddChoice(GetDisplayText(player), int(listed.size()), GetTeamColor(player->team));
        listed.push_back(player->serial);
    }
    choice.Choose(chosen);
    // The ids become valid here, after the box is filled. Until then serials is empty and OnChosen
    // refuses every id, so a change raised while filling can't move the camera.
    serials = std::move(listed);
}

void SpectatorMainSideBar::OnChosen() {
    // As an unsigned number a negative id becomes huge, so the single test below refuses it as
    // well as one past the end.
    auto chosen = size_t(choice.GetChoice());
    if (chosen < serials.size()) controller.SetTarget(serials[chosen]);
    ReleaseKeyboard();
}

}

#include "gui/stageguimodule/match/SpectatorMainSideBar.h"

#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/ObjectTable.h"

#include <CEGUI/widgets/Combobox.h>
#include <CEGUI/widgets/ListboxTextItem.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

static void SetChoiceColor(View comboBox, size_t index, uint32_t color) {
    if (auto* combo = dynamic_cast<CEGUI::Combobox*>(comboBox.Get()))
        static_cast<CEGUI::ListboxTextItem*>(combo->getListboxItemFromIndex(index))->setTextColours(color);
}

static std::wstring GetDisplayText(const PlayerData* player) {
    constexpr int NoTeam = 255;
    if (player->team == NoTeam) return L"NoSelect";
    return LocalizeText(player->team == Match::Blue ? L"[$UI.PvP.Label.Blue$] " : L"[$UI.PvP.Label.Red$] ") +
           player->name;
}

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
}

void SpectatorMainSideBar::Refresh() {
    std::vector<const PlayerData*> players;
    for (const PlayerData& player : state.objects.All<PlayerData>()) players.push_back(&player);
    std::ranges::sort(players, {}, [](const PlayerData* player) { return std::tie(player->team, player->name); });

    serials.clear(); // meanwhile no choice is the spectator's
    std::vector<uint32_t> listed{0};
    choice.ClearChoices();
    choice.AddChoice(LocalizeText(L"$UI.Pvp.Label.FreeCamMode$"), 0);
    int chosen = 0;
    for (const PlayerData* player : players) {
        if (player->serial == state.match.spectatorTarget) chosen = int(listed.size());
        choice.AddChoice(GetDisplayText(player), int(listed.size()));
        if (player->team == Match::Blue) SetChoiceColor(choice, listed.size(), 0xFF72AAFF);
        if (player->team == Match::Red) SetChoiceColor(choice, listed.size(), 0xFFF36C32);
        listed.push_back(player->serial);
    }
    choice.Choose(chosen);
    serials = std::move(listed);
}

void SpectatorMainSideBar::OnChosen() {
    auto chosen = size_t(choice.GetChoice());
    if (chosen < serials.size()) controller.SetTarget(serials[chosen]);
    ReleaseKeyboard();
}

}

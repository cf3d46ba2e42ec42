/*
 * Lists the companions who are down without a spare life and spends a coin on the one selected.
 * Open shows the panel, Refresh rebuilds the list as players and coins change, and Revive checks
 * the choice and sends it. The list can be out of date by the time the request goes out, so Revive
 * looks everything up again.
 */
#include "gui/stageguimodule/revive/ReviveParty.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/Inventory.h"
#include "net/protocol/stage/Items.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

ReviveParty::ReviveParty(StageGUIBase& gui)
    : RevivePanel(gui, L"ReviveParty",
          {
              {L"/OkButton", On::Click, [this] { Revive(); }},
              {L"", On::Yes, [this] { Revive(); }},
              {L"/CancelButton", On::Click, [this] { Hide(); }},
              {L"", On::Cancel, [this] { Hide(); }},
          }) {
    for (auto command : {L"F6", L"ReviveParty"}) Hear(gui.commands[command], [this](const auto&) { Open(); });
    Hear(state.mission.cleared, [this](bool) { Hide(); });
    Watch(state.objects.playerChanged);
    Watch(state.objects.removed);
    Watch(state.inventory.changed);
}

void ReviveParty::Open() {
    // A choice from the last opening must not receive a coin by mistake.
    fallen.Unselect();
    Show();
}

void ReviveParty::Refresh() {
    ShowCoins();
    // Someone with lives left can return without help, and the local player has his own offers in
    // Revival.
    auto isFallen = [this](const PlayerData& player) {
        return player.dead && !player.lives && !state.objects.IsLocal(player.serial);
    };
    At(L"/Nobody").SetVisible(std::ranges::none_of(state.objects.All<PlayerData>(), isFallen));
    fallen.Show(state.objects.All<PlayerData>() | std::views::filter(isFallen), &PlayerData::serial,
        [](View row, const PlayerData& player) {
            const auto* look = Find(MirvoBase::DisplayDatabase::Instance().CharacterInfos, uint32_t(player.classType));
            row.At(L"/Class").SetImage(look ? look->PartyRoomCharacterIcon : L"");
            row.At(L"/Name").SetText(player.name);
            row.At(L"/Level").SetText(Format(L"Lv.%d", player.level));
        });
}

void ReviveParty::Revive() {
    if (!IsVisible()) return; // closed while another request waited
    // Runs again when the link is free; if the panel was closed meanwhile, the check above drops
    // the request.
    if (state.link.IsWaiting()) return WhenFree([this] { Revive(); });
    auto serial = fallen.GetSelected();
    auto coin = state.inventory.GetCoinItemPosition();
    // The panel closes whatever comes next, and a box then tells why nothing was sent.
    Hide();
    if (!serial) state.notices.Box(L"Stage_NotSelectedDeathCharacter");
    else if (!coin) state.notices.Box(L"Stage_NotExistReviveStone");
    else if (!state.objects.FindPlayer(*serial)) state.notices.Box(L"Stage_NotSelectedDeathCharacterError");
    else state.link.Send(ToServer::UseItemEx{*coin, {std::to_wstring(*serial)}});
}

}

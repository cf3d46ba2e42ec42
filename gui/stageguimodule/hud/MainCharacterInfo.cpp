/*
 * Shows the state of the watched player: name, level, lives and two gauges in one dialog, buffs
 * and debuffs in another. Both ask the match in each Update whom to follow, so a change of the
 * watched player needs no event. The gauges are set in every Update, while the other fields wait
 * for Refresh, which runs after an invalidation. A player who is out of lives sees the dialog
 * alternate with advice.
 */
#include "gui/stageguimodule/hud/MainCharacterInfo.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/Inventory.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

MainCharacterInfo::MainCharacterInfo(StageGUIBase& gui)
    : StageDialog(gui, L"MainCharacterInfo"), continueInfo(L"ContinueInfo", {}, gui.GetRoot()) {
    Watch(state.objects.playerChanged);
}

void MainCharacterInfo::Gauge::Show(uint32_t value, uint32_t max, bool atOnce, float seconds) {
    // A maximum of zero gives an empty bar and no division.
    float share = max ? float(value) / float(max) : 0;
    atOnce ? bar.Reset(share) : bar.Set(share);
    bar.Update(seconds);
    std::pair now{value, max};
    // The text is set only when one of the two numbers has changed. The pair starts with values
    // that no normal gauge has, so the first call writes it.
    if (std::exchange(shown, now) != now) number.SetText(Format(L"%d/%d ", value, max));
}

void MainCharacterInfo::Update(float seconds) {
    constexpr float Turn = 2;
    const PlayerData* player = state.objects.FindPlayer(state.match.GetWatched());
    // Dead with no lives left, outside PvP and with the mission still running: only then is there
    // something to advise.
    bool stranded = player && player->dead && !player->lives && !state.place.IsPvp() && !state.mission.ended;
    // Runs in a circle of 4 s: up to 2 s the status is shown, then the advice. From 3.9 s a step
    // of 0.2 s leads to 0.1 s. Being alive again sets it to zero, so the status is back at once.
    continueTime = stranded ? std::fmod(continueTime + seconds, 2 * Turn) : 0;
    continueInfo.GetRoot().SetVisible(continueTime > Turn);
    if (stranded) {
        const bool hasCoin = state.inventory.GetCoinItemCount() > 0;
        continueInfo.At(L"/Advice").SetVisible(hasCoin);
        // Without a coin the advice line is hidden, and the title moves down from 14 to 26.
        continueInfo.At(L"/Title").SetPosition(0, hasCoin ? 14 : 26);
    }
    GetRoot().SetVisible(player && continueTime <= Turn);
    if (!player) return;

    // The new serial is stored before Invalidate, because Refresh finds the player by shownSerial.
    bool another = std::exchange(shownSerial, player->serial) != player->serial;
    if (another) Invalidate();
    // A dead player counts as zero whatever his data says. Death and a change of player reset the
    // bar, so that it doesn't run from the former value.
    health.Show(player->dead ? 0 : player->GetHp(), player->maxHp, another || player->dead, seconds);
    magic.Show(player->dead ? 0 : player->GetMp(), player->maxMp, another || player->dead, seconds);
}

void MainCharacterInfo::Refresh() {
    const PlayerData* player = state.objects.FindPlayer(shownSerial);
    if (!player) return;
    // There are two digit images, so 99 is the most they can show. Level 7 becomes 0 and 7.
    int level = std::min<int>(player->level, 99);
    bool countless = state.place.IsBattleGround();
    At(L"/Name").SetText(player->name);
    At(L"/LevelImage1").SetImage(Format(L"Mirvo/normal-%d", level / 10));
    At(L"/LevelImage2").SetImage(Format(L"Mirvo/normal-%d", level % 10));
    At(L"/PvpLevel").SetText(std::to_wstring(player->pvpLevel));
    // On a battleground lives are not counted: the icon stays full and the number is a question
    // mark.
    At(L"/Life").SetImage(player->lives || countless ? L"Mirvo/life" : L"Mirvo/life-lost");
    At(L"/Lives").SetText(countless ? L"?" : std::to_wstring(player->lives));
    ShowBonus(*player);
}

void MainCharacterInfo::ShowBonus(const PlayerData& player) const {
    // The marks for the bonus are hidden in PvP, even if the player has pcRoom set.
    bool pcRoom = player.pcRoom && !state.place.IsPvp();
    for (const wchar_t* part : {L"/Hp/Plus", L"/Mp/Plus", L"/PCRoomInfoText"}) At(part).SetVisible(pcRoom);
    At(L"/BonusInfoText")
        .SetText(Locale::LocalizeText(std::wstring(pcRoom ? L"$UI.Global.Label.MainCharacterInfo_Bonus$" : L"") +
                                      (player.HasLifeBonus() ? L" $Hud.BonusLife$" : L"")));
}

SlotIconDisplay::SlotIconDisplay(StageGUIBase& gui) : StageDialog(gui, L"BuffIconDisplay") {
    constexpr float RoomForItem = 26;
    // In PvP with UseItem set for the group, the buffs move 26 to the right.
    if (state.place.IsPvp() && state.place.group->UseItem) At(L"/Buffs").SetPosition(RoomForItem, 0);
    Hear(state.objects.stateChanged, [this](uint32_t serial, const auto& bundle, int level) {
        const auto& looks = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StateBundles;
        // Only a state that begins on a known player is checked, and a missing look does no more
        // than write to the log.
        if (level && state.objects.FindPlayer(serial) && !looks.Find(bundle.name.hash))
            Log(Level::Data, L"can not found mirvo base statebundle info %d", bundle.name.hash);
    });
    Show();
}

void SlotIconDisplay::Update(float) {
    // This may be null, and it is passed on as such to both displays.
    const PlayerData* player = state.objects.FindPlayer(state.match.GetWatched());
    buffs.Show(player);
    debuffs.Show(player);
}

}

/*
 * Plays the movie with the figures of a finished mission. When the result is due, Start loads the
 * movie, hands it the texts by variable name, sets up the hero and shows the window. A change in
 * the player's data sends all the texts again. Close ends it, called by the movie's listener or
 * after a failed load.
 */
#include "gui/stageguimodule/result/MissionResult.h"

#include "base/Find.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/item/Shop.h"
#include "gui/core/GUIManager.h"
#include "gui/slots/MoneyField.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

std::map<std::wstring, std::wstring> GetResultTexts(const StageState& state) {
    const Mission& mission = state.mission;
    const Mission::Statistics& play = mission.statistics;
    // The outcome, 1 for success and 2 otherwise, also picks the title's text.
    int seconds = int(play.seconds), outcome = mission.success ? 1 : 2;
    // Hours go out unpadded, minutes and seconds with two digits: 3725 seconds become 1, 02 and
    // 05.
    const std::pair<const wchar_t*, int> numbers[] = {
        {L"_root.TimeValue.text", seconds / 3600},
        {L"_root.LifeValue.text", state.player.lives},
        {L"_root.ExpValue.text", play.exp},
        {L"_root.MoneyValue.text", play.money},
        {L"_root.KillMonsterValue.text", play.kills},
        {L"_root.SecretSearchValue.text", play.secrets},
        {L"_root.SecretMaxValue.text", FindOrEmpty(state.place.info->values, L"secretFound")},
        {L"_root.ComboValue.text", play.bestCombo},
        {L"MissionSuccess", outcome},
        {L"MissionRank", mission.GetRank()},
        {L"Class", state.player.classType},
    };
    std::map<std::wstring, std::wstring> texts{
        {L"_root.TimeMinuteValue.text", Format(L"%02d", seconds / 60 % 60)},
        {L"_root.TimeSecondValue.text", Format(L"%02d", seconds % 60)},
        {L"Money", GetMoneyText(play.money)},
        {L"MissionTitle", Locale::LocalizeText(Format(L"$Adventure.Result%d$", outcome))},
    };
    Log(Level::Trace, L"%d", play.kills);
    for (auto [name, value] : numbers) texts[name] = std::to_wstring(value);
    return texts;
}

// Escape is bound to an empty action, so it does not call Close.
MissionResult::MissionResult(StageGUIBase& gui) : StageDialog(gui, L"MissionResultWindow", {{L"", On::Escape, [] {}}}) {
    Hear(state.mission.resultDue, [this] { Start(); });
    Watch(state.player.changed); // the reward may come late
}

void MissionResult::Start() {
    auto showCharacter = [this](const std::wstring& event) {
        if (event == L"ShowCharacter" || event == L"HideCharacter")
            At(L"/Sheet/Character").SetVisible(event == L"ShowCharacter");
    };
    Swivo::Listener listener{[this] { Close(); }, showCharacter};
    // A movie that cannot be loaded still goes through Close, so the mission learns that the
    // result is over.
    if (!movie.LoadFile(0, L"Flash/Stage/Result/Statistics.swf", listener, At(L"/Sheet/Result.Flash"))) return Close();
    // The variables can be set only after loading, and are in place before the movie plays.
    Refresh();
    CreateHero(hero, state, At(L"/Sheet/Character"), state.mission.success);
    GUIManager::Instance().HideToolTip();
    Show();
    GetRoot().BringToFront();
    movie.ShowAll();
    movie.Play();
}

void MissionResult::Refresh() {
    for (const auto& [name, text] : GetResultTexts(state)) movie.SetVariable(0, name, text);
}

void MissionResult::Close() {
    Hide();
    movie.HideAll();
    // A shop still open is left before the mission is told that the result is closed.
    if (state.doing.shopping) state.shop.RequestLeaveShop();
    gui.listener.RaiseLocalEvent();
    state.mission.CloseResult();
}

}

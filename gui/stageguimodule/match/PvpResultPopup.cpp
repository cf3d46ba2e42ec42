/*
 * Presents the result of a match as a movie with a sheet of windows over it. When the result is
 * due, Start loads the movie, judges the match, fills in the texts and shows everything; the
 * movie's own events then show and hide the sheet. Deaths told while the popup is visible lead to
 * a new judgement. The button, the movie's end and a failed load all leave through Close, which
 * also closes the mission's result.
 */
#include "gui/stageguimodule/match/PvpResultPopup.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/core/Community.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Match.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PvpResultPopup::PvpResultPopup(StageGUIBase& gui)
    : StageDialog(
          gui, L"PvPResult", {{L"/Sheet/Out.Button", On::Click, [this] { Close(); }}, {L"", On::Escape, [] {}}}),
      board(gui, At(L"/Sheet/Back.Image/Board")) {
    if (state.place.spectator) SetSpectatorMode();
    Watch(GetGuild().markChanged);
    Hear(state.mission.resultDue, [this] { Start(); });
    // The last blow may be told after the end. Players who leave then change nothing.
    auto judge = [this](const auto&) {
        if (IsVisible()) Judge();
    };
    Receive<FromServer::PlayerDied>(judge);
    Receive<FromServer::Pvp::PlayerDie>(judge);
}

// Without the hero the rest stands in the middle.
void PvpResultPopup::SetSpectatorMode() {
    At(L"/Sheet/Character").SetVisible(false);
    for (View part : {At(L"/Sheet/Back.Image"), At(L"/Sheet/Out.Button")})
        part.SetPosition((At(L"/Sheet").GetSize().x - part.GetSize().x) / 2, part.GetPosition().y);
}

void PvpResultPopup::Judge() {
    // An empty winner means a draw. A spectator has no success of his own, so for him a draw
    // counts as not won, just like a victory of red.
    winner = state.match.GetWinner(state.mission.success);
    won = state.place.spectator ? winner == Match::Blue : state.mission.success;
    movie.SetVariable(0, L"MissionSuccess", won ? L"1" : L"2");
    movie.SetVariable(0, L"MissionRank", won ? L"3" : L"10");
    Invalidate();
}

void PvpResultPopup::Start() {
    auto showSheet = [this](const std::wstring& event) {
        if (event == L"ShowCharacter" || event == L"HideCharacter") At(L"/Sheet").SetVisible(event == L"ShowCharacter");
    };
    auto file = Format(L"Flash/Stage/Result/Pvp%s.swf", state.place.spectator ? L"SpectatorResult" : L"Statistics");
    // Without its movie the result is closed at once, so the mission's result is still closed and
    // a spectator still gets back to the lobby.
    if (!movie.LoadFile(0, file, {[this] { Close(); }, showSheet}, At(L"/Result.Flash"))) return Close();
    // This needs the loaded movie, since it sets variables in it, and must come before CreateHero,
    // which takes the verdict from won.
    Judge();
    for (const auto& [name, text] : GetPvpExpTexts(state)) movie.SetVariable(0, name, text);
    if (!state.place.spectator) CreateHero();
    board.Show();
    GetRoot().BringToFront();
    Show();
    movie.PlayPassively();
}

// The rate is a whole percentage, rounded down: 1 of 3 gives 33. A maximum of 0 gives 0 instead of
// a division by zero.
std::map<std::wstring, std::wstring> GetPvpExpTexts(const StageState& state) {
    uint64_t xp = state.player.GetPvpExp(), maximum = state.player.GetPvpMaxXp();
    Log(Level::Trace, L"%d/%d", xp, maximum);
    return {
        {L"_root.PvpRoomExpValue.text", std::to_wstring(state.mission.statistics.pvpExp)},
        {L"_root.PvpExpValue.text", Format(L"%d/%d", xp, maximum)},
        {L"_root.PvpExpRate.text", std::to_wstring(maximum ? 100 * xp / maximum : 0)},
    };
}

void PvpResultPopup::CreateHero() {
    GUI::CreateHero(hero, state, At(L"/Sheet/Character/VT"), won);
    // The position and the camera can be set just when a hero was really created. Each place comes
    // from the settings, with a fixed text as the default.
    if (!hero) return;
    auto getPlace = [](const wchar_t* key, const wchar_t* otherwise) {
        return StringUtil::ToVector3(Setting(L"UICharacter", key, otherwise));
    };
    hero->SetPosition(getPlace(L"CharacterPosition", L"(-7,-2, 0)"));
    hero->MoveCamera(getPlace(L"CameraPosition", L"(0,12,0)"), getPlace(L"CameraTarget", L"(0.0, 0.0, 0.0)"));
}

void PvpResultPopup::Refresh() {
    ShowVerdict(L"/BlueTeamResult", winner == Match::Blue);
    ShowVerdict(L"/RedTeamResult", winner == Match::Red);
    At(L"/Sheet/Character/Name").SetText(state.player.name);
    ShowGuild(At(L"/Sheet/Character"), state.player);
    ShowGoldReward();
}

void PvpResultPopup::ShowVerdict(const std::wstring& team, bool hasWon) const {
    View banner = At(L"/Sheet/Back.Image" + team);
    // The draw is tested first, because then hasWon is false for both teams and they would both
    // read as defeated.
    const wchar_t* word = !winner ? L"Draw" : hasWon ? L"Victory" : L"Defeat";
    banner.At(L"/Logo").SetImage(!winner ? L"" : hasWon ? L"Ring/wreath-won" : L"Ring/wreath-lost");
    banner.At(L"/Text").SetText(Locale::LocalizeText(Format(L"$UI.PvP.Label.%s$", word)));
    banner.At(L"/Text").SetColor(hasWon ? 0xFFFFD36E : 0xFFA0B1B5);
}

void PvpResultPopup::ShowGoldReward() const {
    View reward = At(L"/Sheet/Character/GoldRewardRate");
    int money = FindOrEmpty(state.match.fighters, state.player.serial).money;
    ShowMoney(reward, money);

    constexpr float Digit = 30, Percent = 24;
    // A player without money sees a rate of 0, whatever the match says. The limit of 999 keeps the
    // text within the three digit windows.
    std::wstring rate = std::to_wstring(money > 0 ? std::clamp(state.match.GetLocalGoldRewardRate(), 0, 999) : 0);
    // The digits and the percent sign are centred as one group. In a window 200 wide, "75" starts
    // at (200 - 60 - 24) / 2 = 58, its second digit stands at 88 and the sign at 124. The unused
    // third digit loses its picture.
    float left = (reward.GetSize().x - Digit * float(rate.size()) - Percent) / 2;
    for (size_t i = 0; i < 3; ++i) {
        View digit = reward.At(Format(L"/Digit%d", i + 1));
        digit.SetImage(i < rate.size() ? L"Ring/large-" + rate.substr(i, 1) : L"");
        digit.SetPosition(left + Digit * float(i), digit.GetPosition().y);
    }
    reward.At(L"/Percent").SetPosition(left + Digit * float(rate.size()) + 6, reward.At(L"/Percent").GetPosition().y);
}

void PvpResultPopup::Close() {
    Hide();
    movie.HideAll();
    state.mission.CloseResult();
    if (state.place.spectator) gui.listener.GoTo({Destination::PvpLobby});
}

}

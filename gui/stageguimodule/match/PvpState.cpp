/*
 * Fills the score board with a list of fighters for each team. It serves in two ways: by itself it
 * follows the match and the Tab key, and inside a parent window it subscribes to nothing and is
 * filled when shown. Refresh joins player and fighter data into standings and hands them to the
 * row lists, which tell the rows apart by serial.
 */
#include "gui/stageguimodule/match/PvpState.h"

#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/Match.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/core/Community.h"
#include "gui/core/ToolTip.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

constexpr const wchar_t* Teams[] = {L"/BlueTeam", L"/RedTeam"};

void ShowMoney(View window, int money) {
    // The amount must not be negative, since the cast to unsigned would turn -1 into a huge sum.
    auto [gold, silver, copper] = SplitMoney(uint64_t(money));
    window.At(L"/Gold").SetText(std::to_wstring(gold));
    window.At(L"/Silver").SetText(std::to_wstring(silver));
    window.At(L"/Cooper").SetText(std::to_wstring(copper));
}

void ShowGuild(View window, const PlayerData& player) {
    const auto& guild = player.guild;
    window.At(L"/GuildName").SetText(guild ? guild->GuildName : L"");
    window.At(L"/GuildIcon").SetImage(guild ? GetGuild().GetGuildMarkImage(guild->GuildId) : L"");
}

PvpState::PvpState(StageGUIBase& gui, View parent) : StageDialog(gui, L"PvPState", {}, parent) {
    for (const wchar_t* team : Teams) lists.emplace_back(At(team).At(L"/List"), L"PvpScoreRow.layout");
    // Inside a parent the board gives up its own background and moves to the parent's corner.
    if (!parent) return;
    GetRoot().SetImage({});
    GetRoot().SetPosition(0, 0);
}

// An empty parent makes the other constructor stop after creating the lists; the subscriptions are
// added here.
PvpState::PvpState(StageGUIBase& gui) : PvpState(gui, {}) {
    Watch(state.match.changed);
    Watch(GetGuild().markChanged);
    Hear(gui.commands[L"Tab"], [this](const auto&) {
        if (!awaitsResult) Show();
    });
    Hear(gui.commands[L"TabReleased"], [this](const auto&) { Hide(); });
    Hear(state.mission.cleared, [this](bool) {
        // Set from the clearing of the mission until the result is closed, so that Tab can't open
        // this board meanwhile. A board that is open at that moment is hidden as well.
        awaitsResult = true;
        Hide();
    });
    Hear(state.mission.resultClosed, [this](bool) { awaitsResult = false; });
}

struct Standing {
    PlayerData player;
    Match::Fighter fighter;
    bool isLocal;

    uint32_t GetSerial() const { return player.serial; }
};

static void FillScoreRow(View row, const Standing& standing, int above) {
    const auto& [player, fighter, isLocal] = standing;
    const auto* look = Find(MirvoBase::DisplayDatabase::Instance().CharacterInfos, uint32_t(player.classType));
    row.At(L"/LocalPlayerBack").SetVisible(isLocal);
    // The first row has nobody above it and gets "Ring/gold-1", the second "Ring/gray-2", the
    // ninth "Ring/gray-9". Rows after that have no rank picture.
    row.At(L"/RankIcon").SetImage(above > 8 ? L"" : Format(L"Ring/%s-%d", above ? L"gray" : L"gold", above + 1));
    row.At(L"/ClassIcon").SetImage(look ? look->PartyRoomCharacterIcon : L"");
    row.At(L"/Name").SetText(player.name);
    row.At(L"/Name").SetPosition(72, player.pcRoom ? 2 : 8);
    row.At(L"/PcRoom").SetVisible(player.pcRoom);
    ShowGuild(row, player);
    ShowMoney(row, fighter.money);
    for (auto [part, number] : {std::pair<const wchar_t*, int>{L"/Level", player.level},
             {L"/PvpLevel", player.pvpLevel}, {L"/Kills", fighter.kills}, {L"/Deaths", fighter.deaths}})
        row.At(part).SetText(std::to_wstring(number));
    for (const wchar_t* part : {L"/Name", L"/PcRoom", L"/GuildName", L"/Level", L"/PvpLevel", L"/Kills", L"/Deaths"})
        row.At(part).SetColor(isLocal ? 0xFFFFCC00 : View::TextColor);
}

void PvpState::Refresh() {
    for (Match::Team team : {Match::Blue, Match::Red}) {
        // Used as an index into Teams and lists, so both must keep blue before red, and the two
        // enum values must follow each other.
        size_t side = team - Match::Blue;
        int total = 0;
        std::vector<Standing> standings;
        for (const PlayerData* player : state.match.GetRanking(team)) {
            // A ranked player must have a fighter entry, because at() throws for a missing serial.
            const Match::Fighter& fighter = state.match.fighters.at(player->serial);
            standings.push_back({*player, fighter, state.objects.IsLocal(player->serial)});
            total += fighter.kills;
        }
        lists[side].Show(standings, &Standing::GetSerial, FillScoreRow);
        // An empty list is marked this way just after the mission has ended, not while a team is
        // still empty before that.
        At(Teams[side]).At(L"/Gone").SetVisible(standings.empty() && state.mission.ended);
        At(Teams[side]).At(L"/Total").SetText(Locale::LocalizeText(Format(L"$UI.PvP.Label.Total$ : %d", total)));
    }
}

}

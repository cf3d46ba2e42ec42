#pragma once

#include "Info/ItemInfo.h"
#include "gui/clientlogic/DeathManager.h"
#include "gui/clientlogic/Feature.h"
#include "net/protocol/stage/Match.h"

#include <map>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct Hit;
struct PlayerData;

// A PvP game: who has beaten whom, what each one carries, and who watches. Empty in all other stages.
class Match : public Feature {
public:
    using Team = FromServer::Pvp::Team;
    using enum FromServer::Pvp::Team;

    // Several messages tell of one fall. Which sums have it already; the kill is the killer's.
    struct Counted {
        bool fall, teamKill, death, kill;
    };

    struct Fighter {
        uint8_t team = 0;
        int kills = 0, deaths = 0, money = 0;
        int pastKills = 0, pastDeaths = 0;              // before the local player came; included above
        int falls = 0;                                  // since then: each costs a life in a death match
        Counted counted{};                              // of the last fall, until the fighter is revived
        const Database::Info::ItemInfo* item = nullptr; // the one PvP item
        int itemUses = 0;
        bool itemUntouched = false; // of an item with several uses the first report takes none
    };

    explicit Match(StageState& state);
    void BeginStage() override;
    void Update(float seconds) override { deaths.Update(seconds); }

    // The lives that a team has left; in a battleground its kills.
    int GetTeamScore(Team team) const;

    // By what the server has told the player; for a spectator by the score. Nobody after a draw.
    std::optional<Team> GetWinner(bool success) const;

    // The players of a team, the best first.
    std::vector<const PlayerData*> GetRanking(Team team) const;

    // In percent; below 0 after many deaths.
    int GetLocalGoldRewardRate() const;

    // Whom the HUD is about: the local player, or the one whom a spectator follows; 0 with a free camera.
    uint32_t GetWatched() const;
    bool IsWatchedBlow(const Hit& hit) const; // that hurt somebody
    void SetSpectatorTarget(uint32_t serial);

    void Start(); // also for a latecomer

    std::map<uint32_t, Fighter> fighters; // by serial; some are yet to be created
    std::vector<std::wstring> spectators;
    bool waiting = false; // for the others to load
    bool started = false; // until then keys and skills do nothing
    int goal = 0;         // of a battleground
    uint32_t spectatorTarget = 0;
    Math::Vector3 cameraPosition; // a spectator's
    DeathManager deaths;

    Signal<> changed;                  // any of the above, items included
    Signal<> began;                    // the fight, also for a latecomer
    Signal<uint32_t> spectatorChanged; // the new target, or 0
    Signal<float> countdown;           // seconds left in a battleground, for the timer

private:
    void HearObjects();
    void ReceiveScores();
    void ReceiveItems();
    void ReceiveSpectators();
    Fighter* FindFighter(uint32_t serial);
    void ChangeItem(const wchar_t* verb, uint32_t serial, const std::function<void(Fighter&)>& change);
    void SetPast(uint32_t serial, int Fighter::*sum, int Fighter::*past, int count);
    void CheckOut(uint32_t serial);
    void Killed(uint32_t victim, uint32_t killer);
    void CountKill(uint32_t victim, uint32_t killer);
    void PlayEvent(int32_t id); // some end the wait for the other players

    std::optional<std::map<uint8_t, int>> standing; // kills when the player came; if not told, the past deaths count
    std::map<uint8_t, int> teamKills;               // since `standing`
    std::map<uint32_t, Fighter>::node_type hero;    // the local player's, while he gets a new serial
};

}

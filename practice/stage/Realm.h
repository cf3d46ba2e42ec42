#pragma once

#include "practice/stage/Timers.h"
#include "practice/world/Characters.h"

#include <functional>
#include <memory>

namespace Kesk::Vorxen::Practice {

class Player;
class Stage;

// How somebody takes part in a stage.
struct Seat {
    static constexpr uint16_t Heroes = 1, Monsters = 2;

    uint16_t team = Heroes;
    bool spectator = false;
    std::optional<uint16_t> lives; // spare ones; if not set, as the stage group says
    uint16_t arrival = 0;          // which of a square's starting points
};

// Where a player goes from the lobby. Its key opens one connection.
struct Ticket {
    std::wstring account, character;
    std::shared_ptr<Stage> stage; // null for the PvP channel
    Seat seat;
};

// All that goes on, whoever is connected: the characters, the running stages and the tickets to them.
class Realm {
public:
    explicit Realm(std::wstring file) : characters(std::move(file)) {}
    virtual ~Realm() = default;

    // The stage with this password, or null; of several a full one only when all are full.
    std::shared_ptr<Stage> FindStage(const std::wstring& password) const;

    // Why the guest can't join the stage with this password, or 0. Who was voted out of it finds it locked.
    int32_t CheckPassword(const std::wstring& password, const std::wstring& guest) const;

    // A stage with this name or password at this location that the guest can join, opened if need be.
    std::shared_ptr<Stage> FindStage(StageLocation location, const std::wstring& name, const std::wstring& guest = {});

    // A new stage, open as long as somebody keeps it. Null when there is no such location.
    std::shared_ptr<Stage> OpenStage(StageLocation location, const std::wstring& name = {});

    std::vector<std::shared_ptr<Stage>> GetStages() const;

    // Looks in all stages; null when the player is in none.
    Player* FindPlayer(const std::wstring& name) const;

    std::wstring Admit(Ticket ticket);

    // Empty when nobody was admitted with this key.
    Ticket TakeTicket(const std::wstring& key);

    virtual uint16_t GetStagePort() const { return 0; }

    // Lets all stages go on by this time, in short steps.
    void Step(float seconds);

    Characters characters;
    Timers timers;
    std::function<DateTime::Date()> getToday = [] { return DateTime::Now().date; };

    // Chat commands that need more than a stage, by the whole line without its dot: "ask party".
    std::map<std::wstring, std::function<void(Player&)>> words;

private:
    std::vector<std::weak_ptr<Stage>> stages;
    std::map<std::wstring, Ticket> tickets;
};

}

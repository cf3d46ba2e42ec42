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
    std::optional<uint16_t> lives; // spare ones; else those of the stage group
    uint16_t arrival = 0;          // which of a square's starting points
};

// What a player needs to go on from the lobby: his key opens one connection.
struct Ticket {
    std::wstring account, character;
    std::shared_ptr<Stage> stage; // none leads to the PvP channel
    Seat seat;
};

// All that goes on, whoever is connected: the characters, the running stages and the tickets to them.
class Realm {
public:
    // What keeps somebody out of a stage, as the lobby tells him.
    enum Barrier : int32_t { UnknownPassword = 3, UnknownStage, Locked, Full };

    explicit Realm(std::wstring file) : characters(std::move(file)) {}
    virtual ~Realm() = default;

    // The one with this password, or null. It is full only when all are.
    std::shared_ptr<Stage> FindStage(const std::wstring& password) const;

    // Why the guest can't join that one; 0 when he can. Who was voted out finds it locked.
    int32_t CheckPassword(const std::wstring& password, const std::wstring& guest) const;

    // The one with this name or password at this location that the guest can join; else it opens one.
    std::shared_ptr<Stage> FindStage(StageLocation location, const std::wstring& name, const std::wstring& guest = {});

    // A new stage, open as long as somebody keeps it. Null when there is no such location.
    std::shared_ptr<Stage> OpenStage(StageLocation location, const std::wstring& name = {});

    std::vector<std::shared_ptr<Stage>> GetStages() const;

    // In whatever stage he is, or null.
    Player* FindPlayer(const std::wstring& name) const;

    std::wstring Admit(Ticket ticket);

    // Empty when nobody was admitted with this key.
    Ticket TakeTicket(const std::wstring& key);

    virtual uint16_t GetStagePort() const { return 0; }

    // Lets all stages go on by this time, however long it is.
    void Step(float seconds);

    Characters characters;
    Timers timers;
    std::function<DateTime::Date()> getToday = [] { return DateTime::Now().date; };

    // Dot words that need more than a stage, by their whole line: "ask party".
    std::map<std::wstring, std::function<void(Player&)>> words;

private:
    std::vector<std::weak_ptr<Stage>> stages;
    std::map<std::wstring, Ticket> tickets;
};

}

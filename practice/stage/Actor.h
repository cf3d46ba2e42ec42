#pragma once

#include "Info/Status.h"
#include "base/Wait.h"
#include "net/protocol/stage/Objects.h"
#include "practice/stage/Timers.h"
#include "practice/world/World.h"

#include <set>

namespace Kesk::Vorxen::Practice {

namespace FromServer = Net::Protocol::Stage::FromServer;
namespace ToServer = Net::Protocol::Stage::ToServer;

class Mind;
class Player;
class Stage;

// Who or what stands in a stage: it runs one clock over its action, and moves as every client moves its figure.
// Actor.cpp has its actions, ActorFight.cpp its blows, health and bundles.
class Actor {
public:
    // The keys of an action's links.
    enum Key : uint32_t { AttackA = 0x1, AttackB = 0x2, DownAttack = 0x4 };

    // How long a key that came too early is kept, in seconds. Flinching doesn't count.
    static constexpr float KeyMemory = 0.3f;

    using enum FromServer::ChangeStatus::Flag;

    struct Status {
        float maxHp = 1, maxMp = 1, attackMin = 0, attackMax = 0, defence = 0;
        std::vector<Info::RegenEntry> hpRegeneration, mpRegeneration; // by equipment and bundles
    };

    struct Bundle {
        const Info::StateBundleInfo* info;
        uint32_t giver;
        float age = 0;
    };

    virtual ~Actor();

    Stage& stage;
    const Constants::ObjectType type;
    const uint32_t serial;
    const uint32_t kind; // the name hash of its class, non-player or crate
    uint16_t team = 0;
    Math::Vector3 position, direction{-1, 0, 0};
    float radius = 0;
    float hp = 1, mp = 1; // as parts of their maximum
    Status status;
    Info::RegenEntry hpRegen, mpRegen; // its own
    std::vector<Bundle> bundles;
    std::unique_ptr<Mind> mind; // steers non-players and residents
    Timers timers;
    bool removed = false;
    double safeUntil = 0; // by its timers; nothing hurts it before

    virtual bool IsPresent() const { return !removed; }
    bool IsAlive() const { return hp > 0; }
    bool IsFree() const; // stands, runs or dashes
    bool IsDown() const { return action && action->classType == Info::ActionInfo::DOWNSTART; }
    bool IsFrozen() const;
    bool IsDazed() const; // walks against its keys
    bool IsFlinching() const { return action && action->classType == Info::ActionInfo::STUN; }
    bool IsHidden() const; // from enemies, until it strikes
    bool CanHurt(const Actor& other) const;
    const Info::ActionInfo* GetAction() const { return action; }
    const Info::ActionInfo* FindAction(Database::NameHash name) const;

    // Tells a player that it is there.
    virtual void Introduce(Player& to) const;
    virtual void Step(float seconds);

    // Holds a direction, or none. A busy actor goes that way afterwards.
    void Steer(Math::Vector3 way, bool dash = false);

    // A key that comes a little too early is kept until it fits.
    void Press(Key key);

    // Begins an action, whatever it is doing; false when it has no such action.
    bool Act(Database::NameHash name, float lift = 0);

    // Tells all players its action and place once more, except `knows`.
    void Report(float lift = 0, const Actor* knows = nullptr);

    // Strikes it with an ATTACK state of an action or projectile.
    void Suffer(Actor& attacker, const Info::Parameters& attack, uint32_t bywhat, Math::Vector3 push);

    // Changes health and magic by points and tells all. Without health it falls.
    void Change(float hpPoints, float mpPoints, Actor* by = nullptr, uint32_t bywhat = 0, uint32_t flag = 0);
    void Kill(Actor* by = nullptr) { Change(-status.maxHp, 0, by, 0, NoNumber); }

    // Takes an item's effects on its user: its CHARGE states and its bundles.
    void Consume(const Info::ItemInfo& item);

    void AddBundle(Database::NameHash name, const Actor& giver);
    void RemoveBundles(const std::function<bool(const Bundle&)>& ends);

    // After a change of level, equipment or bundles.
    void Recalculate(bool fillHp = false, bool fillMp = false);

protected:
    Actor(Stage& stage, Constants::ObjectType type, uint32_t kind, uint32_t actionTemplate);

    virtual Status Calculate() const = 0;
    static Status Summarize(const Info::StatusValues& values);
    std::vector<const Info::StateBundleInfo*> GetBundleInfos() const;

    virtual bool Flinches() const { return true; }
    virtual void Fall(Actor* killer);

    // A state of its action has begun that is no blow, step or healing.
    virtual void Begin(const Info::ActionInfo::State&) {}

    // Its action is over and no other follows.
    virtual void Rest();

private:
    void Play(float before);
    void Follow();
    void Walk();
    void Move(float seconds);
    void Fly(float seconds);
    float GetSpeedFactor() const;

    void Strike(const Info::ActionInfo::State& attack);
    void Heal(const Info::ActionInfo::State& healing);
    void Bestow(const Info::StateBundleInfo::Condition& condition);
    void Lift(float speed);
    void Reveal();
    void StepBundles(float seconds);

    const uint32_t actionTemplate;
    const Info::ActionInfo* action;
    float actionTime = 0, actionLength = 0, sinceReport = 0;
    std::set<std::pair<const void*, uint32_t>> struck; // which state of this action has hit whom

    Math::Vector3 held;
    bool dashing = false, blocked = false;
    uint32_t pressed = 0;
    Wait keyMemory;
    const Info::ActionInfo::LinkedAction* queued = nullptr;

    struct Flight {
        float from = 0, speed = 0, time = 0;
    } flight;
    uint32_t airHits = 0;
};

}

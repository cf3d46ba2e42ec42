#pragma once

#include "base/Find.h"
#include "gui/clientlogic/ClientLogic.h"
#include "gui/clientlogic/Feature.h"
#include "gui/clientlogic/ObjectData.h"
#include "net/protocol/stage/Objects.h"

#include <ranges>
#include <set>

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {
struct EquipItem;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A report of the server on health and magic, with what it changed in points.
struct Hit {
    using enum FromServer::ChangeStatus::Flag;

    const ObjectData& target;
    int hpChange, mpChange;
    uint32_t attacker, flags, airComboCount;
};

// Everything in the stage but projectiles and tombstones, by serial. An object is here at once, but is announced only
// when it has a figure and the local player is there; nothing else is told of it before. Keep serials, not pointers.
class ObjectTable : public Feature {
public:
    explicit ObjectTable(StageState& state);
    void BeginStage() override;
    void Update(float seconds) override;

    // Null when there is none of that kind. The local player is one of the players.
    ObjectData* Find(uint32_t serial) const;
    template <class T> T* Find(uint32_t serial) const { return dynamic_cast<T*>(Find(serial)); }
    PlayerData* FindPlayer(uint32_t serial) const { return Find<PlayerData>(serial); }
    PlayerData* FindPlayer(const std::wstring& name) const;
    NpcData* FindNpc(uint32_t serial) const { return Find<NpcData>(serial); }

    // The announced ones of a kind, by serial: for (const NpcData& npc : objects.All<NpcData>())
    template <class T = ObjectData> auto All() const {
        return objects | std::views::values |
               std::views::filter([](auto& object) { return object->announced && dynamic_cast<T*>(&*object); }) |
               std::views::transform([](auto& object) -> T& { return static_cast<T&>(*object); });
    }

    // In the order of their taming.
    const std::vector<uint32_t>& GetTamedFamiliars(uint32_t owner) const { return FindOrEmpty(familiars, owner); }

    bool IsLocal(uint32_t serial) const;
    bool IsLocalPlayerUseSkillLocked() const { return logic.IsLocalPlayerUseSkillLocked(); }

    // Whether labels and marks may show a player: an invisible one in PvP only, to the own team and to spectators.
    bool IsSeen(const PlayerData& player) const;

    void RemoveNonPlayers();        // without counting for quests
    void SetPartySize(int players); // including the local player: non-players' health grows with it
    void SetPlayerGuild(uint32_t serial, std::optional<KeskGuildInfo> guild);
    void SetTeam(uint32_t serial, uint8_t team);
    void SetLifeCount(uint32_t serial, uint16_t lives);
    void SetShopping(uint32_t serial, bool shopping);
    void PvpLevelUp(uint32_t serial, uint16_t pvpLevel);
    void PlayerDead(uint32_t serial, bool dead, uint32_t killer = 0); // death takes all health

    // The announced objects, and what happens to them.
    Signal<const ObjectData&> added, removed; // a removed one can't be found any more
    Signal<const PlayerData&> playerChanged;  // level, lives, team, guild, equipment, shopping, death
    Signal<const Hit&> hit;
    Signal<const CharacterData&, int /*hpChange*/, int /*mpChange*/> regenerated; // to be shown as a number
    Signal<const CharacterData&> drained; // damage over time took the last of the health
    Signal<const PlayerData&, bool /*story*/> levelUp;
    Signal<const PlayerData&, uint32_t /*killer*/> died;
    Signal<const PlayerData&> revived;
    Signal<const CharacterData&, const Database::Info::ActionInfo*> actionChanged; // null for non-players
    Signal<const NpcData&> tamed;

    // A non-player or thing is gone, and it counts for quests.
    Signal<uint32_t /*hash*/> destroyed;

    // For every serial, also a tombstone's. Level 0 ends the bundle.
    Signal<uint32_t, const Database::Info::StateBundleInfo&, int /*level*/> stateChanged;

    // For who makes the figures. While nobody hears figureWanted, every object counts as having one.
    Signal<uint32_t> figureWanted; // a message about this player is about to be handled
    Signal<const FromServer::ChangeStatus&> statusReported;
    Signal<const FromServer::EquipItem&, const Database::Info::ItemInfo* /*former*/> equipped;
    void FigureMade(uint32_t serial);
    void CreateStaticObject(uint32_t serial, uint32_t hash, uint32_t type); // also those of the client itself

private:
    void ReceiveCreations();
    void ReceiveChanges();
    void CreatePlayer(const FromServer::CreatePlayer& message);
    void CreateNonPlayer(const FromServer::CreateNonPlayer& message);
    void Renew(const FromServer::CreatePlayer& message);
    void RemoveLocalPlayer();
    void Add(std::shared_ptr<ObjectData> object);
    void Announce(ObjectData& object);
    void DestroyObject(uint32_t serial, bool silent);

    template <class T> T* Address(uint32_t serial) {
        figureWanted(serial);
        return Find<T>(serial);
    }
    void ChangePlayer(uint32_t serial, const std::function<void(PlayerData&)>& change);
    void ChangeStatus(FromServer::ChangeStatus message);
    void StatusChanged(ObjectData& object, float hp, float mp, uint32_t attacker, uint32_t flags, uint32_t airCombo);
    void ActionChanged(uint32_t serial, uint32_t action);
    void StateChanged(uint32_t serial, uint32_t bundleHash, int level, bool isCounted = false);
    void Equip(const FromServer::EquipItem& message);
    void LevelUp(uint32_t serial, uint16_t level);
    void AcquireLicense(uint32_t serial, const StageLocation& license);
    void FamiliarTame(uint32_t owner, uint32_t serial);

    std::map<uint32_t, std::shared_ptr<ObjectData>> objects; // the local player belongs to the state
    std::set<uint32_t> waiting;                              // have a figure, but the local player hasn't
    std::map<uint32_t, std::vector<StateFlag>> firstBundles; // of players without a figure
    std::map<uint32_t, std::vector<uint32_t>> familiars;
    Vorxen::ClientLogic::Logic logic;
    int partySize = 1;
};

}

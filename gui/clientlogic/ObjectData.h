#pragma once

#include "Info/MiscInfo.h"
#include "Info/Status.h"
#include "net/protocol/Constants.h"
#include "net/protocol/GuildRecords.h"
#include "net/protocol/StageRecords.h"

// What is known of the things in a stage. Where they are, only the renderer knows.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct PlayerData;
struct NpcData;

struct ObjectData {
    explicit ObjectData(Constants::ObjectType type) : type(type) {}
    virtual ~ObjectData() = default;

    // Null for the other kinds.
    const PlayerData* AsPlayer() const;
    const NpcData* AsNpc() const;

    Constants::ObjectType type;
    uint32_t serial = 0;
    uint32_t hash = 0; // of its record; 0 for a player
    float hpRatio = 1;
    bool announced = false; // by ObjectTable::added
};

// A crate, a gate, a campfire.
struct MiscObjectData : ObjectData {
    MiscObjectData() : ObjectData(Constants::Misc) {}
    const Database::Info::MiscInfo* info = nullptr;
};

// An item that lies on the ground.
struct DroppedItemData : ObjectData {
    DroppedItemData() : ObjectData(Constants::Item) {}
    const Database::Info::ItemInfo* info = nullptr;
    std::wstring owner; // empty when anybody may take it
};

// What players and non-players have alike. Between the server's reports they regenerate here.
struct CharacterData : ObjectData {
    struct Bundle {
        const Database::Info::StateBundleInfo* info;
        float elapsed = 0;
    };

    // What regeneration and damage over time did that is to be shown as a number.
    using ShowRegen = std::function<void(int hpChange, int mpChange)>;

    using ObjectData::ObjectData;

    uint32_t GetHp() const { return uint32_t(hpRatio * float(maxHp)); }
    uint32_t GetMp() const { return uint32_t(mpRatio * float(maxMp)); }
    bool HasState(Database::Info::StateInfo::Type type) const; // by a bundle
    bool IsFrozen() const { return HasState(Database::Info::StateInfo::FREEZE); }
    virtual bool IsInvisible() const { return HasState(Database::Info::StateInfo::INVISIBLE); }

    void SetHpRatio(float ratio);
    void SetMpRatio(float ratio);
    void SetStateBundle(const Database::Info::StateBundleInfo& bundle, bool on);

    // The points of health and magic stay, as far as they fit.
    void StatusCalculate();

    // True when health or magic changed.
    bool UpdateRegen(float seconds, const ShowRegen& show);

    std::wstring name; // a non-player's is that of its record, not the one to show
    uint16_t level = 0;
    uint8_t team = 0;
    float mpRatio = 1;
    uint32_t maxHp = 0, maxMp = 0;
    Database::Info::StatusValues status;
    std::map<uint32_t, Bundle> stateBundles; // by hash
    Database::Info::RegenEntry hpRegen, mpRegen;
    std::vector<Database::Info::RegenEntry> actionRegenList; // of magic, while an action gives some

protected:
    // Nothing when the data lack the row.
    virtual std::optional<Database::Info::StatusValues> Calculate(Database::Info::StateBundles bundles) = 0;

    // Fill: what was just put on also gives the points by which it raises the maximum.
    void Recalculate(bool fillHp, bool fillMp);
};

// Spare lives from a passive item.
struct AddItemState {
    bool pvpUse = false, stackable = false;
    int life = 0;
};

struct PlayerData : CharacterData {
    PlayerData() : CharacterData(Constants::Player) {}

    bool IsInvisible() const override; // also by an item
    bool HasLifeBonus() const;         // by a passive item that counts in this kind of stage
    const Database::Info::EquippedItem* FindEquipped(uint16_t position) const;

    // In place of what is there; null only takes that off.
    void Equip(const Database::Info::ItemInfo* item, uint16_t position, int64_t instance);

    // False when the player has one as high already.
    bool AddLicense(const StageLocation& license);

    Constants::ClassType classType = Constants::Duz;
    uint16_t pvpLevel = 0;
    uint16_t lives = 0; // spare ones
    bool dead = false;
    bool shopping = false; // out of sight in a shop or the bank
    bool pcRoom = false, pvpMode = false;
    std::vector<Database::Info::EquippedItem> equipment;
    std::vector<StageLocation> stageLicenses;
    std::vector<AddItemState> addItemStates;
    std::optional<KeskGuildInfo> guild;
    const Database::Info::StatusInfo* statusInfo = nullptr;

protected:
    std::optional<Database::Info::StatusValues> Calculate(Database::Info::StateBundles bundles) override;
};

struct NpcData : CharacterData {
    NpcData() : CharacterData(Constants::NonPlayer) {}

    void SetPlayerCount(int players); // the share of its health stays

    const Database::Info::NonPlayerInfo* info = nullptr;
    const Database::Info::StatusInfo* statusInfo = nullptr;
    int playerCount = 1; // of the party: its health grows with it
    uint32_t owner = 0;  // who tamed it

protected:
    std::optional<Database::Info::StatusValues> Calculate(Database::Info::StateBundles bundles) override;
};

inline const PlayerData* ObjectData::AsPlayer() const { return dynamic_cast<const PlayerData*>(this); }
inline const NpcData* ObjectData::AsNpc() const { return dynamic_cast<const NpcData*>(this); }

}

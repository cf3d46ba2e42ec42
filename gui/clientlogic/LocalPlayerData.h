#pragma once

#include "base/DateTime.h"
#include "gui/clientlogic/Feature.h"
#include "gui/clientlogic/ObjectData.h"

#include <set>

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {
struct CharacterInfo;
struct XpGain;
}

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Str, Dex, Vit, Int, least and most attack, defence, avoid, health, magic, and in ten thousandths the rates of
// damage and of cool-downs.
using StatusLines = std::array<int32_t, 12>;
const std::wstring& GetStatusLabel(size_t line);

// The player's own character. Class, levels and money come with CharacterInfo; serial, team, equipment and status
// with its figure in each stage. A spectator never has one.
class LocalPlayerData : public Feature, public PlayerData {
public:
    struct Gain {
        bool isReward;
        int32_t exp, pvpExp;
    };

    // The status before something happened to it.
    struct Before {
        StatusLines lines;
        std::map<uint32_t, int32_t> skillLevelBonus;
    };

    explicit LocalPlayerData(StageState& state);
    void BeginStage() override;

    bool IsCreated() const { return announced; }
    uint32_t GetMaxExp() const;
    uint32_t GetPvpMaxXp() const;
    uint32_t GetExp() const; // within the level, also while the server's LevelUp is on its way
    uint32_t GetPvpExp() const { return uint32_t(std::max<int64_t>(pvpExp, 0)); }
    StatusLines GetStatusLineValues() const;
    float GetCoolDownFactor() const { return Database::Info::GetCoolDownFactor(int(status.Dex.value)); }

    // The highest level of a group that the player may enter, if any.
    std::optional<uint16_t> GetLicenseLevel(uint32_t stageGroupHash) const;

    void SetMoney(uint32_t value);
    void ChangeMoney(int64_t delta); // stops at 0 and at the most that fits

    int64_t exp = 0, pvpExp = 0; // below 0 while a LevelUp has come before its XpGain
    uint32_t money = 0;

    uint32_t weekday = 0; // 0 is Sunday; both are the server's
    DateTime::Date today;

    Signal<> changed; // anything, also health and magic
    Signal<const Gain&> gained;
    Signal<uint32_t /*serial*/, int32_t> paid; // to a player of this stage, who may have left it
    Signal<const Before&> statusChanged;       // by a level or a piece of equipment
    Signal<const StageLocation&> licenseAcquired;
    Signal<> dayBegan;

private:
    friend class ObjectTable;
    Before GetBefore() const { return {GetStatusLineValues(), status.skillLevelBonus}; }
    void CharacterInfo(const FromServer::CharacterInfo& info);
    void XpGain(const FromServer::XpGain& gain);
    void Pay(uint32_t serial, int32_t amount);
    void PlayerCame(uint32_t serial);
    void Reach(uint16_t storyLevel, uint16_t ringLevel);
    void LeaveLevels(bool story, int first, int next);

    // An XpGain that is booked as experience, but was money if a player with the serial that it names comes later.
    struct Doubt {
        int32_t amount;
        int levels; // PvP levels that it brought
    };

    std::set<uint32_t> players; // who has come to this stage
    std::multimap<uint32_t, Doubt> doubts;
};

}

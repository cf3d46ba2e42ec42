#pragma once

#include "Info/Table.h"
#include "base/Find.h"
#include "displaydata/CharacterRecords.h"
#include "displaydata/EffectRecords.h"
#include "displaydata/LobbyRecords.h"
#include "displaydata/StageSceneInfo.h"
#include "displaydata/TextRecords.h"
#include "displaydata/TutorialInfoTable.h"

namespace Kesk::Vorxen::Database {
class Loader;
}

// Tables find a record by its name or hash; in the maps Find(map, key) does it.
namespace Kesk::Vorxen::MirvoBase {

using Database::Loader;
using Database::Table;

// How the objects look that the servers name by hash.
struct ObjectInfoManager {
    Table<uint32_t, Info::ActionDisplayInfo> ActionInfos;
    Table<uint32_t, Info::ProjectileDisplayInfo> ProjectileInfos;
    std::map<int32_t, Info::JewelInfo> JewelInfos;
    Table<uint32_t, Info::NonPlayerDisplayInfo> NonPlayerInfos;
    Table<uint32_t, Info::MiscDisplayInfo> MiscInfos;
    Table<uint32_t, Info::StateBundleDisplayInfo> StateBundles;
    Table<uint32_t, Info::StageDisplayInfo> StageInfos;
    Table<uint32_t, Info::StageGroupDisplayInfo> StageGroups;
    std::map<StageLocation, Info::PvpStageInfo> PvpStageInfoTable;
    std::vector<Info::TutorialStage> TutorialStages;

    void Transfer(Loader& load);

    // Replaces all tables, or none when one can't be read. Pointers to the former records no longer hold.
    void ReloadAll(bool xml);
};

// Objects that glow all the time.
struct GlowManager {
    Table<uint32_t, Info::ItemDisplayInfo> MiscInfos, NonPlayerInfos, ProjectileInfos, ItemInfos;

    // Of two with one hash the first table's.
    const Info::ItemDisplayInfo* Find(Database::NameHash object) const;
};

// Which kinds of chat the player wants to see.
class ChattingSetting {
public:
    ChattingSetting();
    void Save() const;

    // A name that was never set is on from now on.
    bool Get(const std::wstring& name) { return switches.try_emplace(name, true).first->second; }
    void Set(const std::wstring& name, bool on) { switches[name] = on; }

private:
    std::map<std::wstring, bool> switches;
};

// All that the client shows and the servers don't send, called as in the files.
class DisplayDatabase {
public:
    // Loads everything at the first use.
    static DisplayDatabase& Instance();

    // Reads what the settings ask for. A file of ours that can't be read ends the start; one of the player's own is
    // set aside.
    DisplayDatabase();
    explicit DisplayDatabase(Loader& load);

    // Writes the binary caches below the folder.
    void WriteCaches(const std::wstring& folder);

    ObjectInfoManager ObjectInfos;
    Table<uint32_t, Info::QuestInfo> Quests;
    Table<uint32_t, std::vector<uint32_t>> QuestObjectList; // the quests of a non-player
    std::map<std::wstring, Info::FamiliarNpcInfo> FamiliarNpcInfos;
    std::map<std::wstring, Info::DungeonInfo> DungeonInfos;
    std::map<std::wstring, Info::MsgActivityItemInfo> MsgActivityItemInfos;
    std::map<std::wstring, std::vector<Info::UIText>> UITextTable;
    std::map<uint32_t, Info::EnchantShopInfo> EnchantShopDescriptionTable; // by enchant mode
    Info::LoadingImageInfos LoadingImageInfos;
    Info::TutorialInfoTable TutorialInfoTable;
    Info::PlayGuide PlayGuide;

    std::vector<Info::GuildDisplayInfo> GuildDisplayInfos;
    const Info::GuildDisplayInfo* FindGuildDisplayInfo(uint8_t guildLevel) const;

    // The scene of the stage being played, empty when there is none or a bad one.
    Info::StageSceneInfo StageInfo;
    void LoadStageInfo(uint32_t stageHash);
    void ClearStageInfo() { StageInfo = {}; }

    GlowManager GlowInfos;
    std::map<Info::MatchKey, Info::GlowEffect> GlowEffects;
    std::map<Info::EffectKey, Info::Effect> ReactionEffects;
    std::map<std::wstring, std::wstring> SimpleEffects;
    Info::CameraInfo CameraEffectInfo;

    // By class, with the menus of their skills and the one of the voice chat.
    std::map<uint32_t, Info::CharacterInfo> CharacterInfos;
    std::map<uint32_t, Info::QuickInfos> QuickSkillTable;
    std::map<int32_t, Info::QuickMainInfo> QuickMainTable;

    // The tabs of the stage selection.
    uint32_t TutorialHash = 36187991;
    std::wstring GroupTabID = L"StageSelect/DifficultGroupTab";
    std::map<uint32_t, Info::SelectStageGroupInfo> SelectStageGroupInfoList;
    int FindIdByStageGroupHash(uint32_t hash) const; // or -1

    std::vector<Info::EmoticonChatInfo> EmoticonChatTable;
    const Info::EmoticonChatInfo* FindEmoticon(const std::wstring& command) const; // its key, or as it is typed
    std::map<std::wstring, Info::ServerEventCommand> ServerCommandInfoTable = {
        {L"WorldCup", {L"WorldCup", {{L"RunEvent", 0}}}}};
    std::map<int32_t, Info::ChattingType> ChattingTypes; // by Constants::ChatTypes
    MirvoBase::ChattingSetting ChattingSetting;
    std::vector<Info::ImeInfo> ImeInfos;
    Info::ImeInfo ImeInfo; // of the configured language

    Info::ClientBasicInfo ClientInfo;
    std::map<uint32_t, Info::ServerInfo> ServerTable;
    const Info::ServerInfo* FindServerOrFirst(int code) const; // null without any
    Info::UserHistory UserHistory;

    // The players that a character has blocked, by server and character.
    std::map<uint8_t, std::map<std::wstring, std::set<std::wstring>>> IgnoreList;

private:
    void Load(Loader& load);
    void Transfer(Loader& load);
};

// What the shops of the non-players sell, by Constants::ShopType.
std::map<int32_t, Info::ShopItemsInfo> LoadShopItems();
std::map<int32_t, Info::ShopItemsInfo> LoadShopItems(Loader& load); // from XML

}

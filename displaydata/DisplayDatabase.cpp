/*
 * Fills the client's display tables from XML files or binary caches, and writes those caches. Each
 * row in the Transfer methods joins a table with its file, cache and key, and the mode of the
 * Loader decides which way the data goes, so that reading and writing go through the same rows.
 * DisplayDatabase transfers the object tables first, then its own, and afterwards reads what has
 * no cache and derives the rest, such as sub menus and the chosen IME. Shops are not kept in it:
 * LoadShopItems builds a new map on each call. Pointers from the lookups lead into the tables and
 * end with their records.
 */
#include "displaydata/DisplayDatabase.h"

#include "Info/Loader.h"
#include "base/fileio/DamagedFile.h"
#include "base/serializer/RecordFile.h"
#include "net/protocol/Constants.h"
#include "runtime/config/Config.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"

#include <loki/Singleton.h>

namespace Kesk::Vorxen::MirvoBase {

using Serializer::Key;
using Serializer::LoadRecord;

static std::unique_ptr<Stream> Open(const std::wstring& file) { return Resource::ResourceInstance().OpenReader(file); }

// The text must be exactly 1 for XML; anything else, such as 0 or true, gives the caches. Write is
// never the result, WriteCaches sets that mode itself.
static Loader::Mode GetConfiguredMode() {
    return Setting(L"database", L"forceXmlData", L"1") == L"1" ? Loader::Xml : Loader::Cache;
}

namespace {

// What is thrown when a table can't be read; without texts, the error itself.
struct Failure {
    // While this is null, Row rethrows the error as it came and the text for the cache goes
    // unused.
    const wchar_t* xml = nullptr;
    // A row that gives a single text sets xml and keeps this default for the cache.
    const wchar_t* cache = L"MirvoBase Binary Data Read Failed";
};

// Brings tables and their files together, a row for each table: XML file, binary cache, key, table, failure. Rows that
// follow each other may share a cache.
class TableRows {
public:
    explicit TableRows(Loader& load) : load(load) {}

    template <class T>
    void operator()(const wchar_t* file, const wchar_t* cache, Key key, T& table, Failure failure = {}) {
        Row(cache, failure, [&] { load.File(file, key, table); });
    }

    // In XML, the table's records stand in the files of a list.
    template <class K, class R>
    void Listed(const wchar_t* list, Key listKey, const wchar_t* cache, Key key, std::map<K, R>& table) {
        // The list is read inside the step, so after Begin, and an error in it takes the same way
        // through Row as one in the records.
        Row(cache, {}, [&] { load.Records(load.Names(list, listKey), key, table); });
    }

    // Runs one step with its cache begun, and turns an error into the row's own message. The four
    // glow rows, for example, cause one Begin, and the quest row after them the next. Rows of one
    // cache must therefore stay together: with another cache between them it would be begun a
    // second time.
    template <class Step> void Row(const wchar_t* cache, Failure failure, Step step) {
        try {
            // Compares the texts, not the pointers. As current starts empty, the first row begins
            // its cache in any case.
            if (cache != current) load.Begin(cache);
            current = cache;
            step();
        } catch (const Exception& error) {
            // Errors while writing keep their type and text, as do those of rows without texts.
            if (!failure.xml || load.mode == Loader::Write) throw;
            Log(Level::Info, L"%s", error.What());
            const std::wstring text =
                Format(L"%s: %s", load.mode == Loader::Xml ? failure.xml : failure.cache, error.What());
            // A missing file becomes a plain Exception and every other error a
            // DamagedFileException, so callers can still tell the two apart by type.
            if (dynamic_cast<const FileIO::FileNotFoundException*>(&error)) throw Exception(text);
            throw FileIO::DamagedFileException(text);
        }
    }

private:
    Loader& load;
    // Only a view: the cache names passed to Row must outlive this object, as the literals do.
    std::wstring_view current;
};

}

void ObjectInfoManager::Transfer(Loader& load) {
    constexpr auto cache = L"Display/Database/ClientDatabase.b";
    TableRows table(load);
    table(L"Display/ActionInfo.xml", cache, L"ActionInfos", ActionInfos, {L"MirvoBase ActionInfo Read Failed"});
    table(L"Display/ProjectileInfo.xml", cache, L"ProjectileInfos", ProjectileInfos,
        {L"MirvoBase ProjectileInfos Read Failed"});
    table(L"Display/JewelInfo.xml", cache, L"JewelInfos", JewelInfos, {L"MirvoBase Jewels Read Failed"});
    table(L"Display/NonPlayerInfo.xml", cache, L"NonPlayerInfos", NonPlayerInfos,
        {L"MirvoBase NonPlayerInfos Read Failed"});
    // The files come from Paths with a list of their own, which neither the plain call nor Listed
    // covers, so the step is written out.
    table.Row(cache, {L"MirvoBase MiscInfos Read Failed"}, [&] {
        load.Records(
            load.Paths(L"Display/MISCInfoList.xml", L"MISCInfoList", L"MirvoBase::MiscInfos"), L"MiscInfos", MiscInfos);
    });
    table(
        L"Display/StateBundleInfo.xml", cache, L"StateBundles", StateBundles, {L"MirvoBase StateBundles Read Failed"});
    table(L"Display/StageInfo.xml", cache, L"StageInfos", StageInfos, {L"MirvoBase StageInfos Read Failed"});
    table(L"Display/StageGroups.xml", cache, L"StageGroups", StageGroups, {L"MirvoBase StageGroups Read Failed"});
    table.Row(cache, {L"MirvoBase PvpStageInfos Read Failed"}, [&] {
        // Outside XML the map is transferred whole, with the indices and the choice among
        // duplicates already settled when the XML was read.
        if (load.mode != Loader::Xml) return load.File(nullptr, L"PvpStageInfoTable", PvpStageInfoTable);
        for (const std::wstring& file : load.Names(L"Display/Database/PvpStage/PvpStageFileList.xml", L"FileList"))
            load.ReadXml(file, [&](Stream& f) {
                // Counts anew in each file and counts duplicates too: licenses A, A, B in one file
                // give A index 0 and B index 2.
                int32_t index = 0;
                for (auto& stage : f.Read<std::vector<Info::PvpStageInfo>>(L"PvpStageTable")) {
                    stage.Index = index++;
                    // The first stage of a license stays, and only that one gets a source. Its
                    // address can serve as the key because the nodes of a std::map don't move.
                    if (auto [place, added] = PvpStageInfoTable.try_emplace(stage.License, stage); added)
                        load.sources[&place->second] = file;
                }
            });
    });
    table(L"Display/Database/Tutorial/TutorialStageInfos.xml", cache, L"TutorialStages", TutorialStages,
        {L"MirvoBase TutorialStages Read Failed"});
}

void ObjectInfoManager::ReloadAll(bool xml) {
    Loader load(xml ? Loader::Xml : Loader::Cache);
    ObjectInfoManager fresh;
    // An exception leaves from here, before the assignment, so the old tables stay as they were.
    fresh.Transfer(load);
    *this = std::move(fresh);
}

const Info::ItemDisplayInfo* GlowManager::Find(Database::NameHash object) const {
    // The order of this list decides: a hash in both MiscInfos and ItemInfos gives the record of
    // MiscInfos.
    for (auto* table : {&MiscInfos, &NonPlayerInfos, &ProjectileInfos, &ItemInfos})
        if (auto* info = table->Find(object)) return info;
    return nullptr;
}

static constexpr auto ChattingSettingFile = L"ChattingSetting.b";

// As a member of DisplayDatabase this is read before the constructor's body starts, and so before
// any table. The key has to match the one in Save.
ChattingSetting::ChattingSetting()
    : switches(LoadRecord<std::map<std::wstring, bool>>(ChattingSettingFile, L"ChattingSetting")) {}

// Set and Get change only the map in memory; a switch lasts beyond the run only through this call.
// Names that Get has added are written as well.
void ChattingSetting::Save() const {
    Serializer::KeepRecords(ChattingSettingFile, [&](Stream& f) { f.Write(L"ChattingSetting", switches); });
}

DisplayDatabase& DisplayDatabase::Instance() { return Loki::SingletonHolder<DisplayDatabase>::Instance(); }

// An empty menu is filled from its SubFile.
static void FillQuickSubTables(std::map<int32_t, Info::QuickMainInfo>& menus, Loader& load) {
    // Goes through ReadXml in whatever mode the loader is. Menus that already have entries, or
    // name no SubFile, stay as they are.
    for (auto& [id, menu] : menus)
        if (menu.QuickSubTable.empty() && !menu.SubFile.empty())
            load.ReadXml(menu.SubFile, [&](Stream& f) { f(L"QuickSubTable", menu.QuickSubTable); });
}

DisplayDatabase::DisplayDatabase() {
    Loader load(GetConfiguredMode());
    Load(load);
}

// With a loader of the caller, the sources noted in it can be looked up afterwards. They are kept
// by record address, so they hold only as long as this object's records.
DisplayDatabase::DisplayDatabase(Loader& load) { Load(load); }

// Transfer has to come first: the sub menus and the choice of the IME below work on the tables it
// fills.
void DisplayDatabase::Load(Loader& load) {
    Transfer(load);

    // These have no caches.
    load.ReadXml(L"Display/UITextInfo.xml", [&](Stream& f) { f(L"UITextTable", UITextTable); });
    load.ReadXml(L"ui2/stage/ChattingType.xml", [&](Stream& f) {
        // The file names the types, the table is keyed by their number. If two names convert to
        // one number, the later in the map's sorting order wins.
        for (auto& [name, type] : f.Read<std::map<std::wstring, Info::ChattingType>>(L"ChattingTypes"))
            ChattingTypes.insert_or_assign(Constants::ConvertStringToChatTypes(name), type);
    });

    for (auto& [classType, menus] : QuickSkillTable) FillQuickSubTables(menus.QuickMainTable, load);
    FillQuickSubTables(QuickMainTable, load);

    std::wstring language = Setting(L"Locale", L"Language", L"Korean");
    auto isConfigured = [&](const Info::ImeInfo& ime) { return StringUtil::EqualNoCase(ime.Language, language); };
    // Takes a copy of the first match, ignoring case. Without a match ImeInfo keeps its default
    // values and loading goes on.
    if (auto ime = std::ranges::find_if(ImeInfos, isConfigured); ime != ImeInfos.end()) ImeInfo = *ime;
    else Log(Level::Error, L"can not found ime info %s", language);

    // The records from here on are read by LoadRecord, not by the loader, so its mode has no
    // effect on them.
    IgnoreList = LoadRecord<decltype(IgnoreList)>(L"IgnoreList.xml", L"IgnoreList");
    UserHistory = LoadRecord<Info::UserHistory>(L"UserHistory.b", L"UserHistory");
    TutorialInfoTable.LoadTutorialCompleteTable();
}

static constexpr auto ShopItemsCache = L"Display/Database/ShopItems.b";

// Writes the tables as they stand in this object, so it must be loaded before. Only the shops are
// read here, in the configured mode, which may itself be the cache.
void DisplayDatabase::WriteCaches(const std::wstring& folder) {
    Loader load(Loader::Write, folder);
    Transfer(load);
    load.Begin(ShopItemsCache);
    auto shops = LoadShopItems();
    // The key must be the one that LoadShopItems reads from this cache.
    load.File(nullptr, L"ShopItemTable", shops);
    load.End();
}

void DisplayDatabase::Transfer(Loader& load) {
    // Uses a TableRows of its own; the one below starts without a current cache and begins its
    // first one anew.
    ObjectInfos.Transfer(load);

    TableRows table(load);
    constexpr auto glows = L"Display/Database/GlowData.b";
    // These four tables have the same key in one cache, so the key alone doesn't tell them apart.
    // Keep their order.
    table(L"Display/Database/Misc/MiscGlow.xml", glows, L"ItemInfos", GlowInfos.MiscInfos,
        {L"MirvoBase MiscGlow Read Failed"});
    table(L"Display/Database/Npc/NpcGlow.xml", glows, L"ItemInfos", GlowInfos.NonPlayerInfos,
        {L"MirvoBase NpcGlow Read Failed"});
    table(L"Display/Database/Projectile/ProjectileGlow.xml", glows, L"ItemInfos", GlowInfos.ProjectileInfos,
        {L"MirvoBase ProjectileGlow Read Failed"});
    table(L"Display/Database/Item/ItemGlow.xml", glows, L"ItemInfos", GlowInfos.ItemInfos,
        {L"MirvoBase ItemGlow Read Failed"});

    constexpr auto questFile = L"Display/Database/Quest/QuestInfos.xml", quests = L"Display/Database/QuestInfos.b";
    constexpr Failure quest{L"MirvoBase Quest Read Failed", L"MirvoBase Quest Binary Data Read Failed"};
    table(questFile, quests, L"QuestObjectList", QuestObjectList, quest);
    table(questFile, quests, L"Quests", Quests, quest);

    table(L"ConnectInfo.xml", L"ConnectInfo.b", L"ClientInfo", ClientInfo);
    table(L"ConnectInfo.xml", L"ConnectInfo.b", L"ServerTable", ServerTable);
    table(L"Display/Database/EmoticonInfos/EmoticonInfos.xml", L"Display/Database/EmoticonInfos.b",
        L"EmoticonChatTable", EmoticonChatTable);
    table(L"Display/Database/Enchant/EnchantShopDescriptionTable.xml",
        L"Display/Database/EnchantShopDescriptionTable.b", L"EnchantShopDescriptionTable", EnchantShopDescriptionTable);

    constexpr auto effects = L"Display/Database/RuntimeEffect.b";
    table.Listed(L"Display/Database/RuntimeEffect/ReactionEffectList.xml", L"ReactionEffectList", effects,
        L"ReactionEffects", ReactionEffects);
    table(L"Display/Database/RuntimeEffect/SimpleEffects.xml", effects, L"SimpleEffects", SimpleEffects);
    table.Listed(L"Display/Database/GlowEffect/GlowEffectList.xml", L"GlowEffectList", L"Display/Database/GlowEffect.b",
        L"GlowEffects", GlowEffects);
    table(L"Display/Database/CameraEffect.xml", L"Display/Database/CameraEffect.b", L"CameraEffectInfo",
        CameraEffectInfo);

    // In the file they are a list, of which the last one of a text holds.
    std::vector<Info::ServerEventCommand> commands;
    // When writing, this list is what goes into the cache, so it has to be filled from the map
    // first.
    for (auto& [text, command] : ServerCommandInfoTable) commands.push_back(command);
    table(L"Display/Database/ServerCommand/CommandList.xml", L"Display/Database/CommandList.b",
        L"ServerCommandInfoTable", commands);
    // Adds to the map rather than replacing it: the built-in WorldCup stays unless a command of
    // that text is read.
    for (auto& command : commands) ServerCommandInfoTable.insert_or_assign(command.Command, command);

    table(L"Display/Database/Character/Characters.xml", L"Display/Database/Characters.b", L"CharacterInfoManager",
        CharacterInfos);
    // Needs the CharacterInfos of the row before. Classes may share a file, which is then listed
    // once: with A, A and B for three classes the list is A, B. Empty names are left out.
    table.Row(L"Display/Database/QuickSkillInfo.b", {}, [&] {
        std::vector<std::wstring> files;
        for (auto& [classType, character] : CharacterInfos)
            if (const auto& file = character.QuickSkillMainTableFile2;
                !file.empty() && !std::ranges::count(files, file))
                files.push_back(file);
        load.Records(files, L"QuickSkillTable", QuickSkillTable);
    });
    table(L"Display/Database/Quick/VoiceChat/VoiceChat.xml", L"Display/Database/VoiceChatInfo.b", L"QuickMainTable",
        QuickMainTable);
    table(L"Display/Database/Dungeon/DungeonInfo.xml", L"Display/Database/DungeonInfo.b", L"DungeonInfoManager",
        DungeonInfos);
    table(L"Display/Database/MsgActivityItemInfos/MsgActivityItemInfos.xml", L"Display/Database/MsgActivityItemInfos.b",
        L"MsgActivityItemInfos", MsgActivityItemInfos);
    table(L"Display/Database/Familiar/FamiliarNpc.xml", L"Display/Database/FamiliarNpc.b", L"FamiliarNpcInfoManager",
        FamiliarNpcInfos);
    table(L"Display/Database/Ime/ImeInfos.xml", L"Display/Database/ImeInfos.b", L"ImeInfoManager", ImeInfos);
    table(L"Display/PlayGuide.xml", L"Display/Database/PlayGuide.b", L"PlayGuideManager", PlayGuide);

    constexpr auto tabFile = L"Display/Database/SelectStage/SelectStageGroupInfos.xml",
                   tabs = L"Display/Database/SelectStageGroupInfos.b";
    constexpr Failure tab{
        L"MirvoBase SelectStageGroupInfo Read Failed", L"MirvoBase SelectStageGroupInfo Binary Data Read Failed"};
    table(tabFile, tabs, L"TutorialHash", TutorialHash, tab);
    table(tabFile, tabs, L"GroupTabID", GroupTabID, tab);
    table(tabFile, tabs, L"SelectStageGroupInfoList", SelectStageGroupInfoList, tab);
    table(L"Display/Database/LoadingImage/LoadingImageInfos.xml", L"Display/Database/LoadingImageInfos.b",
        L"LoadingImageInfos", LoadingImageInfos,
        {L"MirvoBase LoadingImageInfoManager Read Failed",
            L"MirvoBase LoadingImageInfoManager Binary Data Read Failed"});

    constexpr auto tutorials = L"Display/DataBase/TutorialInfos.b",
                   tutorialList = L"Display/DataBase/Tutorial/TutorialList.xml";
    table.Listed(tutorialList, L"BasicTutorialList", tutorials, L"TutorialInfos", TutorialInfoTable.TutorialInfos);
    table.Listed(
        tutorialList, L"HelpTutorialList", tutorials, L"HelpTutorialInfos", TutorialInfoTable.HelpTutorialInfos);
    table.Listed(
        tutorialList, L"ComboTutorialList", tutorials, L"ComboTutorialInfos", TutorialInfoTable.ComboTutorialInfos);
    table.Row(tutorials, {}, [&] {
        // The constants have no key around them. The qualified call transfers just the fields of
        // the base TutorialConstants into the table object.
        load.File(L"Display/Database/Tutorial/constants.xml",
            [&](Stream& f) { TutorialInfoTable.TutorialConstants::Fields(f); });
    });

    table.Row(L"Display/Database/GuildDIsplay.b", {}, [&] {
        load.File(L"Display/Database/GuildDisplay/GuildDIsplay.xml",
            [&](Stream& f) { f.Optional(L"GuildDisplayInfos", GuildDisplayInfos); });
    });
}

void DisplayDatabase::LoadStageInfo(uint32_t stageHash) {
    // Cleared before the lookup, so that an unknown stage doesn't keep the scene of the one
    // before.
    ClearStageInfo();
    auto* stage = ObjectInfos.StageInfos.Find(stageHash);
    if (!stage) return Log(Level::Data, L"stage %d has no display record", stageHash);
    try {
        (*Open(stage->StageFile))(L"StageInfo", StageInfo);
    } catch (const Exception& error) {
        // The error ends here; the caller learns of it neither by a result nor by an exception.
        Log(Level::Data, L"the scene of stage %s is incomplete: %s", stage->StageID, error.What());
    }
}

const Info::EmoticonChatInfo* DisplayDatabase::FindEmoticon(const std::wstring& command) const {
    // Each entry is tested by key and by localized text before the next one, so an earlier entry's
    // text goes before a later entry's key. Only the text ignores case.
    for (const auto& emote : EmoticonChatTable)
        if (emote.Command == command || StringUtil::EqualNoCase(Locale::GetLocaleString(emote.Command), command))
            return &emote;
    return nullptr;
}

int DisplayDatabase::FindIdByStageGroupHash(uint32_t hash) const {
    // The map runs by ascending id, so the lowest id wins if groups share a hash.
    for (auto& [id, group] : SelectStageGroupInfoList)
        if (group.StageGroupHash == hash) return int(id);
    return -1;
}

const Info::GuildDisplayInfo* DisplayDatabase::FindGuildDisplayInfo(uint8_t guildLevel) const {
    constexpr uint8_t MaxLevel = 5;
    // The level is the index, from 0 to 5. With four records level 3 gives the last and level 4
    // null; with ten, level 6 is still null.
    return guildLevel <= MaxLevel && guildLevel < GuildDisplayInfos.size() ? &GuildDisplayInfos[guildLevel] : nullptr;
}

const Info::ServerInfo* DisplayDatabase::FindServerOrFirst(int code) const {
    // A negative code becomes a large unsigned one, -1 for example 4294967295, and falls back to
    // the first server unless such a key exists.
    if (const Info::ServerInfo* selected = Find(ServerTable, uint32_t(code))) return selected;
    // The first is the one with the lowest code: with servers 3 and 7, code 5 gives server 3.
    return ServerTable.empty() ? nullptr : &ServerTable.begin()->second;
}

std::map<int32_t, Info::ShopItemsInfo> LoadShopItems(Loader& load) {
    std::map<int32_t, Info::ShopItemsInfo> shops;
    for (const std::wstring& file : load.Names(L"Display/Database/Shop/ShopItemsList.xml", L"FileList"))
        load.ReadXml(file, [&](Stream& f) {
            auto shop = f.Read<Info::ShopItemsInfo>(L"Shop");
            // A later file with the same Type replaces the shop but keeps its node, so the source
            // is overwritten along with it. The addresses stay valid when the map is returned,
            // since moving a std::map keeps its nodes.
            load.sources[&shops.insert_or_assign(shop.Type, shop).first->second] = file;
        });
    return shops;
}

std::map<int32_t, Info::ShopItemsInfo> LoadShopItems() {
    Loader load(GetConfiguredMode());
    if (load.mode == Loader::Xml) return LoadShopItems(load);
    // Reads the cache directly, without the loader, which served only for the mode. Errors reach
    // the caller unchanged.
    return Open(ShopItemsCache)->Read<std::map<int32_t, Info::ShopItemsInfo>>(L"ShopItemTable");
}

}

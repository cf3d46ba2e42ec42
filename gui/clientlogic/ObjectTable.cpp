/*
 * Creates, announces and removes the objects of a stage by serial. The Create messages build an
 * object and pass it to Add, which replaces what had that serial; FigureMade then announces it
 * through `added`, or lets it wait until the local player is there. DestroyObject undoes this and
 * sends `removed` only for what was announced. The local player is special: his object belongs to
 * the stage state and the table merely refers to it.
 */
#include "gui/clientlogic/ObjectTable.h"

#include "Info/InfoDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/stage/Items.h"

// How objects come and go. What happens to them meanwhile is in ObjectTableChanges.cpp.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Database::Info;
using Database::DatabaseInstance;

// Passive items that are unknown or lack a NOLOGIC state of type "AddLife" are skipped, as are
// those whose Life isn't above 0. A flag is set by a nonzero number or by "true" in any case.
static std::vector<AddItemState> FindExtraLives(const std::vector<uint32_t>& passiveItems) {
    std::vector<AddItemState> found;
    for (uint32_t hash : passiveItems) {
        auto* item = DatabaseInstance().itemInfoManager.Retrieve(hash);
        auto* state = item ? FindState(item->States, StateInfo::NOLOGIC) : nullptr;
        if (!state || state->params.text(L"Type") != L"AddLife") continue;
        auto isSet = [&](const wchar_t* key) {
            return state->params.integer(key) || StringUtil::EqualNoCase(state->params.text(key), L"true");
        };
        if (int life = state->params.integer(L"Life"); life > 0)
            found.push_back({isSet(L"PvpUse"), isSet(L"Stackable"), life});
    }
    return found;
}

ObjectTable::ObjectTable(StageState& state) : Feature(state) {
    ReceiveCreations();
    ReceiveChanges();
}

void ObjectTable::ReceiveCreations() {
    Receive<FromServer::CreatePlayer>([this](const auto& m) { CreatePlayer(m); });
    Receive<FromServer::CreateNonPlayer>([this](const auto& m) { CreateNonPlayer(m); });
    Receive<FromServer::CreateItem>([this](const auto& m) {
        auto item = std::make_shared<DroppedItemData>();
        item->info = DatabaseInstance().itemInfoManager.Retrieve(m.itemname);
        if (!item->info) throw Fail<Exception>(L"unalbe to find item information : %d ", m.itemname);
        // The duplicate is only logged here; Add silently destroys the former object.
        if (Find(m.objectserial))
            Log(Level::Trace, L"GUI:CreateItem Error, 이미 있는 시리얼의 아이템을 생성하려 하였음.");
        item->serial = m.objectserial;
        item->hash = m.itemname;
        item->owner = m.owner;
        Add(item);
    });
    Receive<FromServer::CreateStaticObject>(
        [this](const auto& m) { CreateStaticObject(m.objectserial, m.objectname, m.objecttype); });
    Receive<FromServer::DestroyObject>([this](const auto& m) { DestroyObject(m.Serial, m.Silent); });
}

// Forgets everything without sending `removed` or `destroyed`.
void ObjectTable::BeginStage() {
    objects.clear();
    waiting.clear();
    firstBundles.clear();
    familiars.clear();
    logic.Clear();
    partySize = 1;
}

static std::vector<EquippedItem> ReadEquipment(const FromServer::CreatePlayer& m) {
    std::vector<EquippedItem> equipment;
    // Items without a record and positions from WornPlaces on are left out.
    for (const auto& worn : m.Equipments)
        if (auto* item = DatabaseInstance().itemInfoManager.Retrieve(worn.ItemHash); item && worn.Position < WornPlaces)
            equipment.push_back({item, worn.Position, worn.Instance});
    std::ranges::sort(equipment, {}, &EquippedItem::position);
    return equipment;
}

// For a repeated CreatePlayer of the local player: his magic, experience and state bundles stay.
void ObjectTable::Renew(const FromServer::CreatePlayer& m) {
    LocalPlayerData& player = state.player;
    player.Reach(m.level, m.pvpLevel);
    player.team = uint8_t(m.team);
    player.lives = m.lives;
    player.shopping = m.shopping;
    // AddLicense keeps the higher level, so an older list in the message can't lower one.
    for (const StageLocation& license : m.stageLicenses) player.AddLicense(license);
    player.equipment = ReadEquipment(m);
    // The status comes before the health, as new maxima refit the ratio; the server's value then
    // has the last word.
    player.StatusCalculate();
    player.SetHpRatio(m.hp);
    for (const StateFlag& flag : m.stateflags) StateChanged(player.serial, flag.Id, flag.Level, true);
    if (player.announced) playerChanged(player);
    player.changed();
}

// Before the local player is created again with another serial.
void ObjectTable::RemoveLocalPlayer() {
    LocalPlayerData& player = state.player;
    logic.RemoveObject(player.serial);
    objects.erase(player.serial);
    player.stateBundles.clear();
    player.dead = false;
    // The serial is still set here, so listeners can tell who goes. Clearing `announced` lets
    // FigureMade announce the same object again.
    if (std::exchange(player.announced, false)) removed(player);
    player.serial = 0;
}

void ObjectTable::CreatePlayer(const FromServer::CreatePlayer& m) {
    if (m.classtype >= Constants::ClassCount) throw Fail<Exception>(L"unknown class %d", m.classtype);
    // Told by name, since the local player may come back under another serial. A spectator has no
    // local player here, even if the name matches.
    bool local = m.charactername == state.player.name && !state.place.spectator;
    if (state.place.spectator && m.charactername == state.player.name)
        Log(Level::Info, L"*GUI/SetLocalPlayer- spectator hit.");
    const PlayerData* known = FindPlayer(m.playerserial);
    if (known && state.place.IsPvp()) Log(Level::Info, L"[StageBase::CreatePlayer] Already Exist Player");
    // The same serial with the same name is a repetition: it renews the local player and changes
    // nothing for others. With another name, the new player takes the place of the old one.
    if (known && known->name == m.charactername) return local ? Renew(m) : void();
    if (!m.playerserial || (!local && IsLocal(m.playerserial)))
        throw Fail<Exception>(L"player %d can't be created", m.playerserial);
    if (local && state.player.serial) RemoveLocalPlayer();
    if (local) state.player.Reach(m.level, m.pvpLevel);

    // The empty deleter keeps the table from deleting `state.player`, which it doesn't own.
    auto player = local ? std::shared_ptr<PlayerData>(&state.player, [](auto*) {}) : std::make_shared<PlayerData>();
    player->name = m.charactername;
    player->classType = Constants::ClassType(m.classtype);
    player->level = m.level;
    player->pvpLevel = m.pvpLevel;
    player->team = uint8_t(m.team);
    player->lives = m.lives;
    player->shopping = m.shopping;
    player->pcRoom = m.CharacterStateFlags & 1;
    player->pvpMode = state.place.IsPvp();
    player->stageLicenses = m.stageLicenses;
    player->addItemStates = FindExtraLives(m.PassiveItems);
    player->equipment = ReadEquipment(m);
    player->StatusCalculate();
    player->SetHpRatio(m.hp);
    player->SetMpRatio(1);
    player->dead = m.hp <= 0;

    // This must precede setting the serial: once the serial is the local player's, DestroyObject
    // refuses to remove whatever still holds it.
    DestroyObject(m.playerserial, true);
    player->serial = m.playerserial;
    // Stored after the removal above, which may erase the entry, and before Add, which may call
    // FigureMade and use it at once.
    firstBundles[m.playerserial] = m.stateflags;
    Add(player);
    state.player.PlayerCame(m.playerserial);
}

void ObjectTable::CreateNonPlayer(const FromServer::CreateNonPlayer& m) {
    auto npc = std::make_shared<NpcData>();
    npc->info = DatabaseInstance().npcInfoManager.Retrieve(m.charactername);
    if (!npc->info) throw Fail<Exception>(L"unalbe to find npc information : %d ", m.charactername);
    npc->statusInfo = DatabaseInstance().statusInfoManager.GetStat(int(npc->info->Lv), npc->info->BasicStat);
    if (!npc->statusInfo) throw Fail<Exception>(L"GUI:Error Unable object info %s", npc->info->Name.text);
    // A repeated message leaves the existing non-player as it is, health included.
    if (FindNpc(m.objectserial)) return;
    npc->serial = m.objectserial;
    npc->hash = m.charactername;
    npc->name = npc->info->Name.text;
    npc->level = uint16_t(npc->info->Lv);
    npc->team = uint8_t(m.team);
    npc->playerCount = partySize;
    npc->hpRegen = GetNpcRegen(*npc->info);
    npc->StatusCalculate();
    npc->SetHpRatio(m.hp);
    Add(npc);
}

void ObjectTable::CreateStaticObject(uint32_t serial, uint32_t hash, uint32_t type) {
    // Other types are known to `logic` alone: Find doesn't return them and no signal tells of
    // them.
    if (type != Constants::Misc) return logic.AddObject(serial);
    auto misc = std::make_shared<MiscObjectData>();
    misc->info = DatabaseInstance().miscInfoManager.Retrieve(hash);
    if (!misc->info) throw Fail<Exception>(L"unalbe to find misc information : %d ", hash);
    misc->serial = serial;
    misc->hash = hash;
    Add(misc);
}

void ObjectTable::Add(std::shared_ptr<ObjectData> object) {
    uint32_t serial = object->serial;
    // DestroyObject wouldn't remove the local player, and the assignment below would then
    // overwrite his entry.
    if (object.get() != &state.player && IsLocal(serial))
        throw Fail<Exception>(L"serial %d is the player's own", serial);
    DestroyObject(serial, true);
    objects[serial] = std::move(object);
    logic.AddObject(serial);
    // With no listener for `figureWanted` the object is announced without delay or set waiting;
    // otherwise nothing happens until FigureMade is called.
    if (!figureWanted.IsHeard()) FigureMade(serial);
}

// Does nothing for an object that is gone or already announced. The local player is announced
// first, then those who waited for him, players before the rest. Objects that come later are
// announced directly, as they are for a spectator.
void ObjectTable::FigureMade(uint32_t serial) {
    if (!Find(serial) || Find(serial)->announced) return;
    if (IsLocal(serial)) {
        logic.SetLocalPlayerSerial(serial);
        Announce(state.player);
        state.player.changed();
        std::vector<ObjectData*> others;
        // Find gives an object for each serial, because DestroyObject also takes the serial out of
        // `waiting`.
        for (uint32_t other : std::exchange(waiting, {})) others.push_back(Find(other));
        std::ranges::stable_partition(others, [](auto* object) { return object->AsPlayer(); });
        for (ObjectData* object : others) Announce(*object);
    } else if (state.player.IsCreated() || state.place.spectator) Announce(*Find(serial));
    else waiting.insert(serial);

    // Taken out of the map, so the flags from CreatePlayer are applied once.
    if (auto bundles = firstBundles.extract(serial))
        for (const StateFlag& flag : bundles.mapped()) StateChanged(serial, flag.Id, flag.Level, true);
}

void ObjectTable::Announce(ObjectData& object) {
    // Set before the signal, so that a listener already sees the object as announced.
    object.announced = true;
    added(object);
}

// The local player stays until the stage ends.
void ObjectTable::DestroyObject(uint32_t serial, bool silent) {
    if (IsLocal(serial) && Find(serial)) return;
    // Comes before the lookup, since some static objects exist in `logic` only.
    logic.RemoveObject(serial);
    // The extracted entry keeps the object alive to the end of this method: listeners of `removed`
    // can still read it, though Find no longer returns it.
    auto entry = objects.extract(serial);
    // Leaving here spares `firstBundles`: CreatePlayer has just filled it when Add calls this for
    // a serial that is already free.
    if (!entry) return;
    waiting.erase(serial);
    firstBundles.erase(serial);
    familiars.erase(serial);
    const ObjectData& object = *entry.mapped();
    if (auto* npc = object.AsNpc(); npc && npc->owner) std::erase(familiars[npc->owner], serial);
    if (object.announced) removed(object);
    // Silent holds back only `destroyed`; `removed` is sent either way.
    if (!silent && (object.type == Constants::NonPlayer || object.type == Constants::Misc)) destroyed(object.hash);
}

void ObjectTable::RemoveNonPlayers() {
    // Walks a copy, because DestroyObject takes entries out of `objects`.
    for (auto [serial, object] : std::map(objects))
        if (object->AsNpc()) DestroyObject(serial, true);
}

void ObjectTable::SetPartySize(int players) {
    // The size is also kept for non-players created later.
    if (std::exchange(partySize, players) == players) return;
    for (auto& [serial, object] : objects)
        if (auto* npc = dynamic_cast<NpcData*>(object.get())) npc->SetPlayerCount(players);
}

ObjectData* ObjectTable::Find(uint32_t serial) const {
    auto* object = Kesk::Find(objects, serial);
    return object ? object->get() : nullptr;
}

PlayerData* ObjectTable::FindPlayer(const std::wstring& name) const {
    for (auto& [serial, object] : objects)
        if (auto* player = dynamic_cast<PlayerData*>(object.get());
            player && StringUtil::EqualNoCase(player->name, name))
            return player;
    return nullptr;
}

// Serial 0 means no object, so it doesn't match a local player who has no serial yet.
bool ObjectTable::IsLocal(uint32_t serial) const { return serial && serial == state.player.serial; }

bool ObjectTable::IsSeen(const PlayerData& player) const {
    if (player.shopping) return false;
    // Invisible players are seen only in PvP, by spectators and their own team; in other stages
    // even team mates lose sight of them.
    return !player.IsInvisible() || (player.pvpMode && (state.place.spectator || player.team == state.player.team));
}

}

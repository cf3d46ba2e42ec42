/*
 * Applies what the server reports about objects in the table, and the same kinds of change asked
 * for by other callers, then tells the listeners. Address raises figureWanted before it looks an
 * object up, so a figure can be made first. ChangePlayer wraps a change to a player and raises
 * playerChanged and the local player's changed signal after it; reported health and magic pass
 * through StatusChanged. State bundles take a detour: StateChanged hands them to logic, whose
 * listener, set in ReceiveChanges, updates the character and raises stateChanged.
 */
#include "Info/InfoDatabase.h"
#include "gui/clientlogic/EarlyMessages.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Familiars.h"
#include "net/protocol/stage/Guild.h"
#include "net/protocol/stage/Items.h"

// What happens to the objects of an ObjectTable.
namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using namespace Database::Info;
using Database::DatabaseInstance;

void ObjectTable::ReceiveChanges() {
    Receive<FromServer::ChangeStatus>([this](const auto& m) { ChangeStatus(m); });
    Receive<FromServer::ChangeAction>([this](const auto& m) { ActionChanged(m.objectserial, m.animation); });
    // StateChanged looks the object up with plain Find, so figureWanted has to be raised here by
    // hand.
    Receive<FromServer::ChangeStage>([this](const auto& m) {
        figureWanted(m.serial);
        StateChanged(m.serial, m.id, int(m.level));
    });
    Receive<FromServer::EquipItem>([this](const auto& m) { Equip(m); });
    Receive<FromServer::LevelUp>(
        [this](const auto& m) { m.bStory ? LevelUp(m.playerserial, m.level) : PvpLevelUp(m.playerserial, m.level); });
    Receive<FromServer::PlayerDied>([this](const auto& m) { PlayerDead(m.playerserial, true, m.hitplayerserial); });
    // The order matters: health, magic and lives are in place before PlayerDead raises revived,
    // since PlayerDead itself restores none of them.
    Receive<FromServer::Revive>([this](const auto& m) {
        auto* player = Address<PlayerData>(m.playerserial);
        if (!player) return;
        StatusChanged(*player, m.hp, m.mp, 0, FromServer::ChangeStatus::NoNumber, 0);
        SetLifeCount(m.playerserial, m.life);
        PlayerDead(m.playerserial, false);
    });
    Receive<FromServer::Tame>([this](const auto& m) {
        if (m.FamiliarType == 1) FamiliarTame(m.OwnerSerial, m.TamedSerial);
    });
    Receive<FromServer::AcquireLicense>([this](const auto& m) { AcquireLicense(m.serial, m.stageLicense); });
    Receive<FromServer::KeskGuild::SetPlayer>([this](const auto& m) {
        if (!m.GuildInfo.GuildName.empty()) SetPlayerGuild(m.Serial, m.GuildInfo);
    });
    Receive<FromServer::KeskGuild::Leave>([this](const auto& m) {
        if (!m.Result) SetPlayerGuild(m.Serial, {});
    });
    // A Revive builds on a known player who is dead or out of health. Testing hpRatio too covers
    // one whose health ran out before PlayerDied came.
    state.early.Follows<FromServer::Revive>([this](const auto& m) {
        const PlayerData* player = FindPlayer(m.playerserial);
        return player && (player->dead || player->hpRatio <= 0);
    });
    state.early.Follows<FromServer::KeskGuild::Leave>([this](const auto& m) {
        const PlayerData* player = FindPlayer(m.Serial);
        return m.Result || (player && player->guild);
    });
    logic.SetListener([this](uint32_t serial, const StateBundleInfo& bundle, int level) {
        if (auto* character = Find<CharacterData>(serial)) character->SetStateBundle(bundle, level != 0);
        stateChanged(serial, bundle, level);
        if (IsLocal(serial)) state.player.changed();
    });
}

void ObjectTable::Update(float seconds) {
    for (CharacterData& character : All<CharacterData>()) {
        // Read before UpdateRegen, which moves the ratio, so that drained marks just the step to
        // zero: 0.02 to 0 raises it, 0 to 0 doesn't.
        bool alive = character.hpRatio > 0;
        if (!character.UpdateRegen(seconds, [&](int hp, int mp) { regenerated(character, hp, mp); })) continue;
        if (alive && character.hpRatio <= 0) drained(character);
        if (IsLocal(character.serial)) state.player.changed();
    }
}

// Taken by value because Critical may be added to the flag. That happens after StatusChanged, so
// statusReported carries the addition and hit doesn't. statusReported goes out even when no object
// is found.
void ObjectTable::ChangeStatus(FromServer::ChangeStatus m) {
    if (auto* object = Address<ObjectData>(m.objectserial)) {
        // Must be worked out before StatusChanged overwrites hpRatio. A fall from 0.8 to 0.4
        // counts, one from 0.8 to 0.6 doesn't.
        bool shaken = IsLocal(m.objectserial) && object->hpRatio - m.hp > 0.3f;
        StatusChanged(*object, m.hp, m.mp, m.bywhom, m.flag, m.airComboCount);
        if (shaken) m.flag |= Hit::Critical;
    }
    statusReported(m);
}

void ObjectTable::StatusChanged(
    ObjectData& object, float hp, float mp, uint32_t attacker, uint32_t flags, uint32_t airCombo) {
    Hit change{object, 0, 0, attacker, flags, airCombo};
    if (auto* character = dynamic_cast<CharacterData*>(&object)) {
        // Points are cut to whole numbers before subtracting, so a fall from 100.9 to 90.2 gives
        // 90 - 100 = -10. An object that isn't a character keeps both changes at 0.
        auto formerHp = int(character->GetHp()), formerMp = int(character->GetMp());
        character->SetHpRatio(hp);
        character->SetMpRatio(mp);
        change.hpChange = int(character->GetHp()) - formerHp;
        change.mpChange = int(character->GetMp()) - formerMp;
    } else object.hpRatio = hp > 0 ? std::min(hp, 1.f) : 0;
    if (object.announced) hit(change);
    if (IsLocal(object.serial)) state.player.changed();
}

void ObjectTable::ActionChanged(uint32_t serial, uint32_t hash) {
    auto* character = Address<CharacterData>(serial);
    if (!character) return;
    auto* player = character->AsPlayer();
    auto* action = player ? DatabaseInstance().actionInfoManager.RetrieveByClass(player->classType, hash) : nullptr;
    if (IsLocal(serial)) {
        // Each new action ends the regeneration that the former one gave; the list is filled again
        // only for ManaGain.
        character->actionRegenList.clear();
        if (action && hash == StringUtil::Hash(L"ManaGain"))
            for (const auto& gain : action->States)
                if (gain.type == StateInfo::REGENMP)
                    character->actionRegenList.push_back(
                        {.isRate = gain.params.text(L"type") == L"RATE", .value = gain.params.num(L"speed")});
    }
    if (character->announced) actionChanged(*character, action);
}

// `isCounted`: the bundle came in a CreatePlayer, whose health includes its effect.
void ObjectTable::StateChanged(uint32_t serial, uint32_t bundleHash, int level, bool isCounted) {
    auto* bundle = DatabaseInstance().stateBundleInfoManager.Retrieve(bundleHash);
    if (!bundle) return Log(Level::Data, L"can not found statebundle info %d", bundleHash);
    auto* character = Find<CharacterData>(serial);
    // A character at half health that gets level 3 of a bundle it already has is still at half
    // afterwards. The test and the ratios must be read before logic.StateChange, whose listener
    // calls SetStateBundle. Level 0 is an end, not a renewal, so nothing is put back.
    const bool renewed = character && level && (isCounted || character->stateBundles.contains(bundleHash));
    const float hp = renewed ? character->hpRatio : 0, mp = renewed ? character->mpRatio : 0;
    logic.StateChange(serial, *bundle, level);
    if (!renewed) return;
    character->SetHpRatio(hp); // a renewed bundle doesn't fill them again
    character->SetMpRatio(mp);
}

void ObjectTable::AcquireLicense(uint32_t serial, const StageLocation& license) {
    ChangePlayer(serial, [&](PlayerData& player) {
        if (player.AddLicense(license) && IsLocal(serial)) state.player.licenseAcquired(license);
    });
}

// The change runs before this returns, so callers can capture by reference. The signals follow
// even when the change left early, as LevelUp does for a level that isn't higher.
void ObjectTable::ChangePlayer(uint32_t serial, const std::function<void(PlayerData&)>& change) {
    auto* player = Address<PlayerData>(serial);
    if (!player) return;
    change(*player);
    if (player->announced) playerChanged(*player);
    if (IsLocal(serial)) state.player.changed();
}

void ObjectTable::Equip(const FromServer::EquipItem& m) {
    if (m.Position >= WornPlaces) throw Fail<Exception>(L"unknown equipment position %d", m.Position);
    ChangePlayer(m.PlayerSerial, [&](PlayerData& player) {
        // The former values and the former item have to be taken ahead of player.Equip, which
        // replaces what they describe.
        auto before = state.player.GetBefore();
        auto* worn = player.FindEquipped(m.Position);
        auto* former = worn ? worn->info : nullptr;
        player.Equip(DatabaseInstance().itemInfoManager.Retrieve(m.ItemHash), m.Position, m.Instance);
        equipped(m, former);
        if (!IsLocal(player.serial)) return;
        Log(Level::Trace, L"Old Status count %d", before.lines.size());
        Log(Level::Trace, L"New Status count %d", state.player.GetStatusLineValues().size());
        state.player.statusChanged(before);
    });
}

void ObjectTable::LevelUp(uint32_t serial, uint16_t level) {
    ChangePlayer(serial, [&](PlayerData& player) {
        LocalPlayerData& local = state.player;
        auto before = local.GetBefore();
        // At level 12, a message with 12 or 11 changes no level and raises no levelUp.
        if (level <= player.level) return;
        if (IsLocal(serial)) local.LeaveLevels(true, player.level, level);
        player.level = level;
        // The status is worked out from the new level before the ratios are filled. A dead player
        // gets the level, but stays without health until he is revived.
        player.StatusCalculate();
        if (!player.dead) {
            player.SetHpRatio(1);
            player.SetMpRatio(1);
        }
        if (player.announced) levelUp(player, true);
        if (IsLocal(serial)) local.statusChanged(before);
    });
}

void ObjectTable::PvpLevelUp(uint32_t serial, uint16_t pvpLevel) {
    ChangePlayer(serial, [&](PlayerData& player) {
        LocalPlayerData& local = state.player;
        if (pvpLevel <= player.pvpLevel) return;
        // LeaveLevels needs the former level, so it comes before the assignment. Unlike LevelUp,
        // this leaves status and health alone.
        if (IsLocal(serial)) local.LeaveLevels(false, player.pvpLevel, pvpLevel);
        player.pvpLevel = pvpLevel;
        if (player.announced) levelUp(player, false);
    });
}

void ObjectTable::PlayerDead(uint32_t serial, bool dead, uint32_t killer) {
    ChangePlayer(serial, [&](PlayerData& player) {
        // Health is gone before died is raised. The killer isn't named as the attacker of this
        // hit; died carries him.
        if (dead) StatusChanged(player, 0, 0, 0, Hit::NoNumber, 0);
        player.dead = dead;
        if (player.announced) dead ? died(player, killer) : revived(player);
    });
}

void ObjectTable::SetPlayerGuild(uint32_t serial, std::optional<KeskGuildInfo> guild) {
    auto* player = FindPlayer(serial); // not Address: a guild needs no figure
    if (!player) return;
    player->guild = std::move(guild);
    if (player->announced) playerChanged(*player);
    if (IsLocal(serial)) state.player.changed();
}

void ObjectTable::SetTeam(uint32_t serial, uint8_t team) {
    ChangePlayer(serial, [&](PlayerData& player) { player.team = team; });
}

void ObjectTable::SetLifeCount(uint32_t serial, uint16_t lives) {
    ChangePlayer(serial, [&](PlayerData& player) { player.lives = lives; });
}

void ObjectTable::SetShopping(uint32_t serial, bool shopping) {
    ChangePlayer(serial, [&](PlayerData& player) { player.shopping = shopping; });
}

void ObjectTable::FamiliarTame(uint32_t owner, uint32_t serial) {
    NpcData* npc = FindNpc(serial);
    if (!npc) return Log(Level::Data, L"FamiliarTame Not Found Npc = %d", serial);
    // Owner 0 means none. Erasing first keeps a familiar from standing in two lists, or twice in
    // one: if owner 7 has 31 and 32 and tames 31 again, his list becomes 32, 31.
    if (npc->owner) std::erase(familiars[npc->owner], serial);
    npc->owner = owner;
    familiars[owner].push_back(serial);
    if (npc->announced) tamed(*npc);
}

}

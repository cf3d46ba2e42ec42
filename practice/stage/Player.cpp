/*
 * Joins a character, which outlasts the stage, to its actor on the stage. Changes to items, money,
 * experience and licences go into the character first and then out as messages, to this player or
 * to the whole stage. Lives, the tombstone and the topics belong to the actor alone. Introduce
 * repeats the present state to someone who comes later, so whatever is broadcast as a lasting
 * change must also be found there.
 */
#include "practice/stage/Player.h"

#include "base/Saturate.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "practice/stage/Topic.h"

namespace Kesk::Vorxen::Practice {

Player::Player(Stage& stage, Character& character, Seat seat, Net::ServerClient* connection)
    : Actor(stage, Constants::Player, Constants::GetClassHash(character.Info.ClassType),
          Constants::GetClassHash(character.Info.ClassType)),
      character(character), resident(character.Account.empty() ? FindResident(GetName()) : nullptr),
      spectator(seat.spectator), lives(seat.lives.value_or(resident && stage.IsIsland() ? 0 : stage.group.InitailLife)),
      connection(connection) {
    team = seat.team;
    // Passive items give one life more, however many there are, but not on top of lives that the
    // seat brings along.
    if (!seat.lives && stage.group.GameType == Islands && !character.GetPassiveItems().empty()) ++lives;
    const auto& general = GetData().generalInfoManager.GeneralInfos.CharacterInfos.at(character.Info.ClassType);
    radius = general.Radius;
    hpRegen.value = general.RegenHp;
    mpRegen.value = general.RegenMp;
    for (const ItemSlot& slot : character.Describe().Equipments)
        if (const auto* item = GetData().itemInfoManager.Retrieve(slot.Id))
            Info::Wear(worn, {item, slot.Position.Position, slot.Instance}, [](bool, bool) {});
    status = Calculate();
}

Player::~Player() { topics.clear(); } // before the parser that they are bound to

Account& Player::GetAccount() const { return stage.realm.characters.GetAccount(character.Account); }

void Player::Tell(std::vector<std::byte> frame) {
    // A resident's answer waits like a person's would. The frame moves into the timer, since it
    // must outlive this call.
    if (resident) timers.After(Resident::Delay, [this, frame = std::move(frame)] { answers.Parse(frame); });
    else answers.Parse(frame);
}

bool Player::Give(uint32_t item, uint32_t count, int64_t instance) {
    auto filled = character.Items.Add(item, count, instance);
    for (const ItemSlot& slot : filled) Give(slot);
    return !filled.empty();
}

void Player::Give(const ItemSlot& slot) {
    if (ItemSlot* held = character.Items.Find(slot.Position)) {
        // An item of the same kind goes through Alter while the old slot is still there to
        // compare. The slot is then replaced, not added to: its Stacked is the new total.
        if (held->Id == slot.Id) character.Alter(*held, slot.Instance);
        *held = slot;
    } else character.Items.Put(slot);
    Send(FromServer::AcquireItem{.itemid = slot.Id,
        .bag = slot.Position.Bag,
        .pos = slot.Position.Position,
        .StackedCount = slot.Stacked,
        .Instance = slot.Instance});
}

bool Player::Take(ItemPosition place, uint32_t count) {
    if (!character.Items.Take(place, count)) return false;
    const ItemSlot* left = character.Items.Find(place);
    Send(FromServer::DropItem{.bag = place.Bag,
        .pos = place.Position,
        .DroppedCount = uint8_t(count),
        .StackedCount = left ? left->Stacked : uint8_t()});
    return true;
}

bool Player::TakeItems(uint32_t item, uint32_t count) {
    // Checked beforehand, so that either everything is taken or nothing, and the loop doesn't run
    // out of slots.
    if (character.Items.Count(item) < count) return false;
    while (count) {
        const ItemSlot* slot = character.Items.FindItem(item);
        // For 12 pieces and a first stack of 10, this takes 10 and then 2 from the next.
        uint32_t taken = std::min<uint32_t>(count, slot->Stacked);
        Take(slot->Position, taken);
        count -= taken;
    }
    return true;
}

void Player::ShowWorn(ItemPosition place) {
    if (place.Bag != Bags::Worn) return;
    ItemSlot* slot = character.Items.Find(place);
    const auto* item = slot ? GetData().itemInfoManager.Retrieve(slot->Id) : nullptr;
    // Bound first, so that the broadcast carries the slot as BindWorn leaves it. An empty slot is
    // sent as item 0 and takes the piece off.
    if (slot) character.BindWorn(*slot);
    stage.Broadcast(FromServer::EquipItem{.PlayerSerial = serial,
        .ItemHash = slot ? slot->Id : 0,
        .Position = place.Position,
        .Instance = slot ? slot->Instance : 0});
    Info::Wear(worn, {item, place.Position, slot ? slot->Instance : 0},
        [this](bool fillHp, bool fillMp) { Recalculate(fillHp, fillMp); });
}

void Player::Gain(uint32_t experience, bool isReward) {
    if (resident || !experience) return;
    const auto& table = GetData().statusInfoManager.ExpTable.at(1);
    TeamMember& info = character.Info;
    Send(FromServer::XpGain{isReward, int32_t(experience), 0});
    info.Exp += experience;
    uint16_t before = info.Level;
    // Exp counts within the level. If level 3 needs 100, then 130 makes level 4 with 30 left, and
    // a large gain may pass several levels. The price must be subtracted before the level rises,
    // because the level is the index.
    while (info.Level < table.size() && info.Exp >= table[info.Level - 1]) {
        info.Exp -= table[info.Level - 1];
        stage.Broadcast(FromServer::LevelUp{serial, ++info.Level, true});
    }
    // At the highest level there is nothing to buy, so Exp stops at the last entry.
    if (info.Level >= table.size()) info.Exp = std::min(info.Exp, table.back());
    if (info.Level == before) return;
    Send(FromServer::SkillPoint{character.SkillPoints = SaturatedSum(character.SkillPoints, info.Level - before)});
    Recalculate();
    // A new level fills health and mana, which needs the maxima from Recalculate.
    Change(status.maxHp, status.maxMp, nullptr, 0, NoNumber);
}

// There is no message for the money alone.
void Player::Pay(uint32_t money) {
    character.Money = SaturatedSum(character.Money, money);
    SendNumbers();
}

void Player::SendNumbers() {
    const TeamMember& info = character.Info;
    Send(FromServer::CharacterInfo{.classtype = uint32_t(info.ClassType),
        .level = info.Level,
        .xp = info.Exp,
        .pvpLevel = info.PvpLevel,
        .pvpXp = info.PvpExp,
        .money = character.Money,
        .life = lives,
        .skillpoint = character.SkillPoints,
        .IsSpectator = spectator});
}

bool Player::AddLicense(StageLocation license) {
    bool isNew = character.AddLicense(license);
    if (isNew) stage.Broadcast(FromServer::AcquireLicense{serial, license});
    return isNew;
}

void Player::Refuse(int32_t error) { Send(FromServer::Error{error}); }

void Player::Revive(uint16_t spareLives) {
    // Callers may pass anyone, as Mission does at its end. They also decide the price: the lives
    // are set here, not counted down.
    if (IsAlive()) return;
    // Shares of the maximum, so 1 is full.
    hp = mp = 1;
    lives = spareLives;
    gaveUp = false;
    safeUntil = timers.GetTime() + (stage.IsIsland() ? 4 : 2); // time to get up among the enemies
    stage.Broadcast(FromServer::Revive{.playerserial = serial, .hp = hp, .mp = mp, .life = lives});
    RemoveTombstone();
    Act(L"Revive");
}

void Player::LeaveTombstone() {
    // The message itself is kept, so that Introduce can send it again and RemoveTombstone knows
    // its serial.
    tombstone = {stage.MakeSerial(), 0, Constants::Tombstone, position, direction};
    stage.Broadcast(*tombstone);
}

void Player::RemoveTombstone() {
    if (tombstone) stage.Broadcast(FromServer::DestroyObject{tombstone->objectserial, Constants::Tombstone});
    tombstone.reset();
}

void Player::Transfer(std::shared_ptr<Stage> target, Seat seat) {
    // Admit comes first, because the client is sent off with the key that it returns.
    std::wstring key = stage.realm.Admit({character.Account, GetName(), std::move(target), seat});
    Send(FromServer::StageMove{"127.0.0.1", stage.realm.GetStagePort(), StringUtil::ToNarrow(key)});
}

void Player::Introduce(Player& to) const {
    const TeamMember info = character.Describe();
    FromServer::CreatePlayer player{.playerserial = serial,
        .classtype = uint32_t(info.ClassType),
        .charactername = info.CharacterName,
        .level = info.Level,
        .pvpLevel = info.PvpLevel,
        .position = position,
        .direction = direction,
        .hp = hp,
        .team = team,
        .stageLicenses = info.Licenses,
        .lives = uint8_t(lives)};
    for (const ItemSlot& slot : info.Equipments)
        player.Equipments.push_back({slot.Position.Position, slot.Id, slot.Instance});
    player.PassiveItems = character.GetPassiveItems();
    for (const Bundle& bundle : bundles) player.stateflags.push_back({bundle.info->name.hash, 1});
    to.Send(player);
    // Follows the creation, as the client must know the serial before it can be told of the death.
    if (!IsAlive()) to.Send(FromServer::PlayerDied{serial, 0});
    Actor::Introduce(to);
    if (tombstone) to.Send(*tombstone);
    for (const auto& topic : topics) topic->Introduce(to);
}

void Player::Step(float seconds) {
    // Stops an occupied player who is still moving, before the actor's own step could carry him
    // on.
    if (occupied && IsFree() && GetAction()->classType != Info::ActionInfo::STAND && IsAlive()) Steer({});
    Actor::Step(seconds);
    if (!entered) return;
    for (const auto& topic : topics) topic->Step(seconds);
}

Actor::Status Player::Calculate() const {
    // The clamp is for the lookup only and leaves the character's level as it is.
    const auto& row = *GetData().statusInfoManager.GetStat(std::clamp<int>(character.Info.Level, 1, 99), kind);
    return Summarize(Info::CalculatePlayerStatus(row, worn, GetBundleInfos()));
}

void Player::Begin(const Info::ActionInfo::State& state) {
    // Unlike Step, this doesn't wait until the player has entered.
    for (const auto& topic : topics) topic->StateBegan(state);
}

}

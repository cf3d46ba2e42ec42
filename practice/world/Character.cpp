/*
 * Makes new characters and keeps their licences, gear and quick slots in step. MakeVeteran starts
 * from MakeCharacter and then adds licences, skills, armour and stock, binding the worn pieces
 * only after they are all in place. Items holds worn and carried pieces alike, and a quick slot
 * names its item by id and instance, so a change of instance goes through Alter.
 */
#include "practice/world/Character.h"

#include "Info/Enchant/Enchant.h"
#include "practice/world/World.h"

namespace Kesk::Vorxen::Practice {

// By class: the first and the best.
constexpr std::pair<const wchar_t*, const wchar_t*> Weapons[] = {{L"IronSword", L"LanternSword"},
    {L"IronHammer", L"LanternHammer"}, {L"OakBow", L"LanternBow"}, {L"OakStaff", L"LanternStaff"}, {},
    {L"IronSpear", L"LanternSpear"}, {L"BronzeCannon", L"LanternCannon"}};

// In the order of their places.
constexpr const wchar_t* HarbourArmour[] = {
    L"HarbourCoat", L"HarbourTrousers", L"HarbourGloves", L"HarbourBoots", L"HarbourHat"};
constexpr const wchar_t* LanternArmour[] = {
    L"LanternCuirass", L"LanternGreaves", L"LanternGloves", L"LanternBoots", L"LanternHelm"};

TeamMember Character::Describe() const {
    TeamMember info = Info;
    for (const ItemSlot& slot : Items.slots)
        if (slot.Position.Bag == Bags::Worn) info.Equipments.push_back(slot);
    return info;
}

std::vector<uint32_t> Character::GetPassiveItems() const {
    std::vector<uint32_t> found;
    for (const ItemSlot& slot : Items.slots)
        if (auto* item = GetData().itemInfoManager.Retrieve(slot.Id);
            item && item->Attributes[Info::ItemInfo::Attribute::PASSIVE])
            found.push_back(slot.Id);
    return found;
}

// A licence covers its own level and those below: level 3 opens stages 0 to 3 of its group.
bool Character::HasLicense(StageLocation stage) const {
    return std::ranges::any_of(Info.Licenses,
        [&](StageLocation held) { return held.StageGroupHash == stage.StageGroupHash && held.Level >= stage.Level; });
}

// Raises the entry of a group instead of adding a second one. With level 2 held, 3 replaces it,
// while 1 or 2 changes nothing and returns false.
bool Character::AddLicense(StageLocation license) {
    auto held = std::ranges::find(Info.Licenses, license.StageGroupHash, &StageLocation::StageGroupHash);
    if (held == Info.Licenses.end()) Info.Licenses.push_back(license);
    else if (held->Level < license.Level) *held = license;
    else return false;
    return true;
}

Bags Account::MakeCashStorage() {
    Bags storage{StoragePageSize};
    for (int page = 0; page < StoragePages; ++page) storage.open.push_back({page, DateTime::Infinite});
    return storage;
}

// The year has 11 bits from bit 38 (up to 2047), the day 5 bits from 49, and the month starts at
// 54, so they don't overlap. Each is widened first, as such shifts exceed 32 bits.
int64_t StampCalendar(DateTime::Date day) {
    return int64_t(day.Year) << 38 | int64_t(day.Day) << 49 | int64_t(day.Month) << 54;
}

void Character::Alter(ItemSlot& piece, int64_t instance) {
    // A copy, since the comparisons below need the old instance after the piece has lost it.
    const ItemSlot was = piece;
    piece.Instance = instance;
    auto isAlike = [&](const auto& slot) { return slot.Id == was.Id && slot.Instance == was.Instance; };
    // By position, so that the first of several equal quick slots follows the piece.
    std::ranges::sort(QuickSlots, {}, &QuickSlot::Pos);
    for (QuickSlot& slot : QuickSlots) {
        if (!isAlike(slot)) continue;
        slot.Instance = instance;
        // Another piece with the old instance remains, so the other quick slots stay with that
        // one. With two equal swords on quick slots 1 and 4, only 1 changes; with a single sword
        // both do.
        if (std::ranges::any_of(Items.slots, isAlike)) break;
    }
}

void Character::BindWorn(ItemSlot& slot) {
    const auto* item = GetData().itemInfoManager.Retrieve(slot.Id);
    if (!item || !Database::Enchant::IsEnchantable(*item) || item->Attributes[Info::ItemInfo::Attribute::TRADEAFTERUSE])
        return;
    Database::Enchant::EnchantBitfields bits = slot.Instance;
    bits.SetBound();
    Alter(slot, int64_t(bits.value));
}

// The class at index 4 has no weapons; its null names end here.
static void Arm(Character& character, const wchar_t* weapon) {
    if (weapon) character.Items.Put({Hash(weapon), {Bags::Worn, Bags::WeaponPlace}});
}

Character MakeCharacter(const std::wstring& account, const std::wstring& name, int32_t classType) {
    Character character{account,
        {.CharacterName = name, .VirtualIdCode = Hash(name), .ClassType = classType, .Level = 1, .PvpLevel = 1}};
    character.AddLicense({Hash(IslandGroup), 0});
    for (auto& [hash, group] : GetData().stageGroupManager.StageGroups)
        if (group.GameType & (DeathMatch | BattleGround)) character.AddLicense({hash, 0});
    Arm(character, Weapons[classType].first);
    character.Items.Add(Hash(Potion), 5);
    character.QuickSlots = {{Hash(Potion)}};
    return character;
}

Character MakeVeteran(const std::wstring& account, const std::wstring& name, int32_t classType, uint16_t level) {
    using Info::ItemInfo;
    Character character = MakeCharacter(account, name, classType);
    character.Info.Level = level;
    character.Money = 500'000;
    // Levels count from 0: a group of five stages gives level 4, which replaces the level 0 from
    // MakeCharacter.
    for (auto& [hash, group] : GetData().stageGroupManager.StageGroups)
        if (group.GameType != TownSquare) character.AddLicense({hash, uint16_t(group.Stages.size() - 1)});

    // The first level of each skill, with points left for the others.
    character.SkillPoints = level - 1;
    for (const auto& group : GetData().skillInfoManager.GetSkillGroupList(Constants::GetClassStr(classType))) {
        // Each group learned costs one point, so level 20 can learn 19. Groups whose first level
        // asks for more than the character's level cost nothing.
        if (!character.SkillPoints || group.Skills.empty() || group.Skills[0].Info->Level > level) continue;
        --character.SkillPoints;
        character.Skills[group.Name.hash] = 1;
        // The potion is already in the list, so the first active skill gets position 1.
        if (group.Category.text != L"passive")
            character.QuickSlots.push_back({group.Name.hash, true, uint8_t(character.QuickSlots.size())});
    }

    Arm(character, Weapons[classType].second);
    // The index in the array is the place where the piece is worn. Level 9 still gets the harbour
    // set, level 10 the lantern one.
    for (uint8_t place = 0; const wchar_t* piece : level < 10 ? HarbourArmour : LanternArmour)
        character.Items.Put({Hash(piece), {Bags::Worn, place++}});
    // Alter changes instances in place and adds no slots, so this loop can run over the same list.
    for (ItemSlot& slot : character.Items.slots)
        if (slot.Position.Bag == Bags::Worn) character.BindWorn(slot);
    for (int bag = 2; bag <= BagCount; ++bag) character.Items.open.push_back({bag, DateTime::Infinite});
    if (Weapons[classType].first) character.Items.Add(Hash(Weapons[classType].first));
    for (auto& [hash, item] : GetData().itemInfoManager.Items)
        if (item.ItemType != ItemInfo::Equipment && item.ItemType != ItemInfo::Quest &&
            !item.Attributes[ItemInfo::Attribute::PASSIVE] && !OpensByItself(hash))
            character.Items.Add(hash, std::clamp(item.MaxCnt, 1, 20));
    if (ItemSlot* calendar = character.Items.FindItem(Hash(L"LanternCalendar")))
        calendar->Instance = StampCalendar(DateTime::Now().date);
    return character;
}

}

#pragma once

#include "net/protocol/PlayerRecords.h"
#include "practice/world/Bags.h"

namespace Kesk::Vorxen::Practice {

struct Character {
    static constexpr auto TypeName = L"Character";
    std::wstring Account; // none for a resident
    TeamMember Info;      // without its Equipments
    uint32_t Money = 1000;
    Bags Items{BagSize, {{1, DateTime::Infinite}}}, Bank{BankBagSize, {{0, DateTime::Infinite}}};
    std::vector<QuickSlot> QuickSlots;
    std::map<uint32_t, uint16_t> Skills; // levels by group
    uint16_t SkillPoints = 0;
    std::vector<Quest> Quests;
    std::map<uint32_t, uint32_t> CompletedQuests; // how often
    std::vector<std::wstring> Friends, Blocked;
    uint32_t Wins = 0, Losses = 0;
    bool KnowsSecrets = false; // the player has been told what they are

    void Fields(auto& f) {
        f(L"Account", Account);
        f(L"Info", Info);
        f(L"Money", Money);
        f(L"Items", Items.slots);
        f.Optional(L"Bags", Items.open);
        f.Optional(L"Bank", Bank.slots);
        f.Optional(L"BankBags", Bank.open);
        f(L"QuickSlots", QuickSlots);
        f.Optional(L"Skills", Skills);
        f.Optional(L"SkillPoints", SkillPoints);
        f.Optional(L"Quests", Quests);
        f.Optional(L"CompletedQuests", CompletedQuests);
        f.Optional(L"Friends", Friends);
        f.Optional(L"Blocked", Blocked);
        f.Optional(L"Wins", Wins);
        f.Optional(L"Losses", Losses);
        f.Optional(L"KnowsSecrets", KnowsSecrets);
    }

    // With what it wears now.
    TeamMember Describe() const;

    // Those in the bags. In our data each gives one life more on the islands.
    std::vector<uint32_t> GetPassiveItems() const;

    bool HasLicense(StageLocation stage) const;

    // Gives a piece of his another instance. Its quick slot keeps to it, as the client's does.
    void Alter(ItemSlot& piece, int64_t instance);

    // Sets the bit that binds a piece when it is first worn.
    void BindWorn(ItemSlot& slot);

    // False when the character has one as high already.
    bool AddLicense(StageLocation license);
};

// What the characters of an account share.
struct Account {
    static constexpr auto TypeName = L"Account";
    int32_t CharacterSlots = 8;
    std::vector<int32_t> CharacterLicenses; // classes
    std::vector<CashItem> Purchases, Presents;
    Bags CashStorage = MakeCashStorage();

    void Fields(auto& f) {
        f(L"CharacterSlots", CharacterSlots);
        f(L"CharacterLicenses", CharacterLicenses);
        f(L"Purchases", Purchases);
        f(L"Presents", Presents);
        f(L"CashStorage", CashStorage.slots);
    }

private:
    static Bags MakeCashStorage();
};

// The instance of a calendar that has bought its present on that day.
int64_t StampCalendar(DateTime::Date day);

// A character as it begins.
Character MakeCharacter(const std::wstring& account, const std::wstring& name, int32_t classType);

// A far advanced character: every licence, bag and skill of its level, the best weapon and armour, money, and one of
// each rare item.
Character MakeVeteran(const std::wstring& account, const std::wstring& name, int32_t classType, uint16_t level);

}

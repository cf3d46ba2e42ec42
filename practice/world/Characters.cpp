/*
 * Holds all characters, accounts and guilds in memory and mirrors them to one file. The
 * constructor loads the three parts, rebuilds the residents and makes sure that there is a first
 * guild, on which GetAccount relies. Callers get pointers into the maps and change the records
 * directly; the changes reach the file at the next Save, which Create and Delete call themselves
 * but GetAccount doesn't.
 */
#include "practice/world/Characters.h"

#include "base/Find.h"
#include "base/serializer/RecordFile.h"
#include "base/serializer/XmlStream.h"
#include "practice/world/Residents.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

// The loads read path, so it must stay declared before kept.
Characters::Characters(std::wstring file)
    : path(std::move(file)), kept{Serializer::LoadRecord<decltype(kept.Characters)>(path, L"Characters"),
                                 Serializer::LoadRecord<decltype(kept.Accounts)>(path, L"Accounts"),
                                 Serializer::LoadRecord<decltype(kept.Guilds)>(path, L"Guilds")} {
    // Residents begin afresh, but remember their friends.
    for (const Resident& resident : Residents) {
        Character fresh = MakeVeteran(L"", resident.name, resident.classType, resident.level);
        // Makes an empty entry on the first start. The friends must be moved out before the whole
        // record is overwritten.
        Character& known = kept.Characters[resident.name];
        fresh.Friends = std::move(known.Friends);
        known = std::move(fresh);
    }
    if (!kept.Guilds.empty()) return;
    kept.Guilds = {MakeGuild(1, L"Lanterns", Tova.name, Locale::LocalizeText(L"$Practice.Tova.Guild$"))};
    kept.Guilds[0].Info.GuildLevel = 3;
}

// What every account finds waiting. A purchase is named after its first package when it is listed.
static void StockCashItems(Account& account) {
    auto pack = [](const wchar_t* item, uint16_t count = 1, uint16_t days = 0) {
        return ItemPackage{StringUtil::Hash(item), count, days, {}};
    };
    // The counter lives in the lambda, and braces evaluate from left to right: the purchases get 1
    // to 6 with 101 to 106, the present 7 with 107. Each order needs at least one package.
    auto order = [number = 0](std::vector<ItemPackage> packages) mutable {
        ++number;
        return CashItem{number, 100 + number, 1, packages.front().ItemHash, {}, packages};
    };
    account.Purchases = {order({pack(L"FoxHood"), pack(L"FestivalRobe")}),
        order({pack(L"TravelBag"), pack(L"Strongbox")}), order({pack(L"MarketPermit", 1, 30)}),
        order({pack(L"Megaphone", 5)}), order({pack(L"LanternCalendar")}),
        order({pack(L"ForgetfulTea", 3), pack(L"OblivionTea"), pack(L"HeroPermit")})};
    account.Presents = {order({pack(L"LanternCharm")})};
}

Account& Characters::GetAccount(const std::wstring& account) {
    auto [place, isNew] = kept.Accounts.try_emplace(account);
    if (isNew) StockCashItems(place->second);
    // Happens once, when the account is new. try_emplace leaves a character alone that already has
    // one of the names, and classType still counts on, so the later names keep their class.
    if (isNew && account == VeteranAccount) {
        place->second.CharacterLicenses = {Constants::SlimeCharacter};
        for (int32_t classType = 0; const wchar_t* name : Veterans)
            kept.Characters.try_emplace(name, MakeVeteran(account, name, classType++, 20));
        if (!FindGuild(Veterans[0])) kept.Guilds[0].Members[Veterans[0]] = {.Grade = 1};
    }
    return place->second;
}

std::vector<TeamMember> Characters::List(const std::wstring& account) const {
    std::vector<TeamMember> list;
    for (auto& [name, character] : kept.Characters)
        if (character.Account == account) list.push_back(character.Describe());
    return list;
}

// The map sorts by exact spelling, so a search that ignores capitals has to go through all names.
Character* Characters::Find(const std::wstring& name) {
    auto found = std::ranges::find_if(
        kept.Characters, [&](const auto& known) { return StringUtil::EqualNoCase(known.first, name); });
    return found == kept.Characters.end() ? nullptr : &found->second;
}

// Residents have an empty account, so an empty one must not match.
Character* Characters::Find(const std::wstring& account, const std::wstring& name) {
    Character* character = Find(name);
    return character && !account.empty() && character->Account == account ? character : nullptr;
}

Character* Characters::Create(const std::wstring& account, const std::wstring& name, int32_t classType) {
    if (Find(name)) return nullptr;
    Character& character = kept.Characters[name] = MakeCharacter(account, name, classType);
    Save();
    return &character;
}

void Characters::Delete(const std::wstring& name) {
    // Extracting the node keeps the character at its address, so pointers from Find stay valid
    // until this object ends.
    deleted.push_back(kept.Characters.extract(name));
    Save();
}

// Needs the exact spelling. The pointer leads into a vector and is lost when guilds are added or
// removed.
Guild* Characters::FindGuild(const std::wstring& member) {
    auto found = std::ranges::find_if(kept.Guilds, [&](const Guild& guild) { return guild.Members.contains(member); });
    return found == kept.Guilds.end() ? nullptr : &*found;
}

void Characters::Save() {
    Serializer::XmlStreamWriter f;
    f.Write(L"Characters", kept.Characters);
    f.Write(L"Accounts", kept.Accounts);
    f.Write(L"Guilds", kept.Guilds);
    std::string text = f.Text();
    if (saved == text) return;
    saved = std::move(text);
    FileIO::KeepUserFile(path, saved);
}

bool Characters::IsSoundName(std::wstring_view name) {
    constexpr size_t Longest = 32;
    // Refuses control characters and everything from 0xD800 up, thus also surrogates, the halves
    // of characters beyond 16 bits. A space passes, a tab doesn't.
    auto isOdd = [](wchar_t unit) { return unit < L' ' || (unit >= 0x7F && unit < 0xA0) || unit >= 0xD800; };
    return !name.empty() && name.size() <= Longest && std::ranges::none_of(name, isOdd);
}

}

/*
 * Keeps the characters of all accounts in one map by name, which the constructor reads from the
 * file. Create, Delete and Store change the map and write the whole file again through Save. Since
 * the name alone is the key, two accounts can't have characters of the same name.
 */
#include "practice/server/Characters.h"

#include "base/Find.h"
#include "base/serializer/RecordFile.h"
#include "practice/server/World.h"

#include <algorithm>
#include <iterator>

namespace Kesk::Vorxen::Practice {

TeamMember Character::Describe() const {
    TeamMember info = Info;
    // Bag 0 is what a character wears: the weapon that Create puts at {0, 0} is added to the
    // equipment.
    std::ranges::copy_if(
        Items, std::back_inserter(info.Equipments), [](const ItemSlot& slot) { return slot.Position.Bag == 0; });
    return info;
}

// The parameter has been moved from, hence `this->path`, which is set first because the class
// declares it before `characters`.
Characters::Characters(std::wstring path)
    : path(std::move(path)), characters(Serializer::LoadRecord<decltype(characters)>(this->path, L"Characters")) {}

std::vector<TeamMember> Characters::List(const std::wstring& account) const {
    std::vector<TeamMember> list;
    for (auto& [name, character] : characters)
        if (character.Account == account) list.push_back(character.Describe());
    return list;
}

const Character* Characters::Find(const std::wstring& account, const std::wstring& name) const {
    const Character* character = Kesk::Find(characters, name);
    return character && character->Account == account ? character : nullptr;
}

const Character* Characters::Create(const std::wstring& account, const std::wstring& name, int32_t classType) {
    auto [place, isNew] = characters.try_emplace(name);
    if (!isNew) return nullptr;
    Character& character = place->second;
    character.Account = account;
    character.Info = {.CharacterName = name,
        .VirtualIdCode = StringUtil::Hash(name),
        .ClassType = classType,
        .Level = 1,
        .PvpLevel = 1};
    for (const wchar_t* group : Licenses) character.Info.Licenses.push_back({StringUtil::Hash(group), LicenseLevel});
    // classType must be a valid index into Weapons.
    character.Items = {{StringUtil::Hash(Weapons[classType]), {0, 0}}, {StringUtil::Hash(Potion), {1, 0}, 5}};
    Save();
    // The pointer holds until the character is deleted, as a map doesn't move its elements.
    return &character;
}

void Characters::Delete(const std::wstring& name) {
    characters.erase(name);
    Save();
}

void Characters::Store(const Character& character) {
    Character* known = Kesk::Find(characters, character.Info.CharacterName);
    if (!known) return;
    *known = character;
    Save();
}

void Characters::Save() const {
    Serializer::SaveRecords(path, [&](Stream& f) { f.Write(L"Characters", characters); });
}

}

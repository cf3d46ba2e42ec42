#pragma once

#include "net/protocol/PlayerRecords.h"

namespace Kesk::Vorxen::Practice {

struct Character {
    static constexpr auto TypeName = L"Character";
    std::wstring Account;
    TeamMember Info;
    std::vector<ItemSlot> Items;
    std::vector<QuickSlot> QuickSlots;
    uint32_t Money = 1000;

    void Fields(auto& f) {
        f(L"Account", Account);
        f(L"Info", Info);
        f(L"Items", Items);
        f(L"QuickSlots", QuickSlots);
        f(L"Money", Money);
    }

    // With what it wears now.
    TeamMember Describe() const;
};

// All characters of all accounts, kept in a file.
class Characters {
public:
    explicit Characters(std::wstring path);

    std::vector<TeamMember> List(const std::wstring& account) const;

    // Null when the account has no such character.
    const Character* Find(const std::wstring& account, const std::wstring& name) const;

    // Null when the name is taken.
    const Character* Create(const std::wstring& account, const std::wstring& name, int32_t classType);
    void Delete(const std::wstring& name);

    // Keeps what has become of a character, if it still exists.
    void Store(const Character& character);

private:
    void Save() const;

    const std::wstring path;
    std::map<std::wstring, Character> characters; // by name
};

}

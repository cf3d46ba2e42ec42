#pragma once

#include "practice/world/Character.h"
#include "practice/world/Guild.h"

namespace Kesk::Vorxen::Practice {

// This account begins with a far advanced character of each class.
constexpr const wchar_t* VeteranAccount = L"veteran";
constexpr const wchar_t* Veterans[] = {
    L"Aldric", L"Borga", L"Cerys", L"Dunya", L"Emmo", L"Fenna", L"Gisli"}; // by class

// All accounts, guilds and characters, the residents among them, kept in a file. Whoever plays a character changes it
// in place; it stays in memory even when it is deleted meanwhile.
class Characters {
public:
    explicit Characters(std::wstring path);

    // Opens it at the first call.
    Account& GetAccount(const std::wstring& account);

    std::vector<TeamMember> List(const std::wstring& account) const;
    const std::map<std::wstring, Character>& GetAll() const { return kept.Characters; }

    // Whatever the capitals; null when there is no such character, or none of this account.
    Character* Find(const std::wstring& name);
    Character* Find(const std::wstring& account, const std::wstring& name);

    // Null when the name is taken.
    Character* Create(const std::wstring& account, const std::wstring& name, int32_t classType);
    void Delete(const std::wstring& name);

    // By their ids. The first one is Tova's, and never ends.
    std::vector<Guild>& GetGuilds() { return kept.Guilds; }
    Guild* FindGuild(const std::wstring& member);

    // Writes what has changed since the last time. A failure is logged, and the game goes on.
    void Save();

    // Whether a name of an account or a character can be kept and sent.
    static bool IsSoundName(std::wstring_view name);

private:
    struct Kept {
        std::map<std::wstring, Character> Characters;
        std::map<std::wstring, Account> Accounts;
        std::vector<Guild> Guilds;
    };

    const std::wstring path;
    Kept kept;
    std::string saved;
    std::vector<decltype(Kept::Characters)::node_type> deleted;
};

}

/*
 * Defines the lobby messages for listing, choosing, creating and deleting characters. Requests and
 * answers live in separate namespaces, and an answer mostly shares the name of its request. That
 * is possible because ids have to be unique only within one direction. Answers report their
 * outcome in Result, and some add the character concerned, by name or as a full record.
 */
#pragma once

#include "net/protocol/PlayerRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Lobby::ToServer {

struct UpdateCharacter {
    static constexpr auto TypeName = L"UpdateCharacter";
    /* There is nothing to pass on, but the empty method lets the message be visited like the
       others. */
    void Fields(auto&) {}
};

struct SelectCharacter {
    static constexpr auto TypeName = L"SelectCharacter";
    std::wstring Name;

    void Fields(auto& f) { f(L"Name", Name); }
};

struct DeselectCharacter {
    static constexpr auto TypeName = L"DeselectCharacter";
    void Fields(auto&) {}
};

struct CreateCharacter {
    static constexpr auto TypeName = L"CreateCharacter";
    std::wstring Name;
    /* Has the same type as TeamMember::ClassType, the member that describes a finished character. */
    int32_t ClassType = 0;

    void Fields(auto& f) {
        f(L"Name", Name);
        f(L"ClassType", ClassType);
    }
};

struct DeleteCharacter {
    static constexpr auto TypeName = L"DeleteCharacter";
    std::wstring Name;

    void Fields(auto& f) { f(L"Name", Name); }
};

}

namespace Kesk::Vorxen::Net::Protocol::Lobby::FromServer {

struct CharacterSlots {
    static constexpr auto TypeName = L"CharacterSlots";
    int32_t NumberOfSlots = 0;
    /* Plain numbers, unlike TeamMember::Licenses, which holds stage locations. */
    std::vector<int32_t> CharacterLicenses;

    void Fields(auto& f) {
        f(L"NumberOfSlots", NumberOfSlots);
        f(L"CharacterLicenses", CharacterLicenses);
    }
};

struct ListCharacter {
    static constexpr auto TypeName = L"ListCharacter";
    std::vector<TeamMember> Characters;

    void Fields(auto& f) { f(L"Characters", Characters); }
};

struct UpdateCharacter {
    static constexpr auto TypeName = L"UpdateCharacter";
    int32_t Result = 0;
    /* A full record, whose name stays empty unless a visitor fills it. */
    TeamMember RecentInfo;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"RecentInfo", RecentInfo);
    }
};

struct SelectCharacter {
    /* Counts from 1, so Blocked is 2 and the default Result of 0 is no refusal. */
    enum Refusal : int32_t { NoCharacter = 1, Blocked };

    static constexpr auto TypeName = L"SelectCharacter";
    int32_t Result = 0;
    std::wstring SelectedCharacter;
    int32_t CharacterStates = 0;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"SelectedCharacter", SelectedCharacter);
        f(L"CharacterStates", CharacterStates);
    }
};

struct DeselectCharacter {
    static constexpr auto TypeName = L"DeselectCharacter";
    int32_t Result = 0;

    void Fields(auto& f) { f(L"Result", Result); }
};

struct CreateCharacter {
    /* NameBuried is 2 and NameNotAllowed 3. Inserting a value before them would shift these
       numbers, which have to match what arrives in Result. */
    enum Refusal : int32_t { NameTaken = 1, NameBuried, NameNotAllowed };

    static constexpr auto TypeName = L"CreateCharacter";
    int32_t Result = 0;
    TeamMember CharacterInfo;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"CharacterInfo", CharacterInfo);
    }
};

struct DeleteCharacter {
    /* The first three run from 1 to 3, and NoResponse stands apart at 255. Result is a plain
       integer, so other numbers can occur and need a default case. */
    enum Refusal : int32_t { NoCharacter = 1, GuildMaster, GuildMember, NoResponse = 255 };

    static constexpr auto TypeName = L"DeleteCharacter";
    int32_t Result = 0;
    /* Names the character as text, as the request does, so the answer can be matched to an entry
       of the list by CharacterName. */
    std::wstring DeletedCharacter;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"DeletedCharacter", DeletedCharacter);
    }
};

}

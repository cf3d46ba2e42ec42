/*
 * Chat, party, voting and minimap messages. A client sends what it wants without saying who it is,
 * and the server's counterpart adds the player's serial or, for a spectator, the name. Invite has
 * the same layout in both directions, so the server's namespace takes over the client's type. A
 * vote goes from RequestVoting through VoteStart and VoteOn to VoteResult, with Vote as a single
 * player's answer.
 */
#pragma once

#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer {

struct Chat {
    static constexpr auto TypeName = L"Chat";
    int32_t chattype = 0;
    std::wstring message;

    void Fields(auto& f) {
        f(L"chattype", chattype);
        f(L"message", message);
    }
};

struct Voice {
    static constexpr auto TypeName = L"Voice";
    // Sends the number of a message instead of its text, and both fields have 16 bits, unlike the
    // 32-bit chattype in Chat.
    uint16_t chattype = 0, messageid = 0;

    void Fields(auto& f) {
        f(L"chattype", chattype);
        f(L"messageid", messageid);
    }
};

struct Invite {
    static constexpr auto TypeName = L"Invite";
    uint32_t playerserial = 0;

    void Fields(auto& f) { f(L"playerserial", playerserial); }
};

struct Accept {
    static constexpr auto TypeName = L"Accept";
    // Carries the player's answer. The server's Accept has no such field and only names a player.
    uint16_t result = 0;

    void Fields(auto& f) { f(L"result", result); }
};

struct Leave {
    static constexpr auto TypeName = L"Leave";
    void Fields(auto&) {}
};

struct RequestVoting {
    // Counts on from 4, so JoinStage is 6, MissionClear 7 and Rematch 8. Kick is set to 10 and
    // leaves 9 unused.
    enum Kind : int32_t { ChangeStage = 4, CreateStage, JoinStage, MissionClear, Rematch, Kick = 10 };

    static constexpr auto TypeName = L"RequestVoting";
    int32_t type = 0;
    StageLocation targetStage;
    std::wstring charName; // who is to be kicked, or the password of a new room

    // Compares all three members, so two requests are equal only if type, stage and name agree. It
    // works only while StageLocation can be compared with == too.
    bool operator==(const RequestVoting&) const = default;

    // Visits targetStage and charName for every type, so a vote that needs neither still carries
    // them, empty or at their defaults.
    void Fields(auto& f) {
        f(L"type", type);
        f(L"targetStage", targetStage);
        f(L"charName", charName);
    }
};

struct Vote {
    static constexpr auto TypeName = L"Vote";
    int32_t result = 0;

    void Fields(auto& f) { f(L"result", result); }
};

struct AddMinimapPing {
    static constexpr auto TypeName = L"AddMinimapPing";
    // A client gives only the place. The server's message of the same name adds the id and the
    // kind.
    Math::Vector3 position;

    void Fields(auto& f) { f(L"position", position); }
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct Chat {
    static constexpr auto TypeName = L"Chat";
    uint32_t playerserial = 0, chattype = 0;
    std::wstring message;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"chattype", chattype);
        f(L"message", message);
    }
};

struct SpectatorChat {
    static constexpr auto TypeName = L"SpectatorChat";
    std::wstring characterName;
    uint32_t chattype = 0;
    std::wstring message;

    void Fields(auto& f) {
        f(L"characterName", characterName);
        f(L"chattype", chattype);
        f(L"message", message);
    }
};

struct Voice {
    static constexpr auto TypeName = L"Voice";
    uint32_t playerserial = 0;
    uint16_t chattype = 0, messageid = 0;

    void Fields(auto& f) {
        f(L"playerserial", playerserial);
        f(L"chattype", chattype);
        f(L"messageid", messageid);
    }
};

using ToServer::Invite;

struct Accept {
    static constexpr auto TypeName = L"Accept";
    uint32_t playerserial = 0;

    void Fields(auto& f) { f(L"playerserial", playerserial); }
};

struct Leave {
    static constexpr auto TypeName = L"Leave";
    uint32_t playerserial = 0;

    void Fields(auto& f) { f(L"playerserial", playerserial); }
};

struct Party {
    static constexpr auto TypeName = L"Party";
    uint32_t partycode = 0;
    // The whole list of members and not a change to it, so its length is the size of the party.
    std::vector<uint32_t> playerseriallist;

    void Fields(auto& f) {
        f(L"partycode", partycode);
        f(L"playerseriallist", playerseriallist);
    }
};

// Passes on the type, stage and name of a RequestVoting, with a Serial put in front.
struct VoteStart {
    static constexpr auto TypeName = L"VoteStart";
    uint32_t Serial = 0, type = 0;
    StageLocation targetStage;
    std::wstring charName;

    void Fields(auto& f) {
        f(L"Serial", Serial);
        f(L"type", type);
        f(L"targetStage", targetStage);
        f(L"charName", charName);
    }
};

struct VoteOn {
    static constexpr auto TypeName = L"VoteOn";
    uint16_t yes = 0, no = 0;

    void Fields(auto& f) {
        f(L"yes", yes);
        f(L"no", no);
    }
};

// Laid out exactly like VoteOn. Only the TypeName tells the final count from one still running.
struct VoteResult {
    static constexpr auto TypeName = L"VoteResult";
    uint16_t yes = 0, no = 0;

    void Fields(auto& f) {
        f(L"yes", yes);
        f(L"no", no);
    }
};

struct AddMinimapPing {
    // Arrow and ArrowOnce are no marks: an arrow beside the player shows the way, all the time or once.
    enum Kind : uint32_t { Standing, Timed, InPixels, SoleMark, Mark, Arrow, ArrowOnce };

    static constexpr auto TypeName = L"AddMinimapPing";
    // Keep this number: RemoveMinimapPing names the ping by it and by nothing else.
    uint32_t pingid = 0;
    Math::Vector3 position;
    // Holds a Kind. The values run from 0 to 6, so the default of 0 is Standing and ArrowOnce is
    // 6.
    uint32_t type = 0;

    void Fields(auto& f) {
        f(L"pingid", pingid);
        f(L"position", position);
        f(L"type", type);
    }
};

struct RemoveMinimapPing {
    static constexpr auto TypeName = L"RemoveMinimapPing";
    int32_t pingid = 0;

    void Fields(auto& f) { f(L"pingid", pingid); }
};

}

/*
 * Describes guilds and their members as plain records that a serializer can walk. Each record
 * passes its members by reference, together with their names, to the visitor given to Fields, so
 * one description serves a visitor that reads them as well as one that fills them. The visitor
 * meets them in the order of those calls. A nested record, such as a grade, brings its own Fields.
 */
#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Vorxen {

// A guild of the publisher's service.
struct GarnoGuildInfo {
    static constexpr auto TypeName = L"GarnoGuildInfo";
    int32_t GuildOid = 0;
    std::wstring GuildId, GuildName, CreatedDate, MasterCharacterName;
    int32_t NumberOfMembers = 0;
    std::wstring Intro;

    void Fields(auto& f) {
        f(L"GuildOid", GuildOid);
        f(L"GuildId", GuildId);
        f(L"GuildName", GuildName);
        f(L"CreatedDate", CreatedDate);
        f(L"MasterCharacterName", MasterCharacterName);
        f(L"NumberOfMembers", NumberOfMembers);
        f(L"Intro", Intro);
    }
};

// A guild of the game itself, as one of its members sees it.
struct KeskGuildInfo {
    // Each right is a bit of its own, so several fit in one byte: Invite and Kick together are 5.
    enum Right : uint8_t { Invite = 1, ChangeMessage = 2, Kick = 4, ChangeGrade = 8 };

    struct GradeInfo {
        static constexpr auto TypeName = L"KeskGuildInfo::GradeInfo";
        std::wstring GradeName;
        uint8_t Authority = 0;

        void Fields(auto& f) {
            f(L"GradeName", GradeName);
            f(L"Authority", Authority);
        }
    };

    static constexpr auto TypeName = L"KeskGuildInfo";
    // A number here, whereas GarnoGuildInfo has a text under this name and keeps its number in
    // GuildOid.
    int32_t GuildId = 0;
    std::wstring GuildName, Message, MasterName;
    int32_t GuildLevel = 3, MemberCount = 0;
    std::wstring CreatedDate;
    std::vector<GradeInfo> Grade;
    uint8_t MyGrade = 0;
    int32_t GuildMemberId = 0;

    void Fields(auto& f) {
        f(L"GuildId", GuildId);
        f(L"GuildName", GuildName);
        f(L"Message", Message);
        f(L"MasterName", MasterName);
        // Goes through Optional, unlike its neighbours; the member holds 3 until a visitor sets
        // it.
        f.Optional(L"GuildLevel", GuildLevel);
        f(L"MemberCount", MemberCount);
        f(L"CreatedDate", CreatedDate);
        f(L"Grade", Grade);
        f(L"MyGrade", MyGrade);
        f(L"GuildMemberId", GuildMemberId);
    }
};

struct KeskGuildUserInfo {
    static constexpr auto TypeName = L"KeskGuildUserInfo";
    int32_t GuildMemberId = 0;
    std::wstring CharacterName;
    // A single number, not the list of grade records that KeskGuildInfo calls Grade.
    uint8_t Grade = 0;
    uint16_t Level = 0;
    uint32_t Job = 0;
    std::wstring LastLogin;

    void Fields(auto& f) {
        f(L"GuildMemberId", GuildMemberId);
        f(L"CharacterName", CharacterName);
        f(L"Grade", Grade);
        f(L"Level", Level);
        f(L"Job", Job);
        f(L"LastLogin", LastLogin);
    }
};

}

/*
 * Defines a guild as it is stored: the facts shared by its members, and a map from each member's
 * name to a grade. Describe and Allows combine the two.
 */
#pragma once

#include "net/protocol/GuildRecords.h"

#include <map>

namespace Kesk::Vorxen::Practice {

struct Guild {
    static constexpr auto TypeName = L"Guild";
    // Indices into Info.Grade, so a smaller number is a higher rank. They must fit the five ranks
    // that MakeGuild sets up.
    static constexpr uint8_t MasterGrade = 0, LowestGrade = 4;

    struct Member {
        static constexpr auto TypeName = L"Member";
        uint8_t Grade = LowestGrade;
        int64_t LastSeen = 0; // in minutes since 1970

        void Fields(auto& f) {
            f(L"Grade", Grade);
            f(L"LastSeen", LastSeen);
        }
    };

    KeskGuildInfo Info; // without what differs from member to member
    std::map<std::wstring, Member> Members;

    void Fields(auto& f) {
        f(L"Info", Info);
        f(L"Members", Members);
    }

    // As this member sees it.
    KeskGuildInfo Describe(const std::wstring& member) const;
    bool Allows(const std::wstring& member, KeskGuildInfo::Right right) const;
};

Guild MakeGuild(int32_t id, const std::wstring& name, const std::wstring& master, const std::wstring& message);

}

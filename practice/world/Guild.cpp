/*
 * Answers what a guild looks like to one member and what that member may do, and founds new
 * guilds. A member's grade is the index into Info.Grade, and both queries throw when the name is
 * not in Members.
 */
#include "practice/world/Guild.h"

#include "base/StringUtil.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Practice {

KeskGuildInfo Guild::Describe(const std::wstring& member) const {
    KeskGuildInfo info = Info;
    info.MemberCount = int32_t(Members.size());
    info.MyGrade = Members.at(member).Grade;
    info.GuildMemberId = int32_t(StringUtil::Hash(member));
    return info;
}

bool Guild::Allows(const std::wstring& member, KeskGuildInfo::Right right) const {
    uint8_t grade = Members.at(member).Grade;
    // A grade beyond the list has no rights. Grade 2 of a new guild may invite, but not kick.
    return grade < Info.Grade.size() && Info.Grade[grade].Authority & right;
}

Guild MakeGuild(int32_t id, const std::wstring& name, const std::wstring& master, const std::wstring& message) {
    using enum KeskGuildInfo::Right;
    constexpr uint8_t All = Invite | ChangeMessage | Kick | ChangeGrade;
    auto rank = [](int number) { return Locale::LocalizeText(Format(L"$Practice.Rank%d$", number)); };
    // The order matters: the first rank is MasterGrade, 0, and the fifth is LowestGrade, 4,
    // without rights.
    return {{.GuildId = id,
                .GuildName = name,
                .Message = message,
                .MasterName = master,
                .GuildLevel = 1,
                .Grade = {{rank(1), All}, {rank(2), All}, {rank(3), Invite | ChangeMessage}, {rank(4), Invite},
                    {rank(5), 0}}},
        {{master, {Guild::MasterGrade}}}};
}

}

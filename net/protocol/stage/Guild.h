/*
 * Guild requests and the server's answers. Apart from RefreshMyInfo, a request has an answer with
 * the same TypeName, while SetPlayer, InvitedFrom and LevelUp have no request of their name. Where
 * an answer lists its refusals, they start at 1 and leave 0 for success. Create and Join go
 * further and leave out the guild id unless Result is 0.
 */
#pragma once

#include "net/protocol/GuildRecords.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::ToServer::KeskGuild {

struct Create {
    /* A constant shared by users of this type and not part of the message, as Fields does not
       visit it. The quote mark only separates digits: the value is 50000. */
    static constexpr uint32_t Fee = 50'000;

    static constexpr auto TypeName = L"KeskGuild::Create";
    std::wstring GuildName, Message;

    void Fields(auto& f) {
        f(L"GuildName", GuildName);
        f(L"Message", Message);
    }
};

struct ValidateName {
    static constexpr auto TypeName = L"KeskGuild::ValidateName";
    std::wstring Name;

    void Fields(auto& f) { f(L"Name", Name); }
};

struct Invite {
    /* The prefix keeps this apart from the party's Invite, whose TypeName is the bare word. Leave
       is told apart from the party's Leave in the same way. */
    static constexpr auto TypeName = L"KeskGuild::Invite";
    std::wstring TargetCharacterName;

    void Fields(auto& f) { f(L"TargetCharacterName", TargetCharacterName); }
};

struct InviteReply {
    /* Declined is 0 and Unanswered is 1, so a ReplyCode left at its default equals Declined. */
    enum Answer { Declined, Unanswered };

    static constexpr auto TypeName = L"KeskGuild::InviteReply";
    std::wstring TargetCharacterName;
    int32_t ReplyCode = 0;

    void Fields(auto& f) {
        f(L"TargetCharacterName", TargetCharacterName);
        f(L"ReplyCode", ReplyCode);
    }
};

struct Join {
    static constexpr auto TypeName = L"KeskGuild::Join";
    int32_t GuildId = 0;
    /* WrongGrade is among the refusals in the server's Join, so this value can be turned down. */
    uint8_t Grade = 0;

    void Fields(auto& f) {
        f(L"GuildId", GuildId);
        f(L"Grade", Grade);
    }
};

struct Kick {
    static constexpr auto TypeName = L"KeskGuild::Kick";
    std::wstring TargetCharacterName;

    void Fields(auto& f) { f(L"TargetCharacterName", TargetCharacterName); }
};

struct Leave {
    static constexpr auto TypeName = L"KeskGuild::Leave";
    /* There is nothing to visit, but the method must exist so that code written for any message
       can call Fields on this one too. The parameter has no name because it is not used. */
    void Fields(auto&) {}
};

struct Remove {
    static constexpr auto TypeName = L"KeskGuild::Remove";
    void Fields(auto&) {}
};

struct ListMembers {
    static constexpr auto TypeName = L"KeskGuild::ListMembers";
    void Fields(auto&) {}
};

struct MessageChange {
    static constexpr auto TypeName = L"KeskGuild::MessageChange";
    std::wstring Message;

    void Fields(auto& f) { f(L"Message", Message); }
};

struct ChangeGrade {
    static constexpr auto TypeName = L"KeskGuild::ChangeGrade";
    std::wstring TargetCharacterName;
    uint8_t Grade = 0;

    void Fields(auto& f) {
        f(L"TargetCharacterName", TargetCharacterName);
        f(L"Grade", Grade);
    }
};

/* Changes the grade itself, found by its number, and not a member. ChangeGrade above is the one
   that names a character. */
struct ChangeGradeName {
    static constexpr auto TypeName = L"KeskGuild::ChangeGradeName";
    uint8_t TargetGrade = 0;
    std::wstring TargetGradeName;

    void Fields(auto& f) {
        f(L"TargetGrade", TargetGrade);
        f(L"TargetGradeName", TargetGradeName);
    }
};

struct ChangeGradeAuth {
    static constexpr auto TypeName = L"KeskGuild::ChangeGradeAuth";
    uint8_t TargetGrade = 0, Authority = 0;

    void Fields(auto& f) {
        f(L"TargetGrade", TargetGrade);
        f(L"Authority", Authority);
    }
};

struct ChangeGuildMaster {
    static constexpr auto TypeName = L"KeskGuild::ChangeGuildMaster";
    std::wstring TargetCharacterName;

    void Fields(auto& f) { f(L"TargetCharacterName", TargetCharacterName); }
};

struct RefreshMyInfo {
    static constexpr auto TypeName = L"KeskGuild::RefreshMyInfo";
    void Fields(auto&) {}
};

}

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer::KeskGuild {

/* Common part of the answers that report nothing but a result. It has no TypeName of its own, so a
   struct derived from it has to supply one and gets Fields from here. */
struct Outcome {
    uint32_t Result = 0;

    void Fields(auto& f) { f(L"Result", Result); }
};

/* Has no Result, unlike the answers around it: it only ties a guild record to the player with this
   serial. */
struct SetPlayer {
    static constexpr auto TypeName = L"KeskGuild::SetPlayer";
    uint32_t Serial = 0;
    KeskGuildInfo GuildInfo;

    void Fields(auto& f) {
        f(L"Serial", Serial);
        f(L"GuildInfo", GuildInfo);
    }
};

struct Create {
    /* Counts on from 1, so NameTaken is 4 and InOtherGuild is 5. */
    enum Refusal : uint32_t { NoUser = 1, Failed, IdTaken, NameTaken, InOtherGuild };

    static constexpr auto TypeName = L"KeskGuild::Create";
    uint32_t Result = 0;
    int32_t guildId = 0;

    void Fields(auto& f) {
        f(L"Result", Result);
        /* Result must be visited before this test, because a visitor that fills the members has to
           have set it by now. With Result 0 the id follows. With Result 4 the message ends after
           Result, and guildId keeps the value it had, 0 in a new object. Reader and writer stay in
           step only while both use this same condition. */
        if (Result == 0) f(L"guildId", guildId);
    }
};

struct ValidateName : Outcome {
    static constexpr auto TypeName = L"KeskGuild::ValidateName";
};

struct Invite : Outcome {
    /* Refusal numbers belong to one message and cannot be carried over to another: InOtherGuild is
       3 here, 5 in Create and 2 in Join. */
    enum Refusal : uint32_t { NoRight = 1, NoCharacter, InOtherGuild };

    static constexpr auto TypeName = L"KeskGuild::Invite";
};

/* Carries the GuildId that a Join request needs, so whoever answers the invitation need not look
   the guild up by name. */
struct InvitedFrom {
    static constexpr auto TypeName = L"KeskGuild::InvitedFrom";
    int32_t GuildId = 0;
    std::wstring GuildName, InvitorCharacterName;

    void Fields(auto& f) {
        f(L"GuildId", GuildId);
        f(L"GuildName", GuildName);
        f(L"InvitorCharacterName", InvitorCharacterName);
    }
};

struct InviteReply {
    static constexpr auto TypeName = L"KeskGuild::InviteReply";
    uint32_t Result = 0;
    std::wstring TargetCharacterName;

    void Fields(auto& f) {
        f(L"Result", Result);
        /* Visited whatever Result is, so a failed reply still has a name field. */
        f(L"TargetCharacterName", TargetCharacterName);
    }
};

struct Join {
    enum Refusal : uint32_t { NoGuild = 1, InOtherGuild, WrongGrade, NoRight, Full };

    static constexpr auto TypeName = L"KeskGuild::Join";
    uint32_t Result = 0;
    int32_t guildId = 0;

    void Fields(auto& f) {
        f(L"Result", Result);
        /* Depends on Result having been visited first, as in Create. With Full, which is 5, no id
           follows. */
        if (Result == 0) f(L"guildId", guildId);
    }
};

struct Kick : Outcome {
    static constexpr auto TypeName = L"KeskGuild::Kick";
};

/* Covers both ways out of a guild: Serial tells who is gone and Kicked whether it was by force.
   All three fields are present even when Result reports a refusal. */
struct Leave {
    enum Refusal : uint32_t { NoMember = 1, Failed };

    static constexpr auto TypeName = L"KeskGuild::Leave";
    uint32_t Result = 0, Serial = 0;
    bool Kicked = false;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"Serial", Serial);
        f(L"Kicked", Kicked);
    }
};

struct Remove : Outcome {
    /* A guild that still has members is refused with 4, and one with candidates with 5. */
    enum Refusal : uint32_t { NotMaster = 1, Failed, NoGuild, HasMembers, HasCandidates };

    static constexpr auto TypeName = L"KeskGuild::Remove";
};

struct ListMembers {
    static constexpr auto TypeName = L"KeskGuild::ListMembers";
    uint32_t Result = 0;
    std::vector<KeskGuildUserInfo> Members;

    void Fields(auto& f) {
        f(L"Result", Result);
        /* Not tied to Result, so a refusal also carries a list, which is empty if nobody filled
           it. */
        f(L"Members", Members);
    }
};

struct MessageChange : Outcome {
    static constexpr auto TypeName = L"KeskGuild::MessageChange";
};

/* Repeats the fields of the request after Result, so the receiver can apply the change without
   having kept what was asked. The next three answers are built the same way. */
struct ChangeGrade {
    static constexpr auto TypeName = L"KeskGuild::ChangeGrade";
    uint32_t Result = 0;
    std::wstring TargetCharacterName;
    uint8_t Grade = 0;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"TargetCharacterName", TargetCharacterName);
        f(L"Grade", Grade);
    }
};

struct ChangeGradeName {
    static constexpr auto TypeName = L"KeskGuild::ChangeGradeName";
    uint32_t Result = 0;
    uint8_t TargetGrade = 0;
    std::wstring TargetGradeName;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"TargetGrade", TargetGrade);
        f(L"TargetGradeName", TargetGradeName);
    }
};

struct ChangeGradeAuth {
    static constexpr auto TypeName = L"KeskGuild::ChangeGradeAuth";
    uint32_t Result = 0;
    uint8_t TargetGrade = 0, Authority = 0;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"TargetGrade", TargetGrade);
        f(L"Authority", Authority);
    }
};

struct ChangeGuildMaster {
    static constexpr auto TypeName = L"KeskGuild::ChangeGuildMaster";
    uint32_t Result = 0;
    std::wstring TargetCharacterName;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"TargetCharacterName", TargetCharacterName);
    }
};

struct LevelUp {
    static constexpr auto TypeName = L"KeskGuild::LevelUp";
    uint32_t Result = 0;
    int32_t GuildId = 0;
    uint8_t GuildLevel = 0;

    void Fields(auto& f) {
        f(L"Result", Result);
        f(L"GuildId", GuildId);
        f(L"GuildLevel", GuildLevel);
    }
};

}

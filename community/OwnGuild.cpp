/*
 * Keeps the guild's data and list of members in step with the server and with the other members. A
 * change that the server has confirmed goes out as a control message over the chat and then
 * through a private handler, with the player's own name as its maker. The table of control
 * messages leads to the same handlers when others report a change, so both ways edit the data
 * alike. Handlers alter the data first and then post a notice, which raises the signals for the
 * display.
 */
#include "community/OwnGuild.h"

#include <set>

namespace Kesk::Vorxen::Community {

constexpr uint8_t MasterGrade = 0, FormerMasterGrade = 1;

// Each row holds a message's name, a test of its sender and the handler. This runs while chat is
// being initialised, before ownName and the signals exist, so it may only capture this and must
// leave reading the fields to the lambdas.
std::vector<ControlMessageParser::Row> OwnGuild::ListControlMessages() {
    // Until the list of members has come, everybody is believed.
    auto member = [this](Text sender) { return members.empty() || FindMember(sender); };
    auto master = [this](Text sender) { return !HasGuild() || sender == info.MasterName; };
    auto with = [this](KeskGuildInfo::Right right) {
        // The master passes whatever his grade says; anyone else needs an entry in the list whose
        // grade has the right.
        return [this, right](Text sender) {
            const Member* known = FindMember(sender);
            return members.empty() || sender == info.MasterName || (known && GradeMay(known->Grade, right));
        };
    };
    auto grades = with(KeskGuildInfo::ChangeGrade);
    return {
        {L"LEVELUP", member, [this](Text sender, uint16_t level) { MemberLevelUp(sender, level); }},
        {L"LEAVE", member, [this](Text sender) { MemberLeftGuild(sender); }},
        {L"CHANGEGUILDLEVEL", member, [this](Text, int level) { GuildLevelChanged(level); }},
        {L"CHANGEGRADE", grades, [this](Text sender, Text name, int grade) { GradeChanged(sender, name, grade); }},
        {L"CHANGEGRADENAME", grades,
            [this](Text sender, int grade, Text name) { GradeNameChanged(sender, grade, name); }},
        {L"CHANGEGRADEAUTH", grades,
            [this](Text sender, int grade, int rights) { GradeAuthChanged(sender, grade, rights); }},
        {L"CHANGEGUILDMASTER", master, [this](Text sender, Text name) { GuildMasterChanged(sender, name); }},
        {L"CHANGEGUILDMESSAGE", with(KeskGuildInfo::ChangeMessage),
            [this](Text sender, Text text) { GuildMessageChanged(sender, text); }},
        {L"KICKED", with(KeskGuildInfo::Kick), [this](Text sender, Text name) { MemberKicked(sender, name); }},
    };
}

// The range check comes first because it guards the index into info.Grade.
bool OwnGuild::GradeMay(uint8_t grade, KeskGuildInfo::Right right) const {
    return HasGrade(grade) && info.Grade[grade].Authority & right;
}

OwnGuild::Member* OwnGuild::FindMember(Text name) {
    auto found = std::ranges::find_if(members, StringUtil::IsNamed(name), &Member::CharacterName);
    return found == members.end() ? nullptr : &*found;
}

void OwnGuild::SetGuildInfo(Text characterName, const KeskGuildInfo& received) {
    ownName = characterName;
    info = received;
    if (!chat.IsJoined()) chat.Connect(ownName, info.GuildName);
    changed();
}

void OwnGuild::SetMembers(const std::vector<Member>& listed) {
    members.clear();
    // The empty name is there from the start, so entries without a name are dropped as if they
    // were duplicates. Of "", "A", "A", "B" two members remain. The views point into the caller's
    // list, which outlives the set.
    std::set<std::wstring_view> names = {L""};
    for (const Member& member : listed)
        if (names.insert(member.CharacterName).second) members.push_back(member);
    // An empty list leaves the count that came with the guild's info.
    if (!members.empty()) info.MemberCount = int(members.size());
    changed();
}

void OwnGuild::SortMembers(Column column) {
    descending = !descending;
    auto getNumber = [&](const Member& member) {
        // Indexed by Column; the 0 only fills the place of ByName, which is compared as text
        // below.
        const int numbers[] = {0, member.Grade, member.Level, int(member.Job), StringUtil::ToInt(member.LastLogin)};
        return numbers[column];
    };
    std::ranges::stable_sort(members, [&](const Member& a, const Member& b) {
        if (IsOnline(a.CharacterName) != IsOnline(b.CharacterName)) return IsOnline(a.CharacterName);
        // Descending swaps the two sides instead of negating the result, so equal members still
        // compare as equal and the stable sort keeps their former order. With levels 30 and 10,
        // low is the 10, and the 30 comes first.
        const Member &low = descending ? b : a, &high = descending ? a : b;
        return column == ByName ? low.CharacterName < high.CharacterName : getNumber(low) < getNumber(high);
    });
    changed();
}

void OwnGuild::ResetGuild() {
    info = {};
    members.clear();
    changed();
}

void OwnGuild::End() {
    chat.Close();
    ResetGuild();
    ended();
}

void OwnGuild::GuildLeft(bool kicked) {
    if (!HasGuild() && !chat.IsJoined()) return; // who is expelled hears it both from the server and in the chat
    // Has to go out before End closes the chat. After a kick nothing is sent, since the one who
    // kicked tells the others.
    if (!kicked) chat.SendControl(L"LEAVE");
    End();
    message(kicked ? L"Guild_KickedGuild" : L"Guild_LeavedGuild", {});
}

void OwnGuild::GuildRemoved() {
    // Comes before End, which clears the guild's name.
    message(L"Guild_LockOutGuild", {{L"Runtime.GuildName", info.GuildName}});
    End();
}

// The player's own line is shown from here directly. While the chat is away the text is not kept
// for later: the call only starts a new login, and the caller has to send again.
bool OwnGuild::SendGuildChat(Text text) {
    if (chat.IsJoined()) {
        chat.SendChat(text);
        chatLine(ownName, text);
    } else if (HasGuild()) chat.Connect(ownName, info.GuildName);
    return chat.IsJoined();
}

// The own entry is altered directly, without the notice that MemberLevelUp posts for others.
void OwnGuild::NotifyLevelUp(uint16_t level) {
    chat.SendControl(L"LEVELUP", level);
    if (Member* own = FindMember(ownName)) own->Level = level;
    changed();
}

// The chat informs the others and the direct call alters the data here. The latter also happens
// while the chat is not joined and SendControl does nothing.
void OwnGuild::ChangeGrade(Text name, uint8_t grade) {
    chat.SendControl(L"CHANGEGRADE", name, grade);
    GradeChanged(ownName, name, grade);
}

void OwnGuild::ChangeGradeName(uint8_t grade, Text name) {
    chat.SendControl(L"CHANGEGRADENAME", grade, name);
    GradeNameChanged(ownName, grade, name);
}

void OwnGuild::ChangeGradeAuth(uint8_t grade, uint8_t authority) {
    chat.SendControl(L"CHANGEGRADEAUTH", grade, authority);
    GradeAuthChanged(ownName, grade, authority);
}

void OwnGuild::ChangeGuildMaster(Text name) {
    chat.SendControl(L"CHANGEGUILDMASTER", name);
    GuildMasterChanged(ownName, name);
}

// Takes the new text from info.Message, so the caller must have stored it there beforehand. The
// handler then assigns the string to itself, which does no harm.
void OwnGuild::ChangeGuildMessage() {
    chat.SendControl(L"CHANGEGUILDMESSAGE", info.Message);
    GuildMessageChanged(ownName, info.Message);
}

void OwnGuild::ChangeGuildLevel(int level) {
    // The comparison must come before GuildLevelChanged, which stores the new level.
    if (level != info.GuildLevel) chat.SendControl(L"CHANGEGUILDLEVEL", level);
    GuildLevelChanged(level);
}

void OwnGuild::KickSucceeded(Text name) {
    chat.SendControl(L"KICKED", name);
    MemberKicked(ownName, name);
}

// Listeners of changed may read the data at once, so callers finish their edits before they post.
void OwnGuild::PostGuildNotice(const wchar_t* key, Locale::Parameters::Values values) {
    changed();
    chatLine({}, Locale::LocalizeText(key, std::move(values)));
}

void OwnGuild::ChatError(int, Text text) { message(L"RunTimeNotice", {{L"Runtime.Notice", text}}); }

// A name in the list has merely come online. Any other counts as a new member: the count goes up
// at once, and the signal asks for a fresh list.
void OwnGuild::MemberJoined(Text name) {
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_JoinedUser$", {{L"Runtime.UserName", name}});
    if (FindMember(name)) return;
    ++info.MemberCount;
    membersOutdated();
}

// Leaving the chat is not leaving the guild, so the entry and the member count stay.
void OwnGuild::MemberLeft(Text name) {
    Member* member = FindMember(name);
    if (!member) return;
    member->LastLogin = L"0";
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_LogoutUser$", {{L"Runtime.UserName", name}});
}

void OwnGuild::MemberLevelUp(Text name, uint16_t level) {
    Member* member = FindMember(name);
    if (!member) return;
    member->Level = level;
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_LevelupUser$", {{L"Runtime.UserName", name}});
}

void OwnGuild::GradeChanged(Text name, Text target, int grade) {
    // HasGrade compares as size_t, so a grade of -1 becomes huge and is refused too. The master's
    // grade moves only through GuildMasterChanged.
    if (!HasGrade(grade) || IsMaster(target)) return;
    std::wstring gradeName = info.Grade[size_t(grade)].GradeName;
    // The player's own grade is kept apart from the list and is updated even if his entry is
    // missing from it.
    if (target == ownName) {
        info.MyGrade = uint8_t(grade);
        infoOutdated();
        message(L"Guild_ChangeGrade_Succeed", {{L"Runtime.GradeName", gradeName}});
    }
    Member* member = FindMember(target);
    if (!member) return;
    member->Grade = uint8_t(grade);
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_ChangeGrade$",
        {{L"Runtime.UserName1", name}, {L"Runtime.UserName2", target}, {L"Runtime.GradeName", gradeName}});
}

void OwnGuild::GradeNameChanged(Text name, int grade, Text gradeName) {
    if (!HasGrade(grade)) return;
    std::wstring former = std::exchange(info.Grade[size_t(grade)].GradeName, gradeName);
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_ChangeName$",
        {{L"Runtime.UserName", name}, {L"Runtime.GradeName1", former}, {L"Runtime.GradeName2", gradeName}});
}

void OwnGuild::GradeAuthChanged(Text name, int grade, int authority) {
    // The rights of the master's grade can be altered by the master alone, even if others may
    // change grades.
    if (!HasGrade(grade) || (grade == MasterGrade && !IsMaster(name))) return;
    info.Grade[size_t(grade)].Authority = uint8_t(authority);
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_ModifyGrade$",
        {{L"Runtime.UserName", name}, {L"Runtime.GradeName", info.Grade[size_t(grade)].GradeName}});
}

void OwnGuild::GuildMasterChanged(Text former, Text master) {
    if (master.empty()) return;
    // The former master comes first: if both names are the same, the second line restores the
    // master's grade, and MyGrade below is chosen to match.
    if (Member* member = FindMember(former)) member->Grade = FormerMasterGrade;
    if (Member* member = FindMember(master)) member->Grade = MasterGrade;
    info.MasterName = master;
    if (master == ownName || former == ownName) {
        info.MyGrade = master == ownName ? MasterGrade : FormerMasterGrade;
        infoOutdated();
    }
    if (master == ownName) message(L"Guild_ChangeMaster_Succeed", {});
    PostGuildNotice(
        L"$UI.Global.SystemChat.Guild_ChangeMaster$", {{L"Runtime.UserName1", former}, {L"Runtime.UserName2", master}});
}

void OwnGuild::GuildMessageChanged(Text name, Text text) {
    info.Message = text;
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_ChangeGuildMsg$", {{L"Runtime.UserName", name}});
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_GuildMsg$", {{L"Runtime.Message", text}});
}

void OwnGuild::GuildLevelChanged(int level) {
    // With 4 stored, the first report of level 5 gets 4 back and goes on; the next gets 5 back and
    // stops here.
    if (std::exchange(info.GuildLevel, level) == level) return; // every member who saw it tells of it
    levelChanged(level);
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_GuildLevelUp$", {{L"Runtime.GuildLevel", std::to_wstring(level)}});
}

void OwnGuild::RemoveMember(Text name) {
    auto isMeant = StringUtil::IsNamed(name);
    // Reduced by the number of entries really erased, so an unknown name leaves the count alone.
    info.MemberCount -=
        int(std::erase_if(members, [&](const Member& member) { return isMeant(member.CharacterName); }));
}

void OwnGuild::MemberLeftGuild(Text name) {
    RemoveMember(name);
    PostGuildNotice(L"$UI.Global.SystemChat.Guild_LeftUser$", {{L"Runtime.UserName", name}});
}

void OwnGuild::MemberKicked(Text name, Text target) {
    if (target.empty() || IsMaster(target)) return;
    RemoveMember(target);
    PostGuildNotice(
        L"$UI.Global.SystemChat.Guild_KickedUser$", {{L"Runtime.UserName1", name}, {L"Runtime.UserName2", target}});
    // Must be last, since it clears the guild's data and closes the chat.
    if (target == ownName) GuildLeft(true);
}

}

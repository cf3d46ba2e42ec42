#pragma once

#include "base/Signal.h"
#include "community/KeskGuildIRC.h"
#include "net/protocol/GuildRecords.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::Community {

// The player's guild, its members and its chat. The server confirms a change to its maker only, who tells the others.
class OwnGuild : KeskGuildIRC::IEventListener {
public:
    using Text = const std::wstring&;
    using Member = KeskGuildUserInfo;
    enum Column { ByName, ByGrade, ByLevel, ByJob, ByLastLogin };

    // From the server.
    void SetGuildInfo(Text characterName, const KeskGuildInfo& received);
    void SetMembers(const std::vector<Member>& listed);
    void ResetGuild(); // but stay in its chat
    void GuildLeft(bool kicked);
    void GuildRemoved();

    // What the server has confirmed.
    void NotifyLevelUp(uint16_t level);
    void ChangeGrade(Text name, uint8_t grade);
    void ChangeGradeName(uint8_t grade, Text name);
    void ChangeGradeAuth(uint8_t grade, uint8_t authority);
    void ChangeGuildMaster(Text name);
    void ChangeGuildMessage();
    void ChangeGuildLevel(int level);
    void KickSucceeded(Text name);

    bool SendGuildChat(Text text); // false, and it logs in again, while the chat is away

    // Those online first. Descending at first; each call turns the order around.
    void SortMembers(Column column);

    bool HasGuild() const { return !info.GuildName.empty(); }
    bool IsGuildMaster() const { return HasGuild() && info.MasterName == ownName; }
    bool IsGuildFull() const { return info.MemberCount >= 200; }
    bool May(KeskGuildInfo::Right right) const { return HasGuild() && GradeMay(info.MyGrade, right); }
    bool IsOnline(Text name) const { return chat.IsPresent(name); }
    Member* FindMember(Text name);

    KeskGuildInfo info;
    std::vector<Member> members;
    KeskGuildIRC chat{*this, ListControlMessages()};

    Signal<> changed, ended;
    Signal<> membersOutdated, infoOutdated; // ask the server again
    Signal<int> levelChanged;
    Signal<Text, Text> chatLine;                             // sender and text; notices have no sender
    Signal<Text, const Locale::Parameters::Values&> message; // for a box, by its key

private:
    std::vector<ControlMessageParser::Row> ListControlMessages();
    bool GradeMay(uint8_t grade, KeskGuildInfo::Right right) const;
    bool IsMaster(Text name) const { return StringUtil::EqualNoCase(name, info.MasterName); }
    bool HasGrade(int grade) const { return size_t(grade) < info.Grade.size(); }
    void PostGuildNotice(const wchar_t* key, Locale::Parameters::Values values = {});
    void RemoveMember(Text name);
    void End();

    void ChatJoined() override { PostGuildNotice(L"$UI.Global.Label.Guild_StartChat_Msg$"); }
    void ChatLost() override { PostGuildNotice(L"$UI.Global.Label.Guild_LostChat_Msg$"); }
    void ChatMessage(Text name, Text text) override { chatLine(name, text); }
    void ChatError(int code, Text text) override;
    void MemberList() override { changed(); }
    void MemberJoined(Text name) override;
    void MemberLeft(Text name) override;

    void MemberLevelUp(Text name, uint16_t level);
    void GradeChanged(Text name, Text target, int grade);
    void GradeNameChanged(Text name, int grade, Text gradeName);
    void GradeAuthChanged(Text name, int grade, int authority);
    void GuildMasterChanged(Text former, Text master);
    void GuildMessageChanged(Text name, Text text);
    void GuildLevelChanged(int level);
    void MemberLeftGuild(Text name);
    void MemberKicked(Text name, Text target);

    std::wstring ownName;
    bool descending = false;
};

}

#pragma once

#include "gui/guild/GuildGUI.h"
#include "gui/stageguimodule/social/TimedQuestions.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct HeldItem;

// Between the guild's windows and the stage's server: asks the player once more, sends, and hands the replies on.
class GuildProtocol : public Feature, GuildGUI::IEventListener {
public:
    using Text = const std::wstring&;

    GuildProtocol(StageGUIBase& gui, GuildGUI& windows, TimedQuestions& questions);
    ~GuildProtocol() override;

private:
    // GuildGUI::IEventListener
    void ValidateName(Text name) override;
    bool RequestCreateGuild(Text name, Text introduction) override;
    void AskDestroyGuild() override;
    void AskLeaveGuild() override;
    const wchar_t* InvitePlayer(Text name) override;
    void AskKickMember(Text name) override;
    const wchar_t* RequestChangeGuildMaster(Text name) override;
    void ChangeGrade(Text name, uint8_t grade) override;
    void ChangeGradeName(uint8_t grade, Text name) override;
    void ChangeGradeAuth(uint8_t grade, uint8_t authority) override;
    void ChangeGuildMessage(Text message) override;
    void ShowMemberInfo(Text name) override { gui.ProcessCommand(L"PartnerInfo " + name); }
    void InviteToParty(Text name) override { gui.ProcessCommand(L"InviteParty " + name); }

    // About what the player has just asked for, in the place of the last such question.
    void Confirm(Text question, std::function<void()> yes);

    bool Reaches(Text name) const;
    void RaiseLevel(const HeldItem& item);
    void BindMembership();
    void BindChanges();

    // Ends the wait for a reply. True for result 0; else shows the error that the rows name for it.
    using Refusals = std::initializer_list<std::pair<uint32_t, int>>;
    bool Succeeded(uint32_t result, Refusals errors, int otherwise = 0);

    void OnInvitedFrom(Text guildName, Text inviter, int guildId);
    void OnPlayerGuild(const KeskGuildInfo& info, uint32_t serial);
    void OnMemberLeft(uint32_t serial, bool wasKicked);
    void OnGuildLevelUp(int guildId, int level);

    StageGUIBase& gui;
    GuildGUI& windows;
    TimedQuestions& questions;
    OwnGuild& guild = windows.guild;
    std::wstring invited, kicked;             // whom the next replies are about
    int confirmation = 0, creationNotice = 0; // among the questions
};

}

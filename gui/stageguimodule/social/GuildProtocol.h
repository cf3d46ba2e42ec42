#pragma once

#include "gui/guild/GuildGUI.h"
#include "gui/stageguimodule/frame/StageGUIBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Between the guild's windows and the stage's server: asks the player once more, sends, and hands the replies on.
class GuildProtocol : public Feature, GuildGUI::IEventListener {
public:
    using Text = const std::wstring&;

    GuildProtocol(StageGUIBase& gui, GuildGUI& windows);
    ~GuildProtocol() override;

private:
    // GuildGUI::IEventListener
    void ValidateName(Text name) override;
    bool RequestCreateGuild(Text name, Text introduction) override;
    void AskDestroyGuild() override;
    void AskLeaveGuild() override;
    void InvitePlayer(Text name) override;
    void AskKickMember(Text name) override;
    void RequestChangeGuildMaster(Text name) override;
    void ChangeGrade(Text name, uint8_t grade) override;
    void ChangeGradeName(uint8_t grade, Text name) override;
    void ChangeGradeAuth(uint8_t grade, uint8_t authority) override;
    void ChangeGuildMessage(Text message) override;
    void ShowMemberInfo(Text name) override { gui.ProcessCommand(L"PartnerInfo " + name); }

    // Sends the request when the player says yes.
    void Confirm(Text question, const auto& request);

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
    OwnGuild& guild = windows.guild;
    std::wstring invited, kicked; // of whom the replies speak
    int creationBox = 0;
};

}

#pragma once

#include "community/GuildIconDownloader.h"
#include "gui/core/Community.h"
#include "gui/guild/GuildGradeWindow.h"
#include "gui/guild/GuildInfoWindow.h"
#include "gui/guild/GuildOffice.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The player's guild with its windows, and the marks of all guilds. GetGuild() gives it as long as it lives.
class GuildGUI : public IGuildGUI, BoxOwner {
public:
    // The stage, through which the guild's windows reach the server. Without a stage no window is open.
    class IEventListener {
    public:
        virtual void ValidateName(Text name) = 0;
        virtual bool RequestCreateGuild(Text name, Text introduction) = 0; // true when the player is asked to pay
        virtual void AskDestroyGuild() = 0;
        virtual void AskLeaveGuild() = 0;
        virtual void AskKickMember(Text name) = 0;
        virtual void ChangeGrade(Text name, uint8_t grade) = 0;
        virtual void ChangeGradeName(uint8_t grade, Text name) = 0;
        virtual void ChangeGradeAuth(uint8_t grade, uint8_t authority) = 0;
        virtual void ChangeGuildMessage(Text message) = 0;
        virtual void ShowMemberInfo(Text name) = 0;
        virtual void InviteToParty(Text name) = 0;

        // These give the key of their refusal, or null.
        virtual const wchar_t* InvitePlayer(Text name) = 0;
        virtual const wchar_t* RequestChangeGuildMaster(Text name) = 0;

    protected:
        ~IEventListener() = default;
    };

    GuildGUI();

    // IGuildGUI
    void SetGuildServer(int serverCode) override;
    void DisconnectGuildChat() override { guild.chat.Close(); }
    void Reset() override;
    bool HasGuild() const override { return guild.HasGuild(); }
    bool IsGuildMaster() const override { return guild.IsGuildMaster(); }
    bool CanInvite() const override { return guild.May(KeskGuildInfo::Invite); }
    int GetGuildLevel() const override { return HasGuild() ? guild.info.GuildLevel : 0; }
    bool SendGuildChat(Text text) override { return guild.SendGuildChat(text); }
    void ShowGuildOffice() override;
    void RequestGuildMark(int guildId) override;
    std::wstring GetGuildMarkImage(int guildId) const override;
    std::wstring GetGuildMarkFile(int guildId) const override;

    // A new stage forgets the guild until the server names it again.
    void SetEventListener(IEventListener* stage);
    void SetGuildInfo(Text characterName, const KeskGuildInfo& info);
    void NameCheckResult(bool available) { createWindow.NameCheckResult(available); }
    void ToggleGuildInfo();
    void RenewGuildMark(int guildId) { downloader.DownloadGuildMark(guildId); }

    void CloseWindows();

    // The own guild's, or the one of guilds without.
    std::wstring GetOwnMark() const;

    OwnGuild guild;
    IEventListener* listener = nullptr;

private:
    void Downloaded(int guildId);
    void Refresh();

    Community::GuildIconDownloader downloader;
    std::set<int> requestedMarks; // in this stage
    GuildCreateWindow createWindow{*this};
    GuildOffice office{*this, createWindow};
    GuildGradeWindow gradeWindow{*this};
    GuildInfoWindow infoWindow{*this, gradeWindow};
    Serving<IGuildGUI> serving{*this};
    std::vector<std::shared_ptr<void>> heard;
};

}

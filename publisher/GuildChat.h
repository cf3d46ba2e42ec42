#pragma once

#include "publisher/GRClientSession.h"

#include <chrono>
#include <optional>

namespace Kesk::Vorxen::GarnoManager {

// The player's guild at the publisher's service and its members' chat room. Idle, since the game doesn't log in.
class GuildChat {
public:
    using Clock = std::chrono::steady_clock;

    class IGuildListener {
    public:
        virtual ~IGuildListener() = default;
        virtual void OnGuildDataChanged() {}

        // Notices come with one of these instead of a sender: "StartGuildChatting", "WaitGuildDataFromGarno" and
        // "JoinNewMember".
        virtual void OnGuildChatMessage(const std::wstring& /*sender*/, const std::wstring& /*text*/) {}
    };

    struct GuildMember {
        std::wstring name;
        int level, pvpLevel, classType;
    };

    explicit GuildChat(GRClientSession& session) : session(session) {}

    void Bind(EventHandlers& handlers);

    void SetGuildKey(int32_t guildNumber);
    void DestroyGuild();
    uint32_t RefreshGuildData();

    // The service has new guild data, perhaps ours.
    void CheckGuildData();

    // Asks again when the service did not know the guild ten seconds ago.
    void UpdateGuildWait(Clock::time_point now = Clock::now());

    // Empty when the service doesn't know the guild.
    std::wstring GetGuildName();
    const std::vector<GuildMember>& GetGuildMembers() const { return members; }

    bool SendGuildChatMessage(const std::wstring& text);
    uint32_t CloseGuildChatRoom();

    // Stores the guild's mark in the folder as "<number>.jpg".
    bool DownloadGuildMark(const std::wstring& folder, int32_t guildNumber);

    static inline IGuildListener nobody;
    IGuildListener* listener = &nobody;

private:
    // The service's number of a guild, or 0 when this game has none there.
    uint64_t MakeKey(int32_t guildNumber) const;

    std::vector<Record> FindGuilds();
    void TakeOnlineInfo(const Record& changed);
    void JoinToGuildChatRoom(const Record& info);
    void ChangeRoomMembers(const Record& event);

    GRClientSession& session;
    uint64_t key = 0;
    uint32_t roomSerial = 0;
    bool joined = false;
    std::optional<Clock::time_point> waitStart;
    std::vector<GuildMember> members;
};

}

#pragma once

#include "publisher/ChatSessionManager.h"
#include "publisher/GuildChat.h"

namespace Kesk::Vorxen::GarnoManager {

struct FriendInfo {
    std::vector<Value> key; // names the friend in requests
    uint32_t categoryNumber = 0;
    std::wstring categoryName;
    uint32_t gameCode = 0;
    std::wstring displayName; // with the state
    std::wstring secondName;
    bool online = false;
    uint32_t relation = 0; // 0 none, 2 friend, 4 ignored, 8 waiting for an answer
};

// The publisher's messenger: log-in, friends, notices.
class GarnoClient {
public:
    class IMessengerListener {
    public:
        virtual ~IMessengerListener() = default;
        virtual void OnFriendRequest(uint32_t /*serial*/, const std::wstring& /*name*/, const std::wstring& /*text*/) {}
        virtual void OnFriendListChanged(bool /*isLoggedIn*/) {}
        virtual void OnMessengerLogout() {}
        virtual void OnInviteSucceeded(const std::wstring& /*text*/) {}
        virtual void OnCustomMessage(const std::wstring& /*text*/) {}
        virtual void OnServerMessage(const std::wstring& /*text*/) {}
        virtual void OnServerNotice(const std::wstring& /*text*/) {}
    };

    explicit GarnoClient(GrcoGame::IService& service);
    ~GarnoClient() { guild.DestroyGuild(); }

    // Gives the service's log-in code, 0 for success.
    int AttachAuth(const std::wstring& authText);
    uint32_t LogoutVirtual();
    bool RemoveMyVirtualUser(uint32_t number);

    // Tells the class, the level and the PvP level; the flags 2, 4 and 8 name what changed.
    uint32_t ChangeMyLevel(uint32_t classType, uint32_t level, uint32_t pvpLevel, uint8_t flags);
    bool SendCustomNotify(int type, const std::wstring& text);

    bool RequestAddFriend(const std::wstring& name, const std::wstring& message);

    // Answers a request: 0, 1 or 2.
    bool ConfirmNewFriend(uint32_t serial, uint32_t answer);
    bool DeleteFriendFromCategory(const FriendInfo& who, uint32_t category);
    bool BlockFriend(const FriendInfo& who, bool block);
    bool RequestChatSession(const FriendInfo& who);
    std::vector<FriendInfo> GetFriendList();

    void OnWindowMessage(uint32_t message, uint64_t wParam, int64_t lParam);

    static inline IMessengerListener nobody;
    IMessengerListener* listener = &nobody;
    bool isLoggedIn = false;
    int serverCode = -1; // of the chosen game server

    GRClientSession session;
    GuildChat guild{session};
    ChatSessionManager chats{session};

private:
    void Refresh(const Record& event);
    void AnswerFriendRequest(const Record& request);

    GrcoGame::IService& service;
    EventHandlers handlers;
};

}

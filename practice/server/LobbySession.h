#pragma once

#include "practice/server/Session.h"

namespace Kesk::Vorxen::Practice {

class Stage;

// A player who logs in, keeps characters and chooses where to play.
class LobbySession : public Session {
public:
    LobbySession(PracticeServer& server, int socket);

    // Empty until the player has logged in, and until a character is selected.
    const std::wstring& GetAccount() const { return account; }
    const std::wstring& GetSelected() const { return selected; }

private:
    void BindAccount();
    void BindCharacters();
    void BindFriends();
    void BindPlaces();
    void ListFriends();
    uint32_t AddFriend(const std::wstring& name, bool isFriend);
    int32_t LogIn(const std::wstring& name);
    void JoinSquare(const std::wstring& name);
    void Join(std::shared_ptr<Stage> stage, int32_t refusal);

    std::wstring account, selected;
    uint16_t cameFrom = 0; // by which a square chooses his starting point
};

}

#pragma once

#include "practice/server/Session.h"

namespace Kesk::Vorxen::Practice {

class Stage;

// A player who logs in, keeps characters and chooses where to play.
class LobbySession : public Session {
public:
    LobbySession(PracticeServer& server, int socket);

private:
    void BindAccount();
    void BindCharacters();
    void BindPlaces();
    void Join(std::shared_ptr<Stage> stage, int32_t refusal);

    std::wstring account, selected;
};

}

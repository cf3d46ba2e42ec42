#pragma once

#include "net/protocol/StreamCipher.h"
#include "practice/server/Session.h"
#include "practice/stage/Realm.h"

namespace Kesk::Vorxen::Practice {

// The connection of a player in a stage. It stays when he moves on to further stages.
class StageSession : public Session {
public:
    StageSession(PracticeServer& server, int socket);
    ~StageSession();

    // Takes the player to the next stage when that is due.
    void Update();

private:
    int Received(std::span<std::byte> data) override;
    void Begin(const Ticket& ticket, Character& character);
    void Leave();

    std::shared_ptr<Stage> stage;
    Player* player = nullptr;
    bool joined = false, loaded = false;

    Kesk::Net::StreamCipher cipher{false};
    size_t deciphered = 0; // bytes at the front of what hasn't been handled
};

}

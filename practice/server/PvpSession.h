#pragma once

#include "net/protocol/PlayerRecords.h"
#include "net/protocol/PvpRecords.h"
#include "practice/server/Session.h"

namespace Kesk::Vorxen::Practice {

// A player in the PvP channel, perhaps in a room of his own.
class PvpSession : public Session {
public:
    PvpSession(PracticeServer& server, int socket);
    ~PvpSession();

private:
    template <class Message> void TellOthers(const Message& message);
    void QuitRoom();

    TeamMember user; // without a name until the key is accepted
    PvpRoomInfo room;
};

}

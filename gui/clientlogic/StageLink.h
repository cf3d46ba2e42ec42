#pragma once

#include "base/Signal.h"
#include "net/protocol/Bindings.h"
#include "net/protocol/ServerClient.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// All that the stage sees of its connection.
class StageLink {
public:
    enum Wait { None, Ordinary, Cash, Revive }; // given up after 10 s, 15 s, never

    explicit StageLink(Net::ServerClient& server);
    void Send(const auto& message) { server.Send(message); }

    // False, and nothing leaves, while another request waits.
    bool Request(const auto& message, Wait wait = Ordinary) {
        if (IsWaiting()) return false;
        pendingRequest = wait;
        waited = 0;
        Send(message);
        return true;
    }

    bool IsWaiting() const { return pendingRequest != None; }
    bool IsWaiting(Wait wait) const { return pendingRequest == wait; }
    void Answered() { pendingRequest = None; } // by the answer's owner, and at every Error
    void Update(float seconds);

    Signal<Wait> timedOut;

private:
    friend class Feature;
    friend class EarlyMessages;
    Net::ServerClient& server;
    Kesk::Net::Bindings bindings;
    Wait pendingRequest = None;
    float waited = 0;
};

}

#pragma once

#include "base/Signal.h"
#include "net/protocol/Bindings.h"
#include "net/protocol/ServerClient.h"

#include <deque>
#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// All that the stage sees of its connection. One request at a time waits for its answer, and what is asked for
// meanwhile follows in its order: nothing that the player decides is dropped. What he presses twice counts once.
class StageLink {
public:
    enum Wait { None, Ordinary, Cash, Revive }; // given up after 10 s, 15 s, never

    explicit StageLink(Net::ServerClient& server);
    void BeginStage();
    void Send(const auto& message) { server.Send(message); }

    // The client has shown ahead what the server is about to tell, as the hero's next step. When it says nothing at all
    // for ten seconds, that has timed out as well.
    void Expect() { silence = silence.value_or(0); }
    void Heard() { silence.reset(); }

    void Request(const auto& message, Wait wait = Ordinary) {
        Add({Pack(message), [=, this] {
                 pendingRequest = wait;
                 Send(message);
             }});
    }

    // Does now, or as soon as no request waits, what an answer on its way may change, such as a request that names a
    // place in the bags. Features have their own WhenFree, which ends with them.
    void WhenFree(std::function<void()> act) { Add({{}, std::move(act)}); }

    bool IsWaiting() const { return pendingRequest != None; }
    bool IsWaiting(Wait wait) const { return pendingRequest == wait; }
    void Answered() { pendingRequest = None; } // by the answer's owner, and at every Error
    void Update(float seconds);

    Signal<Wait> timedOut;

private:
    friend class Feature;
    friend class EarlyMessages;

    struct Step {
        std::vector<std::byte> request; // as it is sent, or nothing
        std::function<void()> act;
    };

    static std::vector<std::byte> Pack(const auto& message) {
        std::vector<std::byte> frame(Kesk::Net::Frame::MaxSize);
        auto written = Kesk::Net::StreamWriter(frame).Write(message);
        return {written.begin(), written.end()};
    }

    void Add(Step step);
    void Do(Step step);

    Net::ServerClient& server;
    Kesk::Net::Bindings bindings;
    Wait pendingRequest = None;
    float waited = 0;
    std::optional<float> silence; // since Expect, if nothing was heard
    std::vector<std::byte> lastRequest;
    std::deque<Step> later;
};

}

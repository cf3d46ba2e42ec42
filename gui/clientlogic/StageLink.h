#pragma once

#include "base/Signal.h"
#include "net/protocol/Bindings.h"
#include "net/protocol/ServerClient.h"

#include <deque>
#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// All that the stage sees of its connection. One request at a time waits for its answer; what is asked for meanwhile
// follows in its order, so that nothing is dropped. The same request twice in a row is sent once.
class StageLink {
public:
    enum Wait { None, Ordinary, Cash, Revive }; // given up after 10 s, 15 s, never

    explicit StageLink(Net::ServerClient& server);
    void BeginStage();
    void Send(const auto& message) { server.Send(message); }

    // For what the client shows before the server confirms it, as the hero's next step: if no message at all comes
    // within ten seconds, that is a time-out, too.
    void Expect() { silence = silence.value_or(0); }
    void Heard() { silence.reset(); }

    void Request(const auto& message, Wait wait = Ordinary) {
        Add({Pack(message), [=, this] {
                 pendingRequest = wait;
                 Send(message);
             }});
    }

    // Runs `act` once no request waits, since an answer may change what it rests on, such as a place in the bags.
    // Features have their own WhenFree, which ends with them.
    void WhenFree(std::function<void()> act) { Add({{}, std::move(act)}); }

    bool IsWaiting() const { return pendingRequest != None; }
    bool IsWaiting(Wait wait) const { return pendingRequest == wait; }
    void Answered() { pendingRequest = None; } // called by who handles the answer, and at every Error
    void Update(float seconds);

    Signal<Wait> timedOut;

private:
    friend class Feature;
    friend class EarlyMessages;

    struct Step {
        std::vector<std::byte> request; // its bytes, by which a repeated one is known; empty for WhenFree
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
    std::optional<float> silence; // seconds since Expect, unless a message has come
    std::vector<std::byte> lastRequest;
    std::deque<Step> later;
};

}

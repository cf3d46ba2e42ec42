/*
 * Lets one request at a time wait for its answer and holds back later steps in a queue. Add runs a
 * step at once if the link is free, and Update drains the queue after an answer or a time-out.
 */
#include "gui/clientlogic/StageLink.h"

#include "net/protocol/stage/Connection.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

StageLink::StageLink(Net::ServerClient& server) : server(server), bindings(server.GetParser()) {
    bindings.On<Net::Protocol::Stage::FromServer::Error>([this](const auto&) { Answered(); });
}

void StageLink::BeginStage() {
    Answered();
    Heard();
    later.clear();
}

void StageLink::Add(Step step) {
    if (!IsWaiting()) return Do(std::move(step));
    // Only the step just before counts: A, A is sent once, but A, B, A keeps all three. Steps
    // without a request are never taken for repeats.
    bool again = !step.request.empty() && step.request == (later.empty() ? lastRequest : later.back().request);
    if (!again) later.push_back(std::move(step));
}

void StageLink::Do(Step step) {
    if (!step.request.empty()) {
        waited = 0;
        lastRequest = std::move(step.request);
    }
    step.act();
}

void StageLink::Update(float seconds) {
    waited += seconds;
    if (silence) *silence += seconds;
    // The exchange clears the wait before the signal is raised, so a listener finds the link free.
    if ((pendingRequest == Ordinary && waited > 10) || (pendingRequest == Cash && waited > 15))
        timedOut(std::exchange(pendingRequest, None));
    else if (silence > 10 && (pendingRequest == None || pendingRequest == Revive)) {
        Heard();
        timedOut(None);
    }
    // A step that sends a request normally makes the link wait again and so ends the loop; steps
    // without one run on in order.
    while (!IsWaiting() && !later.empty()) {
        Step next = std::move(later.front());
        later.pop_front();
        Do(std::move(next));
    }
}

}

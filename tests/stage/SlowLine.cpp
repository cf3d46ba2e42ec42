#include "tests/stage/SlowLine.h"

namespace Kesk::Tests {

int SlowLine::End::Received(std::span<std::byte> data) {
    int due = line.frame + line.delay();
    if (!sent.empty()) due = std::max(due, sent.back().first);
    sent.emplace_back(due, std::vector(data.begin(), data.end()));
    return int(data.size());
}

void SlowLine::Step() {
    if (int socket = acceptor.Accept(); socket != -1) {
        for (auto& end : ends) end = std::make_unique<End>(*this);
        ends[0]->other = ends[1].get();
        ends[1]->other = ends[0].get();
        ends[0]->channel.Attach(socket);
        ends[1]->channel.Connect("127.0.0.1", server);
    }
    if (standsStill) return;
    ++frame;
    for (auto& end : ends)
        while (end && end->other->channel.IsConnected() && !end->sent.empty() && end->sent.front().first <= frame) {
            end->other->channel.Send(end->sent.front().second);
            end->sent.pop_front();
        }
}

}

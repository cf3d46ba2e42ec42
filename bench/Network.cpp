/*
 * Measures what a client spends on receiving the moves of 200 players, over a real local
 * connection. The server end sends what is due in each frame, and then the client's update and
 * dispatch are timed. Writing and sending the messages stays outside the measurement.
 */
#include "base/net/TcpAcceptor.h"
#include "bench/Bench.h"
#include "net/protocol/StageClient.h"
#include "net/protocol/stage/Objects.h"

namespace Kesk::Bench {

namespace {

// Listens for both ends. Received reports all bytes as used up, so none are kept.
struct Nobody : Net::ISocketListener, Vorxen::Net::StageClient::IEventListener {
    void Connected(bool) override {}
    int Received(std::span<std::byte> data) override { return int(data.size()); }
    void Closed() override {}
    void Connected() override {}
    void Disconnected() override {}
};

}

void MeasureCrowd() {
    using Vorxen::Net::Protocol::Stage::FromServer::ChangeAction;
    constexpr int Players = 200, Updates = 5, Frames = 60, Seconds = 20;

    Nobody nobody;
    Net::TcpAcceptor acceptor;
    Net::TcpChannel server(nobody, 1 << 20);
    Vorxen::Net::StageClient client;
    client.SetListener(&nobody);
    client.Connect("127.0.0.1", acceptor.GetPort(), "");
    auto& network = Net::NetworkSystem::Instance();
    while (!client.IsConnected()) network.Update(0.001f);
    // The system completes the connection before it is accepted, so the client can be connected
    // already.
    server.Attach(acceptor.Accept());

    Math::Vector3 positions[Players];
    int moved = 0;
    Net::Bindings bindings(client.GetParser());
    bindings.On<ChangeAction>([&](const auto& m) {
        positions[m.objectserial] = m.positoin;
        ++moved;
    });

    std::byte buffer[Net::Frame::MaxSize];
    double time = 0;
    int sent = 0;
    for (int frame = 1; frame <= Frames * Seconds; ++frame) {
        Net::StreamWriter writer(buffer);
        // Counts against the total due so far, so that no fraction is lost: 16 after the first
        // frame, 33 after the second, 50 after the third, 1000 after a second.
        for (; sent < frame * Players * Updates / Frames; ++sent)
            server.Send(writer.Write(ChangeAction{.objectserial = uint32_t(sent % Players),
                .animation = 19981,
                .positoin = {float(sent), 0, 1},
                .direction = {1, 0, 0}}));
        time += Time([&] {
            network.Update(0);
            client.Dispatch();
        });
    }
    // Whatever was sent must have arrived by the last frame, or the time is not that of the whole
    // work.
    if (moved != sent) std::abort();
    // 0.2 seconds of work in 20 seconds of play are 1 %.
    Print("200 players moving: share of a frame in %", 100 * time / Seconds, "at most 2");
}

}

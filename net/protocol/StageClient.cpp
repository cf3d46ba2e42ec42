/*
 * Runs a stage connection from handshake to loss. The server's Way brings the cipher key, the
 * client replies with its own key, and each list that arrives triggers the next request until Join
 * is sent. Messages are handled inside Dispatch, while a worker thread calls Update to keep the
 * connection alive, so the state both use is guarded by the sending lock. An end by the server is
 * only noted at first and reported after delivery.
 */
#include "net/protocol/StageClient.h"

#include "net/protocol/PvpClient.h"
#include "net/protocol/pvp/Connection.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"

namespace Kesk::Vorxen::Net {

using namespace Protocol::Stage;

StageClient::StageClient(PvpClient* pvpClient, std::chrono::milliseconds silence)
    : ServerClient(409600, Delivery::Called), pvpClient(pvpClient), silence(silence) {
    bindings.On<FromServer::Way>([&](const auto& m) {
        {
            // Other threads may be sending, and the cipher must not change in the middle of a
            // frame. The key is also kept apart, because the cipher's own copy advances with each
            // byte while Alive repeats the original number.
            std::lock_guard guard(sending);
            encryptKey = m.EncryptKey;
            cipher.SetKey(m.EncryptKey);
        }
        listener->WayReceived();
        Send(ToServer::Stage{StringUtil::ToWide(secukey), ProtocolVersion});
    });
    bindings.On<FromServer::Stage>([&](const auto& m) {
        {
            // The lock ends before the listener is called, so its callback doesn't hold up other
            // senders.
            std::lock_guard guard(sending);
            joined = true;
        }
        listener->StageStarted(m.charactername, m.targetStage);
    });
    bindings.On<FromServer::ListSkill>([&](const auto& m) {
        listener->SkillListed(m.listskill);
        Send(ToServer::ListItem{});
    });
    bindings.On<FromServer::ListItem>([&](const auto& m) {
        listener->ItemListed(m.listitem);
        Send(ToServer::ListQuickSlot{});
    });
    bindings.On<FromServer::ListQuickSlot>([&](const auto& m) {
        listener->QuickSlotListed(m.quickslotlist);
        Send(ToServer::Join{});
    });
    bindings.On<FromServer::PvpMissionCleared>([&](const auto&) {
        Log(Level::Info, L"PvpMissionCleared");
        // The explicit this matters: the bare name would capture the constructor's parameter by
        // reference, which is gone when the handler runs.
        if (this->pvpClient) this->pvpClient->Send(Protocol::Pvp::ToServer::PvpMissionCleared{});
    });
    bindings.On<FromServer::Terminate>([&](const auto&) { ended = true; });
    // Comes last, since the worker thread may call Update from here on.
    Kesk::Net::NetworkSystem::Instance().AddUpdater(*this);
}

StageClient::~StageClient() { Kesk::Net::NetworkSystem::Instance().RemoveUpdater(*this); }

void StageClient::Connect(const std::string& address, int port, const std::string& key) {
    Log(Level::Info, L"connecting at %s:%d", StringUtil::ToWide(address), port);
    // Also drops an end of the old connection that was not yet reported, so it can't be taken for
    // the end of the new one.
    Close();
    secukey = key;
    channel.Connect(address, port);
}

void StageClient::Close() {
    if (IsConnected()) Log(Level::Info, L"connection closing by client");
    std::lock_guard guard(sending);
    joined = ended = false;
    channel.Close();
}

void StageClient::Dispatch() {
    channel.Deliver();
    // Only now, so that handlers of the last messages still find their connection's state.
    if (std::exchange(ended, false)) {
        Log(Level::Info, L"connection closed by server");
        Disconnected();
    }
}

void StageClient::SendFrame(std::span<std::byte> frame) {
    // Enciphers in place and moves the counter on by the frame's length: from 100, a frame of 12
    // bytes leaves it at 112. Frames must therefore leave in the order they were enciphered, which
    // the lock held by Send ensures.
    cipher.Transform(frame);
    channel.Send(frame);
    lastSend = std::chrono::steady_clock::now();
}

void StageClient::Connected(bool ok) {
    // Nothing is sent yet; the first message waits for the server's Way.
    if (ok) return listener->Connected();
    Log(Level::Info, L"connection closing by client");
    Log(Level::Info, L"connection faild");
    Disconnected();
}

void StageClient::Disconnected() {
    // Closes before the listener is called, so that a connection it opens in its callback
    // survives.
    Close();
    listener->Disconnected();
    if (pvpClient) pvpClient->Send(Protocol::Pvp::ToServer::StageDisconnected{});
}

void StageClient::Update() {
    // Send takes this lock again, which works because the mutex is recursive. With the default
    // silence of 10 seconds, Alive goes out at the first call after more than that has passed
    // since the last frame.
    std::lock_guard guard(sending);
    if (joined && std::chrono::steady_clock::now() - lastSend > silence) Send(ToServer::Alive{encryptKey});
}

}

#pragma once

#include "base/net/NetworkSystem.h"
#include "net/protocol/Bindings.h"
#include "net/protocol/PlayerRecords.h"
#include "net/protocol/ServerClient.h"
#include "net/protocol/StreamCipher.h"

namespace Kesk::Vorxen::Net {

class PvpClient;

// The connection to the server of a stage, a square or a match. It enciphers what it sends, answers the handshake, asks
// for the lists and keeps the connection alive.
class StageClient : public ServerClient, Kesk::Net::NetworkSystem::IUpdater {
public:
    class IEventListener {
    public:
        virtual void Connected() = 0;

        // Once for each connection that failed, broke or was ended by the server.
        virtual void Disconnected() = 0;
        virtual void WayReceived() {}
        virtual void StageStarted(const std::wstring& /*characterName*/, const StageLocation& /*stage*/) {}
        virtual void QuickSlotListed(const std::vector<QuickSlot>& /*quickSlots*/) {}
        virtual void SkillListed(const std::vector<Skill>& /*skills*/) {}
        virtual void ItemListed(const std::vector<ItemSlot>& /*items*/) {}

    protected:
        ~IEventListener() = default;
    };

    // The PvP server is told of lost connections and cleared missions.
    explicit StageClient(PvpClient* pvpClient = nullptr, std::chrono::milliseconds silence = std::chrono::seconds(10));
    ~StageClient();

    // Needed before the first Connect.
    void SetListener(IEventListener* newListener) { listener = newListener; }

    void Connect(const std::string& address, int port, const std::string& key);

    // The listener isn't called.
    void Close();

    // True once the server has accepted the key.
    bool IsJoined() const { return joined; }

    // Handles what has arrived. It waits for this call, because connections are polled while a stage loads.
    void Dispatch();

    // Handles a message as if the server had sent it. For tests.
    template <class Message> void DispatchLocally(const Message& message) {
        std::vector<std::byte> frame(Kesk::Net::Frame::MaxSize);
        parser.Parse(Kesk::Net::StreamWriter(frame).Write(message));
    }

private:
    void SendFrame(std::span<std::byte> frame) override;
    void Connected(bool ok) override;
    void Closed() override { ended = true; }
    void Disconnected();

    // Sends Alive when nothing else was sent for a while. Called by the worker thread.
    void Update() override;

    IEventListener* listener = nullptr;
    PvpClient* const pvpClient;
    const std::chrono::milliseconds silence;
    std::string secukey;
    bool ended = false; // by the other side, which the listener doesn't know yet

    // The worker thread reads these under the lock of sending.
    bool joined = false;
    uint32_t encryptKey = 0;
    Kesk::Net::StreamCipher cipher{true};
    std::chrono::steady_clock::time_point lastSend;

    Kesk::Net::Bindings bindings{parser};
};

}

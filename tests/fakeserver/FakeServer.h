#pragma once

#include "gui/clientlogic/StageState.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Objects.h"

#include <gtest/gtest.h>

namespace Kesk::Tests {

// A connection that keeps what is sent and parses what the test tells it.
class FakeServer : public Vorxen::Net::ServerClient {
public:
    FakeServer() : ServerClient(0) {}

    template <class Message> void Tell(const Message& message) {
        std::vector<std::byte> frame(Kesk::Net::Frame::MaxSize);
        parser.Parse(Kesk::Net::StreamWriter(frame).Write(message));
    }

    // The messages of a type that were sent since the last call for it.
    template <class Message> std::vector<Message> Take() {
        std::vector<Message> taken;
        std::erase_if(sent, [&](std::vector<std::byte>& frame) {
            if (Kesk::Net::Frame{frame}.GetTypeId() != Kesk::Net::TypeId<Message>) return false;
            taken.push_back(Kesk::Net::StreamReader(frame).Read<Message>());
            return true;
        });
        return taken;
    }

    std::vector<std::vector<std::byte>> sent;

private:
    void Connected(bool) override {}
    void Closed() override {}
    void SendFrame(std::span<std::byte> frame) override { sent.emplace_back(frame.begin(), frame.end()); }
};

// The rules of a stage over the shipped data, without a screen.
class StateTest : public testing::Test {
protected:
    static constexpr uint32_t Me = 1; // the local player's serial; his name is "Alice"

    StateTest();

    // Begins the stage of this Id, and lets the local player appear in it.
    void Enter(const std::wstring& stageId = L"square", int classType = 0, uint16_t level = 10, uint32_t money = 1000);
    void AddPlayer(uint32_t serial, const std::wstring& name, uint16_t team = 1);
    void AddNpc(uint32_t serial, const std::wstring& name, uint16_t team = 2);

    // What the key's text reads in a box.
    static std::wstring BoxText(const std::wstring& key);

    const bool data;
    FakeServer server;
    Vorxen::Session session;
    Vorxen::VorxenUIForCEGUI::GUI::StageState state{server, session};
    std::vector<std::wstring> boxes, lines; // the notices so far

private:
    std::shared_ptr<void> heardBoxes, heardLines;
};

}

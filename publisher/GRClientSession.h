#pragma once

#include "publisher/Record.h"
#include "runtime/grcogame/Service.h"

#include <functional>
#include <map>
#include <mutex>

namespace Kesk::Vorxen::GarnoManager {

// The window messages that bring events.
constexpr uint32_t MessengerMessage = 1124, ChatSessionMessage = 1224, GuildRoomMessage = 1324;

// What to do for each event, by its name.
using EventHandlers = std::map<std::string_view, std::function<void(const Record& event)>>;

// The way to the publisher's service, and what it last told about the user.
class GRClientSession {
public:
    enum Status { LoggedOn = 10, UseAfterLogin = 14 };

    explicit GRClientSession(GrcoGame::IService& service) : service(service) {}

    // Calls a function of the schemas with its fields in order; rooms and chat sessions are named by their serial.
    // Without a reply the result is 0 and all else has its presets.
    Record CallGRFunc(std::string_view function, std::vector<Value> fields = {}, uint32_t serial = 0);

    // The result alone: 1 when the service did what was asked.
    uint32_t Request(std::string_view function, std::vector<Value> fields = {}, uint32_t serial = 0) {
        return CallGRFunc(function, std::move(fields), serial)["result"].GetU32();
    }

    // Keeps what the service knows about the user.
    void GetMyInfo();
    void Clear();

    Record user{"UserInfo"};
    std::map<uint64_t, Record> guildOnlineInfos;

    // Who we are to the service. Nothing in the client knows it, so both stay 0.
    uint32_t gameCode = 0, ownNumber = 0;

private:
    GrcoGame::IService& service;
    std::mutex lock;
};

// Shortens a text to what fits into so many bytes.
std::wstring CutText(std::wstring text, size_t bytes);

}

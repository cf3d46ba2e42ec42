/*
 * Messages from the server that put text, a timer or a match event before the player. Fields
 * passes each member, with its label, to whatever visitor it is given, so one method can serve
 * reading and writing alike.
 */
#pragma once

#include "base/serializer/Stream.h"

namespace Kesk::Vorxen::Net::Protocol::Stage::FromServer {

struct DisplayText {
    enum Kind : uint32_t { SystemNotice, ChatNotice, Chat, Mission, Quest, QuestSuccess, Debug };

    static constexpr auto TypeName = L"DisplayText";
    uint32_t type = 0;
    std::wstring message;

    void Fields(auto& f) {
        f(L"type", type);
        f(L"message", message);
    }
};

struct DisplayTextEvent {
    static constexpr auto TypeName = L"DisplayTextEvent";
    uint32_t type = 0;
    uint16_t textId = 0;
    float param = 0;

    void Fields(auto& f) {
        f(L"type", type);
        f(L"textId", textId);
        f(L"param", param);
    }
};

struct DisplayTimer {
    enum Mode : uint32_t { Off, CountUp, CountDown };

    static constexpr auto TypeName = L"DisplayTimer";
    uint32_t type = 0;
    float seconds = 0;

    void Fields(auto& f) {
        f(L"type", type);
        f(L"seconds", seconds);
    }
};

struct PlayEvent {
    // The events of a match. Each island has its own, in its file.
    enum Event : int32_t { GetReady = 444, Fight, FirstCount = 451, LastCount = 455, Go };

    static constexpr auto TypeName = L"PlayEvent";
    int32_t eventid = 0;
    std::wstring param;

    void Fields(auto& f) {
        f(L"eventid", eventid);
        f(L"param", param);
    }
};

}

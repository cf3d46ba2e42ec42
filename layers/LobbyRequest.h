#pragma once

#include "layers/Lobby3.h"

#include <algorithm>
#include <span>

// What the files of the lobby share.
namespace Kesk::Vorxen::Mirvo::Layers {

struct LobbyRequest {
    int code;
    float seconds;
    const wchar_t *waitText, *logText;
    bool onTheThreshold = false; // logging in or out: without an answer, another server can be chosen
};

template <class Message> bool Lobby3::Ask(const LobbyRequest& next, const Message& message) {
    if (wait.IsOn() || !client.IsConnected()) return false;
    Await(next);
    client.Send(message);
    return true;
}

constexpr int32_t AnyOther = -1;

// What the player is told about the result of a request; without a text nothing.
struct ResultText {
    int32_t result;
    const wchar_t* text;
};

// Null when there is nothing to say.
inline const wchar_t* FindText(std::span<const ResultText> texts, int32_t result) {
    auto found =
        std::ranges::find_if(texts, [&](const auto& row) { return row.result == result || row.result == AnyOther; });
    return found == texts.end() ? nullptr : found->text;
}

}

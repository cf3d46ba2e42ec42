#pragma once

#include "net/protocol/stage/Objects.h"

#include <array>
#include <functional>
#include <string>

namespace Kesk::Vorxen::Mirvo::Layers {

// Turns the keys of a stage into its commands: the held direction, dashes by double tap, blows and skills.
class StageInput {
public:
    using Code = Net::Protocol::Stage::ToServer::Command::Code;
    using enum Net::Protocol::Stage::ToServer::Command::Code;

    // A direction's text is its digit on the number pad.
    using Listener = std::function<void(Code code, const std::wstring& text)>;

    explicit StageInput(Listener listener) : listener(std::move(listener)) {}

    // What a key layout binds: "L pressed", "Cast Slash".
    void OnInputEvent(const std::wstring& binding);
    void Update(float seconds, Math::Vector2 pad = {});

    void Disable(bool wanted);
    void StopMoving();
    void ReleaseKeys() { keys = {}; }
    void ClearDashToggle() { dashToggle = false; }

    bool movementAllowed = true;

private:
    static constexpr float DoubleTapWindow = 0.2f, ComboWindow = 0.03f;
    static constexpr int NoDirection = 5;

    struct Key {
        bool held = false;
        float sinceRelease = DoubleTapWindow;
    };

    int GetHeldDirection() const;
    void OnDash(bool pressed);
    void OnDirection(int key, bool pressed);
    void OnDoubleTap(int key);
    void Tell(Code code, int direction = NoDirection);

    Listener listener;
    bool disabled = true;
    std::array<Key, 10> keys; // by digit
    Math::Vector2 lastPad;
    bool moving = false;
    bool directionPending = false; // told once a frame
    float sinceDirectionChange = 0, tapTimer = 0;
    int armedDirection = NoDirection; // of a double tap, until one of another key makes it diagonal
    bool dashToggle = false;          // the dash key's next press goes back to running
    int lastDashDirection = NoDirection;
};

}

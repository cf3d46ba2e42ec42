#pragma once

namespace Kesk::Vorxen::Mirvo::Layers {

// The time in which something must happen, while there is one.
class Wait {
public:
    void Begin(float seconds) { left = seconds; }
    void End() { left = 0; }
    bool IsOn() const { return left > 0; }

    // True when the time is over just now.
    bool Update(float seconds) { return IsOn() && (left -= seconds) <= 0; }

private:
    float left = 0;
};

}

#pragma once

namespace Kesk {

// A time that runs out, while there is one: in which something must happen, or for which it lasts.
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

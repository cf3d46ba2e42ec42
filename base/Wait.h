#pragma once

namespace Kesk {

// A count-down: something must happen before its end, or lasts until then.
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

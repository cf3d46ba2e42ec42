#include "session/Session.h"

namespace Kesk::Vorxen {

using std::chrono::steady_clock;

ServerClock::ServerClock(const DateTime& now) : toldAt(steady_clock::now()) {
    if (now.IsValid()) told = now;
}

int64_t ServerClock::GetSecondsUntil(const DateTime& moment) const {
    constexpr int64_t TicksPerSecond = 10'000'000, OnTheWay = 2; // in seconds, that its time took to come
    auto passed = std::chrono::duration_cast<std::chrono::seconds>(steady_clock::now() - toldAt).count() + OnTheWay;
    return (DateTimeSpan(moment) - DateTimeSpan(told.value_or(DateTime::Now()))).ticks / TicksPerSecond -
           (told ? passed : 0);
}

bool Session::MayListSquares() {
    auto now = steady_clock::now();
    if (squaresAskedFor && now - *squaresAskedFor < std::chrono::seconds(5)) return false;
    squaresAskedFor = now;
    return true;
}

}

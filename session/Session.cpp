#include "session/Session.h"

namespace Kesk::Vorxen {

using std::chrono::steady_clock;

ServerClock::ServerClock(const DateTime& now) : toldAt(steady_clock::now()) {
    if (now.IsValid()) told = now;
}

// A server's date may be none, or end a day at 24:00, so it isn't checked.
static int64_t CountSeconds(const DateTime& moment) {
    const DateTime::Time& time = moment.time;
    return moment.date.GetDayNumber() * int64_t(86400) + time.Hour * 3600 + time.Minute * 60 + time.Second;
}

int64_t ServerClock::GetSecondsUntil(const DateTime& moment) const {
    constexpr int OnTheWay = 2; // seconds that its time took to come
    const int64_t left = CountSeconds(moment) - CountSeconds(told.value_or(DateTime::Now()));
    if (!told) return left;
    return left - std::chrono::duration_cast<std::chrono::seconds>(steady_clock::now() - toldAt).count() - OnTheWay;
}

bool Session::MayListSquares() {
    auto now = steady_clock::now();
    if (squaresAskedFor && now - *squaresAskedFor < std::chrono::seconds(5)) return false;
    squaresAskedFor = now;
    return true;
}

}

#pragma once

#include "base/net/ConnectionPool.h"

#include <functional>
#include <map>
#include <optional>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// How full the servers are, as a web page tells: for each server its name, U+000B, its code, U+000B, its population and
// U+0008, all in one line.
class ServerPopulationInfo : Kesk::Net::HttpListener {
public:
    // Of 12, or one of these.
    enum { Unknown = -1, Full = 13, Closed = 99 };

    // Goes on counting the periods of the page before.
    ServerPopulationInfo(int& periods, std::function<void()> updated) : periods(periods), updated(std::move(updated)) {}

    // Asks every second at first, later every ten.
    void Update(float seconds);
    float GetPeriod() const { return periods < 6 ? 1.0f : 10.0f; }

    // What was asked before is forgotten.
    void RequestInfo();

    // The last answer, also when another request got none.
    int GetPopulation(int serverCode) const;
    bool HasAnswer() const { return !populations.empty(); }

private:
    void HttpCompleted(Kesk::Net::Http::Response& response) override;

    int& periods;
    std::function<void()> updated;
    std::map<int, int> populations; // by server code
    float elapsed = 0;
    bool waiting = false;
    std::optional<Kesk::Net::Http::ConnectionPool> pool;
};

}

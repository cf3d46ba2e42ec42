#pragma once

#include <deque>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The fifth line within five seconds still goes out, and blocks the next ten seconds.
class ChatFloodGuard {
public:
    bool CanSend(double now) {
        if (!sent.empty() && now - sent.front() > 5) sent.pop_front();
        if (now <= blockedUntil) return false;
        sent.push_back(now);
        if (sent.size() == 5) {
            blockedUntil = now + 10;
            sent.clear();
        }
        return true;
    }

private:
    std::deque<double> sent;
    double blockedUntil = -1;
};

}

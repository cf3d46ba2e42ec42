#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

namespace Kesk::Net {

class TcpChannel;

// The dotted IPv4 addresses of a host; asking may take seconds.
std::vector<std::string> FindAddresses(const std::string& host);

// Polls all connections of the process on the caller's thread. A thread of its own runs the updaters.
class NetworkSystem {
public:
    class IUpdater {
    public:
        virtual void Update() = 0;

    protected:
        ~IUpdater() = default;
    };

    static NetworkSystem& Instance();

    NetworkSystem();

    std::wstring GetHostName() const;

    // Those by which others reach this machine, as its network cards have them: no name server is asked.
    std::vector<std::wstring> GetHostAddresses() const;

    // The first one, or "0.0.0.0".
    std::wstring GetHostAddress() const;

    // Polls each connection once, which calls the listeners, then sleeps.
    void Update(float seconds);

    // How often the updaters run: never (0), every 10 s, 1 s, 100 ms, 10 ms, 1 ms, or all the time (6). For tests.
    void SetPeriod(int level);

    // A removed updater is not called again, not even by a pass that is under way.
    void AddUpdater(IUpdater& updater);
    void RemoveUpdater(IUpdater& updater);

private:
    friend TcpChannel;

    void RunUpdaters(std::stop_token stop);

    std::vector<TcpChannel*> channels; // null where one has gone
    std::recursive_mutex lock;         // an updater may remove itself
    std::set<IUpdater*> updaters;
    std::chrono::milliseconds period{10};
    std::condition_variable_any stopping;
    std::jthread worker;
};

}

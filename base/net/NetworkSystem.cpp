/*
 * Looks up IPv4 addresses and drives the process's network work on two threads. Update polls the
 * channels on the caller's thread, while the worker runs the updaters with the lock held. The
 * channel list is used without that lock, so channels must be created, polled and destroyed on one
 * thread.
 */
#include "base/net/NetworkSystem.h"

#include "base/Log.h"
#include "base/net/TcpChannel.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <loki/Singleton.h>
#include <net/if.h>
#include <netdb.h>
#include <unistd.h>

namespace Kesk::Net {

static std::string ToText(const sockaddr& address) {
    char text[INET_ADDRSTRLEN];
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in&>(address).sin_addr, text, sizeof text);
    return text;
}

std::vector<std::string> FindAddresses(const std::string& host) {
    // The family makes the cast in ToText valid, and the socket type keeps an address from being
    // listed once for each type.
    addrinfo wanted{.ai_family = AF_INET, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    std::vector<std::string> addresses;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found)) return addresses;
    for (addrinfo* info = found; info; info = info->ai_next) addresses.push_back(ToText(*info->ai_addr));
    freeaddrinfo(found);
    return addresses;
}

NetworkSystem& NetworkSystem::Instance() { return Loki::SingletonHolder<NetworkSystem>::Instance(); }

// The worker is the last member, so all that it uses exists before it starts and outlives its
// join.
NetworkSystem::NetworkSystem() : worker([this](std::stop_token stop) { RunUpdaters(stop); }) {}

std::wstring NetworkSystem::GetHostName() const {
    char name[256] = "";
    if (gethostname(name, sizeof name - 1)) Log(Level::Trace, L"NetworkClint::SetHostName() - errorCode == %d", errno);
    return StringUtil::ToWide(name);
}

std::vector<std::wstring> NetworkSystem::GetHostAddresses() const {
    std::vector<std::wstring> addresses;
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces)) return addresses;
    for (ifaddrs* one = interfaces; one; one = one->ifa_next)
        if (one->ifa_addr && one->ifa_addr->sa_family == AF_INET && !(one->ifa_flags & IFF_LOOPBACK))
            addresses.push_back(StringUtil::ToWide(ToText(*one->ifa_addr)));
    freeifaddrs(interfaces);
    return addresses;
}

std::wstring NetworkSystem::GetHostAddress() const {
    std::vector<std::wstring> addresses = GetHostAddresses();
    return addresses.empty() ? L"0.0.0.0" : addresses.front();
}

void NetworkSystem::Update(float seconds) {
    // Channels that go only leave a null, because the loop below may be running then. The list
    // shrinks here, where no index is in use.
    std::erase(channels, nullptr);
    // A listener may create and destroy channels.
    for (size_t i = 0; i < channels.size(); ++i)
        if (channels[i]) channels[i]->Poll();
    std::this_thread::sleep_for(std::chrono::duration<float>(seconds));
}

void NetworkSystem::SetPeriod(int level) {
    using namespace std::chrono_literals;
    // Levels outside 0 to 6 change nothing. Level 4, 10 ms, equals the initial period.
    constexpr std::chrono::milliseconds periods[] = {24h * 365, 10s, 1s, 100ms, 10ms, 1ms, 0ms};
    std::lock_guard guard(lock);
    if (level >= 0 && level < int(std::size(periods))) period = periods[level];
}

void NetworkSystem::AddUpdater(IUpdater& updater) {
    std::lock_guard guard(lock);
    updaters.insert(&updater);
}

// From another thread this waits until a running pass is over, so the updater may be destroyed
// afterwards.
void NetworkSystem::RemoveUpdater(IUpdater& updater) {
    std::lock_guard guard(lock);
    updaters.erase(&updater);
}

void NetworkSystem::RunUpdaters(std::stop_token stop) {
    std::unique_lock guard(lock);
    while (!stop.stop_requested()) {
        // The condition is never true, so only the period or a stop request ends the wait. The
        // lock is free meanwhile, which is when other threads can add and remove updaters.
        stopping.wait_for(guard, stop, period, [] { return false; });
        for (auto updater = updaters.begin(); updater != updaters.end();) {
            IUpdater* current = *updater;
            current->Update();
            // The updater may have removed itself, which leaves its iterator invalid. Looking for
            // the next greater pointer works without it and doesn't touch the object.
            updater = updaters.upper_bound(current);
        }
    }
}

}

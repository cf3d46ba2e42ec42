#include "base/net/NetworkSystem.h"

#include "base/StringUtil.h"
#include "base/net/TcpChannel.h"

#include <arpa/inet.h>
#include <loki/Singleton.h>
#include <netdb.h>
#include <unistd.h>

namespace Kesk::Net {

std::vector<std::string> FindAddresses(const std::string& host) {
    addrinfo wanted{.ai_family = AF_INET, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    std::vector<std::string> addresses;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found)) return addresses;
    for (addrinfo* info = found; info; info = info->ai_next) {
        char text[INET_ADDRSTRLEN];
        inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(info->ai_addr)->sin_addr, text, sizeof text);
        addresses.push_back(text);
    }
    freeaddrinfo(found);
    return addresses;
}

NetworkSystem& NetworkSystem::Instance() { return Loki::SingletonHolder<NetworkSystem>::Instance(); }

NetworkSystem::NetworkSystem() : worker([this](std::stop_token stop) { RunUpdaters(stop); }) {}

std::wstring NetworkSystem::GetHostName() const {
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    return StringUtil::ToWide(name);
}

std::vector<std::wstring> NetworkSystem::GetHostAddresses() const {
    std::vector<std::wstring> addresses;
    for (const std::string& address : FindAddresses(StringUtil::ToNarrow(GetHostName())))
        addresses.push_back(StringUtil::ToWide(address));
    return addresses;
}

std::wstring NetworkSystem::GetHostAddress() const {
    std::vector<std::wstring> addresses = GetHostAddresses();
    return addresses.empty() ? L"0.0.0.0" : addresses.front();
}

void NetworkSystem::Update(float seconds) {
    std::erase(channels, nullptr);
    // A listener may create and destroy channels.
    for (size_t i = 0; i < channels.size(); ++i)
        if (channels[i]) channels[i]->Poll();
    std::this_thread::sleep_for(std::chrono::duration<float>(seconds));
}

void NetworkSystem::SetPeriod(int level) {
    using namespace std::chrono_literals;
    constexpr std::chrono::milliseconds periods[] = {24h * 365, 10s, 1s, 100ms, 10ms, 1ms, 0ms};
    std::lock_guard guard(lock);
    if (level >= 0 && level < int(std::size(periods))) period = periods[level];
}

void NetworkSystem::AddUpdater(IUpdater& updater) {
    std::lock_guard guard(lock);
    updaters.insert(&updater);
}

void NetworkSystem::RemoveUpdater(IUpdater& updater) {
    std::lock_guard guard(lock);
    updaters.erase(&updater);
}

void NetworkSystem::RunUpdaters(std::stop_token stop) {
    std::unique_lock guard(lock);
    while (!stop.stop_requested()) {
        stopping.wait_for(guard, stop, period, [] { return false; });
        for (auto updater = updaters.begin(); updater != updaters.end();) {
            IUpdater* current = *updater;
            current->Update();
            updater = updaters.upper_bound(current);
        }
    }
}

}

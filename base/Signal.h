#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

namespace Kesk {

// Calls its listeners in the order of Connect, each as long as it keeps what that returned. They may connect and leave
// during a call; a new one hears the next.
template <class... Args> class Signal {
public:
    using Listener = std::function<void(Args...)>;

    [[nodiscard]] std::shared_ptr<void> Connect(Listener listener) {
        if (!raised) std::erase_if(listeners, [](const auto& known) { return known.expired(); });
        auto kept = std::make_shared<Listener>(std::move(listener));
        listeners.push_back(kept);
        return kept;
    }

    // False when nobody listens.
    bool operator()(Args... args) const {
        struct Count {
            int& raised;
            ~Count() { --raised; }
        } count{++raised};

        bool heard = false;
        for (size_t i = 0, known = listeners.size(); i < known; ++i)
            if (auto listener = listeners[i].lock()) {
                heard = true;
                (*listener)(args...);
            }
        return heard;
    }

    bool IsHeard() const {
        return std::ranges::any_of(listeners, [](const auto& known) { return !known.expired(); });
    }

private:
    std::vector<std::weak_ptr<Listener>> listeners;
    mutable int raised = 0;
};

}

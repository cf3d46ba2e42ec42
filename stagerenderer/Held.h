#pragma once

#include "base/com_ptr.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

// Keeps an effect or a sound, and stops it when it lets go.
template <class T> class Held {
public:
    Held(com_ptr<T> held = {}) : held(std::move(held)) {}
    Held(Held&&) = default;
    ~Held() {
        if (held) held->Stop();
    }

    Held& operator=(Held other) {
        std::swap(held, other.held);
        return *this;
    }

    T* operator->() const { return held.Get(); }
    explicit operator bool() const { return bool(held); }

private:
    com_ptr<T> held;
};

}

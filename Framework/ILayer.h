#pragma once

#include "runtime/System.h"

#include <string>

namespace Kesk::Vorxen::Framework {

// One screen of the game.
class ILayer {
public:
    virtual ~ILayer() = default;

    virtual const std::wstring& GetName() const = 0;

    // Once, when the layer system takes the layer.
    virtual void Initialize(System&) {}

    // True keeps the frame from the layers that were shown earlier.
    virtual bool Update(System&, float /*seconds*/) { return false; }
    virtual void Render(System&) {}

    // The layer became or ceased to be one of the visible ones.
    virtual void OnShow() {}
    virtual void OnHide() {}

    // The layer's own way to show and hide itself; true when that is all there is to do.
    virtual bool Show() { return false; }
    virtual bool Hide() { return false; }
};

}

#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Kesk::Input {

// Something that the player asked for by key; only the name "xscript" has an effect, its parameter is a script line.
struct InputAction {
    uint32_t flags = 0;
    std::wstring name, parameter;
    int32_t value = 0;
};

// The actions of one frame.
class InputBuffer {
public:
    void Add(InputAction action) { actions.push_back(std::move(action)); }
    void Clear() {
        actions.clear();
        mask = 0;
    }

    // Actions with one of these flags are passed over. Unused by the game.
    void Mask(uint32_t flags) { mask |= flags; }
    void Unmask(uint32_t flags) { mask &= ~flags; }

    template <class Visitor> void Visit(Visitor visit) const {
        for (const InputAction& action : actions)
            if (!(action.flags & mask)) visit(action);
    }

private:
    std::vector<InputAction> actions;
    uint32_t mask = 0;
};

}

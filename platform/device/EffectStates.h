#pragma once

#include "platform/device/ID3DXEffect.h"

namespace Kesk {

// Finds a state of an effect file by its name; nothing when there is none.
struct EffectStateName {
    const char* name;
    EffectState::Kind kind;
    uint32_t type;
    std::span<const std::pair<const char*, uint32_t>> values; // names that it takes besides numbers
};
const EffectStateName* FindEffectState(std::string_view name);

}

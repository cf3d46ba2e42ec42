#pragma once

#include "platform/device/Direct3D9.h"

#include <array>
#include <span>
#include <string>

namespace Kesk {

using TextureStage = std::array<uint32_t, TextureStageStateCount>;

// The shaders of draws that bring none of their own.
extern const char* const FixedVertexShader;
std::string MakeFixedPixelShader(std::span<const TextureStage> stages);

}

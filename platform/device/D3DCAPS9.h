/*
 * Declares the part of Direct3D 9's device capabilities that is used here: flag bits, masks for
 * whole lists of values, and the structure that holds them. The flags carry Direct3D's own numbers
 * and are tested with a bitwise and against the matching field.
 */
#pragma once

#include <cstdint>

namespace Kesk {

enum : uint32_t { D3DCAPS2_DYNAMICTEXTURES = 0x20000000 };
enum : uint32_t { D3DDEVCAPS_HWTRANSFORMANDLIGHT = 0x10000, D3DDEVCAPS_PUREDEVICE = 0x100000 };

enum : uint32_t {
    D3DPMISCCAPS_CULLNONE = 0x10,
    D3DPMISCCAPS_CULLCW = 0x20,
    D3DPMISCCAPS_CULLCCW = 0x40,
    D3DPMISCCAPS_COLORWRITEENABLE = 0x80,
    D3DPMISCCAPS_TSSARGTEMP = 0x400,
    D3DPMISCCAPS_BLENDOP = 0x800,
    D3DPMISCCAPS_PERSTAGECONSTANT = 0x8000,
    D3DPMISCCAPS_SEPARATEALPHABLEND = 0x20000,
};

enum : uint32_t {
    D3DPTEXTURECAPS_POW2 = 0x2,
    D3DPTEXTURECAPS_SQUAREONLY = 0x20,
    D3DPTEXTURECAPS_NONPOW2CONDITIONAL = 0x100,
};

enum : uint32_t {
    D3DPTFILTERCAPS_MINFLINEAR = 0x200,
    D3DPTFILTERCAPS_MIPFLINEAR = 0x20000,
    D3DPTFILTERCAPS_MAGFLINEAR = 0x2000000,
};

// One bit for each value of a list, the first value being the lowest bit.
enum : uint32_t {
    // Bit 24 stands for value 25, as the lists begin at 1.
    D3DTEXOPCAPS_MULTIPLYADD = 0x1000000,
    AllTextureOperations = 0x3FFFFFF, // D3DTEXTUREOP, 26 of them
    AllStencilOperations = 0xFF,      // D3DSTENCILOP
    AllComparisons = 0xFF,            // D3DCMPFUNC
    AllBlendFactors = 0x7FF,          // D3DBLEND
};

// Version 2.0 gives 0xFFFF0200 and 3.0 gives 0xFFFF0300, so versions can be compared as plain
// numbers. Each part must fit in 8 bits.
constexpr uint32_t PixelShaderVersion(int major, int minor) { return 0xFFFF0000 | major << 8 | minor; }

// Everything starts at 0, which claims no capability until it is filled in.
struct D3DCAPS9 {
    uint32_t Caps2 = 0, DevCaps = 0, PrimitiveMiscCaps = 0;
    uint32_t TextureCaps = 0, TextureFilterCaps = 0, TextureOpCaps = 0;
    uint32_t StencilCaps = 0, SrcBlendCaps = 0, DestBlendCaps = 0, AlphaCmpCaps = 0, ZCmpCaps = 0;
    int MaxTextureWidth = 0, MaxTextureHeight = 0, MaxSimultaneousTextures = 0, MaxTextureBlendStages = 0;
    int MaxPrimitiveCount = 0, MaxVertexIndex = 0, MaxStreams = 0, MaxStreamStride = 0;
    // Within the structure this name hides the function above.
    uint32_t PixelShaderVersion = 0;
};

}

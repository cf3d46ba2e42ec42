/*
 * Gives the code the types, numbers and small structures of Direct3D 9 without its own headers.
 * The numbers are part of the data: a DDS header's four letters become a D3DFORMAT by a cast, and
 * the effect reader stores states by these numbers. A number must therefore keep its value, even
 * where the list has gaps. The entries that end in Count are no states but bounds for lists that
 * are indexed by state.
 */
#pragma once

#include "base/Math.h"

#include <cstdint>

// Names and numbers of Direct3D 9: materials, effects and data files carry them.
namespace Kesk {

using HRESULT = int32_t;

constexpr HRESULT D3D_OK = 0;
// The failures from here on have the highest bit set, so as a signed HRESULT they are negative,
// while D3D_OK is 0.
constexpr HRESULT E_FAIL = HRESULT(0x80004005);
constexpr HRESULT D3DERR_DEVICELOST = HRESULT(0x88760868);
constexpr HRESULT D3DERR_DEVICENOTRESET = HRESULT(0x88760869);
constexpr HRESULT D3DERR_NOTAVAILABLE = HRESULT(0x8876086A);
constexpr HRESULT D3DERR_INVALIDCALL = HRESULT(0x8876086C);

// The first letter becomes the lowest byte, as a little-endian machine reads four letters from a
// file: "DXT1" gives 0x31545844. The array of five holds four letters and the closing zero, so a
// text of another length doesn't compile.
constexpr uint32_t FourCc(const char (&text)[5]) {
    return uint32_t(text[0]) | uint32_t(text[1]) << 8 | uint32_t(text[2]) << 16 | uint32_t(text[3]) << 24;
}

// The name lists the channels from the highest bit to the lowest.
enum D3DFORMAT : uint32_t {
    D3DFMT_UNKNOWN = 0,
    D3DFMT_R8G8B8 = 20,
    D3DFMT_A8R8G8B8 = 21,
    D3DFMT_X8R8G8B8 = 22,
    D3DFMT_R5G6B5 = 23,
    D3DFMT_X1R5G5B5 = 24,
    D3DFMT_A1R5G5B5 = 25,
    D3DFMT_A8 = 28,
    D3DFMT_D24S8 = 75,
    D3DFMT_D24FS8 = 83,
    // Compressed formats have their letters as their number, so GetFormat in DdsFile.cpp needs no
    // table for them. As the enum is fixed to uint32_t, a cast from any number in a file is well
    // defined, even if no name here fits it.
    D3DFMT_DXT1 = FourCc("DXT1"),
    D3DFMT_DXT2 = FourCc("DXT2"),
    D3DFMT_DXT3 = FourCc("DXT3"),
    D3DFMT_DXT4 = FourCc("DXT4"),
    D3DFMT_DXT5 = FourCc("DXT5"),
};

// What lives in default memory loses its content with the device.
enum D3DPOOL { D3DPOOL_DEFAULT = 0, D3DPOOL_MANAGED = 1, D3DPOOL_SYSTEMMEM = 2 };

// The values in these three lists are single bits, to be joined with |.
enum : uint32_t { D3DUSAGE_RENDERTARGET = 1, D3DUSAGE_DEPTHSTENCIL = 2, D3DUSAGE_DYNAMIC = 0x200 };
enum : uint32_t { D3DLOCK_READONLY = 0x10, D3DLOCK_NOOVERWRITE = 0x1000, D3DLOCK_DISCARD = 0x2000 };
enum : uint32_t { D3DCLEAR_TARGET = 1, D3DCLEAR_ZBUFFER = 2, D3DCLEAR_STENCIL = 4 };

// What a vertex holds, in this order: position, normal, colours, pairs of texture coordinates.
enum : uint32_t {
    D3DFVF_XYZ = 0x2,
    D3DFVF_NORMAL = 0x10,
    D3DFVF_DIFFUSE = 0x40,
    D3DFVF_SPECULAR = 0x80,
    // In Direct3D these two are a count of pairs that begins at bit 8, not separate flags: a
    // vertex with two pairs has D3DFVF_TEX2 alone.
    D3DFVF_TEX1 = 0x100,
    D3DFVF_TEX2 = 0x200,
};

enum D3DPRIMITIVETYPE {
    D3DPT_POINTLIST = 1,
    D3DPT_LINELIST = 2,
    D3DPT_LINESTRIP = 3,
    D3DPT_TRIANGLELIST = 4,
    D3DPT_TRIANGLESTRIP = 5,
    D3DPT_TRIANGLEFAN = 6,
};

enum D3DTRANSFORMSTATETYPE { D3DTS_VIEW = 2, D3DTS_PROJECTION = 3, D3DTS_WORLD = 256 };

enum D3DRENDERSTATETYPE {
    D3DRS_ZENABLE = 7,
    D3DRS_FILLMODE = 8,
    D3DRS_ZWRITEENABLE = 14,
    D3DRS_ALPHATESTENABLE = 15,
    D3DRS_SRCBLEND = 19,
    D3DRS_DESTBLEND = 20,
    D3DRS_CULLMODE = 22,
    D3DRS_ZFUNC = 23,
    D3DRS_ALPHAREF = 24,
    D3DRS_ALPHAFUNC = 25,
    D3DRS_ALPHABLENDENABLE = 27,
    D3DRS_STENCILENABLE = 52,
    D3DRS_STENCILFAIL = 53,
    D3DRS_STENCILZFAIL = 54,
    D3DRS_STENCILPASS = 55,
    D3DRS_STENCILFUNC = 56,
    D3DRS_STENCILREF = 57,
    D3DRS_STENCILMASK = 58,
    D3DRS_STENCILWRITEMASK = 59,
    D3DRS_TEXTUREFACTOR = 60,
    // A mask with one bit for each channel: red 1, green 2, blue 4, alpha 8. Colour without alpha
    // is 7.
    D3DRS_COLORWRITEENABLE = 168,
    D3DRS_BLENDOP = 171,
    D3DRS_SCISSORTESTENABLE = 174,
    // This state and D3DRS_DEPTHBIAS carry a float's bits in the 32-bit value, so 1.0 is stored as
    // 0x3F800000.
    D3DRS_SLOPESCALEDEPTHBIAS = 175,
    D3DRS_DEPTHBIAS = 195,
    D3DRS_SEPARATEALPHABLENDENABLE = 206,
    D3DRS_SRCBLENDALPHA = 207,
    D3DRS_DESTBLENDALPHA = 208,
    D3DRS_BLENDOPALPHA = 209,
    // One more than the highest state, 209, so that a list of this length can be indexed by the
    // state itself. A higher state has to raise it.
    RenderStateCount = 210,
};

// EffectStates.cpp repeats the numbers of this and the following lists as plain digits beside the
// names used in effects. A change here needs the same change there.
enum D3DBLEND {
    D3DBLEND_ZERO = 1,
    D3DBLEND_ONE = 2,
    D3DBLEND_SRCCOLOR = 3,
    D3DBLEND_INVSRCCOLOR = 4,
    D3DBLEND_SRCALPHA = 5,
    D3DBLEND_INVSRCALPHA = 6,
    D3DBLEND_DESTALPHA = 7,
    D3DBLEND_INVDESTALPHA = 8,
    D3DBLEND_DESTCOLOR = 9,
    D3DBLEND_INVDESTCOLOR = 10,
    D3DBLEND_SRCALPHASAT = 11,
};

enum D3DBLENDOP {
    D3DBLENDOP_ADD = 1,
    D3DBLENDOP_SUBTRACT = 2,
    D3DBLENDOP_REVSUBTRACT = 3,
    D3DBLENDOP_MIN = 4,
    D3DBLENDOP_MAX = 5,
};

enum D3DCMPFUNC {
    D3DCMP_NEVER = 1,
    D3DCMP_LESS = 2,
    D3DCMP_EQUAL = 3,
    D3DCMP_LESSEQUAL = 4,
    D3DCMP_GREATER = 5,
    D3DCMP_NOTEQUAL = 6,
    D3DCMP_GREATEREQUAL = 7,
    D3DCMP_ALWAYS = 8,
};

enum D3DSTENCILOP {
    D3DSTENCILOP_KEEP = 1,
    D3DSTENCILOP_ZERO = 2,
    D3DSTENCILOP_REPLACE = 3,
    D3DSTENCILOP_INCRSAT = 4,
    D3DSTENCILOP_DECRSAT = 5,
    D3DSTENCILOP_INVERT = 6,
    D3DSTENCILOP_INCR = 7,
    D3DSTENCILOP_DECR = 8,
};

// Removes the triangles whose corners run this way round.
enum D3DCULL { D3DCULL_NONE = 1, D3DCULL_CW = 2, D3DCULL_CCW = 3 };
enum D3DFILLMODE { D3DFILL_POINT = 1, D3DFILL_WIREFRAME = 2, D3DFILL_SOLID = 3 };

enum D3DSAMPLERSTATETYPE {
    D3DSAMP_ADDRESSU = 1,
    D3DSAMP_ADDRESSV = 2,
    D3DSAMP_BORDERCOLOR = 4,
    D3DSAMP_MAGFILTER = 5,
    D3DSAMP_MINFILTER = 6,
    D3DSAMP_MIPFILTER = 7,
    D3DSAMP_MIPMAPLODBIAS = 8, // a float's bits
    // Bounds the sampler states as RenderStateCount does the render states; 0 and 3 stay unused.
    SamplerStateCount = 9,
};

enum D3DTEXTUREADDRESS {
    D3DTADDRESS_WRAP = 1,
    D3DTADDRESS_MIRROR = 2,
    D3DTADDRESS_CLAMP = 3,
    D3DTADDRESS_BORDER = 4,
};

enum D3DTEXTUREFILTERTYPE {
    D3DTEXF_NONE = 0,
    D3DTEXF_POINT = 1,
    D3DTEXF_LINEAR = 2,
    D3DTEXF_ANISOTROPIC = 3,
};

// How a draw without a pixel shader joins the colours of texture, vertex and former stage.
enum D3DTEXTURESTAGESTATETYPE {
    D3DTSS_COLOROP = 1,
    D3DTSS_COLORARG1 = 2,
    D3DTSS_COLORARG2 = 3,
    D3DTSS_ALPHAOP = 4,
    D3DTSS_ALPHAARG1 = 5,
    D3DTSS_ALPHAARG2 = 6,
    TextureStageStateCount = 7,
};

constexpr int StageCount = 8; // textures of a draw

enum D3DTEXTUREOP {
    D3DTOP_DISABLE = 1,
    D3DTOP_SELECTARG1 = 2,
    D3DTOP_SELECTARG2 = 3,
    D3DTOP_MODULATE = 4,
    D3DTOP_MODULATE2X = 5,
    D3DTOP_MODULATE4X = 6,
    D3DTOP_ADD = 7,
    D3DTOP_ADDSIGNED = 8,
    D3DTOP_ADDSIGNED2X = 9,
    D3DTOP_SUBTRACT = 10,
    D3DTOP_ADDSMOOTH = 11,
    D3DTOP_BLENDDIFFUSEALPHA = 12,
    D3DTOP_BLENDTEXTUREALPHA = 13,
    D3DTOP_BLENDFACTORALPHA = 14,
    D3DTOP_BLENDTEXTUREALPHAPM = 15,
    D3DTOP_BLENDCURRENTALPHA = 16,
};

enum D3DTEXTUREARGUMENT { D3DTA_DIFFUSE = 0, D3DTA_CURRENT = 1, D3DTA_TEXTURE = 2, D3DTA_TFACTOR = 3 };

struct D3DVIEWPORT9 {
    int X = 0, Y = 0, Width = 0, Height = 0;
    float MinZ = 0, MaxZ = 1;

    // Compares all six members, the floats exactly, so the smallest difference in depth range
    // makes two viewports unequal.
    bool operator==(const D3DVIEWPORT9&) const = default;
};

struct D3DSURFACE_DESC {
    D3DFORMAT Format = D3DFMT_UNKNOWN;
    uint32_t Usage = 0;
    D3DPOOL Pool = D3DPOOL_DEFAULT;
    int Width = 0, Height = 0;
};

struct D3DLOCKED_RECT {
    int Pitch = 0; // bytes from one row to the next
    // Row y begins y * Pitch bytes behind this address: with a Pitch of 1024, row 3 begins at byte
    // 3072. A row may be longer than its texels need, so go by Pitch, not by width.
    void* pBits = nullptr;
};

struct D3DGAMMARAMP {
    uint16_t red[256], green[256], blue[256];
};

struct D3DDISPLAYMODE {
    int Width = 0, Height = 0, RefreshRate = 0;
    D3DFORMAT Format = D3DFMT_UNKNOWN;
};

// Without vertical blank, Present returns at once.
enum : uint32_t { D3DPRESENT_INTERVAL_ONE = 1, D3DPRESENT_INTERVAL_IMMEDIATE = 0x80000000 };

struct D3DPRESENT_PARAMETERS {
    int BackBufferWidth = 0, BackBufferHeight = 0; // 0 takes the window's client size
    D3DFORMAT BackBufferFormat = D3DFMT_X8R8G8B8;
    int BackBufferCount = 1;
    int MultiSampleType = 0;
    bool Windowed = true;
    uint32_t PresentationInterval = D3DPRESENT_INTERVAL_IMMEDIATE;
};

}

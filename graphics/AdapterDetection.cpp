/*
 * Asks Direct3D 9 what the card is and can do, and turns the answers into named device limits and
 * recommendations. The identity can be replaced from the configuration, which affects the later
 * database lookup. Screen modes are collected before the capabilities, because the largest side
 * found becomes a limit there. Features that are lacking lower the BasicSet property or set a
 * property of their own, but detection does not reject the card.
 */
#include "graphics/Adapter.h"
#include "runtime/config/Config.h"

#include <algorithm>
#include <bit>

namespace Kesk::Graphics {

namespace {

// Direct3D numbers blend factors from 1, while the capability flags start at bit 0: factor 5
// becomes bit 4, or 16. A value of 0 would give an undefined negative shift.
constexpr uint32_t Bits(std::initializer_list<int> values) {
    uint32_t bits = 0;
    for (int value : values) bits |= 1u << (value - 1);
    return bits;
}

constexpr uint32_t BasicBlendFactors = Bits({D3DBLEND_ZERO, D3DBLEND_ONE, D3DBLEND_SRCCOLOR, D3DBLEND_INVSRCCOLOR,
    D3DBLEND_SRCALPHA, D3DBLEND_INVSRCALPHA, D3DBLEND_DESTCOLOR, D3DBLEND_INVDESTCOLOR});

// The member pointer names the capability field to test, so one loop can check different fields of
// D3DCAPS9.
struct Requirement {
    uint32_t D3DCAPS9::*capabilities;
    uint32_t flags;
    bool isBasic = true;               // the basic set needs it
    const wchar_t* property = nullptr; // tells that it is missing
};

// Multiply-add is kept out of the first entry so that its absence can be reported under its own
// property. Entries marked false add to the count of lacking features without spoiling the basic
// set.
constexpr Requirement Requirements[] = {
    {&D3DCAPS9::TextureOpCaps, AllTextureOperations & ~D3DTEXOPCAPS_MULTIPLYADD},
    {&D3DCAPS9::TextureOpCaps, D3DTEXOPCAPS_MULTIPLYADD, true, L"NoMultiplyAdd"},
    {&D3DCAPS9::PrimitiveMiscCaps, D3DPMISCCAPS_TSSARGTEMP | D3DPMISCCAPS_PERSTAGECONSTANT, false},
    {&D3DCAPS9::StencilCaps, AllStencilOperations},
    {&D3DCAPS9::SrcBlendCaps, BasicBlendFactors},
    {&D3DCAPS9::DestBlendCaps, BasicBlendFactors},
    {&D3DCAPS9::PrimitiveMiscCaps, D3DPMISCCAPS_BLENDOP, false},
    {&D3DCAPS9::PrimitiveMiscCaps, D3DPMISCCAPS_SEPARATEALPHABLEND, false, L"NoSeparateAlphaBlend"},
    {&D3DCAPS9::AlphaCmpCaps, AllComparisons},
    {&D3DCAPS9::ZCmpCaps, AllComparisons},
    {&D3DCAPS9::PrimitiveMiscCaps, D3DPMISCCAPS_COLORWRITEENABLE, true, L"NoColorMask"},
    {&D3DCAPS9::PrimitiveMiscCaps, D3DPMISCCAPS_CULLNONE | D3DPMISCCAPS_CULLCW | D3DPMISCCAPS_CULLCCW},
};

struct Filter {
    uint32_t flag;
    const wchar_t* property;
    const wchar_t* name;
};

constexpr Filter Filters[] = {
    {D3DPTFILTERCAPS_MINFLINEAR, L"TextureFilterMin", L"min"},
    {D3DPTFILTERCAPS_MAGFLINEAR, L"TextureFilterMag", L"mag"},
    {D3DPTFILTERCAPS_MIPFLINEAR, L"TextureFilterMip", L"mip"},
};

#ifdef __SSE__
// This is settled when compiling and says nothing about the processor the program runs on.
constexpr int HasSse = 1;
#else
constexpr int HasSse = 0;
#endif

// Marks the absence of a recommendation. It cannot be 0, because 0 is a real recommendation, as
// for AspectRatio.
constexpr int None = -1;

struct Property {
    const wchar_t* name;
    int device;
    int recommended = None;
};

}

void Adapter::DetectIdentity() {
    identifier = direct3D->GetAdapterIdentifier();
    // With the switch off, the ids reported by Direct3D stand.
    if (!Setting(L"graphics", L"useFakeID", 0)) return;
    identifier.VendorId = Setting(L"graphics", L"vendorID", identifier.VendorId);
    identifier.DeviceId = Setting(L"graphics", L"deviceID", identifier.DeviceId);
    identifier.DriverVersion = ParseVersion(Setting(L"graphics", L"driverVersion", std::wstring(L"0.0.0.0")));
}

void Adapter::DetectScreenModes() {
    int largest = 0;
    // The 16-bit modes enter the list first, so a search by size alone, as in ChooseRefreshRate,
    // meets them before the 32-bit ones.
    for (D3DFORMAT format : {D3DFMT_R5G6B5, D3DFMT_X8R8G8B8}) {
        bool is16Bit = format == D3DFMT_R5G6B5;
        for (const D3DDISPLAYMODE& mode : direct3D->GetAdapterModes(format)) {
            // Either 24-bit depth format with a stencil is enough; modes without one are left out
            // of the list.
            bool hasDepth =
                direct3D->CheckDeviceFormat(format, D3DFMT_D24S8) || direct3D->CheckDeviceFormat(format, D3DFMT_D24FS8);
            if (!hasDepth || !direct3D->CheckDeviceType(format, mode.Format, false)) continue;
            if (!is16Bit)
                Log(Level::Trace, L"32bits, width=%d, height=%d, refreshrate=%d", mode.Width, mode.Height,
                    mode.RefreshRate);
            // Rates are merged by size and depth: 1024 x 768 at 60 and at 75 becomes one entry
            // with two rates.
            auto known = std::ranges::find_if(screenModes, [&](const ScreenMode& other) {
                return other.width == mode.Width && other.height == mode.Height && other.is16Bit == is16Bit;
            });
            // Inserting may move the elements, so the iterator is taken anew from the result
            // before it is used.
            if (known == screenModes.end()) known = screenModes.insert(known, {mode.Width, mode.Height, is16Bit, {}});
            known->refreshRates.push_back(mode.RefreshRate);
            // Width and height count alike: 1280 x 1024 gives 1280. Without a usable mode the
            // limit stays 0.
            largest = std::max({largest, mode.Width, mode.Height});
        }
    }
    tables[DeviceValues][L"MaxResolution"] = largest;
}

// Whether the card can do what all effects need. Notes what it lacks among its properties.
static bool HasBasicSet(const D3DCAPS9& caps, Adapter::Properties& device) {
    int missing = 0;
    bool isBasic = !(caps.TextureCaps & D3DPTEXTURECAPS_SQUAREONLY);

    // The smaller side counts, so 2048 x 512 is treated as 512. The value is noted just when it is
    // below 1024.
    int textureSize = std::min(caps.MaxTextureWidth, caps.MaxTextureHeight);
    if (textureSize < 1024) {
        device[L"MaxTextureWidth"] = textureSize;
        isBasic = false;
    }
    if (caps.MaxSimultaneousTextures < 2) {
        Log(Level::Warning, L"failed, device doesn't support 2 simultaneous textures");
        isBasic = false;
    }
    if (caps.MaxTextureBlendStages < 2) {
        Log(Level::Warning, L"failed, device doesn't support 2 color stages");
        isBasic = false;
    }
    for (const Requirement& needed : Requirements) {
        // Counts the needed bits that the card lacks: 0111 needed and 0101 present leaves 0010,
        // one lacking.
        int count = std::popcount(needed.flags & ~(caps.*needed.capabilities));
        missing += count;
        if (count && needed.isBasic) isBasic = false;
        // The property appears only when something is lacking, so a reader needs GetPropertyOr
        // with a default.
        if (count && needed.property) device[needed.property] = 1;
    }
    Log(Level::Info, L"## GPU_Test ## %d ##", missing);

    for (const Filter& filter : Filters) {
        // The filter properties are written in both cases, as 1 or 0, and do not affect the basic
        // set.
        bool isLinear = caps.TextureFilterCaps & filter.flag;
        device[filter.property] = isLinear;
        if (!isLinear) Log(Level::Warning, L"device doesn't support linear texture %s filter", filter.name);
    }
    return isBasic;
}

void Adapter::DetectCapabilities() {
    const D3DCAPS9 caps = direct3D->GetDeviceCaps();
    Properties& device = tables[DeviceValues];
    const bool isBasic = HasBasicSet(caps, device);

    // The second lowest byte holds the major version: 0xFFFF0200 for pixel shader 2.0 gives 2. A
    // card without pixel shaders gives 0.
    int shader = caps.PixelShaderVersion >> 8 & 0xFF;
    bool hasShaders = shader > 0;
    // VertexProcessing below depends on this: 0 without it, 3 if the device is also a pure device,
    // else 2.
    bool transforms = hasShaders && caps.DevCaps & D3DDEVCAPS_HWTRANSFORMANDLIGHT;
    // The second column is the limit, the third the recommendation. For MaxResolution, a device
    // value of 1920 still yields 1024 until something is chosen, while 800 yields 800.
    const Property properties[] = {
        {L"AspectRatio", 4, 0},
        {L"BackBufferCount", 2},
        {L"BasicSet", isBasic},
        {L"BatchRendering", 1, 0},
        {L"BillboardFade", hasShaders, 1},
        {L"BillboardShadowQuality", hasShaders ? 4 : 2, 4},
        {L"BitDepth", 32, 32},
        {L"CharacterShadow", 1, 1},
        {L"DefaultRefreshRate", 1},
        {L"FSAALevel", 5},
        {L"FakeCrash", Setting(L"graphics", L"fakeCrash", 0)},
        {L"FullScreen", 1},
        {L"Glow", hasShaders, 1},
        {L"HardwareSkinning", hasShaders},
        {L"LOD_BillboardHighQuality", hasShaders, 0},
        {L"LockToRefreshRate", 1, 1},
        {L"MaxPrimitiveCount", caps.MaxPrimitiveCount},
        {L"MaxResolution", device[L"MaxResolution"], 1024},
        {L"MaxStreamStride", caps.MaxStreamStride},
        {L"MaxStreams", caps.MaxStreams},
        {L"MaxVertexIndex", caps.MaxVertexIndex},
        {L"MultiThreaded", 0},
        {L"ReferenceRasterizer", 1, 0},
        {L"RenderingPath", shader},
        {L"SSE", HasSse},
        {L"VertexProcessing", !transforms                            ? 0
                              : caps.DevCaps & D3DDEVCAPS_PUREDEVICE ? 3
                                                                     : 2},
    };
    for (const Property& property : properties) {
        device[property.name] = property.device;
        // Without a recommendation no entry is made, so GetProperty falls through to the device
        // value unless the database or a profile supplies one.
        if (property.recommended != None) tables[Recommended][property.name] = property.recommended;
    }
}

}

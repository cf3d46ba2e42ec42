/*
 * Brings up the Direct3D 9 device and the objects that drawing shares. CreateDevice runs from the
 * constructor's initializer list: it turns the adapter's settings into present parameters, tries
 * to create the device, and falls back to another back buffer count and then to a window. The
 * constructor body adds the state manager, dynamic buffers, effect pool and quad indices before it
 * runs the passes of the initial effect, because building an effect needs the first and third of
 * these. Losing full screen or glow on the way is written back to the adapter's settings.
 */
#include "graphics/implementation/direct3d9/Device.h"
#include "platform/device/D3DX.h"
#include "platform/window/Window.h"

#include <algorithm>

namespace Kesk::Graphics {

namespace {

// The display format is what support is checked against, the back buffer format is what the device
// gets, and the name only goes to the log.
struct DisplayFormat {
    D3DFORMAT display, backBuffer;
    const wchar_t* name;
};

// From the best to the last that will do. Only the first one keeps the alpha that the glow needs.
constexpr DisplayFormat DisplayFormats[] = {
    {D3DFMT_X8R8G8B8, D3DFMT_A8R8G8B8, L"32-bit RGBA8888/D24(F)S8"},
    {D3DFMT_X8R8G8B8, D3DFMT_X8R8G8B8, L"24-bit RGB888/D24(F)S8"},
    {D3DFMT_R5G6B5, D3DFMT_R5G6B5, L"16-bit RGB565/D24FS8"},
    {D3DFMT_X1R5G5B5, D3DFMT_X1R5G5B5, L"16-bit XRGB555/D24FS8"},
    {D3DFMT_X1R5G5B5, D3DFMT_A1R5G5B5, L"16-bit ARGB1555/D24FS8"},
};
// Index of the first 16-bit row above; it must move when rows are added or removed before it.
constexpr int First16BitFormat = 2;

constexpr const wchar_t* VertexProcessing[] = {L"Software Vertex Processing", L"Mixed Vertex Processing",
    L"Hardware Vertex Processing", L"Hardware Vertex Processing With Pure Device"};

}

// Members are initialized in the order of the class, so direct3D, present and lazyClears are ready
// when CreateDevice fills them in.
Device::Device(Adapter& adapter, Platform::Window& window)
    : adapter(adapter), direct3D(adapter.GetDirect3D()), caps(direct3D->GetDeviceCaps()), device(CreateDevice(window)),
      backBuffer(device->GetRenderTarget()), effects(L"EffectCache", effects.Transient, [this](auto& file) {
          // Runs when an effect is asked for, not here, and reads stateManager and effectPool at
          // that moment. GetEffect must therefore wait until the body below has set both.
          Effect::CreateInfo info{this->adapter, device, stateManager, effectPool};
          effects.Add(file, MakeCounted<Effect>(info, file));
      }) {
    // Each step says so before it begins: the last one shows where a driver hangs.
    ITexture::Info size = GetBackBufferInfo();
    // The shift turns bytes into mebibytes: 268435456 >> 20 is 256.
    Log(Level::Info, L"## GPUInfo2 ## Resolution=%dx%d # TextureMemAvail=%d # Windowed=%d # RenderingPath=%d ##",
        size.width, size.height, device->GetAvailableTextureMem() >> 20, present.Windowed, adapter.GetRenderingPath());
    Log(Level::Info, L"Initializing Depth Stencil");
    depthStencil = device->GetDepthStencilSurface();
    Log(Level::Info, L"Initializing Render State Manager");
    stateManager = MakeCounted<StateManager>(device);
    Log(Level::Info, L"Initializing Dynamic Vertex Buffer Management");
    sharedBuffers = SharedBuffers(device);
    Log(Level::Info, L"Initializing Effect Framework");
    effectPool = D3DXCreateEffectPool();
    Log(Level::Info, L"Initializing QuadPrimitive Support");
    // 10000 quads take 60000 indices but only 40000 vertices, so the highest index, 39999, still
    // fits 16 bits. Raising QuadsPerDraw above 16384 would overflow them.
    quadIndices = CreateStaticBuffer({QuadsPerDraw * 6, sizeof(uint16_t), 0, PrimitiveType::QuadList});
    BufferLock<uint16_t> indices(quadIndices);
    for (int i = 0; uint16_t & index : indices) {
        constexpr int corners[] = {0, 1, 2, 0, 2, 3};
        // Six indices make two triangles over four vertices. For i = 6 to 11 the base is 6 / 6 * 4
        // = 4, which gives 4, 5, 6, 4, 6, 7.
        index = uint16_t(i / 6 * 4 + corners[i % 6]);
        ++i;
    }
    if (adapter.GetPropertyOr(L"BatchRendering", 0)) Log(Level::Trace, L"Batch Rendering Enabled");
    Log(Level::Info, L"Initializing GPU State");
    InitializeGpuState();
}

void Device::InitializeGpuState() {
    // A setting of 5 means no bias; 0 gives +1.0 and 10 gives -1.0.
    stateManager->SetMipMapLodBias(float(5 - adapter.GetProperty(L"MipMapLodBias")) * 0.2f);
    stateManager->SetMipMapFilteringLimit(adapter.GetProperty(L"MipMapFilteringLimit"));
    com_ptr<Effect> effect = GetEffect(L"Shaders/Init/Init.fx");
    // The passes are begun without drawing anything: what counts is the states they send through
    // the state manager between these two calls.
    stateManager->BeginReferenceSet();
    for (const PassInfo& group : effect->GetPassInfos())
        for (int pass : group.enabled) effect->BeginPass(pass);
    stateManager->EndReferenceSet();
}

// Returns a device or throws. Each attempt uses the present member, so after success it describes
// the device that was really made.
com_ptr<IDirect3DDevice9> Device::CreateDevice(Platform::Window& window) {
    adapter.Validate();
    Log(Level::Info, L"%s", VertexProcessing[std::clamp(adapter.GetProperty(L"VertexProcessing"), 0, 3)]);
    int backBuffers = std::min(adapter.GetProperty(L"BackBufferCount"), 2);
    Log(Level::Info, L"## GPU_RealBackBufferCount ## %d ##", backBuffers);
    present.BackBufferCount = backBuffers;
    FillPresentParameters();
    if (adapter.GetProperty(L"FakeCrash") == 2)
        throw Fail<InitializationFailedException>(L"simulated InitializationFailedException thrown");

    com_ptr<IDirect3DDevice9> created = direct3D->CreateDevice(window, present);
    // Direct3D writes the count it can manage into the parameters when too many back buffers were
    // asked for. A changed count, say 1 after asking for 2, is worth one more try; an unchanged
    // one means another cause.
    if (!created && present.BackBufferCount != backBuffers) {
        Log(Level::Warning, L"couldn't create %d backbuffers, but %d, trying to recreate device", backBuffers,
            present.BackBufferCount);
        created = direct3D->CreateDevice(window, present);
    }
    if (!created && !present.Windowed) {
        Log(Level::Data, L"failed to create fullscreen d3d-device, trying to create a windowed mode");
        // The setting has to change first, since FillPresentParameters reads it again to choose
        // the window size and the multisampling for windowed mode.
        adapter.SetProperty(L"FullScreen", 0);
        FillPresentParameters();
        created = direct3D->CreateDevice(window, present);
    }
    if (!created)
        throw Fail<InitializationFailedException>(
            L"failed to create hardware Direct3D9 device, try reinstalling DirectX9");
    return created;
}

// The order matters: FindMultiSampleType reads the Windowed and BackBufferFormat values set before
// it.
void Device::FillPresentParameters() {
    const ScreenMode& mode = adapter.GetActiveScreenMode();
    bool fullScreen = adapter.GetProperty(L"FullScreen"), locked = adapter.GetProperty(L"LockToRefreshRate");
    if (!fullScreen) Log(Level::Trace, L"Windowed Mode");
    Log(Level::Trace, L"%s", locked ? L"Sync to Screen Refresh Rate" : L"Free Refresh Rate");

    present.Windowed = !fullScreen;
    // Zero lets Direct3D take the size from the window's client area.
    present.BackBufferWidth = fullScreen ? mode.width : 0;
    present.BackBufferHeight = fullScreen ? mode.height : 0;
    present.BackBufferFormat = FindSupportedFormat(!mode.is16Bit);
    present.MultiSampleType = FindMultiSampleType();
    present.PresentationInterval = locked ? D3DPRESENT_INTERVAL_ONE : D3DPRESENT_INTERVAL_IMMEDIATE;
    lazyClears = adapter.GetPropertyOr(L"DiscardDepthStencil", 1);
}

D3DFORMAT Device::FindSupportedFormat(bool with32Bits) {
    for (const DisplayFormat& format : std::span(DisplayFormats).subspan(with32Bits ? 0 : First16BitFormat)) {
        // Reached with 32 bits asked only after both better rows have failed, so the warning comes
        // once per search.
        if (&format == &DisplayFormats[First16BitFormat] && with32Bits)
            Log(Level::Warning, L"failed to find a supported 32-bit format, trying 16-bit fallbacks");
        if (!direct3D->CheckDeviceType(format.display, format.backBuffer, false)) continue;
        // Either depth format with stencil will do; a row without both a usable back buffer and
        // one of these is passed over.
        if (!direct3D->CheckDeviceFormat(format.display, D3DFMT_D24S8) &&
            !direct3D->CheckDeviceFormat(format.display, D3DFMT_D24FS8))
            continue;
        Log(Level::Info, L"## GPU_DisplayMode ## %s ##", format.name);
        // The span views the table itself, so comparing addresses tells whether this is the first
        // row.
        if (&format != DisplayFormats) adapter.SetProperty(L"Glow", 0);
        return format.backBuffer;
    }
    throw Fail<InitializationFailedException>(L"failed to find possible depth-stencil/display mode combination");
}

// Stops at the first unsupported step, so a higher one is not tried after a gap. If 1 and 4 pass,
// 9 fails and 8 is asked, the result is min(4, 8) = 4.
int Device::FindMultiSampleType() {
    int best = 0, asked = adapter.GetProperty(L"FSAALevel");
    for (int type : {1, 4, 9}) {
        if (!direct3D->CheckDeviceMultiSampleType(present.BackBufferFormat, present.Windowed, type)) break;
        best = type;
    }
    int level = std::min(best, asked);
    if (level > 0)
        Log(Level::Info,
            L"Full Scene Anti-Aliasing Enabled, Sampling Level=%d(asked level=%d), Absolute Quality Level=%d(%2.2f)",
            level, asked, 0, 0.0);
    else
        Log(Level::Info, L"Full Scene Anti-Aliasing Disabled, Sampling Levels supported=%d(asked level=%d)", best,
            asked);
    return level;
}

}

/*
 * Describes the graphics card in the terms of Direct3D 9 and creates devices on it.
 * Direct3DCreate9 opens a hidden window with an OpenGL context, reads texts and limits from it
 * into a Direct3D9 object, and drops both again. Later questions are answered from these stored
 * values, from constants or from the display modes of the platform. CreateDevice makes a context
 * of its own for the real window, through the same CreateContext, and hands it to the device.
 */
#include "platform/device/IDirect3D9.h"

#include "base/Exception.h"
#include "platform/device/GlContext.h"
#include "platform/device/IDirect3DDevice9.h"
#include "platform/window/Display.h"
#include "platform/window/Video.h"
#include "platform/window/Window.h"

#include <algorithm>
#include <cwctype>

#include <malloc.h>

namespace Kesk {

// The software renderer takes megabytes for each frame and frees them. Handing them back to the system every time
// would cost as much as the frame.
static void KeepFreedMemory() {
    // Blocks below 8 MiB now come from the heap instead of a mapping of their own, which free
    // would give back at once. The heap in turn shrinks only when more than 16 MiB lie free at its
    // end.
    mallopt(M_MMAP_THRESHOLD, 8 << 20);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
}

// Null when the machine has no such OpenGL.
static com_ptr<GlContext> CreateContext(SDL_Window* window) {
    KeepFreedMemory();
    // SDL reads these attributes when it creates a context, so they have to be set before.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GLContext context = SDL_GL_CreateContext(window);
    if (!context) {
        Log(Level::Warning, L"no OpenGL 3.3: %s", StringUtil::FromUtf8(SDL_GetError()));
        return {};
    }
    return new GlContext(context);
}

// Its methods make no OpenGL calls except through CreateDevice, so they can be asked while no
// context is current.
class Direct3D9 final : public IDirect3D9 {
public:
    D3DADAPTER_IDENTIFIER9 identifier;
    int largestTexture = 0, mostSamples = 0;

    D3DADAPTER_IDENTIFIER9 GetAdapterIdentifier() override { return identifier; }

    D3DDISPLAYMODE GetAdapterDisplayMode() override { return Convert(Platform::GetDisplayMode()); }

    std::vector<D3DDISPLAYMODE> GetAdapterModes(D3DFORMAT format) override {
        std::vector<D3DDISPLAYMODE> result;
        // The desktop is always reported as X8R8G8B8, so other formats have no modes: the list is
        // empty, which is no error.
        if (format != D3DFMT_X8R8G8B8) return result;
        std::ranges::transform(Platform::GetDisplayModes(), std::back_inserter(result), Convert);
        return result;
    }

    bool CheckDeviceType(D3DFORMAT display, D3DFORMAT backBuffer, bool) override {
        return display == D3DFMT_X8R8G8B8 && (backBuffer == D3DFMT_X8R8G8B8 || backBuffer == D3DFMT_A8R8G8B8);
    }

    bool CheckDeviceFormat(D3DFORMAT display, D3DFORMAT depthStencil) override {
        return display == D3DFMT_X8R8G8B8 && depthStencil == D3DFMT_D24S8;
    }

    bool CheckDeviceMultiSampleType(D3DFORMAT, bool, int type) override {
        // Type 0 means no multisampling and always works. Type 1 names no number of samples and
        // needs at least 2. With mostSamples at 4, the types 0 to 4 pass and 8 fails.
        return type == 0 || std::max(type, 2) <= mostSamples;
    }

    D3DCAPS9 GetDeviceCaps() override {
        return {
            .Caps2 = D3DCAPS2_DYNAMICTEXTURES,
            .DevCaps = D3DDEVCAPS_HWTRANSFORMANDLIGHT,
            .PrimitiveMiscCaps = D3DPMISCCAPS_CULLNONE | D3DPMISCCAPS_CULLCW | D3DPMISCCAPS_CULLCCW |
                                 D3DPMISCCAPS_COLORWRITEENABLE | D3DPMISCCAPS_TSSARGTEMP | D3DPMISCCAPS_BLENDOP |
                                 D3DPMISCCAPS_PERSTAGECONSTANT | D3DPMISCCAPS_SEPARATEALPHABLEND,
            .TextureFilterCaps = D3DPTFILTERCAPS_MINFLINEAR | D3DPTFILTERCAPS_MIPFLINEAR | D3DPTFILTERCAPS_MAGFLINEAR,
            .TextureOpCaps = AllTextureOperations,
            .StencilCaps = AllStencilOperations,
            .SrcBlendCaps = AllBlendFactors,
            .DestBlendCaps = AllBlendFactors,
            .AlphaCmpCaps = AllComparisons,
            .ZCmpCaps = AllComparisons,
            .MaxTextureWidth = largestTexture,
            .MaxTextureHeight = largestTexture,
            .MaxSimultaneousTextures = StageCount,
            .MaxTextureBlendStages = StageCount,
            .MaxPrimitiveCount = 0xFFFFF,
            .MaxVertexIndex = 0xFFFF,
            .MaxStreams = 1,
            .MaxStreamStride = 255,
            .PixelShaderVersion = PixelShaderVersion(3, 0),
        };
    }

    com_ptr<IDirect3DDevice9> CreateDevice(Platform::Window& window, D3DPRESENT_PARAMETERS& parameters) override {
        com_ptr<GlContext> context = CreateContext(window.GetHandle());
        // An empty context gives a null device; the parameters are then untouched.
        if (!context) return {};
        return new IDirect3DDevice9(window, context, parameters);
    }

private:
    static D3DDISPLAYMODE Convert(const Platform::DisplayMode& mode) {
        return {mode.width, mode.height, mode.refreshRate, D3DFMT_X8R8G8B8};
    }
};

static std::wstring GetText(GLenum name) {
    return StringUtil::FromUtf8(reinterpret_cast<const char*>(glGetString(name)));
}

// The number on the bus of the maker that a text names, or 0.
static uint32_t FindVendor(const std::wstring& text) {
    constexpr std::pair<const wchar_t*, uint32_t> Vendors[] = {{L"NVIDIA", 0x10DE}, {L"nouveau", 0x10DE},
        {L"Intel", 0x8086}, {L"AMD", 0x1002}, {L"Radeon", 0x1002}, {L"VMware", 0x15AD}, {L"Mesa", 0x10005}};
    // The first entry found wins, so the order matters: Mesa stands last because its name can
    // appear beside that of a card's maker, which is the better answer.
    for (auto [name, id] : Vendors)
        if (StringUtil::FindNoCase(text.c_str(), name)) return id;
    return 0;
}

// "4.5 (Core Profile) Mesa 22.3.6": the driver's own version follows that of OpenGL.
static uint64_t FindDriverVersion(const std::wstring& text) {
    std::wstring found;
    // The last word that starts with a digit and has a dot wins. In the example above "4.5" is
    // found first and then replaced by "22.3.6".
    for (const std::wstring& word : StringUtil::Split(text, L' '))
        if (!word.empty() && std::iswdigit(word[0]) && word.find(L'.') != word.npos) found = word;
    std::vector<std::wstring> numbers = StringUtil::Split(found, L'.');
    // Exactly four numbers fill the 64 bits; missing ones become empty texts and surplus ones are
    // dropped.
    numbers.resize(4);
    uint64_t version = 0;
    // Each step moves the earlier numbers up by 16 bits, so 22.3.6 puts 22 at bit 48, 3 at bit 32
    // and 6 at bit 16. The cast keeps a number above 65535 from spilling into its neighbour.
    for (const std::wstring& number : numbers) version = version << 16 | uint16_t(StringUtil::ToInt(number));
    return version;
}

// Asks through the context of a hidden window.
com_ptr<IDirect3D9> Direct3DCreate9() {
    Platform::StartVideo();
    // Creating a context makes it current, so the caller's window and context are noted here and
    // put back at the end. Otherwise a device that already runs would lose its context.
    SDL_Window* formerWindow = SDL_GL_GetCurrentWindow();
    SDL_GLContext formerContext = SDL_GL_GetCurrentContext();
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    com_ptr<Direct3D9> result;
    // glGetString and glGetIntegerv need a current context, so all reading happens inside this
    // block. The context is let go at its end, before its window is destroyed. If either can't be
    // made, the result stays null.
    if (com_ptr<GlContext> context = window ? CreateContext(window) : nullptr) {
        result = new Direct3D9;
        result->identifier.Driver = GetText(GL_VERSION);
        result->identifier.Description = GetText(GL_RENDERER);
        result->identifier.DeviceName = GetText(GL_VENDOR);
        result->identifier.VendorId = FindVendor(GetText(GL_VENDOR) + L" " + GetText(GL_RENDERER));
        result->identifier.DriverVersion = FindDriverVersion(GetText(GL_VERSION));
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &result->largestTexture);
        glGetIntegerv(GL_MAX_SAMPLES, &result->mostSamples);
    }
    SDL_DestroyWindow(window);
    if (formerContext) SDL_GL_MakeCurrent(formerWindow, formerContext);
    return result;
}

}

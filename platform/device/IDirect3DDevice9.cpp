#include "platform/device/IDirect3DDevice9.h"

#include "platform/device/DeviceChanges.h"
#include "platform/device/Texels.h"
#include "platform/window/Window.h"

#include <bit>
#include <unistd.h>

namespace Kesk {

using namespace DeviceChanges;

IDirect3DDevice9::IDirect3DDevice9(
    Platform::Window& window, const com_ptr<GlContext>& context, D3DPRESENT_PARAMETERS& parameters)
    : window(window), context(context) {
    // Rows of texels follow each other without gaps. With OpenGL's default of 4, a row of 3 bytes
    // would be read as 4.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glGenVertexArrays(1, &vertexArray);
    // A core profile has no default vertex array to draw with, so this one stays bound.
    glBindVertexArray(vertexArray);
    // Attributes without an array take a constant, here white for number 2.
    glVertexAttrib4f(2, 1, 1, 1, 1);

    white = CreateTexture(1, 1, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED);
    *static_cast<uint32_t*>(white->LockRect(0).pBits) = 0xFFFFFFFF;
    white->UnlockRect(0);

    glGenSamplers(StageCount, samplers.data());
    // Each stage starts with its own sampler and the white texture, so sampling a stage that was
    // never set gives white and leaves a product as it is.
    for (int i = 0; i < StageCount; ++i) {
        glBindSampler(i, samplers[i]);
        glActiveTexture(GL_TEXTURE0 + i);
        glBindTexture(GL_TEXTURE_2D, white->texture);
    }
    std::string errors;
    fixedVertexShader = CreateShader(IDirect3DShader9::Vertex, FixedVertexShader, errors);
    MakeBackBuffer(parameters);
    SetDefaultStates();
}

IDirect3DDevice9::~IDirect3DDevice9() {
    for (uint32_t sampler : samplers) context->DeleteObject(glDeleteSamplers, sampler);
    context->DeleteObject(glDeleteVertexArrays, vertexArray);
}

void IDirect3DDevice9::MakeBackBuffer(D3DPRESENT_PARAMETERS& parameters) {
    // References, so the caller gets the chosen size back. If one side is 0, both come from the
    // window.
    int& width = parameters.BackBufferWidth;
    int& height = parameters.BackBufferHeight;
    if (!width || !height) width = window.GetWidth(), height = window.GetHeight();
    backBuffer = CreateTexture(width, height, 1, D3DUSAGE_RENDERTARGET, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT);
    SetDepthStencilSurface(CreateDepthStencilSurface(width, height));
    // The first binding gives the new texture its framebuffer, whose number the next line needs.
    // The depth buffer is set before, because the binding asks whether there is one.
    BindFramebuffer(GL_DRAW_FRAMEBUFFER, *backBuffer);
    context->multisampling.StandInFor(backBuffer->framebuffer, width, height, parameters.MultiSampleType);
    SetRenderTarget(backBuffer);
    SDL_GL_SetSwapInterval(parameters.PresentationInterval == D3DPRESENT_INTERVAL_ONE);
}

HRESULT IDirect3DDevice9::Reset(D3DPRESENT_PARAMETERS& parameters) {
    // A lost device stays lost here; SimulateLoss has to move it to another state before a reset
    // can rebuild the back buffer.
    if (state == D3DERR_DEVICELOST) return state;
    state = D3D_OK;
    MakeBackBuffer(parameters);
    SetDefaultStates();
    return D3D_OK;
}

void IDirect3DDevice9::SimulateLoss(HRESULT lost) {
    state = lost;
    if (state != D3DERR_DEVICELOST) return;
    for (IDirect3DTexture9* texture : context->texturesInDefaultMemory) texture->Empty();
}

HRESULT IDirect3DDevice9::Present() {
    // A device that waits for its reset is reported as lost too.
    if (state != D3D_OK) return D3DERR_DEVICELOST;
    int width, height;
    SDL_GL_GetDrawableSize(window.GetHandle(), &width, &height);
    Math::Rect area = window.GetPictureArea();
    BindFramebuffer(GL_READ_FRAMEBUFFER, *backBuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // The scissor test would cut off both the clearing and the copy.
    glDisable(GL_SCISSOR_TEST);
    // The picture doesn't fill the window, so what surrounds it becomes black.
    if (area.Width() < float(width) || area.Height() < float(height)) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    const D3DSURFACE_DESC& size = backBuffer->desc;
    bool scaled = area.Width() != float(size.Width) || area.Height() != float(size.Height);
    // OpenGL counts rows from the bottom, the picture area from the top. In a window 600 high, an
    // area from 50 to 550 is given as 550 to 50; the reversed order turns the picture over, so
    // that row 0 of the back buffer lands on top.
    glBlitFramebuffer(0, 0, size.Width, size.Height, int(area.left), height - int(area.top), int(area.right),
        height - int(area.bottom), GL_COLOR_BUFFER_BIT, scaled ? GL_LINEAR : GL_NEAREST);
    SDL_GL_SwapWindow(window.GetHandle());
    // The window's framebuffer is bound now and the scissor test is off, so both are sent again
    // before the next draw.
    changes |= Target | Scissor;
    statistics = {};
    return D3D_OK;
}

void IDirect3DDevice9::SetGammaRamp(const D3DGAMMARAMP& ramp) {
    SDL_SetWindowGammaRamp(window.GetHandle(), ramp.red, ramp.green, ramp.blue);
}

uint32_t IDirect3DDevice9::GetAvailableTextureMem() const {
    uint64_t free = uint64_t(sysconf(_SC_AVPHYS_PAGES)) * sysconf(_SC_PAGESIZE);
    // Free memory of the system stands in for that of the card. Sums beyond 32 bits are capped
    // instead of wrapping: 8 GiB becomes 0xFFFFFFFF.
    return uint32_t(std::min<uint64_t>(free, UINT32_MAX));
}

com_ptr<IDirect3DTexture9> IDirect3DDevice9::CreateTexture(
    int width, int height, int levels, uint32_t usage, D3DFORMAT format, D3DPOOL pool) {
    int largest;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    if (width <= 0 || height <= 0 || width > largest || height > largest || !GetByteSize(format, 1, 1)) return {};
    // The longest chain of levels halves the larger side down to 1: 256 x 64 gives 9 levels.
    // Requests for 0 or for too many levels get this full chain.
    int chain = std::bit_width(uint32_t(std::max(width, height)));
    if (levels <= 0 || levels > chain) levels = chain;
    return new IDirect3DTexture9(context, {format, usage, pool, width, height}, levels);
}

com_ptr<IDirect3DSurface9> IDirect3DDevice9::CreateDepthStencilSurface(int width, int height) {
    return new IDirect3DSurface9(context, width, height);
}

com_ptr<IDirect3DBuffer9> IDirect3DDevice9::CreateBuffer(int bytes, uint32_t usage) {
    if (bytes <= 0) return {};
    return new IDirect3DBuffer9(context, bytes, usage);
}

com_ptr<IDirect3DShader9> IDirect3DDevice9::CreateShader(
    IDirect3DShader9::Kind kind, const std::string& source, std::string& errors) {
    return IDirect3DShader9::Create(context, kind, source, errors);
}

HRESULT IDirect3DDevice9::SetRenderTarget(const com_ptr<IDirect3DTexture9>& texture) {
    if (!texture || !(texture->desc.Usage & D3DUSAGE_RENDERTARGET)) return D3DERR_INVALIDCALL;
    if (target != texture) changes |= Target;
    target = texture;
    // As in Direct3D, a new target resets the viewport to its whole area, even when the same
    // texture is set again.
    SetViewport({0, 0, texture->desc.Width, texture->desc.Height});
    return D3D_OK;
}

void IDirect3DDevice9::SetDepthStencilSurface(const com_ptr<IDirect3DSurface9>& surface) {
    if (depthStencil == surface) return;
    depthStencil = surface;
    changes |= Target;
}

void IDirect3DDevice9::BindFramebuffer(uint32_t place, IDirect3DTexture9& texture) {
    if (place == GL_READ_FRAMEBUFFER) context->multisampling.Resolve(texture.framebuffer);
    else if (context->multisampling.BindForDrawing(texture.framebuffer, bool(depthStencil))) return;
    if (texture.framebuffer) return glBindFramebuffer(place, texture.framebuffer);
    // Made at the first use as a target or source; the texture stays attached from then on.
    glGenFramebuffers(1, &texture.framebuffer);
    glBindFramebuffer(place, texture.framebuffer);
    glFramebufferTexture2D(place, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.texture, 0);
}

void IDirect3DDevice9::SendTarget() {
    BindFramebuffer(GL_DRAW_FRAMEBUFFER, *target);
    // A multisampled back buffer brings its own depth buffer. Elsewhere the attachment belongs to
    // the texture's framebuffer, so it is renewed only when it differs from the one noted there.
    bool hasOwnDepth = target == backBuffer && context->multisampling.IsOn();
    if (!hasOwnDepth && target->depthStencil != depthStencil) {
        target->depthStencil = depthStencil;
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
            depthStencil ? depthStencil->renderbuffer : 0);
    }
    changes &= ~Target;
    ++statistics.states;
}

HRESULT IDirect3DDevice9::Clear(uint32_t flags, uint32_t color, float depth, uint32_t stencil) {
    if (flags & ~(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER | D3DCLEAR_STENCIL)) return D3DERR_INVALIDCALL;
    if (flags & (D3DCLEAR_ZBUFFER | D3DCLEAR_STENCIL) && !depthStencil) return D3DERR_INVALIDCALL;
    // glClear works on the bound framebuffer, so a pending change of target can't wait for the
    // next draw.
    if (changes & Target) SendTarget();
    // Masks would keep parts of the old picture; what lies outside the viewport stays.
    glColorMask(true, true, true, true);
    glDepthMask(true);
    glStencilMask(0xFFFFFFFF);
    bool whole = viewport.Width == target->desc.Width && viewport.Height == target->desc.Height;
    Enable(GL_SCISSOR_TEST, !whole);
    glScissor(viewport.X, viewport.Y, viewport.Width, viewport.Height);
    changes |= ColorMask | Depth | Stencil | Scissor;

    Math::Vector4 rgba = ToVector(color);
    glClearColor(rgba.x, rgba.y, rgba.z, rgba.w);
    glClearDepth(depth);
    glClearStencil(int(stencil));
    glClear((flags & D3DCLEAR_TARGET ? GL_COLOR_BUFFER_BIT : 0) | (flags & D3DCLEAR_ZBUFFER ? GL_DEPTH_BUFFER_BIT : 0) |
            (flags & D3DCLEAR_STENCIL ? GL_STENCIL_BUFFER_BIT : 0));
    return D3D_OK;
}

HRESULT IDirect3DDevice9::StretchRect(IDirect3DTexture9& from, IDirect3DTexture9& to, D3DTEXTUREFILTERTYPE filter) {
    if (!from.texture || !(to.desc.Usage & D3DUSAGE_RENDERTARGET)) return D3DERR_INVALIDCALL;
    BindFramebuffer(GL_READ_FRAMEBUFFER, from);
    BindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    // Whole textures are copied, so no scissor may apply; both marks below bring the former target
    // and scissor back.
    glDisable(GL_SCISSOR_TEST);
    glBlitFramebuffer(0, 0, from.desc.Width, from.desc.Height, 0, 0, to.desc.Width, to.desc.Height, GL_COLOR_BUFFER_BIT,
        filter == D3DTEXF_LINEAR ? GL_LINEAR : GL_NEAREST);
    changes |= Target | Scissor;
    return D3D_OK;
}

HRESULT IDirect3DDevice9::GetRenderTargetData(IDirect3DTexture9& from, IDirect3DTexture9& to) {
    bool fits =
        from.desc.Width == to.desc.Width && from.desc.Height == to.desc.Height && from.desc.Format == to.desc.Format;
    if (!fits || to.desc.Pool != D3DPOOL_SYSTEMMEM) return D3DERR_INVALIDCALL;
    // Pixels are read as 32 bits each and then written in the format of the destination, which
    // must match the source in size and format and lie in system memory.
    std::vector<uint32_t> pixels = from.ReadPixels();
    WriteTexels(to.desc.Format, to.LockRect(0, D3DLOCK_DISCARD).pBits, to.desc.Width, to.desc.Height, pixels.data());
    return D3D_OK;
}

}

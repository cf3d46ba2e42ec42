#include "platform/device/IDirect3DDevice9.h"

#include "base/Log.h"
#include "platform/device/GlContext.h"
#include "platform/device/Texels.h"
#include "platform/window/Window.h"

#include <bit>
#include <unistd.h>

namespace Kesk {

// Parts of the state that are sent together.
enum Change : uint32_t {
    Target = 1,
    Viewport = 2,
    Depth = 4,
    Blending = 8,
    Stencil = 16,
    Culling = 32,
    Filling = 64,
    ColorMask = 128,
    Scissor = 256,
    DepthBias = 512,
    VertexFormat = 1024,
    Everything = 2047,
};

// The others are read at each draw.
static uint32_t GetChange(D3DRENDERSTATETYPE state) {
    switch (state) {
    case D3DRS_ZENABLE:
    case D3DRS_ZWRITEENABLE:
    case D3DRS_ZFUNC: return Depth;
    case D3DRS_ALPHABLENDENABLE:
    case D3DRS_SRCBLEND:
    case D3DRS_DESTBLEND:
    case D3DRS_BLENDOP:
    case D3DRS_SEPARATEALPHABLENDENABLE:
    case D3DRS_SRCBLENDALPHA:
    case D3DRS_DESTBLENDALPHA:
    case D3DRS_BLENDOPALPHA: return Blending;
    case D3DRS_STENCILENABLE:
    case D3DRS_STENCILFAIL:
    case D3DRS_STENCILZFAIL:
    case D3DRS_STENCILPASS:
    case D3DRS_STENCILFUNC:
    case D3DRS_STENCILREF:
    case D3DRS_STENCILMASK:
    case D3DRS_STENCILWRITEMASK: return Stencil;
    case D3DRS_CULLMODE: return Culling;
    case D3DRS_FILLMODE: return Filling;
    case D3DRS_COLORWRITEENABLE: return ColorMask;
    case D3DRS_SCISSORTESTENABLE: return Scissor;
    case D3DRS_DEPTHBIAS:
    case D3DRS_SLOPESCALEDEPTHBIAS: return DepthBias;
    default: return 0;
    }
}

// By the numbers of Direct3D.
static constexpr GLenum comparisons[] = {
    GL_ALWAYS, GL_NEVER, GL_LESS, GL_EQUAL, GL_LEQUAL, GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
static constexpr GLenum blendFactors[] = {GL_ONE, GL_ZERO, GL_ONE, GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR, GL_SRC_ALPHA,
    GL_ONE_MINUS_SRC_ALPHA, GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA, GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR,
    GL_SRC_ALPHA_SATURATE};
static constexpr GLenum blendOperations[] = {
    GL_FUNC_ADD, GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT, GL_MIN, GL_MAX};
static constexpr GLenum stencilOperations[] = {
    GL_KEEP, GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};
static constexpr GLenum fillModes[] = {GL_FILL, GL_POINT, GL_LINE, GL_FILL};
static constexpr GLint addressModes[] = {
    GL_REPEAT, GL_REPEAT, GL_MIRRORED_REPEAT, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_BORDER};

// A number that the list lacks means the first entry.
template <size_t N, class T> static T Find(const T (&list)[N], uint32_t number) {
    return list[number < N ? number : 0];
}

static Math::Vector4 ToVector(uint32_t color) {
    auto channel = [&](int shift) { return (color >> shift & 255) / 255.f; };
    return {channel(16), channel(8), channel(0), channel(24)};
}

static void Enable(GLenum capability, bool on) { on ? glEnable(capability) : glDisable(capability); }

IDirect3DDevice9::IDirect3DDevice9(
    Platform::Window& window, const com_ptr<GlContext>& context, D3DPRESENT_PARAMETERS& parameters)
    : window(window), context(context) {
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glGenVertexArrays(1, &vertexArray);
    glBindVertexArray(vertexArray);
    glVertexAttrib4f(2, 1, 1, 1, 1);

    white = CreateTexture(1, 1, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED);
    *static_cast<uint32_t*>(white->LockRect(0).pBits) = 0xFFFFFFFF;
    white->UnlockRect(0);

    glGenSamplers(StageCount, samplers.data());
    for (int i = 0; i < StageCount; ++i) {
        glBindSampler(i, samplers[i]);
        glActiveTexture(GL_TEXTURE0 + i);
        glBindTexture(GL_TEXTURE_2D, white->texture);
    }
    std::string errors;
    fixedVertexShader = CreateVertexShader(FixedVertexShader, errors);
    MakeBackBuffer(parameters);
    SetDefaultStates();
}

IDirect3DDevice9::~IDirect3DDevice9() {
    for (uint32_t sampler : samplers) context->DeleteObject(glDeleteSamplers, sampler);
    context->DeleteObject(glDeleteVertexArrays, vertexArray);
}

void IDirect3DDevice9::MakeBackBuffer(D3DPRESENT_PARAMETERS& parameters) {
    int& width = parameters.BackBufferWidth;
    int& height = parameters.BackBufferHeight;
    if (!width || !height) width = window.GetWidth(), height = window.GetHeight();
    backBuffer = CreateTexture(width, height, 1, D3DUSAGE_RENDERTARGET, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT);
    SetDepthStencilSurface(CreateDepthStencilSurface(width, height));
    SetRenderTarget(backBuffer);
    SDL_GL_SetSwapInterval(parameters.PresentationInterval == D3DPRESENT_INTERVAL_ONE);
}

void IDirect3DDevice9::SetDefaultStates() {
    renderStates = {};
    static constexpr std::pair<D3DRENDERSTATETYPE, uint32_t> defaults[] = {
        {D3DRS_ZENABLE, 1},
        {D3DRS_ZWRITEENABLE, 1},
        {D3DRS_ZFUNC, D3DCMP_LESSEQUAL},
        {D3DRS_FILLMODE, D3DFILL_SOLID},
        {D3DRS_CULLMODE, D3DCULL_CCW},
        {D3DRS_ALPHAFUNC, D3DCMP_ALWAYS},
        {D3DRS_SRCBLEND, D3DBLEND_ONE},
        {D3DRS_DESTBLEND, D3DBLEND_ZERO},
        {D3DRS_BLENDOP, D3DBLENDOP_ADD},
        {D3DRS_SRCBLENDALPHA, D3DBLEND_ONE},
        {D3DRS_DESTBLENDALPHA, D3DBLEND_ZERO},
        {D3DRS_BLENDOPALPHA, D3DBLENDOP_ADD},
        {D3DRS_STENCILFAIL, D3DSTENCILOP_KEEP},
        {D3DRS_STENCILZFAIL, D3DSTENCILOP_KEEP},
        {D3DRS_STENCILPASS, D3DSTENCILOP_KEEP},
        {D3DRS_STENCILFUNC, D3DCMP_ALWAYS},
        {D3DRS_STENCILMASK, 0xFFFFFFFF},
        {D3DRS_STENCILWRITEMASK, 0xFFFFFFFF},
        {D3DRS_TEXTUREFACTOR, 0xFFFFFFFF},
        {D3DRS_COLORWRITEENABLE, 15},
    };
    for (auto [state, value] : defaults) renderStates[state] = value;
    changes = Everything;

    for (int i = 0; i < StageCount; ++i) {
        for (auto state : {D3DSAMP_ADDRESSU, D3DSAMP_ADDRESSV}) SetSamplerState(i, state, D3DTADDRESS_WRAP);
        for (auto state : {D3DSAMP_MAGFILTER, D3DSAMP_MINFILTER}) SetSamplerState(i, state, D3DTEXF_POINT);
        for (auto state : {D3DSAMP_MIPFILTER, D3DSAMP_MIPMAPLODBIAS, D3DSAMP_BORDERCOLOR}) SetSamplerState(i, state, 0);
        // The first texture shows with the vertices' colours and alphas.
        uint32_t operation = i ? D3DTOP_DISABLE : D3DTOP_MODULATE;
        textureStages[i] = {0, operation, D3DTA_TEXTURE, D3DTA_CURRENT, operation, D3DTA_TEXTURE, D3DTA_CURRENT};
        SetTexture(i, nullptr);
    }
    fixedPixelShader.Reset();
    vertexShader.Reset();
    pixelShader.Reset();
}

HRESULT IDirect3DDevice9::Reset(D3DPRESENT_PARAMETERS& parameters) {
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
    if (state != D3D_OK) return D3DERR_DEVICELOST;
    int width, height;
    SDL_GL_GetDrawableSize(window.GetHandle(), &width, &height);
    Math::Rect area = window.GetPictureArea();
    BindFramebuffer(GL_READ_FRAMEBUFFER, *backBuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    if (area.Width() < width || area.Height() < height) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    const D3DSURFACE_DESC& size = backBuffer->desc;
    bool scaled = area.Width() != size.Width || area.Height() != size.Height;
    glBlitFramebuffer(0, 0, size.Width, size.Height, int(area.left), height - int(area.top), int(area.right),
        height - int(area.bottom), GL_COLOR_BUFFER_BIT, scaled ? GL_LINEAR : GL_NEAREST);
    SDL_GL_SwapWindow(window.GetHandle());
    changes |= Target | Scissor;
    statistics = {};
    return D3D_OK;
}

void IDirect3DDevice9::SetGammaRamp(const D3DGAMMARAMP& ramp) {
    SDL_SetWindowGammaRamp(window.GetHandle(), ramp.red, ramp.green, ramp.blue);
}

uint32_t IDirect3DDevice9::GetAvailableTextureMem() const {
    uint64_t free = uint64_t(sysconf(_SC_AVPHYS_PAGES)) * sysconf(_SC_PAGESIZE);
    return uint32_t(std::min<uint64_t>(free, UINT32_MAX));
}

com_ptr<IDirect3DTexture9> IDirect3DDevice9::CreateTexture(
    int width, int height, int levels, uint32_t usage, D3DFORMAT format, D3DPOOL pool) {
    int largest;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    if (width <= 0 || height <= 0 || width > largest || height > largest || !GetByteSize(format, 1, 1)) return {};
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

com_ptr<IDirect3DShader9> IDirect3DDevice9::CreateVertexShader(const std::string& source, std::string& errors) {
    return IDirect3DShader9::Create(context, GL_VERTEX_SHADER, source, errors);
}

com_ptr<IDirect3DShader9> IDirect3DDevice9::CreatePixelShader(const std::string& source, std::string& errors) {
    return IDirect3DShader9::Create(context, GL_FRAGMENT_SHADER, source, errors);
}

void IDirect3DDevice9::UseProgram(const ShaderProgram& next) {
    if (program == next.program) return;
    program = next.program;
    glUseProgram(program);
    ++statistics.states;
}

HRESULT IDirect3DDevice9::SetRenderTarget(const com_ptr<IDirect3DTexture9>& texture) {
    if (!texture || !(texture->desc.Usage & D3DUSAGE_RENDERTARGET)) return D3DERR_INVALIDCALL;
    if (target != texture) changes |= Target;
    target = texture;
    SetViewport({0, 0, texture->desc.Width, texture->desc.Height});
    return D3D_OK;
}

void IDirect3DDevice9::SetDepthStencilSurface(const com_ptr<IDirect3DSurface9>& surface) {
    if (depthStencil == surface) return;
    depthStencil = surface;
    changes |= Target;
}

void IDirect3DDevice9::SetViewport(const D3DVIEWPORT9& area) {
    if (viewport == area) return;
    viewport = area;
    changes |= Viewport;
}

void IDirect3DDevice9::SetScissorRect(const Math::Rect& rect) {
    if (scissor == rect) return;
    scissor = rect;
    changes |= Scissor;
}

HRESULT IDirect3DDevice9::Clear(uint32_t flags, uint32_t color, float depth, uint32_t stencil) {
    if (flags & ~(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER | D3DCLEAR_STENCIL)) return D3DERR_INVALIDCALL;
    if (flags & (D3DCLEAR_ZBUFFER | D3DCLEAR_STENCIL) && !depthStencil) return D3DERR_INVALIDCALL;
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
    std::vector<uint32_t> pixels = from.ReadPixels();
    WriteTexels(to.desc.Format, to.LockRect(0, D3DLOCK_DISCARD).pBits, to.desc.Width, to.desc.Height, pixels.data());
    return D3D_OK;
}

void IDirect3DDevice9::SetRenderState(D3DRENDERSTATETYPE type, uint32_t value) {
    if (type >= RenderStateCount || renderStates[type] == value) return;
    renderStates[type] = value;
    changes |= GetChange(type);
}

void IDirect3DDevice9::SetSamplerState(int sampler, D3DSAMPLERSTATETYPE type, uint32_t value) {
    if (sampler < 0 || sampler >= StageCount || type >= SamplerStateCount) return;
    auto& states = samplerStates[sampler];
    if (states[type] == value) return;
    states[type] = value;
    ++statistics.states;

    GLuint name = samplers[sampler];
    switch (type) {
    case D3DSAMP_ADDRESSU: return glSamplerParameteri(name, GL_TEXTURE_WRAP_S, Find(addressModes, value));
    case D3DSAMP_ADDRESSV: return glSamplerParameteri(name, GL_TEXTURE_WRAP_T, Find(addressModes, value));
    case D3DSAMP_MIPMAPLODBIAS: return glSamplerParameterf(name, GL_TEXTURE_LOD_BIAS, std::bit_cast<float>(value));
    case D3DSAMP_BORDERCOLOR: {
        Math::Vector4 color = ToVector(value);
        return glSamplerParameterfv(name, GL_TEXTURE_BORDER_COLOR, &color.x);
    }
    case D3DSAMP_MAGFILTER:
        return glSamplerParameteri(name, GL_TEXTURE_MAG_FILTER, value >= D3DTEXF_LINEAR ? GL_LINEAR : GL_NEAREST);
    default: {
        bool smooth = states[D3DSAMP_MINFILTER] >= D3DTEXF_LINEAR;
        static constexpr GLint filters[][2] = {{GL_NEAREST, GL_LINEAR},
            {GL_NEAREST_MIPMAP_NEAREST, GL_LINEAR_MIPMAP_NEAREST}, {GL_NEAREST_MIPMAP_LINEAR, GL_LINEAR_MIPMAP_LINEAR}};
        glSamplerParameteri(name, GL_TEXTURE_MIN_FILTER, filters[std::min(states[D3DSAMP_MIPFILTER], 2u)][smooth]);
    }
    }
}

void IDirect3DDevice9::SetTextureStageState(int stage, D3DTEXTURESTAGESTATETYPE type, uint32_t value) {
    if (stage < 0 || stage >= StageCount || type >= TextureStageStateCount || textureStages[stage][type] == value)
        return;
    textureStages[stage][type] = value;
    fixedPixelShader.Reset();
}

void IDirect3DDevice9::SetTexture(int stage, IDirect3DTexture9* texture) {
    if (stage < 0 || stage >= StageCount || textures[stage] == texture) return;
    textures[stage] = texture;
    glActiveTexture(GL_TEXTURE0 + stage);
    glBindTexture(GL_TEXTURE_2D, texture ? texture->texture : white->texture);
    ++statistics.states;
}

void IDirect3DDevice9::SetVertexShader(IDirect3DShader9* shader) { vertexShader = shader; }

void IDirect3DDevice9::SetPixelShader(IDirect3DShader9* shader) { pixelShader = shader; }

void IDirect3DDevice9::SetTransform(D3DTRANSFORMSTATETYPE type, const Math::Matrix4& matrix) {
    (type == D3DTS_WORLD ? world : type == D3DTS_VIEW ? view : projection) = matrix;
}

void IDirect3DDevice9::SetStreamSource(const com_ptr<IDirect3DBuffer9>& buffer, int offset, int vertexSize) {
    if (vertexSize <= 0) return;
    // Whole vertices are skipped by the draw, which needs no new format then.
    if (vertices != buffer || stride != vertexSize || vertexOffset % stride != offset % vertexSize)
        changes |= VertexFormat;
    vertices = buffer;
    vertexOffset = offset;
    stride = vertexSize;
}

void IDirect3DDevice9::SetFVF(uint32_t format) {
    if (vertexFormat == format) return;
    vertexFormat = format;
    changes |= VertexFormat;
}

void IDirect3DDevice9::SetIndices(const com_ptr<IDirect3DBuffer9>& buffer) {
    if (indices == buffer) return;
    indices = buffer;
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer ? buffer->buffer : 0);
}

struct Primitive {
    GLenum mode;
    int verticesEach, verticesMore;
};

// By D3DPRIMITIVETYPE.
static constexpr Primitive primitives[] = {{}, {GL_POINTS, 1, 0}, {GL_LINES, 2, 0}, {GL_LINE_STRIP, 1, 1},
    {GL_TRIANGLES, 3, 0}, {GL_TRIANGLE_STRIP, 1, 2}, {GL_TRIANGLE_FAN, 1, 2}};

HRESULT IDirect3DDevice9::DrawPrimitive(D3DPRIMITIVETYPE type, int startVertex, int primitiveCount) {
    Primitive primitive = Find(primitives, type);
    if (!primitive.mode && type != D3DPT_POINTLIST) return D3DERR_INVALIDCALL;
    if (!Prepare()) return D3DERR_INVALIDCALL;
    glDrawArrays(primitive.mode, vertexOffset / stride + startVertex,
        primitiveCount * primitive.verticesEach + primitive.verticesMore);
    return D3D_OK;
}

HRESULT IDirect3DDevice9::DrawIndexedPrimitive(
    D3DPRIMITIVETYPE type, int baseVertex, int startIndex, int primitiveCount) {
    Primitive primitive = Find(primitives, type);
    if (!indices || !Prepare()) return D3DERR_INVALIDCALL;
    glDrawElementsBaseVertex(primitive.mode, primitiveCount * primitive.verticesEach + primitive.verticesMore,
        GL_UNSIGNED_SHORT, reinterpret_cast<void*>(startIndex * 2L), vertexOffset / stride + baseVertex);
    return D3D_OK;
}

bool IDirect3DDevice9::Prepare() {
    if (!vertices || !stride) return false;
    if (changes & Target) SendTarget();
    if (changes) SendStates();
    if (changes & VertexFormat) SendVertexFormat();
    changes = 0;
    ++statistics.draws;
    return SendShaders();
}

void IDirect3DDevice9::BindFramebuffer(uint32_t place, IDirect3DTexture9& texture) {
    if (texture.framebuffer) return glBindFramebuffer(place, texture.framebuffer);
    glGenFramebuffers(1, &texture.framebuffer);
    glBindFramebuffer(place, texture.framebuffer);
    glFramebufferTexture2D(place, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.texture, 0);
}

void IDirect3DDevice9::SendTarget() {
    BindFramebuffer(GL_DRAW_FRAMEBUFFER, *target);
    if (target->depthStencil != depthStencil) {
        target->depthStencil = depthStencil;
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
            depthStencil ? depthStencil->renderbuffer : 0);
    }
    changes &= ~Target;
    ++statistics.states;
}

void IDirect3DDevice9::SendStates() {
    auto value = [&](D3DRENDERSTATETYPE type) { return renderStates[type]; };
    if (changes & Viewport) {
        glViewport(viewport.X, viewport.Y, viewport.Width, viewport.Height);
        glDepthRange(viewport.MinZ, viewport.MaxZ);
    }
    if (changes & Depth) {
        Enable(GL_DEPTH_TEST, value(D3DRS_ZENABLE));
        glDepthMask(value(D3DRS_ZWRITEENABLE) != 0);
        glDepthFunc(Find(comparisons, value(D3DRS_ZFUNC)));
    }
    if (changes & Blending) {
        Enable(GL_BLEND, value(D3DRS_ALPHABLENDENABLE));
        auto type = [&](D3DRENDERSTATETYPE color, D3DRENDERSTATETYPE alpha) {
            return value(D3DRS_SEPARATEALPHABLENDENABLE) ? value(alpha) : value(color);
        };
        glBlendFuncSeparate(Find(blendFactors, value(D3DRS_SRCBLEND)), Find(blendFactors, value(D3DRS_DESTBLEND)),
            Find(blendFactors, type(D3DRS_SRCBLEND, D3DRS_SRCBLENDALPHA)),
            Find(blendFactors, type(D3DRS_DESTBLEND, D3DRS_DESTBLENDALPHA)));
        glBlendEquationSeparate(Find(blendOperations, value(D3DRS_BLENDOP)),
            Find(blendOperations, type(D3DRS_BLENDOP, D3DRS_BLENDOPALPHA)));
    }
    if (changes & Stencil) {
        Enable(GL_STENCIL_TEST, value(D3DRS_STENCILENABLE));
        glStencilFunc(
            Find(comparisons, value(D3DRS_STENCILFUNC)), int(value(D3DRS_STENCILREF)), value(D3DRS_STENCILMASK));
        glStencilOp(Find(stencilOperations, value(D3DRS_STENCILFAIL)),
            Find(stencilOperations, value(D3DRS_STENCILZFAIL)), Find(stencilOperations, value(D3DRS_STENCILPASS)));
        glStencilMask(value(D3DRS_STENCILWRITEMASK));
    }
    if (changes & Culling) {
        Enable(GL_CULL_FACE, value(D3DRS_CULLMODE) >= D3DCULL_CW);
        glCullFace(value(D3DRS_CULLMODE) == D3DCULL_CW ? GL_FRONT : GL_BACK);
    }
    if (changes & Filling) glPolygonMode(GL_FRONT_AND_BACK, Find(fillModes, value(D3DRS_FILLMODE)));
    if (changes & ColorMask) {
        uint32_t mask = value(D3DRS_COLORWRITEENABLE);
        glColorMask(mask & 1, mask >> 1 & 1, mask >> 2 & 1, mask >> 3 & 1);
    }
    if (changes & Scissor) {
        Enable(GL_SCISSOR_TEST, value(D3DRS_SCISSORTESTENABLE));
        glScissor(
            int(scissor.left), int(scissor.top), std::max(0, int(scissor.Width())), std::max(0, int(scissor.Height())));
    }
    if (changes & DepthBias) {
        float slope = std::bit_cast<float>(value(D3DRS_SLOPESCALEDEPTHBIAS)),
              bias = std::bit_cast<float>(value(D3DRS_DEPTHBIAS));
        Enable(GL_POLYGON_OFFSET_FILL, slope || bias);
        glPolygonOffset(slope, bias * (1 << 24));
    }
    statistics.states += std::popcount(changes & ~(Target | VertexFormat));
}

void IDirect3DDevice9::SendVertexFormat() {
    struct Element {
        uint32_t bit;
        int count;
        GLenum type;
        int bytes;
    };
    // By their places in the vertex shader.
    static constexpr Element elements[] = {
        {D3DFVF_XYZ, 3, GL_FLOAT, 12},
        {D3DFVF_NORMAL, 3, GL_FLOAT, 12},
        {D3DFVF_DIFFUSE, GL_BGRA, GL_UNSIGNED_BYTE, 4},
        {D3DFVF_SPECULAR, GL_BGRA, GL_UNSIGNED_BYTE, 4},
        {D3DFVF_TEX1 | D3DFVF_TEX2, 2, GL_FLOAT, 8},
        {D3DFVF_TEX2, 2, GL_FLOAT, 8},
    };
    glBindBuffer(GL_ARRAY_BUFFER, vertices->buffer);
    intptr_t offset = vertexOffset % stride;
    for (GLuint i = 0; i < std::size(elements); ++i) {
        const Element& element = elements[i];
        if (!(vertexFormat & element.bit)) {
            glDisableVertexAttribArray(i);
            continue;
        }
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(
            i, element.count, element.type, element.type != GL_FLOAT, stride, reinterpret_cast<void*>(offset));
        offset += element.bytes;
    }
    ++statistics.states;
}

bool IDirect3DDevice9::SendShaders() {
    if (!pixelShader && !fixedPixelShader) MakeFixedPixelShader();
    IDirect3DShader9& vertex = vertexShader ? *vertexShader : *fixedVertexShader;
    IDirect3DShader9& pixel = pixelShader ? *pixelShader : *fixedPixelShader;
    std::string errors;
    ShaderProgram* next = pixel.GetProgram(vertex, errors);
    if (!next) {
        Log(Level::Warning, L"shaders don't fit: %s", StringUtil::FromUtf8(errors));
        return false;
    }
    UseProgram(*next);

    Math::Vector2 halfPixel{1.f / viewport.Width, -1.f / viewport.Height};
    if (next->halfPixel.Changes(halfPixel)) glUniform2fv(next->halfPixel.place, 1, &halfPixel.x);

    Math::Vector2 alphaTest{float(D3DCMP_ALWAYS), 0};
    if (renderStates[D3DRS_ALPHATESTENABLE])
        alphaTest = {float(renderStates[D3DRS_ALPHAFUNC]), float(renderStates[D3DRS_ALPHAREF])};
    if (next->alphaTest.Changes(alphaTest)) glUniform2fv(next->alphaTest.place, 1, &alphaTest.x);

    if (next->factor.place >= 0) {
        Math::Vector4 factor = ToVector(renderStates[D3DRS_TEXTUREFACTOR]);
        if (next->factor.Changes(factor)) glUniform4fv(next->factor.place, 1, &factor.x);
    }
    if (next->transform.place >= 0) {
        // Rows in memory are OpenGL's columns, so it multiplies column vectors with the same result.
        Math::Matrix4 transform = world * view * projection;
        if (next->transform.Changes(transform)) glUniformMatrix4fv(next->transform.place, 1, false, &transform.m[0][0]);
    }
    return true;
}

void IDirect3DDevice9::MakeFixedPixelShader() {
    std::string source = Kesk::MakeFixedPixelShader(textureStages), errors;
    com_ptr<IDirect3DShader9>& shader = fixedPixelShaders[source];
    if (!shader) shader = CreatePixelShader(source, errors);
    fixedPixelShader = shader;
}

}

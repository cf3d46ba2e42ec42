/*
 * Keeps Direct3D's states and translates them into OpenGL's. Render states, viewport and scissor
 * are stored and marked in changes, and SendStates passes on the marked groups before a draw, so
 * several changes between two draws cost one update. Sampler states and textures go to OpenGL at
 * once. Texture stages and the alpha test switch drop fixedPixelShader instead, which makes the
 * next draw without a pixel shader look for a fitting one.
 */
#include "platform/device/DeviceChanges.h"
#include "platform/device/IDirect3DDevice9.h"

#include <bit>

namespace Kesk {

using namespace DeviceChanges;

// The others are read at each draw.
static uint32_t GetChange(D3DRENDERSTATETYPE state) {
    // OpenGL sets many of these states together in one call, so they share a mark. The alpha
    // function, its reference and the texture factor end in 0: they are uniforms that SendShaders
    // compares by itself.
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
// Direct3D's numbers start at 1 here and in the tables around, so row 0 stands for a state still
// at 0. D3DBLEND_SRCALPHA is 5 and finds GL_SRC_ALPHA in the sixth place.
static constexpr GLenum blendFactors[] = {GL_ONE, GL_ZERO, GL_ONE, GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR, GL_SRC_ALPHA,
    GL_ONE_MINUS_SRC_ALPHA, GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA, GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR,
    GL_SRC_ALPHA_SATURATE};
static constexpr GLenum blendOperations[] = {
    GL_FUNC_ADD, GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT, GL_MIN, GL_MAX};
// OpenGL's plain GL_INCR and GL_DECR stop at the limits, so they belong to Direct3D's saturating
// operations 4 and 5; the wrapping ones are 7 and 8.
static constexpr GLenum stencilOperations[] = {
    GL_KEEP, GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR, GL_INVERT, GL_INCR_WRAP, GL_DECR_WRAP};
static constexpr GLenum fillModes[] = {GL_FILL, GL_POINT, GL_LINE, GL_FILL};
static constexpr GLint addressModes[] = {
    GL_REPEAT, GL_REPEAT, GL_MIRRORED_REPEAT, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_BORDER};

// Sampler states and textures go through their setters because those also tell OpenGL. Render
// states can be written directly, since Everything is marked afterwards.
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
        // The leading 0 fills the unused place 0, as the stage states count from D3DTSS_COLOROP =
        // 1: colour operation with its two arguments, then the same for alpha.
        textureStages[i] = {0, operation, D3DTA_TEXTURE, D3DTA_CURRENT, operation, D3DTA_TEXTURE, D3DTA_CURRENT};
        SetTexture(i, nullptr);
    }
    // The stages were written without SetTextureStageState, so the shader made for the former ones
    // has to be dropped here.
    fixedPixelShader.Reset();
    vertexShader.Reset();
    pixelShader.Reset();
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

void IDirect3DDevice9::SetRenderState(D3DRENDERSTATETYPE type, uint32_t value) {
    if (type >= RenderStateCount || renderStates[type] == value) return;
    renderStates[type] = value;
    changes |= GetChange(type);
    // The switch decides between the kinds Pixel and TestedPixel, so the fixed shader must be
    // chosen anew. Its function and reference are mere uniforms and don't need that.
    if (type == D3DRS_ALPHATESTENABLE) fixedPixelShader.Reset();
}

void IDirect3DDevice9::SetSamplerState(int sampler, D3DSAMPLERSTATETYPE type, uint32_t value) {
    if (sampler < 0 || sampler >= StageCount || type >= SamplerStateCount) return;
    auto& states = samplerStates[sampler];
    // The array mirrors what the sampler object holds, so an equal value needs no call. It must
    // not be changed without telling OpenGL.
    if (states[type] == value) return;
    states[type] = value;
    ++statistics.states;

    GLuint name = samplers[sampler];
    switch (type) {
    case D3DSAMP_ADDRESSU: return glSamplerParameteri(name, GL_TEXTURE_WRAP_S, FindRow(addressModes, value));
    case D3DSAMP_ADDRESSV: return glSamplerParameteri(name, GL_TEXTURE_WRAP_T, FindRow(addressModes, value));
    // Direct3D passes this float as its bits: 0x3F800000 means a bias of 1.
    case D3DSAMP_MIPMAPLODBIAS: return glSamplerParameterf(name, GL_TEXTURE_LOD_BIAS, std::bit_cast<float>(value));
    case D3DSAMP_BORDERCOLOR: {
        Math::Vector4 color = ToVector(value);
        return glSamplerParameterfv(name, GL_TEXTURE_BORDER_COLOR, &color.x);
    }
    case D3DSAMP_MAGFILTER:
        return glSamplerParameteri(name, GL_TEXTURE_MAG_FILTER, value >= D3DTEXF_LINEAR ? GL_LINEAR : GL_NEAREST);
    // Minifying and mipmap filters are two states in Direct3D but one parameter in OpenGL, so a
    // change of either combines both from the array, which already holds the new value. A linear
    // minifying filter with D3DTEXF_POINT between levels gives filters[1][1],
    // GL_LINEAR_MIPMAP_NEAREST. Without a mipmap filter row 0 ignores the smaller levels, and
    // values above 2 count as linear.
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
    // The stages are compiled into the fixed shader and are part of its key in fixedPixelShaders,
    // so the next draw looks it up again.
    fixedPixelShader.Reset();
}

void IDirect3DDevice9::SetTexture(int stage, IDirect3DTexture9* texture) {
    if (stage < 0 || stage >= StageCount || textures[stage] == texture) return;
    textures[stage] = texture;
    glActiveTexture(GL_TEXTURE0 + stage);
    // White is 1 in every channel, so a stage that multiplies with a missing texture leaves its
    // other argument as it is.
    glBindTexture(GL_TEXTURE_2D, texture ? texture->texture : white->texture);
    ++statistics.states;
}

void IDirect3DDevice9::SendStates() {
    auto value = [&](D3DRENDERSTATETYPE type) { return renderStates[type]; };
    if (changes & Viewport) {
        // Y needs no turning, although Direct3D counts it from the top and OpenGL from the bottom:
        // the vertex shader flips the picture, so the top row is OpenGL's lowest. The scissor
        // below relies on this too.
        glViewport(viewport.X, viewport.Y, viewport.Width, viewport.Height);
        glDepthRange(viewport.MinZ, viewport.MaxZ);
    }
    if (changes & Depth) {
        Enable(GL_DEPTH_TEST, value(D3DRS_ZENABLE));
        glDepthMask(value(D3DRS_ZWRITEENABLE) != 0);
        glDepthFunc(FindRow(comparisons, value(D3DRS_ZFUNC)));
    }
    if (changes & Blending) {
        Enable(GL_BLEND, value(D3DRS_ALPHABLENDENABLE));
        // Alpha follows the colour's setting until D3DRS_SEPARATEALPHABLENDENABLE is on.
        auto type = [&](D3DRENDERSTATETYPE color, D3DRENDERSTATETYPE alpha) {
            return value(D3DRS_SEPARATEALPHABLENDENABLE) ? value(alpha) : value(color);
        };
        glBlendFuncSeparate(FindRow(blendFactors, value(D3DRS_SRCBLEND)), FindRow(blendFactors, value(D3DRS_DESTBLEND)),
            FindRow(blendFactors, type(D3DRS_SRCBLEND, D3DRS_SRCBLENDALPHA)),
            FindRow(blendFactors, type(D3DRS_DESTBLEND, D3DRS_DESTBLENDALPHA)));
        glBlendEquationSeparate(FindRow(blendOperations, value(D3DRS_BLENDOP)),
            FindRow(blendOperations, type(D3DRS_BLENDOP, D3DRS_BLENDOPALPHA)));
    }
    if (changes & Stencil) {
        Enable(GL_STENCIL_TEST, value(D3DRS_STENCILENABLE));
        glStencilFunc(
            FindRow(comparisons, value(D3DRS_STENCILFUNC)), int(value(D3DRS_STENCILREF)), value(D3DRS_STENCILMASK));
        glStencilOp(FindRow(stencilOperations, value(D3DRS_STENCILFAIL)),
            FindRow(stencilOperations, value(D3DRS_STENCILZFAIL)),
            FindRow(stencilOperations, value(D3DRS_STENCILPASS)));
        glStencilMask(value(D3DRS_STENCILWRITEMASK));
    }
    if (changes & Culling) {
        // D3DCULL_NONE is 1, so culling starts at D3DCULL_CW. The vertex shader's flip reverses
        // the winding: what is clockwise in Direct3D arrives counterclockwise, which is OpenGL's
        // front by default.
        Enable(GL_CULL_FACE, value(D3DRS_CULLMODE) >= D3DCULL_CW);
        glCullFace(value(D3DRS_CULLMODE) == D3DCULL_CW ? GL_FRONT : GL_BACK);
    }
    if (changes & Filling) glPolygonMode(GL_FRONT_AND_BACK, FindRow(fillModes, value(D3DRS_FILLMODE)));
    if (changes & ColorMask) {
        uint32_t mask = value(D3DRS_COLORWRITEENABLE);
        // The bits are red, green, blue and alpha from the lowest up, so 15 writes all four and 7
        // spares alpha.
        glColorMask(mask & 1, mask >> 1 & 1, mask >> 2 & 1, mask >> 3 & 1);
    }
    if (changes & Scissor) {
        Enable(GL_SCISSOR_TEST, value(D3DRS_SCISSORTESTENABLE));
        // OpenGL refuses a negative size, so a reversed rectangle becomes an empty one.
        glScissor(
            int(scissor.left), int(scissor.top), std::max(0, int(scissor.Width())), std::max(0, int(scissor.Height())));
    }
    if (changes & DepthBias) {
        float slope = std::bit_cast<float>(value(D3DRS_SLOPESCALEDEPTHBIAS)),
              bias = std::bit_cast<float>(value(D3DRS_DEPTHBIAS));
        Enable(GL_POLYGON_OFFSET_FILL, slope || bias);
        // Direct3D's bias is a part of the whole depth range, OpenGL's a number of smallest steps.
        // With 24 bits of depth, 0.0001 becomes about 1678 steps.
        glPolygonOffset(slope, bias * (1 << 24));
    }
    // Counts groups, not calls: viewport, blending and scissor together add 3. The vertex format
    // is left out because SendVertexFormat counts it itself.
    statistics.states += std::popcount(changes & ~(Target | VertexFormat));
}

}

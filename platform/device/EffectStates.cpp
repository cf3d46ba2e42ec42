/*
 * Holds the words that an effect may use for states and their values, and the numbers they stand
 * for. FindEffectState looks up a state's name; the row it returns tells the kind of state, its
 * number and the list of value names that fit it. The effect reader searches that list for each
 * value and takes plain numbers as well. Everything is constant and made at compile time, so no
 * order of calls is needed.
 */
#include "platform/device/EffectStates.h"

#include <algorithm>

namespace Kesk {

using ValueName = std::pair<const char*, uint32_t>;

// The lists from here on repeat the numbers of Direct3D9.h as digits, and nothing compares the
// two. A wrong digit would compile and set another value.
static constexpr ValueName switches[] = {{"false", 0}, {"true", 1}};
static constexpr ValueName fillModeNames[] = {{"Point", 1}, {"Wireframe", 2}, {"Solid", 3}};
static constexpr ValueName culls[] = {{"None", 1}, {"CW", 2}, {"CCW", 3}};
// Single bits, unlike the counted values in the other lists, so an effect can join them: "Red |
// Alpha" gives 1 | 8 = 9.
static constexpr ValueName channels[] = {{"Red", 1}, {"Green", 2}, {"Blue", 4}, {"Alpha", 8}};
static constexpr ValueName comparisonNames[] = {{"Never", 1}, {"Less", 2}, {"Equal", 3}, {"LessEqual", 4},
    {"Greater", 5}, {"NotEqual", 6}, {"GreaterEqual", 7}, {"Always", 8}};
// Serves the factors for colour and for alpha, source and destination alike.
static constexpr ValueName blendFactorNames[] = {{"Zero", 1}, {"One", 2}, {"SrcColor", 3}, {"InvSrcColor", 4},
    {"SrcAlpha", 5}, {"InvSrcAlpha", 6}, {"DestAlpha", 7}, {"InvDestAlpha", 8}, {"DestColor", 9}, {"InvDestColor", 10},
    {"SrcAlphaSat", 11}};
static constexpr ValueName blendOperationNames[] = {
    {"Add", 1}, {"Subtract", 2}, {"RevSubtract", 3}, {"Min", 4}, {"Max", 5}};
static constexpr ValueName stencilOperationNames[] = {
    {"Keep", 1}, {"Zero", 2}, {"Replace", 3}, {"IncrSat", 4}, {"DecrSat", 5}, {"Invert", 6}, {"Incr", 7}, {"Decr", 8}};
static constexpr ValueName addressModeNames[] = {{"Wrap", 1}, {"Mirror", 2}, {"Clamp", 3}, {"Border", 4}};
// Begins at 0 like the arguments below, while most lists begin at 1, so a place in the list isn't
// the number.
static constexpr ValueName filters[] = {{"None", 0}, {"Point", 1}, {"Linear", 2}, {"Anisotropic", 3}};
static constexpr ValueName argumentNames[] = {{"Diffuse", 0}, {"Current", 1}, {"Texture", 2}, {"TFactor", 3}};
static constexpr ValueName operationNames[] = {{"Disable", 1}, {"SelectArg1", 2}, {"SelectArg2", 3}, {"Modulate", 4},
    {"Modulate2x", 5}, {"Modulate4x", 6}, {"Add", 7}, {"AddSigned", 8}, {"AddSigned2x", 9}, {"Subtract", 10},
    {"AddSmooth", 11}, {"BlendDiffuseAlpha", 12}, {"BlendTextureAlpha", 13}, {"BlendFactorAlpha", 14},
    {"BlendTextureAlphaPM", 15}, {"BlendCurrentAlpha", 16}};

// The kind is needed beside the number, because numbers repeat between kinds: AddressU and ColorOp
// are both 1. A row with {} has no names, so its value must be written as a number, such as
// "AlphaRef = 128". A new state needs only a row here to be readable in effects, with a list if
// its values have names.
static constexpr EffectStateName states[] = {
    {"ZEnable", EffectState::Render, D3DRS_ZENABLE, switches},
    {"ZWriteEnable", EffectState::Render, D3DRS_ZWRITEENABLE, switches},
    {"ZFunc", EffectState::Render, D3DRS_ZFUNC, comparisonNames},
    {"FillMode", EffectState::Render, D3DRS_FILLMODE, fillModeNames},
    {"CullMode", EffectState::Render, D3DRS_CULLMODE, culls},
    {"AlphaTestEnable", EffectState::Render, D3DRS_ALPHATESTENABLE, switches},
    {"AlphaRef", EffectState::Render, D3DRS_ALPHAREF, {}},
    {"AlphaFunc", EffectState::Render, D3DRS_ALPHAFUNC, comparisonNames},
    {"AlphaBlendEnable", EffectState::Render, D3DRS_ALPHABLENDENABLE, switches},
    {"SrcBlend", EffectState::Render, D3DRS_SRCBLEND, blendFactorNames},
    {"DestBlend", EffectState::Render, D3DRS_DESTBLEND, blendFactorNames},
    {"BlendOp", EffectState::Render, D3DRS_BLENDOP, blendOperationNames},
    {"SeparateAlphaBlendEnable", EffectState::Render, D3DRS_SEPARATEALPHABLENDENABLE, switches},
    {"SrcBlendAlpha", EffectState::Render, D3DRS_SRCBLENDALPHA, blendFactorNames},
    {"DestBlendAlpha", EffectState::Render, D3DRS_DESTBLENDALPHA, blendFactorNames},
    {"BlendOpAlpha", EffectState::Render, D3DRS_BLENDOPALPHA, blendOperationNames},
    {"StencilEnable", EffectState::Render, D3DRS_STENCILENABLE, switches},
    {"StencilFail", EffectState::Render, D3DRS_STENCILFAIL, stencilOperationNames},
    {"StencilZFail", EffectState::Render, D3DRS_STENCILZFAIL, stencilOperationNames},
    {"StencilPass", EffectState::Render, D3DRS_STENCILPASS, stencilOperationNames},
    {"StencilFunc", EffectState::Render, D3DRS_STENCILFUNC, comparisonNames},
    {"StencilRef", EffectState::Render, D3DRS_STENCILREF, {}},
    {"StencilMask", EffectState::Render, D3DRS_STENCILMASK, {}},
    {"StencilWriteMask", EffectState::Render, D3DRS_STENCILWRITEMASK, {}},
    {"TextureFactor", EffectState::Render, D3DRS_TEXTUREFACTOR, {}},
    {"ColorWriteEnable", EffectState::Render, D3DRS_COLORWRITEENABLE, channels},
    {"ScissorTestEnable", EffectState::Render, D3DRS_SCISSORTESTENABLE, switches},
    {"SlopeScaleDepthBias", EffectState::Render, D3DRS_SLOPESCALEDEPTHBIAS, {}},
    {"DepthBias", EffectState::Render, D3DRS_DEPTHBIAS, {}},
    {"AddressU", EffectState::Sampler, D3DSAMP_ADDRESSU, addressModeNames},
    {"AddressV", EffectState::Sampler, D3DSAMP_ADDRESSV, addressModeNames},
    {"BorderColor", EffectState::Sampler, D3DSAMP_BORDERCOLOR, {}},
    {"MagFilter", EffectState::Sampler, D3DSAMP_MAGFILTER, filters},
    {"MinFilter", EffectState::Sampler, D3DSAMP_MINFILTER, filters},
    {"MipFilter", EffectState::Sampler, D3DSAMP_MIPFILTER, filters},
    {"MipMapLodBias", EffectState::Sampler, D3DSAMP_MIPMAPLODBIAS, {}},
    {"ColorOp", EffectState::Stage, D3DTSS_COLOROP, operationNames},
    {"ColorArg1", EffectState::Stage, D3DTSS_COLORARG1, argumentNames},
    {"ColorArg2", EffectState::Stage, D3DTSS_COLORARG2, argumentNames},
    {"AlphaOp", EffectState::Stage, D3DTSS_ALPHAOP, operationNames},
    {"AlphaArg1", EffectState::Stage, D3DTSS_ALPHAARG1, argumentNames},
    {"AlphaArg2", EffectState::Stage, D3DTSS_ALPHAARG2, argumentNames},
};

// Compares the text exactly, so "zenable" isn't found. The search goes through the rows one by
// one, which happens only while an effect is read.
const EffectStateName* FindEffectState(std::string_view name) {
    auto found = std::ranges::find(states, name, &EffectStateName::name);
    // The row lives as long as the program, so the caller may keep the pointer and must not free
    // it. Null means an unknown name, which the effect reader reports with its line.
    return found == std::end(states) ? nullptr : &*found;
}

}

/*
 * Gathers the states that effects ask for and sends the device just the differences. Each
 * combination of kind, stage and type has one record with its requested, reference and applied
 * values. A pass calls NextStamp, makes its requests and then calls Commit, which tells by the
 * stamp whether a request belongs to this pass.
 */
#include "graphics/implementation/direct3d9/StateManager.h"

#include "base/Log.h"

#include <bit>

namespace Kesk::Graphics {

void StateManager::SetSamplerState(int sampler, D3DSAMPLERSTATETYPE state, uint32_t value) {
    // The filter values rise from none (0) through point (1) and linear (2) to anisotropic (3), so
    // a limit of 2 turns 3 into 2 and leaves 1 alone.
    if (state == D3DSAMP_MIPFILTER) value = std::min(value, filteringLimit);
    if (state == D3DSAMP_MIPMAPLODBIAS && std::bit_cast<float>(value) == GlobalLodBias)
        value = std::bit_cast<uint32_t>(lodBias);
    Request(SamplerState, sampler, state, value);
}

void StateManager::Request(Kind kind, int stage, int type, uintptr_t value) {
    // Kind 1, stage 2 and type 5 give the key 0x01020005. Stages must stay below 256 and types
    // below 65536, or keys would overlap.
    auto [found, isNew] = indexes.try_emplace(uint32_t(kind << 24 | stage << 16 | type), states.size());
    if (isNew) states.push_back({kind, stage, type, value});
    State& state = states[found->second];
    state.requested = value;
    if (capturing) {
        if (!state.hasReference) state.reference = value;
        state.hasReference = true;
    } else state.stamp = stamp;
    requested = true;
}

void StateManager::Apply(State& state, uintptr_t value) {
    if (state.isApplied && state.applied == value) return;
    // The value is kept as it was before any cull inversion, so later comparisons hold whichever
    // way inversion is set.
    state.applied = value;
    state.isApplied = true;
    Send(state);
}

void StateManager::Send(const State& state) {
    auto value = uint32_t(state.applied);
    switch (state.kind) {
    case RenderState:
        if (invertCulling && state.type == D3DRS_CULLMODE && value != D3DCULL_NONE)
            value = value == D3DCULL_CW ? D3DCULL_CCW : D3DCULL_CW;
        return device->SetRenderState(D3DRENDERSTATETYPE(state.type), value);
    case SamplerState: return device->SetSamplerState(state.stage, D3DSAMPLERSTATETYPE(state.type), value);
    case StageState: return device->SetTextureStageState(state.stage, D3DTEXTURESTAGESTATETYPE(state.type), value);
    case Texture: return device->SetTexture(state.stage, reinterpret_cast<IDirect3DTexture9*>(state.applied));
    case VertexShader: return device->SetVertexShader(reinterpret_cast<IDirect3DShader9*>(state.applied));
    case PixelShader: return device->SetPixelShader(reinterpret_cast<IDirect3DShader9*>(state.applied));
    }
}

void StateManager::SetCullInversion(bool on) {
    if (invertCulling == on) return;
    invertCulling = on;
    // Goes past Apply, which would see an unchanged value and send nothing.
    for (const State& state : states)
        if (state.kind == RenderState && state.type == D3DRS_CULLMODE && state.isApplied) Send(state);
}

void StateManager::EndReferenceSet() {
    capturing = false;
    ReferenceSetApply();
}

void StateManager::ReferenceSetApply() {
    Log(Level::Info, L"Applying Reference Set");
    // Without this, Apply would skip values that the records still hold as applied, though a reset
    // device has lost them.
    Forget();
    for (State& state : states)
        if (state.hasReference) Apply(state, state.reference);
}

void StateManager::Forget() {
    for (State& state : states) state.isApplied = false;
    requested = true;
}

void StateManager::NextStamp() {
    ++stamp;
    requested = true;
}

void StateManager::Commit() {
    if (!requested) return;
    requested = false;
    for (State& state : states) {
        // A state with neither a current request nor a reference stays as the device has it.
        if (state.stamp == stamp) Apply(state, state.requested);
        else if (state.hasReference) Apply(state, state.reference);
    }
}

}

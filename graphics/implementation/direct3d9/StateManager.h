#pragma once

#include "platform/device/IDirect3DDevice9.h"

#include <unordered_map>
#include <vector>

namespace Kesk::Graphics {

// Stands between the effects and the device. A pass asks for the states that it needs; all others go back to the
// reference values, which "Shaders/Init/Init.fx" gives at the start. Only what changes is sent.
class StateManager : public ReferenceCounted, public ID3DXEffectStateManager {
public:
    // Effects ask with this value for the bias of the whole program.
    static constexpr float GlobalLodBias = 99;

    explicit StateManager(com_ptr<ID3DXEffectStateManager> device) : device(std::move(device)) {}

    void SetMipMapLodBias(float bias) { lodBias = bias; }
    void SetMipMapFilteringLimit(uint32_t limit) { filteringLimit = limit; }

    // Swaps the two ways round of culling.
    void SetCullInversion(bool on);

    // What is requested in between becomes the reference.
    void BeginReferenceSet() { capturing = true; }
    void EndReferenceSet();

    // Sends the reference values again after the device was reset.
    void ReferenceSetApply();

    // Somebody else has changed the device's states.
    void Forget();

    // Begins a pass: no state is requested any more.
    void NextStamp();

    // Sends what the pass needs.
    void Commit();

    void SetRenderState(D3DRENDERSTATETYPE state, uint32_t value) override { Request(RenderState, 0, state, value); }
    void SetSamplerState(int sampler, D3DSAMPLERSTATETYPE state, uint32_t value) override;
    void SetTextureStageState(int stage, D3DTEXTURESTAGESTATETYPE state, uint32_t value) override {
        Request(StageState, stage, state, value);
    }
    void SetTexture(int stage, IDirect3DTexture9* texture) override { Request(Texture, stage, 0, uintptr_t(texture)); }
    void SetVertexShader(IDirect3DShader9* shader) override { Request(VertexShader, 0, 0, uintptr_t(shader)); }
    void SetPixelShader(IDirect3DShader9* shader) override { Request(PixelShader, 0, 0, uintptr_t(shader)); }

private:
    enum Kind { RenderState, SamplerState, StageState, Texture, VertexShader, PixelShader };

    struct State {
        Kind kind;
        int stage, type;
        uintptr_t requested;
        uintptr_t reference = 0;
        bool hasReference = false;
        uintptr_t applied = 0;
        bool isApplied = false; // the device has it
        uint64_t stamp = 0;     // of the last request
    };

    void Request(Kind kind, int stage, int type, uintptr_t value);
    void Apply(State& state, uintptr_t value);
    void Send(const State& state);

    com_ptr<ID3DXEffectStateManager> device;
    std::vector<State> states;
    std::unordered_map<uint32_t, size_t> indexes;
    float lodBias = 0;
    uint32_t filteringLimit = D3DTEXF_ANISOTROPIC;
    bool invertCulling = false, capturing = false, requested = false;
    uint64_t stamp = 1;
};

}

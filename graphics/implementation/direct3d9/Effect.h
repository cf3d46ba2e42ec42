#pragma once

#include "graphics/implementation/MaterialParameters.h"
#include "platform/device/ID3DXEffect.h"

namespace Kesk::Graphics {

class Adapter;

// Neighbouring passes of a technique that stand at the same place of the frame.
struct PassInfo {
    uint32_t renderingPass = 0; // the layer
    uint32_t sorting = 0;       // SortKey::Mode
    uint32_t frustumMask = 0;   // the queues that draw it; never 0
    int effectSerial = 0;
    int index = 0;            // among the technique's groups
    int passCount = 0;        // several passes need each thing drawn alone
    std::vector<int> enabled; // those that the quality settings allow
};

struct Transforms {
    Math::Matrix4 world, view, projection;
};

// An effect file with the technique that fits the graphics card.
class Effect : public Resource::CachedResource {
public:
    struct CreateInfo {
        const Adapter& adapter;
        com_ptr<IDirect3DDevice9> device;
        com_ptr<ID3DXEffectStateManager> stateManager;
        com_ptr<ID3DXEffectPool> pool;
    };

    struct ParameterInfo {
        MaterialParameters::Type type;
        int size;
    };

    struct TextureBinding {
        std::string parameter;
        std::wstring file;
    };

    Effect(const CreateInfo& info, const std::wstring& file);

    const std::vector<PassInfo>& GetPassInfos() const { return passInfos; }
    uint32_t GetFrustumMask() const { return frustumMask; }

    // The values and textures that the file itself gives.
    const MaterialParameters& GetDefaults() const { return defaults; }
    const std::vector<TextureBinding>& GetTextureBindings() const { return textures; }

    bool HasParameter(const std::string& name) const { return effect->GetParameterByName(name); }
    ParameterInfo GetParameterInfo(const std::string& name) const;

    // Copies at most so many bytes; false when there is no such parameter.
    bool GetValue(const std::string& name, void* value, size_t size) const;

    void Apply(const MaterialParameters& parameters);
    void SetTexture(std::string_view name, ITexture* texture);
    void SetTransforms(const Transforms& transforms);

    void BeginPass(int pass) { effect->BeginPass(pass); }
    void CommitChanges() { effect->CommitChanges(); }
    void OnLostDevice() { effect->OnLostDevice(); }

private:
    using Formula = Math::Matrix4 (*)(const Transforms&);

    const EffectTechnique& ChooseTechnique(const Adapter& adapter);
    bool AddExternalTechnique(const EffectTechnique& technique);
    void GroupPasses(const Adapter& adapter, const EffectTechnique& technique);
    void ReadParameters(const EffectTechnique& technique, const std::wstring& file);

    com_ptr<IDirect3DDevice9> device;
    com_ptr<ID3DXEffect> effect;
    std::vector<PassInfo> passInfos;
    uint32_t frustumMask = 0;
    std::map<uint32_t, const EffectTechnique*> externals; // techniques for other uses, by the hash of their name
    MaterialParameters defaults;
    std::vector<TextureBinding> textures;
    std::vector<std::pair<EffectParameter*, Formula>> matrices;
    EffectParameter* cameraPosition = nullptr;
};

}

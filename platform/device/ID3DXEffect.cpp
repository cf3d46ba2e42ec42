/*
 * Applies the passes of an effect to the device and keeps its parameters up to date there. Setters
 * store a value and raise the parameter's version; CommitChanges compares that with the version
 * each use in the pass has sent and passes on what differs. SetTechnique comes before BeginPass,
 * and BeginPass before CommitChanges, since each relies on the pointer that the former one sets.
 * States, shaders and textures go through the state manager, but uniforms go straight to OpenGL.
 */
#include "platform/device/ID3DXEffect.h"

#include "platform/device/GlContext.h"

#include <algorithm>
#include <cstring>

namespace Kesk {

void EffectParameter::SetValue(std::span<const std::byte> bytes) {
    size_t size = std::min(bytes.size(), value.size());
    // Equal bytes leave the version alone, so setting the same value again costs no upload.
    if (!std::memcmp(value.data(), bytes.data(), size)) return;
    std::memcpy(value.data(), bytes.data(), size);
    ++version;
}

void EffectParameter::SetMatrix(const Math::Matrix4& matrix) { SetValue(std::as_bytes(std::span(&matrix, 1))); }

void EffectParameter::SetVector(const Math::Vector4& vector) { SetValue(std::as_bytes(std::span(&vector, 1))); }

// Gathers matrices that lie apart into one block. Only whole matrices that fit are copied: with
// 128 bytes of value and three pointers, the first two. The version grows without a comparison.
void EffectParameter::SetMatrixPointerArray(std::span<const Math::Matrix4* const> matrices) {
    size_t count = std::min(matrices.size(), value.size() / sizeof(Math::Matrix4));
    for (size_t i = 0; i < count; ++i)
        std::memcpy(&value[i * sizeof(Math::Matrix4)], matrices[i], sizeof(Math::Matrix4));
    ++version;
}

void EffectParameter::SetTexture(IDirect3DTexture9* next) {
    if (texture == next) return;
    texture = next;
    ++version;
}

const EffectTechnique* ID3DXEffect::GetTechniqueByName(std::string_view name) const {
    auto found = std::ranges::find(techniques, name, &EffectTechnique::name);
    return found == techniques.end() ? nullptr : &*found;
}

EffectParameter* ID3DXEffect::GetParameterByName(std::string_view name) const {
    auto found =
        std::ranges::find(parameters, name, [](auto& parameter) -> std::string_view { return parameter->name; });
    return found == parameters.end() ? nullptr : found->get();
}

bool ID3DXEffect::IsParameterUsed(const EffectParameter& parameter, const EffectTechnique& in) const {
    auto isIt = [&](const EffectPass::Use& use) { return use.parameter == &parameter; };
    return std::ranges::any_of(in.passes, [&](const EffectPass& each) {
        return std::ranges::any_of(each.values, isIt) || std::ranges::any_of(each.textures, isIt);
    });
}

void ID3DXEffect::SetStateManager(const com_ptr<ID3DXEffectStateManager>& next) {
    manager = next ? next : com_ptr<ID3DXEffectStateManager>(device);
}

// The argument must be an element of this effect's own techniques: its index leads from the const
// reference to the element that BeginPass may change.
void ID3DXEffect::SetTechnique(const EffectTechnique& next) { technique = &techniques[&next - techniques.data()]; }

void ID3DXEffect::BeginPass(int number) {
    pass = &technique->passes.at(number);
    for (const EffectState& state : pass->states) switch (state.kind) {
        case EffectState::Render: manager->SetRenderState(D3DRENDERSTATETYPE(state.type), state.value); break;
        case EffectState::Sampler:
            manager->SetSamplerState(state.stage, D3DSAMPLERSTATETYPE(state.type), state.value);
            break;
        case EffectState::Stage:
            manager->SetTextureStageState(state.stage, D3DTEXTURESTAGESTATETYPE(state.type), state.value);
            break;
        }
    if (pass->setsShaders) {
        manager->SetVertexShader(pass->vertex.Get());
        manager->SetPixelShader(pass->pixel.Get());
    }
    // Without a program or textures of the pass, stage 0 would otherwise keep the texture of an
    // earlier draw.
    if (!pass->program && pass->textures.empty()) manager->SetTexture(0, nullptr);
    // Other passes may have used the texture stages since.
    for (EffectPass::Use& use : pass->textures) use.sentVersion = 0;
    // Values keep their sent versions, because an OpenGL program holds its uniforms while other
    // programs are in use.
    CommitChanges();
}

static void Send(const EffectParameter& parameter, int place) {
    auto floats = reinterpret_cast<const float*>(parameter.value.data());
    // Counted in numbers of 4 bytes, while OpenGL wants elements: a Float4 array of 32 bytes has 8
    // numbers and is sent as 2 vectors.
    int count = int(parameter.value.size() / 4);
    switch (parameter.type) {
    case EffectParameter::Type::Int: return glUniform1iv(place, count, reinterpret_cast<const int*>(floats));
    case EffectParameter::Type::Float: return glUniform1fv(place, count, floats);
    case EffectParameter::Type::Float2: return glUniform2fv(place, count / 2, floats);
    case EffectParameter::Type::Float3: return glUniform3fv(place, count / 3, floats);
    case EffectParameter::Type::Float4: return glUniform4fv(place, count / 4, floats);
    // Rows in memory are OpenGL's columns: "matrix * vector" there is our "vector * matrix".
    case EffectParameter::Type::Matrix: return glUniformMatrix4fv(place, count / 16, false, floats);
    case EffectParameter::Type::Texture: return;
    }
}

void ID3DXEffect::CommitChanges() {
    // Notes the current version as sent and tells whether it differed: with version 3 and 2 sent
    // the answer is true, and at the next call false. As each use has its own note, a parameter in
    // several passes reaches them all.
    auto isNew = [](EffectPass::Use& use) {
        return std::exchange(use.sentVersion, use.parameter->version) != use.parameter->version;
    };
    for (EffectPass::Use& use : pass->textures)
        if (isNew(use)) manager->SetTexture(use.place, use.parameter->texture.Get());
    for (EffectPass::Use& use : pass->values) {
        if (!isNew(use)) continue;
        // The glUniform calls in Send write to the program in use, so it has to be this one.
        device->UseProgram(*pass->program);
        Send(*use.parameter, use.place);
    }
}

void ID3DXEffect::OnLostDevice() {
    // SetTexture raises the version, so the next commit also takes the texture from its stage.
    for (auto& parameter : parameters)
        if (parameter->texture && parameter->texture->GetLevelDesc(0).Pool == D3DPOOL_DEFAULT)
            parameter->SetTexture(nullptr);
}

}

/*
 * Loads an effect file, picks the technique to draw with and prepares what materials and the
 * renderer need from it. The constructor compiles the text, then chooses a technique, groups its
 * passes by their place in the frame and sorts its parameters into defaults, texture files,
 * matrices and the camera position. These steps depend on each other, as choosing the technique
 * also collects the external ones whose parameters must be kept. Later, Apply, SetTexture and
 * SetTransforms only write values into the compiled effect.
 */
#include "graphics/implementation/direct3d9/Effect.h"

#include "base/Find.h"
#include "base/Locator.h"
#include "base/fileio/DamagedFile.h"
#include "graphics/Adapter.h"
#include "platform/device/D3DX.h"
#include "runtime/resource/Resource.h"

#include <algorithm>

namespace Kesk::Graphics {

namespace {

// From the newest shaders to none.
constexpr const char* TechniqueNames[] = {"Shader3", "Shader2", "Shader1", "FixedFunction"};

// The first name that the settings allow.
int GetNewest(const Adapter& adapter) { return 3 - std::clamp(adapter.GetRenderingPath(), 0, 3); }

// The compiler replaces these names in the effect's text, so a file can write PASS_PRE where
// GroupPasses will read 50.
const D3DXMACRO Macros[] = {
    {"PASS_STD", "100"},
    {"PASS_PRE", "50"},
    {"PASS_POST", "150"},
    {"SORT_NONE", "0"},
    {"SORT_BACK_TO_FRONT", "1"},
    {"SORT_FRONT_TO_BACK", "2"},
    {"SortNone", "0"},
    {"SortBackToFront", "2"},
    {"SortFrontToBack", "1"},
};

// A plain function pointer, so the formulas below cannot capture anything; all they need comes in
// through Transforms.
struct Semantic {
    const wchar_t* name;
    Math::Matrix4 (*matrix)(const Transforms&);
};

// Vectors are rows here, so the matrix that applies first stands on the left: world, then view,
// then projection. Names are compared without regard to case.
constexpr Semantic Semantics[] = {
    {L"world", [](const Transforms& t) { return t.world; }},
    {L"view", [](const Transforms& t) { return t.view; }},
    {L"projection", [](const Transforms& t) { return t.projection; }},
    {L"worldview", [](const Transforms& t) { return t.world * t.view; }},
    {L"viewprojection", [](const Transforms& t) { return t.view * t.projection; }},
    {L"worldviewprojection", [](const Transforms& t) { return t.world * t.view * t.projection; }},
    {L"inverseworld", [](const Transforms& t) { return Inverse(t.world); }},
    {L"inverseview", [](const Transforms& t) { return Inverse(t.view); }},
    {L"inverseworldview", [](const Transforms& t) { return Inverse(t.world * t.view); }},
};

// Included files lie beside the one that includes them.
class IncludeHelper : public ID3DXInclude {
public:
    // The effect file itself is the bottom of the stack, so there is a place to start from before
    // any include is open.
    explicit IncludeHelper(const std::wstring& file) : files{file} {}

    // The last entry of the stack is the file whose text is being compiled, and nested includes
    // are resolved against it. Exceptions end here because the caller is the effect compiler,
    // which expects an empty result for a failure.
    std::optional<std::string> Open(const std::string& name) override {
        try {
            Locator file(L"/" + StringUtil::FromUtf8(name), files.back());
            Log(Level::Info, L"opening include %s", file.ToWString());
            std::string text = Resource::ResourceInstance().Read(file.ToWString());
            // Pushed only after reading has succeeded, so a failed include leaves the stack as it
            // was.
            files.push_back(file);
            return text;
        } catch (const Exception&) {
            Log(Level::Fallback, L"tried to load an include file=%s", StringUtil::FromUtf8(name));
            return {};
        }
    }

    void Close() override {
        // Includes close in the reverse order of opening, so names are resolved against the
        // including file again.
        files.pop_back();
        Log(Level::Info, L"closing include");
    }

private:
    std::vector<Locator> files;
};

// "RenderingPath" names a quality setting that must be on.
bool IsAllowed(const Adapter& adapter, const EffectAnnotations& annotations) {
    // Without the annotation everything is allowed. A setting that the adapter does not know
    // counts as 0, which switches the technique or pass off.
    const std::string* setting = Find(annotations, "RenderingPath");
    return !setting || adapter.GetPropertyOr(StringUtil::FromUtf8(*setting), 0);
}

// Takes what the annotations say about the place in the frame.
void Read(PassInfo& info, const EffectAnnotations& annotations) {
    // A missing annotation leaves the old value, which is how passes inherit from their technique
    // and from the pass before.
    auto replace = [&](uint32_t& value, const char* name) {
        if (const std::string* text = Find(annotations, name)) value = StringUtil::ToInt(*text);
    };
    replace(info.renderingPass, "RenderingPass");
    replace(info.sorting, "RenderingSorting");
    replace(info.frustumMask, "FrustumMask");
}

}

// Throws when the text does not compile or no technique is usable, so an Effect that exists has a
// technique set.
Effect::Effect(const CreateInfo& info, const std::wstring& file) : device(info.device) {
    IncludeHelper includes(file);
    std::string errors, text = Resource::ResourceInstance().Read(file);
    effect = D3DXCreateEffect(*device, text, Macros, &includes, info.pool, errors);
    if (!effect)
        throw Fail<FileIO::DamagedFileException>(L"failed to load shader, \n%s%s", file, StringUtil::FromUtf8(errors));
    effect->SetStateManager(info.stateManager);

    const EffectTechnique& technique = ChooseTechnique(info.adapter);
    effect->SetTechnique(technique);
    GroupPasses(info.adapter, technique);
    ReadParameters(technique, file);
    const std::wstring name = StringUtil::FromUtf8(technique.name),
                       path = StringUtil::FromUtf8(TechniqueNames[GetNewest(info.adapter)]);
    if (std::ranges::count(TechniqueNames, technique.name))
        Log(Level::Trace, L"loading shader %s, technique %s[](%d passes, %d externals), MainRenderingPath=%s", file,
            name, technique.passes.size(), externals.size(), path);
    else
        Log(Level::Trace,
            L"loading a shader which doesn't support standard naming on techniques %s, technique %s(%d passes), "
            L"MainRenderingPath=%s",
            file, name, technique.passes.size(), path);
}

// Looks for the best standard name that the settings allow, then tries the techniques from there
// and wraps around. With rendering path 2 the names are tried from "Shader2" down to
// "FixedFunction"; if that finds the technique at index 2 of 4, the order is 2, 3, 0, 1. Without a
// standard name it starts at the first technique.
const EffectTechnique& Effect::ChooseTechnique(const Adapter& adapter) {
    const std::vector<EffectTechnique>& techniques = effect->GetTechniques();
    size_t first = 0;
    for (int i = GetNewest(adapter); i < 4; ++i)
        if (const EffectTechnique* found = effect->GetTechniqueByName(TechniqueNames[i])) {
            first = found - techniques.data();
            break;
        }
    for (size_t i = 0; i < techniques.size(); ++i) {
        const EffectTechnique& technique = techniques[(first + i) % techniques.size()];
        // External techniques are stored and passed over. The loop ends at the first ordinary one,
        // so externals that come later in this order are not collected.
        if (IsAllowed(adapter, technique.annotations) && !AddExternalTechnique(technique)) return technique;
    }
    throw Fail(L"cannot find technique supported by the hardware and current rendering path settings");
}

// Returns whether the technique is external, even if its name was already taken; the first one
// stored under a hash stays. The pointers lead into the compiled effect's list, so they are valid
// only as long as that effect.
bool Effect::AddExternalTechnique(const EffectTechnique& technique) {
    const std::string* name = Find(technique.annotations, "External");
    if (name && externals.try_emplace(StringUtil::Hash(StringUtil::FromUtf8(*name)), &technique).second)
        Log(Level::Info, L"Adding external technique, %s", StringUtil::FromUtf8(technique.name));
    return name;
}

// Starts with the file's global values, lets the technique's annotations replace them, then those
// of each pass in turn.
void Effect::GroupPasses(const Adapter& adapter, const EffectTechnique& technique) {
    static int effectCount = 0;
    auto number = [&](const char* name, const char* otherName) {
        uint32_t value = 0;
        // Tries the second spelling only when the first does not exist; with neither, value stays
        // 0.
        if (!GetValue(name, &value, sizeof value)) GetValue(otherName, &value, sizeof value);
        return value;
    };
    PassInfo next{number("renderingPass", "RenderingPass"), number("renderingSorting", "RenderingSorting"),
        number("frustumMask", "FrustumMask"), ++effectCount};
    Read(next, technique.annotations);
    for (int pass = 0; pass < int(technique.passes.size()); ++pass) {
        const EffectAnnotations& annotations = technique.passes[pass].annotations;
        Read(next, annotations);
        // Only neighbours are joined. With equal sorting, layers 100, 100, 150 make two groups,
        // while 100, 150, 100 make three. A different frustum mask alone starts no new group, and
        // the group keeps the mask of its first pass.
        if (passInfos.empty() || next.renderingPass != passInfos.back().renderingPass ||
            next.sorting != passInfos.back().sorting) {
            if (!next.frustumMask) next.frustumMask = 1;
            next.index = int(passInfos.size());
            passInfos.push_back(next);
            frustumMask |= next.frustumMask;
        }
        PassInfo& group = passInfos.back();
        // Disabled passes are counted too, so passCount can exceed the size of enabled, and
        // enabled may even be empty.
        ++group.passCount;
        if (IsAllowed(adapter, annotations)) group.enabled.push_back(pass);
        else Log(Level::Info, L"pass id=%d disabled", pass);
    }
}

void Effect::ReadParameters(const EffectTechnique& technique, const std::wstring& file) {
    for (const auto& parameter : effect->GetParameters()) {
        // Parameters that neither the chosen technique nor a stored external one uses are dropped,
        // which saves setting them for each draw.
        auto uses = [&](const EffectTechnique& other) { return effect->IsParameterUsed(*parameter, other); };
        if (!uses(technique) && std::ranges::none_of(externals, [&](auto& other) { return uses(*other.second); }))
            continue;

        std::wstring semantic = StringUtil::FromUtf8(parameter->semantic);
        auto isMeant = [&](const Semantic& known) { return StringUtil::EqualNoCase(known.name, semantic); };
        auto found = std::ranges::find_if(Semantics, isMeant);
        // The semantic is checked before the type, so a matrix with a known semantic is computed
        // by SetTransforms and does not become a default. The pointers kept here belong to the
        // compiled effect.
        if (found != std::end(Semantics)) matrices.emplace_back(parameter.get(), found->matrix);
        else if (StringUtil::EqualNoCase(semantic, L"camposition")) cameraPosition = parameter.get();
        else if (parameter->type == EffectParameter::Type::Texture) {
            if (const std::string* name = Find(parameter->annotations, "name"))
                textures.push_back({parameter->name, Locator(StringUtil::FromUtf8(*name), file).ToWString()});
        } else if (ParameterInfo info = GetParameterInfo(parameter->name); info.type != MaterialParameters::Type::None)
            defaults.SetValue(
                defaults.GetID(info.size, info.type, parameter->name), parameter->value.data(), info.size);
    }
}

// Throws for an unknown name, so callers that are unsure ask HasParameter first.
Effect::ParameterInfo Effect::GetParameterInfo(const std::string& name) const {
    constexpr int sizes[] = {0, 4, 4, 8, 12, 16, 64, 0, 4};
    const EffectParameter* parameter = effect->GetParameterByName(name);
    if (!parameter) throw Fail(L"failed to get parameter handle, name=%s", StringUtil::FromUtf8(name));
    if (parameter->type == EffectParameter::Type::Texture) return {MaterialParameters::Type::Texture, 4};
    int size = int(parameter->value.size());
    // The table holds the size of a single value by type number. A 16-byte type that carries 64
    // bytes is therefore an array, reported as None, and ReadParameters gives it no default. The
    // cast below needs both enums to number their types alike.
    bool isArray = size != sizes[int(parameter->type)];
    return {isArray ? MaterialParameters::Type::None : MaterialParameters::Type(parameter->type), size};
}

// A shorter parameter fills only the start of the buffer, and a missing one leaves it untouched;
// GroupPasses relies on the latter for its zero.
bool Effect::GetValue(const std::string& name, void* value, size_t size) const {
    const EffectParameter* parameter = effect->GetParameterByName(name);
    if (parameter) std::memcpy(value, parameter->value.data(), std::min(size, parameter->value.size()));
    return parameter;
}

// Matches by name, so values that this effect has no parameter for are skipped. A null texture
// leaves the one set before, whereas SetTexture clears it.
void Effect::Apply(const MaterialParameters& parameters) {
    parameters.ForEach([&](int id, const MaterialParameters::Entry& entry) {
        EffectParameter* parameter = effect->GetParameterByName(entry.name);
        if (!parameter) return;
        if (entry.type == MaterialParameters::Type::Texture) {
            if (ITexture* texture = parameters.GetTexture(id)) parameter->SetTexture(&texture->GetD3DTexture());
        } else if (entry.type == MaterialParameters::Type::MatrixPointers) {
            if (auto* list = parameters.GetMatrixPointers(id))
                parameter->SetMatrixPointerArray({list, entry.size / 4u});
        } else parameter->SetValue({parameters.GetValue(id), size_t(entry.size)});
    });
}

void Effect::SetTexture(std::string_view name, ITexture* texture) {
    if (EffectParameter* parameter = effect->GetParameterByName(name))
        parameter->SetTexture(texture ? &texture->GetD3DTexture() : nullptr);
}

// Serves both kinds of technique: the device's own transforms for fixed function and the
// parameters for shaders. Inside a begun pass, CommitChanges must follow before the new parameters
// reach the shaders.
void Effect::SetTransforms(const Transforms& transforms) {
    device->SetTransform(D3DTS_WORLD, transforms.world);
    device->SetTransform(D3DTS_VIEW, transforms.view);
    device->SetTransform(D3DTS_PROJECTION, transforms.projection);
    for (auto& [parameter, matrix] : matrices) parameter->SetMatrix(matrix(transforms));
    if (!cameraPosition) return;
    Math::Matrix4 camera = Inverse(transforms.view);
    // The last row of the inverted view is the camera's place in the world. A view that only moves
    // things by (0, 0, 5) gives (0, 0, -5).
    cameraPosition->SetVector({camera.m[3][0], camera.m[3][1], camera.m[3][2], 0});
}

}

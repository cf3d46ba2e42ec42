#include "visuals/display/IStage.h"

#include "base/Exception.h"
#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "platform/device/D3DX.h"
#include "runtime/resource/Resource.h"

#include <algorithm>
#include <numbers>
#include <numeric>

namespace Kesk::Vorxen::Display {

using Math::Vector2, Math::Vector3, Math::Vector4;

static uint32_t Pack(Vector4 color) {
    auto byte = [](float part) { return uint32_t(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(color.w) << 24 | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z);
}

ICharacter::ICharacter(std::shared_ptr<const Figure> figure) : figure(std::move(figure)) {
    ClearParts();
    PlayAnimation(L"Stand");
}

void ICharacter::SetDirection(Vector3 to) {
    if (std::abs(to.x) > 0.3f * std::abs(to.z)) left = to.x < 0;
    away = to.z > 2 * std::abs(to.x);
}

void ICharacter::SetPart(const std::wstring& name, bool shown) {
    const Mesh* mesh = figure ? figure->FindMesh(name) : nullptr;
    if (!mesh) return;
    std::erase(worn, mesh);
    if (shown) worn.push_back(mesh);
    Dress();
}

void ICharacter::ClearParts() {
    if (!figure) return;
    worn.clear();
    for (const std::wstring& name : figure->wear)
        if (const Mesh* mesh = figure->FindMesh(name)) worn.push_back(mesh);
    Dress();
}

void ICharacter::Dress() {
    static const Part root{L"Root", L"", {}};
    std::map<std::wstring, const Part*> seen;
    for (const Part& part : figure->parts) seen[part.name] = &part;
    for (const Mesh* mesh : worn)
        for (const Part& part : mesh->parts) seen[part.name] = &part;

    joints = {{&root, 0}};
    for (size_t i = 0; i < joints.size(); ++i)
        for (auto& [name, part] : seen)
            if (part->parent == joints[i].part->name) joints.push_back({part, i});

    if (!motion) return;
    for (Joint& joint : joints) {
        auto track = std::ranges::find(motion->tracks, joint.part->name, &Motion::Track::part);
        if (track != motion->tracks.end()) joint.track = &*track;
    }
}

void ICharacter::PlayAnimation(const std::wstring& name, float wantedSpeed) {
    if (!figure) return;
    auto found = figure->motions.find(name);
    if (found == figure->motions.end()) found = figure->motions.find(L"Stand");
    if (found == figure->motions.end()) return;
    motion = &found->second;
    loop = motion->loop;
    speed = wantedSpeed;
    time = 0;
    Dress();
}

void ICharacter::PlayAnimationEx(const std::wstring& name, bool looping, float wantedSpeed) {
    PlayAnimation(name, wantedSpeed);
    loop = looping;
}

float ICharacter::GetAnimationLength() const { return (motion ? motion->length : 1) / std::max(0.01f, speed); }

std::vector<ICharacter::Frame> ICharacter::Pose() const {
    float now = motion && loop ? std::fmod(time, motion->length) : time;
    std::vector<Frame> frames;
    for (const auto& [part, parent, track] : joints) {
        Offset offset = track ? track->At(now) : Offset();
        float turn = (part->turn + offset.turn) * std::numbers::pi_v<float> / 180;
        float c = std::cos(turn), s = std::sin(turn), x = part->place.x + offset.x, y = part->place.y + offset.y;
        Frame own{c * offset.sx, s * offset.sx, -s * offset.sy, c * offset.sy, x, y, offset.alpha};
        if (frames.empty()) {
            frames.push_back(own);
            continue;
        }
        const Frame& p = frames[parent];
        frames.push_back({p.xx * own.xx + p.yx * own.xy, p.xy * own.xx + p.yy * own.xy, p.xx * own.yx + p.yx * own.yy,
            p.xy * own.yx + p.yy * own.yy, p.xx * x + p.yx * y + p.x, p.xy * x + p.yy * y + p.y, p.alpha * own.alpha});
    }
    return frames;
}

com_ptr<IStage> IStage::Create(Framework::System& system) { return com_ptr<IStage>(new IStage(system)); }

IStage::IStage(Framework::System& system) : system(system) {
    auto device = system.graphics->GetDevice();
    std::string errors, text = Resource::ResourceInstance().Read(L"Shaders/Scene/Sprites.fx");
    effect = D3DXCreateEffect(*device, text, {}, nullptr, {}, errors);
    if (!effect) throw Fail(L"Shaders/Scene/Sprites.fx: %s", StringUtil::FromUtf8(errors));
    effect->SetTechnique(effect->GetTechniques().front());
    shadow = LoadSheet(*device, L"Scene/effects/shadow.png");
}

IStage::~IStage() = default;

com_ptr<ICharacter> IStage::CreateObject(const std::wstring& file) {
    com_ptr<ICharacter> character(new ICharacter(LoadFigure(*system.graphics->GetDevice(), file)));
    characters.push_back(character);
    return character;
}

void IStage::SetFocus(Vector3 at, float height, float zoom) {
    camera.target = at;
    camera.direction = Math::Normalize(Vector3{0, height, -1});
    camera.lens = zoom;
}

void IStage::Update(float seconds) {
    // Whoever made a character holds it as long as it stands in the scene.
    std::erase_if(characters, [](const auto& character) { return character->GetRefCount() == 1; });
    for (auto& character : characters) character->time += seconds * character->speed;
}

// The axes of the picture, as the camera sees the world.
static std::pair<Vector3, Vector3> GetAxes(Vector3 direction) {
    Vector3 right = Math::Normalize(Vector3{-direction.z, 0, direction.x});
    return {right, {-direction.y * right.z, direction.x * right.z - direction.z * right.x, direction.y * right.x}};
}

Math::Matrix4 IStage::GetMatrix() const {
    constexpr float FocusInPicture = -0.6f, EyeDistance = 1.608f; // of the height that is seen
    float seen = camera.viewSize / camera.lens, distance = seen * EyeDistance;
    auto [right, up] = GetAxes(camera.direction);
    Vector3 forward = camera.direction * -1, eye = camera.target + camera.direction * distance;

    float y = 2 / seen * (camera.perspective ? distance : 1), x = y / camera.aspect;
    Math::Matrix4 matrix;
    auto column = [&](int index, Vector3 axis, float scale, float constant) {
        matrix.m[0][index] = axis.x * scale;
        matrix.m[1][index] = axis.y * scale;
        matrix.m[2][index] = axis.z * scale;
        matrix.m[3][index] = constant - Math::Dot(eye, axis) * scale;
    };
    column(0, right, x, 0);
    column(1, up, y, camera.perspective ? 0 : FocusInPicture);
    column(2, {}, 0, 0.5f);
    column(3, camera.perspective ? forward : Vector3(), 1, camera.perspective ? 0 : 1);
    if (camera.perspective)
        for (auto& row : matrix.m) row[1] += FocusInPicture * row[3];
    return matrix;
}

void IStage::AddPicture(const com_ptr<IDirect3DTexture9>& sheet, const Math::Rect& area, const Vector3 (&corners)[4],
    uint32_t color, uint32_t glow) {
    if (batches.empty() || !(batches.back().sheet == sheet)) batches.push_back({sheet, 0});
    ++batches.back().quads;
    const float u[] = {area.left, area.right, area.right, area.left},
                v[] = {area.top, area.top, area.bottom, area.bottom};
    for (int corner : {0, 1, 2, 0, 2, 3}) vertices.push_back({corners[corner], color, glow, u[corner], v[corner]});
}

void IStage::AddFigure(const ICharacter& character) {
    const Figure& figure = *character.figure;
    auto [right, up] = GetAxes(camera.direction);
    Vector3 foot = character.position;

    float r = figure.shadow * 1.25f * character.scale.x, deep = r * 0.62f;
    AddPicture(shadow, {0, 0, 1, 1},
        {foot + Vector3{-r, 0, deep}, foot + Vector3{r, 0, deep}, foot + Vector3{r, 0, -deep},
            foot + Vector3{-r, 0, -deep}},
        Pack({1, 1, 1, character.alpha * 0.5f}), 0);

    std::vector<ICharacter::Frame> frames = character.Pose();
    std::vector<size_t> order(frames.size());
    std::iota(order.begin(), order.end(), 0);
    auto depth = [&](size_t i) {
        const Part& part = *character.joints[i].part;
        return character.away ? part.behindDepth : part.depth;
    };
    std::ranges::stable_sort(order, {}, depth);

    Vector4 glow = character.glow;
    uint32_t light = Pack({glow.x * glow.w, glow.y * glow.w, glow.z * glow.w, 0});
    float x = figure.scale * character.scale.x * (character.left ? -1 : 1), y = -figure.scale * character.scale.y;
    for (size_t i : order) {
        const Part& part = *character.joints[i].part;
        const Picture& picture = character.away ? part.behind : part.front;
        const ICharacter::Frame& frame = frames[i];
        if (!picture.sheet || frame.alpha < 0.01f) continue;
        auto corner = [&](float atX, float atY) {
            atX -= picture.pivot.x, atY -= picture.pivot.y;
            return foot + right * ((frame.xx * atX + frame.yx * atY + frame.x) * x) +
                   up * ((frame.xy * atX + frame.yy * atY + frame.y) * y);
        };
        Vector2 size = picture.size;
        AddPicture(picture.sheet, picture.area,
            {corner(0, 0), corner(size.x, 0), corner(size.x, size.y), corner(0, size.y)},
            Pack({part.dim, part.dim, part.dim, frame.alpha * character.alpha}), light);
    }
}

void IStage::Draw() {
    std::vector<const ICharacter*> seen;
    for (const auto& character : characters)
        if (character->figure && character->visible) seen.push_back(character.Get());
    std::ranges::stable_sort(seen, std::greater(), [](const ICharacter* character) { return character->position.z; });

    vertices.clear();
    batches.clear();
    for (const ICharacter* character : seen) AddFigure(*character);
    if (vertices.empty()) return;
    system.render->QueueDrawing(
        {}, [stage = com_ptr(this), matrix = GetMatrix()](IDirect3DDevice9& device) { stage->Flush(device, matrix); });
}

void IStage::Flush(IDirect3DDevice9& device, const Math::Matrix4& matrix) {
    int bytes = int(vertices.size() * sizeof(Vertex));
    if (!buffer || buffer->GetSize() < bytes) buffer = device.CreateBuffer(bytes * 2, D3DUSAGE_DYNAMIC);
    std::memcpy(buffer->Lock(0, bytes, D3DLOCK_DISCARD), vertices.data(), bytes);
    buffer->Unlock();

    effect->GetParameterByName("wvp")->SetMatrix(matrix);
    EffectParameter& sheet = *effect->GetParameterByName("sheet");
    device.SetStreamSource(buffer, 0, sizeof(Vertex));
    device.SetFVF(D3DFVF_XYZ | D3DFVF_DIFFUSE | D3DFVF_SPECULAR | D3DFVF_TEX1);
    int first = 0;
    for (const Batch& batch : batches) {
        sheet.SetTexture(batch.sheet.Get());
        if (first == 0) effect->BeginPass(0);
        else effect->CommitChanges();
        device.DrawPrimitive(D3DPT_TRIANGLELIST, first, batch.quads * 2);
        first += batch.quads * 6;
    }
}

}

/*
 * Poses a figure and hands its pictures to the painter. Dress lines up the parts of the figure and
 * of the worn meshes as joints, parents first; BindTracks ties them to the current motion, and
 * Pose works out a frame for each. Bounds, points and painting read the frames of the last pose,
 * so Pose must run before them. A change of clothes only empties the joints, and the next pose
 * builds them again. Meshes, parts, tracks and motion are pointers into the figure and have to be
 * replaced along with it.
 */
#include "visuals/display/ICharacter.h"

#include "base/Find.h"
#include "base/StringUtil.h"

#include <algorithm>
#include <numbers>
#include <numeric>

namespace Kesk::Vorxen::Display {

using Math::Vector2, Math::Vector3, Math::Vector4;

static const std::wstring Stand = L"Stand";

static Vector3 Light(Vector4 glow) { return Vector3{glow.x, glow.y, glow.z} * glow.w; }

void ICharacter::SetFigure(std::shared_ptr<const Figure> other) {
    figure = std::move(other);
    // Motion, glowing meshes, clothes and joints still point into the former figure, so all are
    // renewed before the new one is posed. The glows keep their names and are looked up again.
    motion = nullptr;
    for (auto& [name, partGlow] : partGlows) partGlow.first = figure ? figure->FindMesh(name) : nullptr;
    ClearParts();
    PlayAnimation(Stand);
}

void ICharacter::SetDirection(Vector3 to) {
    direction = to;
    // The side changes only when the sideways share is large enough. (0.2, 0, 1) keeps the side,
    // as 0.2 is below 0.3, but shows the back, as 1 is above 0.4.
    if (std::abs(to.x) > 0.3f * std::abs(to.z)) left = to.x < 0;
    away = to.z > 2 * std::abs(to.x);
}

void ICharacter::SetPartGlow(const std::wstring& mesh, Vector4 color) {
    auto [partGlow, isNew] = partGlows.try_emplace(mesh);
    // Looked up only for a new name; without a figure the mesh stays null until SetFigure finds
    // it.
    if (isNew && figure) partGlow->second.first = figure->FindMesh(mesh);
    partGlow->second.second = color;
}

void ICharacter::SetPart(const std::wstring& name, bool shown) {
    const Mesh* mesh = figure ? figure->FindMesh(name) : nullptr;
    if (!mesh) return;
    // Taken out first, so that a mesh put on again moves to the top and is never listed twice.
    std::erase(worn, mesh);
    if (shown) worn.push_back(mesh);
    joints.clear();
}

bool ICharacter::HasPart(const std::wstring& name) const {
    // An unknown name gives null, which is never among the worn meshes.
    return figure && std::ranges::count(worn, figure->FindMesh(name));
}

void ICharacter::ClearParts() {
    worn.clear();
    joints.clear();
    if (!figure) return;
    for (const std::wstring& name : figure->wear)
        if (const Mesh* mesh = figure->FindMesh(name)) worn.push_back(mesh);
}

void ICharacter::Dress() {
    // Static because the joints keep a pointer to it.
    static const Part root{L"Root", L"", {}};
    // By name, so that a worn mesh replaces the figure's part and a later mesh an earlier one. The
    // parent 0 is filled in only below.
    std::map<std::wstring_view, Joint> seen;
    for (const Part& part : figure->parts) seen[part.name] = {&part, nullptr, 0};
    for (const Mesh* mesh : worn)
        for (const Part& part : mesh->parts) seen[part.name] = {&part, mesh, 0};
    // Otherwise a part of that name could join the list as a second root.
    seen.erase(root.name);

    joints = {{&root, nullptr, 0}};
    // The list grows while it is walked, which is why it goes by index. Children land behind their
    // parent, and parts whose parent isn't found are left out.
    for (size_t i = 0; i < joints.size(); ++i)
        for (auto& [name, joint] : seen)
            if (joint.part->parent == joints[i].part->name) joints.push_back({joint.part, joint.mesh, i});

    for (bool behind : {false, true}) {
        order[behind].resize(joints.size());
        std::iota(order[behind].begin(), order[behind].end(), 0);
        // Smaller depths are drawn first; equal ones keep the order of the joints.
        std::ranges::stable_sort(
            order[behind], {}, [&](size_t i) { return behind ? joints[i].part->behindDepth : joints[i].part->depth; });
    }
    BindTracks();
}

void ICharacter::BindTracks() {
    if (!motion) return;
    for (Joint& joint : joints) {
        auto track = std::ranges::find(motion->tracks, joint.part->name, &Motion::Track::part);
        // Null leaves the part at its place, without an offset.
        joint.track = track == motion->tracks.end() ? nullptr : &*track;
    }
}

void ICharacter::PlayAnimation(const std::wstring& name, float wantedSpeed) {
    if (!figure) return;
    const Motion* found = Find(figure->motions, name);
    // If there is no "Stand" either, the current motion simply goes on.
    if (!found) found = Find(figure->motions, Stand);
    if (!found) return;
    motion = found;
    loop = motion->loop;
    speed = wantedSpeed;
    time = 0;
    BindTracks();
}

void ICharacter::PlayAnimationEx(const std::wstring& name, bool looping, float wantedSpeed) {
    PlayAnimation(name, wantedSpeed);
    // Has to come after PlayAnimation, which sets the loop from the motion.
    loop = looping;
}

bool ICharacter::IsPlaying(const std::wstring& name) const { return motion && motion == Find(figure->motions, name); }

// A motion of length 2 at speed 0.5 lasts 4 seconds. The lower limit keeps a speed of 0 from
// dividing by zero.
float ICharacter::GetAnimationLength() const { return (motion ? motion->length : 1) / std::max(0.01f, speed); }

void ICharacter::Update(float seconds) {
    // Only the rest of the step moves the animation: with 0.05 seconds to hold, a step of 0.2
    // counts as 0.15.
    float held = std::min(paused, seconds);
    paused -= held;
    time += (seconds - held) * speed;
    // Without a loop the time runs on past the end, where the tracks hold their last key.
    if (motion && loop && motion->length > 0) time = std::fmod(time, motion->length);
}

void ICharacter::Pose(float at) {
    if (joints.empty()) Dress();
    for (Joint& joint : joints) {
        Offset offset = joint.track ? joint.track->At(at) : Offset();
        float turn = (joint.part->turn + offset.turn) * std::numbers::pi_v<float> / 180;
        float c = std::cos(turn), s = std::sin(turn);
        float x = joint.part->place.x + offset.x, y = joint.part->place.y + offset.y;
        Frame own{c * offset.sx, s * offset.sx, -s * offset.sy, c * offset.sy, x, y, offset.alpha};
        // The parent's frame is already that of this pose, because parents stand before their
        // children. The root has none and starts from the identity.
        const Frame p = &joint == joints.data() ? Frame{1, 0, 0, 1, 0, 0, 1} : joints[joint.parent].frame;
        // The parent's axes carry the part's own axes and origin. Alpha multiplies down the chain:
        // 0.5 on 0.5 gives 0.25.
        joint.frame = {p.xx * own.xx + p.yx * own.xy, p.xy * own.xx + p.yy * own.xy, p.xx * own.yx + p.yx * own.yy,
            p.xy * own.yx + p.yy * own.yy, p.xx * x + p.yx * y + p.x, p.xy * x + p.yy * y + p.y, p.alpha * own.alpha};
    }
}

const Picture* ICharacter::GetPicture(const Joint& joint) const {
    const Picture& picture = away ? joint.part->behind : joint.part->front;
    return picture.sheet && joint.frame.alpha >= 0.01f ? &picture : nullptr;
}

// Of the last pose, in pixels of the figure.
Math::Rect ICharacter::GetBounds() const {
    Math::Rect bounds;
    for (const Joint& joint : joints)
        if (const Picture* picture = GetPicture(joint))
            for (float x : {-picture->pivot.x, picture->size.x - picture->pivot.x})
                for (float y : {-picture->pivot.y, picture->size.y - picture->pivot.y}) {
                    // A plane with plain unit axes leaves the corners in pixels of the figure.
                    Vector3 corner = joint.frame.In({{}, {1, 0, 0}, {0, 1, 0}}).At(x, y);
                    bounds = {std::min(bounds.left, corner.x), std::min(bounds.top, corner.y),
                        std::max(bounds.right, corner.x), std::max(bounds.bottom, corner.y)};
                }
    return bounds;
}

// In pixels of the figure. What has no shadow flies, and points the way it goes.
Plane ICharacter::GetPlane(const ICamera& camera) const {
    // Needs a figure. Mirroring for the left side is left to Aiming when there is no shadow.
    Plane plane =
        figure->shadow ? camera.Facing(position).Scaled(left ? -1 : 1, 1) : camera.Aiming(position, direction);
    return plane.Scaled(figure->scale * scale.x, figure->scale * scale.y);
}

// "Head" doesn't nod with the animation, so that what is written above it can be read.
Vector3 ICharacter::GetPoint(std::wstring_view name, const ICamera& camera) {
    // Answered before the figure is looked at; without one the height is 0 and the point is the
    // position.
    if (name == L"Head") return camera.Facing(position).At(0, -GetHeight());
    if (!figure || StringUtil::EqualNoCase(name, L"Root")) return position;
    Pose(time);
    for (const auto& [known, point] : figure->points)
        for (const Joint& joint : joints)
            if (known == name && joint.part->name == point.part)
                return joint.frame.In(GetPlane(camera)).At(point.place.x, point.place.y);
    return position;
}

void ICharacter::PaintTrail(Painter& painter, const Plane& plane) {
    constexpr int Images = 4;
    // The iterator stays valid since Pose rebuilds only an empty list. Right after a change of
    // clothes the list is empty, so there is no streak yet.
    auto weapon = std::ranges::find_if(joints, [](const Joint& joint) { return joint.part->name == L"Weapon"; });
    if (weapon == joints.end() || !motion || time > motion->length) return;
    for (int age = Images; age > 0; --age) {
        // Goes from the oldest image to the newest, whose strength rises from 0.1 to 0.4 of alpha.
        // This overwrites the frames, so Paint poses again afterwards.
        Pose(std::max(0.0f, time - 0.012f * float(age)));
        if (const Picture* picture = GetPicture(*weapon))
            painter.Add(*picture, weapon->frame.In(plane), {{}, {0.75f, 0.85f, 1}, alpha * 0.4f / float(age), true});
    }
}

void ICharacter::Paint(Painter& painter, const ICamera& camera, Ink ink, float screenHeight) {
    Plane plane = GetPlane(camera);
    if (trail) PaintTrail(painter, plane);
    Pose(time);

    Quads* quads = &painter;
    ink.alpha = alpha;
    if (alpha < 0.99f) {
        // Screen pixels for one pixel of the figure: 0.5 units each, on a screen of 1000 pixels
        // that shows 500 units, make 1.
        float pixels = Math::Length(plane.down) * screenHeight / camera.GetSeenSize(position).y;
        // Parts that overlap would show through each other if each were drawn faint. With a cell
        // they are drawn there at full strength, as Fade has been given the alpha; without one
        // each part carries it.
        if (auto cell = painter.Fade(plane, GetBounds(), pixels, alpha))
            plane = *cell, quads = &painter.apart, ink.alpha = 1;
    }
    for (size_t i : order[away]) {
        const Joint& joint = joints[i];
        const Picture* picture = GetPicture(joint);
        if (!picture) continue;
        Ink own{ink.color * joint.part->dim, ink.glow + Light(glow), ink.alpha * joint.frame.alpha};
        for (const auto& [name, partGlow] : partGlows)
            if (joint.mesh && partGlow.first == joint.mesh) own.glow = own.glow + Light(partGlow.second);
        quads->Add(*picture, joint.frame.In(plane), own);
    }
}

}

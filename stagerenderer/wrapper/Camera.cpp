/*
 * Keeps the camera on the hero and adds zoom views, offsets during actions, quakes and moves
 * started by events. Notifications and events mostly set a goal, which AdvanceView approaches
 * frame by frame. Moved ties it together: it advances the view, works out the shake, picks the
 * point to look at and places the camera. A fixed view, such as the inventory or a user zoom,
 * ignores action offsets and quakes.
 */
#include "stagerenderer/wrapper/Camera.h"

#include "displaydata/DisplayDatabase.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer::Wrapper {

using MirvoBase::DisplayDatabase;

enum QuakeAt { WhereItEnds = 2, WhileItFlies = 3 };

static Vector2 OnGround(Vector3 point) { return {point.x, point.z}; }

static const MirvoBase::Info::ProjectileDisplayInfo* FindLook(const Object& object) {
    const auto& looks = DisplayDatabase::Instance().ObjectInfos.ProjectileInfos;
    return object.projectileInfo ? looks.Find(object.projectileInfo->Name.hash) : nullptr;
}

Camera::Camera(Scene& scene)
    : IWrapper(scene), info(DisplayDatabase::Instance().CameraEffectInfo),
      cameraEffect(Setting(L"stagerenderer", L"cameraEffect", true)) {
    Audio::IAudio* audio = scene.system.audio;
    // Without audio only the listener's setup is skipped.
    if (!audio) return;
    audio->SetListenerRange(info.SoundFx.MinDistance, info.SoundFx.MaxDistance);
    audio->SetDopplerFactor(info.SoundFx.DopplerFactor);
    audio->SetDistanceFactor(info.SoundFx.DistanceFactor);
    audio->SetRolloffFactor(info.SoundFx.RolloffFactor);
}

// Switching off jumps to the inventory view, while switching on glides from the present view to
// the chosen zoom level.
void Camera::SetEnable(bool on) {
    quakes.clear();
    GoTo(inventoryView, !on);
    if (on) GoToZoomLevel();
    else view = goal;
}

// Sets only the goal. A time of 0 starts a transition, where an empty one means that none is
// running. The sequence must stop because it writes the zoom as well.
void Camera::GoTo(View to, bool fixed) {
    sequence.Stop();
    goal = to;
    fixedView = fixed;
    viewTime = 0;
}

void Camera::GoToZoomLevel() {
    quakes.clear();
    // An index just past the list means the default view, which isn't fixed.
    bool chosen = zoomLevel < info.UserZoom.size();
    GoTo(chosen ? info.UserZoom[zoomLevel] : defaultView, chosen);
}

void Camera::Notify(const std::wstring& name, const std::wstring& value) {
    bool show = StringUtil::ToInt(value) == 1;
    if (name == L"ShowInventory") show ? GoTo(inventoryView, true) : GoToZoomLevel();
    else if (name == L"UserZoom" && !info.UserZoom.empty()) {
        // One step more than there are zooms: with three of them the level runs 0, 1, 2, 3 and
        // back to 0, and 3 is the default view.
        zoomLevel = (zoomLevel + 1) % (info.UserZoom.size() + 1);
        GoToZoomLevel();
    } else if (name == L"ShowTrade" && !(show && goal.Zoom == inventoryView.Zoom)) {
        // Opening a trade doesn't get here while the inventory view is the goal, which is
        // recognised by its zoom alone.
        quakes.clear();
        sequence.Stop();
        goalSideOffset = show ? 30 : -1;
        sideTime = 0;
    }
}

void Camera::EventRaised(const MirvoBase::EventManager::EventInfo& event, int side) {
    enum { Return, Leave, SetInventoryView, SetDefaultView };
    if (event.DisplayType == Return || event.DisplayType == Leave) return StartMove(event, side);
    if (event.DisplayType != SetInventoryView && event.DisplayType != SetDefaultView) return;

    // Both views start again from the loaded values, so changes from earlier events don't pile up.
    // A coordinate of 0 keeps the loaded value: {0, 5, 0} alters only the height.
    defaultView = info.Default;
    inventoryView = info.Inventory;
    View& changed = event.DisplayType == SetDefaultView ? defaultView : inventoryView;
    if (event.Position.x) changed.Position = event.Position.x;
    if (event.Position.y) changed.Height = event.Position.y;
    if (event.Position.z) changed.Zoom = event.Position.z;
    if (event.DisplayType == SetDefaultView) GoToZoomLevel();
    else {
        GoTo(inventoryView, true);
        view = goal;
    }
}

void Camera::StartMove(const MirvoBase::EventManager::EventInfo& event, int side) {
    enum From { Origin = -1, OwnStart, OtherStart, Hero };
    const Object* hero = scene.FindSomebody(scene.hero);
    returning = event.DisplayType == 0;
    // Without a hero only a move away can start, and only if it isn't measured from him.
    moving = hero || (!returning && event.Serial != Hero);
    if (!moving) return;

    Vector2 offset = OnGround(event.Position), atHero = hero ? OnGround(hero->display->GetPosition()) : Vector2();
    if (returning) move.destination = atHero;
    else if (event.Serial == Origin) move.destination = offset;
    else if (event.Serial == Hero) move.destination = atHero + offset;
    else if ((event.Serial == OwnStart || event.Serial == OtherStart) && scene.stageInfo) {
        const auto& starts = scene.stageInfo->PlayerStartingPoints;
        // The other side is 1 when the own side is 0, and 0 otherwise.
        auto team = size_t(event.Serial == OwnStart ? side : side == 0);
        if (team < starts.size() && !starts[team].empty())
            move.destination = OnGround(starts[team][0].Position) + offset;
    }
    move.Start(float(StringUtil::ToInt(event.DataPath)));
    // If the camera is already at the hero, the return ends here and Moved follows him at once.
    if (returning && move.HasArrived()) moving = false;
}

void Camera::AddQuake(const auto& look, Vector3 at, uint32_t source, bool timed) {
    // A timed quake needs a lifetime above 0, because Shake divides by it.
    if (timed && look.QuakeTTL <= 0) return;
    // The lifetime is stored twice: one copy counts down, the other stays as the divisor. Quakes
    // already listed are not touched by a fixed view here.
    if (!fixedView) quakes.push_back({look.QuakeTTS, look.QuakeTTL, look.QuakeTTL, look.QuakePower, at, source, timed});
}

void Camera::QuakeFor(uint32_t action, Vector3 at) {
    if (const auto* look = DisplayDatabase::Instance().ObjectInfos.ActionInfos.Find(action)) AddQuake(*look, at);
}

void Camera::Add(Object& object) {
    // A quake meant for the end waits for Remove. One for the flight is untimed and follows the
    // projectile by its serial, and any other runs out by itself.
    if (const auto* look = FindLook(object); look && look->QuakeAt != WhereItEnds)
        AddQuake(*look, object.position, object.serial, look->QuakeAt != WhileItFlies);
}

void Camera::Remove(Object& object) {
    // Untimed quakes never expire, so they have to go together with their source.
    std::erase_if(quakes, [&](const Quake& quake) { return !quake.timed && quake.source == object.serial; });
    if (!object.projectileInfo) return;
    scene.PlayAt(object.projectileInfo->DestroyEffectPath, object);
    if (!scene.hero) return;
    if (const auto* look = FindLook(object); look && look->QuakeAt == WhereItEnds) AddQuake(*look, object.position);
}

void Camera::ChangeAction(Object& character, uint32_t action) {
    if (!scene.hero) return;
    const auto& commands = FindOrEmpty(info.ControlCommands, character.actionInfo->actionName.text);
    if (character.serial == scene.hero && actionMovesOn && !fixedView && !commands.empty()) {
        // Offset and zoom travel as one point, x for the offset and y for the zoom, and
        // AdvanceView reads them back that way.
        sequence.Start(commands, {sequenceOffset, view.Zoom}, {0, defaultView.Zoom}, info.CancelTime.Position);
        // Kept from the start of the action, so a character who turns meanwhile doesn't swing the
        // camera round.
        sequenceDirection = character.direction;
    }
    // HitDown is left to ChangeStatus, which shakes at the place of the object that was hit, and
    // only if the one who caused it is known and has that action.
    if (action != Hash(L"HitDown")) QuakeFor(action, character.position);
}

void Camera::ChangeStatus(Object& object, const Status& status) {
    const Object* cause = scene.FindSomebody(status.cause);
    if (cause && status.byWhat == Hash(L"HitDown") && cause->FindAction(status.byWhat))
        QuakeFor(status.byWhat, object.position);
}

// A transition takes a second at most: each frame goes a growing share of the way that is left.
void Camera::AdvanceView(float seconds) {
    // One transition at a time: the view goes first, the sideways shift waits for it, and the
    // sequence waits for both.
    std::optional<float>& time = viewTime ? viewTime : sideTime;
    if (time) {
        // The time is capped at 1. A frame that takes it from 0.9 to 1.1 still uses the full share
        // and lands on the goal before the time is cleared.
        float share = CatmullRom(0.0f, 0.0f, 1.0f, 1.0f, std::min(*time += seconds, 1.0f));
        if (viewTime)
            for (auto value : {&View::Position, &View::Zoom, &View::Height})
                view.*value = std::lerp(view.*value, goal.*value, share);
        else sideOffset = std::lerp(sideOffset, goalSideOffset, share);
        if (*time > 1) time.reset();
    } else if (sequence.IsPlaying()) {
        Vector2 point = sequence.Advance(seconds);
        sequenceOffset = point.x;
        view.Zoom = point.y;
    }
    // A sequence that was stopped early would otherwise leave its last offset in place.
    if (!sequence.IsPlaying()) sequenceOffset = 0;
}

// The strongest quake counts, less with its distance.
float Camera::Shake(Vector3 lookAt, float seconds) {
    float strongest = 0;
    for (Quake& quake : quakes) {
        // A quake that is still waiting neither shakes nor uses up its lifetime.
        if (quake.delay > 0) {
            quake.delay -= seconds;
            continue;
        }
        // A moving source takes its quake along. Once it is gone, the last known place stays.
        if (const Object* source = scene.FindSomebody(quake.source)) quake.at = source->position;
        float distance = Math::Length(OnGround(quake.at - lookAt));
        // With a power of 10, Factor1 at 0.1 and Factor2 at 1, a distance of 50 leaves 5. The
        // start value of 0 keeps distant quakes from turning negative.
        strongest =
            std::max(strongest, quake.power - std::pow(distance, info.TiltFactor.Factor2) * info.TiltFactor.Factor1);
        // Over its whole lifetime a quake loses 1 of its power: with 2 seconds to live, a frame of
        // 0.5 takes 0.25.
        if (quake.timed) quake.remaining -= seconds, quake.power -= seconds / quake.lifetime;
    }
    std::erase_if(quakes, [](const Quake& quake) { return quake.timed && quake.remaining <= 0; });
    // Chance drops the shake in some frames, so the picture jitters instead of staying shifted.
    return Random::GlobalNext(0, 2) ? 0 : strongest;
}

// After the step, so that the hero stands still on the screen however long a frame takes.
void Camera::Moved(float seconds) {
    AdvanceView(seconds);
    const Object* hero = scene.FindSomebody(scene.hero);
    Vector3 lookAt = hero ? hero->display->GetPosition() : Vector3();
    float shake = Shake(lookAt, seconds);
    // Without a hero only a move away still places the camera. View and quakes have advanced by
    // now, so their times don't stand still.
    if (!hero && (!moving || returning)) return;

    if (moving) {
        // The hero may walk on during the return, so the destination is taken from him each frame.
        if (returning) move.destination = OnGround(lookAt);
        move.Advance(seconds);
        // Only a return ends by arriving. A move away holds the camera there until an event calls
        // it back.
        moving = !(returning && move.HasArrived());
        lookAt = {move.point.x, returning ? lookAt.y : 0, move.point.y};
    } else {
        // The point stays with the hero while the camera follows him, so a later move finds it
        // where the camera is looking.
        move.point = OnGround(lookAt);
        if (!fixedView) lookAt = lookAt + sequenceDirection * sequenceOffset + Vector3{0, 0, shake};
    }
    scene.PlaceCamera(lookAt + Vector3{sideOffset, 0, view.Position}, view.Height, view.Zoom);
}

}

#pragma once

#include "Info/StageInfo.h"
#include "base/Find.h"
#include "runtime/audio/IAudio.h"
#include "stagerenderer/Object.h"
#include "visuals/display/IStage.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

// The zoom at which a stage is usually seen.
constexpr float UsualZoom = 1.25f;

// What the renderer and its wrappers work on.
struct Scene {
    Scene(const Framework::System& system, const Database::Info::StageInfo* stageInfo, bool spectatorMode);

    Object* Find(uint32_t serial) { return Kesk::Find(objects, serial); }
    Object* FindSomebody(uint32_t serialOrNone) { return serialOrNone ? Find(serialOrNone) : nullptr; }

    // An empty path gives no effect, an error a log line.
    com_ptr<Display::IEffect> PlayOn(const Locator& file, const Object& object);
    com_ptr<Display::IEffect> PlayAt(const Locator& file, Vector3 position, Vector3 direction);
    com_ptr<Display::IEffect> PlayAt(const Locator& file, const Object& at) {
        return PlayAt(file, at.position, at.direction);
    }
    static Locator GetSimpleEffect(const std::wstring& name);

    // Null for an unknown name.
    com_ptr<Audio::ISound> PlaySound(const std::wstring& name, bool loop, const Vector3* at = nullptr);
    com_ptr<Audio::ISound> CreateStream(const std::wstring& name, bool loop);

    // See MoveMap::FindCell.
    const Database::Info::MoveMap::Cell* GetCell(float x, float z, int border = 0) const;
    bool IsWalkable(Vector3 point, float radius) const;

    void PlaceCamera(Vector3 lookAt, float height = 1, float zoom = UsualZoom);

    const Framework::System system;
    const Database::Info::StageInfo* const stageInfo; // null in an empty scene
    const bool spectatorMode;
    com_ptr<Display::IStage> stage;
    std::map<uint32_t, Object> objects;
    uint32_t hero = 0; // the local player, or the one whom a spectator watches
};

}

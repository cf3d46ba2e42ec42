/*
 * Holds what makes up a stage, and puts effects, sounds and the camera into it. Both kinds of
 * effects run through one helper that turns an exception into a log line and null, and sounds give
 * null without an audio system, so callers must expect null. Questions about the ground go to the
 * stage's move map, which the constructor loads if that hasn't happened yet.
 */
#include "stagerenderer/Scene.h"

#include "displaydata/DisplayDatabase.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

Scene::Scene(const Framework::System& system, const Database::Info::StageInfo* stageInfo, bool spectatorMode)
    : system(system), stageInfo(stageInfo), spectatorMode(spectatorMode),
      stage(Display::IStage::Create(system, stageInfo ? stageInfo->MapPath : L"")) {
    if (stageInfo && stageInfo->MoveMapData && !stageInfo->MoveMapData->Loaded) stageInfo->MoveMapData->Load();
}

static com_ptr<Display::IEffect> Start(const Locator& file, auto create) {
    // A path that begins with a bar counts as no effect, like an empty one, and leaves no log
    // line.
    if (file.empty() || file.ToWString().starts_with(L'|')) return nullptr;
    try {
        return create(file.ToWString());
    } catch (const Exception& error) {
        Log(Level::Error, L"%s", error.What());
        return nullptr;
    }
}

com_ptr<Display::IEffect> Scene::PlayOn(const Locator& file, const Object& object) {
    return Start(file, [&](auto& path) { return stage->CreateEffectOn(path, *object.display); });
}

com_ptr<Display::IEffect> Scene::PlayAt(const Locator& file, Vector3 position, Vector3 direction) {
    return Start(file, [&](auto& path) { return stage->CreateEffectAt(path, position, direction); });
}

Locator Scene::GetSimpleEffect(const std::wstring& name) {
    return FindOrEmpty(MirvoBase::DisplayDatabase::Instance().SimpleEffects, name);
}

com_ptr<Audio::ISound> Scene::PlaySound(const std::wstring& name, bool loop, const Vector3* at) {
    com_ptr<Audio::ISound> sound = system.audio ? system.audio->CreateSound(name) : nullptr;
    if (!sound) return nullptr;
    if (at) sound->SetPosition(*at);
    sound->SetLoop(loop);
    sound->Play();
    return sound;
}

com_ptr<Audio::ISound> Scene::CreateStream(const std::wstring& name, bool loop) {
    com_ptr<Audio::ISound> stream = system.audio ? system.audio->CreateStream(name) : nullptr;
    if (stream) stream->SetLoop(loop);
    return stream;
}

const Database::Info::MoveMap::Cell* Scene::GetCell(float x, float z, int border) const {
    return stageInfo && stageInfo->MoveMapData ? stageInfo->MoveMapData->FindCell(x, z, border) : nullptr;
}

bool Scene::IsWalkable(Vector3 point, float radius) const {
    // Four points at the radius are tested, not the centre itself. A missing cell, level 0 or
    // level 2 at one of them is enough to fail.
    for (auto [x, z] : {Vector2{0, radius}, {radius, 0}, {0, -radius}, {-radius, 0}}) {
        const auto* cell = GetCell(point.x + x, point.z + z, 1);
        if (!cell || cell->WalkLevel == 0 || cell->WalkLevel > 1) return false;
    }
    return true;
}

void Scene::PlaceCamera(Vector3 lookAt, float height, float zoom) {
    bool perspective = MirvoBase::DisplayDatabase::Instance().StageInfo.CameraInitialize.Perspective == 1;
    // The zoom works squared. Without perspective 1.25 gives 1.25 * 1.25 * 540 = 843.75; with it
    // the factor is 0.25 * 0.55 + 1 = 1.1375 and the distance about 699.
    float factor = perspective ? (zoom - 1) * 0.55f + 1 : zoom, distance = factor * factor * 540;
    // At height 1 the camera is as far above the point as behind it, so it looks down at 45
    // degrees.
    stage->GetCamera().Place(lookAt + Vector3{0, distance * height, -distance}, lookAt);
    stage->GetCamera().SetProjectionMode(!perspective);
}

}

/*
 * Builds a stage, runs its frame and passes its events on to the wrappers and the map objects. In
 * a frame the wrappers update first, then the objects move, then the wrappers see the result, and
 * the display stage comes last. An object has two positions, its own and that of its figure, which
 * normally advance by the same step. The local serial decides on the heartbeat and the speed ramp
 * and is kept even without an object, while the local player is then 0.
 */
#include "stagerenderer/StageRenderer.h"

#include "displaydata/DisplayDatabase.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "stagerenderer/MapObjects.h"
#include "stagerenderer/Preloader.h"
#include "stagerenderer/wrapper/WrapperManager.h"

// The renderer's life, its frame, its camera and the stage's events. Who comes and goes is in
// StageRendererObjects.cpp, what they do in StageRendererCharacters.cpp.
namespace Kesk::Vorxen::Mirvo::StageRenderer {

using Wrapper::IWrapper;

static void Progress(size_t steps) {
    Resource::ResourceInstance().done += int(steps);
    Resource::ResourceInstance().NotifyProgress();
}

StageRenderer::StageRenderer(const Framework::System& system, const StageInfo* stage, bool spectatorMode) {
    constexpr int SceneSteps = 10;
    std::optional<Preloader> preloader;
    if (stage) {
        stageName = stage->Id.text;
        Log(Level::Info, L"StageRenderer Load %s", stageName);
        // The total is set before the preloader is made, because that adds its own steps. A stage
        // with 30 events starts at 10 + 30; the 10 count as done once scene and wrappers exist,
        // the 30 after the preloader has run.
        Resource::ResourceInstance().total = SceneSteps + int(stage->Events.size());
        Resource::ResourceInstance().done = 0;
        Progress(0);
        preloader.emplace(*stage);
    }
    scene = std::make_unique<Scene>(system, stage, spectatorMode);
    wrappers = std::make_unique<Wrapper::WrapperManager>(*scene);
    if (!stage) {
        // Even an empty scene needs map objects, since Update uses them without asking.
        map = std::make_unique<MapObjects>(*scene, MirvoBase::Info::StageSceneInfo());
        return;
    }
    Progress(SceneSteps);
    preloader->Excute(*scene->stage);
    Progress(stage->Events.size());

    ShowInventory(false);
    scene->stage->Activate(true);
    scene->PlaceCamera(stage->CameraPosition);
    if (!stage->BGM.empty()) PlayBgm(stage->BGM);
    map = std::make_unique<MapObjects>(*scene, MirvoBase::DisplayDatabase::Instance().StageInfo);
    equipPerFrame = Setting(L"dev", L"putEquipByOneFrame", 1);
    Log(Level::Info, L"Stage(%s) has %d resources.", stageName, Resource::ResourceInstance().done);
}

StageRenderer::~StageRenderer() { Resource::ResourceInstance().GetCacheRegistry().FreeAll(5, 0); }

void StageRenderer::Update(float seconds, bool putEquipment) {
    // ResetStageObjects only sets the flag; the non-players go here, before the rest of the frame
    // works on them. The iterator moves on before Erase, because removing an entry from a std::map
    // invalidates the iterator to it.
    if (std::exchange(removeNpcsPending, false))
        for (auto next = scene->objects.begin(); next != scene->objects.end();)
            if (Object& object = next++->second; object.type == Constants::NonPlayer) Erase(object);
    if (putEquipment) PutOnNext();
    wrappers->Each(&IWrapper::Update, seconds);
    map->ambience.Update(seconds);
    if (!skipMotion)
        for (auto& [serial, object] : scene->objects) Move(object, seconds);
    wrappers->Each(&IWrapper::Moved, seconds);

    // When the target has left, its last position stays for GetCameraPosition.
    if (const Object* target = cameraTarget ? scene->Find(*cameraTarget) : nullptr) {
        cameraPosition = target->display->GetPosition();
        if (scene->system.audio) scene->system.audio->SetListenerPosition(cameraPosition);
    }
    try {
        // After a long frame the display advances by 0.1 seconds at most, while wrappers and
        // objects have had the full time.
        scene->stage->Update(std::min(seconds, 0.1f));
    } catch (const Exception&) {} // a sound that can't be read doesn't end the frame
}

void StageRenderer::Move(Object& object, float seconds) {
    object.actionTime += seconds;
    if (object.animationCountdown.Update(seconds)) {
        object.display->PlayAnimation(DefaultAnimation);
        object.ShowHands(true, true);
    }

    // The local player makes up for the frame that his new action took to arrive.
    float factor = object.serial == localSerial && !localSpeedRampOff ? std::exchange(localSpeedRamp, 1) : 1;
    // ChangeAction sets the ramp to 2 and the exchange uses it up, so a single step is doubled:
    // velocity 100 over 0.02 seconds gives 4, then 2 again. The height never falls below 0.
    auto advance = [step = object.velocity * (seconds * factor)](Vector3 from) {
        return Vector3{from.x + step.x, std::max(0.0f, from.y + step.y), from.z + step.z};
    };
    object.position = advance(object.position);
    const Vector3* logic = useLogicPosition && logicPosition ? logicPosition(object.serial) : nullptr;
    object.display->SetPosition(logic ? *logic : advance(object.display->GetPosition()));
}

void StageRenderer::SetLocalPlayer(uint32_t serial) {
    localSerial = serial;
    localPlayer = HasObject(serial) ? serial : 0;
    if (!localPlayer) Log(Level::Data, L"SetLocalPlayer localPlayer is NULL!!!");
    wrappers->SetLocalPlayer(localPlayer);
    if (localPlayer && displaySettings & 0xFF00)
        for (auto& [each, object] : scene->objects)
            if (object.IsPlayer()) MarkIfOpponent(object);
}

void StageRenderer::SetCameraTargetAndPin(uint32_t serial) {
    if (!HasObject(serial)) throw Fail(L"SetCameraTargetAndPin - cannot find %d serial.", serial);
    // The wrappers take this serial as their local player, while localPlayer and localSerial stay
    // as they are.
    wrappers->SetLocalPlayer(serial);
    ResetCamera(serial);
}

void StageRenderer::ResetCamera(uint32_t serial) {
    const Object* player = FindObject(serial);
    if (!player || !player->IsPlayer()) return;
    cameraTarget = serial;
    cameraPosition = player->display->GetPosition();
    Notify(L"ReSetCamera");
    scene->PlaceCamera(cameraPosition);
}

void StageRenderer::FreeCamera(Vector3 position) {
    // Type 8 is Camera in EventRaised. The sound listener moves there only while localSerial is 0,
    // so SetTargetSpectator with serial 0 has to come first.
    EventRaised({.Type = 8, .Serial = -1, .DisplayType = 1, .Position = position});
}

Vector3 StageRenderer::GetCameraPosition() const {
    if (!cameraTarget) throw Fail(L"GetCameraPosition() - null cameraTarget detected.");
    return cameraPosition;
}

void StageRenderer::SetTargetSpectator(uint32_t serial, bool suppressHeartbeat, uint8_t team, bool beating) {
    if (!scene->spectatorMode) return;
    localSerial = serial;
    if (!serial) {
        cameraTarget.reset();
        wrappers->SetLocalPlayer(0);
    }
    heartbeatSuppressed = suppressHeartbeat;
    // With serial 0 the mark goes off for everyone; otherwise it is on for those whose team
    // differs from the given one.
    for (auto& [each, object] : scene->objects) SetPartySelect(object, serial && object.team != team);
    if (beating && serial) StartHeartbeat();
    else heartbeat = {};
    wrappers->Each(&IWrapper::SetTargetSpectator, serial);
}

void StageRenderer::StartHeartbeat() {
    // A heartbeat that already exists is kept, so repeated calls don't start the loop anew.
    if (!heartbeat) heartbeat = scene->PlaySound(L"Temp.Heart", true);
    if (!heartbeat) Log(Level::Warning, L"Audio Create Failed : Fatal Sound");
}

void StageRenderer::Notify(const std::wstring& name, const std::wstring& value) {
    wrappers->Each(&IWrapper::Notify, name, value);
}

void StageRenderer::ShowInventory(bool show) { Notify(L"ShowInventory", show ? L"1" : L"0"); }
void StageRenderer::ShowTrade(bool show) { Notify(L"ShowTrade", show ? L"1" : L"0"); }

void StageRenderer::NotifyObject(uint32_t serial, const std::wstring& name) {
    Notify(name);
    if (serial == localSerial) heartbeat = {};
}

void StageRenderer::EventRaised(const MirvoBase::EventManager::EventInfo& event) {
    // The values count on from the given ones, so Camera is 8 and Standstill 14; a name inserted
    // between them would shift those that follow. A type without a case does nothing.
    enum { Music = 1, Fog = 5, Thing, Ambience, Camera, LightColor = 12, Light, Standstill };
    bool on = event.DisplayType != 0;
    switch (event.Type) {
    case Music: return PlayBgm(event.DataPath);
    case Fog: return map->fog.Enable(event.DataPath, on);
    case Thing: return map->things.Enable(event.DataPath, on);
    case Ambience: return map->ambience.Enable(event.DataPath, on);
    case LightColor: return map->light.SetLightColor(event.DataPath);
    case Light: return map->light.Enable(event.DataPath, on);
    // DisplayType 1 halts the motion and turns PositionRevision off, 2 halts the motion but leaves
    // it on, and 0 lets both run.
    case Standstill: skipMotion = on; return wrappers->SetEnable(L"PositionRevision", event.DisplayType != 1);
    case Camera:
        if (scene->spectatorMode && !localSerial && scene->system.audio)
            scene->system.audio->SetListenerPosition(event.Position);
        const Object* player = scene->FindSomebody(localPlayer);
        // Teams count from 0 here: team 2 is sent as 1, and a missing local player as 0, just like
        // team 1.
        wrappers->Each(&IWrapper::EventRaised, event, player ? player->team - 1 : 0);
    }
}

void StageRenderer::MissionClear() {
    // From now on ChangeAction performs hit reactions too.
    missionCleared = true;
    Notify(L"MissionClear", L"Success");
}

void StageRenderer::ResetStageObjects() {
    removeNpcsPending = true;
    heartbeat = {};
    for (auto& [serial, object] : scene->objects)
        if (object.IsPlayer())
            wrappers->Each(&IWrapper::ChangeStatus, object, Wrapper::Status{object.position, object.direction});
}

void StageRenderer::PlayBgm(const std::wstring& name) {
    // The static outlives the renderer, so the name is remembered across stages. After "A" and
    // StopBgm, "Event" or an empty name creates the stream of "A" again.
    static std::wstring remembered = name;
    if (bgm && !bgm->IsPlaying()) return bgm->Play();
    if (bgm && name == remembered) return;
    if (!name.empty() && name != L"Event") remembered = name;
    bgm = scene->CreateStream(remembered, true);
    if (bgm) bgm->Play();
}

void StageRenderer::StopAmbienceSounds() { map->ambience.SetActive(false); }
void StageRenderer::ResumeAmbienceSounds() { map->ambience.SetActive(true); }

}

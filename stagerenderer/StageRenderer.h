#pragma once

#include "displaydata/EventManager.h"
#include "net/protocol/Constants.h"
#include "net/protocol/ItemRecords.h"
#include "runtime/System.h"
#include "runtime/audio/IAudio.h"
#include "stagerenderer/Held.h"
#include "visuals/display/IEffect.h"

#include <functional>

namespace Kesk::Vorxen::Database::Info {
struct ItemInfo;
struct MiscInfo;
struct NonPlayerInfo;
struct ProjectileInfo;
struct StageInfo;
struct StateBundleInfo;
}

namespace Kesk::Vorxen::Display {
class IStage;
}

namespace Kesk::Vorxen::MirvoBase::Info {
struct EmoticonChatInfo;
}

namespace Kesk::Vorxen::Mirvo::StageRenderer {

using Database::Info::ItemInfo, Database::Info::MiscInfo, Database::Info::NonPlayerInfo, Database::Info::ProjectileInfo,
    Database::Info::StageInfo, Database::Info::StateBundleInfo;
using Math::Vector2, Math::Vector3;

class MapObjects;
struct Object;
struct Scene;

namespace Wrapper {
class WrapperManager;
}

// Shows one stage as the server describes it, and draws itself as long as it lives. What addresses a serial that is
// not there does nothing and gives zeros.
class StageRenderer {
public:
    // Without a stage the scene is empty. The display database has loaded the stage's scene before.
    StageRenderer(const Framework::System& system, const StageInfo* stage, bool spectatorMode = false);
    ~StageRenderer();

    void Update(float seconds, bool putEquipment = true);
    const std::wstring& GetStageName() const { return stageName; } // unused by the game

    // Where the second byte is not 0, opponents are marked.
    void SetDisplaySettings(int32_t value) { displaySettings = value; }

    // Who comes and goes. Throws for a class that doesn't exist; without `equipNow` a player dresses over some frames.
    void CreatePlayer(uint32_t serial, Constants::ClassType type, uint16_t team, const std::wstring& name,
        Vector3 position, Vector3 direction, const std::vector<ItemSlot>& equipment, bool equipNow);
    void CreateNonPlayer(uint32_t serial, const NonPlayerInfo& info, Vector3 position, Vector3 direction);
    void CreateProjectile(uint32_t serial, const ProjectileInfo& info, Vector3 position, Vector3 direction,
        Vector3 launchVelocity, uint32_t target);
    void CreateItem(uint32_t serial, const ItemInfo& info, Vector3 position, Vector3 direction);
    void CreateMisc(uint32_t serial, const MiscInfo& info, Vector3 position, Vector3 direction);
    void CreateTombstone(uint32_t serial, Constants::ObjectType type, Vector3 position, Vector3 direction);
    void DestroyObject(uint32_t serial);

    // What they do. An action gives the new velocity.
    Vector3 ChangeAction(uint32_t serial, uint32_t action, Vector3 position, Vector3 direction, float verticalSpeed);
    void ChangeStatus(uint32_t serial, Vector3 position, Vector3 direction, uint32_t cause, uint32_t byWhat, bool dead,
        uint32_t flag);
    void ChangeState(uint32_t serial, const StateBundleInfo& bundle, bool on);
    void SetFrozen(uint32_t serial, bool frozen);
    void Shift(uint32_t serial, Vector3 way);
    void SetHp(uint32_t serial, float hp);
    void PvpPlayerDie(uint32_t serial, bool dead, bool isLocalPlayer, bool playEffect);
    void HideObject(uint32_t serial, bool hide);
    void LevelUp(uint32_t serial);
    void ItemUsed(uint32_t serial, const ItemInfo& item);
    void AddPvpItem(uint32_t serial, const ItemInfo* item);
    void UsePvpItem(uint32_t serial);
    void DropPvpItem(uint32_t serial);
    void PlayEmote(uint32_t serial, const MirvoBase::Info::EmoticonChatInfo& emote);
    void PlayNonPlayerEmote(uint32_t serial, const MirvoBase::Info::EmoticonChatInfo& emote);

    // What they wear.
    void ChangeEquipment(uint32_t serial, const ItemInfo* on, const ItemInfo* off, uint16_t position, int64_t instance);
    void FlushEquipment(uint32_t serial);
    void CancelAllEquipment() { pendingEquipment.clear(); } // unused by the game

    // Where they are. Places on the screen are fractions of its width and height.
    const Object* FindObject(uint32_t serial) const;
    bool HasObject(uint32_t serial) const { return FindObject(serial); }
    bool HasReversedControls(uint32_t serial) const;
    Vector3 GetObjectPosition(uint32_t serial) const;
    Vector3 GetObjectDirection(uint32_t serial) const;
    bool IsWalkable(uint32_t serial, Vector3 point) const; // for this object
    Vector3 ProjectToScreen(Vector3 point) const;
    Vector3 GetObjectPointPosition(uint32_t serial, std::wstring_view point, Vector3 offset = {}) const; // Head, root
    uint32_t FindPlayerByDisplayObject(Vector2 onScreen) const { return Pick(onScreen, Constants::Player); }
    uint32_t FindNonPlayerByDisplayObject(Vector2 onScreen) const { return Pick(onScreen, Constants::NonPlayer); }
    uint32_t FindMiscByDisplayObject(Vector2 onScreen) const { return Pick(onScreen, Constants::Misc); }

    // Marks and effects. `name` is one of the simple effects.
    void SetQuestMark(uint32_t serial, uint8_t mark);
    void SelectFamiliar(uint32_t serial, bool selected);
    void ShowTeamMarkers(bool show);
    void PlayEffect(uint32_t serial, const std::wstring& name);
    Held<Display::IEffect> CreateEffect(const std::wstring& file, Vector3 position, Vector3 direction = {1, 0, 0});
    Held<Display::IEffect> CreateEffectOn(const std::wstring& file, uint32_t serial);

    // The viewer and the camera. Pinning it on nobody throws, as does asking for the position of nobody.
    void SetLocalPlayer(uint32_t serial);
    void SetLocalSerial(uint32_t serial) { localSerial = serial; }
    void ResetLocalPlayerSpeed() { localSpeedRamp = 1, localSpeedRampOff = true; }
    void SetCameraTargetAndPin(uint32_t serial);
    void ResetCamera(uint32_t serial);
    void FreeCamera(Vector3 position); // a spectator leaves the watched player for this point of the ground
    Vector3 GetCameraPosition() const;
    void SetTargetSpectator(uint32_t serial, bool suppressHeartbeat, uint8_t team, bool beating);
    void ShowInventory(bool show);
    void ShowTrade(bool show);
    void NotifyObject(uint32_t serial, const std::wstring& name); // as "UserZoom"

    // The stage as a whole. "Event" or no name brings the former music back.
    void EventRaised(const MirvoBase::EventManager::EventInfo& event);
    void MissionClear();
    void ResetStageObjects();
    void PlayBgm(const std::wstring& name);
    void StopBgm() { bgm = {}; }
    void StopAmbienceSounds();
    void ResumeAmbienceSounds();

    // For developers.
    Display::IStage& GetScene() const;
    std::wstring Command(const std::wstring& name, const std::wstring& value);
    void SetLogicPositionSource(std::function<const Vector3*(uint32_t serial)> source) { logicPosition = source; }

private:
    struct EquipmentJob {
        uint32_t serial;
        std::vector<ItemSlot> items;
        float distance; // from the local player
    };

    Object& Spawn(uint32_t serial, Constants::ObjectType type, Vector3 position, Vector3 direction,
        const std::wstring& model, Vector3 scale = {1, 1, 1});
    void Erase(Object& object);
    void Move(Object& object, float seconds);
    uint32_t Pick(Vector2 onScreen, Constants::ObjectType type) const;
    void MarkIfOpponent(Object& player);
    void SetPartySelect(Object& player, bool on);
    void QueueEquipment(const Object& player, const std::vector<ItemSlot>& items);
    void PutOn(uint32_t serial, const ItemSlot& slot);
    void PutOnNext();
    void StartHeartbeat();
    void Notify(const std::wstring& name, const std::wstring& value = {});
    void TestLayer(const std::wstring& what);

    std::unique_ptr<Scene> scene;
    std::unique_ptr<Wrapper::WrapperManager> wrappers;
    std::unique_ptr<MapObjects> map;
    std::wstring stageName;
    int32_t displaySettings = 0;
    bool skipMotion = false, missionCleared = false, removeNpcsPending = false;

    // A spectator has no local player; the local serial is that of the player whom he watches.
    uint32_t localSerial = 0, localPlayer = 0, lastCreatedPlayer = 0;
    std::optional<uint32_t> cameraTarget;
    Vector3 cameraPosition; // of the target, also when it has left
    float localSpeedRamp = 1;
    bool localSpeedRampOff = false;

    std::vector<EquipmentJob> pendingEquipment;
    int32_t equipPerFrame = 0;

    Held<Audio::ISound> bgm, heartbeat;
    bool heartbeatSuppressed = false;

    std::function<const Vector3*(uint32_t)> logicPosition;
    bool useLogicPosition = false;
};

}

#include "stagerenderer/StageRenderer.h"

namespace Kesk::Vorxen::Mirvo::StageRenderer {

struct Scene {};
class MapObjects {};
class Wrapper::WrapperManager {};

StageRenderer::StageRenderer(const Framework::System&, const StageInfo*, bool) {}
StageRenderer::~StageRenderer() = default;
uint32_t StageRenderer::Pick(Vector2, Constants::ObjectType) const { return 0; }
void StageRenderer::Update(float, bool) {}
void StageRenderer::CreatePlayer(uint32_t, Constants::ClassType, uint16_t, const std::wstring&, Vector3, Vector3,
    const std::vector<ItemSlot>&, bool) {}
void StageRenderer::CreateNonPlayer(uint32_t, const NonPlayerInfo&, Vector3, Vector3) {}
void StageRenderer::CreateProjectile(uint32_t, const ProjectileInfo&, Vector3, Vector3, Vector3, uint32_t) {}
void StageRenderer::CreateItem(uint32_t, const ItemInfo&, Vector3, Vector3) {}
void StageRenderer::CreateMisc(uint32_t, const MiscInfo&, Vector3, Vector3) {}
void StageRenderer::CreateTombstone(uint32_t, Constants::ObjectType, Vector3, Vector3) {}
void StageRenderer::DestroyObject(uint32_t) {}
Vector3 StageRenderer::ChangeAction(uint32_t, uint32_t, Vector3, Vector3, float) { return {}; }
void StageRenderer::ChangeStatus(uint32_t, Vector3, Vector3, uint32_t, uint32_t, bool, uint32_t) {}
void StageRenderer::ChangeState(uint32_t, const StateBundleInfo&, bool) {}
void StageRenderer::SetFrozen(uint32_t, bool) {}
void StageRenderer::SetHp(uint32_t, float) {}
void StageRenderer::PvpPlayerDie(uint32_t, bool, bool, bool) {}
void StageRenderer::HideObject(uint32_t, bool) {}
void StageRenderer::LevelUp(uint32_t) {}
void StageRenderer::ItemUsed(uint32_t, const ItemInfo&) {}
void StageRenderer::AddPvpItem(uint32_t, const ItemInfo*) {}
void StageRenderer::UsePvpItem(uint32_t) {}
void StageRenderer::DropPvpItem(uint32_t) {}
void StageRenderer::PlayEmote(uint32_t, const MirvoBase::Info::EmoticonChatInfo&) {}
void StageRenderer::PlayNonPlayerEmote(uint32_t, const MirvoBase::Info::EmoticonChatInfo&) {}
void StageRenderer::ChangeEquipment(uint32_t, const ItemInfo*, const ItemInfo*, uint16_t, int64_t) {}
void StageRenderer::FlushEquipment(uint32_t) {}
const Object* StageRenderer::FindObject(uint32_t) const { return {}; }
bool StageRenderer::HasReversedControls(uint32_t) const { return {}; }
bool StageRenderer::IsObjectVisible(uint32_t) const { return {}; }
Vector3 StageRenderer::GetObjectPosition(uint32_t) const { return {}; }
Vector3 StageRenderer::GetObjectDirection(uint32_t) const { return {}; }
Vector3 StageRenderer::ProjectToScreen(Vector3) const { return {}; }
Vector3 StageRenderer::GetObjectPointPosition(uint32_t, std::wstring_view, Vector3) const { return {}; }
void StageRenderer::SetQuestMark(uint32_t, uint8_t) {}
void StageRenderer::SelectFamiliar(uint32_t, bool) {}
void StageRenderer::ShowTeamMarkers(bool) {}
void StageRenderer::PlayEffect(uint32_t, const std::wstring&) {}
Held<Display::IEffect> StageRenderer::CreateEffect(const std::wstring&, Vector3, Vector3) { return {}; }
void StageRenderer::SetLocalPlayer(uint32_t) {}
void StageRenderer::SetCameraTargetAndPin(uint32_t) {}
void StageRenderer::ResetCamera(uint32_t) {}
void StageRenderer::RequestCamera(const CameraRequest&) {}
Vector3 StageRenderer::GetCameraPosition() const { return {}; }
void StageRenderer::SetTargetSpectator(uint32_t, bool, uint8_t, bool) {}
void StageRenderer::ShowInventory(bool) {}
void StageRenderer::ShowTrade(bool) {}
void StageRenderer::NotifyObject(uint32_t, const std::wstring&) {}
void StageRenderer::EventRaised(const MirvoBase::EventManager::EventInfo&) {}
void StageRenderer::MissionClear() {}
void StageRenderer::ResetStageObjects() {}
void StageRenderer::PlayBgm(const std::wstring&) {}
void StageRenderer::StopAmbienceSounds() {}
void StageRenderer::ResumeAmbienceSounds() {}
std::wstring StageRenderer::Command(const std::wstring&, const std::wstring&) { return {}; }

}

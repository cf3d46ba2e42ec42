#include "layers/PublisherReports.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "publisher/GarnoManager.h"

namespace Kesk::Vorxen::Mirvo::Layers {

static void Notify(const std::wstring& text) {
    if (!text.empty()) GarnoManager::GarnoManager::Instance().SendCustomNotify(1, text);
}

static void ReportLicense(const StageLocation& license) {
    auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(license.StageGroupHash);
    if (!group) return Log(Level::Warning, L"GUI: can not found stage group : %d", license.StageGroupHash);
    if (license.Level >= group->StageHashes.size())
        return Log(Level::Warning, L"have not stage hash for stage group %d,%d", license.StageGroupHash, license.Level);
    uint32_t hash = group->StageHashes[license.Level];
    auto* stage = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StageInfos.Find(hash);
    if (!stage) return Log(Level::Warning, L"can not found stage info %d", hash);
    Notify(stage->AcquireEventMessage);
}

PublisherReports::PublisherReports(VorxenUIForCEGUI::GUI::StageState& state) : Feature(state) {
    Hear(state.objects.levelUp, [&state](const auto& player, bool story) {
        if (state.objects.IsLocal(player.serial))
            GarnoManager::GarnoManager::Instance().ChangeMyLevel(
                uint32_t(player.classType), player.level, player.pvpLevel, story ? 4 : 8);
    });
    Hear(state.player.licenseAcquired, [&state](const StageLocation& license) {
        if (license.StageGroupHash != state.place.location.StageGroupHash) ReportLicense(license);
    });
    Hear(state.objects.added, [this, &state](const auto& object) {
        if (state.objects.IsLocal(object.serial))
            openLevel = state.player.GetLicenseLevel(state.place.location.StageGroupHash).value_or(0);
    });
    Hear(state.mission.cleared, [this](bool success) {
        if (success) MissionCleared();
    });
}

void PublisherReports::MissionCleared() {
    const auto& place = state.place;
    if (place.IsPvp() || place.IsSquare() || place.location.Level != openLevel || !state.mission.HasNextStage()) return;
    uint32_t hash = place.group->StageHashes[++openLevel];
    auto* stage = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StageInfos.Find(hash);
    if (stage) Notify(stage->AcquireEventMessage);
    else Log(Level::Warning, L"can not found client stage info %d", hash);
}

}

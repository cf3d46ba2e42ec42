#include "layers/PublisherReports.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/Mission.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"

namespace Kesk::Vorxen::Mirvo::Layers {

void PublisherReports::ReportOpened(const StageLocation& place, const wchar_t* record) {
    auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(place.StageGroupHash);
    if (!group) return Log(Level::Warning, L"GUI: can not found stage group : %d", place.StageGroupHash);
    if (place.Level >= group->StageHashes.size())
        return Log(Level::Warning, L"have not stage hash for stage group %d,%d", place.StageGroupHash, place.Level);
    uint32_t hash = group->StageHashes[place.Level];
    auto* stage = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StageInfos.Find(hash);
    if (!stage) return Log(Level::Warning, L"can not found %s info %d", record, hash);
    if (!stage->AcquireEventMessage.empty()) publisher.SendCustomNotify(1, stage->AcquireEventMessage);
}

PublisherReports::PublisherReports(VorxenUIForCEGUI::GUI::StageState& state, GarnoManager::GarnoManager& publisher)
    : Feature(state), publisher(publisher) {
    Hear(state.objects.levelUp, [this, &state](const auto& player, bool story) {
        if (state.objects.IsLocal(player.serial))
            this->publisher.ChangeMyLevel(uint32_t(player.classType), player.level, player.pvpLevel, story ? 4 : 8);
    });
    Hear(state.player.licenseAcquired, [this, &state](const StageLocation& license) {
        if (license.StageGroupHash != state.place.location.StageGroupHash) ReportOpened(license, L"stage");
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
    const auto& [group, level] = place.location;
    if (place.IsPvp() || place.IsSquare() || level != openLevel || level + 1u >= place.group->StageHashes.size())
        return;
    if (state.player.GetLicenseLevel(group) >= level) ReportOpened({group, ++openLevel}, L"client stage");
}

}

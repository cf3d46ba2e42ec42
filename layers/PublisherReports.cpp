#include "layers/PublisherReports.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/LocalPlayerData.h"
#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/StageState.h"
#include "publisher/GarnoManager.h"

namespace Kesk::Vorxen::Mirvo::Layers {

static void ReportLicense(const StageLocation& license) {
    auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(license.StageGroupHash);
    if (!group) return Log(Level::Warning, L"GUI: can not found stage group : %d", license.StageGroupHash);
    if (license.Level >= group->StageHashes.size())
        return Log(Level::Warning, L"have not stage hash for stage group %d,%d", license.StageGroupHash, license.Level);
    uint32_t hash = group->StageHashes[license.Level];
    auto* stage = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StageInfos.Find(hash);
    if (!stage) return Log(Level::Warning, L"can not found stage info %d", hash);
    if (!stage->AcquireEventMessage.empty())
        GarnoManager::GarnoManager::Instance().SendCustomNotify(1, stage->AcquireEventMessage);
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
}

}

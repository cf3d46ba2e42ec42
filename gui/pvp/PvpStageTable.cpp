#include "gui/pvp/PvpStageTable.h"

#include "Info/InfoDatabase.h"
#include "base/Log.h"
#include "displaydata/DisplayDatabase.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

namespace {

struct LicensedMap {
    uint32_t gameType;
    StageLocation location;
};

// A licence opens the levels of its group up to its own.
std::vector<LicensedMap> GetLicensedMaps(std::span<const StageLocation> licenses) {
    std::vector<LicensedMap> maps;
    for (auto [hash, level] : licenses) {
        const auto* group = Database::DatabaseInstance().stageGroupManager.Retrieve(hash);
        if (!group) Log(Level::Data, L"can not found stage group for data base %d", hash);
        if (!group || !(group->GameType & AnyPvp)) continue;
        size_t levels = group->StageHashes.size();
        if (levels < level)
            Log(Level::Data, L"have stage group access level is over StageGroupMax : data[%d], level %d", levels,
                level);
        for (uint16_t i = 0; levels && i <= std::min<size_t>(level, levels); ++i)
            maps.push_back({uint32_t(group->GameType), {hash, i}});
    }
    return maps;
}

}

std::wstring GetModeLabel(uint32_t gameType) {
    return Locale::LocalizeText(
        gameType == BattleGround ? L"$UI.PvP.Label.BattleGroundMode$" : L"$UI.PvP.Label.DeathMatchMode$");
}

const MirvoBase::Info::PvpStageInfo* RetrievePvpStageInfo(StageLocation map) {
    return Find(MirvoBase::DisplayDatabase::Instance().ObjectInfos.PvpStageInfoTable, map);
}

bool HasStageLicense(std::span<const StageLocation> licenses, StageLocation map) {
    return map == StageLocation() || std::ranges::count(GetLicensedMaps(licenses), map, &LicensedMap::location);
}

void PvpStageTable::SetPvpStage(std::span<const StageLocation> licenses) {
    entries.clear();
    current = 0;
    for (auto [gameType, map] : GetLicensedMaps(licenses)) {
        if (const auto* stage = RetrievePvpStageInfo(map)) entries.push_back({gameType, stage});
        else Log(Level::Data, L"can not found pvp stage from MirvoBase: %d-%d", map.StageGroupHash, map.Level);
    }
    if (const auto* random = RetrievePvpStageInfo({})) entries.push_back({DeathMatch, random});
    else Log(Level::Warning, L"PvpStageTable::SetPvpStage() - Cannot Find RandomStageInfo. ");
    std::ranges::stable_sort(entries, {}, &Entry::gameType);
}

void PvpStageTable::SetSelected(StageLocation map) {
    auto entry = std::ranges::find_if(entries, [&](const Entry& entry) { return entry.stage->License == map; });
    if (entry != entries.end()) current = entry - entries.begin();
    else Log(Level::Data, L"Cannot find map : %d-%d", map.StageGroupHash, map.Level);
}

void PvpStageTable::Step(size_t distance) {
    if (entries.empty()) return;
    uint32_t mode = entries[current].gameType;
    do current = (current + distance) % entries.size();
    while (entries[current].gameType != mode);
}

void PvpStageTable::ToggleMode() {
    if (entries.empty()) return;
    uint32_t mode = entries[current].gameType;
    if (mode != DeathMatch && mode != BattleGround) return;
    auto first = std::ranges::find(entries, mode == DeathMatch ? BattleGround : DeathMatch, &Entry::gameType);
    if (first != entries.end()) current = first - entries.begin();
}

}

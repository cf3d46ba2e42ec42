#pragma once

#include "displaydata/ObjectRecords.h"
#include "net/protocol/Constants.h"

#include <span>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using enum Constants::GameType;
std::wstring GetModeLabel(uint32_t gameType);

// How a map is shown, or null. The location 0, 0 is the one that is drawn when the game starts.
const MirvoBase::Info::PvpStageInfo* RetrievePvpStageInfo(StageLocation map);

bool HasStageLicense(std::span<const StageLocation> licenses, StageLocation map);

// The maps that a player may choose, and the one that is chosen.
class PvpStageTable {
public:
    struct Entry {
        uint32_t gameType;
        const MirvoBase::Info::PvpStageInfo* stage;
    };

    // The first map is chosen.
    void SetPvpStage(std::span<const StageLocation> licenses);
    const std::vector<Entry>& GetEntries() const { return entries; }

    // Null without maps.
    const Entry* GetCurrent() const { return entries.empty() ? nullptr : &entries[current]; }
    void SetSelected(StageLocation map);

    // Round the maps of the chosen mode.
    void Next() { Step(1); }
    void Previous() { Step(entries.size() - 1); }

    // To the first map of the other mode, if it has one.
    void ToggleMode();

private:
    void Step(size_t distance);

    std::vector<Entry> entries; // by mode
    size_t current = 0;
};

}

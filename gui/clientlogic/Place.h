#pragma once

#include "Info/StageInfo.h"
#include "net/protocol/Constants.h"
#include "net/protocol/StageRecords.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Where the player is. The server's Stage message sets group and info, so no window finds them null.
struct Place {
    static constexpr uint32_t SquareHash = StringUtil::Hash(L"square");

    StageLocation location;
    const Database::Info::StageGroup* group = nullptr;
    const Database::Info::StageInfo* info = nullptr;
    bool spectator = false;

    int32_t GetGameType() const { return group ? group->GameType : 0; }
    bool IsSquare() const { return GetGameType() & Constants::AnySquare; }
    bool IsPvp() const { return GetGameType() & Constants::AnyPvp; }
    bool IsBattleGround() const { return GetGameType() & Constants::BattleGround; }
    uint32_t GetStageHash() const { return info ? info->Id.hash : 0; }
};

}

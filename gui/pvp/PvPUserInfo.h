#pragma once

#include "gui/slots/PlayerPages.h"
#include "net/protocol/GuildRecords.h"
#include "net/protocol/PlayerRecords.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Another player of the channel: what he wears, his record and his guild.
class PvPUserInfo : public Dialog {
public:
    PvPUserInfo();

    void ShowUser(const TeamMember& user, const GarnoGuildInfo* guild);

private:
    SlotContent GetItem(uint8_t position) const;

    TeamMember shown;
    EquipmentPage equipment{At(L"/InfoTab/Items/Page"), [this](uint8_t position) { return GetItem(position); }};
    PvpRecordPage record{At(L"/InfoTab/PvP/Record")};
    GuildPage guildPage{At(L"/InfoTab/PvP/Guild")};
};

}

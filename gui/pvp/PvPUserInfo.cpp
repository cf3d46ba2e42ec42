#include "gui/pvp/PvPUserInfo.h"

#include "Info/InfoDatabase.h"
#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

PvPUserInfo::PvPUserInfo()
    : Dialog(L"CharacterInfo_pvp", {{L"/Ok", On::Click, [this] { Hide(); }}, {L"", On::Accept, [this] { Hide(); }}}) {}

void PvPUserInfo::ShowUser(const TeamMember& user, const GarnoGuildInfo* guild) {
    shown = user;
    record.Ask(user.CharacterName);
    if (guild && !guild->GuildId.empty())
        guildPage.Set(guild->GuildOid, guild->GuildName, guild->NumberOfMembers, guild->GuildId);
    else guildPage.Clear();
    GetRoot().SetText(user.CharacterName + Locale::GetLocaleString(L"$UI.Stage.Label.Guild_View_UserInfo_Label$"));
    Show();
    TakeKeyboard();
}

SlotContent PvPUserInfo::GetItem(uint8_t position) const {
    for (const ItemSlot& worn : shown.Equipments)
        if (worn.Position.Position == position)
            return {.stack = {Database::DatabaseInstance().itemInfoManager.Retrieve(worn.Id), 1, worn.Instance}};
    return {};
}

}

/*
 * Shows another player's figures, equipment and guild on command. It works on a copy of his data,
 * which each refresh renews while he can still be found, so the window keeps its last picture
 * after he has gone.
 */
#include "gui/stageguimodule/social/CPartnerInfoDlg.h"

#include "gui/clientlogic/ObjectTable.h"
#include "gui/clientlogic/item/Shop.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CPartnerInfoDlg::CPartnerInfoDlg(StageGUIBase& gui)
    : StageDialog(gui, L"PartnerInfo",
          {{L"/Ok.BasicButton", On::Click, [this] { Hide(); }}, {L"", On::Accept, [this] { Hide(); }}}) {
    Hear(gui.commands[L"PartnerInfo"], [this](const std::wstring& name) { ShowPartnerInfo(name); });
    Hear(state.shop.visitChanged, [this] { Hide(); });
    At(L"/InfoTab.TabControl/TabPageBasicInfo.DefaultWindow/Figures/CharacterStatus/Resistance").SetVisible(false);
    Watch(state.objects.playerChanged);
}

void CPartnerInfoDlg::ShowPartnerInfo(const std::wstring& name) {
    const PlayerData* present = state.objects.FindPlayer(name);
    if (!present)
        return state.notices.Box(L"Guild_ShowGuildMemberInfo_Error_NonExistPlayer", {{L"Runtime.GuildPlayer", name}});
    // Copied before Show, so that the window opens with this player and not the one before.
    player = *present;
    Show();
    TakeKeyboard();
}

void CPartnerInfoDlg::Refresh() {
    if (const PlayerData* present = state.objects.FindPlayer(player.name)) player = *present;
    GetRoot().SetText(player.name + Locale::LocalizeText(L"$UI.Stage.Label.Guild_View_UserInfo_Label$"));
    figures.Show(player);
    if (const auto& own = player.guild) guild.Set(own->GuildId, own->GuildName, own->MemberCount);
    else guild.Clear();
}

SlotContent CPartnerInfoDlg::GetEquipped(uint8_t position) const {
    // An empty position gives empty content; equipment counts as a stack of one.
    const auto* item = player.FindEquipped(position);
    return item ? SlotContent{.stack = {item->info, 1, item->instance}} : SlotContent{};
}

}

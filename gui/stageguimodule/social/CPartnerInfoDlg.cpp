#include "gui/stageguimodule/social/CPartnerInfoDlg.h"

#include "gui/clientlogic/ObjectTable.h"
#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

CPartnerInfoDlg::CPartnerInfoDlg(StageGUIBase& gui)
    : StageDialog(gui, L"PartnerInfo",
          {{L"/Ok.BasicButton", On::Click, [this] { Hide(); }}, {L"", On::Accept, [this] { Hide(); }}}) {
    Hear(gui.commands[L"PartnerInfo"], [this](const std::wstring& name) { ShowPartnerInfo(name); });
    Watch(state.objects.playerChanged);
    Watch(state.objects.removed);
    Watch(GUIManager::Instance().guildGUI->markChanged);
    CloseOnEsc();
}

void CPartnerInfoDlg::ShowPartnerInfo(const std::wstring& name) {
    const PlayerData* player = state.objects.FindPlayer(name);
    if (!player)
        return state.notices.Box(L"Guild_ShowGuildMemberInfo_Error_NonExistPlayer", {{L"Runtime.GuildPlayer", name}});
    serial = player->serial;
    Show();
    TakeKeyboard();
}

void CPartnerInfoDlg::Refresh() {
    const PlayerData* player = state.objects.FindPlayer(serial);
    if (!player) return Hide();
    GetRoot().SetText(player->name + Locale::LocalizeText(L"$UI.Stage.Label.Guild_View_UserInfo_Label$"));
    figures.Show(*player);
    ShowGuild(*player);
}

void CPartnerInfoDlg::ShowGuild(const PlayerData& player) {
    guildPage.At(L"/Guild").SetVisible(player.guild.has_value());
    guildPage.At(L"/NoGuildAvailable.Text").SetVisible(!player.guild);
    if (!player.guild) return;
    std::wstring mark = GUIManager::Instance().guildGUI->GetGuildMarkImage(player.guild->GuildId);
    guildPage.At(L"/Guild/GuildMark.Image").SetImage(mark.empty() ? L"Mirvo/glyph-guild" : mark);
    guildPage.At(L"/Guild/GuildNameValue.Text").SetText(player.guild->GuildName);
    guildPage.At(L"/Guild/GuildIDValue.Text").SetText(std::to_wstring(player.guild->GuildId));
    guildPage.At(L"/Guild/GuildMaxUserValue.Text").SetText(std::to_wstring(player.guild->MemberCount));
}

SlotContent CPartnerInfoDlg::GetEquipped(uint8_t position) const {
    const PlayerData* player = state.objects.FindPlayer(serial);
    const auto* item = player ? player->FindEquipped(position) : nullptr;
    return item ? SlotContent{.stack = {item->info, 1, item->instance}} : SlotContent{};
}

}

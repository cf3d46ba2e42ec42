/*
 * Fills three pages about a player, which differ in where their data come from: worn items through
 * a function of the owner, the PvP record through a request that renders again by callback, and
 * the guild through Set, with a mark that may follow later.
 */
#include "gui/slots/PlayerPages.h"

#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

EquipmentPage::EquipmentPage(View parent, std::function<SlotContent(uint8_t)> source)
    : Dialog(L"EquipmentPage", {}, parent) {
    // The function keeps its own copy of source and position, so it doesn't depend on the loop or
    // the parameter.
    for (uint8_t position = 0; position < WornPlaces; ++position)
        slots.emplace_back(At(Format(L"/Slot%d", int(position))), [=] { return source(position); });
    Show();
}

PvpRecordPage::PvpRecordPage(View parent) : Dialog(L"PvpRecordPage", {}, parent) {
    RenderPvPInfoText();
    Show();
}

void PvpRecordPage::RenderPvPInfoText() {
    Log(Level::Trace, L"PvPInfo - RenderPvPInfoText()");
    for (int field = 0; field < PvPInfo::Fields; ++field)
        At(Format(L"/Value%d", field)).SetText(record.GetPvPInfo(PvPInfo::Field(field)));
}

void PvpRecordPage::Ask(const std::wstring& characterName) {
    Log(Level::Trace, record.HasData() ? L"PvPInfo - Ok." : L"PvPInfo - false."); // of whom was shown before
    record.ApplyPvPInfoData(characterName, GUIManager::Instance().GetSession().serverCode);
}

GuildPage::GuildPage(View parent) : Dialog(L"GuildPage", {}, parent) {
    Clear();
    Show();
}

void GuildPage::Set(int id, const std::wstring& name, int members, const std::wstring& number) {
    guildId = id;
    // A new connection replaces the one of an earlier Set. The handler ignores which guild has
    // changed and simply looks up the mark of guildId again.
    heard = GetGuild().markChanged.Connect([this](int) { ShowMark(); });
    At(L"/NoGuildAvailable").SetVisible(false);
    At(L"/Guild").SetVisible(true);
    At(L"/Guild/Name").SetText(name);
    At(L"/Guild/Number").SetText(number.empty() ? std::to_wstring(id) : number);
    At(L"/Guild/Members").SetText(std::to_wstring(members));
    ShowMark();
}

// guildId and the connection stay, but a mark that comes now only touches children of the hidden
// /Guild.
void GuildPage::Clear() {
    At(L"/NoGuildAvailable").SetVisible(true);
    At(L"/Guild").SetVisible(false);
}

void GuildPage::ShowMark() const {
    std::wstring mark = GetGuild().GetGuildMarkImage(guildId);
    At(L"/Guild/Mark").SetVisible(!mark.empty());
    At(L"/Guild/NoMark").SetVisible(mark.empty());
    At(L"/Guild/Mark").SetImage(mark);
}

}

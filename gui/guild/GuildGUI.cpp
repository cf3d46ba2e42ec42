/*
 * Joins the guild's data and chat, its windows and the marks of guilds. Signals from the guild
 * redraw the windows that are open, while the stage's listener takes what the windows ask for. A
 * mark is requested by id, downloaded to a file and defined as an image from there; its arrival
 * redraws the windows and is passed on by a signal.
 */
#include "gui/guild/GuildGUI.h"

#include "base/fileio/FileIO.h"
#include "displaydata/DisplayDatabase.h"
#include "displaydata/ForbiddenWords.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/Community.h"
#include "runtime/config/Config.h"
#include "visuals/mirvocegui/Text.h"

#include <CEGUI/CEGUI.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

GuildGUI::GuildGUI() {
    downloader.baseUrl = Setting(L"web", L"guildMarkHost", L"http://127.0.0.1") + L"/GuildIcon/";
    // The base address is set before this, because a server's entry may replace it. As a key -1
    // becomes 4294967295; without an entry for that, the chat address comes from the settings.
    SetGuildServer(-1);
    heard = {guild.changed.Connect([this] { Refresh(); }), guild.ended.Connect([this] {
                 infoWindow.Hide();
                 gradeWindow.Hide();
             }),
        guild.chatLine.Connect(
            [this](Text sender, Text text) { chatLine(sender, MirvoBase::ReplaceForbiddenWords(text)); }),
        guild.message.Connect([this](Text key, const auto& values) { ShowMessage(key, values); }),
        downloader.downloaded.Connect([this](int id) { Downloaded(id); })};
}

void GuildGUI::SetGuildServer(int serverCode) {
    downloader.serverCode = serverCode;
    const auto* server = Find(MirvoBase::DisplayDatabase::Instance().ServerTable, uint32_t(serverCode));
    if (!server)
        return guild.chat.SetServer(
            Setting(L"loginInfo", L"guildServerAddr", L"127.0.0.1"), Setting(L"loginInfo", L"guildServerPort", 15556));
    guild.chat.SetServer(server->GuildServerAddr, int(server->GuildServerPort));
    if (!server->GuildIconSource.empty()) downloader.baseUrl = server->GuildIconSource;
}

void GuildGUI::Reset() {
    CloseWindows();
    guild.chat.Close();
    guild.ResetGuild();
}

void GuildGUI::SetEventListener(IEventListener* stage) {
    // The windows close while the old listener is still set, since their buttons call it without a
    // check. A null stage keeps the guild's data; the next stage resets it.
    CloseWindows();
    listener = stage;
    if (!stage) return;
    requestedMarks.clear();
    guild.ResetGuild();
}

void GuildGUI::SetGuildInfo(Text characterName, const KeskGuildInfo& info) {
    if (createWindow.IsVisible()) {
        createWindow.Hide();
        ShowMessage(L"Guild_CreateGuildPopupHide_JoinedGuild");
    }
    guild.SetGuildInfo(characterName, info);
}

void GuildGUI::ShowGuildOffice() {
    if (listener) office.Show();
    Refresh();
}

void GuildGUI::ToggleGuildInfo() {
    if (HasGuild()) infoWindow.Toggle();
    else ShowMessage(L"Guild_OpenGuildPopup_Error");
    Refresh();
}

void GuildGUI::CloseWindows() {
    createWindow.Hide();
    infoWindow.Hide();
    gradeWindow.Hide();
    office.Hide();
}

// Hidden windows are passed over, so whoever shows one calls this after showing it.
void GuildGUI::Refresh() {
    if (office.IsVisible()) office.Refresh();
    if (infoWindow.IsVisible()) infoWindow.Refresh();
}

void GuildGUI::RequestGuildMark(int guildId) {
    // The insertion succeeds only for a new id, so asking twice for guild 7 downloads once in a
    // stage. RenewGuildMark goes past this set.
    if (requestedMarks.insert(guildId).second) downloader.DownloadGuildMark(guildId);
}

std::wstring GuildGUI::GetGuildMarkFile(int guildId) const {
    std::wstring path = Community::GuildMarkPath(guildId);
    return FileIO::Exists(path) ? path : L"";
}

std::wstring GuildGUI::GetGuildMarkImage(int guildId) const {
    const std::wstring file = GetGuildMarkFile(guildId);
    if (file.empty()) return file;
    // The image manager throws for an unknown name, so the image is defined before its size is
    // read.
    const std::wstring image = DefineImage(file);
    const auto size = CEGUI::ImageManager::getSingleton().get(MirvoCEGUI::ToCegui(image)).getRenderedSize();
    return size == CEGUI::Sizef(1, 1) ? L"" : image; // which stands for one that can't be read
}

std::wstring GuildGUI::GetOwnMark() const {
    std::wstring mark = HasGuild() ? GetGuildMarkImage(guild.info.GuildId) : L"";
    return mark.empty() ? L"Mirvo/glyph-guild" : mark;
}

void GuildGUI::Downloaded(int guildId) {
    // The image is renewed before the windows redraw and the listeners of markChanged are told, as
    // both may show it.
    RenewImage(GetGuildMarkFile(guildId));
    Refresh();
    markChanged(guildId);
}

}

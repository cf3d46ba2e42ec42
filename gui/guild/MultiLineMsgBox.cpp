#include "gui/guild/MultiLineMsgBox.h"

#include "base/cryption/Encrypt.h"
#include "displaydata/DHtmlPopup.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "gui/guild/GuildGUI.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using StringUtil::ToNarrow;

MultiLineMsgBox::MultiLineMsgBox(GuildGUI& gui)
    : Dialog(L"MultiLineMsgBox",
          {{L"/OKButton", On::Click, [this] { Confirm(); }}, {L"", On::Accept, [this] { Confirm(); }},
              {L"/CancelButton", On::Click, [this] { Hide(); }},
              {L"/GuildMarkUploadButton", On::Click, [this] { UploadMark(); }}}),
      gui(gui) {
    input.SetMaxLength(100);
}

void MultiLineMsgBox::Open() {
    input.SetText(gui.guild.info.Message);
    ShowModal();
    input.SelectText();
}

void MultiLineMsgBox::Confirm() {
    Hide();
    gui.guild.info.Message = GetOneLine(input);
    gui.guild.changed();
    gui.listener->ChangeGuildMessage(gui.guild.info.Message);
}

// The address holds the password: it is never logged.
void MultiLineMsgBox::UploadMark() {
    Hide();
    if (!gui.IsGuildMaster()) return ShowMessage(L"Guild_GuildMarkUpload_Failed_NotMaster");
    if (gui.GetGuildLevel() < 2) return ShowMessage(L"Guild_GuildMarkUpload_Failed_LowLevel");
    const Session& session = GUIManager::Instance().GetSession();
    std::wstring page = Setting(L"web", L"guildPage", L"");
    std::wstring query =
        Cryption::Encrypt(Format("accountname=%s&passwd=%s&servercode=%d&charactername=%s&userip=", session.account,
                              session.passwordDigest, session.serverCode, ToNarrow(session.hero.name)),
            ToNarrow(Setting(L"web", L"queryKey", L"")));
    if (page.empty() || query.empty() || !DHtmlPopup::OpenHTMLPopup(ToNarrow(page + L"guild.asp?" + query)))
        ShowMessage(L"Guild_GuildMarkUpload_Failed_NoPage");
}

}

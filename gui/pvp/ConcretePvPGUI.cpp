#include "gui/pvp/ConcretePvPGUI.h"

#include "gui/core/Ask.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

static MirvoCEGUI::MessageBoxManager& GetBoxes() { return MirvoCEGUI::MirvoCEGUIInstance().GetMessageBoxManager(); }

std::unique_ptr<IPvPGUI> CreatePvPGUI(Framework::System&, IPvPGUI::IEventListener& listener) {
    return std::make_unique<ConcretePvPGUI>(listener);
}

ConcretePvPGUI::~ConcretePvPGUI() {
    if (notice) GetBoxes().Hide(notice); // its answer needs the listener
}

void ConcretePvPGUI::Show() {
    notice = GetBoxes().Show({.text = Locale::LocalizeText(L"$UI.PvP.Label.NotOpenYet$"),
        .answers = {{.act = [this] { listener.ReturnToCharacterSelect(); }}}});
}

void ConcretePvPGUI::Hide() { GetBoxes().Hide(std::exchange(notice, 0)); }

void ConcretePvPGUI::ShowMessageBox(const std::wstring& text) { Ask(Locale::LocalizeText(text)); }

void ConcretePvPGUI::ShowTimerMessageBox(const std::wstring& text, float seconds) {
    HideTimerMessageBox();
    timerMessageBox = GetBoxes().Show({.text = Locale::LocalizeText(text), .seconds = seconds});
}

void ConcretePvPGUI::HideTimerMessageBox() { GetBoxes().Hide(std::exchange(timerMessageBox, 0)); }

}

#include "gui/core/Ask.h"

#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

static int Show(MirvoCEGUI::MessageBox box) {
    return MirvoCEGUI::MirvoCEGUIInstance().GetMessageBoxManager().Show(std::move(box));
}

std::wstring Message(const std::wstring& name, Locale::Parameters::Values values) {
    return Locale::LocalizeText(L"$UI.Global.MessageBox." + name + L'$', std::move(values));
}

MirvoCEGUI::MessageBox::Answer Cancel(std::function<void()> act) {
    return {Locale::LocalizeText(L"$UI.MsgBoxButton.Cancel$"), std::move(act)};
}

int Ask(const std::wstring& text, std::function<void()> yes, std::function<void()> no) {
    if (!yes) return Show({.text = text});
    return Show({.text = text, .answers = {Cancel(std::move(no)), {.act = std::move(yes)}}});
}

int AskText(const std::wstring& text, size_t maxLength, std::function<void(const std::wstring&)> answer) {
    return Show({.text = text, .answers = {Cancel(), {}}, .maxLength = maxLength, .typed = std::move(answer)});
}

}

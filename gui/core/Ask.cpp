/*
 * Builds message boxes with localized texts and shows them. Question, TextQuestion and
 * NameQuestion only put a box together, while Ask and AskText hand it to Boxes and return its
 * number. ShowMessage goes another way, through the GUI manager's single box.
 */
#include "gui/core/Ask.h"

#include "base/Trim.h"
#include "community/PartyRecords.h"
#include "gui/core/GUIManager.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using MirvoCEGUI::MessageBox;

MirvoCEGUI::MessageBoxManager& Boxes() { return MirvoCEGUI::MirvoCEGUIInstance().GetMessageBoxManager(); }

std::wstring Message(const std::wstring& name, Locale::Parameters::Values values) {
    return Locale::LocalizeText(L"$UI.Global.MessageBox." + name + L'$', std::move(values));
}

MessageBox::Answer Cancel(std::function<void()> act) {
    return {Locale::LocalizeText(L"$UI.MsgBoxButton.Cancel$"), std::move(act)};
}

MessageBox Question(const std::wstring& text, std::function<void()> yes, std::function<void()> no) {
    // Cancel comes first and the accepting answer second, here and in TextQuestion; the accepting
    // one is given no text of its own.
    return {.text = text, .answers = {Cancel(std::move(no)), {.act = std::move(yes)}}};
}

MessageBox TextQuestion(const std::wstring& text, size_t maxLength, std::function<void(const std::wstring&)> answer) {
    return {.text = text, .answers = {Cancel(), {}}, .maxLength = maxLength, .typed = std::move(answer)};
}

MessageBox NameQuestion(const std::wstring& text, std::function<void(const std::wstring&)> answer) {
    // Takes the name by value, so that Trim works on a copy before the caller's function sees it.
    return TextQuestion(text, Community::MaxNameLength, [answer = std::move(answer)](std::wstring name) {
        Trim(name);
        answer(name);
    });
}

int Ask(const std::wstring& text, std::function<void()> yes, std::function<void()> no) {
    // Without yes there is nothing to refuse, so no is dropped as well and never runs.
    return Boxes().Show(yes ? Question(text, std::move(yes), std::move(no)) : MessageBox{.text = text});
}

int AskText(const std::wstring& text, size_t maxLength, std::function<void(const std::wstring&)> answer) {
    return Boxes().Show(TextQuestion(text, maxLength, std::move(answer)));
}

void ShowMessage(const std::wstring& name, const Locale::Parameters::Values& values) {
    GUIManager::Instance().ShowMsgBox({.text = Message(name, values)});
}

}

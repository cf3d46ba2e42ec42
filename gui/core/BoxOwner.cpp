/*
 * Shows message boxes that belong to an object and closes them with it. Both forms of Ask and
 * ShowMessage end in the first Ask, which enters the owner that CloseQuestions later searches for.
 * The free functions below build boxes without an owner.
 */
#include "gui/core/BoxOwner.h"

#include "base/Trim.h"
#include "community/PartyRecords.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using MirvoCEGUI::MessageBox;

int BoxOwner::Ask(MessageBox box) {
    // Replaces any owner that the caller has set. The box keeps this address, so the destructor
    // must close the boxes before it becomes invalid.
    box.owner = this;
    return Boxes().Show(std::move(box));
}

int BoxOwner::Ask(const std::wstring& text, std::function<void()> yes, std::function<void()> no) {
    return Ask(Question(text, std::move(yes), std::move(no)));
}

void BoxOwner::ShowMessage(const std::wstring& name, const Locale::Parameters::Values& values) {
    // Marked replaceable so that the next notice can take its place instead of piling up.
    Ask({.text = Message(name, values), .replaceable = true});
}

void BoxOwner::CloseQuestions() { Boxes().HideOwned(this); }

MirvoCEGUI::MessageBoxManager& Boxes() { return MirvoCEGUI::MirvoCEGUIInstance().GetMessageBoxManager(); }

std::wstring Message(const std::wstring& name, Locale::Parameters::Values values) {
    return Locale::LocalizeText(L"$UI.Global.MessageBox." + name + L'$', std::move(values));
}

MessageBox::Answer Cancel(std::function<void()> act) {
    return {Locale::LocalizeText(L"$UI.MsgBoxButton.Cancel$"), std::move(act)};
}

MessageBox Question(const std::wstring& text, std::function<void()> yes, std::function<void()> no) {
    return {.text = text, .answers = {Cancel(std::move(no)), {.act = std::move(yes)}}};
}

MessageBox TextQuestion(const std::wstring& text, size_t maxLength, std::function<void(const std::wstring&)> answer) {
    return {.text = text, .answers = {Cancel(), {}}, .maxLength = maxLength, .typed = std::move(answer)};
}

MessageBox NameQuestion(const std::wstring& text, std::function<void(const std::wstring&)> answer) {
    // The caller's function moves into the box's own, since it runs long after this call has
    // returned.
    return TextQuestion(text, Community::MaxNameLength, [answer = std::move(answer)](std::wstring name) {
        Trim(name);
        answer(name);
    });
}

}

#pragma once

#include "runtime/locale/Locale.h"
#include "visuals/mirvocegui/MessageBoxManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The base of who shows boxes over all other windows. They close unanswered when it ends, and when the screen darkens.
// What the player must read in any case has no owner: Boxes().Show.
class BoxOwner {
public:
    // Gives the box's number in Boxes.
    int Ask(MirvoCEGUI::MessageBox box);
    int Ask(const std::wstring& text, std::function<void()> yes, std::function<void()> no = {});

    // The text "UI.Global.MessageBox.<name>", until the next such notice.
    void ShowMessage(const std::wstring& name, const Locale::Parameters::Values& values = {});

    void CloseQuestions();

protected:
    ~BoxOwner() { CloseQuestions(); }
};

MirvoCEGUI::MessageBoxManager& Boxes();

// The text "UI.Global.MessageBox.<name>", with values for the names in it.
std::wstring Message(const std::wstring& name, Locale::Parameters::Values values = {});

// For who adds more to it, as a title or a time.
MirvoCEGUI::MessageBox Question(const std::wstring& text, std::function<void()> yes, std::function<void()> no = {});

// Lets the player type at most this many units.
MirvoCEGUI::MessageBox TextQuestion(
    const std::wstring& text, size_t maxLength, std::function<void(const std::wstring& typed)> answer);

// For somebody's name, which comes without the blanks around it.
MirvoCEGUI::MessageBox NameQuestion(const std::wstring& text, std::function<void(const std::wstring& name)> answer);

// The button that only goes back.
MirvoCEGUI::MessageBox::Answer Cancel(std::function<void()> act = {});

}

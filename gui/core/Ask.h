#pragma once

#include "runtime/locale/Locale.h"
#include "visuals/mirvocegui/MessageBoxManager.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

MirvoCEGUI::MessageBoxManager& Boxes();

// The text "UI.Global.MessageBox.<name>", with values for the names in it.
std::wstring Message(const std::wstring& name, Locale::Parameters::Values values = {});

// Shows that text in the GUI manager's one box, in the place of the last.
void ShowMessage(const std::wstring& name, const Locale::Parameters::Values& values = {});

// Shows a text over all other windows and returns the box's number in Boxes. Without commands it has one button, which
// closes it; with one the player may refuse. For other answers see MessageBox. A Dialog asks through its own members.
int Ask(const std::wstring& text, std::function<void()> yes = {}, std::function<void()> no = {});

// Lets the player type at most this many units.
int AskText(const std::wstring& text, size_t maxLength, std::function<void(const std::wstring& typed)> answer);

// The boxes of these two, for who adds a title, a time or an owner before he shows them.
MirvoCEGUI::MessageBox Question(const std::wstring& text, std::function<void()> yes, std::function<void()> no = {});
MirvoCEGUI::MessageBox TextQuestion(
    const std::wstring& text, size_t maxLength, std::function<void(const std::wstring& typed)> answer);

// For somebody's name, which comes without the blanks around it.
MirvoCEGUI::MessageBox NameQuestion(const std::wstring& text, std::function<void(const std::wstring& name)> answer);

// The button that only goes back.
MirvoCEGUI::MessageBox::Answer Cancel(std::function<void()> act = {});

}

/*
 * Forms the full text keys, has Locale translate them, and sends boxes, chat lines, scene messages
 * and sounds out as signals. SystemMessage and ServerMessage take finished text and translate
 * nothing.
 */
#include "gui/clientlogic/Notices.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

std::wstring SystemChatText(const std::wstring& key, Locale::Parameters::Values values) {
    return Locale::LocalizeText(L"$UI.Global.SystemChat." + key + L'$', std::move(values));
}

std::wstring LabelText(const std::wstring& key, Locale::Parameters::Values values) {
    return Locale::LocalizeText(L"$UI.Global.Label." + key + L'$', std::move(values));
}

void Notices::Box(const std::wstring& key, Locale::Parameters::Values values) {
    box(Locale::LocalizeText(L"$UI.Global.MessageBox." + key + L'$', std::move(values)));
}

void Notices::SystemMessage(const std::wstring& text) {
    Chat(Constants::SystemInfoChat, text);
    message(1, text);
    sound(L"SystemMessage");
}

// Without sound, the chat line and the scene message of kind 0 still go out.
void Notices::ServerMessage(const std::wstring& text, bool withSound) {
    Chat(Constants::SystemChat, text);
    message(0, text);
    if (withSound) sound(L"ServerMessage");
}

}

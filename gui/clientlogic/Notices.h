#pragma once

#include "base/Signal.h"
#include "runtime/locale/Locale.h"
#include "session/ChatLine.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// The texts "UI.Global.SystemChat.<key>" and "UI.Global.Label.<key>".
std::wstring SystemChatText(const std::wstring& key, Locale::Parameters::Values values = {});
std::wstring LabelText(const std::wstring& key, Locale::Parameters::Values values = {});

// The boxes, chat lines and sounds that rules ask for. Texts are shown as they are: translate before, join names after.
class Notices {
public:
    using Line = ChatLine;

    // The text "UI.Global.MessageBox.<key>" in the one box of the stage.
    void Box(const std::wstring& key, Locale::Parameters::Values values = {});

    void Chat(Constants::ChatTypes type, const std::wstring& text, const std::wstring& font = {}) {
        line({type, text, font});
    }

    // A line of information in the chat only.
    void Info(const std::wstring& text, const std::wstring& font = L"Default2") {
        Chat(Constants::SystemInfoChat, text, font);
    }

    // In the chat and over the scene, with their sounds.
    void SystemMessage(const std::wstring& text);
    void ServerMessage(const std::wstring& text, bool withSound = true);

    Signal<const std::wstring&> box;
    Signal<const Line&> line;
    Signal<int, const std::wstring&> message; // over the scene, by kind: 0 the server's, 1 the system's
    Signal<const std::wstring&> sound;        // by its name in "UISound"
};

}

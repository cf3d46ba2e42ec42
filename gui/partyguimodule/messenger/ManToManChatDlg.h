#pragma once

#include "gui/partyguimodule/CommunityChat.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// A chat with one other player. Closing it keeps what was said.
class ManToManChatDlg : public Dialog {
public:
    using Text = const std::wstring&;

    // What can't be sent stays in its field.
    ManToManChatDlg(Text ownName, Text partner, std::function<bool(Text)> send, std::function<void()> goToNext);

    void AddChat(Text sender, Text text);
    bool HasKeyboard() const { return chat.input.HasFocus(); }

private:
    const std::wstring ownName;
    CommunityChat chat;
};

}

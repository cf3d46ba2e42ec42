/*
 * Runs a chat window with one partner, leaving the sending to a function given by its owner. Typed
 * text appears as a line only after that function reports success, while the partner's lines come
 * in through AddChat.
 */
#include "gui/partyguimodule/messenger/ManToManChatDlg.h"

#include "runtime/locale/Locale.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

ManToManChatDlg::ManToManChatDlg(
    Text ownName, Text partner, std::function<bool(Text)> send, std::function<void()> goToNext)
    : Dialog(L"ManToManChat"), ownName(ownName),
      chat(GetRoot(), GetRoot(), {248, 248}, GetScreen().GetSize(), [this, send](Text typed) {
          // Text made only of spaces is ignored.
          if (typed.find_first_not_of(L' ') == typed.npos) return;
          // The member is named through this because the constructor's parameter of the same name
          // hides it and isn't captured.
          if (send(typed)) return AddChat(this->ownName, typed);
          chat.lines.AddLine({Constants::SystemChat, LocalizeText(L"$UI.Global.SystemChat.ChattingMessage_Unsent$")});
          // Puts the unsent text back with the caret at its end, ready for another try.
          chat.input.SetText(typed);
          chat.input.MoveCaretToEnd();
      }) {
    GetRoot().SetText(LocalizeText(L"$UI.Community.Label.ChattingBoxTitle_User$") + partner);
    chat.lines.AddLine({Constants::SystemChat, LocalizeText(L"$UI.Global.SystemChat.ManToManChat_CreatedMessage$")});
    chat.input.Bind(On::Tab, goToNext);
}

void ManToManChatDlg::AddChat(Text sender, Text text) {
    chat.lines.AddLine(
        {Constants::NormalChat, sender + L':' + text, sender == ownName ? L"LocalPlayerChat" : L"Default"});
}

}

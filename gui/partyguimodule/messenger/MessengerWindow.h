/*
 * Declares the friend list window, which reads its data from the messenger that owns it.
 */
#pragma once

#include "community/FriendList.h"
#include "gui/core/Dialog.h"
#include "gui/core/RowList.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// Declared only by name, because the messenger's header includes this one for its window member.
class KeskMessenger;

// The friends, and who of them is online.
class MessengerWindow : public Dialog {
public:
    MessengerWindow(KeskMessenger& messenger, View parent);
    void ShowFriends();

private:
    void AskName(const wchar_t* title, const wchar_t* question, std::function<void(const std::wstring&)> take);
    void AskFriend();
    void AskChatPartner();
    void ShowOptions(const std::wstring& name);

    KeskMessenger& messenger;
    RowList<std::wstring> rows;
};

}

/*
 * Displays the friend list and turns clicks into actions of KeskMessenger and its FriendList. The
 * window keeps no friends of its own: ShowFriends reads them from the list each time, so it must
 * run again whenever the list changes. Names that aren't picked from a row are asked for in a
 * question box, whose answer goes on to the messenger.
 */
#include "gui/partyguimodule/messenger/MessengerWindow.h"

#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "gui/core/PartyLabels.h"
#include "gui/partyguimodule/messenger/KeskMessenger.h"
#include "net/protocol/Constants.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Community::FriendInfo, Community::FriendList, Locale::LocalizeText;

// The messenger is held by reference and owns this window, so it outlives the handlers.
MessengerWindow::MessengerWindow(KeskMessenger& messenger, View parent)
    : Dialog(L"MirvoMessenger",
          {{L"/Invite.Button", On::Click, [this] { AskFriend(); }},
              {L"/ManToManChat.Button", On::Click, [this] { AskChatPartner(); }},
              {L"/Name.Button", On::Click, [&] { messenger.list.Sort(FriendList::ByName); }},
              {L"/Class.Button", On::Click, [&] { messenger.list.Sort(FriendList::ByClass); }},
              {L"/Level.Button", On::Click, [&] { messenger.list.Sort(FriendList::ByLevel); }},
              {L"/Login.Button", On::Click, [&] { messenger.list.Sort(FriendList::ByState); }}},
          parent),
      messenger(messenger), rows(At(L"/FriendList.TListBox"), L"FriendRow.layout",
                                {{L"", On::Click,
                                     [&](const std::wstring& name) {
                                         // A click opens a chat only with a friend who is online;
                                         // for the others it does nothing.
                                         if (messenger.list.Find(name)->online) messenger.OpenChat(name);
                                     }},
                                    {L"", On::RightClick, [this](const std::wstring& name) { ShowOptions(name); }}}) {}

void MessengerWindow::ShowFriends() {
    rows.Show(messenger.list.friends, &FriendInfo::name, [](View row, const FriendInfo& listed) {
        // The online flag goes to the row as a whole as well as into its state text. A level of 0
        // leaves the level cell empty.
        FillPresenceRow(row, listed.online,
            {{L"/Name", listed.name}, {L"/Class", GetClassLabel(listed.classType)},
                {L"/Level", listed.level ? std::to_wstring(listed.level) : L""},
                {L"/State", GetOnlineLabel(listed.online)}});
    });
}

// Both texts are locale keys and are translated here. The function take receives the name that was
// entered.
void MessengerWindow::AskName(
    const wchar_t* title, const wchar_t* question, std::function<void(const std::wstring&)> take) {
    auto box = NameQuestion(LocalizeText(question), std::move(take));
    box.title = LocalizeText(title);
    Ask(std::move(box));
}

void MessengerWindow::AskFriend() {
    AskName(L"$UI.Global.Label.AddFriend_Label$", L"$UI.Global.InputMessageBox.Messenger_AddFriend$",
        [this](const std::wstring& name) { messenger.AddFriend(name); });
}

// Uses the selected friend if there is one, and otherwise asks for a name.
void MessengerWindow::AskChatPartner() {
    if (auto chosen = rows.GetSelected()) {
        rows.Unselect(); // the next click asks for a name instead
        return messenger.OpenChat(*chosen);
    }
    AskName(L"$UI.Global.Label.ManToManChat_Label$", L"$UI.Global.InputMessageBox.Messenger_ManToManChat$",
        [this](const std::wstring& name) {
            // A blocked player gets a message instead of a chat, and an empty name does nothing.
            if (messenger.IsBlocked(name)) ShowMessage(L"Community_Failed_AddFriend_BlockedPlayer");
            else if (!name.empty()) messenger.OpenChat(name);
        });
}

void MessengerWindow::ShowOptions(const std::wstring& name) {
    // Marks the friend that the menu is about. The selection also counts for the chat button,
    // which would then open a chat with this friend.
    rows.Select(name);
    Math::Vector2 mouse = GetMousePosition();
    GUIManager::Instance().ShowContextMenu(name,
        {{LocalizeText(L"$UI.Global.Button.ManToManChat_Label$"), [this, name] { messenger.OpenChat(name); }},
            {LocalizeText(L"$UI.Global.Button.WhisperChat_Label$"), [this, name] { messenger.startWhisper(name); }},
            {LocalizeText(L"$UI.Global.Button.RemoveFriend_Label$"),
                [this, name] { messenger.list.RemoveFriend(name); }}},
        mouse.x, mouse.y);
}

}

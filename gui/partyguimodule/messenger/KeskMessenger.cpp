/*
 * Joins the friend list, its window and the one-to-one chats behind the ICommunityRelay interface.
 * Signals from the list redraw the window, show messages or close everything. Chats are kept in a
 * map by partner and stay there when hidden, so their text survives until CloseAll.
 */
#include "gui/partyguimodule/messenger/KeskMessenger.h"

#include "base/Find.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/Community.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

KeskMessenger::KeskMessenger(Community::FriendList& list, CommunityModule& community)
    : list(list), community(community) {
    // Creates the window before the signals are connected, since their handlers use it unchecked.
    SetInStage(false);
    heard = {list.changed.Connect([this] { window->ShowFriends(); }), list.wasReset.Connect([this] { CloseAll(); }),
        list.systemLine.Connect([this](Text line) { systemLine(line); }),
        list.refused.Connect([this](Text key) { window->ShowMessage(key); })};
}

void KeskMessenger::SetInStage(bool inStage) {
    // Replaces the window with a new one under the other parent, so the friends must be filled in
    // again. The chats are not touched.
    window.emplace(*this, inStage ? GetStageWindows() : GetScreen());
    window->GetRoot().SetProperty(L"AlwaysOnTop", inStage ? L"false" : L"true");
    window->ShowFriends();
}

void KeskMessenger::WatchFriends() {
    list.Request();
    list.AnnounceOnline();
}

void KeskMessenger::ShowMessenger() {
    list.Request();
    window->Show();
}

void KeskMessenger::CloseAll() {
    window->Hide();
    window->CloseQuestions();
    chats.clear();
}

void KeskMessenger::OpenChat(Text name) {
    // The name is captured by copy, because the chat outlives this call. Only a message that was
    // sent is reported through wrote.
    auto send = [this, name](Text text) {
        const bool isSent = community.SendPrivate(name, text);
        if (isSent) wrote(name, text);
        return isSent;
    };
    auto goToNext = [this, name] {
        // Tab moves to the next visible chat in the map's order. With A, B hidden and C, it goes
        // from A to C, and from C it releases the keyboard.
        if (!FocusChat(chats.upper_bound(name))) ReleaseKeyboard();
    };
    // An existing chat is reused with its text and position. The size already counts a new one, so
    // the first opens at 530, 30 and the second at 550, 50.
    auto [chat, isNew] = chats.try_emplace(name, community.user.name, name, send, goToNext);
    float step = 20 * float(chats.size());
    if (isNew) chat->second.GetRoot().PlaceOnScreen({510 + step, 10 + step});
    chat->second.Show();
    chat->second.TakeKeyboard();
}

bool KeskMessenger::IsChatOpen(Text name) const {
    const ManToManChatDlg* chat = Find(chats, name);
    return chat && chat->IsVisible();
}

void KeskMessenger::AddChatLine(Text name, Text text) {
    // A hidden chat still collects lines; without a chat for this partner the line is dropped.
    if (ManToManChatDlg* chat = Find(chats, name)) chat->AddChat(name, text);
}

bool KeskMessenger::HasKeyboardFocus() const {
    return std::ranges::any_of(std::views::values(chats), &ManToManChatDlg::HasKeyboard);
}

bool KeskMessenger::FocusChat(Chats::iterator first) {
    auto open = std::find_if(first, chats.end(), [](const auto& chat) { return chat.second.IsVisible(); });
    if (open != chats.end()) open->second.TakeKeyboard();
    return open != chats.end();
}

bool KeskMessenger::ReleaseKeyboardFocus() {
    if (HasKeyboardFocus()) ReleaseKeyboard();
    return !chats.empty();
}

}

#pragma once

#include "gui/core/Community.h"
#include "gui/partyguimodule/messenger/ManToManChatDlg.h"
#include "gui/partyguimodule/messenger/MessengerWindow.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Community::CommunityModule;

// The friend list with its window, and the one-to-one chats.
class KeskMessenger : public ICommunityRelay {
public:
    KeskMessenger(Community::FriendList& list, CommunityModule& community);

    void WatchFriends() override;
    void ResetFriendWatch() override { list.ResetAnnounced(); }
    void ResetMessenger() override { list.Reset(); }
    void NotifyLevel(uint16_t level) override { list.NotifyLevel(level); }

    void AddFriend(Text name) override { list.AddFriend(name); }
    bool IsBlocked(Text name) const override { return list.IsBlocked(name); }
    bool Block(Text name) override { return list.Block(name); }
    bool Unblock(Text name) override { return list.Unblock(name); }
    std::vector<std::wstring> GetBlockedList() const override { return list.blocked; }

    void ShowMessenger() override;
    void HideMessenger() override { window->Hide(); }
    bool IsMessengerVisible() const override { return window->IsVisible(); }

    void OpenChat(Text name) override;
    bool IsChatOpen(Text name) const override;
    void AddChatLine(Text name, Text text) override;
    bool HasKeyboardFocus() const override;
    bool TakeKeyboardFocus() override { return FocusChat(chats.begin()); }
    bool ReleaseKeyboardFocus() override;

    // In a stage the friend list takes turns with its windows; elsewhere it lies over all.
    void SetInStage(bool inStage);

    Community::FriendList& list;

private:
    using Chats = std::map<std::wstring, ManToManChatDlg, StringUtil::NameOrder>; // by partner

    // That one, or the next that is open.
    bool FocusChat(Chats::iterator first);
    void CloseAll();

    CommunityModule& community;
    std::optional<MessengerWindow> window; // there is always one
    Chats chats;
    Serving<ICommunityRelay> serving{*this};
    std::vector<std::shared_ptr<void>> heard;
};

}

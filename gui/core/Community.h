#pragma once

#include "net/protocol/PlayerRecords.h"

// What the screens ask of the community windows, which hand themselves to the GUI manager. Without them nothing
// happens.
namespace Kesk::Vorxen::VorxenUIForCEGUI {

class ICommunityRelay {
public:
    virtual ~ICommunityRelay() = default;
    virtual void SetCharacterName(const std::wstring& /*name*/) {}
    virtual void WatchFriends() {}
    virtual void ResetFriendWatch() {}
    virtual void ResetMessenger() {}
    virtual void AddFriend(const std::wstring& /*name*/, const std::wstring& /*message*/) {}
    virtual void ShowMessenger() {}
    virtual void HideMessenger() {}
    virtual bool IsMessengerVisible() const { return false; }
    virtual bool HasKeyboardFocus() const { return false; }
    virtual bool TakeKeyboardFocus() { return false; }
    virtual bool ReleaseKeyboardFocus() { return false; }
};

class IPartyGUI {
public:
    virtual ~IPartyGUI() = default;
    virtual void SetServer(const std::wstring& /*host*/, int /*port*/) {}
    virtual void SetCharacter(const TeamMember&) {}
};

class IGuildGUI {
public:
    virtual ~IGuildGUI() = default;
    virtual void SetGuildServer(uint8_t /*serverCode*/) {}
    virtual void DisconnectGuildChat() {}
    virtual void Reset() {}
};

}

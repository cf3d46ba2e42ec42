#pragma once

#include "base/Signal.h"
#include "community/PartyRecords.h"
#include "net/protocol/PlayerRecords.h"

// What the screens ask of the community windows, and what they hear of them.
namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The messenger: friends, blocked players and one-to-one chats.
class ICommunityRelay {
public:
    using Text = const std::wstring&;

    virtual ~ICommunityRelay() = default;
    virtual void WatchFriends() {}     // fetches the lists and tells the friends that the player is here, once
    virtual void ResetFriendWatch() {} // unused by the game
    virtual void ResetMessenger() {}
    virtual void NotifyLevel(uint16_t /*level*/) {}

    virtual void AddFriend(Text /*name*/) {}
    virtual bool IsBlocked(Text /*name*/) const { return false; }
    virtual bool Block(Text /*name*/) { return false; } // true when it was asked for; systemLine tells the outcome
    virtual bool Unblock(Text /*name*/) { return false; }
    virtual std::vector<std::wstring> GetBlockedList() const { return {}; }

    virtual void ShowMessenger() {}
    virtual void HideMessenger() {}
    virtual bool IsMessengerVisible() const { return false; }

    virtual void OpenChat(Text /*name*/) {}
    virtual bool IsChatOpen(Text /*name*/) const { return false; }
    virtual void AddChatLine(Text /*name*/, Text /*text*/) {}
    virtual bool HasKeyboardFocus() const { return false; }
    virtual bool TakeKeyboardFocus() { return false; }    // false without a chat window
    virtual bool ReleaseKeyboardFocus() { return false; } // unused by the game

    Signal<Text> systemLine;   // translated, for the chat
    Signal<Text> startWhisper; // the input line shall address this player
    Signal<Text, Text> wrote;  // to whom, and what, in a one-to-one chat
};

// Party rooms, and the connection that carries whispers.
class IPartyGUI {
public:
    using Text = const std::wstring&;

    virtual ~IPartyGUI() = default;
    virtual void SetServer(Text /*host*/, int /*port*/) {}
    virtual void SetCharacter(const TeamMember&) {}

    // False when it hasn't left: there is no chat server, or no room. The server is tried again.
    virtual bool SendPrivate(Text /*name*/, Text /*text*/) { return false; }
    virtual bool SendPrivateControl(Text /*name*/, const Community::ControlChatInfo&) { return false; }
    virtual bool SendRoomChat(Text /*text*/) { return false; } // comes back as roomChat

    // The whispers that came while no chat was open, or before it was known who is blocked, come as privateMessage.
    virtual void ReadWhispers() {}

    virtual void QueryUser(Text /*name*/) {}
    virtual void NotifyGuildLevelUp(Text /*name*/, int /*guildId*/, uint8_t /*level*/) {}

    virtual bool IsJoined() const { return false; }
    virtual bool IsMaster() const { return false; }
    virtual bool IsReady() const { return false; }
    virtual bool IsGameStartWaiting() const { return false; }
    virtual void Invite(Text /*name*/) {} // opens a room first if need be
    virtual void LeaveParty() {}
    virtual void ToggleListWindow() {}
    virtual void ShowRoomWindow(bool /*shown*/) {}
    virtual bool FocusRoomChat() { return false; }

    // The master's way into a stage: may he start, the stage selection opens or closes, he has chosen.
    virtual bool CanStartGame(bool /*showMessages*/) { return true; }
    virtual bool PrepareStart(bool /*choosing*/) { return false; }

    // False when no party room has a say: then the caller itself goes there.
    virtual bool SendGameStart(const StageLocation&) { return false; }

    // Both before a change of square, which the room outlasts.
    virtual void CancelReadyIfMember() {}
    virtual void SetKeepRoomOnStart() {}

    Signal<Text, Text> privateMessage, roomChat; // sender and text, forbidden words starred
    Signal<Text, const Community::ControlChatInfo&> privateControlMessage;
    Signal<Text> userAbsent;                 // whom the player has written to, or invited
    Signal<Text, bool> userSearched;         // the answer to QueryUser: name, online
    Signal<Text, int, uint8_t> guildLevelUp; // who says so, id and level
};

class IGuildGUI {
public:
    using Text = const std::wstring&;

    virtual ~IGuildGUI() = default;
    virtual void SetGuildServer(int /*serverCode*/) {}
    virtual void DisconnectGuildChat() {}
    virtual void Reset() {}

    virtual bool HasGuild() const { return false; }
    virtual bool IsGuildMaster() const { return false; }
    virtual bool CanInvite() const { return false; }
    virtual int GetGuildLevel() const { return 0; }
    virtual bool SendGuildChat(Text /*text*/) { return false; } // comes back as chatLine; false when it hasn't left
    virtual void ShowGuildOffice() {}

    // A guild's mark as the name of a picture for View::SetImage, and as a file; empty until it has come.
    virtual void RequestGuildMark(int /*guildId*/) {}
    virtual std::wstring GetGuildMarkImage(int /*guildId*/) const { return {}; }
    virtual std::wstring GetGuildMarkFile(int /*guildId*/) const { return {}; }

    Signal<Text, Text> chatLine; // sender and text; the guild's own notices have no sender
    Signal<int> markChanged;     // of the guild with this id
};

// Serves all screens as T while it lives, in place of the former server. Without one, T's empty functions do.
template <class T> class Serving {
public:
    explicit Serving(T& server) : former(std::exchange(current, &server)) {}
    ~Serving() { current = former; }
    Serving(const Serving&) = delete;

    static T& Get() { return *current; }

private:
    static inline T nobody;
    static inline T* current = &nobody;
    T* const former;
};

inline ICommunityRelay& GetMessenger() { return Serving<ICommunityRelay>::Get(); }
inline IPartyGUI& GetParty() { return Serving<IPartyGUI>::Get(); }
inline IGuildGUI& GetGuild() { return Serving<IGuildGUI>::Get(); }

}

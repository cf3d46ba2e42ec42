// What the player can do with another one, and the invitations that he gets in turn.
#include "base/Log.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "gui/pvp/ConcretePvPGUI.h"
#include "gui/pvp/Prompts.h"
#include "runtime/audio/IAudio.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText;

// The joined room is searched before the channel. The pointer leads into one of their lists and
// must not be kept across a change of them. It is null when neither knows the name.
const TeamMember* ConcretePvPGUI::FindUser(const std::wstring& name) const {
    const Room::Member* member = room.Find(name);
    return member ? &member->user : channel.FindUser(name);
}

void ConcretePvPGUI::ShowUserMenu(const std::wstring& name) {
    std::vector<ContextMenuItem> items;
    // Adds an entry only if the command makes sense now. The commands hold their own copy of the
    // name, since the menu outlives this call.
    auto offer = [&](bool possible, const std::wstring& key, std::function<void()> command) {
        if (possible) items.push_back({LocalizeText(L"$UI.PvP.Button.PvPContext_" + key + L'$'), std::move(command)});
    };
    // Only the owner may kick, only someone in his room, and not himself.
    offer(room.joined && room.IsOwner() && room.Find(name) && !IsLocalName(name), L"Kick", [=, this] { Kick(name); });
    offer(room.joined && !room.Find(name) && FindUser(name), L"Invite", [=, this] { Invite(name); });
    offer(FindUser(name), L"Info", [=, this] { ShowUserInfo(name); });
    offer(!IsLocalName(name), L"AddFriend", [=] { GetMessenger().AddFriend(name); });
    Math::Vector2 mouse = GetMousePosition();
    if (!items.empty()) GUIManager::Instance().ShowContextMenu(name, items, mouse.x, mouse.y);
}

// Checks again what the menu has checked, because the room may have changed while the menu was
// open.
void ConcretePvPGUI::Kick(const std::wstring& name) {
    if (!room.joined) ShowPvpError(L"Kick_NotInRoom");
    else if (!room.Find(name)) ShowPvpError(L"Kick_NotExistUser");
    else listener.Kick(name);
}

// The invitation itself is sent only from SendInvitation, once userSearched has told whether the
// user is online.
void ConcretePvPGUI::Invite(const std::wstring& name) {
    if (!room.joined) return ShowPvpError(L"Invite_NotInRoom");
    invitees.insert(name);
    GetParty().QueryUser(name);
}

void ConcretePvPGUI::SendInvitation(const std::wstring& name, bool online) {
    // Erasing tells in one step whether Invite had asked for this name, and forgets it. The player
    // may also have left the room since then, and there would be no room to invite to.
    if (!invitees.erase(name) || !room.joined) return;
    if (!online) return root.ShowMessage(L"Party_NotConnectedUser_Msg");
    // The room number travels as text, so room 12 goes out as "12", which ProcessControlChat at
    // the other end turns back into a number.
    if (GetParty().SendPrivateControl(name, {L"Invite", {std::to_wstring(room.info.Id)}}))
        ShowMessageBox(L"$UI.Pvp.MessageBox.SendInviteMessage$");
}

void ConcretePvPGUI::ShowUserInfo(const std::wstring& name) {
    if (const TeamMember* user = FindUser(name)) userInfo.ShowUser(*user, Find(channel.guildPlayers, name));
}

void ConcretePvPGUI::ProcessControlChat(const std::wstring& sender, const Community::ControlChatInfo& message) {
    if (message.command != L"Invite" || GetMessenger().IsBlocked(sender)) return;
    if (message.parameters.size() != 1)
        return Log(Level::Data, L"PvpGUI::ProcessControChat() - Invalid Parameter! [Command:%s/ParamSize:%d",
            message.command, message.parameters.size());
    if (room.joined) return Log(Level::Warning, L"TODO: You're Invited but already in room.");
    system.audio->PlayByName(L"Sounds/UI/Tutorial/Tutorial_QuestionMark.wav");
    // The sound is played for each invitation that gets this far, but a box already open keeps its
    // room and its sender.
    if (Boxes().IsShown(invitation)) return;

    uint32_t roomId = uint32_t(StringUtil::ToInt(message.parameters[0]));
    std::wstring text = LocalizeText(
        Format(L"$UI.PvP.MessageBox.Invited$\n$UI.PvP.Label.RoomNumber$: %d $UI.PvP.Label.InvitedByWhom$:", roomId));
    // The sender is added after the localization, so a name is not read as a text key. The room is
    // looked up only when the player agrees, as it may have closed by then.
    auto box = Question(text + sender, [this, roomId] {
        if (const PvpRoomInfo* info = roomList.GetRoomInfo(roomId)) roomList.Join(*info);
        else ShowPvpError(L"JoinRoom_NotExistRoom");
    });
    box.seconds = 10;
    invitation = root.Ask(box);
}

}

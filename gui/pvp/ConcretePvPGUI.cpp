/*
 * Drives the PvP lobby from calls of the listener's side and from the player's clicks. Calls about
 * users change the channel's records first and then redraw the tabs from them, while calls about
 * rooms go to the room list. The room that the player is in is only read here, through a reference
 * to the listener's own object, so that object must be up to date before TurnPage, RefreshRoom or
 * SetRoomStatus is called. TurnPage switches between the channel page and the room page by
 * room.joined.
 */
#include "gui/pvp/ConcretePvPGUI.h"

#include "Info/InfoDatabase.h"
#include "base/Log.h"
#include "base/fileio/DamagedFile.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/Community.h"
#include "gui/core/GUIManager.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Locale::LocalizeText, Net::Protocol::Pvp::FromServer::NoRoom;

std::unique_ptr<IPvPGUI> CreatePvPGUI(Framework::System& system, IPvPGUI::IEventListener& listener) {
    // The schemes come first because the constructor already builds the windows, as members of the
    // object.
    for (const wchar_t* scheme : {L"Ring", L"Pvp"}) MirvoCEGUI::LoadScheme(scheme);
    return std::make_unique<ConcretePvPGUI>(system, listener);
}

ConcretePvPGUI::ConcretePvPGUI(Framework::System& system, IEventListener& listener)
    : system(system), listener(listener),
      root(L"PvPRoot", {
                           {L"/Page/ExitButton", On::Click, [this] { Exit(); }},
                           {L"/Page/MessengerButton", On::Click, [] { GetMessenger().ShowMessenger(); }},
                           {L"/Page/SystemMenu", On::Click, [this] { systemMenu.ShowModal(); }},
                       }) {
    if (!root.GetRoot()) throw FileIO::DamagedFileException(L"ui2/Layouts/PvPRoot.layout"); // has the only way out
    // The channels are modal again.
    squareSelect.GetRoot().Bind(On::Hidden, [this] {
        // The square window also opens from the system menu, when the channels may not be visible.
        // Then there is nothing to make modal again.
        if (channelSelect.IsVisible()) channelSelect.ShowModal();
    });
    // By the time the body runs all member windows exist, which TurnPage needs. A virtual call
    // from a constructor runs this class's own version.
    TurnPage();
    Log(Level::Info, L"PvP GUI Created");
}

// Undoes what Exit does: the page comes back and the channel selection goes away. It also lets key
// commands through again after SetGameStarted has stopped them.
void ConcretePvPGUI::Show() {
    shown = true;
    GUIManager::Instance().HideLoading();
    root.Show();
    root.At(L"/Page").SetVisible(true);
    channelSelect.Hide();
    chat.Show();
    // The handlers hold this, and they are connected just as long as their entries in heard live.
    // Hide clears them, so invitations are neither received nor sent while the lobby is hidden.
    heard = {
        GetParty().privateControlMessage.Connect(
            [this](const auto& sender, const auto& message) { ProcessControlChat(sender, message); }),
        GetParty().userSearched.Connect([this](const auto& name, bool found) { SendInvitation(name, found); }),
    };
    Log(Level::Info, L"Show PvP");
}

// Hide may be called when the lobby is not on screen. Boxes are then left alone, since
// ShowMessageBox can put them over another layer.
void ConcretePvPGUI::Hide() {
    shown = false;
    heard.clear();
    if (root.IsVisible()) Boxes().HideAll();
    for (Dialog* window : std::initializer_list<Dialog*>{
             &channelSelect, &squareSelect, &systemMenu, &roomCreate, &userInfo, &chat, &root})
        window->Hide();
    Log(Level::Info, L"Hide PvP");
}

// Only the first word of the line counts as the command. Keys are ignored while shown is false,
// which covers a running game as well as a hidden lobby. Enter opens the chat only if the
// messenger is closed and the page is on screen, so not while the channels are being chosen.
void ConcretePvPGUI::ProcessKeyCommand(const std::wstring& line) {
    if (!shown) return;
    std::wstring command = StringUtil::Split(line, L' ').front();
    if (command == L"Snapshot")
        return chat.AddChatting({Constants::SystemChat, GUIManager::Instance().TakeScreenShotForChat()});
    bool hasMessenger = GetMessenger().IsMessengerVisible();
    if (command == L"Community" && hasMessenger) GetMessenger().HideMessenger();
    if (command == L"Enter" && !hasMessenger && base.IsOnScreen()) chat.Activate();
}

void ConcretePvPGUI::ShowMessageBox(const std::wstring& text) { Boxes().Show({.text = LocalizeText(text)}); }

// To be called after room.joined has changed, since everything here follows from it. When the
// player has joined, the room window replaces the list, the spectator and room tabs replace the
// room user tab, and the exit button offers to leave the room. Questions and dialogs of the page
// that is left are closed in both directions.
void ConcretePvPGUI::TurnPage() {
    Preview(0);
    spectators.ClearUsers();
    roomCreate.Hide();
    roomWindow.Hide();
    roomList.CloseQuestions();
    roomWindow.GetRoot().SetVisible(room.joined);
    roomList.GetRoot().SetVisible(!room.joined);
    if (room.joined) {
        // An invitation still open would let the player join a second room from inside this one.
        Boxes().Hide(invitation);
        roomUsers.RemoveTab();
        spectators.AddTab();
        roomInfo.SelectTab();
    } else {
        spectators.RemoveTab();
        roomInfo.RemoveTab();
        roomUsers.AddTab();
        channelUsers.SelectTab();
    }
    root.At(L"/Page/ExitButton")
        .SetText(LocalizeText(room.joined ? L"$UI.PvP.Button.LeaveRoom$" : L"$UI.PvP.Button.Channels$"));
    chat.ResetLines(room.joined);
    // Does nothing on the channel page, because RefreshRoom returns when no room is joined.
    RefreshRoom();
}

void ConcretePvPGUI::Exit() {
    if (room.joined) return listener.QuitRoom();
    root.At(L"/Page").SetVisible(false);
    channelSelect.Show();
    listener.LeaveChannel();
}

// Starts from nothing: users and guild records of the channel before are dropped, and the room
// list is emptied until SetRoomList brings the new one.
void ConcretePvPGUI::EnterChannel(const std::wstring& name) {
    channelSelect.Hide();
    GetMessenger().HideMessenger();
    channel = {};
    SetRoomList({}, {}, {});
    TurnPage();
    root.At(L"/Page").SetVisible(true);

    const auto* server = MirvoBase::DisplayDatabase::Instance().FindServerOrFirst(system.session->serverCode);
    // Only the first two parts of a dotted name are shown: "Low.3" and "Low.3.x" both give "Low
    // 3", while "Low" stays as it is.
    auto pieces = StringUtil::Split(name, L'.');
    std::wstring label = pieces.size() > 1 ? pieces[0] + L' ' + pieces[1] : name;
    // Without a server entry the whole label is "--/--", and the channel name is left out too.
    base.At(L"/Channel")
        .SetText(server ? LocalizeText(server->Name + L" $UI.PvP.Label.PvPBase_Server$ / ") + label : L"--/--");
}

// Replaces the rooms and the users who are in none. The preview is dropped because its room may
// not be in the new list.
void ConcretePvPGUI::SetRoomList(const std::vector<PvpRoomInfo>& rooms, const std::vector<TeamMember>& users,
    const std::vector<std::pair<uint32_t, uint32_t>>& counts) {
    roomList.SetRoomList(rooms, counts);
    channel.SetUsers(NoRoom, users);
    Preview(0);
}

// Zero means no room. The id is kept, so that later calls of ShowUsers fill the room tab with the
// same room.
void ConcretePvPGUI::Preview(uint32_t roomId) {
    previewRoom = roomId;
    ShowUsers();
}

// Fills the tabs anew from the channel's records, so those must be changed before this is called.
// The spectator tab is not among them: RefreshRoom fills it from the joined room.
void ConcretePvPGUI::ShowUsers() {
    channelUsers.SetUsers(channel.GetUsers(NoRoom));
    roomUsers.SetUsers(previewRoom ? channel.GetUsers(previewRoom) : std::vector<TeamMember>());
    ShowGuildMates();
}

// All guild mates in the channel, also those in rooms.
void ConcretePvPGUI::ShowGuildMates() {
    guildUsers.SetUsers(channel.GetGuildMates(listener.GetMyPlayerInfo().CharacterName));
}

void ConcretePvPGUI::RemoveRoom(uint32_t roomId) {
    roomList.RemoveRoom(roomId);
    if (roomId == previewRoom) Preview(0);
}

// The list takes the status of any room, but the rest concerns only the room that the player is
// in. IsPlaying reads the listener's room and not the status argument, so the listener has to
// update its room first.
void ConcretePvPGUI::SetRoomStatus(uint32_t roomId, uint32_t status) {
    roomList.SetRoomStatus(roomId, status);
    if (!room.joined || roomId != room.info.Id) return;
    if (!room.IsPlaying()) roomWindow.SetGameRunning(false); // also if the player missed the game's end
    RefreshRoom();
}

// The user is filed under NoRoom wherever he came from, so the second argument is not needed.
void ConcretePvPGUI::UserEntered(const TeamMember& user, uint32_t) {
    channel.AddUser(user, NoRoom);
    ShowUsers();
}

// NoRoom means that the user has left the channel, and his guild record goes with him. With any
// other room he only moves, and still counts among the guild mates. A name that is not listed is
// logged, and the tabs are redrawn all the same.
void ConcretePvPGUI::InformedUserLeaved(const std::wstring& name, uint32_t toRoom) {
    if (toRoom == NoRoom) {
        channel.guildPlayers.erase(name);
        if (!channel.RemoveUser(name))
            Log(Level::Data, L"PvpUserListTab::RemoveUser()- Not Exist User In [%s]Tab: %s ", channelUsers.title, name);
    } else if (!channel.MoveUser(name, toRoom))
        Log(Level::Data, L"PvpGUI::InformedUserLeaved() - Not Exist User in ChannelList : %s ", name);
    ShowUsers();
}

void ConcretePvPGUI::ShowQuickJoinFailed() {
    roomList.Ask({.text = LocalizeText(L"$UI.PvP.Label.PvP_CannotQuickJoin$"),
        .answers = {
            Cancel(), {LocalizeText(L"$UI.PvP.Label.PvP_CreateRoomHotKey$"), [this] { roomCreate.OpenForCreate(); }}}});
}

// The teams and the spectators are joined into one list: {a, b}, {c} and watching {d} give a, b,
// c, d. Only a player outside any room gets the preview and its tab, as a joined player's own room
// stays on screen.
void ConcretePvPGUI::ShowRoomInfo(
    const PvpRoomInfo& info, const Teams& teams, const std::vector<TeamMember>& watching) {
    roomList.UpdateRoom(info);
    std::vector<TeamMember> users;
    for (const auto& team : teams) users.insert(users.end(), team.begin(), team.end());
    users.insert(users.end(), watching.begin(), watching.end());
    channel.SetUsers(info.Id, users);
    if (!room.joined) {
        Preview(info.Id);
        roomUsers.SelectTab();
    } else RefreshRoom();
}

void ConcretePvPGUI::RefreshRoom() {
    if (!room.joined) return;
    // These come from the joined room and not from the channel's records, which know a user's room
    // but not his team.
    std::vector<TeamMember> watching;
    for (const Room::Member& member : room.GetTeam(Spectator)) watching.push_back(member.user);
    spectators.SetUsers(std::move(watching), room.info.Owner);
    roomInfo.SetRoomInfo(room.info);
    roomWindow.RefreshRoom();
}

void ConcretePvPGUI::ChangeRoomInfo(const PvpRoomInfo& info) {
    roomList.UpdateRoom(info);
    RefreshRoom();
}

// The windows stay up and the signals stay connected. Only key commands stop, until Show is called
// again.
void ConcretePvPGUI::SetGameStarted() {
    shown = false;
    ReleaseKeyboard();
    roomWindow.SetGameRunning(true);
}

void ConcretePvPGUI::AskRoomSpectatorIntrusion() {
    if (room.joined) roomWindow.AskIntrusiveJoin();
}

// Lines that come while the chat is hidden, or from a blocked name, are dropped and not kept for
// later.
void ConcretePvPGUI::Chat(const std::wstring& name, const std::wstring& text, uint32_t chatType) {
    if (chat.IsVisible() && !GetMessenger().IsBlocked(name)) chat.AddSpokenLine(name, text, int(chatType));
}

void ConcretePvPGUI::SetGuildPlayer(const GarnoGuildInfo& guild, const std::wstring& name) {
    GetGuild().RequestGuildMark(guild.GuildOid);
    // The record is kept by name, apart from the list of users, so it may arrive before or after
    // the user himself. A newer one replaces it.
    channel.guildPlayers[name] = guild;
    if (IsLocalName(name)) listener.RequestGuildMembers();
    ShowGuildMates();
}

}

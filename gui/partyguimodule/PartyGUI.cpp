#include "gui/partyguimodule/PartyGUI.h"

#include "community/RoomRules.h"
#include "displaydata/ForbiddenWords.h"
#include "gui/core/BoxOwner.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "runtime/config/Config.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

using Community::ControlChatInfo, Locale::LocalizeText, MirvoBase::ReplaceForbiddenWords;

PartyGUI::PartyGUI() : party(Net::ClientHolder::Instance().GetLobbyClient()) {
    party.community.SetServer(Setting(L"loginInfo", L"partyServerAddr", L"127.0.0.1"), 15557);
    heard = {
        party.changed.Connect([this] { ShowRoom(); }),
        party.entered.Connect([this] { ShowRoomWindow(true); }),
        party.notice.Connect([this](Text line) { roomWindow.AddChatLine(line, Constants::SystemChat); }),
        party.roomChat.Connect([this](Text sender, Text text) { RoomChat(sender, text); }),
        party.message.Connect([this](Text key, const auto& values) { ShowMessage(key, values); }),
        party.requestFailed.Connect([this] { previewWindow.Hide(); }),
        party.connected.Connect([this](bool success) {
            if (!listWindow.IsVisible()) return;
            if (success) party.community.RequestRoomList();
            else ShowMessage(L"Party_NotConnected_Server_Msg");
        }),
        party.roomsListed.Connect([this](const auto& rooms) {
            listWindow.SetRooms(rooms);
            ShowRoom(); // the server leaves it out while its master chooses the stage
        }),
        party.roomUser.Connect([this](const PlayerInfo& player) { previewWindow.AddPlayer(player); }),
        party.whispered.Connect([this](Text sender, Text text) { PrivateMessage(sender, text); }),
        party.friends.listed.Connect([this] { ReadWhispers(); }),
        party.userSearched.Connect([this](Text name, bool found) { userSearched(name, found); }),
        party.userAbsent.Connect([this](Text name) { userAbsent(name); }),
        party.guildLevelUp.Connect([this](Text name, int id, uint8_t level) { guildLevelUp(name, id, level); }),
    };
}

void PartyGUI::Update(float seconds) {
    previewWindow.Update(seconds);
    party.Update(seconds);
}

void PartyGUI::EnterStage(int gameType) {
    party.EnterStage(gameType);
    messenger.SetInStage(true);
    for (Dialog* window : std::exchange(leftOpen, {}))
        if (IsJoined()) window->Show();
    if (listWindow.IsVisible()) party.community.RequestRoomList();
}

void PartyGUI::LeaveStage() {
    for (Dialog* window : std::initializer_list<Dialog*>{&listWindow, &roomWindow})
        if (window->IsVisible()) leftOpen.push_back(window);
    CloseWindows();
    roomWindow.Hide();
    messenger.SetInStage(false);
    listWindow.CloseQuestions();
    party.LeaveStage();
}

void PartyGUI::CloseWindows() {
    listWindow.Hide();
    propertyWindow.Hide();
    previewWindow.Hide();
}

void PartyGUI::ToggleListWindow() {
    listWindow.Toggle();
    if (listWindow.IsVisible()) party.community.RequestRoomList();
}

void PartyGUI::ShowRoomWindow(bool shown) {
    if (!shown || !IsJoined()) return roomWindow.Hide();
    if (roomWindow.IsVisible()) return;
    roomWindow.ClearChat();
    roomWindow.Show();
}

bool PartyGUI::FocusRoomChat() {
    if (roomWindow.IsVisible()) roomWindow.TakeKeyboard();
    return roomWindow.IsVisible();
}

void PartyGUI::ShowRoom() {
    if (!IsJoined()) return roomWindow.Hide();
    const CommunityRoomInfo room = party.GetRoom();
    roomWindow.Fill(room, party.community.GetMembers(), party.GetPlayers(), party.GetLocalPlayer().state);
    listWindow.AddOrUpdateRoom(room);
}

void PartyGUI::RequestRoomInfo(const CommunityRoomInfo& room) {
    if (!previewWindow.IsVisible()) {
        if (party.community.RequestRoomInfo(room.channel)) previewWindow.ShowAt(GetMousePosition());
    } else if (int delay = previewWindow.GetRequestDelay(); delay >= 1 && delay <= 7)
        ShowMessage(L"Party_RequestInfo_Failed_DelayTime", {{L"Runtime.RequestPartyDelay", std::to_wstring(delay)}});
}

void PartyGUI::OpenCreateWindow() {
    if (IsJoined()) ShowMessage(L"Party_CreateParty_Failed_EnableParty");
    else if (!propertyWindow.IsVisible()) propertyWindow.Open(nullptr);
}

void PartyGUI::OpenChangeWindow() {
    if (IsMaster()) propertyWindow.Open(&party.community.GetRoom());
    else ShowMessage(L"Party_ModifyParty_Failed_NonMaster");
}

void PartyGUI::JoinRoom(const CommunityRoomInfo* room) {
    if (!party.CanJoin(room)) return;
    if (!room->locked) return party.community.Join(*room, L"");

    auto box = TextQuestion(LocalizeText(L"$UI.Global.InputMessageBox.Party_JoinFailed_NonInputPassword$"),
        Community::MaxPasswordLength, [this, channel = room->channel](Text password) {
            const CommunityRoomInfo* listed = listWindow.FindRoom(channel);
            if (password.empty()) ShowMessage(L"Party_JoinSecretParty_Error_NotInputPassword");
            else if (!listed) ShowMessage(L"Party_Join_Failed_ExsitNotParty");
            else party.community.Join(*listed, password);
        });
    box.masked = true;
    listWindow.Ask(std::move(box));
}

void PartyGUI::ShowPlayerOptions(Text name) {
    if (name == party.GetLocalPlayer().name) return;
    Math::Vector2 mouse = GetMousePosition();
    GUIManager::Instance().ShowContextMenu(name,
        {{LocalizeText(L"$UI.Stage.DlgButton.BtnSelectChar_AddFriend$"), [this, name] { messenger.AddFriend(name); }},
            {LocalizeText(L"$UI.Stage.DlgButton.BtnSelectChar_Kick$"),
                [this, name] { party.RequestKickPartyPlayer(name); }, IsMaster()}},
        mouse.x, mouse.y);
}

void PartyGUI::RoomChat(Text sender, Text text) {
    std::wstring shown = ReplaceForbiddenWords(text);
    roomWindow.AddChatLine(sender + L':' + shown, Constants::NormalChat);
    roomChat(sender, shown);
}

void PartyGUI::PrivateMessage(Text sender, Text text) {
    constexpr size_t MostUnread = 100;
    if (ControlChatInfo::IsControlChat(text)) {
        privateControlMessage(sender, ControlChatInfo::Parse(text));
        return;
    }
    auto& unread = GUIManager::Instance().GetSession().hero.unreadWhispers;
    unread.push_back({sender, ReplaceForbiddenWords(text)});
    if (unread.size() > MostUnread) unread.erase(unread.begin());
    if (party.friends.HasCome()) ReadWhispers();
    else party.friends.Request();
}

void PartyGUI::ReadWhispers() {
    if (!party.friends.HasCome()) return;
    std::erase_if(GUIManager::Instance().GetSession().hero.unreadWhispers, [this](const auto& whisper) {
        if (!privateMessage(whisper.sender, whisper.text)) return false;
        Log(Level::Info, L"GUIManager::GetFirstChatMessageQue() - return true");
        return true;
    });
    Log(Level::Info, L"GUIManager::GetFirstChatMessageQue() - return false ");
}

}

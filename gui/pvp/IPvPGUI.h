#pragma once

#include "net/protocol/pvp/Channel.h"
#include "runtime/System.h"
#include "session/Destination.h"

#include <memory>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct Room;

// The lobby of the PvP game, as its layer drives it: the channels, the rooms of one, and the room that the player is
// in.
class IPvPGUI {
public:
    using Teams = std::vector<std::vector<TeamMember>>;
    using GuildMembers = std::vector<Net::Protocol::Pvp::FromServer::GarnoGuild::ListMembers::Member>;

    // What the player asks for.
    class IEventListener {
    public:
        virtual void RefreshChannelList() = 0;
        virtual void LeaveChannel() = 0;
        virtual void RequestSquareList() = 0;
        virtual void GoTo(const Destination& destination) = 0;

        virtual void RequestRoomInfo(uint32_t roomId) = 0;
        virtual void CreateRoom(const PvpRoomInfo& info, const std::wstring& password) = 0;
        virtual void ChangeRoomInfo(const PvpRoomInfo& info, const std::wstring& password) = 0;
        virtual void JoinRoom(uint32_t roomId) = 0;
        virtual void JoinRoomWithPassword(uint32_t roomId, const std::wstring& password) = 0;
        virtual void JoinRoomAsSpectator(uint32_t roomId) = 0;
        virtual void JoinLastRoomAsSpectator() = 0; // unused by the game
        virtual void QuickJoin() = 0;
        virtual void QuitRoom() = 0;

        virtual void ChangeTeam(uint32_t team) = 0;
        virtual void Ready() = 0;
        virtual void RequestReady() = 0;
        virtual void Kick(const std::wstring& characterName) = 0;
        virtual void StartGame(const StageLocation& map) = 0;
        virtual void IntrusiveGame() = 0;

        virtual void Chat(const std::wstring& text, bool toTeam) = 0;
        virtual void RequestGuildMembers() = 0;
        virtual const TeamMember& GetMyPlayerInfo() const = 0;
        virtual const Room& GetRoom() const = 0; // that the player is in

    protected:
        ~IEventListener() = default;
    };

    virtual ~IPvPGUI() = default;

    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual void Update(float seconds) = 0;

    // What the key layout binds to a key.
    virtual void ProcessKeyCommand(const std::wstring& command) = 0;

    // Over whatever layer is shown. Texts may hold keys.
    virtual void ShowMessageBox(const std::wstring& text) = 0;

    virtual void EnterChannel(const std::wstring& name) = 0;

    // The rooms of the channel with their numbers of players and spectators, and who is in none.
    virtual void SetRoomList(const std::vector<PvpRoomInfo>& rooms, const std::vector<TeamMember>& users,
        const std::vector<std::pair<uint32_t, uint32_t>>& counts) = 0;
    virtual void AddRoom(const PvpRoomInfo& info) = 0;
    virtual void RemoveRoom(uint32_t roomId) = 0;
    virtual void SetRoomStatus(uint32_t roomId, uint32_t status) = 0;
    virtual void SetRoomMemberCount(uint32_t roomId, uint32_t players, uint32_t spectators) = 0;

    // Between the channel and a room, or NoRoom when the user comes from elsewhere or leaves the channel.
    virtual void UserEntered(const TeamMember& user, uint32_t fromRoom) = 0;
    virtual void InformedUserLeaved(const std::wstring& characterName, uint32_t toRoom) = 0;

    // The answers to a wish to join.
    virtual void AskRoomPassword(uint32_t roomId) = 0;
    virtual void ShowQuickJoinFailed() = 0;
    virtual void AskSpectatorIntrusion(uint32_t roomId) = 0;

    // Any room of the channel.
    virtual void ShowRoomInfo(
        const PvpRoomInfo& info, const Teams& teams, const std::vector<TeamMember>& spectators) = 0;
    virtual void ChangeRoomInfo(const PvpRoomInfo& info) = 0;

    // The listener's room: the player has come or gone, or something in it has changed.
    virtual void TurnPage() = 0;
    virtual void RefreshRoom() = 0;

    virtual void SetGameStarted() = 0;
    virtual void AskRoomSpectatorIntrusion() = 0;
    virtual void SetMissionCleared() = 0;

    virtual void Chat(const std::wstring& characterName, const std::wstring& text, uint32_t chatType) = 0;
    virtual void SetGuildPlayer(const GarnoGuildInfo& guild, const std::wstring& characterName) = 0;
    virtual void SetGuildMembers(const GuildMembers& members) = 0;
};

std::unique_ptr<IPvPGUI> CreatePvPGUI(Framework::System& system, IPvPGUI::IEventListener& listener);

}

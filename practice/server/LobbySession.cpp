/*
 * Answers what a client asks in the lobby, from logging in to the choice of a place to play. The
 * constructor binds a handler to each kind of message. They share the state of the session: LogIn
 * sets `account`, SelectCharacter sets `selected`, and `cameFrom` remembers where the character
 * will arrive next. The way to a stage ends in Join, which registers the player with the server
 * and sends the client an address and a key. Refuse comes in wherever a special name should bring
 * about an error on purpose.
 */
#include "practice/server/LobbySession.h"

#include "base/Names.h"
#include "net/protocol/Constants.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Community.h"
#include "net/protocol/lobby/Connection.h"
#include "net/protocol/lobby/Places.h"
#include "practice/server/PracticeServer.h"
#include "practice/server/Refusals.h"
#include "practice/world/World.h"

namespace Kesk::Vorxen::Practice {

using namespace Net::Protocol::Lobby;

// The starting points of a square.
enum Arrival : uint16_t { Start, Island, Ring, OtherSquare };

using enum FromServer::Join::Refusal;

LobbySession::LobbySession(PracticeServer& server, int socket) : Session(server, socket) {
    BindAccount();
    BindCharacters();
    BindFriends();
    BindPlaces();
}

void LobbySession::BindAccount() {
    bindings.On<ToServer::Head>([&](const auto& m) {
        // The comparison serves as the result, which is nonzero when the versions differ.
        Send(FromServer::Head{m.ProtocolVersion != Net::ProtocolVersion, DateTime::Now()});
    });
    // Everybody is let in: this server is for practice and keeps no passwords.
    bindings.On<ToServer::Auth>([&](const auto& m) {
        int32_t result = LogIn(m.AccountId);
        Send(FromServer::Auth{result, m.AccountId});
        // After a refusal the client gets neither slots nor characters.
        if (result) return;
        const Account& kept = server.characters.GetAccount(account);
        std::vector<TeamMember> characters = server.characters.List(account);
        // There are never fewer slots than characters: with 3 slots kept and 4 characters the
        // client is told 4.
        Send(FromServer::CharacterSlots{std::max(kept.CharacterSlots, int(characters.size())), kept.CharacterLicenses});
        Send(FromServer::ListCharacter{characters});
    });
    bindings.On<ToServer::Terminate>([&](const auto&) {
        Send(FromServer::Terminate{});
        Close();
    });
}

int32_t LobbySession::LogIn(const std::wstring& name) {
    if (!Characters::IsSoundName(name)) return FromServer::Auth::NoAccount;
    if (int32_t refusal = Refuse(Refusal::Account, name)) return refusal;
    // An account can be in the lobby only once. Sessions that have lost their connection but are
    // still listed don't count.
    for (const LobbySession& other : server.lobby.GetSessions())
        if (&other != this && other.IsConnected() && other.account == name) return FromServer::Auth::InLobby;
    account = name;
    // A character chosen under an earlier login must not stay selected for this account.
    selected.clear();
    return 0;
}

void LobbySession::BindCharacters() {
    bindings.On<ToServer::CreateCharacter>([&](const auto& m) {
        FromServer::CreateCharacter reply{Refuse(Refusal::CreateCharacter, m.Name)};
        // A class must be open to everybody or among the account's licences. The test for an empty
        // account comes first, so GetAccount is not asked before the login.
        bool allowed = !account.empty() && Characters::IsSoundName(m.Name) &&
                       (Constants::IsCreatableClass(m.ClassType) ||
                           std::ranges::count(server.characters.GetAccount(account).CharacterLicenses, m.ClassType));
        if (!allowed) reply.Result = reply.NameNotAllowed;
        if (!reply.Result) {
            // Gives null when the name is taken, be it by another account.
            const Character* character = server.characters.Create(account, m.Name, m.ClassType);
            if (character) reply.CharacterInfo = character->Describe();
            else reply.Result = reply.NameTaken;
        }
        Send(reply);
    });
    bindings.On<ToServer::DeleteCharacter>([&](const auto& m) {
        using enum FromServer::DeleteCharacter::Refusal;
        // Each later test overrides the result of those before: a character that the account
        // doesn't have gives NoCharacter, whatever the guild or the name would have said.
        int32_t result = Refuse(Refusal::DeleteCharacter, m.Name);
        if (const Guild* guild = server.characters.FindGuild(m.Name))
            result = guild->Info.MasterName == m.Name ? GuildMaster : GuildMember;
        if (!server.characters.Find(account, m.Name)) result = NoCharacter;
        if (!result) server.characters.Delete(m.Name);
        Send(FromServer::DeleteCharacter{result, m.Name});
    });
    bindings.On<ToServer::SelectCharacter>([&](const auto& m) {
        int32_t result = Refuse(Refusal::SelectCharacter, m.Name);
        if (!server.characters.Find(account, m.Name)) result = FromServer::SelectCharacter::NoCharacter;
        // Both belong to the condition: after a refusal the former selection and its arrival stay
        // as they were.
        if (!result) selected = m.Name, cameFrom = Start;
        Send(FromServer::SelectCharacter{result, m.Name});
    });
    bindings.On<ToServer::DeselectCharacter>([&](const auto&) {
        selected.clear();
        Send(FromServer::DeselectCharacter{});
    });
    bindings.On<ToServer::UpdateCharacter>([&](const auto&) {
        const Character* character = server.characters.Find(account, selected);
        // Without a character the result is nonzero, and an empty record fills its place.
        Send(FromServer::UpdateCharacter{!character, character ? character->Describe() : TeamMember()});
    });
}

void LobbySession::BindFriends() {
    bindings.On<ToServer::KeskCommunity::ListFriends>([&](const auto&) { ListFriends(); });
    bindings.On<ToServer::KeskCommunity::AddFriend>([&](const auto& m) {
        const Character* known = server.characters.Find(m.CharacterName);
        // The lists keep the name as the character itself spells it, since they are compared with
        // it exactly.
        const std::wstring name = known ? known->Info.CharacterName : m.CharacterName;
        Send(FromServer::KeskCommunity::AddFriend{AddFriend(name, m.IsFriend), name, m.IsFriend});
    });
    bindings.On<ToServer::KeskCommunity::RemoveFriend>([&](const auto& m) {
        Character* own = server.characters.Find(account, selected);
        auto isMeant = StringUtil::IsNamed(m.CharacterName);
        // The sum makes sure that both lists are searched; with || the second would be skipped
        // after a find in the first.
        bool listed = own && std::erase_if(own->Friends, isMeant) + std::erase_if(own->Blocked, isMeant);
        Send(FromServer::KeskCommunity::RemoveFriend{!listed, m.CharacterName});
    });
}

void LobbySession::ListFriends() {
    FromServer::KeskCommunity::ListFriends lists;
    // One pass over all characters fills both lists: those that the selected character has as
    // friends or has blocked, and those that have it among their friends.
    if (const Character* own = server.characters.Find(account, selected))
        for (const auto& [name, other] : server.characters.GetAll()) {
            bool isFriend = std::ranges::count(own->Friends, name);
            if (isFriend || std::ranges::count(own->Blocked, name))
                lists.FriendList.push_back({name, uint32_t(other.Info.ClassType), other.Info.Level, isFriend});
            if (std::ranges::count(other.Friends, selected)) lists.ReferencedList.push_back(name);
        }
    Send(lists);
}

uint32_t LobbySession::AddFriend(const std::wstring& name, bool isFriend) {
    using enum FromServer::KeskCommunity::AddFriend::Refusal;
    constexpr size_t MostListed = 20;
    Character* own = server.characters.Find(account, selected);
    if (!own || !server.characters.Find(name) || name == selected) return NoCharacter;
    // `list` is the one to add to and `other` its counterpart, so the same checks serve friends
    // and blocked characters.
    auto &list = isFriend ? own->Friends : own->Blocked, &other = isFriend ? own->Blocked : own->Friends;
    // Nobody can be in both lists; the name has to be removed from the other one first.
    if (std::ranges::count(other, name)) return NoCharacter;
    if (list.size() >= MostListed) return ListFull;
    // A name that is there already counts as success and isn't doubled.
    if (!std::ranges::count(list, name)) list.push_back(name);
    return 0;
}

void LobbySession::BindPlaces() {
    bindings.On<ToServer::ListSquareStatus>([&](const auto&) {
        FromServer::ListSquareStatus list;
        for (auto [name, status] : Squares) list.SuqareList.push_back({name, status});
        Send(list);
    });
    bindings.On<ToServer::JoinSquare>([&](const auto& m) { JoinSquare(m.SquareName); });
    bindings.On<ToServer::QuickJoinStage>([&](const auto& m) { Join(server.FindStage(m.Stage, L"", selected), 0); });
    bindings.On<ToServer::CreateStage>([&](const auto& m) {
        // Of the answers that CheckPassword can give, only Locked matters when a stage is created,
        // whereas JoinStage passes on each of them.
        int32_t refusal = server.CheckPassword(m.Password, selected) == Locked ? Locked : 0;
        Join(server.FindStage(m.Stage, m.Password, selected),
            refusal ? refusal : Refuse(Refusal::StagePassword, m.Password));
    });
    bindings.On<ToServer::JoinStage>([&](const auto& m) {
        int32_t refusal = Refuse(Refusal::StagePassword, m.Password);
        // Here a refusal that the password itself asks for goes before that of CheckPassword.
        Join(server.FindStage(m.Password), refusal ? refusal : server.CheckPassword(m.Password, selected));
    });

    bindings.On<ToServer::ListPvpChannels>([&](const auto&) {
        Send(FromServer::ListPvpChannels{0, {{PvpChannel, 0, 99, 1}}});
    });
    bindings.On<ToServer::JoinPvpChannel>([&](const auto& m) {
        if (m.ChannelName != PvpChannel || selected.empty())
            return Send(FromServer::JoinPvpChannel{.Result = FromServer::JoinPvpChannel::WrongName});
        // Admit gives the key that the client receives along with the channel's port.
        std::wstring key = server.Admit({account, selected});
        // This doesn't go through Join, so the arrival for the next stage is set here.
        cameFrom = Ring;
        Send(FromServer::JoinPvpChannel{.ServerIp = "127.0.0.1", .Port = server.pvp.GetPort(), .KeyCode = key});
    });
}

void LobbySession::JoinSquare(const std::wstring& name) {
    auto square = std::ranges::find(Squares, name, &SquareName::name);
    // Without a stage Join answers NoStage, which serves for an unknown square.
    if (square == std::end(Squares)) return Join(nullptr, 0);
    if (!square->CanBeJoined()) return Join(nullptr, Full);
    Join(server.FindStage({Hash(SquareGroup), 0}, name), 0);
    // Must follow Join, which uses the old value and then sets Island. After choosing a character,
    // the first square is thus entered at Start, and a second one straight from there at
    // OtherSquare.
    cameFrom = OtherSquare;
}

void LobbySession::Join(std::shared_ptr<Stage> stage, int32_t refusal) {
    // A refusal from the caller is kept; NoStage is set only when there is none.
    if (!refusal && (!stage || selected.empty())) refusal = NoStage;
    if (refusal) return Send(FromServer::Join{.Result = refusal});
    std::string key = StringUtil::ToNarrow(server.Admit({account, selected, stage, {.arrival = cameFrom}}));
    // Whoever comes back from this stage arrives from an island, unless the caller sets something
    // else afterwards. A refused attempt doesn't get here and leaves the arrival unchanged.
    cameFrom = Island;
    Send(FromServer::Join{.ServerIp = "127.0.0.1", .Port = server.stage.GetPort(), .KeyCode = key});
}

}

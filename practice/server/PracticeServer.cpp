/*
 * Runs the lobby, stage, PvP, web and chat servers in one loop, driven by repeated calls of Poll.
 * Each call takes in network traffic first, then moves the stages on by the time that has passed,
 * and only then lets stage sessions and PvP rooms react to the result. The constructor ties a chat
 * command and whispers to residents to the same sessions and rooms.
 */
#include "practice/server/PracticeServer.h"

#include "base/net/NetworkSystem.h"
#include "community/PartyRecords.h"
#include "net/protocol/lobby/Connection.h"
#include "practice/stage/Player.h"

namespace Kesk::Vorxen::Practice {

PracticeServer::PracticeServer(uint16_t port, std::wstring file)
    : Realm(std::move(file)), lobby(port), stage(port ? port + 1 : 0), pvp(port ? port + 2 : 0),
      web(port ? port + 30 : 0), guildChat(port ? port + 6 : 0), partyChat(port ? port + 7 : 0) {
    words[L"show lobbyerror"] = [this](Player& player) {
        using Net::Protocol::Lobby::FromServer::Error;
        for (LobbySession& session : lobby.GetSessions())
            if (session.GetSelected() == player.GetName()) session.Send(Error{Error::CafeTimeWarning, L"15"});
    };
    // The resident who is whispered to is the one invited, and the first parameter is the room's
    // id. PvpRooms::Invite ignores an id that no room has.
    company.whispered = [this](const Resident& resident, const std::wstring&, const std::wstring& text) {
        auto [command, parameters] = Community::ControlChatInfo::Parse(text);
        if (command == L"Invite" && !parameters.empty()) pvpRooms.Invite(resident, StringUtil::ToUInt(parameters[0]));
    };
}

void PracticeServer::Poll(float seconds) {
    Kesk::Net::NetworkSystem::Instance().Update(seconds);
    lobby.Poll(*this);
    stage.Poll(*this);
    pvp.Poll(*this);
    web.Poll(*this);
    guildChat.Poll(guildRooms);
    partyChat.Poll(partyRooms);
    for (auto* chat : {&guildChat, &partyChat})
        for (IrcSession& session : chat->GetSessions()) session.Update();
    if (!guildChat.GetSessions().empty() || !partyChat.GetSessions().empty()) company.Update();

    // At most a second: the time that the machine slept is dropped.
    float passed = std::chrono::duration<float>(std::chrono::steady_clock::now() - now).count();
    now = std::chrono::steady_clock::now();
    if (realTime) Step(std::min(passed, 1.f));
    for (StageSession& session : stage.GetSessions()) session.Update();
    // Comes after Step, so that a match that ended there is finished in the same call.
    pvpRooms.Update();
    // Saves at most once a second, and only while a stage is open.
    if (GetStages().empty() || now - saved < std::chrono::seconds(1)) return;
    saved = now;
    characters.Save();
}

}

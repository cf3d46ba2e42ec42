#pragma once

#include "base/net/TcpAcceptor.h"
#include "practice/server/Company.h"
#include "practice/server/IrcSession.h"
#include "practice/server/LobbySession.h"
#include "practice/server/PvpSession.h"
#include "practice/server/Reports.h"
#include "practice/server/StageSession.h"
#include "practice/server/WebSession.h"

#include <chrono>
#include <list>

namespace Kesk::Vorxen::Practice {

// Plays all servers of the game on this machine, for practice and for tests.
class PracticeServer : public Realm {
    // One server and its connections.
    template <class Session> class Port {
    public:
        explicit Port(uint16_t port) : acceptor(port) {}

        // One after the other, because a session that ends tells the rest.
        ~Port() {
            while (!sessions.empty()) sessions.pop_front();
        }

        uint16_t GetPort() const { return acceptor.GetPort(); }
        std::list<Session>& GetSessions() { return sessions; }

        void Poll(auto& server) {
            for (int socket; (socket = acceptor.Accept()) != -1;) sessions.emplace_back(server, socket);
            for (auto session = sessions.begin(); session != sessions.end();)
                session = session->IsConnected() ? std::next(session) : sessions.erase(session);
        }

    private:
        Kesk::Net::TcpAcceptor acceptor;
        std::list<Session> sessions;
    };

public:
    // The lobby's port, followed by those of stages and PvP; 6 and 7 behind it are the chats of guilds and parties, 30
    // behind it the web page. 0 takes free ones. The file keeps the characters.
    explicit PracticeServer(uint16_t port = 0, std::wstring file = L"characters.xml");

    // Handles what has arrived, lets the stages go on, and sleeps.
    void Poll(float seconds = 0);

    uint16_t GetStagePort() const override { return stage.GetPort(); }

    // Plays a bad connection: gets all bytes that arrive and leave, may damage them, and cuts it by returning true.
    std::function<bool(std::span<std::byte>)> spoil;

    // If false, stages go on by Step only, so that a test has all the time it needs.
    bool realTime = true;

    PvpRooms pvpRooms{*this};
    Reports reports;
    Port<LobbySession> lobby;
    Port<StageSession> stage;
    Port<PvpSession> pvp;
    Port<WebSession> web;

    IrcRooms guildRooms, partyRooms;
    Company company{*this, partyRooms, guildRooms};
    Port<IrcSession> guildChat, partyChat;

private:
    std::chrono::steady_clock::time_point now = std::chrono::steady_clock::now(), saved = now;
};

}

#pragma once

#include "base/net/TcpAcceptor.h"
#include "practice/server/LobbySession.h"
#include "practice/server/PvpSession.h"
#include "practice/server/StageSession.h"
#include "practice/server/WebSession.h"

#include <chrono>
#include <list>

namespace Kesk::Vorxen::Practice {

// What a player needs to go on from the lobby: his key opens one connection.
struct Ticket {
    std::wstring account, character;
    std::shared_ptr<Stage> stage; // none leads to the PvP channel
};

// Plays all servers of the game on this machine, for practice and for tests.
class PracticeServer {
    // One server and its connections.
    template <class Session> class Port {
    public:
        explicit Port(uint16_t port) : acceptor(port) {}

        // One after the other, because those who leave tell the rest.
        ~Port() {
            while (!sessions.empty()) sessions.pop_front();
        }

        uint16_t GetPort() const { return acceptor.GetPort(); }
        std::list<Session>& GetSessions() { return sessions; }

        void Poll(PracticeServer& server) {
            for (int socket; (socket = acceptor.Accept()) != -1;) sessions.emplace_back(server, socket);
            for (auto session = sessions.begin(); session != sessions.end();)
                session = session->IsConnected() ? std::next(session) : sessions.erase(session);
        }

    private:
        Kesk::Net::TcpAcceptor acceptor;
        std::list<Session> sessions;
    };

public:
    // The lobby's port, followed by those of stages and PvP, and 30 behind it the web page; 0 takes free ones. The file
    // keeps the characters.
    explicit PracticeServer(uint16_t port = 0, std::wstring file = L"characters.xml");

    // Handles what has arrived, lets the stages go on, and sleeps.
    void Poll(float seconds = 0);

    // The stage with this name or password, or null.
    std::shared_ptr<Stage> FindStage(const std::wstring& name) const;

    // The same at this location; opens it when there is none. Null when there is no such location.
    std::shared_ptr<Stage> FindStage(StageLocation location, const std::wstring& name);

    std::wstring Admit(Ticket ticket);

    // Empty when nobody was admitted with this key.
    Ticket TakeTicket(const std::wstring& key);

    uint32_t MakeRoomId() { return ++lastRoom; }

    // A bad line: is shown all that arrives and leaves, may damage it, and cuts the connection by returning true.
    std::function<bool(std::span<std::byte>)> spoil;

    Characters characters;
    Port<LobbySession> lobby;
    Port<StageSession> stage;
    Port<PvpSession> pvp;
    Port<WebSession> web;

private:
    std::vector<std::weak_ptr<Stage>> stages; // open as long as somebody is in them or on his way
    std::map<std::wstring, Ticket> tickets;
    uint32_t lastRoom = 0;
    std::chrono::steady_clock::time_point now = std::chrono::steady_clock::now();
};

}

/*
 * Leads a connection through its stages: the key of the cipher, admission by ticket, loading,
 * moving on and leaving. Begin puts the character into a stage and Leave takes it out; stage and
 * player are set only between the two. Dismissal and moving on are merely noted in the player
 * elsewhere and take effect in Update, which therefore has to be called again and again.
 */
#include "practice/server/StageSession.h"

#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "practice/server/PracticeServer.h"
#include "practice/stage/Stage.h"

namespace Kesk::Vorxen::Practice {

StageSession::StageSession(PracticeServer& server, int socket) : Session(server, socket) {
    bindings.On<ToServer::Stage>([&](const auto& m) {
        Ticket ticket = server.TakeTicket(m.secukey);
        Character* character = server.characters.Find(ticket.account, ticket.character);
        // Ends the connection on a second request, on a ticket without a stage, and on an unknown
        // character.
        if (player || !ticket.stage || !character) return Close();
        // A character is in one place: a connection that it has left behind ends.
        for (StageSession& other : server.stage.GetSessions())
            if (other.player && &other.player->character == character) other.Leave(), other.Close();
        // Only now, when no other session has the character in a stage any more, does it join the
        // new one.
        Begin(ticket, *character);

        const TeamMember& info = character->Info;
        if (!player->spectator) Send(FromServer::Stage{info.CharacterName, stage->location});
        player->SendNumbers();
        // A spectator's client must hear by SendNumbers that it only watches, before it begins to load.
        if (player->spectator) Send(FromServer::Stage{info.CharacterName, stage->location});
        FromServer::ListSkill skills;
        for (auto [group, level] : character->Skills) skills.listskill.push_back({group, uint8_t(level)});
        Send(skills);
    });
    bindings.On<ToServer::Join>([&](const auto&) {
        joined = true;
        // Join and LoadEnd may come in either order, and the full progress is passed on by
        // whichever is second. If loading ends first, LoadEnd only notes it and the 1 is reported
        // here; partial progress is passed on without waiting for Join.
        if (player && loaded && !player->entered) stage->rules->Loading(*player, 1);
    });
    bindings.On<ToServer::LoadEnd>([&](const auto& m) {
        if (!player || player->entered) return;
        loaded = m.progress >= 1;
        if (joined || !loaded) stage->rules->Loading(*player, m.progress);
    });
    // The client waits for the end of the connection, not for an answer.
    bindings.On<ToServer::Terminate>([&](const auto&) { Close(); });
    bindings.On<ToServer::Alive>([](const auto&) {});

    uint32_t key = std::random_device()();
    cipher.SetKey(key);
    Send(FromServer::Way{key});
}

StageSession::~StageSession() { Leave(); }

int StageSession::Received(std::span<std::byte> data) {
    // What wasn't taken is handed in again at the front of the next data, and must not be
    // deciphered twice. Of 100 bytes with 60 taken, 40 remain; if 30 more arrive, the work starts
    // at byte 40. A negative result counts as nothing taken.
    cipher.Transform(data.subspan(deciphered));
    int taken = Session::Received(data);
    deciphered = data.size() - std::max(taken, 0);
    return taken;
}

void StageSession::Update() {
    if (player && player->dismissed) {
        // Sent while the connection is still open. Leave clears the player, so the test below
        // returns.
        Send(FromServer::Terminate{});
        Leave();
        Close();
    }
    if (!player || !player->onward) return;
    // The ticket is copied because Leave removes the player that holds it. The character isn't
    // part of the player and is carried over by reference.
    Ticket ticket = *player->onward;
    Character& character = player->character;
    Leave();
    Begin(ticket, character);
    Send(FromServer::Stage{player->GetName(), stage->location});
}

void StageSession::Begin(const Ticket& ticket, Character& character) {
    stage = ticket.stage;
    while (auto next = stage->successor.lock()) stage = next; // the party has moved on meanwhile
    player = &stage->Join(character, ticket.seat, this);
}

void StageSession::Leave() {
    if (!player) return;
    // player is cleared before Remove runs, so a further Leave, such as the destructor's, finds
    // nothing to do.
    stage->Remove(*std::exchange(player, nullptr));
    stage->Sweep();
    stage.reset();
    server.characters.Save();
}

}

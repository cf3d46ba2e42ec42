/*
 * Connects clients to a server, puts what each of them hears into words and checks the whole
 * record of a session at once. Handlers bound by Listen turn messages into lines in a person's
 * queue. Ask notes a request, sends it and then a closing question, whose answer shows that
 * everything before it has arrived. Settle merges the queues into the minutes, so the record does
 * not depend on the timing of the network.
 */
#include "net/protocol/AllMessages.h"
#include "net/protocol/LobbyClient.h"
#include "net/protocol/PvpClient.h"
#include "tests/practice/Minutes.h"
#include "tests/practice/PracticeTest.h"
#include "tests/support/Network.h"
#include "tests/support/ShownText.h"

#include <deque>
#include <regex>

namespace Kesk::Vorxen::Practice {

namespace {

namespace Lobby = Net::Protocol::Lobby;
namespace Pvp = Net::Protocol::Pvp;

// All that the lobby and the ring say to clients on real connections, in the order in which each hears it.
class LinesTest : public PracticeTest {
protected:
    LinesTest() { server.realTime = false; }

    struct Person {
        std::wstring name;
        Net::ServerClient* client;
        std::unique_ptr<Kesk::Net::Bindings> bindings;
        std::deque<std::string> heard;
        bool isDone = false;
    };

    // Binds one handler for each message type in the list, by a fold over the comma. It has to run
    // before the client connects, or the first messages of the greeting find no handler.
    template <class... Messages>
    void Listen(const std::wstring& name, Net::ServerClient& client, Net::Protocol::MessageList<Messages...>) {
        Person& person = people.emplace_back(name, &client, std::make_unique<Kesk::Net::Bindings>(client.GetParser()));
        (person.bindings->On<Messages>([&](const Messages& message) {
            if constexpr (std::is_same_v<Messages, Lobby::FromServer::Head>) return person.heard.push_back("Head");
            if (IsLast(message)) person.isDone = true;
            else person.heard.push_back(Shorten(Minutes::Describe(message)));
        }),
            ...);
    }

    // Somebody's own greeting describes him as a whole, the others name him.
    static std::string Shorten(const std::string& message) {
        // Cuts from VirtualIdCode to the nearest end of Licenses((...)), so that what stands
        // before and after stays. The lazy .*? keeps two descriptions in one message from being
        // cut as one.
        static const std::regex whole(R"( VirtualIdCode .*?Licenses\(\(.*?\)\))");
        return message.starts_with("Auth") ? message : std::regex_replace(message, whole, "");
    }

    // The answer to a question that ends the answers to all others.
    static bool IsLast(const auto&) { return false; }
    // AwaitAll takes a RoomInfo with a Result other than 0 for the answer to its empty request;
    // one with Result 0 is noted like any other message.
    static bool IsLast(const Pvp::FromServer::RoomInfo& m) { return m.Result; }
    static bool IsLast(const Lobby::FromServer::ListPvpChannels&) { return true; }

    // Until the person has heard all that the server has said to him so far.
    void AwaitAll(Person& person) {
        // Cleared before sending, since the flag is still set from the last wait and would end the
        // polling at once.
        person.isDone = false;
        if (dynamic_cast<Net::PvpClient*>(person.client)) person.client->Send(Pvp::ToServer::RoomInfo{});
        else person.client->Send(Lobby::ToServer::ListPvpChannels{});
        Tests::PollUntil([&] { return server.Poll(0), person.isDone; });
    }

    void Settle() {
        for (Person& person : people) AwaitAll(person);
        for (Person& first : people)
            while (!first.heard.empty()) {
                // A copy, because pop_front below destroys the original. If Ori has A, B waiting
                // and Una A, C, the minutes get A for both, then B for Ori, then C for Una. The
                // first person's own front matches too, so each round shortens his queue.
                const std::string message = first.heard.front();
                for (Person& person : people)
                    if (!person.heard.empty() && person.heard.front() == message) {
                        minutes.Note(StringUtil::ToUtf8(person.name), message);
                        person.heard.pop_front();
                    }
            }
    }

    void Ask(size_t person, const auto& request) {
        minutes.Ask(people[person].name, request);
        people[person].client->Send(request);
        AwaitAll(people[person]); // the others hear of it once the server has read it
        Settle();
    }

    // Lets a client connect, and hears its greeting of so many messages.
    void Greet(size_t messages) {
        Tests::PollUntil([&] { return server.Poll(0), people.back().heard.size() >= messages; });
        Settle();
    }

    std::list<Net::PvpClient> guests;
    Net::LobbyClient lobby;
    // A deque keeps its elements in place as it grows at the end, which the handlers rely on, as
    // they hold references to them. Declared after the clients, it drops the bindings before the
    // clients go.
    std::deque<Person> people;
    Minutes minutes;
};

}

TEST_F(LinesTest, TheRingTellsWhoComesPlaysAndGoes) {
    using namespace Pvp::ToServer;
    for (const wchar_t* name : {L"Ori", L"Una", L"Wim"}) {
        server.characters.Create(L"guests", name, Constants::Duz);
        Net::PvpClient& client = guests.emplace_back();
        Listen(name, client, Pvp::FromServer::All());
        client.Connect("127.0.0.1", server.pvp.GetPort(), server.Admit({L"guests", name}));
        Greet(3);
    }
    // Indices into people, in the order of the Listen calls above.
    enum { Ori, Una, Wim };
    Ask(Ori, Chat{L"ahoy"});
    Ask(Ori, GarnoGuild::ListMembers{});
    Ask(Ori, CreateRoom{L"", {.Title = L"Race"}});
    PvpRoomInfo duel{.Title = L"Duel", .GameType = Constants::DeathMatch, .MaxNumberOfMembersPerTeam = 2};
    for (int again = 0; again < 2; ++again) Ask(Ori, CreateRoom{L"", duel});
    Ask(Una, QuickJoin{});
    Ask(Una, Chat{L"here I am", Constants::TeamChat});
    // The room's id is written out here, in JoinRoom and in Invite below, so a change in the
    // numbering of rooms touches all three.
    Ask(Wim, JoinRoomAsSpectator{4});
    for (uint32_t team : {1, 0, 7}) Ask(Una, ChangeTeam{team});
    Ask(Una, Ready{});
    duel.Title = L"Long duel";
    Ask(Una, ChangeRoomInfo{L"", duel});
    Ask(Ori, ChangeRoomInfo{L"ember", duel});
    Ask(Una, StartGame{{StringUtil::Hash(L"Tidering"), 0}});
    Ask(Ori, StartGame{{StringUtil::Hash(L"Tidering"), 0}});
    Ask(Una, IntrusiveGame{});
    Ask(Wim, QuitRoom{});
    Ask(Wim, QuitRoom{});
    Ask(Ori, Kick{L"Una", true});
    Ask(Una, JoinRoom{4, L"ember"});
    // Done on the server itself and not by a request, so what is heard of it stands under Una's
    // JoinRoom.
    for (const Resident* friendly : {&Nils, &Tova}) server.pvpRooms.Invite(*friendly, 4);
    Settle();
    Ask(Ori, StartGame{{StringUtil::Hash(L"Tidering"), 0}});
    Ask(Ori, QuitRoom{});
    Tests::ExpectShown(minutes.text, "lines-ring");
}

TEST_F(LinesTest, TheLobbyKnowsHeroesFriendsAndPlaces) {
    using namespace Lobby::ToServer;
    Listen(L"Ori", lobby, Lobby::FromServer::All());
    lobby.Connect("127.0.0.1", server.lobby.GetPort(), L"tester", "secret", false);
    Greet(4);
    for (int classType : {int(Constants::Vire), int(Constants::SlimeCharacter)})
        Ask(0, CreateCharacter{L"Ori", classType});
    for (const wchar_t* name : {L"Nobody", L"Ori"}) Ask(0, SelectCharacter{name});
    Ask(0, UpdateCharacter{});
    Ask(0, KeskCommunity::AddFriend{L"tova", true});
    Ask(0, KeskCommunity::AddFriend{L"Nils", false});
    Ask(0, KeskCommunity::ListFriends{});
    Ask(0, KeskCommunity::RemoveFriend{L"Nils"});
    Ask(0, ListSquareStatus{});
    for (const wchar_t* name : {L"Quay", L"Old Quay", L"Nowhere"}) Ask(0, JoinSquare{name});
    Ask(0, QuickJoinStage{{StringUtil::Hash(L"NormalScenario"), 0}});
    for (const wchar_t* name : {L"Tidering", L"Nowhere"}) Ask(0, JoinPvpChannel{name});
    Ask(0, DeselectCharacter{});
    // The same request as after the selection, now with no hero chosen.
    Ask(0, UpdateCharacter{});
    for (int again = 0; again < 2; ++again) Ask(0, DeleteCharacter{L"Ori"});
    Tests::ExpectShown(minutes.text, "lines-lobby");
}

}

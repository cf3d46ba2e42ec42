/*
 * Plays whole sessions through clients of the lobby, the ring and the stage against one server.
 * Await polls the server and the clients in turn until an answer comes, and the small helpers send
 * one request and return what came back. A session goes from LogIn to Create and Select; the
 * answer to a stage or channel request then holds the key with which the next client connects.
 * Some tests also reach into the server or read characters.xml to see what was kept.
 */
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Community.h"
#include "net/protocol/lobby/Places.h"
#include "net/protocol/pvp/Channel.h"
#include "net/protocol/pvp/Rooms.h"
#include "net/protocol/stage/Connection.h"
#include "practice/server/Refusals.h"
#include "practice/stage/Stage.h"
#include "tests/practice/PracticeTest.h"

namespace Kesk::Vorxen::Practice {

namespace {

namespace Lobby = Net::Protocol::Lobby;
namespace Pvp = Net::Protocol::Pvp;
namespace InStage = Net::Protocol::Stage;

class PlayTest : public PracticeTest, Net::StageClient::IEventListener {
protected:
    PlayTest() { stage.SetListener(this); }

    // Returns the first message of this type and ignores later ones. Its handler lives only during
    // the call, so an answer that comes in while another is awaited is lost. Await each answer
    // right after its request, or bind a handler that outlives several, as
    // AGameInTheRingStartsOnce does.
    template <class Message> Message Await(Net::ServerClient& client) {
        std::optional<Message> message;
        Kesk::Net::Bindings bindings(client.GetParser());
        bindings.On<Message>([&](const auto& m) {
            if (!message) message = m;
        });
        // Gives up after 5000 rounds; value() below then throws, so the test fails and does not
        // hang.
        for (int i = 0; i < 5000 && !message; ++i) {
            server.Poll(0.001f);
            clients.Update();
        }
        return message.value();
    }

    int LogIn(const std::wstring& account) {
        lobby.Connect("127.0.0.1", server.lobby.GetPort(), account, "secret", false);
        return Await<Lobby::FromServer::Auth>(lobby).Result;
    }

    int Create(const std::wstring& name) {
        lobby.Send(Lobby::ToServer::CreateCharacter{name, Constants::Duz});
        return Await<Lobby::FromServer::CreateCharacter>(lobby).Result;
    }

    int Select(const std::wstring& name) {
        lobby.Send(Lobby::ToServer::SelectCharacter{name});
        return Await<Lobby::FromServer::SelectCharacter>(lobby).Result;
    }

    int Delete(const std::wstring& name) {
        lobby.Send(Lobby::ToServer::DeleteCharacter{name});
        return Await<Lobby::FromServer::DeleteCharacter>(lobby).Result;
    }

    Lobby::FromServer::Join CreateStage(const std::wstring& password) {
        lobby.Send(Lobby::ToServer::CreateStage{{StringUtil::Hash(L"NormalScenario"), 0}, password});
        return Await<Lobby::FromServer::Join>(lobby);
    }

    // The order is fixed: the stage's key is given for a chosen hero. During the wait for
    // CreatePlayer, QuickSlotListed reports the end of loading.
    void EnterIsland() {
        LogIn(L"tester");
        Create(L"Ori");
        Select(L"Ori");
        stage.Connect("127.0.0.1", server.stage.GetPort(), CreateStage(L"").KeyCode);
        Await<InStage::FromServer::CreatePlayer>(stage);
    }

    void Connected() override {}
    void Disconnected() override { ++disconnected; }
    void QuickSlotListed(const std::vector<QuickSlot>&) override { stage.Send(InStage::ToServer::LoadEnd{1}); }

    // Has to stay ahead of the three references, which are taken from it as the members are
    // initialised in order.
    Net::ClientHolder clients;
    Net::LobbyClient& lobby = clients.GetLobbyClient();
    Net::StageClient& stage = clients.GetStageClient();
    Net::PvpClient& pvp = clients.GetPvpClient();
    int disconnected = 0;
};

}

TEST_F(PlayTest, TheListedNamesBringTheirRefusals) {
    // Each row is carried through the steps before the one it is about, whose answer is then
    // compared. A row for DeleteCharacter logs in as tester, creates the name and takes the answer
    // of Delete.
    for (auto [request, name, result, meaning] : Refusals) {
        int answer = LogIn(request == Refusal::Account ? name : L"tester");
        if (request != Refusal::Account && request != Refusal::CreateCharacter) Create(name);
        if (request == Refusal::CreateCharacter) answer = Create(name);
        if (request == Refusal::DeleteCharacter) answer = Delete(name);
        if (request == Refusal::SelectCharacter) answer = Select(name);
        if (request == Refusal::StagePassword) Select(name), answer = CreateStage(name).Result;
        EXPECT_EQ(answer, result) << StringUtil::ToUtf8(meaning);
    }
}

TEST_F(PlayTest, CharactersBelongToTheirAccount) {
    LogIn(L"one");
    EXPECT_EQ(Create(L"Ori"), 0);
    // A name is taken for everybody, its owner included.
    EXPECT_EQ(Create(L"Ori"), 1);
    LogIn(L"two");
    EXPECT_EQ(Create(L"Ori"), 1);
    EXPECT_NE(Select(L"Ori"), 0);
    EXPECT_NE(Delete(L"Ori"), 0);
    // The failed Select left no hero chosen, so no stage can be made.
    EXPECT_NE(CreateStage(L"").Result, 0);
    LogIn(L"one");
    EXPECT_EQ(Delete(L"Ori"), 0);
    // Read anew from the file, so the deletion has been written and not just made in memory.
    EXPECT_TRUE(Characters(L"characters.xml").List(L"one").empty());
}

TEST_F(PlayTest, OddNamesAndASecondLogInAreRefused) {
    EXPECT_EQ(LogIn(L"one\x01"), 1);
    LogIn(L"one");
    EXPECT_EQ(Create(L"Alice"), 0);
    // Both are taken: alice differs from Alice only in case, and tova is the name of a resident.
    for (std::wstring name : {L"alice", L"tova"}) EXPECT_EQ(Create(name), 1);
    for (std::wstring name : {std::wstring(L"Ori\x08"), std::wstring(1023, L'a')}) EXPECT_EQ(Create(name), 3);
    EXPECT_EQ(Characters(L"characters.xml").List(L"one").size(), 1);

    // A second set of clients, as connecting the first one again would end the session that has to
    // be in the way.
    Net::ClientHolder others;
    others.GetLobbyClient().Connect("127.0.0.1", server.lobby.GetPort(), L"one", "secret", false);
    EXPECT_EQ(Await<Lobby::FromServer::Auth>(others.GetLobbyClient()).Result, 5);
}

TEST_F(PlayTest, NobodyIsAFriendAndBlocked) {
    namespace Ask = Lobby::ToServer::KeskCommunity;
    namespace Answer = Lobby::FromServer::KeskCommunity;
    LogIn(L"tester");
    Create(L"Ori");
    Select(L"Ori");
    for (int number = 0; number < 21; ++number)
        server.characters.Create(L"guests", Format(L"Guest%d", number), Constants::Duz);
    auto add = [&](const std::wstring& name, bool isFriend) {
        lobby.Send(Ask::AddFriend{name, isFriend});
        return Await<Answer::AddFriend>(lobby).Result;
    };
    auto remove = [&](const wchar_t* name) {
        lobby.Send(Ask::RemoveFriend{name});
        return Await<Answer::RemoveFriend>(lobby).Result;
    };
    auto list = [&] {
        lobby.Send(Ask::ListFriends{});
        std::wstring names;
        for (const auto& row : Await<Answer::ListFriends>(lobby).FriendList)
            names += (row.IsFriend ? L"+" : L"-") + row.CharacterName;
        return names;
    };
    EXPECT_EQ(add(L"guest1", true), 0);
    EXPECT_EQ(add(L"Guest2", false), 0);
    // Refused in turn: a friend who is to be blocked, a blocked one who is to be a friend, the
    // hero himself and a name that nobody has.
    for (auto [name, isFriend] : {std::pair{L"Guest1", false}, {L"Guest2", true}, {L"Ori", true}, {L"Nobody", true}})
        EXPECT_EQ(add(name, isFriend), Answer::AddFriend::NoCharacter) << StringUtil::ToUtf8(name);
    EXPECT_EQ(list(), L"+Guest1-Guest2");
    EXPECT_EQ(remove(L"Guest2"), 0);
    EXPECT_NE(remove(L"Guest2"), 0);
    EXPECT_EQ(list(), L"+Guest1");
    // Guest1 is still a friend and is accepted again without taking a second place, so Guest0 to
    // Guest19 fill the 20 places and Guest20 is refused. Guest2 can be a friend now that his block
    // is gone.
    for (int number = 0; number < 21; ++number)
        EXPECT_EQ(add(Format(L"Guest%d", number), true), number < 20 ? 0u : uint32_t(Answer::AddFriend::ListFull))
            << number;
}

TEST_F(PlayTest, TheFullSquareLetsNobodyIn) {
    LogIn(L"tester");
    Create(L"Ori");
    Select(L"Ori");
    for (const SquareName& square : Squares) {
        lobby.Send(Lobby::ToServer::JoinSquare{square.name});
        EXPECT_EQ(Await<Lobby::FromServer::Join>(lobby).Result, square.status == 4 ? 6 : 0);
    }
}

TEST_F(PlayTest, WhoIsDeletedWhilePlayingLeavesHisNamesakeAlone) {
    EnterIsland();
    EXPECT_EQ(Delete(L"Ori"), 0);
    LogIn(L"other");
    EXPECT_EQ(Create(L"Ori"), 0);
    // The Ori found here is the deleted one, still on his island; the new Ori has not entered a
    // stage.
    server.FindPlayer(L"Ori")->Gain(5000);
    // Ends the session of the deleted Ori. What he gained must not be written to the hero of the
    // same name in the other account, who stays at level 1.
    server.stage.GetSessions().clear();
    EXPECT_EQ(Characters(L"characters.xml").List(L"other").at(0).Level, 1);
}

TEST_F(PlayTest, ThePlayGoesOnWhenNothingCanBeSaved) {
    // A directory in the place of the file keeps it from being written, and the one inside keeps
    // it from being simply replaced.
    std::filesystem::create_directories("characters.xml/in-the-way");
    EnterIsland();
    server.stage.GetSessions().clear();
    EXPECT_EQ(Create(L"Another"), 0);
}

TEST_F(PlayTest, TheNextIslandComesOnTheSameConnectionWithLivesAndCompany) {
    EnterIsland();
    Player* player = server.FindPlayer(L"Ori");
    player->lives = 2;
    player->stage.Bring(Tova);
    // The player belongs to the island he leaves, so the pointer is not used after this.
    ASSERT_TRUE(player->stage.MoveOn({Hash(IslandGroup), 1}));
    EXPECT_EQ(Await<InStage::FromServer::Stage>(stage).targetStage.Level, 1);
    stage.Send(InStage::ToServer::LoadEnd{1});
    EXPECT_EQ(Await<InStage::FromServer::CreatePlayer>(stage).lives, 2);
    ASSERT_EQ(server.GetStages().size(), 1);
    EXPECT_TRUE(server.GetStages()[0]->FindPlayer(Tova.name));
}

TEST_F(PlayTest, APasswordLeadsToItsIslandWhileThereIsAPlace) {
    LogIn(L"tester");
    Create(L"Ori");
    Select(L"Ori");
    auto join = [&](const wchar_t* password) {
        lobby.Send(Lobby::ToServer::JoinStage{password});
        return Await<Lobby::FromServer::Join>(lobby).Result;
    };
    // This square has a password too, here its name, yet JoinStage does not lead into it.
    auto square = server.OpenStage({Hash(SquareGroup), 0}, L"Quay");
    for (auto unknown : {L"ember", L"Quay", L""}) EXPECT_EQ(join(unknown), 3);
    auto island = server.OpenStage({Hash(IslandGroup), 0}, L"ember");
    EXPECT_EQ(join(L"ember"), 0);
    // Four others fill the island, so the right password now brings 6.
    for (auto name : {L"Una", L"Wim", L"Ada", L"Eve"}) island->Join(*server.characters.Create(L"others", name, 0));
    EXPECT_EQ(join(L"ember"), 6);
    // The island is still full, so the 5 shows that a ban counts before the lack of a place.
    island->banned.insert(L"Ori");
    EXPECT_EQ(join(L"ember"), 5);
    EXPECT_EQ(CreateStage(L"ember").Result, 5);
}

TEST_F(PlayTest, AKeyOpensOneStageOnce) {
    LogIn(L"tester");
    Create(L"Ori");
    Select(L"Ori");
    std::string key = CreateStage(L"").KeyCode;
    // The wrong key comes first to show that a failed try does not use up the right one.
    struct {
        std::string key;
        bool opens;
    } cases[] = {{key + "x", false}, {key, true}, {key, false}};
    for (auto& [tried, opens] : cases) {
        disconnected = 0;
        stage.Connect("127.0.0.1", server.stage.GetPort(), tried);
        for (int i = 0; i < 5000 && !disconnected && !stage.IsJoined(); ++i) {
            server.Poll(0.001f);
            clients.Update();
        }
        EXPECT_EQ(stage.IsJoined(), opens);
        EXPECT_EQ(disconnected, !opens);
    }
}

TEST_F(PlayTest, ThePvpChannelListsItsRooms) {
    LogIn(L"tester");
    Create(L"Ori");
    Select(L"Ori");
    server.characters.Create(L"guest", L"Wren", Constants::Duz);
    // In the second round pvp stays connected with Ori's room open, so the guest finds 1 + 3 = 4
    // rooms. The users stay at 4, as Ori is now in a room and Wren is the one outside.
    for (size_t rooms = 0; rooms < 2; ++rooms) {
        lobby.Send(Lobby::ToServer::JoinPvpChannel{L"Tidering"});
        auto admitted = Await<Lobby::FromServer::JoinPvpChannel>(lobby);
        if (rooms) admitted.KeyCode = server.Admit({L"guest", L"Wren"});
        Net::PvpClient guest;
        Net::PvpClient& client = rooms ? guest : pvp;
        client.Connect(admitted.ServerIp, admitted.Port, admitted.KeyCode);
        auto list = Await<Pvp::FromServer::RoomList>(client);
        EXPECT_EQ(list.Rooms.size(), rooms + 3) << "with those of the residents";
        EXPECT_EQ(list.Counts.size(), rooms + 3);
        EXPECT_EQ(list.Users.size(), 4) << "who is in no room, and the residents";
        client.Send(Pvp::ToServer::CreateRoom{L"", {.Title = L"Duel", .GameType = DeathMatch}});
        auto created = Await<Pvp::FromServer::CreateRoom>(client);
        EXPECT_EQ(created.Result, 0);
        EXPECT_NE(created.Info.Id, 0);
    }
}

TEST_F(PlayTest, AGameInTheRingStartsOnce) {
    LogIn(L"tester");
    Create(L"Ori");
    Select(L"Ori");
    lobby.Send(Lobby::ToServer::JoinPvpChannel{L"Tidering"});
    auto admitted = Await<Lobby::FromServer::JoinPvpChannel>(lobby);
    pvp.Connect(admitted.ServerIp, admitted.Port, admitted.KeyCode);
    Await<Pvp::FromServer::RoomList>(pvp);
    pvp.Send(Pvp::ToServer::CreateRoom{L"", {.Title = L"Duel", .GameType = DeathMatch}});
    const uint32_t id = Await<Pvp::FromServer::CreateRoom>(pvp).Info.Id;
    std::vector<uint32_t> results;
    std::map<uint32_t, uint32_t> states;
    // Bound across all three requests, as Await would keep only one answer.
    Kesk::Net::Bindings bindings(pvp.GetParser());
    bindings.On<Pvp::FromServer::StartGame>([&](const auto& m) { results.push_back(m.Result); });
    bindings.On<Pvp::FromServer::RoomStatusChanged>([&](const auto& m) { states[m.RoomId] = m.Status; });
    for (const wchar_t* map : {L"Nowhere", L"Tidering", L"Tidering"})
        pvp.Send(Pvp::ToServer::StartGame{{Hash(map), 0}});
    // The server answers in order, so once RoomInfo is here, the three answers before it are too.
    pvp.Send(Pvp::ToServer::RoomInfo{});
    Await<Pvp::FromServer::RoomInfo>(pvp);
    using enum Pvp::FromServer::StartGame::Refusal;
    EXPECT_EQ(results, (std::vector<uint32_t>{NoSuchMap, 0, AlreadyPlaying}));
    EXPECT_EQ(states, (std::map<uint32_t, uint32_t>{{id, PvpRoomInfo::Playing}}));
}

TEST_F(PlayTest, ARoomOfTheRingSaysWhyItLetsSomebodyStayOutside) {
    using enum Pvp::FromServer::JoinRoom::Refusal;
    // A list, since come hands out references that must survive later guests.
    std::list<Net::PvpClient> guests;
    auto come = [&](const wchar_t* name) -> Net::PvpClient& {
        server.characters.Create(L"guests", name, Constants::Duz);
        guests.emplace_back().Connect("127.0.0.1", server.pvp.GetPort(), server.Admit({L"guests", name}));
        Await<Pvp::FromServer::RoomList>(guests.back());
        return guests.back();
    };
    Net::PvpClient &ori = come(L"Ori"), &una = come(L"Una"), &wim = come(L"Wim"), &ada = come(L"Ada");
    PvpRoomInfo duel{.GameType = DeathMatch, .IsPrivateRoom = true, .IsRandomTeam = true};
    // One on each side, so Ori and one more fill the room.
    duel.MaxNumberOfMembersPerTeam = 1;
    ori.Send(Pvp::ToServer::CreateRoom{L"ember", duel});
    const uint32_t id = Await<Pvp::FromServer::CreateRoom>(ori).Info.Id;

    auto join = [&](Net::PvpClient& client, uint32_t room, const wchar_t* password) {
        client.Send(Pvp::ToServer::JoinRoom{room, password});
        return Await<Pvp::FromServer::JoinRoom>(client).Result;
    };
    auto watch = [&](Net::PvpClient& client) {
        client.Send(Pvp::ToServer::JoinRoomAsSpectator{id});
        return Await<Pvp::FromServer::JoinRoom>(client);
    };
    EXPECT_EQ(join(una, id, L""), WrongPassword);
    // The request to watch holds no password, so the private room turns away whoever has not given
    // the right one before.
    EXPECT_EQ(watch(una).Result, WrongPassword);
    EXPECT_EQ(join(una, id + 1, L"ember"), NoSuchRoom);
    EXPECT_EQ(join(una, id, L"ember"), 0) << "whoever stood in for a person makes room";
    EXPECT_EQ(join(una, id, L"ember"), AlreadyIn);
    // The room is full, but the right password given here is what lets Wim watch next.
    EXPECT_EQ(join(wim, id, L"ember"), OnlyToWatch);
    const auto watched = watch(wim);
    EXPECT_EQ(watched.Result, 0);
    ASSERT_EQ(watched.Spectator.size(), 1);
    EXPECT_EQ(watched.Spectator[0].CharacterName, L"Wim");
    ori.Send(Pvp::ToServer::Kick{L"Una", true});
    EXPECT_EQ(Await<Pvp::FromServer::QuitRoom>(una).Result, Pvp::FromServer::QuitRoom::Kicked);
    // The password is right and a place is free, as Ada shows next; the ban alone keeps Una out.
    EXPECT_EQ(join(una, id, L"ember"), Banned);
    EXPECT_EQ(join(ada, id, L"ember"), 0);

    ada.Send(Pvp::ToServer::Ready{});
    // Await returns the first Ready of whoever sent it, so Ori goes on waiting until it is Ada's
    // and starts only then.
    while (Await<Pvp::FromServer::Ready>(ori).CharacterName != L"Ada") {}
    ori.Send(Pvp::ToServer::StartGame{{Hash(L"Tidering"), 0}});
    const auto teams = Await<Pvp::FromServer::StartGame>(ori).Teams;
    ASSERT_EQ(teams.size(), 2);
    EXPECT_TRUE(teams[0].size() == 1 && teams[1].size() == 1) << "who watches is dealt to none";
}

}

/*
 * Sets two players, each with a lobby connection, party chat and friend list, against one test
 * server and checks what one learns of the other. Both have logged in and entered before a test
 * body starts. A test then acts on one player and polls with Comes until the effect reaches the
 * other, as news travels over sockets. System lines gather per player for the whole test, so a
 * line told twice fails.
 */
#include "community/OwnParty.h"
#include "net/protocol/Constants.h"
#include "net/protocol/LobbyClient.h"
#include "net/protocol/lobby/Characters.h"
#include "net/protocol/lobby/Community.h"
#include "runtime/locale/Locale.h"
#include "tests/community/ChatTest.h"

namespace Kesk::Vorxen::Community {
namespace {

using Text = const std::wstring&;
using namespace Net::Protocol::Lobby;

// Two players with accounts of their own.
class FriendListTest : public ChatTest {
protected:
    struct Player {
        void Enter(Text name) {
            lobby.Send(ToServer::SelectCharacter{name});
            party.SetCharacter({.CharacterName = name, .Level = 1});
            friends.Request();
            friends.AnnounceOnline();
        }
        // L"LoginFriend" becomes the key $UI.Global.SystemChat.Community_LoginFriend$, filled with
        // the friend's name.
        bool Reads(const wchar_t* key, Text name) const {
            return std::ranges::count(lines, Locale::LocalizeText(Format(L"$UI.Global.SystemChat.Community_%s$", key),
                                                 {{L"Runtime.FriendName", name}})) == 1;
        }

        // The order matters: party is built from lobby, friends refers into party, and heard goes
        // before the lines its lambda fills. The lambda keeps this, so a Player must stay at its
        // address.
        Net::LobbyClient lobby;
        OwnParty party{lobby};
        FriendList& friends = party.friends;
        std::vector<std::wstring> lines;
        std::shared_ptr<void> heard = friends.systemLine.Connect([this](Text line) { lines.push_back(line); });
    };

    FriendListTest() {
        for (auto [player, name] : {std::pair(&ann, L"Anna"), {&bob, L"Bobo"}}) {
            server.characters.Create(name, name, Constants::Vazuz);
            player->party.community.SetServer(L"127.0.0.1", server.partyChat.GetPort());
            player->lobby.Connect("127.0.0.1", server.lobby.GetPort(), name, "x", false);
            auto& sessions = server.lobby.GetSessions();
            // Waiting for one login before the next starts leaves Bob's session at the back, where
            // a later test picks it up.
            EXPECT_TRUE(Comes([&] { return !sessions.empty() && sessions.back().GetAccount() == name; }));
            player->Enter(name);
            EXPECT_TRUE(Comes([&] { return player->friends.HasCome() && player->party.community.IsConnected(); }));
        }
    }

    Player ann, bob;
};

TEST_F(FriendListTest, AFriendIsSeenComingGrowingAndGoing) {
    // Added in lower case, but the system line is to name him as Bobo.
    ann.friends.AddFriend(L"bobo");
    auto isSeen = [&](bool online, int level) {
        const FriendInfo* seen = ann.friends.Find(L"Bobo");
        return seen && seen->online == online && seen->classType == Constants::Vazuz && seen->level == level;
    };
    ASSERT_TRUE(Comes([&] { return isSeen(true, 1); }));
    EXPECT_TRUE(ann.Reads(L"Succeed_AddFriend", L"Bobo"));
    Forger stranger(server.partyRooms, "_Mallory"), cid(server.partyRooms, "_Cidi");
    cid.Say("NOTICE _Bobo :!FRIENDADDED");
    // The stranger did not say that he added Bobo, but gets the same answer as Cid. He asks first,
    // and his answer is looked up without polling once Cid has one.
    for (Forger* asker : {&stranger, &cid}) asker->Say("NOTICE _Bobo :!ISONLINE");
    EXPECT_TRUE(Comes([&] { return cid.heard.find("!FRIENDONLINE") != std::string::npos; }))
        << "when Anna has asked, too";
    EXPECT_NE(stranger.heard.find("!FRIENDONLINE"), std::string::npos) << "he may have added Bobo unheard";
    bob.party.SetLocalPlayer({.level = 2});
    EXPECT_TRUE(Comes([&] { return isSeen(true, 2) && ann.Reads(L"LevelupFriend", L"Bobo"); }));
    bob.lobby.Send(ToServer::DeselectCharacter{});
    EXPECT_TRUE(Comes([&] { return isSeen(false, 2) && ann.Reads(L"LogoutFriend", L"Bobo"); }));
    // Enter passes level 1 again, yet Ann is to go on seeing the 2 that Bob reached.
    bob.Enter(L"Bobo");
    EXPECT_TRUE(Comes([&] { return isSeen(true, 2) && ann.Reads(L"LoginFriend", L"Bobo"); }));
    bob.party.community.Disconnect(); // without a word
    ASSERT_TRUE(Comes([&] { return !server.partyRooms.IsPresent("_Bobo"); }));
    // A whisper that finds nobody turns the entry offline. Sent before the server had dropped
    // _Bobo, it could still have reached him.
    ann.party.community.SendPrivate(L"Bobo", L"still there?");
    EXPECT_TRUE(Comes([&] { return isSeen(false, 2); }));

    bob.party.community.Connect();
    ann.party.community.Disconnect();
    bob.friends.AddFriend(L"Anna");
    ASSERT_TRUE(Comes([&] { return bob.party.community.IsConnected() && bob.friends.Find(L"Anna"); }));
    // Connecting alone must tell Bob, as AnnounceOnline is not called again.
    ann.party.community.Connect();
    EXPECT_TRUE(Comes([&] { return bob.friends.Find(L"Anna")->online; })) << "though she was away when he added her";
}

TEST_F(FriendListTest, WhatTheServerRefusesHasItsReason) {
    using FromServer::KeskCommunity::AddFriend, FromServer::KeskCommunity::RemoveFriend;
    std::wstring told;
    auto heard = bob.friends.refused.Connect([&](Text key) { told += key + L' '; });
    auto& session = server.lobby.GetSessions().back();
    // NoCharacter and the 1 of RemoveFriend both read as InvalidCharacterName, ListFull as
    // TooManyFriends.
    for (auto result : {AddFriend::NoCharacter, AddFriend::ListFull}) session.Send(AddFriend{result, L"Pim", true});
    session.Send(RemoveFriend{1, L"Pim"});
    EXPECT_TRUE(Comes([&] { return told == L"InvalidCharacterName TooManyFriends InvalidCharacterName "; }));
    EXPECT_TRUE(bob.friends.friends.empty());
}

TEST_F(FriendListTest, WhoIsForgottenOrBlockedIsNamed) {
    auto reads = [&](Text line) { return Comes([&] { return std::ranges::count(ann.lines, line) == 1; }); };
    ann.friends.AddFriend(L"Bobo");
    ASSERT_TRUE(Comes([&] { return ann.friends.Find(L"Bobo"); }));
    ann.friends.RemoveFriend(L"Bobo");
    EXPECT_TRUE(reads(L"Bobo is no longer on your friend list."));
    EXPECT_TRUE(ann.friends.Block(L"Bobo") && reads(L"Bobo is now blocked.") && ann.friends.IsBlocked(L"Bobo"));
    EXPECT_TRUE(ann.friends.Unblock(L"Bobo") && reads(L"Bobo is no longer blocked."));
    EXPECT_FALSE(ann.friends.IsBlocked(L"Bobo") || ann.friends.Find(L"Bobo"));
}

TEST_F(FriendListTest, ThoseOnlineComeFirstUntilTheirStateTurnsTheOrder) {
    using List = FriendList;
    ann.friends.friends = {{L"Cid", false, 1, 9}, {L"Ada", true, 2, 5}, {L"Bo", true, 0, 7}};
    // The rows build on each other, as sorting by the same column again turns the order: ByName
    // gives Bo, Ada, then Ada, Bo. Cid is offline and stays last until the first ByState puts him
    // in front.
    for (auto [column, order] : {std::pair(List::ByName, L"BoAdaCid"), {List::ByName, L"AdaBoCid"},
             {List::ByClass, L"AdaBoCid"}, {List::ByClass, L"BoAdaCid"}, {List::ByLevel, L"BoAdaCid"},
             {List::ByLevel, L"AdaBoCid"}, {List::ByState, L"CidAdaBo"}, {List::ByState, L"AdaBoCid"}}) {
        ann.friends.Sort(column);
        std::wstring names;
        for (const FriendInfo& listed : ann.friends.friends) names += listed.name;
        EXPECT_EQ(names, order) << column;
    }
    ann.party.community.Disconnect();
    EXPECT_TRUE(Comes([&] { return std::ranges::none_of(ann.friends.friends, &FriendInfo::online); }));
}

}
}

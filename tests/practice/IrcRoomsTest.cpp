/*
 * Three people talk to one set of rooms without a server, and the replies they hear are compared
 * as text. Say hands over a line, and Take returns what a person has heard and empties it, so each
 * check has to clear what earlier lines left behind.
 */
#include "tests/practice/Person.h"

#include <gtest/gtest.h>

namespace Kesk::Vorxen::Practice {

class IrcRoomsTest : public testing::Test {
protected:
    IrcRooms rooms;
    Person ann{rooms, "ann"}, bob{rooms, "bob"}, cid{rooms, "cid"};
};

TEST_F(IrcRoomsTest, TellsWhoComesGoesAndLeads) {
    ann.Say("JOIN #deck");
    EXPECT_EQ(ann.Take(), "ann!u@h JOIN :#deck\npractice 353 ann = #deck :@ann\n");
    ann.Say("TOPIC #deck :At dusk");
    ann.Take();
    bob.Say("JOIN #deck");
    EXPECT_EQ(bob.Take(), "bob!u@h JOIN :#deck\npractice 332 bob #deck :At dusk\npractice 353 bob = #deck :@ann bob\n");
    EXPECT_EQ(ann.Take(), "bob!u@h JOIN :#deck\n");
    cid.Say("JOIN #deck");
    // Drops the news of cid's coming, so that the next check sees his message alone.
    ann.Take(), bob.Take();

    cid.Say("PRIVMSG #deck :ahoy there");
    EXPECT_EQ(cid.Take(), "");
    for (Person* other : {&ann, &bob}) EXPECT_EQ(other->Take(), "cid!u@h PRIVMSG #deck :ahoy there\n");
    rooms.Quit(ann);
    for (Person* other : {&bob, &cid}) EXPECT_EQ(other->Take(), "ann!u@h QUIT :gone\npractice MODE #deck +o bob\n");
    cid.Say("PART #deck");
    EXPECT_EQ(bob.Take(), "cid!u@h PART #deck\n");
    EXPECT_FALSE(rooms.IsPresent("ann"));
}

TEST_F(IrcRoomsTest, ARoomIsOpenToWhomItsLeaderWants) {
    // Ann alone already fills a room with a limit of 1. An invitation lets bob in but leaves +i
    // set, and the ban is still what he is told of afterwards. The ban comes last because nothing
    // undoes it.
    const struct {
        const char *rule, *undone, *refusal;
    } cases[] = {{"MODE #deck +k ember", "MODE #deck -k ember", "475"}, {"MODE #deck +l 1", "MODE #deck -l", "471"},
        {"MODE #deck +i", "INVITE bob #deck", "473"}, {"MODE #deck +b bob!*@*", nullptr, "474"}};
    ann.Say("JOIN #deck");
    for (const auto& [rule, undone, refusal] : cases) {
        ann.Say(rule);
        bob.Say("JOIN #deck");
        EXPECT_TRUE(bob.heard.starts_with(std::string("practice ") + refusal)) << rule << ": " << bob.heard;
        if (!undone) continue;
        ann.Say(undone);
        bob.Say("JOIN #deck");
        EXPECT_TRUE(bob.heard.starts_with("bob!u@h JOIN")) << undone << ": " << bob.heard;
        ann.Say("KICK #deck bob");
        EXPECT_EQ(rooms.Find("#deck")->members.size(), 1u);
    }
    cid.Say("MODE #deck +s");
    EXPECT_EQ(cid.Take(), "practice 482 cid #deck :You are not its operator\n");
}

}

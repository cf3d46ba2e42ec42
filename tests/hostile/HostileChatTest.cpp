/*
 * Sends random IRC lines from the party and guild chat servers to a client with its windows open,
 * while a monkey acts on it. Line wraps a sender, a command and a room around text from Control,
 * GuildControl or Word. Nothing checks what the client makes of a line; it must only survive and
 * be able to enter a stage again.
 */
#include "tests/hostile/Forger.h"
#include "tests/hostile/WholeStageTest.h"

namespace Kesk::Tests {

struct HostileChatTest : WholeStageTest {
    std::string Word() {
        // Cut while still wide text, so that no UTF-8 sequence is split.
        if (dice.OneIn(6)) return StringUtil::ToUtf8(forger.ForgeText().substr(0, 400));
        return dice.Pick({"0", "1", "1", "2", "4", "20", "255", "-1", "65535", "4294967295", "Tova", "Aldric"});
    }

    std::string Control() {
        std::string text = dice.Pick({"!USERINFO", "!LICENSES", "!READY", "!REQUESTINFO", "!REQUESTREADY",
            "!PREPARESTART", "!START", "!MASTERSTARTGAME", "!SECRETROOM", "!INVITEDENY", "!PREVIEWINFO",
            "!FRIENDJOINSTATE", "!FRIENDLEVELUP", "!FRIENDADDED", "!FRIENDONLINE", "!ISONLINE", "!GUILDLEVELUP"});
        // Zero to four arguments, whatever the command expects, as in "!READY!1!Tova", so commands
        // also meet too few and too many.
        for (uint32_t count = dice.Below(5); count--;) text += '!' + Word();
        return text;
    }

    std::string GuildControl() {
        std::string text = "&CONTROL&";
        text += dice.Pick({"CHANGEGRADE", "CHANGEGRADEAUTH", "CHANGEGRADENAME", "CHANGEGUILDLEVEL", "CHANGEGUILDMASTER",
            "CHANGEGUILDMESSAGE", "KICKED", "LEAVE", "LEVELUP"});
        // The first argument follows \b and is always there; up to two more follow \v.
        text += '\b' + Word();
        for (uint32_t count = dice.Below(3); count--;) text += '\v' + Word();
        return text;
    }

    std::string Line() {
        auto nick = [&]() -> std::string { return dice.Pick({"_Tova", "_Bram", "_Aldric", "_Nobody", "_", "x"}); };
        const std::string from = ':' + nick() + "!u@h ", room = dice.Pick({"#r", "#r", "#1", "#", "#Lobby"});
        const std::string to = dice.OneIn(2) ? room : "_Aldric";
        // All fourteen lines are built before one is picked, so a call spends the draws of all of
        // them, and a new kind of line changes the sequence for a given seed. The last kind
        // carries a random reply number from 300 to 499.
        return dice.Pick<std::string>(
            {from + "PRIVMSG " + to + " :" + Control(), from + "NOTICE " + to + " :" + Control(),
                from + "PRIVMSG " + to + " :" + GuildControl(), from + "PRIVMSG " + to + " :" + Word(),
                from + "JOIN :" + room, from + "PART " + room, from + "KICK " + room + " :" + nick(),
                from + "INVITE _Aldric :" + room, from + "QUIT :" + Word(), from + "TOPIC " + room + " :" + Control(),
                from + "MODE " + room + dice.Pick({" +o ", " -o ", " +l ", " +k ", " +b "}) +
                    (dice.OneIn(2) ? nick() : Word()),
                ":s 353 _Aldric = " + room + " :@" + nick() + ' ' + nick(),
                ":s 322 _Aldric " + room + ' ' + Word() + " :[+l " + Word() + "] " + Control(),
                ":s " + std::to_string(300 + dice.Below(200)) + " _Aldric " + room + " :" + Word()});
    }

    Forger forger;
    Dice& dice = forger.dice;
};

TEST_F(HostileChatTest, NoLineEndsTheClient) {
    Arrive();
    OpenWindows();
    int sent = 0;
    for (int count = 1; count <= Dice::Length(800); ++count) {
        for (auto* sessions : {&server.partyChat.GetSessions(), &server.guildChat.GetSessions()})
            for (auto& session : *sessions) session.Send(Line()), ++sent;
        if (count % 4 == 0) Run(0.01f);
        if (count % 20 == 0) Act();
        if (count % 200 == 0) Draw();
    }
    Run(1);
    // With a single session throughout, sent would be just the number of rounds, so this fails
    // unless more than one session was being written to.
    EXPECT_GT(sent, Dice::Length(800));
    Enter();
}

}

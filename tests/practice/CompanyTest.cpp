/*
 * Two people, one in the party rooms and one in the guild rooms, send a fixed script of chat
 * lines, and the whole talk is compared as one text called company. Say lets the company answer
 * and the server move on before it takes what the speaker has heard, so told keeps the order of
 * the script, and a changed line shifts all that follows.
 */
#include "tests/practice/Person.h"
#include "tests/practice/PracticeTest.h"
#include "tests/support/ShownText.h"

namespace Kesk::Vorxen::Practice {

class CompanyTest : public PracticeTest {
protected:
    void Say(Person& person, const std::string& line, float seconds = 1) {
        person.Say(line);
        server.company.Update();
        server.Step(seconds);
        told += "> " + line + "\n" + person.Take();
    }

    Person ann{server.partyRooms, "_Ann"}, bob{server.guildRooms, "_Bob"};
    std::string told;
};

// The date in a room's name isn't today's: residents begin with the same one and count on.
TEST_F(CompanyTest, ResidentsAreFriendsGuestsAndHosts) {
    Say(ann, "LIST");
    Say(ann, "LIST");
    for (const char* whisper : {"ahoy", "!ISONLINE", "!FRIENDADDED", "!FRIENDLEVELUP!3", "!REQUESTINFO!1"})
        Say(ann, std::string("PRIVMSG _Tova :") + whisper);
    for (const auto& [name, key, number] :
        {std::tuple{Tova.name, "", 0}, {Bram.name, " open", 0}, {Tova.name, "", 1}}) {
        // For number 1 the name ends in 20260101120001 instead of 20260101120000, so Tova's second
        // room differs from her first by its last digit alone.
        const std::string room = Format("#%u<P>2026010112000%d", StringUtil::Hash(name), number);
        Say(ann, "JOIN " + room + key);
        Say(ann, "PRIVMSG " + room + " :!READY!1", 4);
        Say(ann, "PART " + room);
    }
    Say(ann, "JOIN #deck");
    for (const char* name : {"_Tova", "_Nils"}) Say(ann, std::string("INVITE ") + name + " :#deck");
    Say(ann, "PRIVMSG #deck :!START!0!");
    Say(bob, "JOIN #Lanterns");
    Say(bob, "PRIVMSG #Lanterns :good evening");
    Tests::ExpectShown(StringUtil::ToUtf8(StringUtil::ToWide(told)), "company");
}

}

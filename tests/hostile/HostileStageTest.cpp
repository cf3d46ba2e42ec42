/*
 * Feeds forged stage messages to the client over several visits to a stage, with frames, monkey
 * actions and drawing in between. A visit ends after 1000 messages, when the total is reached or
 * when gui is gone, and the next one starts with another hero. Finally the client must enter once
 * more with its input unlocked.
 */
#include "tests/hostile/Forger.h"
#include "tests/hostile/WholeStageTest.h"

namespace Kesk::Tests {

using namespace Vorxen;

struct HostileStageTest : WholeStageTest {
    Forger forger;
};

// "spectator" is no stage but Tidering seen by an onlooker, with Tova brought in as company.
INSTANTIATE_TEST_SUITE_P(, HostileStageTest, testing::Values("square", "000101", "Tidering", "spectator"));

TEST_P(HostileStageTest, NoMessageEndsTheClient) {
    auto& client = Vorxen::Net::ClientHolder::Instance().GetStageClient();
    const bool watches = GetParam() == std::string("spectator");
    const std::wstring stage = watches ? L"Tidering" : StringUtil::FromUtf8(GetParam());
    const int total = Dice::Length(2000);
    LogLines log;
    Arrive();
    int sent = 0, visits = 0;
    while (sent < total) {
        auto place = OpenStage(stage);
        if (watches) place->Bring(Practice::Tova);
        Enter(place, Veteran(visits++ % 4), {.spectator = watches});
        forger.names.push_back(state->player.name);
        OpenWindows();
        for (int count = 0; count < 1000 && sent < total && gui;) {
            // Renewed for each message because objects come and go. The player's own serial stands
            // in three times, so that it is hit more often.
            forger.serials.assign(3, state->player.serial);
            for (const GUI::ObjectData& object : state->objects.All()) forger.serials.push_back(object.serial);
            Forger::Message message = forger.Forge(Forger::Stage);
            bool endsTheVisit = message.name == L"Way" || message.name == L"Stage" || message.name == L"StageMove";
            // Held back until 800 messages have been parsed, so that a visit isn't cut short
            // early.
            if (endsTheVisit && count < 800) continue;
            SCOPED_TRACE(StringUtil::ToUtf8(message.name));
            ASSERT_NO_THROW(client.GetParser().Parse(message.frame));
            ++sent;
            if (++count % 5 == 0) Run(0.01f);
            if (count % 25 == 0) Act();
            if (count % 250 == 0) Draw();
        }
        Run(1);
        requests.clear();
    }
    const int unheard = log.Count(L"Unbound message") + log.Count(L") dropped: ");
    std::cout << sent << " messages in " << visits << " visits, " << unheard << " unheard\n";
    EXPECT_LT(unheard, sent / 4);
    // For 2000 messages at most 39 visits, so visits that break off early on the whole make the
    // test fail.
    EXPECT_LT(visits, sent / 50);
    Enter();
    EXPECT_FALSE(gui->IsInputLocked());
}

}

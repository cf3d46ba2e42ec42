#include "gui/stageguimodule/all/CreateStageGUI.h"
#include "layers/StageBase.h"
#include "tests/hostile/Forger.h"
#include "tests/stage/StageTest.h"

namespace Kesk::Tests {

using namespace Vorxen;

struct HostileStageTest : StageTest, testing::WithParamInterface<const char*> {
    HostileStageTest() : StageTest({GUI::AddAll}) {}

    void OpenWindows() {
        for (const wchar_t* command : {L"Inventory", L"StateInfo", L"MagicInfo", L"MissionInfo", L"Community",
                 L"GuildInfo", L"ShowMinimap", L"CashInventory"})
            gui->ProcessCommand(command);
    }

    Forger forger;
};

INSTANTIATE_TEST_SUITE_P(, HostileStageTest, testing::Values("square", "000101", "Tidering"));

TEST_P(HostileStageTest, NoMessageEndsTheClient) {
    auto& client = Vorxen::Net::ClientHolder::Instance().GetStageClient();
    for (int visit = 0; visit < Dice::Length(4); ++visit) {
        requests.clear();
        Enter(StringUtil::FromUtf8(GetParam()), Veteran(visit % 4));
        forger.names.push_back(state->player.name);
        OpenWindows();
        for (int count = 0; count < 1500 && gui; ++count) {
            forger.serials.assign(3, state->player.serial);
            for (const GUI::ObjectData& object : state->objects.All()) forger.serials.push_back(object.serial);
            Forger::Message message = forger.Forge(Forger::Stage);
            bool endsTheVisit = message.name == L"Way" || message.name == L"Stage" || message.name == L"StageMove";
            if (endsTheVisit && count < 1200) continue;
            SCOPED_TRACE(StringUtil::ToUtf8(message.name));
            ASSERT_NO_THROW(client.GetParser().Parse(message.frame));
            if (count % 5 == 0) Run(0.01f);
            if (count % 150 == 0) Draw();
        }
        Run(1);
    }
    Enter();
    EXPECT_FALSE(gui->IsInputLocked());
}

}

/*
 * Checks what the publisher's service hears when the hero gains a level or a stage opens. Server
 * messages and object changes alter the shared state, PublisherReports turns them into calls
 * through the GarnoManager, and a fake service decodes the requests into text. The test takes that
 * text after each step, so an expectation covers only what is new since the last one.
 */
#include "layers/PublisherReports.h"

#include "Info/InfoDatabase.h"
#include "displaydata/DisplayDatabase.h"
#include "gui/clientlogic/ObjectTable.h"
#include "net/protocol/stage/Combat.h"
#include "publisher/Schema.h"
#include "tests/fakeserver/FakeServer.h"

namespace Kesk::Vorxen::Mirvo::Layers {

using namespace VorxenUIForCEGUI::GUI;

struct PublisherReportsTest : Tests::StateTest {
    struct Publisher : GrcoGame::IService {
        explicit Publisher(std::wstring& heard) : heard(heard) {}
        bool CallGRFunc(uint32_t code, std::string_view request, std::string&) override {
            using namespace GarnoManager;
            // The request is decoded with the schema whose code it matched, so the indexes below
            // follow that schema's order of fields.
            if (const Schema& level = FindSchema("ChangeMyLevel"); level.code == code) {
                Record told = FromBuffer(level, request);
                heard += Format(L"level %x %x, ", told.values[3].GetU32(), told.values[4].GetU32());
            }
            if (const Schema& notify = FindSchema("CustomNotify"); notify.code == code)
                heard += FromBuffer(notify, request).values[1].records.front()["text"].text + L", ";
            return false;
        }
        std::string TakeEvent(int64_t) override { return {}; }
        std::wstring& heard;
    };

    PublisherReportsTest() { publisher.isAttached = publisher.client.isLoggedIn = true; }

    std::wstring TakeHeard() { return std::exchange(heard, {}); }

    // Must stay above publisher, whose service keeps a reference to it; reports in turn needs
    // publisher built first.
    std::wstring heard;
    GarnoManager::GarnoManager publisher{std::make_unique<Publisher>(heard)};
    PublisherReports reports{state, publisher};
};

TEST_F(PublisherReportsTest, TellsOfTheHerosLevelsAndOfStagesThatOpen) {
    Enter(L"000101", Constants::Vire, 10);
    AddPlayer(5, L"Bram");
    // Both reach level 11, but only the hero's is told. The 11 is the low byte, 0b, of 5010b, and
    // PvP level 2 later turns the 01 above it into 02.
    for (uint32_t who : {5u, Me}) server.Tell(FromServer::LevelUp{who, 11, true});
    EXPECT_EQ(TakeHeard(), L"level 5010b 100, ");
    state.objects.PvpLevelUp(Me, 2);
    EXPECT_EQ(TakeHeard(), L"level 5020b 200, ");

    auto& stages = MirvoBase::DisplayDatabase::Instance().ObjectInfos.StageInfos;
    const uint32_t here = state.place.location.StageGroupHash, other = StringUtil::Hash(L"Vaults");
    for (auto [group, name] : {std::pair(here, L"here"), {other, L"there"}})
        for (size_t level : {0, 1})
            stages.Find(Database::DatabaseInstance().stageGroupManager.Retrieve(group)->StageHashes[level])
                ->AcquireEventMessage = name + std::to_wstring(level);
    for (uint32_t who : {5u, Me}) server.Tell(FromServer::AcquireLicense{who, {other, 1}});
    EXPECT_EQ(TakeHeard(), L"there1, ");
    server.Tell(FromServer::AcquireLicense{Me, {here, 0}});
    EXPECT_EQ(TakeHeard(), L"") << "before he has won";
    // The licence for level 0 stays untold until the victory, which names level 1, the next one.
    // The licence for level 1 then adds nothing.
    for (bool won : {false, true}) server.Tell(FromServer::MissionClear{won});
    EXPECT_EQ(TakeHeard(), L"here1, ");
    server.Tell(FromServer::AcquireLicense{Me, {here, 1}});
    EXPECT_EQ(TakeHeard(), L"") << "the victory has told it";
}

}

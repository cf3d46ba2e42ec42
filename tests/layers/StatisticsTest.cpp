/*
 * Sends stage messages through a parser to a Statistics object and reads back the file it writes.
 * The object is given the parser when it is made, so it must exist before the first Receive. Where
 * it writes is taken from the setting logging/stage in the Config that all tests share; with an
 * empty value nothing is written.
 */
#include "layers/Statistics.h"
#include "net/protocol/stage/Combat.h"
#include "net/protocol/stage/Connection.h"
#include "net/protocol/stage/Items.h"
#include "net/protocol/stage/Objects.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Kesk::Vorxen::Mirvo::Layers {

namespace FromServer = Net::Protocol::Stage::FromServer;

class StatisticsTest : public testing::Test {
protected:
    StatisticsTest() { Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring()); }

    template <class Message> void Receive(const Message& message) {
        // The message is written to bytes and parsed again, as if it came from the network; it
        // must fit the 65536 bytes.
        std::vector<std::byte> buffer(1 << 16);
        parser.Parse(Kesk::Net::StreamWriter(buffer).Write(message));
    }

    // The file's lines without their times, columns by blanks.
    static std::string ReadLines() {
        std::string lines;
        for (const auto& entry : std::filesystem::directory_iterator(".")) {
            std::string bytes = Tests::ReadFile(entry.path().string());
            // Two bytes make a character: the first two of the file are skipped, then the first of
            // each pair is kept, which is right for plain ASCII only.
            for (size_t i = 2; i + 1 < bytes.size(); i += 2) lines += bytes[i] == '\t' ? ' ' : bytes[i];
        }
        return lines;
    }

    Tests::TemporaryFolder folder;
    Kesk::Net::DynamicParser parser;
};

TEST_F(StatisticsTest, SumsUpEachStage) {
    const uint32_t murkle = StringUtil::Hash(L"Murkle");
    Config::ConfigInstance().Set(L"logging", L"stage", L"stage.txt");
    {
        // Destroyed at the end of the block, before the file is read, so that nothing it holds
        // back is missing.
        Statistics statistics(parser);
        Receive(FromServer::Stage{.targetStage = {.StageGroupHash = 5, .Level = 90}});
        Receive(FromServer::CreatePlayer{.level = 12});
        Receive(FromServer::CreatePlayer{.level = 12});
        Receive(FromServer::CreateNonPlayer{.objectserial = 3, .charactername = murkle});
        Receive(FromServer::XpGain{.storyXp = 40});
        Receive(FromServer::DestroyObject{.Serial = 3, .Type = 1});
        Receive(FromServer::DestroyObject{.Serial = 4, .Type = 1}); // never created
        Receive(FromServer::CreateItem{.itemname = 6});
        Receive(FromServer::AcquireItem{.itemid = 6});
        Receive(FromServer::MissionClear{.success = true, .elapstime = 2});
    }
    // Emptied again, as the next test counts on nothing being written.
    Config::ConfigInstance().Set(L"logging", L"stage", L"");

    std::string lines = ReadLines(), npc = Format("%d Murkle $Npc.Murkle$", murkle);
    // Tabs have become blanks, so an empty column shows as two in a row. The object with serial 4
    // was never created and isn't counted: the last column for Murkle stays 1.
    for (const std::string& part : std::vector<std::string>{
             "StageStarted 5 90 \n",
             "Log NPCs Created " + npc + " 0.000000 0.000000 0.000000\n",
             "Log NPCs GetExp 40\n",
             "Statistics Stages StageCleared 5 90  2.000000 40 12 1 MissionSuccess\n",
             "Statistics NPCs " + npc + " 1 1\n",
             "Statistics Items 6   1 1\n",
             "StageEnded 5 90 \n",
         })
        EXPECT_NE(lines.find(part), lines.npos) << part << " not in\n" << lines;
}

TEST_F(StatisticsTest, WritesNothingUnlessAsked) {
    Statistics statistics(parser);
    Receive(FromServer::XpGain{.storyXp = 40});
    EXPECT_EQ(ReadLines(), "");
}

}

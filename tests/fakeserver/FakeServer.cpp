/*
 * Sets up a stage over the shipped data for tests that play the server's part. Enter finds the
 * stage, begins it and sends the messages that bring in the local player, after which AddPlayer
 * and AddNpc bring in others. The server's messages go through the parser of the connection, and
 * the notices that the stage raises are gathered in boxes and lines.
 */
#include "tests/fakeserver/FakeServer.h"

#include "Info/InfoDatabase.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

namespace Kesk::Tests {

using namespace Vorxen;
using namespace VorxenUIForCEGUI::GUI;

static bool FindData() {
    // A static, so the search path is added once however many fixtures are made. The result
    // initializes the first member, which puts the data in place before the state is built.
    static bool found = (Resource::ResourceInstance().AddSearchPath((SourceFolder() / "data").wstring()), true);
    return found;
}

StateTest::StateTest()
    : data(FindData()), heardBoxes(state.notices.box.Connect([this](auto& text) { boxes.push_back(text); })),
      heardLines(state.notices.line.Connect([this](auto& line) { lines.push_back(line.text); })) {}

void StateTest::Enter(const std::wstring& stageId, int classType, uint16_t level, uint32_t money) {
    std::optional<StageLocation> place;
    // The place is the group's hash and the position of the stage within the group. The first
    // match wins, as the inner loop does not run once a place is found.
    for (auto& [hash, group] : Database::DatabaseInstance().stageGroupManager.StageGroups)
        for (size_t i = 0; i < group.StageHashes.size() && !place; ++i)
            if (group.StageHashes[i] == StringUtil::Hash(stageId)) place = {group.Name.hash, uint16_t(i)};
    // A failed ASSERT leaves this method but not the test that called it.
    ASSERT_TRUE(place && state.BeginStage(L"Alice", *place));
    server.Tell(
        FromServer::CharacterInfo{.classtype = uint32_t(classType), .level = level, .pvpLevel = 1, .money = money});
    server.Tell(FromServer::CreatePlayer{.playerserial = Me,
        .classtype = uint32_t(classType),
        .charactername = L"Alice",
        .level = level,
        .pvpLevel = 1,
        .hp = 1,
        .team = 1});
}

void StateTest::AddPlayer(uint32_t serial, const std::wstring& name, uint16_t team) {
    server.Tell(FromServer::CreatePlayer{
        .playerserial = serial, .charactername = name, .level = 5, .pvpLevel = 1, .hp = 1, .team = team});
}

void StateTest::AddNpc(uint32_t serial, const std::wstring& name, uint16_t team) {
    server.Tell(FromServer::CreateNonPlayer{
        .objectserial = serial, .charactername = StringUtil::Hash(name), .hp = 1, .team = team});
}

std::wstring StateTest::BoxText(const std::wstring& key) {
    std::wstring text = Locale::LocalizeText(L"$UI.Global.MessageBox." + key + L'$');
    // A text that still starts with '$' is a key without a translation.
    EXPECT_FALSE(text.starts_with(L'$')) << StringUtil::ToUtf8(text);
    return text;
}

}

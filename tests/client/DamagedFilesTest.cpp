/*
 * Plays the game with files that are cut in half, empty, filled with foreign content or
 * unreadable, and checks that it goes on. PutDamaged makes the copies. The parameterized fixture
 * spoils the player's own files and some dispensable ones before the game starts, while the
 * PlayTest cases put their copies into "shipped" during play: one file at a time for a stage, many
 * at once for the windows. A copy has to be in place before the game reads that file, so the order
 * of the steps matters.
 */
#include "Info/InfoDatabase.h"
#include "runtime/locale/Locale.h"
#include "tests/client/PlayTest.h"

namespace Kesk::Vorxen::Mirvo {

namespace fs = std::filesystem;

enum class Damage { Cut, Empty, Mistyped, Unreadable };

constexpr Damage Damages[] = {Damage::Cut, Damage::Empty, Damage::Mistyped, Damage::Unreadable};

// Puts a damaged copy of a shipped file there; of what isn't shipped, the bytes say nothing.
static void PutDamaged(const fs::path& folder, const std::string& file, Damage damage) {
    const fs::path shipped = Tests::SourceFolder() / "data" / file, copy = folder / file;
    const std::string whole = fs::exists(shipped) ? Tests::ReadFile(shipped) : "<kesk><item";
    // An earlier call may have left a folder under this name, which would keep the file from being
    // written.
    fs::remove_all(copy);
    fs::create_directories(damage == Damage::Unreadable ? copy : copy.parent_path()); // rights don't hold root back
    if (damage == Damage::Cut) Tests::WriteFile(copy, whole.substr(0, whole.size() / 2));
    if (damage == Damage::Empty) Tests::WriteFile(copy, "");
    // This is well-formed XML, so parsing succeeds and the damage shows only to code that looks
    // for the elements it expects.
    if (damage == Damage::Mistyped) Tests::WriteFile(copy, "<kesk><KeyInptu Code='KEY_A'/></kesk>");
}

// A base class of its own, because bases are constructed in the order they are listed: the log
// already listens while PlayTest's constructor runs, which a member of the fixture couldn't do.
struct Listening { // before the game starts
    Tests::LogLines log;
};

class DamagedFilesTest : protected Listening, public PlayTest, public testing::WithParamInterface<Damage> {
protected:
    // What the player has, and what the game can do without.
    static constexpr const char *Own[] = {"config.xml", "KeyInput_MirvoLobby.xml", "KeyInput_MirvoSquare.xml",
        "KeyInput_MirvoClient.xml", "CustomProfile.xml", "ChattingSetting.b", "UserHistory.b", "IgnoreList.xml",
        "completeTable.xml"},
                                *Spare[] = {"ReportInfo.xml", "ui2/Icon.png", "ui2/Images/Cursor.png",
                                    "Sounds/SoundGroups.xml", "Scene/figures/gull.xml", "Locale/English/Tools.xml"};

    // GetParam() can be used before the WithParamInterface base exists, because it is static and
    // GoogleTest sets the parameter before it creates the fixture.
    DamagedFilesTest()
        : PlayTest([] {
              for (const char* file : Own) PutDamaged(".", file, GetParam());
              PutDamaged(".", "history.txt", GetParam()); // of which any text will do
              for (const char* file : Spare) PutDamaged("shipped", file, GetParam());
              Config::ConfigInstance().Set(L"graphics", L"profile", L"0");
          }) {}
};

TEST_P(DamagedFilesTest, TheGameGoesOn) {
    Go(SquarePage);
    EnterSquare();
    Practice::SayWord(*FindHero(), L".go NormalScenario 0");
    ASSERT_TRUE(Comes([&] { return FindHero() && !FindHero()->stage.IsSquare(); }));
    AwaitArrival();
    Save(L"damaged");
    for (const char* file : Own) {
        // Mistyped files may go unmentioned unless they are key settings: CustomProfile.xml has to
        // be in the log when cut, but not when mistyped. The files in Spare and history.txt aren't
        // checked here.
        bool saysNothing = GetParam() == Damage::Mistyped && !std::string_view(file).starts_with("Key");
        EXPECT_TRUE(saysNothing || log.Count(StringUtil::FromUtf8(file))) << file << " isn't named in the log";
    }
}

INSTANTIATE_TEST_SUITE_P(All, DamagedFilesTest, testing::ValuesIn(Damages));

TEST_F(PlayTest, AStageWithADamagedFileIsGivenUp) {
    Go(SquarePage);
    for (const char* file : {"Scene/stages/hushwood.xml", "Database/Stages/Hushwood.map"})
        for (Damage damage : Damages) {
            SCOPED_TRACE(Format("%s %d", file, int(damage)));
            Practice::Player& me = EnterSquare();
            Practice::SayWord(me, L".go NormalScenario 2");
            PutDamaged("shipped", file, damage); // the server has read its own
            // A map marked as loaded earlier in this process could hide the damage, so all of them
            // are marked as not loaded.
            for (auto& [name, map] : Database::DatabaseInstance().stageInfoManager.moveMaps) map.Loaded = false;
            // A new log for each round keeps a line from the round before from satisfying the
            // count below.
            Tests::LogLines log;
            EXPECT_EQ(AwaitMessage(), Kesk::Locale::LocalizeText(L"$UI.Global.MessageBox.GameOver_Damaged_File$"));
            EXPECT_GT(log.Count(StringUtil::FromUtf8(file)), 0);
            // The damaged copy goes before the next round, so that each round has a single damaged
            // file.
            fs::remove_all("shipped");
            AwaitButton(L"LobbySquareSelect/ConnectButton");
        }
}

// All windows but the lobby's, the parts of others, and the box that tells the player of a missing one.
TEST_F(PlayTest, DamagedWindowsAreMissing) {
    Go(SquarePage);
    int number = 0;
    // The kinds of damage are dealt out in turn: windows 0 to 3 get Cut, Empty, Mistyped and
    // Unreadable, and window 4 is cut again. The order of a directory_iterator is unspecified, so
    // a given window may get another kind on another machine.
    for (const auto& file : fs::directory_iterator(Tests::SourceFolder() / "data/ui2/Layouts"))
        if (std::string name = file.path().filename();
            !name.starts_with("Lobby") && name != "CharacterDisplayWindow.layout" && name != "MessageBox.layout" &&
            name != "MoneyField.layout" && !name.ends_with("ItemRow.layout"))
            PutDamaged("shipped", "ui2/Layouts/" + name, Damages[number++ % std::size(Damages)]);
    for (bool isSquare : {true, false}) {
        if (isSquare) EnterSquare();
        else Practice::SayWord(*FindHero(), L".go NormalScenario 1");
        ASSERT_TRUE(Comes([&] { return FindHero() && FindHero()->stage.IsSquare() == isSquare; }));
        AwaitArrival();
        EXPECT_EQ(AwaitMessage(), Kesk::Locale::LocalizeText(L"$UI.Global.MessageBox.DamagedWindow$"));
        // The comma keeps both calls in the loop, so a frame runs after each key and the game can
        // react before the next one.
        for (int key = CEGUI::Key::One; key <= CEGUI::Key::F10; ++key) Press(key), Frame();
        if (!isSquare) continue;
        Practice::Player& hero = *FindHero();
        auto stand = [&](Math::Vector3 place) {
            hero.position = place;
            hero.Report();
        };
        for (Math::Vector3 shop : {Math::Vector3{1120, 0, 465}, {517, 0, 1036}, {540, 0, 240}}) {
            stand(shop);
            // The first wait shows that the shop was reached at all. Without it the second would
            // succeed at once, as he isn't occupied before.
            EXPECT_TRUE(Comes([&] { return hero.occupied; }));
            EXPECT_TRUE(Comes([&] { return !hero.occupied; })) << "no window keeps him there";
        }
        Practice::SayWord(hero, L".ask trade");
        EXPECT_EQ(AwaitMessage(), Kesk::Locale::LocalizeText(L"$UI.Global.MessageBox.Stage_Trade_Failed$"));
        stand({1580, 0, 360}); // the gate to the islands
        EXPECT_EQ(AwaitMessage(), Kesk::Locale::LocalizeText(L"$UI.Global.MessageBox.SelectStage_InitFail$"));
    }
    // Being told of missing windows mustn't have ended the game, and the way back to the
    // characters still has to work.
    EXPECT_FALSE(hasQuit);
    journey->GoTo({Destination::Characters});
    AwaitButton(L"LobbyCharacterSelect/RightButton");
}

}

/*
 * Writes small XML tables, loads them through the same function as the real ones and checks what
 * arrives, including defaults, duplicate keys and damaged entries. A damaged entry is expected to
 * cost only itself, so loading goes on and the lookup or an empty set shows the loss. Two tests go
 * further: one reads the game's own tables and checks their references, the other draws a table's
 * picture over the scene and compares the pixels with those of a GUI window.
 */
#include "gui/drawing/ScreenSprite.h"
#include "gui/drawing/UiTables.h"
#include "net/protocol/Constants.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/screen/Painter.h"
#include "tests/support/Support.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

class TablesTest : public Tests::GuiTest {
protected:
    // Puts the text into a root element, since a loader expects a whole document. Each call
    // overwrites the same file, which is fine because the table is returned by value.
    template <class Table> Table Load(const std::string& text) {
        Tests::WriteFile("Table.xml", "<Table>" + text + "</Table>");
        return LoadUiTable<Table>(L"Table.xml");
    }

    Tests::TemporaryFolder folder;
};

TEST_F(TablesTest, ReadsWhatTheGameHas) {
    // Stands before the first use of the tables, so that complaints made while they load here are
    // counted at the end.
    Tests::LogLines log;
    EXPECT_EQ(UiResourceTables::Instance().chatBalloon.SpriteInfos.size(), 12);
    EXPECT_EQ(UiAnimationTables::Instance().levelUp.size(), 2);
    const GUIDatabase& voices = GUIDatabase::Instance();
    EXPECT_EQ(voices.voiceChatTables.size(), 7);
    // A group names its voices by number only. Each number must be found in the table of the same
    // type, and at() throws if a type has groups but no table.
    for (const auto& [type, groups] : voices.voiceChatIndexGroups)
        for (const auto& [index, group] : groups)
            for (const VoiceInfo& voice : group.GroupList)
                EXPECT_TRUE(Find(voices.voiceChatTables.at(type), voice.Number)) << type << " " << voice.Number;
    EXPECT_EQ(log.Count(L"no picture"), 0);
}

TEST_F(TablesTest, APictureOverTheSceneIsThatOfTheWindows) {
    auto look = [&] {
        screen.Run(0.02f);
        return screen.GetPixels();
    };
    const auto empty = look();
    View window = GetScreen().Add(L"Image/Picture");
    window.SetPosition(300, 200);
    window.SetSize(40, 40);
    window.SetImage(L"Mirvo/skill-slash");
    const auto shown = look();
    // The window has to go before the sprites are drawn, or its picture would stand in for theirs.
    // That it changed the screen at all is checked too, since otherwise two empty pictures would
    // agree.
    window.Destroy();
    EXPECT_TRUE(shown != empty);

    const std::string picture = "Material='ui2/Images/Materials.xml|Mirvo' Picture='Mirvo/skill-slash'";
    SpriteGroup sprite(
        Load<SpriteInfos>("<SpriteInfos><item key='a'><value " + picture + "/></item></SpriteInfos>")[L"a"]);
    // The only step lasts 9 seconds, far longer than the few frames of this test, so the picture
    // can't end before it is compared.
    AnimatedScreenSprite animation(
        Load<UiTableRecord>("<LoopInfo LoopType='0' LoopMax='1' PositionType='1'/><ActionTable>"
                            "<item key='0'><value Delay='9' Visible='1' " +
                            picture + "/></item></ActionTable>"));
    animation.SetLoop(true);
    for (SpriteGroup* drawn : {&sprite, static_cast<SpriteGroup*>(&animation)}) {
        drawn->GetQuad(0).position = {300, 200};
        // Draws only as long as it lives, which is one turn of the loop, so the two sprites don't
        // cover each other.
        Tests::Painter painter(screen, [&] { drawn->Draw(); });
        const auto over = look();
        int farthest = 0; // the edges are a little softer there
        // Compares the green channel alone, bits 8 to 15, and keeps the largest difference of a
        // pixel.
        for (size_t i = 0; i < over.size(); ++i)
            farthest = std::max(farthest, std::abs(int(over[i] >> 8 & 255) - int(shown[i] >> 8 & 255)));
        EXPECT_LT(farthest, 40);
    }
}

TEST_F(TablesTest, FallsBackToTheDefaultSprite) {
    const char* entries = "<SpriteInfos><item key='a'><value Material='1' Position='(1, 2)' Size='(3, 4)'/></item>"
                          "<item key='a'><value Material='2' Position='(0, 0)' Size='(0, 0)'/></item>";
    auto plain = Load<SpriteInfos>(entries + std::string("</SpriteInfos>"));
    EXPECT_EQ(FindOrDefault(plain, L"a")->Material, L"1") << "the first one counts";
    EXPECT_EQ(FindOrDefault(plain, L"a")->Size, (Math::Vector2{3, 4}));
    EXPECT_FALSE(FindOrDefault(plain, L"b"));
    // The key of the fallback is spelled this way in the tables, and the lookup depends on it. The
    // entry names no size, so it gets the 8 by 8 of its picture.
    auto other = Load<SpriteInfos>(
        entries + std::string("<item key='defualt'><value Material='3' Picture='Mirvo/solid'/></item></SpriteInfos>"));
    EXPECT_EQ(FindOrDefault(other, L"b")->Material, L"3");
    EXPECT_EQ(FindOrDefault(other, L"b")->Size, (Math::Vector2{8, 8}));
    // A position given together with a picture counts from the picture's corner and not from that
    // of the sheet, and a given size replaces the picture's own.
    auto part = Load<SpriteInfos>("<SpriteInfos><item key='a'><value Material='3' Picture='Mirvo/solid' "
                                  "Position='(1, 2)' Size='(3, 4)'/></item></SpriteInfos>");
    EXPECT_EQ(part[L"a"].Position, FindOrDefault(other, L"b")->Position + Math::Vector2(1, 2));
    EXPECT_EQ(part[L"a"].Size, (Math::Vector2{3, 4}));
    auto damaged = Load<SpriteInfos>("<SpriteInfos><item key='a'><value Material='1'/></item></SpriteInfos>");
    EXPECT_FALSE(FindOrDefault(damaged, L"a")) << "costs what it describes";
}

TEST_F(TablesTest, KeepsAnimations) {
    UiTableRecord animation;
    animation.LoopInfo.LoopMax = 2;
    ActionInfo& step = animation.ActionTable[3];
    // The alpha of 300 is beyond a colour's 255 but has to come back unchanged. The keys 3 and 5
    // also check that a gap between steps survives.
    step = {.Delay = 0.5f, .Material = L"sheet", .SrcPos = {1, 2}, .AlphaType = 2, .Alpha = 300, .MoveType = 4};
    step.MovePos = {5, 6};
    // A value without its type isn't kept, so reading gives the default scale of 1.
    step.ScaleValue = {7, 8}; // of no type
    ActionInfo& hidden = animation.ActionTable[5];
    hidden = step;
    // A hidden step loses its material and alpha and comes back with their defaults, but its
    // movement is kept.
    hidden.Visible = 0;
    animation.Save(L"Saved.xml");

    auto read = LoadUiTable<UiTableRecord>(L"Saved.xml");
    EXPECT_EQ(read.LoopInfo.LoopMax, 2);
    ASSERT_EQ(read.ActionTable.size(), 2);
    EXPECT_EQ(read.ActionTable[3].Material, L"sheet");
    EXPECT_EQ(read.ActionTable[3].SrcPos, (Math::Vector2{1, 2}));
    EXPECT_EQ(read.ActionTable[3].Alpha, 300);
    EXPECT_EQ(read.ActionTable[3].AlphaType, 2);
    EXPECT_EQ(read.ActionTable[3].MovePos, (Math::Vector2{5, 6}));
    EXPECT_EQ(read.ActionTable[3].ScaleValue, (Math::Vector2{1, 1}));
    EXPECT_EQ(read.ActionTable[5].Material, L"");
    EXPECT_EQ(read.ActionTable[5].Alpha, 255);
    EXPECT_EQ(read.ActionTable[5].MoveType, 4);
}

TEST_F(TablesTest, KnowsWhereHelpTextsStand) {
    auto tips =
        Load<TipInfos>("<TipInfos><item key='bag'><value Pos='(3, 4)' Width='120' Text='Your bag'/></item></TipInfos>");
    EXPECT_EQ(tips.at(L"bag").Pos, (Math::Vector2{3, 4}));
    EXPECT_EQ(tips.at(L"bag").Width, 120);
    EXPECT_EQ(tips.at(L"bag").Text, L"Your bag");
}

TEST_F(TablesTest, ShowsPhrasesEverywhereUnlessToldOtherwise) {
    // Only the sound is switched off here. The switches for the icon and the balloon are left out
    // and count as on, and a ping that isn't named is -1.
    auto phrases = Load<VoiceChatInfos>("<VoiceChatInfos><item key='1'><value ChatMessage='a' ChatSound='b' "
                                        "VoiceSoundPlay='0'/></item></VoiceChatInfos>");
    const VoiceChatInfo& phrase = phrases.at(1);
    EXPECT_FALSE(phrase.VoiceSoundPlay);
    EXPECT_TRUE(phrase.IconBallonDisplay && phrase.ChattingBallonDisplay);
    EXPECT_EQ(phrase.PingAnimation, -1);
}

TEST_F(TablesTest, ReadsChatTabs) {
    auto page = [](const std::string& messages) {
        return "<ChattingTabPages><item Command='' DisplayName='All' ToolTip='' DefaultString=''><Messages>" +
               messages + "</Messages></item></ChattingTabPages>";
    };
    // NormalChat stands there twice and must be kept once. An index past the last page and a
    // negative one both throw instead of giving some page.
    auto tabs = Load<ChattingTabPagesLoader>(
        page("<item value='NormalChat'/><item value='TeamChat'/><item value='NormalChat'/>"));
    EXPECT_EQ(tabs.GetChattingTabPageInfo(0).Messages, (std::set{Constants::ConvertStringToChatTypes(L"NormalChat"),
                                                           Constants::ConvertStringToChatTypes(L"TeamChat")}));
    EXPECT_THROW(tabs.GetChattingTabPageInfo(1), Exception);
    EXPECT_THROW(tabs.GetChattingTabPageInfo(-1), Exception);
    auto damaged = Load<ChattingTabPagesLoader>(page("<item value='Gossip'/>"));
    EXPECT_TRUE(damaged.GetChattingTabPageInfo(0).Messages.empty()) << "costs what it describes";
}

}

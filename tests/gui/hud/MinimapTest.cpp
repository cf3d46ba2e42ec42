/*
 * Tests the minimap with its fog, marks and pings, and the arrow that guides the hero to a distant
 * place. Most tests tell the client a message, let some time run and then read the map's markers,
 * fogs and pings directly. Others compare pixels to prove that a mark is really seen. Stage
 * positions become map pixels through StageToMap, and the corner of the drawing area has to be
 * added to get a place on the screen.
 */
#include "gui/clientlogic/ChatRules.h"
#include "gui/clientlogic/Match.h"
#include "gui/stageguimodule/minimap/CMinimapDlg.h"
#include "gui/stageguimodule/minimap/GuideArrow.h"
#include "practice/stage/Match.h"
#include "tests/gui/hud/HudTest.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

struct MinimapTest : HudTest {
    // The feature sets the pointers when it is added to a stage's GUI. That must happen after
    // construction, since the null initialisers below run once the base is built. Entering another
    // stage sets them anew.
    MinimapTest()
        : HudTest({[this](StageGUIBase& gui) { map = &gui.Add<CMinimapDlg>(), arrow = &gui.Add<GuideArrow>(); }}) {}
    bool IsMarked(uint32_t serial) { return std::ranges::count(map->markers, serial, &CMinimapDlg::Marker::serial); }

    CMinimapDlg* map = nullptr;
    GuideArrow* arrow = nullptr;
};

TEST_F(MinimapTest, AnEnemyIsSeenOnlyWhileOneOfOursIsNear) {
    // The hero is 600 away from the monster and doesn't reveal it. Pim at 500 is only 100 away
    // from it and does.
    Enter(L"000103");
    AddMonster(L"Murkle", Beside(600));
    EXPECT_FALSE(IsMarked(Monster));
    AddPlayer(L"Pim", Beside(500));
    // The marks and the fog need some time to follow what has changed, here and after Pim has
    // gone.
    Run(1.1f);
    EXPECT_TRUE(IsMarked(Monster));
    Math::Vector2 there = map->StageToMap(Beside(600));
    auto revealed = [&](const MinimapFog& fog) { return fog.IsRevealed(int(there.x), int(there.y)); };
    // The front fog shows what is in sight now and closes again when Pim leaves. The back one
    // keeps what has been seen once.
    ASSERT_EQ(map->fogs.size(), 2u);
    EXPECT_TRUE(revealed(map->fogs.front()));

    Tell(FromServer::DestroyObject{Other});
    Run(1.1f);
    Save(L"hud-fog");
    EXPECT_FALSE(IsMarked(Monster));
    EXPECT_FALSE(revealed(map->fogs.front()));
    EXPECT_TRUE(revealed(map->fogs.back()));
    // A place that can't be mapped gives one fixed point, whether it has a negative coordinate or
    // NaN. The point itself holds no NaN, or it would not equal itself.
    EXPECT_EQ(map->StageToMap({-5, 0, 10}), map->StageToMap({10, 0, NAN}));
}

TEST_F(MinimapTest, AMarkTellsWhoStandsThere) {
    // Runs first, so that the markers match the objects, and gives -1 for an object without a
    // mark.
    auto getMark = [&](uint32_t serial) {
        Run();
        auto marker = std::ranges::find(map->markers, serial, &CMinimapDlg::Marker::serial);
        return marker == map->markers.end() ? -1 : int(marker->type);
    };
    Enter(L"000101");
    // The first entry names its type so that the braced ones after it can take it. All three
    // figures use the serial Monster, so each has to be destroyed before the next is made.
    for (auto [name, team, mark] : {std::tuple(L"Murkle", uint16_t(2), CMinimapDlg::Monster),
             {L"Colossus", 2, CMinimapDlg::Boss}, {L"Apprentice", 1, CMinimapDlg::Friend}}) {
        AddMonster(name, Beside(50), Monster, team);
        EXPECT_EQ(getMark(Monster), int(mark)) << StringUtil::ToUtf8(name);
        Tell(FromServer::DestroyObject{Monster});
    }
    for (auto [team, mark] : {std::pair(uint16_t(2), CMinimapDlg::Player), {1, CMinimapDlg::Companion}}) {
        AddPlayer(L"Pim", Beside(50), team);
        EXPECT_EQ(getMark(Other), int(mark));
        EXPECT_EQ(map->markers.back().serial, state->player.serial) << "his own lies on top";
        // Who is shopping loses his mark, whichever team he belongs to.
        state->objects.SetShopping(Other, true);
        EXPECT_EQ(getMark(Other), -1);
        Tell(FromServer::DestroyObject{Other});
    }
    // On this stage the same team isn't enough: Pim is an ordinary player until he accepts and so
    // joins the party.
    Enter();
    AddPlayer(L"Pim", Beside(50));
    EXPECT_EQ(getMark(Other), int(CMinimapDlg::Player));
    Tell(FromServer::Accept{Other});
    EXPECT_EQ(getMark(Other), int(CMinimapDlg::Companion)) << "of the party";
}

TEST_F(MinimapTest, ASpectatorSeesWhoHasFallenAndClicksTheCameraThere) {
    auto stage = OpenStage(L"Tidering");
    // The rules are put in before anybody is brought to the stage, so both heroes join a match.
    stage->rules = std::make_unique<Practice::Match>(*stage, Practice::Match::Limits(), std::set<std::wstring>());
    stage->Bring(Practice::Tova, {Match::Blue});
    stage->Bring(Practice::Bram, {Match::Red});
    Enter(stage, Veteran(), {255, true});
    AddPlayer(L"Pim", {500, 0, 300});
    EXPECT_TRUE(map->fogs.empty());
    // First dead, then alive again, so the cross has to vanish as well as appear. The count is
    // compared with the bool: one cross for true, none for false.
    for (bool dead : {true, false}) {
        state->objects.PlayerDead(Other, dead);
        Run();
        if (dead) Save(L"hud-death-mark");
        auto marker = std::ranges::find(map->markers, Other, &CMinimapDlg::Marker::serial);
        ASSERT_NE(marker, map->markers.end());
        EXPECT_EQ(marker->dead, dead);
        EXPECT_EQ(std::ranges::count(ReadDrawn(), "Mirvo/glyph-close", &Tests::Drawn::what), dead) << "crossed out";
    }
    // Pim is only 20 away and the map has no fog, yet the monster stays unmarked for a spectator.
    AddMonster(L"Murkle", {520, 0, 300});
    EXPECT_FALSE(IsMarked(Monster)) << "nobody spots for him";

    std::wstring point;
    // The connection lasts as long as this variable, so it must be kept although nothing reads it.
    auto heard = gui->commands[L"SpectatorCamera"].Connect([&](const std::wstring& words) { point = words; });
    Math::Rect area = At(L"MainMiniMap/Draw").GetArea();
    Click(Math::Vector2{area.left, area.top} + map->StageToMap({500, 0, 300}));
    auto numbers = StringUtil::Split(point, L' ');
    ASSERT_EQ(numbers.size(), 2u);
    // The point goes from the stage to map pixels and back through a click, so it returns only
    // roughly.
    EXPECT_NEAR(StringUtil::ToFloat(numbers.front()), 500, 15);
    EXPECT_NEAR(StringUtil::ToFloat(numbers.back()), 300, 15);
    EXPECT_GT(CountChanges(area, [&] { state->match.cameraPosition = {500, 0, 300}; }), 50) << "a frame shows it";
}

TEST_F(MinimapTest, TheMapLiesOverTheSceneAndTheMarksOverTheMap) {
    Enter();
    const Math::Rect area = At(L"MainMiniMap/Draw").GetArea();
    const Math::Vector3 there = Beside(150);
    const Math::Vector2 at = Math::Vector2{area.left, area.top} + map->StageToMap(there);
    // The box is 10 by 10, so more than 20 of its 100 pixels must change. A mark hidden under the
    // map would change none.
    EXPECT_GT(CountChanges({at.x - 5, at.y - 5, at.x + 5, at.y + 5},
                  [&] {
                      AddPlayer(L"Pim", there);
                      Run();
                  }),
        20);
    EXPECT_GT(CountChanges({at.x - 12, at.y - 12, at.x + 12, at.y + 12},
                  [&] {
                      state->chat.called({.serial = Other, .icon = -1, .minimapAnimation = 0});
                      Run(0.3f);
                  }),
        20)
        << "he calls";
    // Type 2 is left out because its position is given in map pixels, and this one is a place on
    // the stage. Serials start at 1, and each ping is removed so that the next comparison begins
    // with a bare map.
    for (uint32_t type : {0, 1, 3, 4}) {
        auto mark = [&] { Tell(FromServer::AddMinimapPing{type + 1, there, type}), Run(0.3f); };
        EXPECT_GT(CountChanges({at.x - 20, at.y - 20, at.x + 20, at.y + 20}, mark), 20) << type;
        Tell(FromServer::RemoveMinimapPing{int32_t(type + 1)});
    }
    // Hiding the map must change over nine tenths of its area, which shows that it covers the
    // scene rather than letting it through.
    EXPECT_GT(CountChanges(area, [&] { map->Hide(); }), 0.9f * area.Width() * area.Height());
}

TEST_F(MinimapTest, TheOwnMarkPointsWhereTheHeroLooks) {
    Enter();
    const Math::Rect area = At(L"MainMiniMap/Draw").GetArea();
    for (bool right : {true, false}) {
        for (int frame = 0; frame < 2; ++frame) Draw();
        const Math::Vector2 at = Math::Vector2{area.left, area.top} + map->StageToMap(Beside(0));
        // The shift comes before the &, so bits 16 to 23 of the pixel are compared with 180.
        // Probed are points 3 to the left and 2 to the right of the mark's middle, both 3 above
        // it. While he looks right, only the left one is lit.
        auto isLit = [&](int x) { return (screen.GetPixel(int(at.x) + x, int(at.y) - 3) >> 16 & 255) > 180; };
        EXPECT_EQ(std::pair(isLit(-3), isLit(2)), std::pair(right, !right)) << "the arrow's wings lie behind him";
        // Turns him round for the second pass, where the other wing must be lit.
        Tap(L"L");
        Run(0.5f);
    }
}

TEST_F(MinimapTest, PingsStayExpireOrReplaceEachOther) {
    Enter();
    // Eight messages leave only five pings, so they aren't simply appended. Serials and types are
    // repeated on purpose, and the last type is one that no other test uses.
    for (auto [serial, type] : {std::pair(1u, 0u), {1, 0}, {0, 1}, {0, 1}, {2, 3}, {3, 3}, {4, 4}, {5, 99}})
        Tell(FromServer::AddMinimapPing{serial, Beside(100), type});
    Tell(FromServer::RemoveMinimapPing{0});
    EXPECT_EQ(map->pings.GetCount(), 5u);
    // Moves only the pings' own time on by 10. Two of the five end, and the other three stay until
    // they are removed by serial or replaced.
    map->pings.Update(10);
    EXPECT_EQ(map->pings.GetCount(), 3u);
    Tell(FromServer::RemoveMinimapPing{3});
    EXPECT_EQ(map->pings.GetCount(), 2u);
    Tell(FromServer::AddMinimapPing{4, Beside(200), FromServer::AddMinimapPing::SoleMark}); // takes over the other mark
    EXPECT_EQ(map->pings.GetCount(), 2u);
    // Serial 6 takes the place of the sole mark that serial 4 held. If it were added beside it,
    // there would be three, and two would be left after the removal instead of one.
    Tell(FromServer::AddMinimapPing{6, Beside(200), FromServer::AddMinimapPing::SoleMark});
    Tell(FromServer::RemoveMinimapPing{6});
    EXPECT_EQ(map->pings.GetCount(), 1u);

    Click(At(L"MainMiniMap/Minimize"));
    EXPECT_FALSE(map->IsVisible());
    Run(0.4f); // its button lies where the other did
    Click(At(L"MainMiniMap2/Maxmize"));
    EXPECT_TRUE(map->IsVisible());
}

TEST_F(MinimapTest, TheArrowShowsTheWayToWhatIsNotNear) {
    Enter();
    // The limit lies between 89 and 91: what is nearer needs no arrow.
    Tell(FromServer::AddMinimapPing{1, Beside(89), FromServer::AddMinimapPing::Arrow});
    EXPECT_FALSE(arrow->IsShown());
    Tell(FromServer::AddMinimapPing{1, Beside(91), FromServer::AddMinimapPing::Arrow});
    // Another serial's removal must leave this arrow alone, and it also outlasts the 4.6 seconds
    // that end an ArrowOnce below.
    Tell(FromServer::RemoveMinimapPing{2});
    Run(4.6f);
    EXPECT_TRUE(arrow->IsShown());
    // The same serial changes its kind. This arrow is shown even at a distance of 20, but only for
    // a while.
    Tell(FromServer::AddMinimapPing{1, Beside(20), FromServer::AddMinimapPing::ArrowOnce});
    EXPECT_TRUE(arrow->IsShown());
    Run(4.6f);
    EXPECT_FALSE(arrow->IsShown());

    const Math::Vector3 shop = Beside(300);
    // The 3 is the number by which RemoveGuide takes this guide away again. The place is passed as
    // x and z only.
    gui->ProcessCommand(Format(L"ShowGuide 3 5 %g %g", shop.x, shop.z)); // as a lesson does
    Run();
    EXPECT_TRUE(arrow->IsShown());
    // The pings lie 0, 50, 150 and 200 to the side of the hero, so that their marks don't cover
    // each other in what is compared.
    for (uint32_t type : {0, 1, 3, 4}) Tell(FromServer::AddMinimapPing{10 + type, Beside(50 * float(type)), type});
    Tell(FromServer::AddMinimapPing{20, {30, 0, 120}, 2}); // in the map's pixels
    Tests::ExpectDrawn(ReadDrawn(), "guide");
    // The shop lies towards positive x, so the arrow is expected 80 to 200 pixels right of his
    // feet and up to 120 above them. Removing the guide must change that part of the picture.
    const Math::Vector2 foot = gui->ToScreen(state->player.serial, L"root");
    EXPECT_GT(
        CountChanges({foot.x + 80, foot.y - 120, foot.x + 200, foot.y}, [&] { gui->ProcessCommand(L"RemoveGuide 3"); }),
        500)
        << "it lies to the right of him";
    EXPECT_FALSE(arrow->IsShown());

    // Directions count in steps of 45 degrees from positive z towards positive x. So {1, 0, 0} at
    // 90 degrees is 2, {-1, 0, -1} at 225 is 5 and {-1, 0, 1} at 315 is 7.
    for (auto [way, direction] : {std::pair(Math::Vector3{0, 0, 1}, 0), {{1, 0, 1}, 1}, {{1, 0, 0}, 2}, {{0, 0, -1}, 4},
             {{-1, 0, -1}, 5}, {{-1, 0, 1}, 7}})
        EXPECT_EQ(GuideArrow::GetDirection(way), direction);
}

}

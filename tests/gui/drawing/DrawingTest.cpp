/*
 * Checks what is drawn over the scene: line boxes, sprites, gauges, texts, slot shadows and
 * movies. Some tests only compare sizes and values; the others run a frame and read the pixels
 * back. What a test draws itself goes through a Painter, whose function is called in the frame, so
 * the order of the calls in it decides what covers what. Movies and slots live in windows instead,
 * and there the order in which windows and their users are destroyed matters, too.
 */
#include "gui/drawing/FlashBase.h"
#include "gui/drawing/LineBoxes.h"
#include "gui/drawing/ScreenSprite.h"
#include "gui/drawing/SlotCoolDown.h"
#include "gui/drawing/SpriteGauge.h"
#include "gui/drawing/Text.h"
#include "gui/drawing/TrailingBar.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/screen/Painter.h"
#include "tests/support/Support.h"

#include <CEGUI/GUIContext.h>
#include <CEGUI/Window.h>
#include <cmath>
#include <numbers>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Tests::GuiTest, Tests::Painter;

TEST_F(GuiTest, ALineBoxLetsItsColumnsShareRows) {
    RectLineBox box(UiResourceTables::Instance().chatBalloon);
    auto line = [](RectLineBox::Column column) { return RectLineBox::TextLine{Text::DefaultFont, L"Str", 0, column}; };
    // With the last argument the box shrinks to its text, which needs less than 60 of the 250.
    box.SetLines({line(RectLineBox::Whole)}, 250, true);
    // The frame adds 10 to the height; what is left is one row.
    float row = box.GetSize().y - 10;
    EXPECT_LT(box.GetSize().x, 60);
    box.SetLines({line(RectLineBox::First), line(RectLineBox::Second), line(RectLineBox::Whole)}, 250);
    // First and Second share a row and Whole takes the next, so three lines make two rows; 250 and
    // the frame of 10 make 260.
    EXPECT_EQ(box.GetSize(), (Math::Vector2{260, 2 * row + 10}));
}

TEST_F(GuiTest, DrawsWhatLiesOverTheScene) {
    const UiResourceTables& tables = UiResourceTables::Instance();
    SpriteGroup ground(SpriteInfo{{{0, 0}, {1024, 512}}, L"ui2/Images/Materials.xml|Mirvo"});
    ground.SetRealTexture(L"ui2/Images/LoadingBackdrop.png");
    // Stretches the sprite of 1024 by 512 over the whole screen.
    ground.GetQuad(0).size = {1024, 768};

    SpriteGroup gauge(tables.npcHpGauge), arrow(tables.arrow);
    gauge.SetVisible(true);
    gauge.GetQuad(0).position = {60, 60};
    gauge.GetQuad(1).position = {62, 62};
    // The second quad is the filling; its width shows the value, here 60 percent.
    gauge.GetQuad(1).size.x *= 0.6f;
    SpriteGauge sliver(tables.npcHpGauge);
    // Nothing left draws nothing, but the least rest keeps one full pixel, so that something alive
    // never looks dead.
    for (auto [health, width] : {std::pair(0.f, 0.f), {0.001f, 1.f}, {1.f, sliver.GetFillSize().x}}) {
        sliver.SetValue(health);
        EXPECT_EQ(sliver.GetQuad(1).size.x, width);
    }
    arrow.SetVisible(true);
    arrow.GetQuad(0).position = {180, 50};

    Text name, said(L"ui2/KeskFont/Old/Fonts.xml|TextBalloonLineBox", {.width = 150});
    name.SetStyle({.flags = Graphics::AlignCenter});
    name.SetText(L"Thornback 가시등");
    name.SetPosition({96, 40});
    // The text between the dollar signs is a name, to be replaced by the value given for it.
    said.SetText(L"Who lit the lantern on the Steps, $name$?", {{L"name", L"은가람 $UI$"}});
    said.SetPosition({300, 60});
    FrameSprite balloon(tables.chatBalloon), party(tables.chatSkyColorBalloon), store(tables.storeBalloon);
    // The frame is made to the measure of the text and put at the same place, and so lies around
    // it.
    balloon.SetSize(said.GetSize());
    balloon.SetPosition({300, 60});
    party.SetSize({120, 30});
    party.SetPosition({560, 60});
    party.SetTail(FrameSprite::BottomSide, 20);
    store.SetSize({126, 35});
    store.SetPosition({760, 60});

    ScreenSprite number(LoadUiTable<UiNumberRecord>(L"ui2/Stage/Numbers/criticaldmgAni.xml"), 5);
    number.SetSpacing(19);
    number.SetNumber(9037);
    number.Place({100, 180}, Center);

    // The burst of light for a new level, on its way.
    std::vector<std::unique_ptr<AnimatedScreenSprite>> levelUp;
    for (const UiTableRecord& animation : UiAnimationTables::Instance().levelUp) {
        levelUp.push_back(std::make_unique<AnimatedScreenSprite>(animation));
        levelUp.back()->Place({400, 300}, Center);
        levelUp.back()->SetLoop(true);
        // Five steps of 0.1 bring the animation to half a second; looping keeps a short one from
        // being over by then.
        for (int i = 0; i < 5; ++i) levelUp.back()->Update(0.1f);
    }

    // Drawn from back to front: the ground first, and the texts after the balloons they stand in.
    Painter painter(screen, [&] {
        ground.Draw();
        gauge.Draw();
        arrow.DrawRotated(0.8f);
        for (const FrameSprite* frame : {&balloon, &party, &store}) frame->Draw();
        for (const auto& sprite : levelUp) sprite->Draw();
        number.Draw();
        name.Draw();
        said.Draw();
    });
    screen.Run(0.01f);
    screen.Save(L"drawing");
    const auto whole = screen.GetPixels();
    // If the ground were missing or lay on top of nothing, one colour would fill most of the
    // screen; here the colour of the first pixel may cover less than a tenth of it.
    EXPECT_LT(std::ranges::count(whole, whole[0]), 1024 * 768 / 10) << "the ground lies below all";
}

TEST_F(GuiTest, ATrailFollowsItsGaugeOneWayOnly) {
    View bar = GetScreen().Add(L"ProgressBar/Health"), trail = GetScreen().Add(L"ProgressBar/Health");
    for (View gauge : {bar, trail}) gauge.SetSize(100, 12);
    auto expect = [&](float value, float trailing) {
        EXPECT_EQ(StringUtil::ToFloat(bar.GetProperty(L"CurrentProgress")), value);
        EXPECT_EQ(StringUtil::ToFloat(trail.GetProperty(L"CurrentProgress")), trailing);
    };
    // The bar jumps to its value and the trail comes after in steps of 0.25: from 1 to 0.75 on the
    // way to 0.5.
    TrailingBar health(bar, trail, TrailingBar::Falling, 0.25f);
    health.Reset(1);
    health.Set(0.5f);
    expect(0.5f, 1);
    health.Update(0.1f);
    expect(0.5f, 0.75f);
    // Going up, a falling trail does not lag but stands with its gauge at once.
    health.Set(1);
    expect(1, 1);

    // The last argument makes a step wait for a second: nothing has moved after 0.9, and one step
    // is done after 1.1.
    TrailingBar experience(bar, trail, TrailingBar::Rising, 0.25f, 1);
    experience.Reset(0.25f);
    experience.Set(0.75f);
    experience.Update(0.9f);
    expect(0.75f, 0.25f);
    experience.Update(0.2f);
    expect(0.75f, 0.5f);
    // Less than before means for a rising bar that it has begun anew, so the trail starts from 0
    // and not from the old 0.5.
    experience.Set(0.25f);
    expect(0.25f, 0);
    for (View gauge : {bar, trail}) gauge.Destroy();
}

TEST_F(GuiTest, ALabelCentresEachOfItsLines) {
    const std::wstring font = L"ui2/KeskFont/New/CommonFont.xml|StageCenterMsg";
    // W is much wider than i, so a size that left out the last letter would hardly differ.
    EXPECT_GT(Label(font, L"HW").GetSize().x, Label(font, L"Hi").GetSize().x + 3) << "its last letter is seen";
    EXPECT_EQ(Label(font, L"HW HW").GetSize().y, Label(font, L"HW").GetSize().y) << "no width, no second line";
    // The width of 260 breaks the text at its space, and being centred on y = 300, one line lies
    // above that height and one below.
    Label label(font, L"HHHHHHHH HH", Graphics::AlignCenter | Graphics::AlignMiddle, 260);
    Painter painter(screen, [&] { label.Draw({500, 300}); });
    screen.Run(0.01f);
    const auto pixels = screen.GetPixels();
    for (int top : {200, 300}) {
        // Starts with the edges crossed, so that the first lit pixel sets both; i % 1024 is its x.
        int left = 1024, right = 0;
        for (int i = top * 1024; i < (top + 100) * 1024; ++i)
            if (pixels[i] & 0xFFFFFF) left = std::min(left, i % 1024), right = std::max(right, i % 1024);
        // The ends of a line centred on 500 add up to 1000, as 450 and 550 do, whatever its
        // length.
        EXPECT_NEAR(left + right, 1000, 4) << top;
    }
}

TEST_F(GuiTest, PaintsTextsThatVanish) {
    // Counts every pixel that is not black, whatever its alpha.
    auto countLit = [&] { return std::ranges::count_if(screen.GetPixels(), [](uint32_t p) { return p & 0xFFFFFF; }); };
    Graphics::FontInfo font{.FontName = L"NanumGothic", .Size = 30, .Color = {1, 0, 0, 1}};
    TextBitmap text;
    text.SetTextInRect(font, L"Lantern", {300, 300, 500, 340}, Graphics::AlignRight);
    Painter painter(screen, [&] { text.Draw(); });
    screen.Run(0.01f);
    auto lit = countLit();
    EXPECT_GT(lit, 100);
    // Only 40 pixels wide now, so most of the word is cut off.
    text.SetTextInRect(font, L"Lantern", {300, 300, 340, 340});
    screen.Run(0.01f);
    EXPECT_LT(countLit(), lit) << "only the end is seen";

    text.SetText(font, L"Lantern", 3);
    // An empty fade is over at once: two frames later no pixel is left.
    text.StartFade({});
    screen.Run(0.01f);
    screen.Run(0.01f);
    EXPECT_EQ(countLit(), 0);
}

TEST_F(GuiTest, TakesTheShadowOffSlots) {
    std::vector<std::unique_ptr<SlotCoolDown>> slots;
    // Declared after the slots and therefore destroyed before them; each window frees itself
    // through DestroyWindow.
    std::vector<std::unique_ptr<CEGUI::Window, decltype(&MirvoCEGUI::DestroyWindow)>> windows;
    auto add = [&](const wchar_t* look, int column) {
        CEGUI::Window* window = MirvoCEGUI::CreateWindowFromLookNFeel(look);
        // Column n covers 40 + 50n to 80 + 50n, so its middle lies at 60 + 50n, 420; the probe
        // below counts on that.
        window->setArea(
            CEGUI::URect({0, 40.f + float(column) * 50}, {0, 400}, {0, 80.f + float(column) * 50}, {0, 440}));
        screen.widgets->GetRoot().addChild(window);
        return windows.emplace_back(window, &MirvoCEGUI::DestroyWindow).get();
    };
    const float angles[] = {0, 1, 30, 60, 100, 135, 200, 290, 359, 360};
    for (float angle : angles) {
        int column = int(slots.size());
        // The picture is added first, so the window with the shadow lies over it.
        View(add(L"Image/Picture", column)).SetImage(L"Mirvo/skill-slash");
        slots.push_back(std::make_unique<SlotCoolDown>(MirvoCEGUI::VirtualTexture::MakeName(L"Slot"), 40));
        slots.back()->SetActive(true);
        slots.back()->SetAngle(angle);
        slots.back()->ShowIn(*add(L"VirtualTexture/Template", column));
    }
    screen.Run(0.01f);
    screen.Save(L"cool-down");

    // Looks at a point 14 pixels from the middle, clockwise from the top: 90 degrees is x = 74, y
    // = 420 in the first column. Shadowed means darker there than the same point of the first
    // picture, by more than 10 over the three colours together.
    auto isDark = [&](size_t column, float degrees) { // beside the first, which has no shadow
        const float angle = degrees * std::numbers::pi_v<float> / 180;
        const int x = 60 + int(std::lround(14 * std::sin(angle))), y = 420 - int(std::lround(14 * std::cos(angle)));
        auto getLight = [&](int left) {
            const uint32_t pixel = screen.GetPixel(left, y);
            return int(pixel >> 16 & 255) + int(pixel >> 8 & 255) + int(pixel & 255);
        };
        return getLight(x + int(column) * 50) < getLight(x) - 10;
    };
    for (float angle : {20.f, 110.f, 200.f, 340.f}) EXPECT_TRUE(isDark(1, angle) && !isDark(9, angle)) << angle;
    // The shadow is gone up to the angle and remains after it: at 60, the point at 45 is light and
    // that at 75 is dark.
    for (size_t column = 2; column < 8; ++column)
        EXPECT_TRUE(!isDark(column, angles[column] - 15) && isDark(column, angles[column] + 15))
            << angles[column] << ": its edge turns like a clock's hand";
    // At 360 the turn is complete, and the slot switches itself off although it was set active
    // before.
    EXPECT_FALSE(slots[9]->IsActive());
}

TEST_F(GuiTest, AMovieOfAWholePageIsCutToItsFrame) {
    Tests::TemporaryFolder folder;
    // A white page with a black stripe from x = 200 to 300 over its whole height.
    Tests::WriteFile("Page.swf", "<movie width='1024' height='768' length='9'>"
                                 "<picture name='Mirvo/solid' x='512' y='384' width='1024' height='768'/>"
                                 "<picture name='Mirvo/solid' x='250' y='384' width='100' height='768' "
                                 "color='0xFF000000'/></movie>");
    View frame = MirvoCEGUI::CreateWindowFromLookNFeel(L"Image/Picture");
    screen.widgets->GetRoot().addChild(frame.Get());
    frame.SetSize(400, 120);
    frame.SetPosition(300, 200);
    FlashBase movies;
    ASSERT_TRUE(movies.LoadFile(0, L"Page.swf", {}, frame));
    movies.ShowAll();
    CEGUI::GUIContext& context = frame.Get()->getGUIContext();
    EXPECT_FALSE(context.getModalWindow()) << "what lies beside it can be used";
    movies.Play();
    screen.Run(0.1f);
    // The page is scaled by its width, 400 / 1024, so the middle of the stripe, 250, comes to
    // about 398 on the screen. It would then be 300 high, and the frame cuts it to 120: 500, 330
    // lies below the edge at 320.
    for (auto [x, y, covered] :
        {std::tuple(310, 210, true), {690, 310, true}, {397, 260, false}, {290, 260, false}, {500, 330, false}})
        EXPECT_EQ((screen.GetPixel(x, y) & 0xFFFFFF) == 0xFFFFFF, covered) << x << ", " << y;
    ASSERT_TRUE(movies.LoadFile(1, L"Page.swf"));
    movies.ShowAll();
    movies.Play();
    screen.Run(0.1f);
    for (auto [x, y] : {std::pair(3, 3), {1020, 3}, {3, 764}, {1020, 764}})
        EXPECT_EQ(screen.GetPixel(x, y) & 0xFFFFFF, 0xFFFFFFu) << "without a frame it fills the screen";
    EXPECT_TRUE(context.getModalWindow()) << "and nothing below it can be used";
    // A modal window takes every click, so both calls report that the mouse was used.
    EXPECT_TRUE(context.injectMouseButtonDown(CEGUI::LeftButton) && context.injectMouseButtonUp(CEGUI::LeftButton));
    frame.Destroy();
}

TEST_F(GuiTest, EndsMoviesAndFreesThem) {
    Tests::TemporaryFolder folder;
    Tests::WriteFile("Test.swf", "<movie width='512' height='512' length='0.2'/>");
    Tests::LogLines log;
    auto movies = std::make_unique<FlashBase>();
    int ends = 0;
    for (int id : {1, 2, 3}) EXPECT_TRUE(movies->LoadFile(id, L"Test.swf", {.stopped = [&] { ++ends; }}));
    EXPECT_FALSE(movies->LoadFile(4, L"Missing.swf"));
    movies->ShowAll();
    movies->Play();
    EXPECT_TRUE(movies->IsPlaying(2));
    // Stopped before a frame has run, the second movie never calls its handler, so only 1 and 3
    // are counted.
    movies->Stop(2);
    screen.Run(0.1f);
    EXPECT_TRUE(movies->IsPlaying());
    // 0.3 seconds in all are past the length of 0.2.
    screen.Run(0.2f);
    EXPECT_FALSE(movies->IsPlaying());
    EXPECT_EQ(ends, 2) << "the second one had not begun to move";
    movies->Play();
    screen.Run(0.1f);
    EXPECT_TRUE(movies->IsPlaying(1)) << "once more from the beginning";
    movies->Stop();

    // A parent may go first.
    CEGUI::Window* parent = MirvoCEGUI::CreateWindowFromLookNFeel(L"Image/Picture");
    screen.widgets->GetRoot().addChild(parent);
    Tests::WriteFile("Movies.xml",
        "<Movies><StringIndexTable><item key='1'><value WString='Test.swf'/></item></StringIndexTable></Movies>");
    // The key in the table becomes the number of the movie, 1 here.
    movies->LoadFiles(L"Movies.xml");
    movies->AttachTo(1, parent);
    EXPECT_EQ(parent->getChildCount(), 1);
    movies->ShowAll();
    screen.Run(0.01f);
    // Destroying the parent takes the window of the movie with it; the frame and the Clear that
    // follow have to manage without it.
    MirvoCEGUI::DestroyWindow(parent);
    screen.Run(0.01f);
    movies->Clear();

    // The first that ends takes all with it.
    for (int id : {1, 2, 3}) movies->LoadFile(id, L"Test.swf", {.stopped = [&] { movies.reset(); }});
    movies->Play();
    screen.Run(0.3f);
    EXPECT_FALSE(movies);
    // Holds for the whole test, as the log was listened to from its beginning.
    EXPECT_EQ(log.Count(L"does not exist"), 0);
}

}

#include "graphics/IRasterizer.h"
#include "gui/drawing/FlashBase.h"
#include "gui/drawing/ScreenSprite.h"
#include "gui/drawing/SlotCoolDown.h"
#include "gui/drawing/Text.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Support.h"

#include <CEGUI/Window.h>

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Tests::GuiTest;

// Draws over the scene in each frame.
class Painter : Graphics::IRasterizer::IQueueListener {
public:
    Painter(Tests::GameScreen& screen, std::function<void()> paint) : screen(screen), paint(std::move(paint)) {
        screen.graphics->GetRasterizer().AddQueueListener(this);
    }
    ~Painter() { screen.graphics->GetRasterizer().RemoveQueueListener(this); }

private:
    void OnRenderQueue() override { paint(); }

    Tests::GameScreen& screen;
    std::function<void()> paint;
};

TEST_F(GuiTest, DrawsWhatLiesOverTheScene) {
    const UiResourceTables& tables = UiResourceTables::Instance();
    SpriteGroup ground(SpriteInfo{{{0, 0}, {1024, 512}}, L"ui2/Images/Materials.xml|Mirvo"});
    ground.SetRealTexture(L"ui2/Images/LoadingBackdrop.png");
    ground.GetQuad(0).size = {1024, 768};

    SpriteGroup gauge(tables.npcHpGauge), arrow(tables.arrow);
    gauge.SetVisible(true);
    gauge.GetQuad(0).position = {60, 60};
    gauge.GetQuad(1).position = {62, 62};
    gauge.GetQuad(1).size.x *= 0.6f;
    arrow.SetVisible(true);
    arrow.GetQuad(0).position = {180, 50};

    Text name, said(L"ui2/KeskFont/Old/Fonts.xml|TextBalloonLineBox", {.width = 150});
    name.SetStyle({.flags = Graphics::AlignCenter});
    name.SetText(L"Thornback 가시등");
    name.SetPosition({96, 40});
    said.SetText(L"Who lit the lantern on the Steps, $name$?", {{L"name", L"은가람 $UI$"}});
    said.SetPosition({300, 60});
    FrameSprite balloon(tables.chatBalloon), party(tables.chatSkyColorBalloon), store(tables.storeBalloon);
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

    Painter painter(screen, [&] {
        ground.Draw();
        gauge.Draw();
        arrow.DrawRotated(0.8f);
        for (const FrameSprite* frame : {&balloon, &party, &store}) frame->Draw();
        number.Draw();
        name.Draw();
        said.Draw();
    });
    screen.Run(0.01f);
    screen.Save(L"drawing");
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
    movies->Stop(2);
    screen.Run(0.1f);
    EXPECT_TRUE(movies->IsPlaying());
    screen.Run(0.2f);
    EXPECT_FALSE(movies->IsPlaying());
    EXPECT_EQ(ends, 2) << "the second one had not begun to move";

    // The first that ends takes all with it.
    for (int id : {1, 2, 3}) movies->LoadFile(id, L"Test.swf", {.stopped = [&] { movies.reset(); }});
    movies->Play();
    screen.Run(0.3f);
    EXPECT_FALSE(movies);
    EXPECT_EQ(log.Count(L"does not exist"), 0);
}

}

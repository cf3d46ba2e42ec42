/*
 * Checks sprites, texts, buttons and the scroll bar by feeding them small made-up tables, times
 * and mouse positions and reading back quads, sizes and reported events. The places and colours of
 * quads stand for the result, so no picture of the screen is compared. Most sprites get their
 * parts from a table built by the fixture, while animations and controls are driven step by step,
 * so the order of calls inside a test is part of what it checks. The last test works on plain
 * pixel arrays and needs no fixture.
 */
#include "gui/drawing/Bitmap.h"
#include "gui/drawing/ScreenSprite.h"
#include "gui/drawing/SpriteButton.h"
#include "gui/drawing/Text.h"
#include "platform/window/Messages.h"
#include "tests/gui/core/GuiTest.h"
#include "tests/support/Support.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Math::Vector2;

class SpriteTest : public Tests::GuiTest {
protected:
    // The keys are 0, 1, 2 and so on as text, in the order of the sizes, so the index in the list
    // is the number of the part. Only the size is set; the other values of an entry keep their
    // defaults.
    static UiTableEntry MakeTable(const std::vector<Vector2>& sizes) {
        UiTableEntry table;
        table.MaterialInfo.MaterialName = L"ui2/Images/Materials.xml|Mirvo";
        for (size_t i = 0; i < sizes.size(); ++i) table.SpriteInfos[std::to_wstring(i)].Size = sizes[i];
        return table;
    }
};

TEST_F(SpriteTest, StandsOnItsAnchor) {
    SpriteRect quad{.size = {33, 33}};
    // Half of 33 is 16.5, and 100 - 16.5 = 83.5 is expected as 84, a whole pixel. The 9 is none of
    // the named anchors and has to give the same place as LeftTop.
    for (auto [anchor, x, y] : {std::tuple<int, float, float>{Center, 84, 84}, {LeftTop, 100, 100}, {Top, 84, 100},
             {RightTop, 67, 100}, {Right, 67, 84}, {RightBottom, 67, 67}, {Bottom, 84, 67}, {LeftBottom, 100, 67},
             {Left, 100, 84}, {9, 100, 100}}) {
        quad.Align(anchor, {100, 100});
        EXPECT_EQ(quad.position, (Vector2{x, y})) << anchor;
    }
}

TEST_F(SpriteTest, PartsTheEdgeForATail) {
    std::vector<Vector2> sizes(12, {8, 8});
    // Part 10 is the tail and interrupts the lower edge. Of the 101 pixels it takes 20, and the
    // other 81 are split into 40 on the left (100 to 140) and 41 on the right (160 to 201), so the
    // odd pixel isn't lost.
    sizes[10] = {20, 16};
    FrameSprite frame(MakeTable(sizes));
    frame.SetPosition({100, 100});
    frame.SetSize({101, 30});
    EXPECT_EQ(frame.GetQuad(0).size, (Vector2{101, 30}));
    EXPECT_EQ(frame.GetQuad(3).position, (Vector2{201, 130}));
    EXPECT_EQ(frame.GetQuad(8).size.x, 40);
    EXPECT_EQ(frame.GetQuad(10).position, (Vector2{140, 130}));
    EXPECT_EQ(frame.GetQuad(9).position, (Vector2{160, 130}));
    EXPECT_EQ(frame.GetQuad(9).size.x, 41);
    frame.SetTail(FrameSprite::BottomSide, 0);
    EXPECT_EQ(frame.GetQuad(10).position.x, 100);
    // When the tail leaves the lower edge, part 8 has to cover all 101 pixels again, or a gap
    // would stay there.
    frame.SetTail(FrameSprite::TopSide);
    EXPECT_FALSE(frame.GetQuad(10).visible) << "it has no picture there";
    EXPECT_EQ(frame.GetQuad(8).size.x, 101);
}

TEST_F(SpriteTest, ShowsTheLastDigitsOfANumber) {
    ScreenSprite number(MakeTable({{10, 20}}), 3);
    number.SetNumber(1234);
    number.Place({100, 10}, RightTop);
    // Quad 0 holds the ones and the quads go on to the left. 1234 in three places shows 4, 3 and
    // 2, taken from x = 40, 30 and 20 of the strip and placed at 90, 80 and 70.
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(number.GetQuad(i).source.Position.x, float(10 * (4 - i))) << i;
        EXPECT_EQ(number.GetQuad(i).position, (Vector2{float(90 - 10 * i), 10})) << i;
    }
    EXPECT_EQ(number.GetTotalWidth(), 30);
    number.SetNumber(7);
    EXPECT_FALSE(number.GetQuad(1).visible);
    EXPECT_EQ(number.GetTotalWidth(), 10);
    // 10 * 1.5 = 15 and 20 * 1.25 = 25 are both raised to the next even number.
    number.SetScale({1.5f, 1.25f});
    EXPECT_EQ(number.GetQuad(0).size, (Vector2{16, 26})) << "even, so that the middle stays";
}

TEST_F(SpriteTest, PlaysAnimations) {
    UiTableRecord animation;
    animation.LoopInfo = {.LoopType = 0, .LoopMax = 2, .PositionType = LeftTop};
    auto& steps = animation.ActionTable;
    steps[0] = {.Delay = 1, .Material = L"ui2/Images/Materials.xml|Mirvo", .SrcSize = {10, 10}, .AlphaType = 3};
    steps[0].MoveType = 4;
    steps[0].MoveFrom = {0, 0};
    steps[0].MovePos = {100, 0};
    steps[1] = {.Delay = 1, .AlphaType = 4, .Alpha = 55, .ScaleType = 4, .ScaleValue = {3, 3}};
    steps[1].MoveType = 5;
    steps[1].MovePos = {0, 40};

    AnimatedScreenSprite sprite(animation);
    sprite.SetLoop(true);
    // A reference and not a copy: the sprite changes this quad in place, also when it starts
    // again.
    const SpriteRect& quad = sprite.GetQuad(0);
    struct {
        float seconds;
        Vector2 position;
        float size;
        uint32_t alpha;
    } moments[] = {{0.5f, {50, 0}, 10, 127}, {0.75f, {100, 10}, 16, 205}, {0.25f, {100, 20}, 20, 155},
        {0.75f, {25, 40}, 30, 63}, {0.5f, {75, 40}, 30, 191}, {0.75f, {100, 20}, 30, 155}};
    // The seconds are steps and not moments. The second one ends at 1.25, a quarter into the
    // second action: y = 40 / 4 = 10, alpha = 255 - 200 / 4 = 205, and the scale 1.5 gives 15,
    // made even as 16. In the second round the scale is 3 already, so the size stays 30.
    for (auto [seconds, position, size, alpha] : moments) {
        sprite.Update(seconds);
        EXPECT_EQ(quad.position, position) << seconds;
        EXPECT_EQ(quad.size.x, size) << seconds;
        EXPECT_EQ(quad.color >> 24, alpha) << seconds;
    }
    EXPECT_TRUE(sprite.IsRunning());
    // The second round is half a second before its end here, and LoopMax allows no third.
    sprite.Update(1);
    EXPECT_FALSE(sprite.IsRunning());
    EXPECT_FALSE(quad.visible);
    sprite.SetLoop(true);
    EXPECT_TRUE(quad.visible);
    EXPECT_EQ(quad.size.x, 10) << "it begins anew";
}

TEST_F(SpriteTest, CutsTextsShort) {
    Tests::LogLines log;
    Text missing(L"ui2/KeskFont/Old/Fonts.xml|Missing");
    missing.SetText(L"unseen");
    EXPECT_EQ(log.Count(L"can not found text writer"), 1);
    EXPECT_EQ(missing.GetSize(), Vector2());

    Text text(Text::DefaultFont, {.width = 80});
    text.SetText(L"Where every island keeps a light");
    EXPECT_GT(text.CountLines(), 2);
    EXPECT_GT(text.GetSize().y, 2 * text.GetLineHeight());
    EXPECT_LE(text.GetSize().x, 80);
    // With the ellipsis the same words have to stay on one line, cut near the full width instead
    // of wrapped.
    text.SetStyle({.width = 80, .ellipsis = true});
    EXPECT_LE(text.GetSize().x, 80);
    EXPECT_GT(text.GetSize().x, 60);
    EXPECT_LT(text.GetSize().y, 1.5f * text.GetLineHeight());

    FadingTextLabel label;
    label.SetText(L"Hello");
    label.StartFade(true, 2);
    label.Update(2);
    EXPECT_EQ(label.GetAlpha(), 1);
    // The alpha falls by 0.3 in a tenth of a second, so 0.4 seconds after the full time nothing is
    // left.
    label.Update(0.1f);
    EXPECT_NEAR(label.GetAlpha(), 0.7f, 0.01f);
    label.Update(0.3f);
    EXPECT_EQ(label.GetAlpha(), 0);
}

struct Listener : HBASE {
    void OnCommand(int button, int code, int64_t) override { heard += Format(L"%d:%d ", button, code); }

    std::wstring heard;
};

TEST_F(SpriteTest, PressesButtons) {
    Listener parent;
    // Three looks of 30 pixels lie below each other: at rest, under the mouse and pressed. The
    // button moves the source of this very object, so the picture has to outlive the button.
    SpriteRect picture{.source = {{0, 0}, {30, 90}}};
    SpriteButton button;
    button.id = 7;
    button.parent = &parent;
    button.SetSprite(picture);
    button.SetPosition(100, 100);
    button.OnMouseMove(110, 110);
    EXPECT_FALSE(button.OnMouseMove(111, 110)) << "others may follow the mouse, too";
    EXPECT_EQ(picture.source.Position.y, 30);
    EXPECT_TRUE(button.OnLButtonDown(110, 110));
    EXPECT_EQ(picture.source.Position.y, 60);
    EXPECT_TRUE(button.OnLButtonUp(110, 110));
    EXPECT_EQ(parent.heard, L"7:1 7:2 7:3 ");

    // A press alone reports 2. A release outside the button reports nothing, so one can still
    // change one's mind by dragging the mouse away.
    button.OnLButtonDown(110, 110);
    button.OnMouseMove(90, 110);
    EXPECT_FALSE(button.OnLButtonUp(90, 110));
    EXPECT_FALSE(button.OnLButtonDown(100, 110)) << "the edge doesn't count";
    EXPECT_EQ(parent.heard, L"7:1 7:2 7:3 7:2 ");
    EXPECT_EQ(picture.source.Position.y, 0);
}

TEST_F(SpriteTest, ScrollsByButtonsAndThumb) {
    std::wstring heard;
    UIScrollBar bar(MakeTable({{10, 30}, {10, 30}, {10, 10}, {10, 60}}), 10, 140, true,
        [&](int position) { heard += std::to_wstring(position) + L" "; });
    bar.SetPosition(100, 200);
    bar.SetPage(5);
    bar.SetRange(15);
    heard.clear();
    auto click = [&](int y) {
        bar.OnLButtonDown(105, y);
        bar.OnLButtonUp(105, y);
    };
    // The bar reaches from 200 to 340, so 205 and 335 hit the buttons at its ends. The first click
    // finds position 0 already and reports nothing.
    click(205);
    click(335);
    click(335);
    click(205);
    EXPECT_EQ(heard, L"1 2 1 ");
    EXPECT_EQ(bar.GetPos(), 1);

    // The thumb has 100 pixels for ten positions.
    heard.clear();
    bar.OnLButtonDown(105, 230);
    bar.OnMouseMove(105, 260);
    // Far outside the bar the drag goes on, held at the last position, 15 - 5 = 10. After the
    // release the mouse moves nothing.
    bar.OnMouseMove(300, 500);
    bar.OnLButtonUp(300, 500);
    bar.OnMouseMove(105, 210);
    EXPECT_EQ(heard, L"5 10 ");

    // A page as large as the range leaves only position 0, and this change is reported like one by
    // the mouse.
    bar.SetPage(15);
    EXPECT_EQ(bar.GetPos(), 0);
    EXPECT_EQ(heard, L"5 10 0 ");
}

TEST_F(SpriteTest, DragsSelfDrawnWindows) {
    UISoundButton window;
    window.width = window.height = 50;
    window.Show();
    // The coordinates are packed as in Windows messages, x in the low and y in the high 16 bits,
    // so they mustn't be negative here.
    auto send = [&](uint32_t message, int x, int y) { return window.MsgProc({message, 0, x | y << 16}); };
    EXPECT_FALSE(send(WM_LBUTTONDOWN, 60, 10));
    EXPECT_TRUE(send(WM_LBUTTONDOWN, 10, 10));
    EXPECT_TRUE(send(WM_MOUSEMOVE, 110, 40));
    EXPECT_TRUE(send(WM_LBUTTONUP, 110, 40));
    send(WM_MOUSEMOVE, 300, 300);
    EXPECT_EQ(std::pair(window.x, window.y), std::pair(100, 30));

    window.SetPosition(0, 0);
    EXPECT_FALSE(window.MsgProc({WM_KEYDOWN, 'A', 0x001E0001})) << "keys are for others while the mouse is elsewhere";
}

TEST(BitmapTest, PaintsByKeys) {
    for (auto [size, texture] : {std::pair{1, 8}, {9, 16}, {256, 256}, {257, 512}, {700, 1024}, {5000, 1024}})
        EXPECT_EQ(RoundUpTextureSize(size), texture) << size;

    GdiBitmap disc(16, 16), ground(16, 16);
    DrawEllipseOnBitmap(disc, {0, 0, 16, 16}, 1, 2, 1);
    EXPECT_EQ(disc.pixels[0], 0);
    EXPECT_EQ(disc.pixels[8], 2);
    EXPECT_EQ(disc.pixels[8 * 16 + 8], 1);
    // Column 8 of the disc lands in column 0 and row 0 in row 12, so only its upper right part
    // falls on the ground. Pixels of key 1 are written as 9; what lies outside the target is cut
    // off.
    CopyKeyedPixels(disc, {0, 0, 16, 16}, ground, -8, 12, 1, 9);
    EXPECT_EQ(std::ranges::count(ground.pixels, 9), 12) << "the upper right part of the disc";
    EXPECT_EQ(ground.pixels[15 * 16], 9);
    EXPECT_EQ(ground.pixels[15 * 16 + 7], 0);
}

}

/*
 * Drives the widgets through one shared test screen and judges them by pixels, window state and
 * what their callbacks report. A typical test adds windows to the root, lets Run or Update pass
 * some time so that a change takes effect, and then reads the screen. As the screen outlives a
 * single test, windows have to be destroyed, boxes closed and the size set back to 1024 by 768
 * before a test ends: others find pixels by y * 1024 + x and click at fixed places.
 */
#include "base/Random.h"
#include "platform/device/IDirect3DDevice9.h"
#include "tests/screen/GameScreen.h"
#include "tests/support/Support.h"
#include "visuals/mirvocegui/Label.h"
#include "visuals/mirvocegui/MessageBoxManager.h"
#include "visuals/mirvocegui/TabControl2.h"
#include "visuals/mirvocegui/Text.h"
#include "visuals/mirvocegui/VirtualTexture.h"

#include <CEGUI/Font.h>
#include <CEGUI/GUIContext.h>
#include <CEGUI/ImageManager.h>
#include <CEGUI/Renderer.h>
#include <CEGUI/System.h>
#include <CEGUI/Texture.h>
#include <CEGUI/Window.h>
#include <CEGUI/WindowManager.h>
#include <CEGUI/widgets/Combobox.h>
#include <CEGUI/widgets/ProgressBar.h>
#include <CEGUI/widgets/PushButton.h>

#include <gtest/gtest.h>

namespace Kesk::Vorxen::MirvoCEGUI {

class WidgetsTest : public testing::Test {
protected:
    // Built when the first test asks and kept until the process ends. GoogleTest makes a new
    // fixture for each test, but this screen stays the same.
    static Tests::GameScreen& GetScreen() {
        static Tests::GameScreen screen;
        return screen;
    }

    // Needs the scheme first, since the layout names window types that the scheme defines. The
    // page hangs in the shared root, so the caller has to destroy it.
    CEGUI::Window* ShowPage() {
        LoadScheme(L"Lobby");
        std::string layout = Tests::ReadFile(Tests::SourceFolder() / "tests/visuals/mirvocegui/Widgets.layout");
        CEGUI::Window* page =
            CEGUI::WindowManager::getSingleton().loadLayoutFromString(ToCegui(StringUtil::FromUtf8(layout)));
        screen.widgets->GetRoot().addChild(page);
        return page;
    }

    // Of colours since these pixels, but not of what a sum of parts rounds otherwise.
    int CountChanges(const std::vector<uint32_t>& former) {
        // Compares the three low bytes of each pixel and leaves alpha out; one pixel can add up to
        // 3. From 0xFF102030 to 0xFF122330 red differs by 2, which is let pass, and green by 3, so
        // the result is 1. The former pixels must be of a screen of the same size, as they are
        // read by the same index.
        const std::vector<uint32_t> pixels = screen.GetPixels();
        int changes = 0;
        for (size_t i = 0; i < pixels.size(); ++i)
            for (int shift : {0, 8, 16})
                changes += std::abs(int(former[i] >> shift & 255) - int(pixels[i] >> shift & 255)) > 2;
        return changes;
    }

    Tests::GameScreen& screen = GetScreen();
};

TEST_F(WidgetsTest, AllInOneLook) {
    CEGUI::Window* page = ShowPage();
    screen.Run(0.1f);
    screen.Save(L"widgets");
    // Hides one widget at a time. The picture must change, or the widget had nothing to show, and
    // must be exactly the same once it is back.
    for (size_t i = 1; i < page->getChildCount(); ++i) { // the first is the ground
        CEGUI::Window& widget = *page->getChildAtIdx(i);
        const auto whole = screen.GetPixels();
        widget.hide();
        screen.Run(0.01f);
        EXPECT_TRUE(screen.GetPixels() != whole) << widget.getName() << " isn't seen";
        widget.show();
        screen.Run(0.01f);
        EXPECT_TRUE(screen.GetPixels() == whole) << widget.getName();
    }

    GetChildWindow(*page, L"/E1")->setText("");
    // The two paths differ by a slash but must reach the same field: what is typed after a click
    // on this one is read back through the other.
    screen.Click(*GetChildWindow(*page, L"//E1"));
    // The emoji takes two wchar_t units on Windows, a surrogate pair, which has to survive both
    // typing and reading back.
    const std::wstring text = StringUtil::FromUtf8("한글 😀 ok");
    screen.Type(text);
    EXPECT_EQ(CEGUIStringToWide(GetChildWindow(*page, L"/E1")->getText()), text);
    // So many letters push the beginning of the text out of sight. After the short text has
    // replaced them, a click two pixels from the left edge must put the caret before "ok"; a
    // scroll offset left from the long text would put "all " elsewhere.
    screen.Type(std::wstring(99, L'm'));
    screen.Run(0.1f);
    GetChildWindow(*page, L"/E1")->setText("ok");
    screen.Run(0.1f);
    const CEGUI::Rectf field = GetChildWindow(*page, L"/E1")->getUnclippedOuterRect().get();
    screen.Click(int(field.left()) + 2, int(field.top() + field.bottom()) / 2);
    screen.Type(L"all ");
    EXPECT_EQ(CEGUIStringToWide(GetChildWindow(*page, L"/E1")->getText()), L"all ok") << "its beginning is in sight";
    // A path that leads nowhere gives null instead of an exception, as does a tab index beyond the
    // last one below.
    EXPECT_EQ(GetChildWindow(*page, L"/Missing/Child"), nullptr);

    // The cast to a reference throws if the layout holds another type here, so the test fails at
    // this place and not later on a null pointer.
    auto& tabs = dynamic_cast<Widgets::TabControl2&>(*GetChildWindow(*page, L"/Tabs"));
    EXPECT_TRUE(tabs.IsExistSelectTabButton());
    EXPECT_EQ(tabs.GetTabButton(0)->getText(), "Equipment");
    EXPECT_EQ(tabs.GetTabButton(99), nullptr);
    DestroyWindow(page);
}

TEST_F(WidgetsTest, AFrameKeepsItsCornersAndFillsTheRest) {
    CEGUI::ImageManager::getSingleton().loadImagesetFromString(
        "<Imageset version='2' name='Nine' imagefile='Images/LoadingBackdrop.png'>"
        "<Image name='Frame' xPos='0' yPos='0' width='24' height='24' type='Frame' cut='8 8 8 8'/></Imageset>");
    // Nine pieces of 8 by 8 pixels, numbered 1 to 9 by rows. Bits 16 to 23 hold the piece, the low
    // byte a pattern that tells single pixels apart. For i = 260, row 10 and column 20, the piece
    // is 1 * 3 + 2 + 1 = 6 and the pattern 17420 % 256 = 12, so the value is 0xFF06000C.
    std::vector<uint32_t> pieces; // whose neighbouring pixels differ by more than a card's rounding
    for (uint32_t i = 0; i < 24 * 24; ++i)
        pieces.push_back(0xFF000000 | (i / 24 / 8 * 3 + i % 24 / 8 + 1) << 16 | i * 67 % 256);
    // The imageset's texture goes by the imageset's name. Just its upper left corner, where the
    // image lies, is overwritten, and the picture must be larger than that for the write to fit.
    CEGUI::Texture& picture = CEGUI::System::getSingleton().getRenderer()->getTexture("Nine");
    ASSERT_GT(picture.getSize().d_width, 24); // it is read
    picture.blitFromMemory(pieces.data(), {0, 0, 24, 24});

    CEGUI::Window* window = CreateWindowFromLookNFeel(L"Image/Picture");
    screen.widgets->GetRoot().addChild(window);
    window->setProperty("Image", "Nine/Frame");
    // Its natural size, a stretched one, and one too small for two whole corners of 8 pixels.
    for (auto [width, height] : {std::pair(24, 24), {200, 90}, {12, 12}}) {
        SCOPED_TRACE(width);
        window->setArea({{0, 100}, {0, 100}}, {{0, float(width)}, {0, float(height)}});
        screen.Run(0.02f);
        const int edge = std::min(8, width / 2); // which leaves no middle to the smallest
        uint32_t piece = 0;
        // Takes the middle of each piece as it should lie on the screen. At 200 by 90 the edge is
        // 8, so y is 4, 45 and 85 and x is 4, 100 and 195, and the pieces come in the order 1 to
        // 9.
        for (int y : {edge / 2, height / 2, height - edge / 2 - 1})
            for (int x : {edge / 2, width / 2, width - edge / 2 - 1}) {
                ++piece;
                // At 12 by 12 the edge is 6 and the corners meet, so the points at 6 belong to no
                // middle piece. The count above has gone on already, which keeps the corners at 1,
                // 3, 7 and 9.
                if (width == 2 * edge && (x == edge || y == edge)) continue;
                // The texture takes red in the low byte, while the screen gives blue there. So the
                // piece number comes back in the low byte, and the pattern is read from bits 16 to
                // 23 further down.
                EXPECT_EQ(screen.GetPixel(100 + x, 100 + y) & 0xFF, piece);
            }
        // Without stretching, one pixel of the image is one of the screen and can be compared
        // singly: i = 260 lies at row 110, column 120.
        if (width != 24) continue;
        const auto pixels = screen.GetPixels();
        for (size_t i = 0; i < pieces.size(); ++i)
            EXPECT_NEAR(pixels[(100 + i / 24) * 1024 + 100 + i % 24] >> 16 & 255, pieces[i] & 255, 1)
                << "as it is in the file";
    }
    DestroyWindow(window);
}

TEST_F(WidgetsTest, APartIsCutAtTheEdgeOfItsWindow) {
    CEGUI::Window *window = CreateWindowFromLookNFeel(L"Image/Picture"),
                  *part = CreateWindowFromLookNFeel(L"Image/Picture");
    screen.widgets->GetRoot().addChild(window);
    window->addChild(part);
    window->setArea({{0, 100}, {0, 100}}, {{0, 50}, {0, 50}});
    // The part would reach from x = 100 to 300, but its window ends at 150. So 140 is white, and
    // 160, though within the part's own area, must stay black.
    part->setArea({{0, 0}, {0, 0}}, {{0, 200}, {0, 20}});
    part->setProperty("Image", "Mirvo/solid");
    screen.Run(0.02f);
    EXPECT_EQ(screen.GetPixel(140, 110), 0xFFFFFFFF);
    EXPECT_EQ(screen.GetPixel(160, 110), 0xFF000000);
    DestroyWindow(window);
}

TEST_F(WidgetsTest, AllGrowsWithTheScreen) {
    CEGUI::Window* page = ShowPage();
    GetChildWindow(*page, L"/Back")->setProperty("Image", "Mirvo/solid");
    // Both sides of the screen grow by 1.25, so this square comes to lie from 1000 to 1125 across
    // and from 750 to 875 down. The points below keep about two pixels from those edges, which
    // leaves room for rounding.
    GetChildWindow(*page, L"/Back")->setArea({{0, 800}, {0, 600}}, {{0, 100}, {0, 100}});
    CEGUI::Window& button = *GetChildWindow(*page, L"/B1");
    int clicks = 0;
    // The handler counts in a local variable, so the connection must end with the test, which the
    // scoped one sees to.
    CEGUI::Event::ScopedConnection heard =
        button.subscribeEvent(CEGUI::PushButton::EventClicked, [&](const CEGUI::EventArgs&) { return ++clicks > 0; });
    screen.Resize(1280, 960);
    screen.Run(0.5f);
    for (auto [x, y, inside] : {std::tuple(1001, 751, true), {998, 751, false}, {1001, 748, false}, {1123, 873, true},
             {1127, 873, false}, {1123, 877, false}})
        EXPECT_EQ(screen.GetPixel(x, y), inside ? 0xFFFFFFFF : 0xFF000000) << x << ", " << y;
    // The button has moved and grown with the screen, and the click must still find it.
    screen.Click(button);
    EXPECT_EQ(clicks, 1);
    screen.Resize(1024, 768);
    DestroyWindow(page);
}

TEST_F(WidgetsTest, ABackdropCoversEveryScreen) {
    LoadScheme(L"Lobby");
    CEGUI::Window* backdrop = CreateWindowFromLookNFeel(L"Image/Backdrop");
    backdrop->setProperty("Image", "HallBackdrop/Picture");
    screen.widgets->GetRoot().addChild(backdrop);
    // The smaller of width / 1024 and height / 768 is the scale. For 1280 by 720 that is 0.9375,
    // which gives 1365 by 768 units; for 1280 by 1024 it is 1.25, which gives 1024 by 819. The
    // last entry also sets the screen back for the tests that follow.
    for (auto [pixels, units] : {std::pair(Math::Vector2{1280, 720}, Math::Vector2{1365, 768}),
             {{1280, 1024}, {1024, 819}}, {{1024, 768}, {1024, 768}}}) {
        screen.Resize(int(pixels.x), int(pixels.y));
        screen.Run(0.05f);
        const Math::Vector2 size = screen.widgets->GetSize();
        EXPECT_NEAR(size.x, units.x, 1);
        EXPECT_NEAR(size.y, units.y, 1);
        const CEGUI::Rectf& area = backdrop->getUnclippedOuterRect().get();
        // May reach beyond the screen but must leave no strip bare at any side.
        EXPECT_TRUE(area.left() <= 0 && area.top() <= 0 && area.right() >= size.x && area.bottom() >= size.y)
            << pixels.x;
    }
    DestroyWindow(backdrop);
}

TEST_F(WidgetsTest, EscapeClosesAnOpenList) {
    CEGUI::Window* page = ShowPage();
    auto& list = dynamic_cast<CEGUI::Combobox&>(*GetChildWindow(*page, L"/Combo"));
    screen.Run(0.01f);
    // Opened by its own button, as a player would do it, so that Escape meets the state and focus
    // a real click leaves behind.
    screen.Click(*list.getPushButton());
    EXPECT_TRUE(list.isDropDownListVisible());
    screen.Press(CEGUI::Key::Escape);
    EXPECT_FALSE(list.isDropDownListVisible());
    DestroyWindow(page);
}

TEST_F(WidgetsTest, ManyLettersLeaveTheFirstOnesAlone) {
    CEGUI::Window* text = CreateWindowFromLookNFeel(L"Template/Text");
    screen.widgets->GetRoot().addChild(text);
    text->setArea({{0, 0}, {0, 0}}, {{0, 200}, {0, 60}});
    auto show = [&](const wchar_t* shown) {
        text->setText(ToCegui(shown));
        screen.Run(0.02f);
        return screen.GetPixels();
    };
    // The blank picture is taken first, in the order of the declarations. It shows later that a
    // letter has left a mark at all.
    const auto blank = show(L""), before = show(L"Wren");
    // Asks for 4000 Hangul syllables, U+AC00 to U+BB9F, so that the font has to find room for far
    // more letters than a screen of text uses. The first and the last of them must then be
    // visible, and the earlier word must look as it did.
    for (char32_t letter = 0xAC00; letter < 0xAC00 + 4000; ++letter) text->getFont()->getGlyphData(letter);
    EXPECT_TRUE(show(L"\uAC00") != blank && show(L"\uBB9F") != blank);
    show(L"Wren");
    EXPECT_EQ(CountChanges(before), 0);
    DestroyWindow(text);
}

TEST_F(WidgetsTest, AnOutlineIsReadOnAnyGround) {
    CEGUI::Window *ground = CreateWindowFromLookNFeel(L"Image/Picture"),
                  *text = CreateWindowFromLookNFeel(L"Template/OutlinedText");
    screen.widgets->GetRoot().addChild(ground);
    ground->addChild(text);
    for (CEGUI::Window* window : {ground, text}) window->setArea({{0, 0}, {0, 0}}, {{0, 200}, {0, 60}});
    ground->setProperty("Image", "Mirvo/solid");
    text->setText("White on white");
    screen.Run(0.02f);
    const auto pixels = screen.GetPixels();
    int dark = 0;
    // Text and ground are both white, so dark pixels can come from the outline alone. Counts those
    // with green below 100 in the 200 by 60 area, row by row.
    for (size_t y = 0; y < 60; ++y)
        dark += int(std::ranges::count_if(
            std::span(pixels).subspan(y * 1024, 200), [](uint32_t pixel) { return (pixel >> 8 & 255) < 100; }));
    EXPECT_GT(dark, 200);
    DestroyWindow(ground);
}

TEST_F(WidgetsTest, BoxesAskAndExpire) {
    MessageBoxManager& boxes = screen.widgets->GetMessageBoxManager();
    std::wstring answer;
    // Makes a new list for each box. The answers write into a local string, so both boxes must be
    // gone before the test ends: the first goes by a click, the second by its time.
    auto answers = [&] {
        return std::vector<MessageBox::Answer>{
            {L"Stay", [&] { answer += L"stay "; }}, {L"Leave", [&] { answer += L"leave "; }}};
    };
    int asked =
        boxes.Show({.text = L"Do you want to leave the island?\nYour lantern will go out.", .answers = answers()});
    screen.Run(0.1f);
    screen.Save(L"box");
    // The id that Show returns is part of the window's name. The result is used unchecked, so even
    // a hidden part has to exist.
    auto shows = [&](int box, const wchar_t* part) {
        return GetChildWindow(screen.widgets->GetRoot(), Format(L"MessageBox%d/Box/%s", box, part))->isVisible();
    };
    EXPECT_TRUE(shows(asked, L"Text") && !shows(asked, L"Title") && !shows(asked, L"Input") && !shows(asked, L"Time"));
    // Where the second answer lies at 1024 by 768. A change to the layout of the box can move it
    // away from here.
    screen.Click(620, 410);
    EXPECT_EQ(answer, L"leave ");
    EXPECT_FALSE(boxes.IsShown(asked));

    int waiting = boxes.Show(
        {.text = L"Waiting", .answers = answers(), .seconds = 0.3f, .expired = [&] { answer += L"expired"; }});
    // After 0.2 of 0.3 seconds a third of the bar is left. The next 0.2 go past the end, which
    // must call the expiry function and none of the answers.
    screen.Run(0.2f);
    EXPECT_TRUE(shows(waiting, L"Time"));
    auto& time = dynamic_cast<CEGUI::ProgressBar&>(
        *GetChildWindow(screen.widgets->GetRoot(), Format(L"MessageBox%d/Box/Time", waiting)));
    EXPECT_NEAR(time.getProgress(), 1 / 3.f, 0.1f) << "what is left";
    screen.Run(0.2f);
    EXPECT_EQ(answer, L"leave expired");
    EXPECT_EQ(boxes.GetActiveMessageBoxCount(), 0);
}

TEST_F(WidgetsTest, TheSecondOfTwoClicksIsNotForWhatTheFirstHasBrought) {
    MessageBoxManager& boxes = screen.widgets->GetMessageBoxManager();
    int sold = 0;
    boxes.Show({.text = L"Sell it?", .answers = {{L"No"}, {L"Yes", [&] { ++sold; }}}});
    boxes.Show({.text = L"Tova has left."});
    screen.Run(0.1f);
    // The first click closes the box shown last and brings up the question. A second one 0.2
    // seconds later must do nothing, so one box still stays; the third, 0.4 seconds after the
    // first, counts and sells once.
    for (int left : {1, 1, 0}) { // the box that stays is answered a moment later
        screen.Click(650, 410);
        EXPECT_EQ(boxes.GetActiveMessageBoxCount(), left);
        screen.Run(0.2f);
    }
    EXPECT_EQ(sold, 1);

    CEGUI::Window* page = ShowPage();
    CEGUI::Window& button = *GetChildWindow(*page, L"/B1");
    // With its text unchanged the button takes both clicks. When the first click renames it, the
    // second is meant for what stood there before and must be dropped. The renaming round comes
    // last, as the new text stays.
    for (bool renamed : {false, true}) {
        int clicks = 0;
        CEGUI::Event::ScopedConnection heard =
            button.subscribeEvent(CEGUI::PushButton::EventClicked, [&](const CEGUI::EventArgs&) {
                ++clicks;
                if (renamed) button.setText("Close");
                return true;
            });
        screen.Run(0.4f);
        screen.Click(button);
        // Half a second in a single frame must not pass for time in which the player could have
        // seen the new text.
        screen.widgets->Update(0.5f); // a slow frame
        screen.Click(button);
        EXPECT_EQ(clicks, renamed ? 1 : 2);
    }
    DestroyWindow(page);
}

TEST_F(WidgetsTest, OnlyTheForemostBoxDarkensTheScreen) {
    MessageBoxManager& boxes = screen.widgets->GetMessageBoxManager();
    std::string darken;
    // Notes a dash for a box without an image and an x for one with it. Two looks with both boxes
    // shown give "-x"; once the second is hidden, the first must darken at once, without a frame
    // in between.
    auto look = [&](int box) {
        const CEGUI::Window* window = GetChildWindow(screen.widgets->GetRoot(), Format(L"MessageBox%d", box));
        darken += window->getProperty("Image").empty() ? '-' : 'x';
    };
    const int first = boxes.Show({.text = L"one"}), second = boxes.Show({.text = L"two"});
    for (int box : {first, second}) look(box);
    boxes.Hide(second);
    look(first);
    EXPECT_EQ(darken, "-xx");
    boxes.Hide(first);
}

TEST_F(WidgetsTest, NothingComesBeforeABox) {
    MessageBoxManager& boxes = screen.widgets->GetMessageBoxManager();
    const int box = boxes.Show({.text = L"Tova has left."});
    CEGUI::Window* late = CreateWindowFromLookNFeel(L"Image/Picture");
    // Added after the box and on top as well, so it would come before the box if nothing put the
    // box back in front.
    late->setAlwaysOnTop(true);
    screen.widgets->GetRoot().addChild(late);
    screen.Run(0.02f);
    EXPECT_GT(GetChildWindow(screen.widgets->GetRoot(), Format(L"MessageBox%d", box))->getZIndex(), late->getZIndex());
    DestroyWindow(late);
    boxes.Hide(box);
}

TEST_F(WidgetsTest, ALineThatIsTooLongEndsInDots) {
    const CEGUI::Font& font = *CEGUI::System::getSingleton().getDefaultGUIContext().getDefaultFont();
    // Room for the name, a blank and the dots, and one pixel more. The blank before the dots is
    // dropped all the same, and each line is cut by itself, so a short second line stays whole.
    const float width = font.getTextExtent("Tova ...") + 1;
    for (auto [text, shown] :
        {std::pair("Tova", "Tova"), {"Tova Brightwater", "Tova..."}, {"Tova Brightwater\nBram", "Tova...\nBram"}})
        EXPECT_EQ(Shorten(text, font, width), shown);
}

TEST_F(WidgetsTest, BlanksBeyondTheEdgeOfABoxTakeNoLine) {
    MessageBoxManager& boxes = screen.widgets->GetMessageBoxManager();
    // The height is fixed in pixels, hence the offset, and is read after some frames have laid out
    // the box. Hiding it keeps the count of active boxes right for other tests.
    auto getHeight = [&](const std::wstring& text) {
        int id = boxes.Show({.text = text});
        screen.Run(0.1f);
        float height = GetChildWindow(screen.widgets->GetRoot(), Format(L"MessageBox%d/Box", id))->getHeight().d_offset;
        boxes.Hide(id);
        return height;
    };
    // Blanks, tabs and carriage returns go from the end of each line; those at its beginning and
    // within it stay, as do the line breaks.
    EXPECT_EQ(TrimLines(" a  b \t\n c \r\n"), " a  b\n c\n");
    // Wide enough to wrap into further lines if they counted. The last text has two real lines and
    // must still be no higher than one short word.
    const std::wstring blanks(300, L' ');
    for (const std::wstring& text : {blanks, L"Hello" + blanks, L"Hello\t" + blanks + L"\r\nthere"})
        EXPECT_EQ(getHeight(text), getHeight(L"Hello"));
}

// A function that hears of a fade's end may start another one of a window whose time is up, too.
TEST_F(WidgetsTest, FadeOneAfterTheOther) {
    CEGUI::Window* page = ShowPage();
    CEGUI::Window &first = *GetChildWindow(*page, L"/B1"), &second = *GetChildWindow(*page, L"/E1");
    std::wstring heard;
    // Both fades are due in the same update. The first one's function starts a new fade of the
    // second window, whose old fade must then report an interruption instead of its end, and must
    // not hide the window afterwards.
    StartFadeOut(first, 0.1f, [&](bool) {
        heard += L"first ";
        StartFadeIn(second, 0.1f);
    });
    StartFadeOut(second, 0.1f, [&](bool interrupted) { heard += interrupted ? L"cut short" : L"second"; });
    screen.widgets->Update(0.1f);
    EXPECT_EQ(heard, L"first cut short");
    EXPECT_TRUE(!first.isVisible() && first.getAlpha() == 1) << "ready to be shown again";
    EXPECT_TRUE(second.isVisible());
    // The new fade counts from the next update on: 0.025 of 0.1 seconds gives 0.25, another 0.05
    // gives 0.75, and the last step goes past the end and stops at 1.
    for (float alpha : {0.25f, 0.75f, 1.0f}) {
        screen.widgets->Update(alpha == 0.25f ? 0.025f : 0.05f);
        EXPECT_FLOAT_EQ(second.getAlpha(), alpha);
    }
    DestroyWindow(page);
}

TEST_F(WidgetsTest, APictureIsDrawnInItsOwnPixels) {
    struct Picture : VirtualTexture {
        Picture() : VirtualTexture(L"Drawn", {16, 16}) {}
        // Notes the scale in force while the picture is drawn: 1, though the screen's own is 1.25
        // and must be so again afterwards. As the field starts at 0, the test also fails if
        // nothing is drawn.
        void DrawContent() override { scale = MirvoCEGUIInstance().GetDrawingScale(); }
        float scale = 0;
    } picture;
    CEGUI::Window* window = CreateWindowFromLookNFeel(L"Image/Picture");
    screen.widgets->GetRoot().addChild(window);
    picture.ShowIn(*window);
    screen.Resize(1280, 1024);
    screen.Run(0.02f);
    EXPECT_EQ(picture.scale, 1);
    EXPECT_EQ(screen.widgets->GetDrawingScale(), 1.25f) << "what comes behind it";
    screen.Resize(1024, 768);
    DestroyWindow(window);
}

TEST_F(WidgetsTest, LetGoOfADrawnPictureBeforeItGoes) {
    struct Picture : VirtualTexture {
        Picture() : VirtualTexture(L"Drawn", {16, 16}) {}
        void DrawContent() override { ++drawn; }
        int drawn = 0;
    };
    CEGUI::Window* windows[] = {
        CreateWindowFromLookNFeel(L"Image/Picture"), CreateWindowFromLookNFeel(L"Image/Picture")};
    auto picture = std::make_unique<Picture>();
    for (CEGUI::Window* window : windows) {
        screen.widgets->GetRoot().addChild(window);
        picture->ShowIn(*window);
    }
    // Calls for one frame directly, as Run may draw several: a picture shown in two windows is to
    // be drawn once in it.
    screen.graphics->GetRasterizer().RenderFrame(true);
    EXPECT_EQ(picture->drawn, 1);
    // The windows live on, so the picture has to take its image out of both as it goes; otherwise
    // they would name one that is no longer there.
    picture.reset();
    for (CEGUI::Window* window : windows) {
        EXPECT_EQ(window->getProperty("Image"), "");
        DestroyWindow(window);
    }
}

TEST_F(WidgetsTest, DrawWithoutAPictureFileThatIsMissing) {
    auto& renderer = *CEGUI::System::getSingleton().getRenderer();
    // A missing file must give a texture of one pixel and not an exception, so that the rest of
    // the screen can still be drawn.
    CEGUI::Texture& texture = renderer.createTexture("lost", "Images/Missing.png", "ui2/");
    EXPECT_EQ(texture.getSize(), CEGUI::Sizef(1, 1));
    renderer.destroyTexture(texture);
}

TEST_F(WidgetsTest, StandStillWithoutNewGeometry) {
    CEGUI::Window* page = ShowPage();
    GetChildWindow(*page, L"/Back")->hide(); // so that black shines through
    const auto& context = CEGUI::System::getSingleton().getDefaultGUIContext();
    screen.Run(0.01f);
    std::vector<uint32_t> first = screen.GetPixels();
    // Time alone must not mark the context as changed, and frames drawn from the geometry at hand
    // must look like the first.
    for (int frame = 0; frame < 10; ++frame) {
        screen.widgets->Update(0.01f);
        EXPECT_FALSE(context.isDirty());
        screen.graphics->GetRasterizer().RenderFrame(true);
    }
    EXPECT_EQ(CountChanges(first), 0);
    // Taken anew because the comparisons from here on are exact, while the one above lets small
    // rounding pass.
    std::vector<uint32_t> still = screen.GetPixels();

    // The plus turns each lambda into a plain function pointer; two lambdas have different types
    // and could not share one list.
    for (auto change : {+[](CEGUI::Window& window) {
                            window.setPosition({{0, 500}, {0, 500}});
                        },
             +[](CEGUI::Window& window) { window.hide(); }}) {
        change(*GetChildWindow(*page, L"/B1"));
        screen.Run(0.05f);
        EXPECT_NE(screen.GetPixels(), still);
        still = screen.GetPixels();
    }
    // In the second round the device goes from lost straight to working, without asking for a
    // reset. The paint message is then the sign to draw again.
    for (HRESULT next : {D3DERR_DEVICENOTRESET, D3D_OK}) { // the latter as some drivers do while a laptop sleeps
        for (HRESULT state : {D3DERR_DEVICELOST, next}) screen.graphics->GetDevice()->SimulateLoss(state);
        if (next == D3D_OK) screen.widgets->OnMessage({WM_PAINT});
        screen.Run(0.05f);
        EXPECT_EQ(screen.GetPixels(), still);
    }
    DestroyWindow(page);
}

// Only what has changed is drawn.
TEST_F(WidgetsTest, ManyChangesAtOnceLookAsIfAllWereDrawnAnew) {
    CEGUI::Window* page = ShowPage();
    // A fixed seed, so that a failing round can be repeated.
    Random random(7);
    for (int round = 0; round < 15; ++round) {
        for (int moved = 0; moved < 4; ++moved) {
            // Leaves out the ground at index 0.
            CEGUI::Window& widget = *page->getChildAtIdx(1 + random.Next(uint32_t(page->getChildCount()) - 1));
            widget.setPosition({{0, float(random.Next(600))}, {0, float(random.Next(600))}});
        }
        screen.Run(0.02f);
        const std::vector<uint32_t> pixels = screen.GetPixels();
        // What was drawn piece by piece is compared with the same state after a device loss, which
        // makes everything be drawn anew.
        screen.graphics->GetDevice()->SimulateLoss(D3DERR_DEVICENOTRESET);
        screen.Run(0.02f);
        EXPECT_EQ(CountChanges(pixels), 0) << round;
    }
    DestroyWindow(page);
}

TEST_F(WidgetsTest, ACutLookIsNamed) {
    Tests::TemporaryFolder folder;
    Tests::WriteFile(
        "ui2/Cut.scheme", "<GUIScheme version='5' name='Cut'><LookNFeel filename='Cut.looknfeel'/></GUIScheme>");
    // Breaks off within a tag, so the parser must fail. The error has to name this file and not
    // just the scheme that refers to it.
    Tests::WriteFile("ui2/Cut.looknfeel", "<Falagard version='7'><Wid");
    try {
        LoadScheme(L"Cut");
        ADD_FAILURE();
    } catch (const Exception& error) { EXPECT_TRUE(strstr(error.what(), "ui2/Cut.looknfeel")) << error.what(); }
}

}

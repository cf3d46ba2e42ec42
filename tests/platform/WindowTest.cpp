/*
 * Checks the window layer from the outside: SDL events are pushed into the queue, and the window
 * has to turn them into Windows messages with the right parameters and order. Further tests cover
 * the size and position of the window, the cursor, display modes and message boxes. The event
 * queue, the modifier keys and the answers for message boxes belong to the whole process, so tests
 * clear what they leave there. A message box blocks its caller, so its answer is queued beforehand
 * or comes from an event watch or another thread. The cursor and readability tests ask the X
 * server what is really shown.
 */
#include "platform/window/Window.h"
#include "platform/canvas/Canvas.h"
#include "platform/window/Display.h"
#include "platform/window/Keyboard.h"
#include "platform/window/MessageBox.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"

#include <SDL.h>
#include <algorithm>
#include <gtest/gtest.h>
#include <thread>

#include <SDL_syswm.h>
#include <X11/Xutil.h>
#include <X11/extensions/Xfixes.h>

namespace Kesk::Tests {

using namespace Platform;

class WindowTest : public testing::Test {
protected:
    // Throws away what opening the window brought along, so tests see the messages they cause. The
    // window is a member and exists before this body runs.
    WindowTest() { TakeMessages(); }

    // Also the step that makes the window work through the SDL queue: pushed events have no effect
    // on a test until this is called.
    std::vector<Message> TakeMessages() {
        std::vector<Message> result;
        while (std::optional<Message> message = window.PeekMessage())
            if (message->message != WM_PAINT) result.push_back(*message); // comes when the screen wants it
        return result;
    }

    static void Press(SDL_Scancode key, uint32_t type = SDL_KEYDOWN, uint16_t modifiers = 0, bool repeated = false) {
        // Sets the type and leaves the rest zero, so fields not filled below, such as the window's
        // number, are 0.
        SDL_Event event{type};
        event.key.repeat = repeated;
        event.key.keysym.scancode = key;
        event.key.keysym.mod = modifiers;
        SDL_PushEvent(&event);
    }

    static void Click(uint32_t type, uint8_t clicks, int x, int y, uint8_t button = SDL_BUTTON_LEFT) {
        SDL_Event event{type};
        event.button.button = button;
        event.button.clicks = clicks;
        event.button.x = x;
        event.button.y = y;
        SDL_PushEvent(&event);
    }

    Window window{L"test", 320, 200};
};

TEST_F(WindowTest, KeysCarryVirtualKeyAndScanCode) {
    Press(SDL_SCANCODE_F12);
    Press(SDL_SCANCODE_F12, SDL_KEYDOWN, 0, true);
    Press(SDL_SCANCODE_F12, SDL_KEYUP);
    Press(SDL_SCANCODE_RIGHT);
    Press(SDL_SCANCODE_F10);
    Press(SDL_SCANCODE_A, SDL_KEYDOWN, KMOD_LALT);
    Press(SDL_SCANCODE_RETURN);
    // The last number holds the repeat count 1 in its low word and the scan code above it: 0x58
    // for F12. To that come 0x01000000 for an extended key such as the right arrow, 0x20000000
    // while Alt is down, 0x40000000 if the key was down before, and 0x80000000 on release. F10 is
    // a system key even without Alt, and Return brings its character without any text event.
    EXPECT_EQ((std::vector<Message>{
                  {WM_KEYDOWN, VK_F12, 0x00580001},
                  {WM_KEYDOWN, VK_F12, 0x40580001},
                  {WM_KEYUP, VK_F12, 0xC0580001},
                  {WM_KEYDOWN, VK_RIGHT, 0x014D0001},
                  {WM_SYSKEYDOWN, VK_F10, 0x00440001},
                  {WM_SYSKEYDOWN, 'A', 0x201E0001},
                  {WM_KEYDOWN, VK_RETURN, 0x001C0001},
                  {WM_CHAR, VK_RETURN, 0x001C0001},
              }),
        TakeMessages());
}

TEST_F(WindowTest, ComposedTextComesInUnits) {
    SDL_Event event{SDL_TEXTINPUT};
    // A caret switches text input on, and taking it away below switches it off.
    window.SetCaret(Math::Rect{0, 0, 2, 16});
    strcpy(event.text.text, "한😀");
    SDL_PushEvent(&event);
    // The syllable is one UTF-16 unit, 0xD55C. The second character lies beyond 0xFFFF and arrives
    // as two messages, 0xD83D and 0xDE00.
    EXPECT_EQ((std::vector<Message>{{WM_CHAR, 0xD55C, 1}, {WM_CHAR, 0xD83D, 1}, {WM_CHAR, 0xDE00, 1}}), TakeMessages());
    window.SetCaret({});
    EXPECT_FALSE(SDL_IsTextInputActive()) << "an input method would take the game's keys";
}

TEST_F(WindowTest, ASyllableComesBeforeTheKeyThatFinishesIt) {
    SDL_Event editing{SDL_TEXTEDITING}, key{SDL_KEYDOWN}, blank{SDL_TEXTINPUT}, syllable{SDL_TEXTINPUT};
    window.SetCaret(Math::Rect{0, 0, 2, 16});
    strcpy(editing.edit.text, "한");
    key.key.keysym.scancode = SDL_SCANCODE_SPACE;
    strcpy(blank.text.text, " ");
    strcpy(syllable.text.text, "한");
    // The key and its blank are queued before the syllable that the key finishes. The window has
    // to bring the syllable forward, or the blank would land in front of it in the text.
    for (SDL_Event event : {editing, key, blank, syllable}) SDL_PushEvent(&event);
    EXPECT_EQ(
        (std::vector<Message>{{WM_CHAR, 0xD55C, 1}, {WM_KEYDOWN, ' ', 0x00390001}, {WM_CHAR, ' ', 1}}), TakeMessages());
}

TEST_F(WindowTest, TheRightAltKeyTypesCharacters) {
    for (auto [key, message] : {std::pair(KMOD_RALT, uint32_t(WM_CHAR)), {KMOD_LALT, WM_SYSCHAR}}) {
        SDL_Event event{SDL_TEXTINPUT};
        strcpy(event.text.text, "@");
        SDL_PushEvent(&event);
        // Set after the event is queued: what counts is the state of the keys when the message is
        // taken.
        SDL_SetModState(key);
        EXPECT_EQ((std::vector<Message>{{message, '@', 1}}), TakeMessages());
    }
    // The modifier state is global in SDL, and a held Alt would change the keys of later tests.
    SDL_SetModState(KMOD_NONE);
}

TEST_F(WindowTest, MouseMessagesCarryThePlace) {
    Click(SDL_MOUSEBUTTONDOWN, 1, 300, 100);
    Click(SDL_MOUSEBUTTONUP, 1, 300, 100);
    Click(SDL_MOUSEBUTTONDOWN, 2, -1, 0);
    for (int button : {SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE, SDL_BUTTON_X1})
        Click(SDL_MOUSEBUTTONDOWN, 1, 2, 1, uint8_t(button));
    SDL_Event wheel{SDL_MOUSEWHEEL};
    // A turn that is purely sideways gives no message. The second one, one step down, gives -120
    // in the high word: 0xFF88.
    for (int y : {0, -1}) { // first sideways
        wheel.wheel.x = 1;
        wheel.wheel.y = y;
        SDL_PushEvent(&wheel);
    }
    // The place is y << 16 | x. For the double click at (-1, 0) x becomes 0xFFFF and must not
    // spill into y. The extra button X1 yields nothing.
    EXPECT_EQ((std::vector<Message>{
                  {WM_LBUTTONDOWN, 0, 100 << 16 | 300},
                  {WM_LBUTTONUP, 0, 100 << 16 | 300},
                  {WM_LBUTTONDBLCLK, 0, 0xFFFF},
                  {WM_RBUTTONDOWN, 0, 1 << 16 | 2},
                  {WM_MBUTTONDOWN, 0, 1 << 16 | 2},
                  {WM_MOUSEWHEEL, 0xFF880000, 0},
              }),
        TakeMessages());
}

TEST_F(WindowTest, QuitComesLastAndOnce) {
    SDL_Event closed{SDL_QUIT};
    SDL_PushEvent(&closed);
    // Closing the window is a request the program may refuse, so it arrives as WM_CLOSE and not as
    // WM_QUIT.
    EXPECT_EQ((std::vector<Message>{{WM_CLOSE}}), TakeMessages());
    // Posted before the other message, yet delivered after it, and gone once it was taken.
    window.PostQuitMessage();
    window.PostMessage({WM_USER + 100, 7, -1});
    EXPECT_EQ((std::vector<Message>{{WM_USER + 100, 7, -1}, {WM_QUIT}}), TakeMessages());
    EXPECT_TRUE(TakeMessages().empty());
}

TEST_F(WindowTest, APictureWithoutFrameIsScaledToTheScreen) {
    window.Place(false, 320, 200);
    Math::Rect area = window.GetPictureArea();
    EXPECT_NEAR(1.6, area.Width() / area.Height(), 0.01);
    EXPECT_GT(area.Width(), 320);
    // The middle of the scaled picture must come back as the middle of the 320 x 200 one: (160,
    // 100). Place may cause messages of its own, so the click is searched for among them.
    Click(SDL_MOUSEBUTTONDOWN, 1, int(area.left + area.Width() / 2), int(area.top + area.Height() / 2));
    std::vector<Message> messages = TakeMessages();
    EXPECT_TRUE(std::ranges::count(messages, Message{WM_LBUTTONDOWN, 0, 100 << 16 | 160}));

    window.Place(true, 300, 180);
    EXPECT_EQ(300, window.GetPictureArea().Width());
}

TEST_F(WindowTest, TheCursorGrowsWithThePicture) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    ASSERT_TRUE(SDL_GetWindowWMInfo(window.GetHandle(), &info));
    // Asks the X server for the cursor on the screen now, and gives 0 if it has none.
    auto getWidth = [&] {
        std::unique_ptr<XFixesCursorImage, int (*)(void*)> shown(XFixesGetCursorImage(info.info.x11.display), XFree);
        return shown ? shown->width : 0;
    };
    const std::string picture = ReadFile(SourceFolder() / "data/ui2/Images/Cursor.png");
    window.SetCursor(std::as_bytes(std::span(picture)), 32);
    window.Place(false, 320, 200);
    TakeMessages();
    // With a picture 1280 wide the scale is 4, and a cursor of 32 has to be 128 wide on the
    // screen.
    const float scale = window.GetPictureArea().Width() / 320;
    EXPECT_NEAR(getWidth(), 32 * scale, 1);
    // A cursor set while the picture is already scaled must follow that scale at once, without
    // another Place.
    window.SetCursor(std::as_bytes(std::span(picture)), 16);
    EXPECT_NEAR(getWidth(), 16 * scale, 1);
}

TEST_F(WindowTest, AFrameIsFittedToTheScreenAndLeftWhereThePlayerMovesIt) {
    SDL_Window* frame = nullptr; // the latest one
    // SDL counts window numbers upwards, so the last one found is the window of this test.
    for (uint32_t id = 1; id < 1000; ++id)
        if (SDL_Window* known = SDL_GetWindowFromID(id)) frame = known;
    // Lets the window handle a request to repaint, after which its position and size have to be as
    // expected.
    auto expose = [&] {
        SDL_Event event{SDL_WINDOWEVENT};
        event.window.event = SDL_WINDOWEVENT_EXPOSED;
        SDL_PushEvent(&event);
        TakeMessages();
    };
    int x, y, width, height;
    // Plays the part of the player who moves the frame. Repainting must not move it back.
    SDL_SetWindowPosition(frame, 40, 30);
    expose();
    SDL_GetWindowPosition(frame, &x, &y);
    EXPECT_EQ(std::pair(x, y), std::pair(40, 30));

    SDL_Rect screen;
    SDL_GetDisplayUsableBounds(0, &screen);
    // Twice as wide as the screen and half as high as wide. It must shrink to fit, keep the ratio
    // of 2 to 1, and end up in the middle.
    window.Place(true, 2 * screen.w, screen.w);
    expose();
    SDL_GetWindowSize(frame, &width, &height);
    EXPECT_LE(width, screen.w);
    EXPECT_LE(height, screen.h);
    EXPECT_NEAR(width, 2 * height, 2);
    SDL_GetWindowPosition(frame, &x, &y);
    EXPECT_NEAR(x, (screen.w - width) / 2, 1);
    EXPECT_NEAR(y, (screen.h - height) / 2, 1);
}

TEST(DisplayTest, ChangesOnlyToKnownSizes) {
    // Remembered first, to compare with the mode after restoring.
    DisplayMode desktop = GetDisplayMode();
    EXPECT_TRUE(SetDisplayMode({800, 600, 32, 60}));
    EXPECT_EQ((DisplayMode{800, 600, 32, 60}), GetDisplayMode());
    EXPECT_FALSE(SetDisplayMode({801, 600, 32, 60}));
    EXPECT_TRUE(SetDisplayMode({1280, 720, 32, 60})) << "a usual size that fits, though the screen doesn't list it";
    RestoreDisplayMode();
    EXPECT_EQ(desktop, GetDisplayMode());
}

TEST_F(WindowTest, AMessageBoxIsAnsweredByKeysAndClicks) {
    uint32_t latest = 0;
    for (uint32_t id = 1; id < 1000; ++id)
        if (SDL_GetWindowFromID(id)) latest = id;
    // A case has either a key or a click, and the other is 0. At the height 75, x = 400 hits the
    // button for yes and x = 300 the one for no.
    const struct {
        SDL_Keycode key;
        int x; // of a click
        bool answer;
    } cases[] = {{SDLK_RETURN, 0, true}, {SDLK_ESCAPE, 0, false}, {0, 400, true}, {0, 300, false}};
    for (const auto& [key, x, answer] : cases) {
        SDL_Event click{SDL_MOUSEBUTTONUP}, press{SDL_KEYDOWN}, otherwise{SDL_KEYDOWN};
        // Every box opens a window with the next number, and the click must carry it before the
        // box exists.
        click.button.windowID = ++latest; // the box's
        click.button.x = x;
        click.button.y = 75;
        press.key.keysym.sym = key;
        // The opposite answer is queued behind the real one: a box that misses the first event
        // closes with the wrong result instead of waiting forever.
        otherwise.key.keysym.sym = answer ? SDLK_ESCAPE : SDLK_RETURN;
        SDL_PushEvent(x ? &click : &press);
        SDL_PushEvent(&otherwise); // when the first is not heard
        EXPECT_EQ(ShowMessageBox(L"Really?", L"Mirvo", {L"Yes", L"No"}), answer) << key << " " << x;
        // The opposite key is still queued when the box has closed, and the next box would take it
        // as its answer.
        SDL_FlushEvent(SDL_KEYDOWN);
    }
}

// Of a box with this text, which the player closes.
static int GetHeight(const std::wstring& text) {
    int height = 0;
    // Called by SDL as events are added. When the box is shown, it measures the window and queues
    // Return, so that the blocking call below comes back. It captures nothing, since SDL takes a
    // plain function, and gets the height through the pointer.
    auto look = [](void* found, SDL_Event* event) {
        if (event->type != SDL_WINDOWEVENT || event->window.event != SDL_WINDOWEVENT_SHOWN) return 0;
        SDL_GetWindowSize(SDL_GetWindowFromID(event->window.windowID), nullptr, static_cast<int*>(found));
        SDL_Event answer{SDL_KEYDOWN};
        answer.key.keysym.sym = SDLK_RETURN;
        return SDL_PushEvent(&answer);
    };
    SDL_AddEventWatch(look, &height);
    ShowMessageBox(text, L"Mirvo");
    // Needs the same function and pointer as when it was added. Left in place, it would write to a
    // variable that is gone.
    SDL_DelEventWatch(look, &height);
    return height;
}

TEST(MessageBoxTest, ALongLineGoesOnBelow) {
    // A little more than half a line: within a word, the first one would break later.
    Canvas canvas;
    const Font font(L"Arial", 15);
    // The difference of two widths is what one more letter adds, without the margins at the ends.
    const float letter = canvas.MeasureText(font, L"WW").x - canvas.MeasureText(font, L"W").x;
    // About 250 wide: with letters of 14 that makes 17 of them.
    const std::wstring word(size_t(250 / letter), L'W');
    const int line = GetHeight(word), lines = GetHeight(word + L'\n' + word + L'\n' + word);
    EXPECT_GT(lines, line);
    // Two such words don't fit on one line, so blanks must break the text just where the line
    // breaks did. The word of triple length below has no blank and must be broken inside.
    EXPECT_EQ(lines, GetHeight(word + L' ' + word + L' ' + word));
    EXPECT_GT(GetHeight(word + word + word), line);
}

TEST(MessageBoxTest, CanBeRead) {
    bool hasText = false, hasButton = false;
    // The box blocks this thread, so a second one looks at the screen, through a connection of its
    // own to the X server.
    std::thread player([&] {
        std::unique_ptr<_XDisplay, int (*)(_XDisplay*)> desktop(XOpenDisplay(nullptr), XCloseDisplay);
        // The corner of an area of 480 x 80 around the middle of the screen: on 1280 x 720 it is
        // (400, 320).
        const int x = DisplayWidth(desktop.get(), 0) / 2 - 240, y = DisplayHeight(desktop.get(), 0) / 2 - 40;
        // Looks up to 1000 times, 10 ms apart, until the button appears. Return is sent even if it
        // never does, so the test fails instead of hanging.
        for (int i = 0; i < 1000 && !hasButton; ++i) {
            SDL_Delay(10);
            XImage* shown =
                XGetImage(desktop.get(), DefaultRootWindow(desktop.get()), x, y, 480, 80, AllPlanes, ZPixmap);
            for (int pixel = 0; pixel < 480 * 80; ++pixel) {
                const unsigned long color = XGetPixel(shown, pixel % 480, pixel / 480) & 0xFFFFFF;
                hasButton |= color == 0xF2B04A;
                // Blue alone is enough to tell: the button's color has 0x4A there, below the
                // limit, so it doesn't count as text.
                hasText |= (color & 0xFF) > 0x80; // only its letters are white
            }
            XDestroyImage(shown);
        }
        SDL_Event answer{SDL_KEYDOWN};
        answer.key.keysym.sym = SDLK_RETURN;
        SDL_PushEvent(&answer);
    });
    ShowMessageBox(L"Really?", L"Mirvo");
    // The two results may be read once the thread has ended, not before.
    player.join();
    EXPECT_TRUE(hasText && hasButton);
}

TEST(MessageBoxTest, TestsAnswerForThePlayer) {
    std::wstring asked;
    // Answers in place of a box. The function receives the text, and what it returns becomes the
    // result of ShowMessageBox.
    AnswerMessageBoxes([&](const std::wstring& text) {
        asked = text;
        return false;
    });
    EXPECT_FALSE(ShowMessageBox(L"Really?", L"Mirvo", {L"Yes", L"No"}));
    EXPECT_EQ(L"Really?", asked);
    // Takes the function away, which refers to a local variable here, and lets the environment
    // variable below decide.
    AnswerMessageBoxes({});
    setenv("MIRVO_ANSWER", "yes", 1);
    EXPECT_TRUE(ShowMessageBox(L"Really?", L"Mirvo"));
    // Otherwise later boxes in this process would be answered without being shown.
    unsetenv("MIRVO_ANSWER");
}

}

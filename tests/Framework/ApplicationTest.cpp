/*
 * Runs the application in a temporary folder with a stub module that notes the frames and messages
 * it gets. Send drives it step by step; the tests then read the notes, the window's picture area,
 * pixels and properties from the X server, and files. The settings must be on disk before the
 * Application is constructed, which Install sees to.
 */
#include "Framework/Application.h"
#include "base/CrashDump.h"
#include "base/cryption/MD5.h"
#include "graphics/Adapter.h"
#include "graphics/IGraphics.h"
#include "platform/device/IDirect3DDevice9.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <SDL_syswm.h>
#include <X11/Xutil.h>

namespace Kesk::Vorxen::Framework {

class ApplicationTest : public testing::Test {
protected:
    struct Game : IModule {
        explicit Game(std::string& notes) : notes(notes) {}
        void Initialize(IApplication&) override {}
        void Run() override { notes += "frame, "; }
        bool OnMessage(const Platform::Message& message) override {
            if (message.message == WM_LBUTTONUP) notes += "click, ";
            if (message.message == WM_USER) notes += "next, ";
            if (message.message == WM_CLOSE) notes += "close, ";
            // The first WM_CLOSE is claimed as handled, so the game stays open. The exchange
            // clears asks, and the second one gets through.
            return message.message == WM_CLOSE && std::exchange(asks, false);
        }
        std::string& notes;
        bool asks = true; // whether he means it, at first
    };

    static std::unique_ptr<Game> Install(std::string& notes) {
        std::string data = Tests::SourceFolder() / "data";
        // Both files name a size. The tests expect the 800 by 600 and the full screen of
        // config.xml, so that file has to win.
        Tests::WriteFile("SystemConfig.xml", "<config><resource path_1='" + data +
                                                 "'/><dev CheckMutexDuplication='0'/>"
                                                 "<graphics width='1024' height='768'/></config>");
        Tests::WriteFile("config.xml", "<config><graphics width='800' height='600' fullscreen='1'/></config>");
        Tests::WriteScript("reporter.exe", "");
        return std::make_unique<Game>(notes);
    }

    // Two frames, and what is between them. Tells whether the game goes on.
    bool Send(std::initializer_list<Platform::Message> messages) {
        notes.clear();
        for (const Platform::Message& message : messages) window.PostMessage(message);
        // With no frame or a single one in the notes both searches give the same place; they
        // differ from the second frame on.
        while (notes.find("frame") == notes.rfind("frame"))
            if (!application.Step()) return false;
        return true;
    }

    // The connection, and our window on it.
    std::pair<Display*, ::Window> GetDesktop() {
        SDL_SysWMinfo info{};
        // SDL needs its version filled in before it will describe the window.
        SDL_VERSION(&info.version);
        EXPECT_TRUE(SDL_GetWindowWMInfo(window.GetHandle(), &info));
        return {info.info.x11.display, info.info.x11.window};
    }

    // The order of these members matters: the folder must be there before Install writes its
    // files, notes before the module refers to it, and the window comes from the finished
    // application.
    Tests::TemporaryFolder folder;
    std::string notes;
    Application application{Install(notes)};
    Platform::Window& window = application.GetWindow();
};

TEST_F(ApplicationTest, AFrameShowsWhatAClickHasChangedBeforeTheNextOne) {
    EXPECT_TRUE(Send({{WM_LBUTTONUP}, {WM_USER}, {WM_USER}}));
    // The click ends a batch of messages, so a frame comes before what follows it. The two WM_USER
    // messages share the next batch.
    EXPECT_EQ(notes, "click, frame, next, next, frame, ");
    EXPECT_TRUE(Send({{WM_CLOSE}})) << "the game may ask first";
    EXPECT_FALSE(Send({{WM_CLOSE}}));
    // No frame follows the close, because Step returns false before one is run.
    EXPECT_EQ(notes, "close, ");
}

TEST_F(ApplicationTest, F12FillsTheScreenInASquareAndOnAnIsland) {
    const Graphics::Adapter& adapter = application.GetGraphics().GetAdapter();
    auto fillsScreen = [&] {
        SDL_Rect screen;
        SDL_GetDisplayBounds(0, &screen);
        const Math::Rect picture = window.GetPictureArea();
        const bool fills = picture.Height() == float(screen.h);
        // A picture that doesn't fill the screen must have exactly the configured size.
        if (!fills) { EXPECT_EQ(picture, (Math::Rect{0, 0, 800, 600})); }
        return fills;
    };
    auto press = [&](int64_t state) { return Send({{WM_KEYDOWN, VK_F12, state}}), fillsScreen(); };
    EXPECT_TRUE(fillsScreen()) << "as the player has chosen";
    // Leaves the full screen, so that each round of the loop starts and ends in a window.
    EXPECT_FALSE(press(0x00580001));
    for (bool toSquare : {true, false, true}) {
        application.ChangeScreenState(toSquare);
        EXPECT_TRUE(press(0x00580001));
        // In a square the picture fills the screen while the device's property stays 0; on an
        // island the property is 1.
        EXPECT_EQ(adapter.GetProperty(L"FullScreen"), !toSquare);
        // This value differs from the first press in bit 30, which WM_KEYDOWN carries when the key
        // was already down. Such a repeat must not switch back.
        EXPECT_TRUE(press(0x40580001)) << "the key is held";
        EXPECT_FALSE(press(0x00580001));
        EXPECT_EQ(adapter.GetProperty(L"FullScreen"), 0);
    }
}

TEST_F(ApplicationTest, ThePictureStandsUprightBetweenBlackEdges) {
    IDirect3DDevice9& device = *application.GetGraphics().GetDevice();
    for (uint32_t color : {0xFFFF0000, 0xFF0000FF}) { // the window has its new size from the second frame on
        device.Clear(D3DCLEAR_TARGET, 0xFF00FF00, 1, 0);
        // Clear touches just the viewport, so the upper half takes the new colour and the lower
        // half stays green.
        device.SetViewport({0, 0, 800, 300});
        device.Clear(D3DCLEAR_TARGET, color, 1, 0);
        device.SetViewport({0, 0, 800, 600});
        EXPECT_EQ(device.Present(), D3D_OK);
    }
    SDL_Rect screen;
    SDL_GetDisplayBounds(0, &screen);
    const Math::Rect area = window.GetPictureArea();
    // Columns beside the picture are sampled below, so there must be edges. A 4:3 picture on a
    // screen of 1920 by 1080 is 1440 wide and leaves 480 for them.
    ASSERT_GT(area.left, 9) << "a wide screen";
    const auto& [desktop, own] = GetDesktop();
    XImage* shown = XGetImage(desktop, own, 0, 0, unsigned(screen.w), unsigned(screen.h), AllPlanes, ZPixmap);
    ASSERT_TRUE(shown);
    // right and bottom lie just past the picture, so its last column is right - 1. The samples
    // nine rows from the middle keep clear of the seam, where the two colours blend.
    const int left = int(area.left), right = int(area.right), below = int(area.bottom) - 1, middle = screen.h / 2;
    for (auto [x, y, color] : {std::tuple(left, 0, 0xFFu), {right - 1, middle - 9, 0xFF}, {left, middle + 9, 0xFF00},
             {right - 1, below, 0xFF00}, {left - 2, middle, 0}, {right + 1, middle, 0}})
        EXPECT_EQ(XGetPixel(shown, x, y) & 0xFFFFFF, color) << x << ", " << y;
    EXPECT_TRUE(XGetPixel(shown, left, middle - 1) & 0xFF00) << "enlarged softly";
    XDestroyImage(shown);
}

TEST_F(ApplicationTest, StartsOnceWhereItCanWriteWhateverTheSettings) {
    setenv("TMPDIR", folder.path.c_str(), true);
    const SingleInstance first("Mirvo");
    auto start = [&](const std::string& settings) {
        Tests::WriteFile("config.xml", "<config>" + settings + "</config>");
        Application(std::make_unique<Game>(notes));
    };
    EXPECT_THROW(start("<dev CheckMutexDuplication='1'/>"), MutexDuplicatedException);
    unsetenv("TMPDIR");
    // A folder now stands where the dump file would have to be written.
    std::filesystem::create_directory("taken");
    EXPECT_THROW(start("<logging dump='taken'/>"), RunFolderException);
    // The next settings can't be parsed and so can't replace the dump named above; it is set by
    // hand.
    Config::ConfigInstance().Set(L"logging", L"dump", L"error.dmp");
    EXPECT_NO_THROW(start("<graphics"));
    EXPECT_TRUE(std::filesystem::exists("config.xml.damaged")) << "the shipped settings hold";
}

TEST_F(ApplicationTest, ACrashWillTellWhichProgramItWas) {
    EXPECT_TRUE(CrashDump::HasReporter());
    // The link in /proc leads to the running program, here the test itself.
    EXPECT_EQ(Tests::ReadFile("MirvoClient2.md5"), StringUtil::GetMD5String(Tests::ReadFile("/proc/self/exe")));
}

TEST_F(ApplicationTest, TheDesktopShowsTheGamesPicture) {
    const auto& [desktop, own] = GetDesktop();
    Atom type;
    int format;
    unsigned long count, rest;
    unsigned char* icon = nullptr;
    XGetWindowProperty(desktop, own, XInternAtom(desktop, "_NET_WM_ICON", False), 0, 2 + 64 * 64, False,
        AnyPropertyType, &type, &format, &count, &rest, &icon);
    // The property holds the width, the height and then 64 * 64 pixels, 4098 items in all. Xlib
    // hands 32-bit items over as longs, hence the cast below.
    ASSERT_EQ(count, 2u + 64 * 64);
    EXPECT_EQ(*reinterpret_cast<unsigned long*>(icon), 64u);
    XFree(icon);
}

}

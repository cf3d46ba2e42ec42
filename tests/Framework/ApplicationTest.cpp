#include "Framework/Application.h"
#include "graphics/Adapter.h"
#include "graphics/IGraphics.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <SDL_syswm.h>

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
            return message.message == WM_CLOSE && std::exchange(asks, false);
        }
        std::string& notes;
        bool asks = true; // whether he means it, at first
    };

    static std::unique_ptr<Game> Install(std::string& notes) {
        std::string data = Tests::SourceFolder() / "data";
        Tests::WriteFile("SystemConfig.xml", "<config><resource path_1='" + data +
                                                 "'/><dev CheckMutexDuplication='0'/>"
                                                 "<graphics width='800' height='600'/></config>");
        return std::make_unique<Game>(notes);
    }

    // Two frames, and what is between them. Tells whether the game goes on.
    bool Send(std::initializer_list<Platform::Message> messages) {
        notes.clear();
        for (const Platform::Message& message : messages) window.PostMessage(message);
        while (notes.find("frame") == notes.rfind("frame"))
            if (!application.Step()) return false;
        return true;
    }

    Tests::TemporaryFolder folder;
    std::string notes;
    Application application{Install(notes)};
    Platform::Window& window = application.GetWindow();
};

TEST_F(ApplicationTest, AFrameShowsWhatAClickHasChangedBeforeTheNextOne) {
    EXPECT_TRUE(Send({{WM_LBUTTONUP}, {WM_USER}, {WM_USER}}));
    EXPECT_EQ(notes, "click, frame, next, next, frame, ");
    EXPECT_TRUE(Send({{WM_CLOSE}})) << "the game may ask first";
    EXPECT_FALSE(Send({{WM_CLOSE}}));
    EXPECT_EQ(notes, "close, ");
}

TEST_F(ApplicationTest, F12FillsTheScreenInASquareAndOnAnIsland) {
    const Graphics::Adapter& adapter = application.GetGraphics().GetAdapter();
    auto press = [&](int64_t state) {
        Send({{WM_KEYDOWN, VK_F12, state}});
        SDL_Rect screen;
        SDL_GetDisplayBounds(0, &screen);
        const Math::Rect picture = window.GetPictureArea();
        const bool fills = picture.Height() == float(screen.h);
        if (!fills) { EXPECT_EQ(picture, (Math::Rect{0, 0, 800, 600})); }
        return fills;
    };
    for (bool toSquare : {true, false, true}) {
        application.ChangeScreenState(toSquare);
        EXPECT_TRUE(press(0x00580001));
        EXPECT_EQ(adapter.GetProperty(L"FullScreen"), !toSquare);
        EXPECT_TRUE(press(0x40580001)) << "the key is held";
        EXPECT_FALSE(press(0x00580001));
        EXPECT_EQ(adapter.GetProperty(L"FullScreen"), 0);
    }
}

TEST_F(ApplicationTest, TheDesktopShowsTheGamesPicture) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    ASSERT_TRUE(SDL_GetWindowWMInfo(window.GetHandle(), &info));
    Display* desktop = info.info.x11.display;
    Atom type;
    int format;
    unsigned long count, rest;
    unsigned char* icon = nullptr;
    XGetWindowProperty(desktop, info.info.x11.window, XInternAtom(desktop, "_NET_WM_ICON", False), 0, 2 + 64 * 64,
        False, AnyPropertyType, &type, &format, &count, &rest, &icon);
    ASSERT_EQ(count, 2u + 64 * 64);
    EXPECT_EQ(*reinterpret_cast<unsigned long*>(icon), 64u);
    XFree(icon);
}

}

/*
 * Plays small movies that the tests write themselves, and then the game's own, to check what they
 * report and what they draw. The written ones are XML under a Flash file name, put into a
 * temporary folder and opened through the fixture, whose listeners append to one string, so its
 * order is the order of the reports. Where pictures matter, a movie is hung in a texture that
 * fills a window and passes time and drawing on to it, and the test reads or saves the screen.
 */
#include "runtime/resource/Resource.h"
#include "tests/screen/GameScreen.h"
#include "tests/support/Support.h"
#include "visuals/mirvocegui/VirtualTexture.h"
#include "visuals/swivo/IMovie.h"

#include <CEGUI/Window.h>
#include <gtest/gtest.h>

namespace Kesk::Vorxen::Swivo {

class MovieTest : public testing::Test {
protected:
    // Opening a movie needs the system of this screen, so even tests that draw nothing bring it
    // up.
    static Tests::GameScreen& GetScreen() {
        static Tests::GameScreen screen;
        return screen;
    }

    // The listeners write through this fixture, so a movie must not outlive its test. The result
    // is null for a file that is refused.
    com_ptr<IMovie> Open(const std::wstring& file) {
        return IMovie::Open(GetScreen().system, file,
            {.stopped = [this] { heard += L"end "; }, .event = [this](auto& text) { heard += text + L" "; }});
    }

    std::wstring heard;
};

TEST_F(MovieTest, HasASizeThatCanBeShown) {
    Tests::TemporaryFolder folder;
    // Nothing to show, too much, and a value that is no number, for which plain comparisons with a
    // limit come out false. Each must give null and one line in the log.
    for (std::string size : {"0", "16000", "nan"}) {
        Tests::WriteFile("Odd.swf", "<movie width='" + size + "' height='" + size + "'/>");
        Tests::LogLines log;
        EXPECT_FALSE(Open(L"Odd.swf"));
        EXPECT_EQ(log.Count(L"no movie Odd.swf"), 1);
    }
}

TEST_F(MovieTest, TellsItsEventsAndItsEnd) {
    Tests::TemporaryFolder folder;
    Tests::WriteFile("Test.swf", "<movie width='80' height='40' length='1'><event t='0' text='first'/>"
                                 "<event t='0.5' text='half'/><event t='1' text='last'/></movie>");
    auto movie = Open(L"Test.swf");
    EXPECT_EQ(movie->GetSize(), (Math::Vector2{80, 40}));
    movie->GotoFrame(0);
    movie->Play();
    movie->Stop();
    EXPECT_EQ(heard, L"") << "making a movie ready is no end";

    movie->Play();
    // The time now stands at exactly 0.5, and the event of that moment is not told yet. The next
    // step leads to 1.1, beyond the length, so both remaining events come before the end.
    movie->Update(0.5f);
    EXPECT_EQ(heard, L"first ");
    movie->Update(0.6f);
    EXPECT_EQ(heard, L"first half last end ");
    EXPECT_FALSE(movie->IsPlaying());

    // Playing after the end starts over, so the first event is told again. Of the two stops only
    // the first reports an end.
    movie->Play();
    movie->Update(0.1f);
    movie->Stop();
    movie->Stop();
    EXPECT_EQ(heard, L"first half last end first end ");
}

TEST_F(MovieTest, SurvivesItsReleaseWhileItTells) {
    Tests::TemporaryFolder folder;
    Tests::WriteFile("Test.swf", "<movie length='1'><event t='0' text='now'/></movie>");
    for (bool atEnd : {false, true}) {
        auto movie = Open(L"Test.swf");
        // Lets go of the test's reference while the movie is still within Update or, in the second
        // round, within Stop. The movie must keep itself alive until that call returns.
        auto release = [&] { movie.Reset(); };
        movie->SetEventListener({.stopped = release, .event = [&](auto&) {
                                     if (!atEnd) release();
                                 }});
        movie->Play();
        movie->Update(0.4f);
        if (movie) movie->Stop();
        EXPECT_FALSE(movie);
    }
}

TEST_F(MovieTest, RefusesWhatItCannotPlay) {
    Tests::TemporaryFolder folder;
    // Begins like an uncompressed Flash file, so a look at the signature alone would not be enough
    // to refuse it.
    Tests::WriteFile("Broken.swf", "FWS\x06 not ours");
    Tests::LogLines log;
    EXPECT_FALSE(Open(L"Missing.swf"));
    EXPECT_FALSE(Open(L"Broken.swf"));
    EXPECT_EQ(log.Count(L"no movie "), 2);
}

// A texture of 1024 by 768, so that places in the movie are pixels on the screen. The window is
// its own and goes in the destructor, before the base class does.
class Cinema : public MirvoCEGUI::VirtualTexture {
public:
    explicit Cinema(Tests::GameScreen& screen)
        : VirtualTexture(MakeName(L"Cinema"), {1024, 768}),
          window(*MirvoCEGUI::CreateWindowFromLookNFeel(L"VirtualTexture/Template")) {
        screen.widgets->GetRoot().addChild(&window);
        ShowIn(window);
    }
    ~Cinema() override { MirvoCEGUI::DestroyWindow(&window); }

    void Update(float seconds) override { movie->Update(seconds); }
    void DrawContent() override { movie->Draw(); }

    // Used unchecked by Update and DrawContent, so it must be set before the next frame runs.
    com_ptr<IMovie> movie;

private:
    CEGUI::Window& window;
};

TEST_F(MovieTest, MovesPicturesAndTexts) {
    Tests::TemporaryFolder folder;
    Tests::WriteFile("Test.swf", R"(<movie length="1">
        <picture name="Mirvo/solid" x="100" y="100" width="100" height="100" color="0xFFFF0000">
            <key t="0" ease="line"/> <key t="1" x="400" alpha="0.5" ease="line"/>
        </picture>
        <picture name="Mirvo/solid" x="600" y="400" width="100" height="20" color="0xFF00FF00">
            <key t="0" turn="90" sx="2" sy="3"/></picture>
        <picture name="Mirvo/solid" x="800" y="100" width="50" height="50" color="0xFF800000"/>
        <picture name="Mirvo/solid" x="800" y="100" width="50" height="50" color="0xFF000080" light="1"/>
        <text value="Wren" font="ui2/KeskFont/Old/Fonts.xml|Default" x="900" y="300" right="1"/>
        <text value="$Hero$" font="ui2/KeskFont/Old/Fonts.xml|Default" x="300" y="300"/></movie>)");
    Tests::GameScreen& screen = GetScreen();
    Cinema cinema(screen);
    cinema.movie = Open(L"Test.swf");
    screen.Run(0.01f);
    EXPECT_EQ(screen.GetPixel(100, 100), 0xFFFF0000);
    // Frame 30 is the second key, at one second. Its x of 400 is added to the picture's own 100,
    // and half alpha turns red 255 into about 128.
    cinema.movie->GotoFrame(30);
    screen.Run(0.01f);
    EXPECT_EQ(screen.GetPixel(100, 100), 0xFF000000);
    EXPECT_NEAR(int(screen.GetPixel(500, 100) >> 16 & 255), 128, 2);
    // Scaled to 200 by 60 and turned by 90 degrees about its centre at 600, 400, the picture
    // covers 570 to 630 across and 300 to 500 down.
    for (auto [x, y, inside] : {std::tuple(600, 495, true), {600, 505, false}, {628, 400, true}, {632, 400, false}})
        EXPECT_EQ(screen.GetPixel(x, y), inside ? 0xFF00FF00 : 0xFF000000) << x << " " << y;

    EXPECT_EQ(screen.GetPixel(800, 100), 0xFF800080) << "light adds to what it falls on";

    // Counts the pixels that are not black in row 300; the default range lies around the text at x
    // = 300.
    auto countLetters = [&](int left = 270, int right = 330) {
        int lit = 0;
        for (int x = left; x < right; ++x) lit += screen.GetPixel(x, 300) != 0xFF000000;
        return lit;
    };
    EXPECT_GT(countLetters(860, 900), 5);
    EXPECT_EQ(countLetters(905, 1000), 0) << "it ends there";
    cinema.movie->SetVariable(L"Hero", L"");
    screen.Run(0.01f);
    EXPECT_EQ(countLetters(), 0);
    // The value contains its own placeholder, which must not be replaced again and again without
    // end.
    cinema.movie->SetVariable(L"Hero", L"Wren $Hero$");
    screen.Run(0.01f);
    EXPECT_GT(countLetters(), 20);

    Tests::WriteFile("Back.swf", "<movie reverse='Test.swf'/>");
    cinema.movie = Open(L"Back.swf");
    // Played backwards, the picture starts at 500 and is back at 100 in frame 30; the other place
    // must be black each time.
    for (auto [frame, x] : {std::pair(0, 500), {30, 100}}) {
        cinema.movie->GotoFrame(frame);
        screen.Run(0.01f);
        for (int place : {100, 500}) EXPECT_EQ(screen.GetPixel(place, 100) != 0xFF000000, place == x) << frame;
    }
}

TEST_F(MovieTest, PlaysEachMovieOfTheGame) {
    Tests::GameScreen& screen = GetScreen();
    Cinema cinema(screen);
    for (const std::wstring& file : Resource::ResourceInstance().GetFiles(L"Flash/Lobby")) {
        cinema.movie = Open(file);
        // Stops the test here, since the frames below would use a null movie. The saved pictures
        // are for looking at; nothing compares them.
        ASSERT_TRUE(cinema.movie) << StringUtil::ToUtf8(file);
        std::wstring name = L"movie-" + std::filesystem::path(file).stem().wstring();
        for (int frame : {12, 24, 90}) {
            cinema.movie->GotoFrame(frame);
            screen.Run(0.01f);
            screen.Save(name + L"-" + std::to_wstring(frame));
        }
    }
}

}

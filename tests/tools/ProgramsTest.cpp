/*
 * Runs the options tool, the game client and the crash uploader as separate processes under a
 * virtual X server, steered by shell scripts, and then checks from C++ what they left behind. A
 * test first puts its configuration in place with Install, then hands a script to Use, which
 * blocks until the script has ended and gives its exit status. The processes and the test share
 * nothing but files and, in the crash test, a local server. That server runs inside the test, so
 * there the script has to run on a second thread while the test polls.
 */
#include "Framework/Application.h"
#include "base/ErrorReportInfo.h"
#include "client/module/MirvoModule.h"
#include "platform/window/Window.h"
#include "practice/server/PracticeServer.h"
#include "runtime/audio/IAudio.h"
#include "runtime/config/Config.h"
#include "runtime/input/IInputSystem.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <zip.h>

#include <future>

namespace Kesk::Vorxen {

using namespace std::chrono_literals;

// The programs themselves, used with mouse and keyboard on a screen of their own.
class ProgramsTest : public testing::Test {
protected:
    // The copied settings no longer lie beside the data folder, so the relative "../data" is
    // replaced with the absolute path. config.xml is written anew, with only the language
    // differing between tests, so a test starts without choices stored by the player.
    static void Install(const std::string& language) {
        std::wstring settings = StringUtil::FromUtf8(Tests::ReadFile(Tests::SourceFolder() / "data/SystemConfig.xml"));
        settings = StringUtil::Replace(settings, L"../data", (Tests::SourceFolder() / "data").wstring());
        Tests::WriteFile("SystemConfig.xml", StringUtil::ToUtf8(settings));
        Tests::WriteFile("config.xml",
            "<config><dev CheckMutexDuplication='0' showlogo='0'/><report timeout='600'/><Locale Language='" +
                language + "'/></config>");
    }

    // Shell commands, in which `at WIDTH` waits for the window of that width, and `click` counts from its corner.
    // `is X Y COLOUR` waits for that pixel.
    int Use(const std::string& commands) {
        std::filesystem::create_directories(Tests::PictureFolder());
        // The test program's own folder goes first in PATH, so the scripts can call the tools by
        // bare name. Only the first lines pass through Format; the helpers and the commands are
        // appended afterwards, so percent signs in them stay as written. `find` leaves the match
        // in $window, which `click`, `shot` and `is` then use, so an `at` has to come before them.
        // The waits have no limit of their own.
        Tests::WriteScript("use", Format("set -e\nexport TMPDIR=$PWD PATH=%s:$PATH\npictures=%s\n",
                                      std::filesystem::read_symlink("/proc/self/exe").parent_path().string(),
                                      Tests::PictureFolder().string()) +
                                      R"(
            find() {
                for window in $(xdotool search --onlyvisible --name Mirvo\|미르보); do
                    xdotool getwindowgeometry $window 2> /dev/null | grep -q "Geometry: $1x" && return
                done
                return 1
            }
            at() { until find $1; do sleep 0.1; done; sleep 0.3; }
            closed() { while find $1; do sleep 0.1; done; }
            click() { xdotool mousemove --window $window $1 $2 sleep 0.1 click 1 sleep 0.3; }
            shot() { import -window $window "$pictures/tools-$1.png"; }
            is() { until import -window $window -crop 1x1+$1+$2 -depth 8 txt:- | grep -q "#$3"; do sleep 0.1; done; }
            )" + commands);
        // With `set -e` the first failing command ends the script, and `timeout` ends one that
        // waits for a window or pixel that never comes; both give a result other than 0. `-a`
        // picks a free display number, and `-noreset` keeps the X server from resetting when its
        // last client leaves between two programs.
        return std::system("xvfb-run -a -s '-noreset -screen 0 1280x1024x24' timeout 200 ./use");
    }

    Tests::TemporaryFolder folder;
};

// Joins the texts of the events it hears without a separator, so a comparison with one text also
// proves that no second event came.
struct Keys : Input::IInputListener {
    void OnInputEvent(const std::wstring&, const std::wstring& text) override { heard += text; }
    std::wstring heard;
};

// The script changes resolution, volume, keys and game options through the tool's windows, told
// apart by their widths, and ends with the tool's own exit status through `wait`. Only then is the
// client started in this process, so what it shows must have come through the saved files.
TEST_F(ProgramsTest, TheClientObeysTheOptionsTool) {
    Install("English");
    ASSERT_EQ(Use(R"(
        MirvoOption & tool=$!
        at 568; shot main
        is 16 167 000000; is 16 163 FFFFFF; is 9 161 AAAAAA # a dot in a disc
        is 130 432 E29630 # a slider
        click 230 75; xdotool key Up Return
        click 100 432; xdotool key Home Right Left
        click 55 490; at 448; xdotool key Down Down Down Down Return j; sleep 0.3; shot keys
        xdotool key Return Escape Return k; at 380; xdotool key Tab Return; closed 380; at 448 # it is another's, who keeps it
        xdotool mousemove --window $window 250 210 click --repeat 10 5
        xdotool key Return BackSpace; sleep 0.3 # the field that takes a key comes back into view
        click 250 85; xdotool key j; sleep 0.3; click 210 605
        closed 448; at 568; click 340 318; at 414; shot graphics; click 315 605
        closed 414; at 568; click 55 400; at 414; shot game; is 200 400 D4D0C7; xdotool key Escape
        closed 414; at 568; click 55 400; at 414; click 60 225; xdotool key Up KP_Enter # from any field
        closed 414; at 568; click 285 565
        wait $tool)"),
        0);

    // OpenAL Soft is told to write its output to a wave file instead of a device. This has to be
    // set before the application below opens its audio.
    Tests::WriteFile("openal.conf", "[wave]\nfile = heard.wav\n");
    setenv("ALSOFT_CONF", "openal.conf", 1);
    setenv("ALSOFT_DRIVERS", "wave", 1);
    Framework::Application game(std::make_unique<Mirvo::MirvoModule>(L"player"));
    EXPECT_EQ(game.GetWindow().GetWidth(), 800);
    EXPECT_EQ(game.GetWindow().GetHeight(), 600);
    EXPECT_TRUE(Setting(L"VorxenGUI", L"Showfps", false));

    auto isHeard = [&](const wchar_t* name) {
        com_ptr<Audio::ISound> sound = game.GetAudio().CreateSound(name);
        // Listening starts 100 bytes past the present end of the file, which also skips the header
        // of a file just begun, and goes on for 400,000 bytes of output.
        const size_t start = Tests::ReadFile("heard.wav").size() + 100, end = start + 400'000;
        sound->Play();
        while (std::filesystem::file_size("heard.wav") < end) game.GetAudio().Update(0.01f), SDL_Delay(10);
        // Bytes of 0 and 0x80, the middle of signed and of unsigned 8-bit samples, count as
        // silence. The length 2 is needed because the string begins with a zero byte, where it
        // would otherwise end.
        return Tests::ReadFile("heard.wav").find_first_not_of(std::string("\0\x80", 2), start) != std::string::npos;
    };
    EXPECT_FALSE(isHeard(L"Bgm.Theme_MainTheme_GuideVocal"));
    EXPECT_TRUE(isHeard(L"UISound.Button_Click"));

    Keys keys;
    game.GetInputSystem().LoadLayout(L"KeyInput_MirvoClient.xml");
    game.GetInputSystem().AddListener(L"K_INPUT", &keys);
    for (int key : {0x2C, 0x24}) game.GetInputSystem().OnKey(key, true); // Z, J
    // `keys` is destroyed before `game`, so it has to be taken out of the input system first.
    game.GetInputSystem().RemoveListener(L"K_INPUT", &keys);
    EXPECT_EQ(keys.heard, L"A pressed");
}

TEST_F(ProgramsTest, ACrashEndsAsAnArchiveOnTheServer) {
    Install("Korean");
    Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
    Practice::PracticeServer server;
    // The server's port is known only at run time, so it replaces the fixed 15580 in the shipped
    // file before the client starts.
    Tests::WriteFile("ReportInfo.xml", StringUtil::ToUtf8(StringUtil::Replace(
                                           StringUtil::FromUtf8(Resource::ResourceInstance().Read(L"ReportInfo.xml")),
                                           L"15580", std::to_wstring(server.web.GetPort()))));
    // The arguments for a second uploader, started by the script itself and pointed at the same
    // server.
    Tests::WriteFile("again", StringUtil::ToNarrow(ErrorReportLib::Info::MakeCommandLine(
                                  {L"127.0.0.1", server.web.GetPort(), L"/", L"/", L"", L"error.dmp", L"", L"", {}})));
    // Use blocks until the script ends, while the upload needs a server that answers, so the
    // script gets a thread of its own and this one polls.
    auto player = std::async(std::launch::async, [&] {
        return Use(R"(
            MirvoClient2 RUNGAME secret-passport & client=$!
            at 1024; until [ -s MirvoClient2.md5 ]; do sleep 0.1; done; kill -SEGV $client
            at 362; shot crash; test ! -e error.zip
            is 180 236 EEEDEA # two buttons beside each other
            is 60 150 EEEDEA # nobody can write there
            words() { import -window $window -crop 340x45+10+10 rgb:- | md5sum | head -c 32; }
            asked=$(words)
            click 130 236
            until grep -q 'State : 9' ErrorReportLog.html; do sleep 0.1; done
            sleep 0.3; shot sent
            is 210 236 FFFFFF; is 100 236 EEEDEA; is 250 236 EEEDEA # now it is one
            while [ $(words) = $asked ]; do sleep 0.1; done
            xdotool windowfocus --sync $window key Return; closed 362 # without a desktop the dead client keeps the focus
            touch silent; KeskErrorUploader "`cat again`" & at 362; click 130 236; click 225 236; closed 362 # long before it gives up
            )");
    });
    // Once the script has created `silent`, the server is no longer polled. The second uploader
    // then waits for an answer that does not come, and its window must still close on the two
    // clicks.
    while (player.wait_for(0s) != std::future_status::ready)
        if (std::filesystem::exists("silent")) std::this_thread::sleep_for(10ms);
        else server.Poll(0.01f);
    ASSERT_EQ(player.get(), 0);

    // ZIP_CHECKCONS makes libzip compare the archive's headers on opening, so a damaged upload is
    // refused here.
    zip_t* archive = zip_open("report-1.zip", ZIP_RDONLY | ZIP_CHECKCONS, nullptr);
    ASSERT_TRUE(archive);
    EXPECT_GE(zip_name_locate(archive, "error.dmp", 0), 0);
    EXPECT_EQ(Tests::ReadFile("MirvoClient2.md5").size(), 32u);
    // At most a megabyte is read, and the string is then cut to what came, so the searches below
    // do not run through its zero filling.
    std::string log(1 << 20, 0);
    zip_file_t* file = zip_fopen(archive, "log.txt", 0);
    ASSERT_TRUE(file);
    log.resize(size_t(zip_fread(file, log.data(), log.size())));
    zip_fclose(file);
    zip_discard(archive);
    EXPECT_NE(log.find("## Exception ##"), log.npos);
    // The passport was on the client's command line and must not travel with the report.
    EXPECT_EQ(log.find("secret"), log.npos);
}

// Without RUNGAME the client must run Mirvo.exe, here a script that leaves a file as its trace.
// With RUNGAME it must open its own window and leave no such trace; it would then run on, so the
// script kills it.
TEST_F(ProgramsTest, TheClientLeavesItsStartToTheLauncher) {
    Install("English");
    Tests::WriteScript("Mirvo.exe", "touch launched");
    EXPECT_EQ(Use(R"(
        MirvoClient2; until [ -e launched ]; do sleep 0.1; done
        rm launched; MirvoClient2 RUNGAME & client=$!
        at 1024; test ! -e launched; kill -9 $client)"),
        0);
}

}

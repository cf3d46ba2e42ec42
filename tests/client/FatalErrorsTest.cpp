/*
 * Lets the game fail in a child process and checks what the player gets to see: a message box, a
 * log line and an exit code. EndOf forks, runs the given function under RunGuarded in the child
 * and collects the results through files in a temporary folder that both processes share. EndWith
 * builds on it to throw one given exception, and the other tests provoke real failures while an
 * Application starts. Settings made in the parent before the fork hold in the child too, but
 * nothing the child changes in memory comes back.
 */
#include "client/module/FatalErrors.h"
#include "Framework/Application.h"
#include "Info/InfoDatabase.h"
#include "base/CrashDump.h"
#include "client/module/MirvoModule.h"
#include "graphics/Adapter.h"
#include "platform/window/MessageBox.h"
#include "platform/window/Video.h"
#include "runtime/config/Config.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Support.h"

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

namespace Kesk::Vorxen::Mirvo {

// What a child process leaves behind. The box is empty if no message box was shown.
struct Ending {
    std::string log, box;
    int exitCode;
};

// How a process ends that runs this game. It has none of the threads that other tests start, so GoogleTest must run
// these first, as it does with each "DeathTest".
static Ending EndOf(const std::function<void()>& game) {
    // Created before the fork, so that parent and child work in the same folder and the parent
    // removes it once it has read the files.
    Tests::TemporaryFolder folder;
    for (const char* tool : {"MirvoOption", "reporter"})
        Tests::WriteScript(tool, ""); // the real ones wait for a player
    if (pid_t child = fork()) {
        int status = 0;
        // The files may be read only after the child has ended, or they could be incomplete.
        waitpid(child, &status, 0);
        return {Tests::ReadFile("log.txt"), Tests::ReadFile("box.txt"), WEXITSTATUS(status)};
    }
    Debugging::LoggerInstance().Open(L"log.txt");
    // The box is answered at once and its text kept in a file, as nobody is there to click it away
    // and the parent can't see the child's memory.
    Platform::AnswerMessageBoxes([](const std::wstring& shown) {
        Tests::WriteFile("box.txt", StringUtil::ToUtf8(shown));
        return false;
    });
    CrashDump::SetReporter(L"reporter", {});
    // An exception that gets out of RunGuarded ends the child here through std::terminate. Without
    // noexcept it would reach GoogleTest, which would catch it and go on running tests in the
    // child.
    [&]() noexcept { RunGuarded(game); }();
    // Unlike a return or exit, this skips destructors and exit handlers, so the child neither
    // deletes the shared folder nor continues as a second test run.
    _exit(0);
}

template <class Error> Ending EndWith(auto... text) {
    return EndOf([&] {
        // The texts of the boxes come from the shipped data, so the child has to find it before
        // the error is thrown.
        Resource::ResourceInstance().AddSearchPath((Tests::SourceFolder() / "data").wstring());
        throw Error(text...);
    });
}

// Logs itself on construction, so that the text has gone through the logger before the exception
// is caught.
struct LoggedError : Exception {
    explicit LoggedError(std::wstring_view text) : Exception(text) { Log(Level::Error, L"%s", text); }
};

TEST(FatalErrorsDeathTest, TellThePlayerOrReport) {
    // Exit codes come back as one byte, from 0 to 255. The rows with this code expect a report in
    // the log and no box.
    constexpr int Reported = 255;
    struct {
        Ending ending;
        std::string log, box;
        int exitCode;
    } cases[] = {
        {EndWith<Framework::MutexDuplicatedException>(L"x"), "MutexDuplicated", "", 0},
        {EndWith<Platform::NoScreenException>(L":7"), "NoScreen # :7 ##", "데스크톱", 0},
        {EndWith<Graphics::IncorrectDirectXVersionException>(L"9.0"),
            "Graphics::IncorrectDirectXVersionException # 9.0 ##", "", 0},
        {EndWith<Graphics::IncorrectDriverVersionException>(L"1.2"),
            "Graphics::IncorrectDriverVersionException # 1.2 ##", "", 0},
        {EndWith<Graphics::UnsupportedScreenModeException>(L"1x1"), "Graphics::UnsupportedScreenModeException # 1x1 ##",
            "", 0},
        {EndWith<GameScreenResolutionException>(L"too small"), "GameScreenResolutionException # too small ##",
            "too small", 0},
        {EndWith<GarnoManagerLoginFailedException>(L"who?"), "GarnoManagerLoginFailedException # who? ##", "who?", 0},
        {EndWith<Graphics::UnsupportedCardException>(L"old card"),
            "## Exception ## Graphics::UnsupportedCardException # old card ##", "", Reported},
        {EndWith<Graphics::InitializationFailedException>(L"no device"),
            "## Exception ## Graphics::InitializationFailedException # no device ##", "", Reported},
        {EndWith<Resource::ResourceNotFoundException>(L"Resource not found", L"a.xml"),
            "## Exception ## Resource::ResourceNotFoundException # Resource not found [a.xml] ##", "", Reported},
        {EndWith<std::runtime_error>("odd"), "## Exception ## std::exception # odd ##", "", Reported},
        {EndWith<int>(5), "## Exception ## Unknown # unknown ##", "", Reported},
        {EndWith<Exception>(L"broken"), "## Exception ## Exception # broken ##", "", Reported},
    };
    // An empty expected box matches any text, since find("") succeeds at position 0. For those
    // rows the comparison with the exit code is what tells whether a box was shown: exactly the
    // endings with code 0 have one.
    for (const auto& [ending, log, box, exitCode] : cases) {
        EXPECT_NE(ending.log.find(log), std::string::npos) << log << " not in " << ending.log;
        EXPECT_NE(ending.box.find(box), std::string::npos) << ending.box;
        EXPECT_EQ(ending.box.empty(), exitCode == Reported) << log;
        // Text keys are enclosed in dollar signs, so one that is left over means that a text
        // wasn't found.
        EXPECT_EQ(ending.box.find('$'), std::string::npos) << ending.box;
        EXPECT_EQ(ending.exitCode, exitCode) << log;
    }
}

TEST(FatalErrorsDeathTest, TellOfASecondGameInWords) {
    Ending ending = EndOf([] {
        std::string data = Tests::SourceFolder() / "data";
        Tests::WriteFile("SystemConfig.xml", "<config><resource path_1='" + data + "'/></config>");
        // The first instance has to live while the Application is constructed, as it holds the
        // name that the second game runs into. The settings above leave the check for a second
        // game as it is, while the tests below set it to 0.
        SingleInstance first("Mirvo");
        Framework::Application second(nullptr);
    });
    EXPECT_FALSE(ending.box.empty());
    EXPECT_EQ(ending.box.find('$'), std::string::npos) << ending.box;
}

TEST(FatalErrorsDeathTest, TellOfAFolderThatCannotBeWritten) {
    Ending ending = EndOf([] {
        std::string data = Tests::SourceFolder() / "data";
        Tests::WriteFile(
            "SystemConfig.xml", "<config><resource path_1='" + data + "'/><dev CheckMutexDuplication='0'/></config>");
        std::filesystem::create_directory("error.dmp"); // rights don't hold root back
        Framework::Application game(nullptr);
    });
    EXPECT_NE(ending.box.find("error.dmp"), std::string::npos) << ending.box;
    EXPECT_EQ(ending.box.find('$'), std::string::npos) << ending.box;
}

// Each file cut, empty, with other contents, and as a folder.
TEST(FatalErrorsDeathTest, TellWhichFileIsDamaged) {
    // Six files with four contents each, less the one combination skipped below, make 23 child
    // processes.
    for (const char* file :
        {"SystemConfig.xml", "ConnectInfo.xml", "shipped/Cards.xml", "shipped/Display/ActionInfo.xml",
            "shipped/Database/StageGroups.xml", "shipped/ui2/Layouts/MessageBox.layout"})
        for (const char* contents : {"<config>\n<resource", "", "<kesk>\n<Server/></kesk>", "/"}) {
            // The settings file isn't tried with foreign but well-formed contents. For the empty
            // text the first comparison already fails, so nothing is read past its end.
            if (file == std::string("SystemConfig.xml") && contents[0] == '<' && contents[1] == 'k') continue;
            Ending ending = EndOf([&] {
                std::string data = Tests::SourceFolder() / "data";
                // These settings add "shipped" as a second path, from which the damaged copies are
                // found. If the settings file is itself the one to damage, it is replaced below.
                Tests::WriteFile(
                    "SystemConfig.xml", "<config><resource path_1='" + data +
                                            "' path_2='shipped'/><dev CheckMutexDuplication='0'/></config>");
                // For a file without a folder parent_path() is empty, which create_directories
                // doesn't accept; the added "." turns it into the current folder.
                std::filesystem::create_directories(std::filesystem::path(file).parent_path() / ".");
                // The settings file already exists at this point, and a folder can't be created
                // under the name of a file.
                std::filesystem::remove(file);
                if (*contents == '/') std::filesystem::create_directory(file);
                else Tests::WriteFile(file, contents);
                Framework::Application game(std::make_unique<MirvoModule>(L"player"));
                Database::DatabaseInstance(); // which the lobby needs as soon as there are heroes
            });
            std::string name = std::filesystem::path(file).filename();
            EXPECT_NE(ending.box.find(name), std::string::npos) << file << contents << ": " << ending.box << ending.log;
            EXPECT_EQ(ending.box.find('$'), std::string::npos) << ending.box;
            EXPECT_EQ(ending.exitCode, 0) << file;
        }
}

TEST(FatalErrorsDeathTest, TellWhatIsMissingWhereNoReporterIsEither) {
    Ending ending = EndOf([] {
        // With no reporter to start, the player gets both a box and the code 255, whereas the
        // reported errors above show no box. The settings name no resource path, so the first file
        // that is missed is Cards.xml.
        CrashDump::SetReporter(L"none", {});
        Tests::WriteFile("SystemConfig.xml", "<config><dev CheckMutexDuplication='0'/></config>");
        Framework::Application game(nullptr);
    });
    EXPECT_NE(ending.box.find("Cards.xml"), std::string::npos) << ending.box;
    EXPECT_EQ(ending.exitCode, 255);
}

TEST(FatalErrorsDeathTest, OfferTheLoggedErrorsToDevelopers) {
    // Both settings are made in the parent, and the fork copies them into the child. They are
    // reset afterwards because the parent's instances live on in the tests that follow.
    Config::ConfigInstance().Set(L"logging", L"ExceptionAlert", L"1");
    Debugging::LoggerInstance().SetExceptionLogging(true);
    Ending ending = EndWith<LoggedError>(L"broken");
    Debugging::LoggerInstance().SetExceptionLogging(false);
    Config::ConfigInstance().Set(L"logging", L"ExceptionAlert", L"0");
    EXPECT_TRUE(ending.box.starts_with("exceptions의 사이즈는 ")) << ending.box;
}

}

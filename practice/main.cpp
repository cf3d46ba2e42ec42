/*
 * Runs the practice server on this machine until a signal asks it to stop. The arguments give the
 * lobby's port and the data folder. The log's observer and the resource folder are set up first,
 * then the language and the game's data, and only then is the server made. After that a single
 * loop polls it, so the program ends soon after the signal handler has set `stopped`.
 */
#include "base/fileio/FileIO.h"
#include "practice/server/PracticeServer.h"
#include "practice/server/Refusals.h"
#include "practice/stage/Words.h"
#include "practice/world/World.h"
#include "runtime/config/Config.h"
#include "runtime/config/ConfigFiles.h"
#include "runtime/locale/Locale.h"
#include "runtime/resource/Resource.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>

using namespace Kesk;
using namespace Kesk::Vorxen::Practice;

// Written by the signal handler and read by the loop in main; a handler may write little else than
// this type.
static volatile std::sig_atomic_t stopped = 0;

static void ShowHelp() {
    std::puts("MirvoPractice [PORT] [DATA]\n\n"
              "Plays the game's servers on this machine: the lobby on PORT (15550), the stages on PORT+1, the PvP\n"
              "channel on PORT+2, guild chat on PORT+6, party chat on PORT+7 and the web pages on PORT+30.\n"
              "The game's data lie in the folder DATA (../data).\n"
              "Any account name and password will do. Characters are kept in characters.xml; the account\n"
              "\"veteran\" has one of each class at level 20. Tova, Bram and Nils are played by the server.\n\n"
              "Chat commands for trying things out:\n");
    std::puts(StringUtil::ToUtf8(DescribeWords()).c_str());
    std::puts("These names make the server refuse, so that you can see each error message:\n");
    for (const Refusal& refusal : Refusals)
        std::puts(StringUtil::ToUtf8(
            Format(L"  %-22s %-10s %s", RequestNames[refusal.request], refusal.name, refusal.meaning))
                      .c_str());
}

// The residents, the squares and the ring's channel have names in the language of the client that runs in this folder.
static void ChooseLanguage() {
    Config::ConfigInstance().Set(L"Locale", L"Language", L"English");
    Config::LoadConfigFiles();
    // The number is raised before its use, so the first square takes its name from
    // $Practice.Square1$.
    for (int number = 0; SquareName & square : Squares)
        square.name = Locale::GetLocaleString(Format(L"$Practice.Square%d$", ++number)).c_str();
    PvpChannel = Locale::GetLocaleString(L"$Practice.Channel$").c_str();
}

int main(int count, char** arguments) {
    int port = count > 1 ? std::atoi(arguments[1]) : 15550;
    // The web pages need PORT+30, and 65505 + 30 is 65535, the highest port there is. For text
    // such as "--help" atoi gives 0, which leads here as well.
    if (port <= 0 || port > 65505) {
        ShowHelp();
        // Without arguments the port is 15550, so arguments[1] exists here. The exit code is 0
        // after "--help" and 1 after a bad port.
        return std::strcmp(arguments[1], "--help") != 0;
    }
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { stopped = 1; });
    Debugging::LoggerInstance().SetObserver(
        [](Level, std::wstring_view text) { std::fprintf(stderr, "%s\n", StringUtil::ToUtf8(text).c_str()); });
    Resource::ResourceInstance().AddSearchPath(StringUtil::FromUtf8(count > 2 ? arguments[2] : "../data"));
    try {
        ChooseLanguage();
        GetData();
        PracticeServer server{uint16_t(port)};
        std::printf("lobby %d, stages %d, PvP %d, web %d\n", server.lobby.GetPort(), server.stage.GetPort(),
            server.pvp.GetPort(), server.web.GetPort());
        // Output to a pipe or a file is buffered, so without this a reader would not see the ports
        // while the server runs.
        std::fflush(stdout);
        while (!stopped) server.Poll(0.005f);
    } catch (const Exception&) { return 1; } // logged already
}

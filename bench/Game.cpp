/*
 * Runs the real client for measurements, alone or with a practice server in the same process. Work
 * goes into a forked child, so that what it loads and leaves running ends with it. In the child, a
 * client steps until the server page is there, and Travel then takes its player into a stage.
 */
#include "bench/Game.h"

#include "gui/core/GUIManager.h"
#include "practice/stage/Stage.h"
#include "runtime/config/Config.h"

#include <sys/wait.h>

namespace Kesk::Bench {

using namespace Vorxen;
using Clock = std::chrono::steady_clock;

double RunApart(const std::function<void()>& work) {
    // Text still in the buffer would be copied into the child and printed twice.
    fflush(stdout);
    auto begin = Clock::now();
    pid_t child = fork();
    if (child == 0) {
        [[maybe_unused]] auto* quiet = freopen("/dev/null", "w", stderr); // a machine without sound says so often
        work();
        // _exit neither flushes streams nor runs destructors of static objects, so the output is
        // flushed by hand.
        fflush(stdout);
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    // Not zero for an exit code other than 0 and also for a signal, such as that of std::abort.
    if (status) throw Exception(L"the game does not run");
    return std::chrono::duration<double>(Clock::now() - begin).count();
}

Client::Client() : module(new Mirvo::MirvoModule(L"player")) {
    auto& settings = Config::ConfigInstance();
    settings.Set(L"resource", L"path_1", L"data");
    settings.Set(L"logging", L"dump", L"/dev/null");
    settings.Set(L"logging", L"file", L"/dev/null");
    settings.Set(L"report", L"InfoFile", L"none"); // it would leave the program's digest here
    settings.Set(L"dev", L"CheckMutexDuplication", L"0");
    settings.Set(L"dev", L"showlogo", L"0");
    settings.Set(L"Lobby", L"Flash", L"0");
    settings.Set(L"stagerenderer", L"enableEffect", L"1");
    // The application owns the module from here on; the member is a plain pointer to it.
    application = new Framework::Application(std::unique_ptr<Mirvo::MirvoModule>(module));
    while (!VorxenUIForCEGUI::GetScreen().Find(L"LobbyServerSelect")) application->Step();
}

RunFolder::RunFolder() : path(std::filesystem::temp_directory_path() / Format(L"MirvoBench%d", getpid())) {
    std::filesystem::create_directory(path);
    // The path is made absolute while the old working directory is still current.
    std::filesystem::create_directory_symlink(std::filesystem::absolute("data"), path / "data");
    std::filesystem::current_path(path);
}

Practice::Player& Game::Travel(std::shared_ptr<Practice::Stage> stage) {
    const std::wstring name = Practice::Veterans[0];
    std::wstring key = server.Admit({Practice::VeteranAccount, name, stage, {}});
    module->GetJourney().MoveTo({"127.0.0.1", server.GetStagePort(), StringUtil::ToUtf8(key)});
    const auto limit = Clock::now() + std::chrono::minutes(1);
    // Client and server take turns in this one thread, so both must be moved on here. Ten steps
    // have to find the player entered and the loading page gone.
    for (int played = 0; played < 10; application->Step(), server.Poll()) {
        if (Clock::now() > limit) throw Exception(L"the player does not arrive");
        const Practice::Player* player = stage->FindPlayer(name);
        played += player && player->entered && !VorxenUIForCEGUI::GUIManager::Instance().IsLoadingShown();
    }
    return *stage->FindPlayer(name);
}

}

#include "Framework/Application.h"
#include "Info/InfoDatabase.h"
#include "bench/Bench.h"
#include "client/module/MirvoModule.h"
#include "gui/core/GUIManager.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/StageClient.h"
#include "net/protocol/stage/Connection.h"
#include "practice/server/PracticeServer.h"
#include "runtime/config/Config.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/CEGUI.h>
#include <CEGUI/RendererModules/OpenGL/GL3Renderer.h>
#include <SDL.h>
#include <malloc.h>
#include <sys/wait.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>

namespace Kesk::Bench {

// Up to the page with the servers, without movies and logos.
static std::unique_ptr<Vorxen::Framework::Application> StartGame(
    std::unique_ptr<Vorxen::Mirvo::MirvoModule> module = std::make_unique<Vorxen::Mirvo::MirvoModule>(L"player")) {
    using namespace Vorxen;
    auto& settings = Config::ConfigInstance();
    settings.Set(L"resource", L"path_1", L"data");
    settings.Set(L"logging", L"dump", L"/dev/null");
    settings.Set(L"logging", L"file", L"/dev/null");
    settings.Set(L"dev", L"CheckMutexDuplication", L"0");
    settings.Set(L"dev", L"showlogo", L"0");
    settings.Set(L"Lobby", L"Flash", L"0");
    auto game = std::make_unique<Framework::Application>(std::move(module));
    CEGUI::Window& root = MirvoCEGUI::MirvoCEGUIInstance().GetRoot();
    while (!root.isChild("LobbyServerSelect")) game->Step();
    return game;
}

// What any program with widgets does up to its first picture.
static void StartWidgets() {
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 1024, 768, SDL_WINDOW_OPENGL);
    SDL_GL_CreateContext(window);
    auto& renderer = CEGUI::OpenGL3Renderer::create(CEGUI::Sizef(1024, 768));
    CEGUI::DefaultResourceProvider files;
    files.setResourceGroupDirectory("fonts", "/usr/share/fonts/truetype/nanum/");
    CEGUI::System::create(renderer, &files, nullptr, nullptr, nullptr, "", "/dev/null");
    auto& font = CEGUI::FontManager::getSingleton().createFreeTypeFont("Font", 12, true, "NanumGothic.ttf", "fonts");
    auto& text = renderer.createGeometryBuffer();
    font.drawText(text, "Heron", {8, 8}, nullptr, CEGUI::ColourRect(0xFFFFFFFF));
    renderer.beginRendering();
    renderer.getDefaultRenderTarget().activate();
    text.draw();
    renderer.endRendering();
    SDL_GL_SwapWindow(window);
}

// In a process of its own, which has nothing loaded yet. Gives the seconds that it takes.
static double RunApart(const std::function<void()>& work) {
    fflush(stdout);
    auto begin = std::chrono::steady_clock::now();
    pid_t child = fork();
    if (child == 0) {
        [[maybe_unused]] auto* quiet = freopen("/dev/null", "w", stderr); // a machine without sound says so often
        work();
        fflush(stdout);
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    if (status) throw Exception(L"the game does not start");
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

void CompareStart() {
    double game = 1e9, widgets = 1e9;
    for (int turn = 0; turn < 7; ++turn) {
        game = std::min(game, RunApart([] { StartGame().release(); }));
        widgets = std::min(widgets, RunApart(StartWidgets));
    }
    Print("start up to the servers / bare widgets' start", game / widgets, "at most 3");

    RunApart([] {
        auto game = StartGame().release();
        auto runTenthOfSecond = [&] {
            for (int i = 0; i < 6; ++i) game->Step();
        };
        Print("idle lobby at 60 frames a second, of a core", 10 * GetBestTime(runTenthOfSecond), "below 0.1");
    });
}

// What the process keeps in memory, without what the heap can give back.
static double CountResidentPages() {
    malloc_trim(0);
    double all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident;
}

// The whole game goes round five stages, with the practice server in its process.
static void Journey() {
    using namespace Vorxen;
    namespace FromServer = Vorxen::Net::Protocol::Stage::FromServer;
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;

    // Game and server leave files behind.
    const auto folder = std::filesystem::temp_directory_path() / Format(L"MirvoBench%d", getpid());
    std::filesystem::create_directory(folder);
    std::filesystem::create_directory_symlink(std::filesystem::absolute("data"), folder / "data");
    std::filesystem::current_path(folder);

    auto begin = Clock::now();
    auto module = std::make_unique<Mirvo::MirvoModule>(L"player");
    Mirvo::Layers::ILobbyListener& traveller = *module;
    auto* game = StartGame(std::move(module)).release();
    const Seconds start = Clock::now() - begin;

    auto& server = *new Practice::PracticeServer; // the process ends with both still running
    server.characters.GetAccount(Practice::VeteranAccount);
    std::vector<StageLocation> round;
    for (auto& [hash, group] : Database::DatabaseInstance().stageGroupManager.StageGroups)
        for (uint16_t level = 0; level < group.Stages.size() && !(group.GameType & 0xFF00); ++level)
            round.insert(group.GameType & 0xFF0000 ? round.begin() : round.end(), {hash, level});

    std::vector<double> loads;
    Kesk::Net::Bindings bindings(Vorxen::Net::ClientHolder::Instance().GetStageClient().GetParser());
    bindings.On<FromServer::Stage>([&](const auto&) { begin = Clock::now(); });
    bindings.On<FromServer::LoadEnd>([&](const auto& echo) {
        if (echo.progress >= 1 && echo.charName == Practice::Veterans[0])
            loads.push_back(Seconds(Clock::now() - begin).count());
    });

    double afterFifth = 0;
    for (size_t change = 1; change <= 50; ++change) {
        auto key = server.Admit(
            {Practice::VeteranAccount, Practice::Veterans[0], server.OpenStage(round.at((change - 1) % 5)), {}});
        traveller.GameStart("127.0.0.1", server.GetStagePort(), StringUtil::ToUtf8(key));
        const auto limit = Clock::now() + std::chrono::minutes(1);
        for (int played = 0; played < 10; game->Step(), server.Poll()) {
            if (Clock::now() > limit) throw Exception(L"the player does not arrive");
            played += loads.size() == change && !VorxenUIForCEGUI::GUIManager::Instance().IsLoadingShown();
        }
        if (change == 5) afterFifth = CountResidentPages();
    }
    Print("first load of a stage / the client's start", loads[0] / start.count(), "at most 1");
    Print("slowest later load / the client's start", *std::max_element(loads.begin() + 1, loads.end()) / start.count(),
        "at most 1");
    Print("memory after 50 changes of stage / after 5", CountResidentPages() / afterFifth, "at most 1.05");
    std::filesystem::remove_all(folder);
}

void MeasureJourney() { RunApart(Journey); }

}

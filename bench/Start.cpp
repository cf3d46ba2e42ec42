/*
 * Measures how fast the client starts, how much of a core its idle lobby takes, and how loading
 * times and memory hold up over fifty changes of stage. CompareStart sets the client's start
 * against that of a bare CEGUI window and then times the lobby. Journey times the client's
 * construction first and divides the later loads by it, so its results are ratios and not seconds.
 */
#include "Info/InfoDatabase.h"
#include "bench/Bench.h"
#include "bench/Game.h"
#include "net/protocol/ClientHolder.h"
#include "net/protocol/Constants.h"
#include "net/protocol/StageClient.h"
#include "net/protocol/stage/Connection.h"

#include <CEGUI/CEGUI.h>
#include <CEGUI/RendererModules/OpenGL/GL3Renderer.h>
#include <SDL.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <fstream>

namespace Kesk::Bench {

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

void CompareStart() {
    double game = 1e9, widgets = 1e9;
    // The two starts take turns, so that a busy spell of the machine touches both. The lowest of
    // seven counts, because disturbances only add time.
    for (int turn = 0; turn < 7; ++turn) {
        game = std::min(game, RunApart([] { Client(); }));
        widgets = std::min(widgets, RunApart(StartWidgets));
    }
    Print("start up to the servers / bare widgets' start", game / widgets, "at most 3");

    RunApart([] {
        Client client;
        auto runTenthOfSecond = [&] {
            for (int i = 0; i < 6; ++i) client.application->Step();
        };
        // Six steps fill a tenth of a second. GetBestTime gives their processor time, and ten
        // times that is the share of a core: 0.005 seconds would print as 0.05.
        Print("idle lobby at 60 frames a second, of a core", 10 * GetBestTime(runTenthOfSecond), "below 0.1");
    });
}

// What the process keeps in memory, without what the heap can give back.
static double CountResidentPages() {
    malloc_trim(0);
    double all = 0, resident = 0;
    // The first number is the total size and the second the resident part, both in pages. Journey
    // only divides two such counts, so the unit cancels out.
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident;
}

// The whole game goes round five stages, with the practice server in its process.
static void Journey() {
    using namespace Vorxen;
    namespace FromServer = Vorxen::Net::Protocol::Stage::FromServer;
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;

    RunFolder folder;
    auto begin = Clock::now();
    Client client;
    const Seconds start = Clock::now() - begin;

    Game game(client);
    std::vector<StageLocation> round;
    // Squares go to the front, other stages to the back, and PvP groups are left out. The round
    // needs five entries, or at() below throws.
    for (auto& [hash, group] : Database::DatabaseInstance().stageGroupManager.StageGroups)
        for (uint16_t level = 0; level < group.Stages.size() && !(group.GameType & Constants::AnyPvp); ++level)
            round.insert(group.GameType & Constants::AnySquare ? round.begin() : round.end(), {hash, level});

    std::vector<double> loads;
    Kesk::Net::Bindings bindings(Vorxen::Net::ClientHolder::Instance().GetStageClient().GetParser());
    // The handlers share begin with the code above: the clock starts anew with each Stage message,
    // and a load ends when the first veteran reports full progress. Other characters and partial
    // progress are passed over.
    bindings.On<FromServer::Stage>([&](const auto&) { begin = Clock::now(); });
    bindings.On<FromServer::LoadEnd>([&](const auto& echo) {
        if (echo.progress >= 1 && echo.charName == Practice::Veterans[0])
            loads.push_back(Seconds(Clock::now() - begin).count());
    });

    double afterFifth = 0;
    for (size_t change = 1; change <= 50; ++change) {
        game.Travel(game.server.OpenStage(round.at((change - 1) % 5)));
        // The fifth change ends the first round, so by now each of the five stages has been loaded
        // once.
        if (change == 5) afterFifth = CountResidentPages();
    }
    Print("first load of a stage / the client's start", loads[0] / start.count(), "at most 1");
    Print("slowest later load / the client's start", *std::max_element(loads.begin() + 1, loads.end()) / start.count(),
        "at most 1");
    Print("memory after 50 changes of stage / after 5", CountResidentPages() / afterFifth, "at most 1.05");
}

void MeasureJourney() { RunApart(Journey); }

}

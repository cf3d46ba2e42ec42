#include "Framework/Application.h"
#include "bench/Bench.h"
#include "client/module/MirvoModule.h"
#include "runtime/config/Config.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <CEGUI/CEGUI.h>
#include <CEGUI/RendererModules/OpenGL/GL3Renderer.h>
#include <SDL.h>
#include <sys/wait.h>

#include <algorithm>
#include <chrono>

namespace Kesk::Bench {

// Up to the page with the servers, without movies and logos.
static std::unique_ptr<Vorxen::Framework::Application> StartGame() {
    using namespace Vorxen;
    auto& settings = Config::ConfigInstance();
    settings.Set(L"resource", L"path_1", L"data");
    settings.Set(L"logging", L"dump", L"/dev/null");
    settings.Set(L"logging", L"file", L"/dev/null");
    settings.Set(L"dev", L"CheckMutexDuplication", L"0");
    settings.Set(L"dev", L"showlogo", L"0");
    settings.Set(L"Lobby", L"Flash", L"0");
    auto game = std::make_unique<Framework::Application>(std::make_unique<Mirvo::MirvoModule>(L"player"));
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

}

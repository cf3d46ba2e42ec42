#include "base/fileio/FileIO.h"
#include "bench/Bench.h"
#include "graphics/Adapter.h"
#include "graphics/FrameDriver.h"
#include "platform/window/Window.h"
#include "runtime/mirvocegui/FrameImage.h"
#include "runtime/mirvocegui/MirvoCEGUI.h"
#include "runtime/mirvocegui/ValidatedEditbox.h"
#include "runtime/resource/Resource.h"

#include <CEGUI/CEGUI.h>
#include <CEGUI/RendererModules/OpenGL/GL3Renderer.h>
#include <SDL.h>

#include <chrono>

namespace Kesk::Bench {

constexpr int Width = 1024, Height = 768, FrameCount = 300, WidgetCount = 165;

// Buttons, texts and gauges in rows, as on a full screen of the game.
static void ShowWidgets() {
    CEGUI::Window& root = *CEGUI::System::getSingleton().getDefaultGUIContext().getRootWindow();
    const char* looks[] = {"Button/BasicButton", "Template/Text", "ProgressBar/Health"};
    if (getenv("EMPTY")) return;
    for (int i = 0; i < WidgetCount; ++i) {
        CEGUI::Window* widget = CEGUI::WindowManager::getSingleton().createWindow(looks[i % 3]);
        float x = float(i % 11 * 92 + 8), y = float(i / 11 * 50 + 8);
        widget->setArea({{0, x}, {0, y}}, {{0, 84}, {0, 28}});
        widget->setText("Heron " + std::to_string(i));
        root.addChild(widget);
    }
}

static double MeasureOurs() {
    Platform::Window window(L"bench", Width, Height);
    Graphics::Adapter& adapter = Graphics::Config2::Instance().GetAdapter(0);
    for (const wchar_t* name : {L"FullScreen", L"LockToRefreshRate", L"Glow"}) adapter.SetProperty(name, 0);
    com_ptr<Graphics::IGraphics> graphics = CreateGraphics(adapter, window);
    Graphics::FrameDriver driver(*graphics);
    Vorxen::Framework::System system{.render = &graphics->GetRender(), .graphics = graphics.Get()};
    auto widgets = Vorxen::MirvoCEGUI::CreateMirvoCEGUI(system);
    ShowWidgets();
    auto draw = [&] {
        for (int i = 0; i < FrameCount; ++i) {
            widgets->Update(0.01f);
            graphics->GetRasterizer().RenderFrame(false);
        }
    };
    draw();
    auto t0 = std::chrono::steady_clock::now();
    draw();
    printf("wall ours %f\n", std::chrono::duration<double>(std::chrono::steady_clock::now() - t0).count() * 1000 / FrameCount);
    return Time(draw);
}

static double MeasureStock() {
    SDL_Window* window = SDL_CreateWindow("", 0, 0, Width, Height, SDL_WINDOW_OPENGL);
    SDL_GLContext context = SDL_GL_CreateContext(window);
    SDL_GL_SetSwapInterval(0);
    auto& renderer = CEGUI::OpenGL3Renderer::create(CEGUI::Sizef(Width, Height));
    CEGUI::DefaultResourceProvider files;
    files.setResourceGroupDirectory("ui2/", "data/ui2/");
    files.setResourceGroupDirectory("fonts", "/usr/share/fonts/truetype/nanum/");
    CEGUI::System::create(renderer, &files, nullptr, nullptr, nullptr, "", "/dev/null");
    CEGUI::ImageManager::getSingleton().addImageType<Vorxen::MirvoCEGUI::FrameImage>("Frame");
    CEGUI::WindowFactoryManager::addWindowType<Vorxen::MirvoCEGUI::ValidatedEditbox>();
    for (const char* name : {"White12BoldFont", "White12Font", "White13BoldFont", "White36BoldFont"})
        CEGUI::FontManager::getSingleton().createFreeTypeFont(
            name, name[5] == '3' ? 36 : 12, true, "NanumGothicBold.ttf", "fonts");
    CEGUI::SchemeManager::getSingleton().createFromFile("Mirvo.scheme");
    CEGUI::GUIContext& gui = CEGUI::System::getSingleton().getDefaultGUIContext();
    gui.setRootWindow(CEGUI::WindowManager::getSingleton().createWindow("DefaultWindow", "Root"));
    ShowWidgets();
    auto draw = [&] {
        for (int i = 0; i < FrameCount; ++i) {
            gui.injectTimePulse(0.01f);
            CEGUI::System::getSingleton().renderAllGUIContexts();
            SDL_GL_SwapWindow(window);
        }
    };
    draw();
    auto t0 = std::chrono::steady_clock::now();
    draw();
    printf("wall stock %f\n", std::chrono::duration<double>(std::chrono::steady_clock::now() - t0).count() * 1000 / FrameCount);
    double seconds = Time(draw);
    { std::vector<unsigned char> px(Width * Height * 3); glPixelStorei(GL_PACK_ALIGNMENT, 1); CEGUI::System::getSingleton().renderAllGUIContexts(); glReadPixels(0, 0, Width, Height, GL_RGB, GL_UNSIGNED_BYTE, px.data());
      FILE* f = fopen("/tmp/stock.ppm", "wb"); fprintf(f, "P6 %d %d 255\n", Width, Height); fwrite(px.data(), 1, px.size(), f); fclose(f); }
    CEGUI::System::destroy();
    CEGUI::OpenGL3Renderer::destroy(renderer);
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    return seconds;
}

void CompareWidgets() {
    Resource::ResourceInstance().AddSearchPath(L"data");
    double ours = MeasureOurs(), stock = MeasureStock();
    printf("%f %f ms\n", ours * 1000 / FrameCount, stock * 1000 / FrameCount);
    Print("165 widgets: the stock renderer to ours", stock / ours, "at least 3");
}

}

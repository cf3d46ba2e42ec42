/*
 * Compares the processor time of drawing the same 165 widgets through our CEGUI backend and
 * through CEGUI's own OpenGL renderer. Both measurements fill the root window with ShowWidgets and
 * then time twenty frames with a step of 0.01 seconds each. MeasureOurs must have let go of its
 * objects before MeasureStock creates its CEGUI::System, which is a singleton.
 */
#include "base/fileio/FileIO.h"
#include "bench/Bench.h"
#include "bench/Engine.h"
#include "visuals/mirvocegui/FrameImage.h"
#include "visuals/mirvocegui/Label.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"
#include "visuals/mirvocegui/ValidatedEditbox.h"

#include <CEGUI/CEGUI.h>
#include <CEGUI/RendererModules/OpenGL/GL3Renderer.h>
#include <SDL.h>

#include <algorithm>

namespace Kesk::Bench {

constexpr int FrameCount = 20, WidgetCount = 165;

// Buttons, texts and gauges in rows, as on a full screen of the game.
static void ShowWidgets() {
    CEGUI::Window& root = *CEGUI::System::getSingleton().getDefaultGUIContext().getRootWindow();
    const char* looks[] = {"Button/BasicButton", "Template/Text", "ProgressBar/Health"};
    for (int i = 0; i < WidgetCount; ++i) {
        CEGUI::Window* widget = CEGUI::WindowManager::getSingleton().createWindow(looks[i % 3]);
        // The widgets form eleven columns, 92 pixels apart, and fifteen rows, 50 apart. The last
        // one, i = 164, has column 10 and row 14, so it lies at 928, 708 and ends at 1012, 736.
        float x = float(i % 11 * 92 + 8), y = float(i / 11 * 50 + 8);
        widget->setArea({{0, x}, {0, y}}, {{0, 84}, {0, 28}});
        widget->setText("Heron " + std::to_string(i));
        root.addChild(widget);
    }
}

static double MeasureOurs() {
    Engine engine;
    auto widgets = Vorxen::MirvoCEGUI::CreateMirvoCEGUI(engine.system);
    ShowWidgets();
    auto draw = [&] {
        for (int i = 0; i < FrameCount; ++i) {
            widgets->Update(0.01f);
            engine.graphics->GetRasterizer().RenderFrame(false);
        }
    };
    return GetBestTime(draw);
}

static double MeasureStock() {
    SDL_Window* window = SDL_CreateWindow("", 0, 0, Width, Height, SDL_WINDOW_OPENGL);
    SDL_GLContext context = SDL_GL_CreateContext(window);
    // Swapping must not wait for the screen's refresh.
    SDL_GL_SetSwapInterval(0);
    auto& renderer = CEGUI::OpenGL3Renderer::create(CEGUI::Sizef(Width, Height));
    CEGUI::DefaultResourceProvider files;
    files.setResourceGroupDirectory("ui2/", "data/ui2/");
    files.setResourceGroupDirectory("fonts", "/usr/share/fonts/truetype/nanum/");
    CEGUI::System::create(renderer, &files, nullptr, nullptr, nullptr, "", "/dev/null");
    // The image and window types are registered before the scheme is loaded, because a scheme can
    // name them.
    CEGUI::ImageManager::getSingleton().addImageType<Vorxen::MirvoCEGUI::FrameImage>("Frame");
    CEGUI::WindowFactoryManager::addWindowType<Vorxen::MirvoCEGUI::ValidatedEditbox>();
    CEGUI::WindowFactoryManager::addWindowType<Vorxen::MirvoCEGUI::Label>();
    // The sixth character of the name decides the size: the '3' of White36BoldFont gives 36, the
    // '1' of the others 12.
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
    double seconds = GetBestTime(draw);
    // The system goes before the renderer it draws with, and the renderer before the GL context
    // that holds its objects. The local resource provider outlives them all.
    CEGUI::System::destroy();
    CEGUI::OpenGL3Renderer::destroy(renderer);
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    return seconds;
}

void CompareWidgets() {
    double ours = MeasureOurs(), stock = MeasureStock();
    Print("165 widgets: CEGUI's renderer / ours", stock / ours, "at least 3");
}

}

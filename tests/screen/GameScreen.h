#pragma once

#include "graphics/FrameDriver.h"
#include "platform/window/Window.h"
#include "session/Session.h"
#include "visuals/mirvocegui/MirvoCEGUI.h"

#include <memory>
#include <vector>

namespace Kesk::Tests {

// A window with everything that draws, driven by hand; the data are the shipped ones.
class GameScreen {
public:
    explicit GameScreen(int width = 1024, int height = 768);
    ~GameScreen();

    // As a change of the screen mode does.
    void Resize(int width, int height);

    // Lets time pass in frames of a sixtieth of a second.
    void Run(float seconds);

    // In pixels of the widgets' space.
    void MoveMouse(int x, int y);
    void Click(int x, int y);
    void Click(const CEGUI::Window& window);
    void Drag(int fromX, int fromY, int toX, int toY);
    void TurnWheel(int notches); // above 0 away from the player
    void Type(const std::wstring& text);

    // A key by its scan code, as CEGUI::Key names them.
    void Press(int scanCode);

    // Leaves what is seen as "pictures/<name>.png" in the build folder.
    void Save(const std::wstring& name);

    // Of the picture.
    uint32_t GetPixel(int x, int y);
    std::vector<uint32_t> GetPixels();

    Platform::Window window;
    com_ptr<Graphics::IGraphics> graphics;
    Graphics::FrameDriver driver;
    Vorxen::Session session;
    Vorxen::Framework::System system;
    com_ptr<Vorxen::MirvoCEGUI::IMirvoCEGUI> widgets;

private:
    void Send(uint32_t message, uint64_t wParam, int64_t lParam);
};

}

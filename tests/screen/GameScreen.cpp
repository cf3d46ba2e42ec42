#include "tests/screen/GameScreen.h"

#include "graphics/Adapter.h"
#include "platform/device/D3DX.h"
#include "platform/device/IDirect3DDevice9.h"
#include "runtime/resource/Resource.h"
#include "tests/support/Screen.h"
#include "tests/support/Support.h"

#include <CEGUI/Window.h>
#include <SDL.h>

namespace Kesk::Tests {

static com_ptr<Graphics::IGraphics> StartGraphics(Platform::Window& window) {
    Resource::ResourceInstance().AddSearchPath((SourceFolder() / "data").wstring());
    Graphics::Adapter& adapter = Graphics::Config2::Instance().GetAdapter(0);
    adapter.ApplyProfile(3);
    adapter.SetScreenMode(window.GetWidth(), window.GetHeight());
    adapter.SetProperty(L"FullScreen", 0);
    return Graphics::CreateGraphics(adapter, window);
}

GameScreen::GameScreen(int width, int height)
    : window(L"Mirvo", width, height), graphics(StartGraphics(window)),
      driver(*graphics), system{.render = &graphics->GetRender(), .graphics = graphics.Get(), .session = &session},
      widgets(Vorxen::MirvoCEGUI::CreateMirvoCEGUI(system)) {
    // Another test's window that comes or goes moves the screen's mouse over this one.
    SDL_EventState(SDL_MOUSEMOTION, SDL_IGNORE);
}

GameScreen::~GameScreen() = default;

void GameScreen::Resize(int width, int height) {
    window.Place(true, width, height);
    graphics->GetAdapter().SetScreenMode(width, height);
    graphics->Resurrect();
}

void GameScreen::Run(float seconds) {
    constexpr float Frame = 1 / 60.0f;
    for (float passed = 0; passed < seconds; passed += Frame) {
        while (auto message = window.PeekMessage()) widgets->OnMessage(*message);
        widgets->Update(Frame);
        graphics->GetRasterizer().RenderFrame(true);
    }
}

void GameScreen::Send(uint32_t message, uint64_t wParam, int64_t lParam) {
    widgets->OnMessage({message, wParam, lParam});
}

void GameScreen::MoveMouse(int x, int y) {
    auto toPixels = [&](int units) { return int(std::lround(float(units) * widgets->GetScale())); };
    Send(WM_MOUSEMOVE, 0, toPixels(x) | toPixels(y) << 16);
}

void GameScreen::Click(int x, int y) {
    MoveMouse(x, y);
    Send(WM_LBUTTONDOWN, 0, x | y << 16);
    Send(WM_LBUTTONUP, 0, x | y << 16);
}

void GameScreen::Click(const CEGUI::Window& target) {
    const CEGUI::Rectf& area = target.getUnclippedOuterRect().get();
    Click(int(area.left() + area.right()) / 2, int(area.top() + area.bottom()) / 2);
}

void GameScreen::Drag(int fromX, int fromY, int toX, int toY) {
    MoveMouse(fromX, fromY);
    Send(WM_LBUTTONDOWN, 0, fromX | fromY << 16);
    MoveMouse(toX, toY);
    Send(WM_LBUTTONUP, 0, toX | toY << 16);
}

void GameScreen::TurnWheel(int notches) { Send(WM_MOUSEWHEEL, uint64_t(uint16_t(notches * 120)) << 16, 0); }

void GameScreen::Press(int scanCode) {
    int64_t place = (scanCode & 0x7F) << 16 | (scanCode >> 7) << 24;
    Send(WM_KEYDOWN, 0, place);
    Send(WM_KEYUP, 0, place);
}

void GameScreen::Type(const std::wstring& text) {
    for (wchar_t unit : text) Send(WM_CHAR, unit, 0);
}

void GameScreen::Save(const std::wstring& name) {
    std::filesystem::path folder = PictureFolder();
    std::filesystem::create_directories(folder);
    D3DXSaveTextureToFile((folder / (name + L".png")).wstring(), *graphics->GetDevice()->GetRenderTarget());
}

std::vector<uint32_t> GameScreen::GetPixels() { return graphics->GetDevice()->GetRenderTarget()->ReadPixels(); }

uint32_t GameScreen::GetPixel(int x, int y) { return GetPixels()[size_t(y * window.GetWidth() + x)]; }

}

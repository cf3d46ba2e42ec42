#include "runtime/input/IInputSystem.h"

#include "base/xml/Parser.h"
#include "platform/window/Keyboard.h"
#include "platform/window/Window.h"
#include "runtime/resource/Resource.h"

#include <SDL.h>

namespace Kesk::Input {

namespace {

constexpr uint32_t PadButtons = 256;

// Keys whose names end in a letter or number count on from the first one.
constexpr struct {
    const wchar_t* name;
    uint32_t key;
    int count = 0;
} Keys[] = {
    {L"KEY_PAD_", 0x60, 10},
    {L"KEY_NUM_", L'0', 10},
    {L"KEY_ESC", 0x1B},
    {L"KEY_ENTER", 0x0D},
    {L"KEY_TAB", 0x09},
    {L"KEY_SPACE", 0x20},
    {L"KEY_LCTRL", 0xA2},
    {L"KEY_RCTRL", 0xA3},
    {L"KEY_LSHIFT", 0xA0},
    {L"KEY_RSHIFT", 0xA1},
    {L"KEY_LALT", 0x12},
    {L"KEY_SNAPSHOT", 0x2C},
    {L"KEY_PAGEUP", 0x21},
    {L"KEY_PAGEDOWN", 0x22},
    {L"KEY_END", 0x23},
    {L"KEY_HOME", 0x24},
    {L"KEY_INSERT", 0x2D},
    {L"KEY_DELETE", 0x2E},
    {L"KEY_ARROW_LEFT", 0x25},
    {L"KEY_ARROW_UP", 0x26},
    {L"KEY_ARROW_RIGHT", 0x27},
    {L"KEY_ARROW_DOWN", 0x28},
    {L"KEY_GRAVE", 0xC0},
    {L"NUMPAD_NUMLOCK", 0x90},
    {L"NUMPAD_DIVIDE", 0x6F},
    {L"NUMPAD_MULTIPLY", 0x6A},
    {L"NUMPAD_SUBTRACT", 0x6D},
    {L"NUMPAD_ADD", 0x6B},
    {L"KEY_F", 0x70, 12},
    {L"JO", PadButtons, 32},
};

// 0 when nothing has this name.
uint32_t FindKey(const std::wstring& code) {
    if (code.size() == 5 && code.starts_with(L"KEY_") && code[4] >= L'A' && code[4] <= L'Z') return code[4];
    for (auto [name, key, count] : Keys) {
        if (!count && code == name) return key;
        if (!count || !code.starts_with(name) || code == name) continue;
        uint32_t number = StringUtil::ToUInt(code.substr(std::wstring_view(name).size()));
        if (key == 0x70) --number; // F1 is the first
        if (number < uint32_t(count)) return key + number;
    }
    return 0;
}

}

IInputSystem::IInputSystem(Platform::Window& window) : window(window) {
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    for (int i = 0; i < SDL_NumJoysticks() && !pad; ++i) pad = SDL_GameControllerOpen(i);
}

IInputSystem::~IInputSystem() {
    if (pad) SDL_GameControllerClose(pad);
}

void IInputSystem::LoadLayout(const std::wstring& file) {
    std::vector<Binding> read;
    Xml::Parser document(Resource::ResourceInstance().Read(file));
    for (const Xml::Element* element : document.FindElements(L"KeyInput")) {
        Binding binding{element->Get(L"Code"), element->Get(L"Group"), element->Get(L"CommandLine")};
        binding.key = FindKey(binding.code);
        binding.onRelease = element->Get(L"Phase") == L"Released";
        if (binding.key) read.push_back(binding);
        else if (!binding.code.empty()) Log(Level::Data, L"%s: unknown key %s", file, binding.code);
    }
    bindings[file] = std::move(read);
}

void IInputSystem::AddListener(const std::wstring& set, IInputListener* listener) {
    listeners[set].push_back(listener);
}

void IInputSystem::RemoveListener(const std::wstring& set, IInputListener* listener) {
    std::erase(listeners[set], listener);
}

void IInputSystem::Fill(InputBuffer& buffer) {
    auto former = std::exchange(down, {});
    if (window.IsActive())
        for (uint32_t key = 0; key < down.size(); ++key)
            down[key] = key < PadButtons ? Platform::IsKeyDown(key)
                                         : SDL_GameControllerGetButton(pad, SDL_GameControllerButton(key - PadButtons));

    std::vector<Binding> told; // a command may load other layouts
    for (const auto& [file, list] : bindings)
        for (const Binding& binding : list)
            if (down[binding.key] != former[binding.key] && binding.onRelease != down[binding.key])
                told.push_back(binding);
    for (const Binding& binding : told) Tell(binding, buffer);
}

void IInputSystem::Tell(const Binding& binding, InputBuffer& buffer) {
    size_t blank = binding.command.find(L' ');
    buffer.Add(
        {0, binding.command.substr(0, blank), blank == std::wstring::npos ? L"" : binding.command.substr(blank + 1)});
    for (IInputListener* listener : std::vector(listeners[binding.set]))
        listener->OnInputEvent(binding.set, binding.command);
}

Math::Vector2 IInputSystem::GetPadDirection() const {
    constexpr int Dead = 12000;
    auto direction = [&](SDL_GameControllerAxis axis, SDL_GameControllerButton less, SDL_GameControllerButton more) {
        int value = SDL_GameControllerGetAxis(pad, axis);
        if (SDL_GameControllerGetButton(pad, less) || value < -Dead) return -1.0f;
        return SDL_GameControllerGetButton(pad, more) || value > Dead ? 1.0f : 0.0f;
    };
    if (!pad) return {};
    return {direction(SDL_CONTROLLER_AXIS_LEFTX, SDL_CONTROLLER_BUTTON_DPAD_LEFT, SDL_CONTROLLER_BUTTON_DPAD_RIGHT),
        direction(SDL_CONTROLLER_AXIS_LEFTY, SDL_CONTROLLER_BUTTON_DPAD_UP, SDL_CONTROLLER_BUTTON_DPAD_DOWN)};
}

com_ptr<IInputSystem> CreateInputSystem(Platform::Window& window) { return MakeCounted<IInputSystem>(window); }

}

#include "runtime/input/IInputSystem.h"

#include "base/Find.h"
#include "base/Log.h"
#include "platform/window/Keyboard.h"
#include "platform/window/Window.h"

#include <SDL.h>
#include <algorithm>

namespace Kesk::Input {

namespace {

// The pad's buttons are numbered behind the keys.
constexpr int PadButtons = 0x100;

// By their names in layouts.
std::map<std::wstring, int> MakeKeys() {
    std::map<std::wstring, int> keys{
        {L"KEY_ESC", SDL_SCANCODE_ESCAPE},
        {L"KEY_ENTER", SDL_SCANCODE_RETURN},
        {L"KEY_TAB", SDL_SCANCODE_TAB},
        {L"KEY_SPACE", SDL_SCANCODE_SPACE},
        {L"KEY_LCTRL", SDL_SCANCODE_LCTRL},
        {L"KEY_RCTRL", SDL_SCANCODE_RCTRL},
        {L"KEY_LSHIFT", SDL_SCANCODE_LSHIFT},
        {L"KEY_RSHIFT", SDL_SCANCODE_RSHIFT},
        {L"KEY_LALT", SDL_SCANCODE_LALT},
        {L"KEY_SNAPSHOT", SDL_SCANCODE_PRINTSCREEN},
        {L"KEY_PAGEUP", SDL_SCANCODE_PAGEUP},
        {L"KEY_PAGEDOWN", SDL_SCANCODE_PAGEDOWN},
        {L"KEY_END", SDL_SCANCODE_END},
        {L"KEY_HOME", SDL_SCANCODE_HOME},
        {L"KEY_INSERT", SDL_SCANCODE_INSERT},
        {L"KEY_DELETE", SDL_SCANCODE_DELETE},
        {L"KEY_ARROW_LEFT", SDL_SCANCODE_LEFT},
        {L"KEY_ARROW_UP", SDL_SCANCODE_UP},
        {L"KEY_ARROW_RIGHT", SDL_SCANCODE_RIGHT},
        {L"KEY_ARROW_DOWN", SDL_SCANCODE_DOWN},
        {L"KEY_GRAVE", SDL_SCANCODE_GRAVE},
        {L"KEY_NUM_0", SDL_SCANCODE_0},
        {L"KEY_PAD_0", SDL_SCANCODE_KP_0},
        {L"NUMPAD_NUMLOCK", SDL_SCANCODE_NUMLOCKCLEAR},
        {L"NUMPAD_DIVIDE", SDL_SCANCODE_KP_DIVIDE},
        {L"NUMPAD_MULTIPLY", SDL_SCANCODE_KP_MULTIPLY},
        {L"NUMPAD_SUBTRACT", SDL_SCANCODE_KP_MINUS},
        {L"NUMPAD_ADD", SDL_SCANCODE_KP_PLUS},
    };
    auto add = [&](const std::wstring& name, int first, int last, int key) {
        for (int number = first; number <= last; ++number) keys[name + std::to_wstring(number)] = key++;
    };
    add(L"KEY_NUM_", 1, 9, SDL_SCANCODE_1);
    add(L"KEY_PAD_", 1, 9, SDL_SCANCODE_KP_1);
    add(L"KEY_F", 1, 12, SDL_SCANCODE_F1);
    for (int i = 0; i < 26; ++i) keys[std::wstring(L"KEY_") + wchar_t(L'A' + i)] = SDL_SCANCODE_A + i;
    for (auto& [name, key] : keys) {
        uint32_t scanCode = Platform::FindKey(key).scanCode;
        key = int(scanCode & 0x7F) | int(scanCode >> 8) << 7;
    }
    add(L"JO", 0, SDL_CONTROLLER_BUTTON_MAX - 1, PadButtons);
    return keys;
}

}

IInputSystem::IInputSystem(Platform::Window& window) : window(window) {
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    for (int i = 0; i < SDL_NumJoysticks() && !pad; ++i) pad = SDL_GameControllerOpen(i);
    SDL_AddEventWatch(WatchPad, this);
}

IInputSystem::~IInputSystem() {
    SDL_DelEventWatch(WatchPad, this);
    if (pad) SDL_GameControllerClose(pad);
}

std::vector<KeyBinding> IInputSystem::LoadLayout(const std::wstring& file) {
    static const std::map<std::wstring, int> keys = MakeKeys();
    std::vector<Binding> read;
    std::vector<KeyBinding> lines = ReadKeyLayout(file);
    for (const KeyBinding& line : lines)
        if (const int* key = Find(keys, line.Code))
            read.push_back({*key, line.Phase == L"Released", line.Group, line.CommandLine});
        else if (!line.Code.empty()) Log(Level::Data, L"%s: unknown key %s", file, line.Code);
    bindings[file] = std::move(read);
    return lines;
}

void IInputSystem::AddListener(const std::wstring& set, IInputListener* listener) {
    if (!std::ranges::count(listeners[set], listener)) listeners[set].push_back(listener);
}

void IInputSystem::RemoveListener(const std::wstring& set, IInputListener* listener) {
    std::erase(listeners[set], listener);
}

int IInputSystem::WatchPad(void* self, SDL_Event* event) {
    auto& input = *static_cast<IInputSystem*>(self);
    bool isButton = event->type == SDL_CONTROLLERBUTTONDOWN || event->type == SDL_CONTROLLERBUTTONUP;
    if (isButton && input.window.IsActive())
        input.strokes.push_back({PadButtons + event->cbutton.button, event->type == SDL_CONTROLLERBUTTONDOWN});
    else if (event->type == SDL_WINDOWEVENT && event->window.event == SDL_WINDOWEVENT_FOCUS_LOST)
        for (int button = 0; button < SDL_CONTROLLER_BUTTON_MAX; ++button) // SDL releases only the keys
            input.strokes.push_back({PadButtons + button, false});
    return 1;
}

void IInputSystem::OnKey(int scanCode, bool down, bool taken) {
    if (deaf) return;
    strokes.push_back({scanCode, down, taken});
    TellStrokes();
}

void IInputSystem::Reacquire() {
    strokes.clear();
    for (auto [key, taken] : held) strokes.push_back({key, false});
    deaf = true;
}

void IInputSystem::Fill(InputBuffer& buffer) {
    deaf = false;
    TellStrokes();
    for (InputAction& action : std::exchange(actions, {})) buffer.Add(std::move(action));
}

void IInputSystem::TellStrokes() {
    for (auto [key, down, taken] : std::exchange(strokes, {})) {
        auto press = held.find(key);
        if (down == (press != held.end())) continue;
        if (down) held[key] = taken;
        else taken = held.extract(press).mapped();
        std::vector<Binding> told; // a command may load other layouts
        for (const auto& [file, list] : bindings)
            for (const Binding& binding : list) {
                bool always = binding.set == L"ALWAYS_INPUT" || binding.set == L"LO_INPUT";
                if (binding.key == key && binding.onRelease != down && (always || !taken)) told.push_back(binding);
            }
        for (const Binding& binding : told) Tell(binding);
    }
}

void IInputSystem::Tell(const Binding& binding) {
    size_t blank = binding.command.find(L' ');
    actions.push_back(
        {0, binding.command.substr(0, blank), blank == std::wstring::npos ? L"" : binding.command.substr(blank + 1)});
    const auto& all = listeners[binding.set];
    for (IInputListener* listener : std::vector(all)) // one may end another
        if (std::ranges::count(all, listener)) listener->OnInputEvent(binding.set, binding.command);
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

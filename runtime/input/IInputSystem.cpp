#include "runtime/input/IInputSystem.h"

#include "base/Find.h"
#include "base/xml/Parser.h"
#include "platform/window/Window.h"
#include "runtime/resource/Resource.h"

#include <SDL.h>
#include <algorithm>

namespace Kesk::Input {

namespace {

// The pad's buttons are numbered behind the keys.
constexpr size_t PadButtons = SDL_NUM_SCANCODES;

// By their names in layouts.
std::map<std::wstring, size_t> MakeKeys() {
    std::map<std::wstring, size_t> keys{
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
    auto add = [&](const std::wstring& name, int first, int last, size_t key) {
        for (int number = first; number <= last; ++number) keys[name + std::to_wstring(number)] = key++;
    };
    add(L"KEY_NUM_", 1, 9, SDL_SCANCODE_1);
    add(L"KEY_PAD_", 1, 9, SDL_SCANCODE_KP_1);
    add(L"KEY_F", 1, 12, SDL_SCANCODE_F1);
    add(L"JO", 0, SDL_CONTROLLER_BUTTON_MAX - 1, PadButtons);
    for (size_t i = 0; i < 26; ++i) keys[std::wstring(L"KEY_") + wchar_t(L'A' + i)] = SDL_SCANCODE_A + i;
    return keys;
}

}

IInputSystem::IInputSystem(Platform::Window& window) : window(window) {
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    for (int i = 0; i < SDL_NumJoysticks() && !pad; ++i) pad = SDL_GameControllerOpen(i);
    SDL_AddEventWatch(Watch, this);
}

IInputSystem::~IInputSystem() {
    SDL_DelEventWatch(Watch, this);
    if (pad) SDL_GameControllerClose(pad);
}

void IInputSystem::LoadLayout(const std::wstring& file) {
    static const std::map<std::wstring, size_t> keys = MakeKeys();
    bindings[file] = Resource::ResourceInstance().Load(file, [&](std::string_view bytes) {
        std::vector<Binding> read;
        Xml::Parser document(bytes, file);
        const auto elements = document.FindElements(L"KeyInput");
        if (elements.empty()) throw Fail<FileIO::DamagedFileException>(L"%s names no key", file);
        for (const Xml::Element* element : elements) {
            std::wstring code = element->Get(L"Code");
            if (const size_t* key = Find(keys, code))
                read.push_back({*key, element->Get(L"Phase") == L"Released", element->Get(L"Group"),
                    element->Get(L"CommandLine")});
            else if (!code.empty()) Log(Level::Data, L"%s: unknown key %s", file, code);
        }
        return read;
    });
}

void IInputSystem::AddListener(const std::wstring& set, IInputListener* listener) {
    if (!std::ranges::count(listeners[set], listener)) listeners[set].push_back(listener);
}

void IInputSystem::RemoveListener(const std::wstring& set, IInputListener* listener) {
    std::erase(listeners[set], listener);
}

int IInputSystem::Watch(void* self, SDL_Event* event) {
    auto& input = *static_cast<IInputSystem*>(self);
    bool isKey = event->type == SDL_KEYDOWN || event->type == SDL_KEYUP;
    bool isButton = event->type == SDL_CONTROLLERBUTTONDOWN || event->type == SDL_CONTROLLERBUTTONUP;
    if (isKey) {
        SDL_Scancode key = event->key.keysym.scancode;
        input.strokes.push_back({key == SDL_SCANCODE_KP_ENTER ? SDL_SCANCODE_RETURN : key, event->type == SDL_KEYDOWN});
    } else if (isButton && input.window.IsActive())
        input.strokes.push_back({PadButtons + event->cbutton.button, event->type == SDL_CONTROLLERBUTTONDOWN});
    else if (event->type == SDL_WINDOWEVENT && event->window.event == SDL_WINDOWEVENT_FOCUS_LOST)
        for (size_t button = 0; button < SDL_CONTROLLER_BUTTON_MAX; ++button) // SDL releases only the keys
            input.strokes.push_back({PadButtons + button, false});
    return 1;
}

void IInputSystem::Reacquire() {
    strokes.clear();
    for (size_t key : held) strokes.push_back({key, false});
}

void IInputSystem::Fill(InputBuffer& buffer) {
    for (auto [key, down] : std::exchange(strokes, {})) {
        if (down ? !held.insert(key).second : !held.erase(key)) continue;
        std::vector<Binding> told; // a command may load other layouts
        for (const auto& [file, list] : bindings)
            for (const Binding& binding : list)
                if (binding.key == key && binding.onRelease != down) told.push_back(binding);
        for (const Binding& binding : told) Tell(binding, buffer);
    }
}

void IInputSystem::Tell(const Binding& binding, InputBuffer& buffer) {
    size_t blank = binding.command.find(L' ');
    buffer.Add(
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

/*
 * Collects key and pad strokes in one queue and turns them into bound commands, which go to
 * listeners at once and also wait as actions for the frame's Fill. OnKey works through the queue
 * straight away, while pad strokes from the SDL watch stay there until the next key or frame. The
 * held map tells real changes from repeats and remembers whether a press was taken. Bindings are
 * kept by layout file, so loading or unloading one leaves the others alone.
 */
#include "runtime/input/IInputSystem.h"

#include "base/Log.h"
#include "platform/window/Window.h"
#include "runtime/input/KeyNameTable.h"

#include <SDL.h>
#include <algorithm>

namespace Kesk::Input {

namespace {

// The pad's buttons are numbered behind the keys.
constexpr int PadButtons = 0x100;

// A key's scan code by its name in layouts, or a button of the pad. Unknown ones are 0.
int FindKey(const std::wstring& name) {
    if (!name.starts_with(L"JO")) return KeyNameTable::GetScanCode(name);
    // "JO3" becomes 0x100 + 3 = 259, which can't collide with a key's one-byte code. Numbers
    // outside SDL's buttons count as unknown.
    int button = StringUtil::ToInt(name.substr(2));
    return button >= 0 && button < SDL_CONTROLLER_BUTTON_MAX ? PadButtons + button : 0;
}

}

IInputSystem::IInputSystem(Platform::Window& window) : window(window) {
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    SDL_AddEventWatch(WatchPad, this);
}

IInputSystem::~IInputSystem() {
    // The watch holds a bare pointer to this object, so it has to end before the members do.
    SDL_DelEventWatch(WatchPad, this);
    if (pad) SDL_GameControllerClose(pad);
}

// The first that is there. The library still uses a pad while it tells that it has gone, so this waits for the frame.
void IInputSystem::FindPad() {
    if (pad && !SDL_GameControllerGetAttached(pad)) SDL_GameControllerClose(std::exchange(pad, nullptr));
    // SDL gives null for a joystick that it can't use as a controller, and the search goes on with
    // the next.
    for (int i = 0; i < SDL_NumJoysticks() && !pad; ++i) pad = SDL_GameControllerOpen(i);
}

std::vector<KeyBinding> IInputSystem::LoadLayout(const std::wstring& file) {
    std::vector<Binding> read;
    std::vector<KeyBinding> lines = ReadKeyLayout(file);
    for (const KeyBinding& line : lines)
        if (int key = FindKey(line.Code))
            read.push_back({key, line.Phase == L"Released", line.Group, line.CommandLine});
        else if (!line.Code.empty()) Log(Level::Data, L"%s: unknown key %s", file, line.Code);
    // Loading a file again replaces its bindings instead of doubling them. The caller still gets
    // all lines, also those with unknown keys.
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
    // In the background both presses and releases are ignored; the releases queued at the loss of
    // focus make up for that.
    if (isButton && input.window.IsActive())
        input.strokes.push_back({PadButtons + event->cbutton.button, event->type == SDL_CONTROLLERBUTTONDOWN});
    else if (event->type == SDL_CONTROLLERDEVICEADDED || event->type == SDL_CONTROLLERDEVICEREMOVED)
        input.padsChanged = true;
    else if (event->type == SDL_WINDOWEVENT && event->window.event == SDL_WINDOWEVENT_FOCUS_LOST)
        for (int button = 0; button < SDL_CONTROLLER_BUTTON_MAX; ++button) // SDL releases only the keys
            input.strokes.push_back({PadButtons + button, false});
    return 1;
}

void IInputSystem::OnKey(int scanCode, bool down, bool taken) {
    if (deaf) return;
    // Going through the queue keeps the order: pad strokes that came earlier are told before this
    // key.
    strokes.push_back({scanCode, down, taken});
    TellStrokes();
}

void IInputSystem::Reacquire() {
    strokes.clear();
    // The releases are only queued here, and listeners hear of them in the next Fill.
    for (auto [key, taken] : held) strokes.push_back({key, false});
    deaf = true;
}

void IInputSystem::Fill(InputBuffer& buffer) {
    deaf = false;
    if (std::exchange(padsChanged, false)) FindPad();
    TellStrokes();
    for (InputAction& action : std::exchange(actions, {})) buffer.Add(std::move(action));
}

void IInputSystem::TellStrokes() {
    for (auto [key, down, taken] : std::exchange(strokes, {})) {
        auto press = held.find(key);
        // Drops the repeats of a held key and releases without a press. So the loss of focus may
        // queue a release for every button, and only the held ones count.
        if (down == (press != held.end())) continue;
        if (down) held[key] = taken;
        else taken = held.extract(press).mapped();
        std::vector<Binding> told; // a command may load other layouts
        for (const auto& [file, list] : bindings)
            for (const Binding& binding : list) {
                bool always = binding.set == L"ALWAYS_INPUT" || binding.set == L"LO_INPUT";
                // A press (down is true) fits bindings with onRelease false, a release those with
                // true.
                if (binding.key == key && binding.onRelease != down && (always || !taken)) told.push_back(binding);
            }
        for (const Binding& binding : told) Tell(binding);
    }
}

// "Cast Slash" gives the action "Cast" with the parameter "Slash"; "Snapshot" has no blank and
// gives an empty parameter. Listeners get the undivided text.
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
        // A stick at -15000 gives -1 and one at 9000 gives 0, as it is within the dead zone. Where
        // both directions are asked for, the lesser wins.
        int value = SDL_GameControllerGetAxis(pad, axis);
        if (SDL_GameControllerGetButton(pad, less) || value < -Dead) return -1.0f;
        return SDL_GameControllerGetButton(pad, more) || value > Dead ? 1.0f : 0.0f;
    };
    if (!pad || !window.IsActive()) return {};
    return {direction(SDL_CONTROLLER_AXIS_LEFTX, SDL_CONTROLLER_BUTTON_DPAD_LEFT, SDL_CONTROLLER_BUTTON_DPAD_RIGHT),
        direction(SDL_CONTROLLER_AXIS_LEFTY, SDL_CONTROLLER_BUTTON_DPAD_UP, SDL_CONTROLLER_BUTTON_DPAD_DOWN)};
}

com_ptr<IInputSystem> CreateInputSystem(Platform::Window& window) { return MakeCounted<IInputSystem>(window); }

}

/*
 * Offers the picture sizes that fit on the desktop and remembers the chosen one, without changing
 * the screen's own mode. StartVideo opens SDL's video once, and asking for the desktop's mode runs
 * it first. The choice lies in chosenMode, which SetDisplayMode fills only with a listed size.
 */
#include "platform/window/Display.h"

#include "base/Exception.h"
#include "platform/window/Video.h"

#include <SDL.h>
#include <algorithm>
#include <optional>

namespace Kesk::Platform {

static std::optional<DisplayMode> chosenMode;

static DisplayMode Convert(const SDL_DisplayMode& mode) {
    return {mode.w, mode.h, int(SDL_BITSPERPIXEL(mode.format)) > 16 ? 32 : 16, mode.refresh_rate};
}

// Without a screen SDL takes a driver that shows nothing.
bool CanBeSeen() {
    // Video must have started: before that SDL gives null, which a string_view can't take.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy";
}

void StartVideo() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO))
        throw Fail<NoScreenException>(L"no screen: %s", StringUtil::FromUtf8(SDL_GetError()));
    // A driver named in the environment is accepted even if it shows nothing. One that SDL fell
    // back on is closed again, or the next call would return early as if there were a screen.
    if (SDL_getenv("SDL_VIDEODRIVER") || CanBeSeen()) return;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw Fail<NoScreenException>(L"no screen can be opened");
}

static DisplayMode GetDesktopMode() {
    StartVideo();
    SDL_DisplayMode mode{};
    SDL_GetDesktopDisplayMode(0, &mode);
    return Convert(mode);
}

std::vector<DisplayMode> GetDisplayModes() {
    DisplayMode desktop = GetDesktopMode();
    std::vector<DisplayMode> modes;
    auto add = [&](DisplayMode mode) {
        // With equal depth, modes that differ only in bits become one entry.
        mode.bits = 32;
        const bool fits = mode.width <= desktop.width && mode.height <= desktop.height;
        if (fits && std::ranges::find(modes, mode) == modes.end()) modes.push_back(mode);
    };
    // The picture is scaled to the screen, so sizes that it doesn't know itself do, too.
    constexpr std::pair<int, int> usual[] = {{800, 600}, {1024, 768}, {1152, 864}, {1280, 720}, {1280, 768},
        {1280, 800}, {1280, 960}, {1280, 1024}, {1366, 768}, {1440, 900}, {1600, 900}, {1600, 1200}, {1680, 1050},
        {1920, 1080}, {1920, 1200}, {2560, 1080}, {2560, 1440}, {3440, 1440}, {3840, 2160}};
    for (auto [width, height] : usual) add({width, height, 32, desktop.refreshRate});
    for (int i = 0, count = SDL_GetNumDisplayModes(0); i < count; ++i) {
        SDL_DisplayMode mode;
        if (!SDL_GetDisplayMode(0, i, &mode)) add(Convert(mode));
    }
    return modes;
}

// The desktop is asked even when a mode is chosen, for value_or takes a finished value; so this
// can throw NoScreenException.
DisplayMode GetDisplayMode() { return chosenMode.value_or(GetDesktopMode()); }

bool SetDisplayMode(const DisplayMode& mode) {
    // Only the size must match; depth and refresh rate are stored as given.
    bool known = std::ranges::any_of(GetDisplayModes(),
        [&](const DisplayMode& other) { return other.width == mode.width && other.height == mode.height; });
    if (known) chosenMode = mode;
    return known;
}

void RestoreDisplayMode() { chosenMode.reset(); }

}

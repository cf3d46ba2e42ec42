/*
 * Moves the opacity of windows over time, with at most one fade for a window. Callbacks get true
 * when a new fade cut theirs short and false at a regular end; Remove drops a fade without
 * calling.
 */
#include "runtime/mirvocegui/Fades.h"

#include <CEGUI/Window.h>

#include <algorithm>

namespace Kesk::Vorxen::MirvoCEGUI {

void Fades::Start(CEGUI::Window& window, float seconds, bool appears, Finished finished) {
    auto running = std::ranges::find(fades, &window, &Fade::window);
    Finished cutShort;
    if (running != fades.end()) {
        cutShort = std::move(running->finished);
        fades.erase(running);
    }
    Show(fades.emplace_back(&window, seconds, 0, appears, std::move(finished)));
    if (appears) window.show();
    // Called last, when the list is settled, since it may start another fade.
    if (cutShort) cutShort(true);
}

void Fades::Remove(CEGUI::Window& window) {
    std::erase_if(fades, [&](const Fade& fade) { return fade.window == &window; });
}

void Fades::Show(const Fade& fade) {
    // A fade without duration is complete at once, which also avoids dividing by zero.
    float part = fade.seconds > 0 ? std::min(1.0f, fade.passed / fade.seconds) : 1;
    fade.window->setAlpha(fade.appears ? part : 1 - part);
}

void Fades::Update(float seconds) {
    std::vector<Fade> ended;
    for (Fade& fade : fades) {
        fade.passed += seconds;
        Show(fade);
    }
    std::erase_if(fades, [&](Fade& fade) {
        if (fade.passed < fade.seconds) return false;
        ended.push_back(std::move(fade));
        return true;
    });
    for (Fade& fade : ended) {
        if (!fade.appears) {
            fade.window->hide();
            // A window shown later without a fade would otherwise stay invisible.
            fade.window->setAlpha(1);
        }
        if (fade.finished) fade.finished(false);
    }
}

}

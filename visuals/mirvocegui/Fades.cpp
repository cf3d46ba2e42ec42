/*
 * Fades windows in and out by setting their alpha as time passes. Start keeps at most one fade a
 * window, Update moves them all on and then ends those whose time is over.
 */
#include "visuals/mirvocegui/Fades.h"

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
    // Sets the first alpha before the window is shown, so that it doesn't flash up at full
    // strength.
    Show(fades.emplace_back(&window, seconds, 0, appears, std::move(finished)));
    if (appears) window.show();
    // Comes last, when the new fade is in place, since the function may change the list itself.
    if (cutShort) cutShort(true);
}

void Fades::Remove(CEGUI::Window& window) {
    std::erase_if(fades, [&](const Fade& fade) { return fade.window == &window; });
}

void Fades::Show(const Fade& fade) {
    float part = fade.seconds > 0 ? std::min(1.0f, fade.passed / fade.seconds) : 1;
    fade.window->setAlpha(fade.appears ? part : 1 - part);
}

void Fades::Update(float seconds) {
    for (Fade& fade : fades) {
        fade.passed += seconds;
        Show(fade);
    }
    // One by one: a function that is called may remove other fades, and start new ones, which don't end yet.
    auto hasEnded = [](const Fade& fade) { return fade.passed > 0 && fade.passed >= fade.seconds; };
    for (auto next = fades.begin(); (next = std::ranges::find_if(fades, hasEnded)) != fades.end();) {
        // Moved out first, because erasing destroys the entry.
        Fade ended = std::move(*next);
        fades.erase(next);
        if (!ended.appears) {
            ended.window->hide();
            ended.window->setAlpha(1);
        }
        if (ended.finished) ended.finished(false);
    }
}

}

#pragma once

#include "gui/drawing/FlashBase.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A small movie that repeats in a window, as a mark on a map does.
class AnimationFlash {
public:
    AnimationFlash(const std::wstring& file, View window) : window(window) {
        movie.LoadFile(0, file, {}, window);
        Stop();
    }

    void Play() {
        window.SetVisible(true);
        movie.PlayPassively(); // what it marks can still be clicked
    }

    void Stop() {
        window.SetVisible(false);
        movie.HideAll();
        movie.Stop();
    }

    void Update() {
        if (window.IsVisible() && !movie.IsPlaying()) movie.Play();
    }

private:
    View window;
    FlashBase movie;
};

}

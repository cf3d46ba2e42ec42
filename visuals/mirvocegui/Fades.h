/*
 * Keeps the running fades with what is to be called at their end; it doesn't own the windows, so a
 * window must be removed before it is destroyed.
 */
#pragma once

#include <functional>
#include <vector>

namespace CEGUI {
class Window;
}

namespace Kesk::Vorxen::MirvoCEGUI {

// The windows that appear or vanish at the moment.
class Fades {
public:
    using Finished = std::function<void(bool interrupted)>;

    void Start(CEGUI::Window& window, float seconds, bool appears, Finished finished);
    // Drops the fade without calling its function.
    void Remove(CEGUI::Window& window);
    void RemoveAll() { fades.clear(); }
    void Update(float seconds);

private:
    struct Fade {
        CEGUI::Window* window;
        float seconds, passed;
        bool appears;
        Finished finished;
    };

    void Show(const Fade& fade);

    std::vector<Fade> fades;
};

}

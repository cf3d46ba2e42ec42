#pragma once

#include "visuals/mirvocegui/GuiGeometry.h"

#include <span>

namespace Kesk::Vorxen::MirvoCEGUI {

// All widgets as one picture. Only what has changed is drawn into it anew, and only what they cover is laid on the
// target.
class WidgetPicture {
public:
    explicit WidgetPicture(IDirect3DDevice9& device) : device(device) {}

    // From back to front, on the device's target, with the renderer's states.
    void Draw(std::span<const GuiGeometry* const> widgets);

    // The device has lost it.
    void Forget() { isStale = true; }

private:
    struct Shown {
        uint64_t version;
        Math::Rect bounds;
    };

    std::vector<Math::Rect> FindChanges(std::span<const GuiGeometry* const> widgets);
    void Redraw(std::span<const GuiGeometry* const> widgets, std::span<const Math::Rect> areas);
    void FindCoveredParts();
    void LayOn();

    IDirect3DDevice9& device;
    com_ptr<IDirect3DTexture9> picture;
    Math::Rect whole;
    bool isStale = true;
    std::vector<Shown> shown;
    com_ptr<IDirect3DBuffer9> covered;
    int coveredTriangles = 0;
};

}

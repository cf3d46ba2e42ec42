#pragma once

#include "graphics/IGraphics.h"
#include "gui/drawing/Sprite.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

// What covers the minimap: a shade where nobody of the own side looks, or black where none of them has been.
class MinimapFog {
public:
    enum Kind { Vision, Moving };
    static constexpr int Width = 160, Height = 140;

    MinimapFog(Graphics::IGraphics& graphics, Kind kind);

    // The fog follows the spotters once or twice a second.
    void Update(float seconds, const std::vector<Math::Vector2>& spotters, int radius);
    bool IsRevealed(int x, int y) const { return !pixels[y * Width + x]; }
    void Render(Math::Vector2 corner);

private:
    void Redraw(int radius);

    const Kind kind;
    const uint32_t color = kind == Vision ? 0x5F000000 : 0xFF000000;
    std::vector<uint32_t> pixels = std::vector(Width * Height, color);
    std::vector<Math::Vector2> drawn;
    float waiting = 0;
    com_ptr<Graphics::ITexture> texture;
    SpriteGroup sprite{SpriteInfo{{{0, 0}, {1, 1}}, L"ui2/ui.xml|alphacolor"}};
};

}

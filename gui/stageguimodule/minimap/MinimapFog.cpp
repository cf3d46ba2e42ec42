/*
 * Keeps the cover of the minimap as an array of pixels, cuts circles into it around the spotters
 * and copies it to a texture. Update decides when to redraw, and Render only draws the last
 * result.
 */
#include "gui/stageguimodule/minimap/MinimapFog.h"

#include <cstring>

namespace Kesk::Vorxen::VorxenUIForCEGUI::GUI {

MinimapFog::MinimapFog(Graphics::IGraphics& graphics, Kind kind)
    : kind(kind),
      texture(graphics.CreateTexture(
          {.width = Width, .height = Height, .mipLevels = 1, .forceFormat = Graphics::ITexture::Format::ARGB8888})) {
    sprite.SetRealTexture(texture);
    sprite.GetQuad(0).size = {Width, Height};
    Redraw(0);
}

void MinimapFog::Update(float seconds, const std::vector<Math::Vector2>& spotters, int radius) {
    // The time runs on while nothing moves, so the first change after a pause is drawn at once. A
    // new radius alone causes no redraw.
    if ((waiting -= seconds) > 0 || spotters == drawn) return;
    waiting = kind == Vision ? 1 : 0.5f;
    drawn = spotters;
    Redraw(radius);
}

void MinimapFog::Redraw(int radius) {
    // Vision closes again behind the spotters; the other kind keeps its old holes.
    if (kind == Vision) std::ranges::fill(pixels, color);
    for (Math::Vector2 spotter : drawn) {
        int x = int(spotter.x), y = int(spotter.y);
        for (int row = std::max(y - radius, 0); row < std::min(y + radius, Height); ++row) {
            // With radius 10 the rows y - 10 and y + 9 both lie 9.5 from the middle and get a half
            // width of 3. The root never turns negative.
            int half = int(std::lround(std::sqrt(radius * radius - std::pow(row + 0.5 - y, 2))));
            for (int column = std::max(x - half, 0); column < std::min(x + half, Width); ++column)
                pixels[row * Width + column] = 0;
        }
    }
    auto locked = texture->Lock();
    // Row by row, since the pitch of the texture may be wider than the map.
    for (int row = 0; row < Height; ++row)
        std::memcpy(locked.bits + row * locked.pitch, &pixels[row * Width], Width * sizeof(uint32_t));
    texture->Unlock();
}

void MinimapFog::Render(Math::Vector2 corner) {
    sprite.GetQuad(0).position = corner;
    sprite.Draw();
}

}

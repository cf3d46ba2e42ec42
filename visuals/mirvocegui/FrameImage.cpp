/*
 * Draws a picture as nine pieces, so that only the middle row and column stretch freely. The
 * constructor cuts the source area once, and render splits the wanted area by the same edge widths
 * and puts each piece into its cell.
 */
#include "visuals/mirvocegui/FrameImage.h"

#include <CEGUI/ColourRect.h>
#include <CEGUI/XMLAttributes.h>

#include <algorithm>
#include <array>
#include <sstream>

namespace Kesk::Vorxen::MirvoCEGUI {

using CEGUI::Rectf;

// Where the three columns or rows begin and end; edges share what is there when it is less than they need.
static std::array<float, 4> Split(float from, float to, float first, float last) {
    // Edges of 30 and 30 in a space of 40 shrink to 20 each, which leaves nothing for the middle.
    float shrink = std::min(1.0f, (to - from) / std::max(1.0f, first + last));
    return {from, from + first * shrink, to - last * shrink, to};
}

FrameImage::FrameImage(const CEGUI::XMLAttributes& attributes) : BasicImage(attributes) {
    std::istringstream(attributes.getValueAsString("cut").c_str()) >> left >> top >> right >> bottom;
    auto x = Split(d_area.left(), d_area.right(), left, right), y = Split(d_area.top(), d_area.bottom(), top, bottom);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            pieces.emplace_back(d_name, d_texture, Rectf(x[column], y[row], x[column + 1], y[row + 1]),
                CEGUI::Vector2f(0, 0), CEGUI::ASM_Disabled, d_nativeResolution);
}

void FrameImage::render(
    CEGUI::GeometryBuffer& buffer, const Rectf& area, const Rectf* clip, const CEGUI::ColourRect& colours) const {
    auto x = Split(area.left(), area.right(), left, right), y = Split(area.top(), area.bottom(), top, bottom);
    for (size_t i = 0; i < pieces.size(); ++i) {
        size_t column = i % 3, row = i / 3;
        // Cells without width or height are skipped, as all the outer ones are when no cut is
        // given.
        if (x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
        // Where a cell begins as a share of the whole, so that a colour gradient runs across the
        // frame and doesn't start anew in each piece.
        auto part = [](const std::array<float, 4>& at, size_t index) {
            return (at[index] - at[0]) / std::max(1.0f, at[3] - at[0]);
        };
        pieces[i].render(buffer, Rectf(x[column], y[row], x[column + 1], y[row + 1]), clip,
            colours.getSubRectangle(part(x, column), part(x, column + 1), part(y, row), part(y, row + 1)));
    }
}

}

#pragma once

#include "gui/drawing/Sprite.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// The first picture of a table is its ground, the second fills it, from the left or from the top.
class SpriteGauge : public SpriteGroup {
public:
    explicit SpriteGauge(const UiTableEntry& table, bool upright = false) : SpriteGroup(table), upright(upright) {
        SetVisible(true);
    }

    // From 0 to 1. Whatever is left shows a pixel.
    void SetValue(float value) {
        auto along = upright ? &Math::Vector2::y : &Math::Vector2::x;
        GetQuad(1).size.*along = value > 0 ? std::max(GetFillSize().*along * std::min(value, 1.f), 1.f) : 0;
    }

    void SetPosition(Math::Vector2 corner) {
        GetQuad(0).Align(LeftTop, {std::trunc(corner.x), std::trunc(corner.y)});
        GetQuad(1).position = GetQuad(0).position + GetAnchorPoint(Center, GetSize() - GetFillSize());
    }

    Math::Vector2 GetSize() { return GetQuad(0).source.Size; }
    Math::Vector2 GetFillSize() { return GetQuad(1).source.Size; }

private:
    bool upright;
};

}

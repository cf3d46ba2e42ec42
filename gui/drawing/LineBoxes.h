#pragma once

#include "gui/drawing/Sprite.h"
#include "gui/drawing/Text.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

// A frame that grows around a text.
class ChatBalloon {
public:
    ChatBalloon(const UiTableEntry& skin, const std::wstring& font, const std::wstring& text, int wrapWidth,
        Math::Vector2 leastSize = {31, 20});

    // The middle of its lower edge.
    void SetAnchor(Math::Vector2 point);

    // Without the frame's edges.
    Math::Rect GetArea() const { return {corner.x, corner.y, corner.x + size.x, corner.y + size.y}; }
    void SetSkin(const UiTableEntry& skin);
    void Draw() const;

private:
    FrameSprite frame;
    Text text;
    Math::Vector2 corner, size;
};

// A frame around lines, which stand over its whole width or in two columns that share their rows. Unused by the game.
class RectLineBox {
public:
    enum Column { Whole, First, Second };

    struct TextLine {
        std::wstring font, text; // the text is translated
        uint32_t alignment = 0;  // Graphics::TextFlags
        Column column = Whole;
    };

    explicit RectLineBox(const UiTableEntry& skin) : frame(skin) {}

    // A narrow box is only as wide as its widest line.
    void SetLines(const std::vector<TextLine>& lines, int wrapWidth, bool narrow = false);

    void SetPosition(Math::Vector2 point, Anchor anchor = LeftTop);
    Math::Vector2 GetSize() const { return size; }
    void Draw();

private:
    FrameSprite frame;
    std::vector<std::pair<Text, float>> texts; // with their distance from the top
    Math::Vector2 point, size;
    Anchor anchor = LeftTop;
};

}

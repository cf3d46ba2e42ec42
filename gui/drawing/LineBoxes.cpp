/*
 * Draws texts in frames that take their size from them. ChatBalloon measures its text once, when
 * it is built, and then only moves or changes its skin. RectLineBox stacks many texts and measures
 * anew with each SetLines, but works out its place only in Draw.
 */
#include "gui/drawing/LineBoxes.h"

namespace Kesk::Vorxen::VorxenUIForCEGUI {

using Math::Vector2;

ChatBalloon::ChatBalloon(
    const UiTableEntry& skin, const std::wstring& font, const std::wstring& words, int wrapWidth, Vector2 leastSize)
    : frame(skin), text(font, {.flags = Graphics::AlignCenter | Graphics::AlignMiddle, .width = wrapWidth}) {
    text.SetPlainText(words);
    // Each axis has its own minimum: a text of 20 x 30 with the usual 31 x 20 gives 31 x 30.
    size = {std::max(text.GetSize().x, leastSize.x), std::max(text.GetSize().y, leastSize.y)};
    frame.SetSize(size);
}

void ChatBalloon::SetAnchor(Vector2 point) {
    corner = point - GetAnchorPoint(Bottom, size);
    frame.SetPosition(corner);
    text.SetPosition(corner + GetAnchorPoint(Center, size));
}

void ChatBalloon::SetSkin(const UiTableEntry& skin) {
    // The new frame knows neither size nor place, so both are set again.
    frame = FrameSprite(skin);
    frame.SetSize(size);
    frame.SetPosition(corner);
}

void ChatBalloon::Draw() const {
    frame.Draw();
    text.Draw();
}

constexpr Vector2 Margin{5, 5};

void RectLineBox::SetLines(const std::vector<TextLine>& lines, int wrapWidth, bool narrow) {
    texts.clear();
    float width = narrow ? 0 : float(wrapWidth), first = 0, second = 0;
    for (const TextLine& line : lines) {
        Text text(line.font, {.flags = line.alignment, .width = wrapWidth});
        text.SetText(line.text);
        text.SetBox({float(wrapWidth), text.GetSize().y});
        width = std::max(width, text.GetSize().x);

        // Each column keeps its own height. After a First line of 20 and a Second line of 30, a
        // Whole line starts at 30 and moves both columns below itself.
        float top = line.column == First ? first : line.column == Second ? second : std::max(first, second);
        if (line.column != Second) first = top + text.GetSize().y;
        if (line.column != First) second = top + text.GetSize().y;
        texts.emplace_back(std::move(text), top);
    }
    size = Vector2{width, std::max(first, second)} + Margin * 2;
    frame.SetSize(size);
}

void RectLineBox::SetPosition(Vector2 to, Anchor newAnchor) {
    point = to;
    anchor = newAnchor;
}

void RectLineBox::Draw() {
    Vector2 corner = point - GetAnchorPoint(anchor, size);
    frame.SetPosition(corner);
    frame.Draw();
    for (auto& [text, top] : texts) {
        text.SetPosition(corner + Margin + Vector2{0, top});
        text.Draw();
    }
}

}

#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Kesk::Graphics {

// Texts in lines. Widths are pixels; a limit of 0 breaks only at line feeds.

struct TextLine {
    int width;
    std::wstring text;
};

struct TextLines {
    std::vector<TextLine> lines;
    float width = 0, height = 0;
};

// How characters that are drawn one by one follow each other.
struct TextMetrics {
    std::function<float(wchar_t)> getWidth; // 0 for characters without a picture
    float step;                             // from the end of a character to the next one
    float lineAdvance, lineGap;
};

TextLines BreakByCharacters(std::wstring_view text, const TextMetrics& metrics, int limit);

// Words keep the blank behind them and are cut only where no line has room for them.
TextLines BreakByWords(std::wstring_view text, const TextMetrics& metrics, int limit);

}

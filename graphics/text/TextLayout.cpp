/*
 * Splits text into lines and adds up the size of the whole, either between any two characters or
 * preferably behind blanks. Both ways walk the text once, keep a running width and close a line
 * when the next piece would pass the limit. Line feeds end a line in any case.
 */
#include "graphics/text/TextLayout.h"

#include <algorithm>

namespace Kesk::Graphics {

TextLines BreakByCharacters(std::wstring_view text, const TextMetrics& metrics, int limit) {
    TextLines result;
    float width = 0;
    size_t start = 0;
    auto endLine = [&](size_t end, bool isFull) {
        std::wstring_view line = text.substr(start, end - start);
        if (!result.lines.empty()) line.remove_prefix(std::min(line.find_first_not_of(L" \r\n\t"), line.size()));
        // A cut that leaves nothing but blanks makes no line, while an empty line that a line feed
        // ends is kept.
        if (isFull && line.empty()) return;
        width = line.empty() ? 0 : width - metrics.step;
        result.lines.push_back({int(width), std::wstring(line)});
        result.width = isFull ? float(limit) : std::max(result.width, width);
        result.height += metrics.lineAdvance;
    };
    for (size_t i = 0; i < text.size(); ++i) {
        bool isFeed = text[i] == L'\n';
        float next = isFeed ? 0 : metrics.getWidth(text[i]);
        // With characters 10 wide, a step of 1 and a limit of 25, "abc" breaks before c, as 22 +
        // 10 is too much. A lone character wider than the limit still gets its line.
        if (isFeed || (limit > 0 && i > start && width + next > float(limit))) {
            endLine(i, !isFeed);
            start = isFeed ? i + 1 : i;
            width = 0;
        }
        // Characters without a picture take no step either.
        if (next > 0) width += next + metrics.step;
    }
    if (start < text.size()) endLine(text.size(), false);
    result.height -= metrics.lineGap;
    return result;
}

TextLines BreakByWords(std::wstring_view text, const TextMetrics& metrics, int limit) {
    TextLines result;
    auto addLine = [&](float width, std::wstring_view line) {
        result.lines.push_back({int(width), std::wstring(line)});
        result.width = std::max(result.width, width);
        result.height += metrics.lineAdvance;
    };
    auto measure = [&](std::wstring_view word) {
        float width = -metrics.step;
        for (wchar_t c : word) width += metrics.getWidth(c) + metrics.step;
        return width;
    };
    size_t end;
    // The test for 0 lets an empty text through once, which gives it one empty line.
    for (size_t begin = 0; begin == 0 || begin < text.size(); begin = end + 1) {
        end = std::min(text.find_first_of(L"\r\n", begin), text.size());
        std::wstring_view paragraph = text.substr(begin, end - begin);
        if (limit <= 0) {
            addLine(measure(paragraph), paragraph);
            continue;
        }
        float width = 0;
        size_t lineStart = 0, word = 0;
        do {
            size_t blank = paragraph.find_first_of(L"\t ", word);
            size_t wordEnd = blank == paragraph.npos ? paragraph.size() : blank + 1;
            float wordWidth = measure(paragraph.substr(word, wordEnd - word));
            if (width + metrics.step + wordWidth > float(limit)) {
                if (word > lineStart) addLine(width, paragraph.substr(lineStart, word - lineStart));
                lineStart = word;
                // Cuts a word that is too long even for a line of its own. With the same numbers
                // "abcd" gives "ab" here and leaves "cd" to go on. Starting behind the first
                // character puts at least one in each piece, and the blank at the end may hang
                // over the limit.
                for (size_t i = word + 1; i < std::min(blank, wordEnd); ++i) {
                    std::wstring_view fitting = paragraph.substr(lineStart, i - lineStart);
                    if (measure(paragraph.substr(lineStart, fitting.size() + 1)) <= float(limit)) continue;
                    addLine(measure(fitting), fitting);
                    lineStart = i;
                }
                width = measure(paragraph.substr(lineStart, wordEnd - lineStart));
            } else width += metrics.step + wordWidth;
            word = wordEnd;
        } while (word < paragraph.size());
        addLine(width, paragraph.substr(lineStart));
    }
    // The gap belongs between lines, so the one after the last is taken back; at least one line
    // exists here.
    result.height -= metrics.lineGap;
    return result;
}

}

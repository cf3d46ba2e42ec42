#pragma once

#include <memory>
#include <string>
#include <vector>

struct _PangoFontDescription;

namespace Kesk::Platform {

enum FontStyle : uint32_t { Bold = 1, Italic = 2, Underline = 4, StrikeOut = 8 };

// Makes a font file's families known to this process and gives their names; none when it can't be read.
std::vector<std::wstring> AddFontFile(const std::wstring& path);

// "Arial" always does. The same fonts exist on every machine: ours, Nanum and DejaVu.
bool FontExists(const std::wstring& family);

// A family at a size in pixels. What it lacks, Korean above all, comes from other fonts with the same line height.
class Font {
public:
    // An unknown family becomes "Arial".
    Font(const std::wstring& family, float size, uint32_t style = 0);

    float GetSize() const { return size; }

    // From the top of a line to its baseline, on to its lowest point, and to the next line's top.
    float GetAscent() const { return ascent; }
    float GetDescent() const { return descent; }
    float GetLineSpacing() const { return lineSpacing; }

private:
    friend class Canvas;

    std::shared_ptr<_PangoFontDescription> description;
    float size, ascent, descent, lineSpacing;
    uint32_t style;
};

}

/*
 * Draws letters with FreeType into shared sheets and hands them to CEGUI as fonts whose glyphs are
 * images. Font asks Letters::Find for a letter; Find has it drawn on first use, and Draw gets a
 * place on a sheet from FindRoom. FreeType and the sheets count in pixels but CEGUI in units, so
 * sizes are multiplied by renderer.scale on the way in and divided by it on the way out. An
 * outline is a second, thicker Letter that the thin one looks up while Letters::outline is above
 * 0.
 */
#include "visuals/mirvocegui/Letters.h"

#include "base/Exception.h"

#include <CEGUI/ColourRect.h>
#include <CEGUI/FontManager.h>
#include <CEGUI/Image.h>
#include <CEGUI/Vertex.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H

namespace Kesk::Vorxen::MirvoCEGUI {

using CEGUI::Rectf, CEGUI::Sizef, CEGUI::Vector2f;

// The library's own pictures keep to whole units, which on most screens are not whole pixels.
class Letters::Letter final : public CEGUI::Image {
public:
    const CEGUI::String& getName() const override { return name; }
    const Sizef& getRenderedSize() const override { return size; }
    const Vector2f& getRenderedOffset() const override { return offset; }
    void notifyDisplaySizeChanged(const Sizef&) override {}

    void render(CEGUI::GeometryBuffer& buffer, const Rectf& place, const Rectf* clip,
        const CEGUI::ColourRect& colours) const override {
        // If the thick letter can't be made, the thin one is drawn instead.
        const Letter* thick = outline > 0 ? findOutline() : nullptr;
        (thick ? thick : this)->Draw(buffer, place, clip, colours.d_top_left);
    }

    void Draw(CEGUI::GeometryBuffer& buffer, const Rectf& place, const Rectf* clip, CEGUI::Colour colour) const {
        // Rounds to whole pixels: at scale 1.5, 10.3 units are 15.45 pixels, which become 15, so
        // 10 units.
        auto snap = [&](float units) { return std::round(units * scale) / scale; };
        Rectf whole(Vector2f(snap(place.left()), snap(place.top())) + offset, size);
        Rectf seen = clip ? whole.getIntersection(*clip) : whole;
        if (seen.getWidth() <= 0 || seen.getHeight() <= 0) return;
        const Vector2f corners[] = {
            seen.d_min, {seen.right(), seen.top()}, seen.d_max, seen.d_min, seen.d_max, {seen.left(), seen.bottom()}};
        CEGUI::Vertex vertices[std::size(corners)];
        for (size_t i = 0; i < std::size(corners); ++i) {
            Vector2f at(snap(corners[i].d_x), snap(corners[i].d_y));
            vertices[i].position = {at.d_x, at.d_y, 0};
            // Measured from the unclipped corner, so that a clip cuts the letter instead of
            // squeezing it. At scale 1.5 a clip 2 units inside the letter starts 3 texels further
            // on.
            vertices[i].tex_coords = (texel + (at - whole.d_min) * scale) * sheet->getTexelScaling();
            vertices[i].colour_val = colour;
        }
        buffer.setActiveTexture(sheet);
        buffer.appendGeometry(vertices, std::size(vertices));
    }

    // It points to its own letter, so a Letter must stay at its address; the map holds it by
    // unique_ptr.
    CEGUI::FontGlyph glyph{0, this, true};
    CEGUI::String name;
    CEGUI::Texture* sheet = nullptr;
    Vector2f texel{0, 0}, offset{0, 0};
    Sizef size{0, 0};
    float scale = 1;
    std::function<const Letter*()> findOutline;
};

class Letters::Font final : public CEGUI::Font {
public:
    Font(Letters& letters, const char* name, FT_Face face, float size)
        : CEGUI::Font(name, "Mirvo", "", "", CEGUI::ASM_Disabled, {1, 1}), letters(letters), face(face), size(size) {
        // Lines have air, and capital letters stand in their middle.
        d_height = std::round(1.4f * size);
        // The distance from the top of the line to the baseline, with capitals taken as 0.7 of the
        // size. Size 20 gives height 28 and ascender 21: capitals 14 high have 7 above and 7
        // below.
        d_ascender = std::round((d_height + 0.7f * size) / 2);
        d_descender = d_ascender - d_height;
        d_maxCodepoint = 0x10FFFF;
    }

private:
    const CEGUI::FontGlyph* findFontGlyph(CEGUI::utf32 character) const override {
        // Control characters have no glyph. The edge is 0 here, for the letter itself looks up its
        // outline when it renders.
        const Letter* letter = character < ' ' ? nullptr : letters.Find(face, size, character, 0);
        if (letter) d_cp_map.try_emplace(character); // fields take only what stands there
        return letter ? &letter->glyph : nullptr;
    }
    // Nothing to renew here: Find has the scale in its key, so a new scale brings new letters.
    void updateFont() override {}
    void writeXMLToStream_impl(CEGUI::XMLSerializer&) const override {}

    Letters& letters;
    FT_Face face;
    float size;
};

Letters::Letters(GuiRenderer& renderer) : renderer(renderer) { FT_Init_FreeType(&library); }
// This closes the faces too, so they need no FT_Done_Face.
Letters::~Letters() { FT_Done_FreeType(library); }

FT_Face Letters::Open(const std::string& file) {
    // A reference into the map, so that a face opened here is there for the next call and each
    // file is opened once.
    FT_Face& face = faces[file];
    for (const char* folder : {"/usr/share/fonts/truetype/nanum/", "/usr/share/fonts/truetype/dejavu/"})
        if (!face) FT_New_Face(library, (folder + file).c_str(), 0, &face);
    if (!face) throw Fail(L"font file is missing: %s", StringUtil::FromUtf8(file));
    return face;
}

void Letters::AddFont(const char* name, float size, const std::string& file) {
    FT_Face face = Open(file);

    // The library's manager can't be given fonts that it didn't make.
    struct Manager : CEGUI::FontManager {
        // The member isn't public, but a derived struct may name it, and the pointer to it works
        // on the manager itself.
        static auto& GetFonts() { return getSingleton().*&Manager::d_objects; }
    };
    Manager::GetFonts()[name] = new Font(*this, name, face, size);
}

const Letters::Letter* Letters::Find(FT_Face face, float size, char32_t character, float edge) {
    auto [known, isNew] = letters.try_emplace({face, size, renderer.scale, edge, character});
    // A null result is kept as well, so a character that can't be drawn is tried only once.
    if (isNew) known->second = Draw(face, size, character, edge);
    return known->second.get();
}

std::unique_ptr<Letters::Letter> Letters::Draw(FT_Face face, float size, char32_t character, float edge) {
    if (!FT_Get_Char_Index(face, character))
        face = Open(face->style_flags & FT_STYLE_FLAG_BOLD ? "DejaVuSans-Bold.ttf" : "DejaVuSans.ttf");
    // Tries the open faces until one has the character. If none has, the last one tried is left,
    // and the check below gives up.
    for (const auto& [file, other] : faces)
        if (!FT_Get_Char_Index(face, character)) face = other;
    float scale = renderer.scale;
    FT_Glyph shape;
    // The size belongs to the face, which several fonts may share, so it is set for each letter.
    // At 72 dpi a point is a pixel, counted in 64ths: size 16 at scale 1.5 is 24 pixels, or 1536.
    if (!FT_Get_Char_Index(face, character) || FT_Set_Char_Size(face, 0, FT_F26Dot6(size * scale * 64), 72, 72) ||
        FT_Load_Char(face, character, FT_LOAD_TARGET_LIGHT | FT_LOAD_FORCE_AUTOHINT | FT_LOAD_NO_BITMAP) ||
        FT_Get_Glyph(face->glyph, &shape))
        return nullptr;
    if (FT_Stroker pen; edge > 0 && !FT_Stroker_New(library, &pen)) {
        FT_Stroker_Set(pen, FT_Fixed(edge * scale * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border alone, which when filled is the whole letter grown by the edge.
        // It replaces the thin shape and frees it.
        FT_Glyph_StrokeBorder(&shape, pen, false, true);
        FT_Stroker_Done(pen);
    }
    std::unique_ptr<Letter> letter;
    // On success shape becomes the bitmap and the outline is freed; on failure it is still the
    // outline. Either way one FT_Done_Glyph is due.
    if (!FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true)) {
        const auto& [root, left, top, bitmap] = *reinterpret_cast<FT_BitmapGlyph>(shape);
        std::vector<uint32_t> pixels;
        // White, with the coverage as alpha, so that the vertices can give the colour.
        for (unsigned row = 0; row < bitmap.rows; ++row)
            for (uint32_t alpha : std::span(bitmap.buffer + int(row) * bitmap.pitch, bitmap.width))
                pixels.push_back(alpha << 24 | 0xFFFFFF);
        // Must come before the copy, since it may change the sheet.
        Rectf room = FindRoom(int(bitmap.width), int(bitmap.rows));
        sheet->blitFromMemory(pixels.data(), room);

        letter = std::make_unique<Letter>();
        letter->sheet = sheet;
        letter->texel = room.d_min;
        // FreeType counts top upwards from the baseline, while y grows downwards here.
        letter->offset = Vector2f(float(left), float(-top)) * (1 / scale);
        letter->size = room.getSize() * (1 / scale);
        letter->scale = scale;
        // The face is the one that had the character, perhaps not the font's own. The outline's
        // width is read when this is called, not now.
        letter->findOutline = [=, this] { return Find(face, size, character, outline); };
        // The hinted width would space words out; the designed one is a little tight for bold letters.
        const float air = face->style_flags & FT_STYLE_FLAG_BOLD ? 0.2f : 0;
        // Stroking changes only the copy in shape, so a thick letter advances as far as a thin one
        // and both stay aligned. The designed width is in 65536ths of a pixel.
        float advance = character == ' ' ? 0.32f * size * scale : float(face->glyph->linearHoriAdvance) / 65536 + air;
        letter->glyph.setAdvance(std::round(advance) / scale);
    }
    FT_Done_Glyph(shape);
    return letter;
}

Rectf Letters::FindRoom(int width, int height) {
    constexpr int SheetSize = 512;
    // A full row is closed first, because the check for a new sheet needs the new y. With x at
    // 500, a letter 20 wide starts the next row.
    if (x + width > SheetSize) x = 0, y += std::exchange(rowHeight, 0);
    if (!sheet || y + height > SheetSize) {
        // The former sheet stays with the renderer, as letters drawn earlier still point to it.
        sheet = &renderer.createTexture("Letters" + std::to_string(++sheetCount), Sizef(SheetSize, SheetSize));
        x = y = rowHeight = 0;
    }
    // One pixel stays free below and to the right of each letter, so that neighbours don't touch.
    rowHeight = std::max(rowHeight, height + 1);
    return {Vector2f(float(std::exchange(x, x + width + 1)), float(y)), Sizef(float(width), float(height))};
}

}

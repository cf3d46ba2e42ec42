/*
 * Sets up the fonts of the process and measures them. One Fontconfig configuration, built from the
 * text below, feeds one Pango font map; both are made at first use and kept until the process
 * ends. Font files added later go into that same configuration, so looking up a family, building a
 * Font and drawing on a canvas all see the same fonts.
 */
#include "platform/canvas/Font.h"

#include "base/StringUtil.h"
#include "base/fileio/FileIO.h"
#include "platform/canvas/FontMap.h"

#include <hb.h>
#include <pango/pangocairo.h>

namespace Kesk::Platform {

// Other fonts of the machine would change the look, so they stay out.
static constexpr const char* configuration = R"(<fontconfig>
<dir>/usr/share/fonts/truetype/nanum</dir>
<dir>/usr/share/fonts/truetype/dejavu</dir>
<cachedir>/var/cache/fontconfig</cachedir>
<cachedir prefix="xdg">fontconfig</cachedir>
<match><edit name="family" mode="append_last" binding="strong"><string>NanumGothic</string><string>DejaVu Sans</string></edit></match>
</fontconfig>)";

static FcConfig* GetConfig() {
    static FcConfig* config = [] {
        FcConfig* made = FcConfigCreate();
        FcConfigParseAndLoadFromMemory(made, reinterpret_cast<const FcChar8*>(configuration), true);
        // Scans the directories, so it must follow the parsing that names them.
        FcConfigBuildFonts(made);
        return made;
    }();
    return config;
}

PangoFontMap* GetFontMap() {
    static PangoFontMap* map = [] {
        // The FreeType kind is asked for because only a font map based on Fontconfig can take a
        // configuration of our own.
        PangoFontMap* made = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
        pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(made), GetConfig());
        return made;
    }();
    return map;
}

std::vector<std::wstring> AddFontFile(const std::wstring& path) {
    std::string file = FileIO::ResolvePath(path);
    auto name = reinterpret_cast<const FcChar8*>(file.c_str());
    std::vector<std::wstring> families;
    int faces = 0;
    // Reads the names of the first face only; null means that the file is no readable font, and
    // nothing is added.
    FcPattern* face = FcFreeTypeQuery(name, 0, nullptr, &faces);
    if (!face) return families;
    FcChar8* family;
    // A face can have several family names, for example one for each language. The strings belong
    // to the pattern, so they are copied before it is destroyed.
    for (int i = 0; FcPatternGetString(face, FC_FAMILY, i, &family) == FcResultMatch; ++i)
        families.push_back(StringUtil::FromUtf8(reinterpret_cast<const char*>(family)));
    FcPatternDestroy(face);
    FcConfigAppFontAddFile(GetConfig(), name);
    // Makes the map drop what it has cached, or it would go on without the new font.
    pango_fc_font_map_config_changed(PANGO_FC_FONT_MAP(GetFontMap()));
    return families;
}

bool FontExists(const std::wstring& family) {
    if (family == L"Arial") return true;
    FcPattern* wanted = FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, StringUtil::ToUtf8(family).c_str(), nullptr);
    FcObjectSet* properties = FcObjectSetBuild(FC_FAMILY, nullptr);
    // Listing gives only fonts that have the family, where matching would put another one in its
    // place.
    FcFontSet* found = FcFontList(GetConfig(), wanted, properties);
    bool exists = found->nfont > 0;
    FcFontSetDestroy(found);
    FcObjectSetDestroy(properties);
    FcPatternDestroy(wanted);
    return exists;
}

// Copies of a Font share one description, which the last of them frees.
Font::Font(const std::wstring& family, float size, uint32_t style)
    : description(pango_font_description_new(), pango_font_description_free), size(size), style(style) {
    pango_font_description_set_family(description.get(), StringUtil::ToUtf8(family).c_str());
    // An absolute size is in pixels rather than points.
    pango_font_description_set_absolute_size(description.get(), size * PANGO_SCALE);
    // Only these two styles choose a face. Canvas adds underline and strikeout when it lays out
    // the text.
    if (style & Bold) pango_font_description_set_weight(description.get(), PANGO_WEIGHT_BOLD);
    if (style & Italic) pango_font_description_set_style(description.get(), PANGO_STYLE_ITALIC);

    PangoContext* context = pango_font_map_create_context(GetFontMap());
    PangoFont* font = pango_context_load_font(context, description.get());
    hb_font_extents_t extents{};
    hb_font_get_h_extents(pango_font_get_hb_font(font), &extents);
    // The descender is negative below the baseline, hence the changed sign. With PANGO_SCALE 1024,
    // values of 10240, -2560 and a gap of 512 give ascent 10, descent 2.5 and spacing 13.
    ascent = float(extents.ascender) / PANGO_SCALE;
    descent = -float(extents.descender) / PANGO_SCALE;
    lineSpacing = ascent + descent + float(extents.line_gap) / PANGO_SCALE;
    g_object_unref(font);
    g_object_unref(context);
}

}

#pragma once

#include "visuals/mirvocegui/GuiRenderer.h"

#include <CEGUI/Font.h>

#include <map>
#include <memory>
#include <tuple>

struct FT_LibraryRec_;
struct FT_FaceRec_;

namespace Kesk::Vorxen::MirvoCEGUI {

// The letters of all the widgets' fonts. Each is drawn when it is first needed, with as many pixels as the screen has.
class Letters {
public:
    explicit Letters(GuiRenderer& renderer);
    ~Letters();
    Letters(const Letters&) = delete;

    // Makes it known to the library. What its file lacks comes from the others.
    void AddFont(const char* name, float size, const std::string& file);

    // While it is above 0 all fonts draw their letters so much thicker on every side, at the same places.
    static inline float outline = 0;

private:
    class Font;
    class Letter;

    FT_FaceRec_* Open(const std::string& file);
    const Letter* Find(FT_FaceRec_* face, float size, char32_t character, float edge);
    std::unique_ptr<Letter> Draw(FT_FaceRec_* face, float size, char32_t character, float edge);
    CEGUI::Rectf FindRoom(int width, int height);

    GuiRenderer& renderer;
    FT_LibraryRec_* library = nullptr;
    std::map<std::string, FT_FaceRec_*> faces;
    std::map<std::tuple<FT_FaceRec_*, float, float, float, char32_t>, std::unique_ptr<Letter>> letters;
    CEGUI::Texture* sheet = nullptr;
    int sheetCount = 0, x = 0, y = 0, rowHeight = 0; // where the next one goes
};

}

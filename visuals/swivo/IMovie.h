#pragma once

#include "base/com_ptr.h"
#include "graphics/ITextWriter.h"
#include "runtime/System.h"
#include "runtime/locale/Locale.h"
#include "visuals/display/Figure.h"

#include <functional>

namespace Kesk::Graphics {
class IMaterial;
}

namespace Kesk::Vorxen::Swivo {

// What a movie calls. Both functions may release it.
struct Listener {
    std::function<void()> stopped; // at its end, or when Stop cuts it short
    std::function<void(const std::wstring& text)> event;
};

// A short film of pictures and texts, which it draws from back to front:
//     <movie width="1024" height="768" length="2">
//         <picture name="Mirvo/solid" x="512" y="384" width="1024" height="768" color="0xFF0A1115">
//             <key t="0" alpha="0"/> <key t="0.5" ease="out"/>
//         </picture>
//         <text value="$Lobby.Motto$ $UserName$" font="ui2/KeskFont/Old/Fonts.xml|Default" x="512" y="200"/>
//         <event t="1" text="ShowUserName"/>
//     </movie>
// A thing's x and y are its middle, from where its keys move it as those of figures do. A picture with light="1" only
// brightens what lies below it; a text with right="1" ends at its x. <movie reverse="Other.swf"/> is another movie
// backwards.
class IMovie : public ReferenceCounted {
public:
    // Stopped on its first frame; null, with a log line, when the file can't be played.
    static com_ptr<IMovie> Open(Framework::System& system, const std::wstring& file, Listener listener = {});

    void SetEventListener(Listener to) { listener = std::move(to); }

    // Goes on where it stopped, or starts again after its end.
    void Play();

    // Keeps the frame.
    void Stop();
    bool IsPlaying() const { return playing; }

    // Thirty are a second.
    void GotoFrame(uint32_t frame) { time = float(frame) / 30; }

    // What "$name$" stands for in its texts.
    void SetVariable(const std::wstring& name, const std::wstring& value);

    void Update(float seconds);

    // Into the current queue, in pixels.
    void Draw();
    Math::Vector2 GetSize() const { return size; }

private:
    struct Part {
        Math::Vector2 place;
        Display::Motion::Track track;

        com_ptr<Graphics::IMaterial> material;
        uint32_t color = 0xFFFFFFFF;
        Graphics::IText2::Geometry shape; // around its middle; a picture is one quad

        std::wstring value; // of a text
        uint32_t align = Graphics::AlignCenter;
        com_ptr<Graphics::ITextWriter2> writer;
        com_ptr<Graphics::IText2> glyphs;
    };

    struct Event {
        float time;
        std::wstring text;
    };

    IMovie(Framework::System& system, const std::wstring& file);
    void AddPicture(Part part, const Xml::Element& element);
    void Write(Part& part);

    Framework::System& system;
    Math::Vector2 size;
    float length = 1;
    std::vector<Part> parts;
    std::vector<Event> events;
    Listener listener;
    Locale::Parameters::Values variables;

    float time = 0;
    bool playing = false, backwards = false;
    bool moved = false; // since it began to play
};

}

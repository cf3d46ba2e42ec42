/*
 * Builds a movie of pictures and texts that move along tracks, with events told at set times, from
 * an XML file. Open makes it, Play and Stop switch it, Update moves the time on and calls the
 * listener, and Draw works out from that time where the parts stand, in the order of the file.
 */
#include "runtime/swivo/IMovie.h"

#include "base/xml/Parser.h"
#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "graphics/NamedPicture.h"
#include "runtime/resource/Resource.h"

#include <numbers>

namespace Kesk::Vorxen::Swivo {

static float Number(const Xml::Element& element, const wchar_t* attribute, float otherwise = 0) {
    return element.Find(attribute) ? StringUtil::ToFloat(element.Get(attribute)) : otherwise;
}

// What the constructor throws, as for a missing file, ends here in a log line and an empty
// pointer, so the caller must test for it.
com_ptr<IMovie> IMovie::Open(Framework::System& system, const std::wstring& file, Listener listener) {
    try {
        com_ptr<IMovie> movie(new IMovie(system, file));
        movie->listener = std::move(listener);
        return movie;
    } catch (const Exception& error) {
        Log(Level::Data, L"no movie %s: %s", file, error.What());
        return {};
    }
}

IMovie::IMovie(Framework::System& system, const std::wstring& file) : system(system) {
    auto document = std::make_unique<Xml::Parser>(Resource::ResourceInstance().Read(file));
    const Xml::Element* root = &*document->GetRoot().begin();
    if (root->Find(L"reverse")) {
        backwards = true;
        // The other file lies beside the first: UI/Close.xml that names Open.xml gives
        // UI/Open.xml. The name is copied before the next line destroys the document that root
        // points into.
        std::wstring other = file.substr(0, file.rfind(L'/') + 1) + root->Get(L"reverse");
        document = std::make_unique<Xml::Parser>(Resource::ResourceInstance().Read(other));
        root = &*document->GetRoot().begin();
    }
    size = {Number(*root, L"width", 1024), Number(*root, L"height", 768)};
    length = Number(*root, L"length", 1);
    for (const Xml::Element& element : *root) {
        Part part{.place = {Number(element, L"x"), Number(element, L"y")}, .track = Display::ReadTrack(element)};
        if (element.Is(L"picture")) AddPicture(std::move(part), element);
        else if (element.Is(L"text")) AddText(std::move(part), element);
        else if (element.Is(L"event")) events.push_back({Number(element, L"t"), element.Get(L"text")});
    }
}

void IMovie::AddPicture(Part part, const Xml::Element& element) {
    const Graphics::NamedPicture* picture = Graphics::FindPicture(element.Get(L"name"));
    if (!picture) return;
    const Math::Rect& area = picture->area;
    part.texture = system.graphics->GetTexture(picture->file);
    float width = float(part.texture->GetInfo().width), height = float(part.texture->GetInfo().height);
    part.source = {area.left / width, area.top / height, area.right / width, area.bottom / height};
    part.size = {Number(element, L"width", area.Width()), Number(element, L"height", area.Height())};
    if (element.Find(L"color")) part.color = StringUtil::ToUInt(element.Get(L"color"));
    bool isLight = Number(element, L"light") != 0;
    part.material =
        system.graphics->GetMaterial(std::wstring(L"Shaders/GUI/Materials.xml|Sprite") + (isLight ? L"Add" : L""));
    parts.push_back(std::move(part));
}

void IMovie::AddText(Part part, const Xml::Element& element) {
    part.writer = system.graphics->GetTextWriter(element.Get(L"font"));
    part.value = element.Get(L"value");
    part.material = system.graphics->GetMaterial(L"Shaders/GUI/Materials.xml|Sprite");
    // Draw takes a part without a writer for a picture, so a text whose font gives none is left
    // out.
    if (part.writer) parts.push_back(std::move(part));
}

void IMovie::Play() {
    // A movie that ran to its end starts over; one stopped half way goes on from there.
    if (time >= length) time = 0;
    playing = true;
    moved = false;
}

void IMovie::Stop() {
    playing = false;
    // A stop is told once, and not at all if no Update moved the time since Play. The reference
    // and the copied function last through the call, even if the listener lets go of the movie.
    if (!std::exchange(moved, false)) return;
    com_ptr<IMovie> alive(this);
    if (auto stopped = listener.stopped) stopped();
}

void IMovie::SetVariable(const std::wstring& name, const std::wstring& value) {
    std::wstring& known = variables[name];
    if (known == value) return;
    known = value;
    // The texts were made with the old values; Draw makes them anew.
    for (Part& part : parts) part.text.Reset();
}

void IMovie::Update(float seconds) {
    if (!playing) return;
    com_ptr<IMovie> alive(this);
    float before = std::exchange(time, std::min(time + seconds, length));
    moved = true;
    // The span includes its start but not its end: a step from 0.4 to 0.5 tells an event at 0.4
    // and leaves one at 0.5 to the next step.
    for (const Event& event : events)
        if (auto tell = listener.event; tell && event.time >= before && event.time < time) tell(event.text);
    // An event may have stopped the movie already, so playing is asked again.
    if (playing && time >= length) Stop();
}

void IMovie::Draw() {
    for (Part& part : parts) {
        Display::Offset offset;
        // Played backwards, a movie of length 2 shows at 0.5 what its tracks hold for 1.5.
        if (!part.track.keys.empty()) offset = part.track.At(backwards ? length - time : time);
        // Less than this comes out as 0 of 255 anyway, since 0.002 * 255 is 0.51 and the fraction
        // is cut off.
        if (offset.alpha < 0.002f) continue;
        float turn = offset.turn * std::numbers::pi_v<float> / 180, c = std::cos(turn), s = std::sin(turn);
        Math::Matrix4 world = Math::Translation({part.place.x + offset.x, part.place.y + offset.y, 0});
        // The axes carry turn and scale together: at 90 degrees x becomes (0, sx) and y becomes
        // (-sy, 0). Quad and text are centred on the origin, so a part turns about its place.
        world.SetXAxis({c * offset.sx, s * offset.sx, 0});
        world.SetYAxis({-s * offset.sy, c * offset.sy, 0});

        if (part.writer) {
            if (!part.text)
                part.text = part.writer->CreateText(
                    Locale::LocalizeText(part.value, variables), Graphics::AlignCenter | Graphics::AlignMiddle);
            part.text->SetAlpha(uint8_t(offset.alpha * 255));
            system.render->DrawObject(*part.text, {.material = part.material, .world = &world});
        } else {
            uint32_t alpha = uint32_t(float(part.color >> 24) * offset.alpha);
            Math::Vector2 half = part.size * 0.5f;
            auto quad = Graphics::Vertex::MakeQuad(
                {-half.x, -half.y, half.x, half.y}, alpha << 24 | (part.color & 0xFFFFFF), part.source);
            system.render->Draw({.quads = quad, .material = part.material, .texture = part.texture, .world = &world});
        }
    }
}

}

/*
 * Plays short films described in XML: the constructor turns the elements into parts and timed
 * events, Update moves the time on and reports events, and Draw places each part where its track
 * has it at that time. Open is the way to get a movie and turns a failure of the constructor into
 * null. The listener may release the movie from inside a call, so Update and Stop hold a reference
 * to it while they call out.
 */
#include "visuals/swivo/IMovie.h"

#include "base/xml/Parser.h"
#include "graphics/IGraphics.h"
#include "graphics/IRender.h"
#include "graphics/NamedPicture.h"
#include "runtime/resource/Resource.h"

#include <limits>
#include <numbers>

namespace Kesk::Vorxen::Swivo {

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
    auto document = std::make_unique<Xml::Parser>(Resource::ResourceInstance().Read(file), file);
    const Xml::Element* root = &*document->GetRoot().begin();
    if (root->Find(L"reverse")) {
        backwards = true;
        std::wstring other = file.substr(0, file.rfind(L'/') + 1) + root->Get(L"reverse");
        document = std::make_unique<Xml::Parser>(Resource::ResourceInstance().Read(other), other);
        // The old root went with its document, so it has to be fetched again. A reverse in this
        // second file isn't followed.
        root = &*document->GetRoot().begin();
    }
    size = {root->GetNumber(L"width", 1024), root->GetNumber(L"height", 768)};
    constexpr float Largest = 4096;
    // Written as a negation so that a size that is not a number fails too.
    if (!(size.x >= 1 && size.x <= Largest && size.y >= 1 && size.y <= Largest))
        throw Fail(L"a movie can't be %g x %g", size.x, size.y);
    length = root->GetNumber(L"length", 1);
    // The parts keep the order of the file, which is the order in which Draw lays them on one
    // another.
    for (const Xml::Element& element : *root) {
        Part part{.place = {element.GetNumber(L"x"), element.GetNumber(L"y")}, .track = Display::ReadTrack(element)};
        part.material = system.graphics->GetMaterial(
            element.GetNumber(L"light") ? L"Shaders/GUI/Materials.xml|SpriteAdd" : L"Shaders/GUI/Materials.xml|Sprite");
        if (element.Find(L"color")) part.color = StringUtil::ToUInt(element.Get(L"color"));
        if (element.Is(L"picture")) AddPicture(std::move(part), element);
        else if (element.Is(L"text")) {
            part.value = element.Get(L"value");
            if (element.GetNumber(L"right")) part.align = Graphics::AlignRight;
            part.writer = system.graphics->GetTextWriter2(element.Get(L"font"));
            Write(parts.emplace_back(std::move(part)));
        } else if (element.Is(L"event")) events.push_back({element.GetNumber(L"t"), element.Get(L"text")});
    }
}

void IMovie::AddPicture(Part part, const Xml::Element& element) {
    const Graphics::NamedPicture* picture = Graphics::FindPicture(element.Get(L"name"));
    // A picture with an unknown name is left out, and the rest of the movie still plays.
    if (!picture) return;
    const Math::Rect& area = picture->area;
    part.shape.texture = system.graphics->GetTexture(picture->file);
    const Graphics::ITexture::Info& sheet = part.shape.texture->GetInfo();
    float width = float(sheet.width), height = float(sheet.height);
    float x = element.GetNumber(L"width", area.Width()) / 2, y = element.GetNumber(L"height", area.Height()) / 2;
    // Texture coordinates are fractions of the sheet, so 64 to 128 on a sheet 256 wide is 0.25 to
    // 0.5. The corners lie around zero, so that Draw turns and scales the picture about its
    // middle.
    part.shape.quads = {
        {{area.left / width, area.top / height, area.right / width, area.bottom / height}, {-x, -y, x, y}, 0}};
    parts.push_back(std::move(part));
}

void IMovie::Write(Part& part) {
    std::wstring text = Locale::LocalizeText(part.value, variables);
    // Emptied first, so that a text whose variables have become empty vanishes instead of keeping
    // its old letters.
    part.shape = {};
    if (!part.writer || text.empty()) return;
    part.glyphs = part.writer->CreateSharedText(text);
    part.shape = part.glyphs->Layout(text, part.align | Graphics::AlignMiddle, 0);
}

void IMovie::Play() {
    if (time >= length) time = 0;
    playing = true;
    moved = false;
}

void IMovie::Stop() {
    playing = false;
    // The listener hears of a stop once, and only if Update has run since Play. Stopping again
    // tells nobody.
    if (!std::exchange(moved, false)) return;
    com_ptr<IMovie> alive(this);
    // A copy is called, since the listener may set another one while it runs.
    if (auto stopped = listener.stopped) stopped();
}

void IMovie::SetVariable(const std::wstring& name, const std::wstring& value) {
    auto [known, isNew] = variables.try_emplace(name, value);
    // The same value again changes nothing and spares laying out the texts anew.
    if (!isNew && std::exchange(known->second, value) == value) return;
    for (Part& part : parts)
        if (part.writer) Write(part);
}

void IMovie::Update(float seconds) {
    if (!playing) return;
    com_ptr<IMovie> alive(this);
    float before = std::exchange(time, std::min(time + seconds, length));
    moved = true;
    float now = time < length ? time : std::numeric_limits<float>::infinity(); // the last frame has the rest
    // An event belongs to the step that begins at its time, not to the one that ends there, so
    // none comes twice: with steps from 0.9 to 1 and from 1 to 1.1, the one at 1 comes in the
    // second. In the last step the end is infinite, so events at or after the length still come.
    for (const Event& event : events)
        if (auto tell = listener.event; tell && event.time >= before && event.time < now) tell(event.text);
    // An event's listener may already have stopped the movie.
    if (playing && time >= length) Stop();
}

void IMovie::Draw() {
    for (Part& part : parts) {
        Display::Offset offset;
        // A reversed movie reads its tracks from the end: of 2 seconds, time 0.5 shows what lies
        // at 1.5. A part without keys keeps the default offset.
        if (!part.track.keys.empty()) offset = part.track.At(backwards ? length - time : time);
        if (!(offset.alpha >= 0.002f)) continue;
        float turn = offset.turn * std::numbers::pi_v<float> / 180, c = std::cos(turn), s = std::sin(turn);
        Math::Matrix4 world = Math::Translation({part.place.x + offset.x, part.place.y + offset.y, 0});
        // The axes carry both turn and scale: at 90 degrees the x axis points along y with length
        // sx, and the y axis along negative x with length sy.
        world.SetXAxis({c * offset.sx, s * offset.sx, 0});
        world.SetYAxis({-s * offset.sy, c * offset.sy, 0});

        // The part's own alpha times that of the track: 128 at 0.5 gives 64. Without the limit of
        // 1 the product could pass 255 and lose its top bits in the shift.
        uint32_t alpha = uint32_t(float(part.color >> 24) * std::min(offset.alpha, 1.0f));
        for (auto& quad : part.shape.quads) quad.color = alpha << 24 | (part.color & 0xFFFFFF);
        system.render->DrawObject(part.shape, {.material = part.material, .world = &world});
    }
}

}

/*
 * Builds figures from their XML files and picture sheets, and answers what a motion or a mesh name
 * stands for. LoadFigure first asks its table of living figures; otherwise a FigureReader loads
 * the sheet, then the parts, meshes and points cut from it, then the motions, and at last the
 * shared costumes through LoadFigure again. Once loaded, a figure is constant and shared by its
 * users. Track::At and FindMesh work on that finished data, and the pointers FindMesh returns live
 * only as long as the figure.
 */
#include "visuals/display/Figure.h"

#include "platform/device/D3DX.h"
#include "runtime/resource/Resource.h"
#include "visuals/display/Attributes.h"

#include <algorithm>

namespace Kesk::Vorxen::Display {

// Bends the way from 0 to 1; each curve starts at 0 and ends at 1. Back overshoots in between: u =
// 0.5 gives 1 + 0.25 * 0.35, about 1.09.
static float Arrive(Motion::Ease ease, float u) {
    switch (ease) {
    case Motion::Ease::Soft: return u * u * (3 - 2 * u);
    case Motion::Ease::In: return u * u * u;
    case Motion::Ease::Out: return 1 - (1 - u) * (1 - u) * (1 - u);
    case Motion::Ease::Back: return 1 + (u - 1) * (u - 1) * (2.7f * (u - 1) + 1.7f);
    default: return u;
    }
}

// Needs at least one key, and keys in ascending order of time. Before the first key and after the
// last one their offsets are held.
Offset Motion::Track::At(float time) const {
    auto next = std::ranges::find_if(keys, [&](const Key& key) { return time <= key.time; });
    if (next == keys.begin()) return keys.front().offset;
    if (next == keys.end()) return keys.back().offset;
    const Offset &a = next[-1].offset, &b = next->offset;
    // The key before is earlier than the time and the next one is not, so the divisor is above 0
    // even where keys share a time. With keys at 0.2 and 0.6, time 0.3 gives 0.25, which Soft
    // turns into about 0.16.
    float u = Arrive(next->ease, (time - next[-1].time) / (next->time - next[-1].time));
    auto between = [&](float Offset::*value) { return a.*value + (b.*value - a.*value) * u; };
    return {between(&Offset::turn), between(&Offset::x), between(&Offset::y), between(&Offset::sx),
        between(&Offset::sy), between(&Offset::alpha)};
}

// A mesh of the figure's own wins over a costume of the same name; the default part is tried last.
const Mesh* Figure::FindMesh(const std::wstring& name) const {
    if (auto found = meshes.find(name); found != meshes.end()) return &found->second;
    if (costumes)
        if (const Mesh* mesh = costumes->FindMesh(name)) return mesh;
    // "Duz_Body_000" gives the slot "Body", and the first worn mesh with that slot is the answer.
    // The first word isn't compared. Worn names that only the costumes know are passed over here.
    auto words = StringUtil::Split(name, L'_');
    if (words.size() != 3 || words[2] != L"000") return nullptr;
    for (const std::wstring& worn : wear)
        if (auto found = meshes.find(worn); found != meshes.end() && found->second.slot == words[1])
            return &found->second;
    return nullptr;
}

// Smaller levels of a picture mix its colours rightly only when they are multiplied with alpha.
com_ptr<IDirect3DTexture9> LoadSheet(IDirect3DDevice9& device, const std::wstring& file) {
    std::string bytes = Resource::ResourceInstance().Read(file);
    // One level in system memory and in a fixed format, so that the loop below can read each pixel
    // as 32 bits with alpha on top.
    auto picture = D3DXCreateTextureFromFileInMemory(
        device, std::as_bytes(std::span(bytes)), {.levels = 1, .format = D3DFMT_A8R8G8B8, .pool = D3DPOOL_SYSTEMMEM});
    if (!picture) throw Fail(L"cannot read the picture %s", file);
    D3DSURFACE_DESC desc = picture->GetLevelDesc(0);
    // 0 levels asks for the whole chain down to one pixel.
    auto sheet = device.CreateTexture(desc.Width, desc.Height, 0, 0, D3DFMT_A8R8G8B8, D3DPOOL_MANAGED);
    if (!sheet) throw Fail(L"no texture for the picture %s", file);
    // Without gaps between the rows.
    auto* from = static_cast<const uint32_t*>(picture->LockRect(0).pBits);
    auto* to = static_cast<uint32_t*>(sheet->LockRect(0, D3DLOCK_DISCARD).pBits);
    std::transform(from, from + desc.Width * desc.Height, to, [](uint32_t pixel) {
        uint32_t alpha = pixel >> 24;
        // Adding 127 rounds to the nearest value: 200 at alpha 128 becomes 25727 / 255 = 100, and
        // 255 at alpha 255 stays 255.
        auto multiply = [&](int shift) { return ((pixel >> shift & 255) * alpha + 127) / 255 << shift; };
        return alpha << 24 | multiply(16) | multiply(8) | multiply(0);
    });
    sheet->UnlockRect(0);
    // Has to follow the filling of level 0, from which the smaller ones are made.
    sheet->GenerateMipSubLevels();
    return sheet;
}

namespace {

std::vector<std::wstring> Words(const Xml::Element& element, const wchar_t* attribute) {
    std::vector<std::wstring> words = StringUtil::Split(element.Get(attribute), L' ');
    // Several blanks in a row would otherwise leave empty names.
    std::erase(words, L"");
    return words;
}

// Does all its work in the constructor; LoadFigure then takes the finished figure out of it.
class FigureReader {
public:
    FigureReader(IDirect3DDevice9& device, const std::wstring& file) : folder(Folder(file)) {
        Xml::Parser document(Resource::ResourceInstance().Read(file), file);
        const Xml::Element& root = *document.GetRoot().begin();
        // Set before any part is read, because ReadPicture divides by it. Values below 1 count as
        // 1.
        detail = std::max(1.0f, root.GetNumber(L"detail", 1));
        auto sheet = LoadSheet(device, folder + root.Get(L"picture"));
        for (const Xml::Element& element : root) {
            if (element.Is(L"mesh")) {
                Mesh mesh{element.Get(L"slot"), {}};
                for (const Xml::Element& part : element) mesh.parts.push_back(ReadPart(part, sheet));
                // Of two meshes with the same name the first is kept, while a later point replaces
                // an earlier one.
                figure.meshes.emplace(element.Get(L"name"), std::move(mesh));
            } else if (element.Is(L"part")) figure.parts.push_back(ReadPart(element, sheet));
            else if (element.Is(L"point"))
                figure.points[element.Get(L"name")] = {element.Get(L"part"), Pair(element, L"place")};
        }
        figure.scale = root.GetNumber(L"scale", 1);
        figure.height = root.GetNumber(L"height");
        // Without a height the first part stands in for the whole figure: a pivot 120 pixels down
        // at a scale of 0.5 makes 60 units. The parts and the scale must be known by now.
        if (!figure.height && !figure.parts.empty()) figure.height = figure.parts.front().front.pivot.y * figure.scale;
        figure.shadow = root.GetNumber(L"shadow");
        figure.wear = Words(root, L"wear");
        for (const std::wstring& list : Words(root, L"motions")) ReadMotions(folder + L"motions/" + list + L".xml");
        bool isDressed = !figure.wear.empty() || !figure.points.empty();
        // The costumes file must not ask for itself: it enters the table of figures only when it
        // is complete, so the loading would never end.
        if (isDressed && !StringUtil::EqualNoCase(file, folder + L"costumes.xml"))
            figure.costumes = LoadFigure(device, folder + L"costumes.xml");
    }

    Figure figure;

private:
    Picture ReadPicture(const Xml::Element& element, const wchar_t* area, const wchar_t* pivot,
        const com_ptr<IDirect3DTexture9>& sheet) {
        // A picture without a sheet means that there is nothing to draw.
        if (!element.Find(area)) return {};
        Picture picture = Cut(sheet, Numbers<4>(element, area), Pair(element, pivot));
        // Only the size is converted: 64 pixels of the sheet at a detail of 2 are 32 of the
        // figure. The pivot is already given in the figure's pixels.
        picture.size = picture.size * (1 / detail);
        return picture;
    }

    Part ReadPart(const Xml::Element& element, const com_ptr<IDirect3DTexture9>& sheet) {
        Part part{element.Get(L"name"), element.Get(L"parent"), Pair(element, L"place")};
        // Joints are reached from the root through their parents, so such a part would never
        // appear.
        if (part.name == part.parent) throw Fail(L"the part %s is its own parent", part.name);
        part.turn = element.GetNumber(L"turn");
        part.dim = element.GetNumber(L"dim", 1);
        part.depth = element.GetNumber(L"depth");
        part.behindDepth = element.GetNumber(L"behindDepth", part.depth);
        part.front = ReadPicture(element, L"picture", L"pivot", sheet);
        part.behind = ReadPicture(element, L"behind", L"behindPivot", sheet);
        // From behind, a part shows its front unless it has a picture of its own; eyes vanish
        // instead.
        if (!part.behind.sheet && part.name != L"Eyes") part.behind = part.front;
        return part;
    }

    void ReadMotions(const std::wstring& file) {
        Xml::Parser document(Resource::ResourceInstance().Read(file), file);
        for (const Xml::Element* element : document.FindElements(L"motion")) {
            Motion motion{element->GetNumber(L"length", 1), element->GetNumber(L"loop") != 0, {}};
            for (const Xml::Element& track : *element) {
                motion.tracks.push_back(ReadTrack(track));
                // Track::At relies on a first key, so empty tracks are dropped.
                if (motion.tracks.back().keys.empty()) motion.tracks.pop_back();
            }
            // One motion may have several names, each with its own copy. A later list replaces
            // motions of the same name.
            for (const std::wstring& name : Words(*element, L"name")) figure.motions[name] = motion;
        }
    }

    std::wstring folder;
    float detail = 1; // pixels of the sheet for one of the figure
};

}

Motion::Track ReadTrack(const Xml::Element& element) {
    static const std::map<std::wstring, Motion::Ease> eases{{L"line", Motion::Ease::Line}, {L"in", Motion::Ease::In},
        {L"out", Motion::Ease::Out}, {L"back", Motion::Ease::Back}};
    Motion::Track track{element.Get(L"part"), {}};
    for (const Xml::Element& key : element) {
        // A missing or unknown ease becomes Soft. Keys keep the order of the file, which must be
        // that of their times.
        auto ease = eases.find(key.Get(L"ease"));
        track.keys.push_back({key.GetNumber(L"t"), ease == eases.end() ? Motion::Ease::Soft : ease->second,
            {key.GetNumber(L"turn"), key.GetNumber(L"x"), key.GetNumber(L"y"), key.GetNumber(L"sx", 1),
                key.GetNumber(L"sy", 1), key.GetNumber(L"alpha", 1)}});
    }
    return track;
}

std::shared_ptr<const Figure> LoadFigure(IDirect3DDevice9& device, const std::wstring& file) {
    // Weak pointers let a figure go with its last user; the next call then reads it anew.
    static std::map<std::wstring, std::weak_ptr<const Figure>> figures;
    // The reference survives the nested call for the costumes, since a std::map doesn't move its
    // entries when others are added.
    std::weak_ptr<const Figure>& known = figures[Resource::ResourceInstance().GetCanonicalName(file)];
    if (auto figure = known.lock()) return figure;
    try {
        auto figure = std::make_shared<const Figure>(FigureReader(device, file).figure);
        // Reached only on success, so a file that failed is tried again on the next call.
        known = figure;
        return figure;
    } catch (const Exception& error) {
        Log(Level::Data, L"no figure %s: %s", file, error.What());
        return nullptr;
    }
}

}

/*
 * Reads figures and effects on first use and keeps them by path for as long as the library lives.
 * GetEffect parses a file and has ReadLayer build a layer from each fitting element, and ReadLayer
 * comes back to GetEffect when an element is like another. Callers keep references and pointers to
 * the results, which stay valid because a std::map doesn't move its entries and nothing here
 * erases them.
 */
#include "visuals/display/Library.h"

#include "base/Find.h"
#include "runtime/resource/Resource.h"
#include "visuals/display/Attributes.h"

namespace Kesk::Vorxen::Display {

Picture EffectLayer::GetFrame(int index) const {
    float width = picture.area.Width(), height = picture.area.Height();
    // The small excess makes up for rounding in the width: a third gives 3 frames to a row, not 2.
    // With quarters both ways, frame 5 is the second in the second row, at 0.25, 0.25.
    int across = std::max(1, int(1.001f / width));
    float x = float((first + index) % across) * width, y = float((first + index) / across) * height;
    return {picture.sheet, {x, y, x + width, y + height}, picture.size, picture.pivot};
}

std::shared_ptr<Library> Library::Share(IDirect3DDevice9& device) {
    // A weak pointer, so that sharing alone doesn't keep the library alive. For another device a
    // new library takes its place here, while the old one lives on with its holders.
    static std::weak_ptr<Library> shared;
    auto library = shared.lock();
    if (!library || &library->device != &device) shared = library = std::make_shared<Library>(device);
    return library;
}

const std::shared_ptr<const Figure>& Library::GetFigure(const std::wstring& file) {
    // The entry is made before loading, so a null result is kept too and a bad file isn't tried
    // again.
    auto [figure, isNew] = figures.try_emplace(file);
    if (isNew) figure->second = LoadFigure(device, file);
    return figure->second;
}

// An element has a picture of its own, or is `like` an effect of another file but for what it says itself.
EffectLayer Library::ReadLayer(const Xml::Element& element, const std::wstring& folder) {
    EffectLayer layer;
    // A copy of the other's first layer, its sound included; the attributes read below then
    // replace single values of it.
    if (element.Find(L"like")) layer = GetEffect(element.Get(L"like")).layers.front();
    else {
        std::wstring file = folder + element.Get(L"picture");
        if (!sheets[file]) sheets[file] = LoadSheet(device, file);
        auto [width, height] = Numbers<2>(element, L"frame");
        if (width <= 0 || height <= 0) throw Fail(L"%s: frames without a size", file);
        layer.picture = Cut(sheets[file], {0, 0, width, height}, Pair(element, L"pivot"));
        layer.sound = L"Effect." + element.Get(L"name");
    }
    // The present value serves as the fallback, so an attribute that is absent keeps the default
    // or what came from the like. For a bool, any number but 0 is true.
    auto read = [&]<class T>(const wchar_t* name, T& value) { value = T(element.GetNumber(name, float(value))); };
    read(L"first", layer.first);
    read(L"frames", layer.frames);
    read(L"length", layer.length);
    read(L"delay", layer.delay);
    read(L"scale", layer.scale);
    read(L"loop", layer.loop);
    read(L"flat", layer.flat);
    read(L"aim", layer.aim);
    read(L"onHead", layer.onHead);
    read(L"mirror", layer.mirror);
    read(L"turn", layer.turn);
    read(L"lift", layer.lift);
    read(L"ahead", layer.ahead);
    read(L"alpha", layer.ink.alpha);
    // PaintEffect divides by the length, and jewels use frame frames - 1, so neither may be zero.
    layer.length = std::max(layer.length, 0.01f);
    layer.frames = std::max(layer.frames, 1);
    layer.ink.color = Color(element, L"color", layer.ink.color);
    layer.ink.glow = Color(element, L"glow", layer.ink.glow);
    if (element.Find(L"blend")) layer.ink.add = element.Get(L"blend") == L"add";
    if (element.Find(L"sway")) layer.sway = Pair(element, L"sway");
    if (element.Find(L"sound")) layer.sound = element.Get(L"sound");
    return layer;
}

const EffectLook& Library::GetEffect(const std::wstring& path) {
    // An empty entry is one that is being read or couldn't be, which also ends circles of `like`.
    auto [known, isNew] = effects.try_emplace(path);
    if (isNew) {
        Locator locator(path);
        Xml::Parser document(Resource::ResourceInstance().Read(locator.GetFilePath()), locator.GetFilePath());
        EffectLook look;
        for (const Xml::Element* element : document.FindElements(L"effect")) {
            // Without an inner name no element is skipped, and all the effects of the file become
            // layers of one look.
            if (!locator.GetInnerPath().empty() && element->Get(L"name") != locator.GetInnerPath()) continue;
            const EffectLayer& layer = look.layers.emplace_back(ReadLayer(*element, Folder(locator.GetFilePath())));
            // The look ends with its latest layer: a delay of 0.5 and a length of 1 reach to 1.5.
            // A single looping layer makes the whole look a loop, which doesn't stop by itself.
            look.length = std::max(look.length, layer.delay + layer.length);
            look.loop |= layer.loop;
        }
        // Stored only when complete, so an exception on the way leaves the entry empty. Reading a
        // like may have added entries meanwhile, which leaves this iterator valid.
        known->second = std::move(look);
    }
    if (known->second.layers.empty()) throw Exception(L"no effect " + path);
    return known->second;
}

}

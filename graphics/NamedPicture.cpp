/*
 * Finds pieces of picture files by name: the part before the slash picks an imageset file, which
 * is read at the first request and kept from then on.
 */
#include "graphics/NamedPicture.h"

#include "base/Find.h"
#include "base/Log.h"
#include "base/xml/Parser.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Graphics {

using Imageset = std::map<std::wstring, NamedPicture>;

static Imageset ReadImageset(const std::wstring& set) {
    Imageset pictures;
    std::wstring file = L"ui2/Images/" + set + L".imageset";
    if (!Resource::ResourceInstance().Exists(file)) return pictures;
    Xml::Parser document(Resource::ResourceInstance().Read(file), file);
    const Xml::Element& root = *document.GetRoot().begin();
    for (const Xml::Element& image : root) {
        auto number = [&](const wchar_t* name) { return StringUtil::ToFloat(image.Get(name)); };
        float x = number(L"xPos"), y = number(L"yPos");
        // Keys hold the set too, since lookups use the full name. An xPos of 10 and a width of 32
        // give 10 to 42.
        pictures[set + L"/" + image.Get(L"name")] = {
            L"ui2/" + root.Get(L"imagefile"), {x, y, x + number(L"width"), y + number(L"height")}};
    }
    return pictures;
}

const NamedPicture* FindPicture(const std::wstring& name) {
    static std::map<std::wstring, Imageset> sets;
    std::wstring set = name.substr(0, name.find(L'/'));
    // A missing file leaves an empty set here, so it isn't sought again.
    if (!sets.contains(set)) sets[set] = ReadImageset(set);
    const NamedPicture* picture = Find(sets[set], name);
    if (!picture) Log(Level::Data, L"no picture %s", name);
    return picture;
}

}

#pragma once

#include "visuals/display/Painter.h"

namespace Kesk::Vorxen::Display {

// One film of an effect. Its frames lie in rows on a sheet.
struct EffectLayer {
    Picture picture; // the sheet's first frame
    int first = 0, frames = 1;
    float length = 0, delay = 0, scale = 1;
    bool loop = false, flat = false;
    bool aim = false;    // points along the effect's direction
    bool onHead = false; // its lift counts from the head of the figure
    bool mirror = false; // upside down
    float lift = 0, ahead = 0;
    float turn = 0;     // degrees, clockwise
    Math::Vector2 sway; // units to each side and up, once in its length
    Ink ink;
    std::wstring sound;

    Picture GetFrame(int index) const;
};

struct EffectLook {
    std::vector<EffectLayer> layers;
    float length = 0;
    bool loop = false;
};

// The figures and effects that were read. All scenes share it, and it goes with the last.
class Library {
public:
    static std::shared_ptr<Library> Share(IDirect3DDevice9& device);
    explicit Library(IDirect3DDevice9& device) : device(device) {}

    // Null, with one log line, when it can't be read.
    const std::shared_ptr<const Figure>& GetFigure(const std::wstring& file);

    // "file|name" is one effect of a file, "file" all of them at once. Throws when there is none.
    const EffectLook& GetEffect(const std::wstring& path);

private:
    EffectLayer ReadLayer(const Xml::Element& element, const std::wstring& folder);

    IDirect3DDevice9& device;
    std::map<std::wstring, std::shared_ptr<const Figure>> figures;
    std::map<std::wstring, EffectLook> effects;
    std::map<std::wstring, com_ptr<IDirect3DTexture9>> sheets;
};

}

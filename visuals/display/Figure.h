#pragma once

#include "base/Math.h"
#include "platform/device/IDirect3DTexture9.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Kesk {
class IDirect3DDevice9;

namespace Xml {
class Element;
}
}

namespace Kesk::Vorxen::Display {

// How a part stands off its place; turns are degrees, clockwise.
struct Offset {
    float turn = 0, x = 0, y = 0, sx = 1, sy = 1, alpha = 1;
};

struct Motion {
    enum class Ease { Soft, Line, In, Out, Back };

    struct Key {
        float time;
        Ease ease; // how the value arrives here
        Offset offset;
    };

    struct Track {
        std::wstring part;
        std::vector<Key> keys;

        Offset At(float time) const;
    };

    float length = 1;
    bool loop = false;
    std::vector<Track> tracks;
};

// From the keys in an element.
Motion::Track ReadTrack(const Xml::Element& element);

// A piece of a sheet, with the joint it hangs on.
struct Picture {
    com_ptr<IDirect3DTexture9> sheet;
    Math::Rect area; // as fractions of the sheet
    Math::Vector2 size, pivot;
};

struct Part {
    std::wstring name, parent;
    Math::Vector2 place; // its joint, seen from the parent's
    float turn = 0, dim = 1;
    float depth = 0, behindDepth = 0;
    Picture front, behind; // `behind` while the figure walks away
};

// Parts that take the place of those with the same names.
struct Mesh {
    std::wstring slot;
    std::vector<Part> parts;
};

struct Point {
    std::wstring part;
    Math::Vector2 place;
};

// A puppet of cut-out parts, as its file tells it. Measures are pixels of its pictures, y down, the feet at 0.
struct Figure {
    float scale = 1, height = 0, shadow = 0; // units a pixel; units
    std::vector<Part> parts;
    std::map<std::wstring, Mesh> meshes;
    std::vector<std::wstring> wear;
    std::map<std::wstring, Motion> motions;
    std::map<std::wstring, Point> points;
    std::shared_ptr<const Figure> costumes; // meshes that every figure may wear

    // The mesh of this name, or what is worn at first where a class's default part is named: "Duz_Body_000".
    const Mesh* FindMesh(const std::wstring& name) const;
};

// A picture with multiplied alpha and all its smaller levels.
com_ptr<IDirect3DTexture9> LoadSheet(IDirect3DDevice9& device, const std::wstring& file);

// Figures are read once. Null, with a log line, when the file is missing or damaged.
std::shared_ptr<const Figure> LoadFigure(IDirect3DDevice9& device, const std::wstring& file);

}

#pragma once

#include "base/Math.h"

#include <string>

namespace Kesk::Graphics {

// A piece of a picture file, in pixels.
struct NamedPicture {
    std::wstring file;
    Math::Rect area;
};

// What the imagesets of the interface call by a name like "Mirvo/item-sword". Null, with a log line, when there is
// none.
const NamedPicture* FindPicture(const std::wstring& name);

}

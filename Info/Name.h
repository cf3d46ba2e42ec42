#pragma once

#include "base/serializer/Stream.h"

#include <algorithm>

namespace Kesk::Vorxen::Database::Info {

// A text with its name hash, by which records refer to each other. Stored as the text.
struct Name {
    using Stored = std::wstring;

    std::wstring text;
    uint32_t hash = 0;

    Name() = default;
    Name(std::wstring text) : text(std::move(text)), hash(StringUtil::Hash(this->text)) {}
    Name(const wchar_t* text) : Name(std::wstring(text)) {}
    explicit operator const std::wstring&() const { return text; }
};

// The first record of a list with the name hash, or null.
template <class List> auto FindNamed(List& list, uint32_t hash) -> decltype(&list.front()) {
    for (auto& record : list)
        if (record.Name.hash == hash) return &record;
    return nullptr;
}

// A value that is stored as its name, converted by the two functions.
template <class T>
void Named(Stream& f, Serializer::Key key, T& value, std::wstring (*toText)(T), T (*fromText)(std::wstring_view)) {
    std::wstring text = f.reading ? L"" : toText(value);
    f(key, text);
    if (f.reading) value = fromText(text);
}

}

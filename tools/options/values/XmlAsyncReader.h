#pragma once

#include "base/Math.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Kesk::Serializer {

// Walks a document and hands over each element below the root as one flat record, and its end as "/" and its path.
struct XmlAsyncReader {
    enum Flags { TypeIsEntry = 1, VersionIsEntry = 2 };
    enum Answer { GoOn, Skip, Stop };

    struct Entry {
        std::wstring value, type = L"wstring";
    };

    struct Element {
        std::wstring path; // names with dots between them
        int depth = 0;
        std::wstring type = L"unknown";
        Math::Vector2 version = {};
        std::map<std::wstring, Entry> entries; // its attributes, and its children that have a "value"
    };

    using Listener = std::function<Answer(const Element&)>;
};

// With a filter only the elements of these paths are reported.
void ReadXmlAsync(std::string_view document, const XmlAsyncReader::Listener& listener,
    const std::vector<std::wstring>& filter = {}, int flags = 0);

}

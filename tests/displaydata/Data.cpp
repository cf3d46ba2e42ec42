/*
 * Lays a temporary working folder over the shipped data, so that a test can replace single files
 * and leave the originals alone.
 */
#include "tests/displaydata/Data.h"

#include "runtime/resource/Resource.h"

#include <stdexcept>

namespace Kesk::Tests {

static std::filesystem::path ShippedData() { return SourceFolder() / "data"; }

DataFolder::DataFolder() {
    // The search paths belong to the whole process, so the shipped data is added just once.
    static bool isFirst = true;
    if (std::exchange(isFirst, false))
        Resource::ResourceInstance().AddSearchPath(StringUtil::FromUtf8(ShippedData().string()));
}

void DataFolder::Change(const std::string& file, const std::string& text, const std::string& with) {
    // The text comes from the shipped file, even if the folder already holds a copy.
    std::string content = ReadFile(ShippedData() / file);
    size_t place = content.find(text);
    if (place == content.npos) throw std::logic_error(file + " has no " + text);
    // The search goes on behind the inserted text, so a replacement that contains the old text
    // doesn't loop for ever.
    for (; place != content.npos; place = content.find(text, place + with.size()))
        content.replace(place, text.size(), with);
    WriteFile(path / file, content);
}

}

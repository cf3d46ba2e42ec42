/*
 * Opens a binary cache under its resource path and hands out single records as readers that own
 * their bytes, so a reader doesn't depend on the file position.
 */
#include "Info/CacheFile.h"

#include "base/serializer/RecordFile.h"
#include "runtime/resource/Resource.h"

namespace Kesk::Vorxen::Database {

static std::wstring FindFile(const std::wstring& name) {
    std::wstring path = Resource::ResourceInstance().FindPath(name);
    return path.empty() ? name : path; // opening it then fails with this name
}

CacheFile::CacheFile(const std::wstring& name) : name(name), file(FindFile(name), FileIO::Mode::Read) {}

std::unique_ptr<Stream> CacheFile::OpenReader(FilePosData place) {
    int64_t end = std::min<int64_t>(place.EndPos, file.Seek(0, SEEK_END));
    // A start past the end gives an empty buffer. Positions 100 to 160 in a file of 130 bytes give
    // 30.
    std::string bytes(std::max<int64_t>(end - place.StartPos, 0), '\0');
    file.Seek(place.StartPos, SEEK_SET);
    bytes.resize(file.Read(bytes.data(), bytes.size()));
    return Serializer::MakeReader(std::move(bytes), name);
}

}

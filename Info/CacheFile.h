#pragma once

#include "base/fileio/FileIO.h"
#include "base/serializer/Stream.h"

#include <memory>

namespace Kesk::Vorxen::Database {

// Where a record stands in its binary cache.
struct FilePosData {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::FilePosData";
    uint32_t StartPos = 0, EndPos = 0;

    void Fields(auto& f) {
        f(L"StartPos", StartPos);
        f(L"EndPos", EndPos);
    }
};

// An open binary cache, from which single records can be read.
class CacheFile {
public:
    explicit CacheFile(const std::wstring& name);

    // Reads what stands between the positions, at most up to the end of the file.
    std::unique_ptr<Stream> OpenReader(FilePosData place);

private:
    std::wstring name;
    FileIO::File file;
};

}

#pragma once

#include "base/fileio/FileIO.h"
#include "base/serializer/Stream.h"

namespace Kesk::Vorxen::Database {

// Where a record stands in its binary cache.
struct FilePosData {
    static constexpr auto TypeName = L"Kesk::Vorxen::Database::Info::FilePosData";
    uint32_t StartPos = 0, EndPos = 0;

    void Fields(Stream& f) {
        f(L"StartPos", StartPos);
        f(L"EndPos", EndPos);
    }
};

// The open cache of a table whose records are read one by one.
struct CacheIndex {
    Locator source;
    FileIO::File cache;
    std::map<uint32_t, FilePosData> places; // by name hash

    // The bytes of one record, or none.
    std::vector<std::byte> Read(uint32_t hash);
};

}

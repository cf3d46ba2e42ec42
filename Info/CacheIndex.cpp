/*
 * Cuts one record out of the open cache: an unknown hash gives no bytes, and an end past the file
 * is cut to its size.
 */
#include "Info/CacheIndex.h"

namespace Kesk::Vorxen::Database {

std::vector<std::byte> CacheIndex::Read(uint32_t hash) {
    auto place = places.find(hash);
    if (place == places.end()) return {};
    auto [start, end] = place->second;
    auto size = std::min<int64_t>(end, cache.Seek(0, SEEK_END)) - start;
    std::vector<std::byte> bytes(std::max<int64_t>(size, 0));
    cache.Seek(start, SEEK_SET);
    bytes.resize(cache.Read(bytes.data(), bytes.size()));
    return bytes;
}

}

#pragma once

namespace Kesk {

// The value under a key of a map, or null.
template <class Map> auto Find(Map& map, const typename Map::key_type& key) {
    auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

// The same where a missing value counts as an empty one.
template <class Map> const typename Map::mapped_type& FindOrEmpty(const Map& map, const typename Map::key_type& key) {
    static const typename Map::mapped_type none{};
    auto* found = Find(map, key);
    return found ? *found : none;
}

}

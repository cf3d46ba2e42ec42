#pragma once

namespace Kesk {

// The value under a key of a map, or null.
template <class Map> auto Find(Map& map, const typename Map::key_type& key) {
    auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

}

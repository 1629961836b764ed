#pragma once

// What a map has for a key, or null; and the same as a value: an empty one where there is none, or another.
template <class Map, class Key = typename Map::key_type> auto* findIn(Map& map, const Key& key) {
    auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}
template <class Map, class Key = typename Map::key_type> const auto& valueIn(const Map& map, const Key& key) {
    static const typename Map::mapped_type none{};
    const auto* found = findIn(map, key);
    return found ? *found : none;
}
template <class Map, class Key = typename Map::key_type>
typename Map::mapped_type valueIn(const Map& map, const Key& key, typename Map::mapped_type otherwise) {
    const auto* found = findIn(map, key);
    return found ? *found : otherwise;
}

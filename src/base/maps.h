#pragma once

// findIn() returns a pointer to the value that a map has for the key, or null. valueIn() returns the value itself. When
// the map lacks the key, that is an empty value, or `otherwise`.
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

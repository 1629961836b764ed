#pragma once
#include <functional>
#include <iterator>

// The first item with this key, or null, and where it stands, or -1: findIn(mails, id, &Mail::id).
template <class List, class T, class K> auto* findIn(List& list, const T& value, K key) {
    for (auto& item : list)
        if (std::invoke(key, item) == value) return &item;
    return static_cast<decltype(&*std::begin(list))>(nullptr);
}
template <class List, class T, class K> int indexOf(const List& list, const T& value, K key) {
    const auto* found = findIn(list, value, key);
    return found ? static_cast<int>(found - &*std::begin(list)) : -1;
}

#pragma once
#include <cstdint>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

// What names a row for good, wherever it stands when its list is filled anew: what its key() says, the number that it
// is or has, or an item's slot and kind. An empty place has none.
using RowKey = std::optional<std::pair<int64_t, int64_t>>;

template <class Row> RowKey keyOf(const Row& row) {
    if constexpr (std::is_convertible_v<Row, RowKey>) return row;
    else if constexpr (std::is_integral_v<Row> || std::is_enum_v<Row>) return std::pair(static_cast<int64_t>(row), 0);
    else if constexpr (requires { row.key(); }) return keyOf(row.key());
    else if constexpr (requires { row->id + row->cid; }) return row ? RowKey({row->id, row->cid}) : RowKey();
    else return keyOf(row.id);
}

// Others always stand where they are.
template <class Row>
concept HasKey = std::is_integral_v<Row> || requires(const Row& row) {
    row.key();
} || requires(const Row& row) { row->id + row->cid; } || requires(const Row& row) {
    requires std::is_integral_v<std::remove_cvref_t<decltype(row.id)>>;
};

// Where it stands by now, which is often the same place; -1: it is gone.
template <class Row> int placeOf(const RowKey& key, const std::vector<Row>& rows, int before = -1) {
    auto isIt = [&](int place) { return key && keyOf(rows[static_cast<size_t>(place)]) == key; };
    auto count = static_cast<int>(rows.size());
    if (before >= 0 && before < count && isIt(before)) return before;
    for (int place = 0; place < count; ++place)
        if (isIt(place)) return place;
    return -1;
}

#pragma once
#include <cstdint>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

// Identifies a record of a list when the list is filled again and the record has moved to another row. It is made from
// the record's key(), from the record itself if it is a number, from its `id`, or from the `id` and `cid` of an item.
// An empty item slot has no key.
using RowKey = std::optional<std::pair<int64_t, int64_t>>;

template <class Row> RowKey keyOf(const Row& row) {
    if constexpr (std::is_convertible_v<Row, RowKey>) return row;
    else if constexpr (std::is_integral_v<Row> || std::is_enum_v<Row>) return std::pair(static_cast<int64_t>(row), 0);
    else if constexpr (requires { row.key(); }) return keyOf(row.key());
    else if constexpr (requires { row->id + row->cid; }) return row ? RowKey({row->id, row->cid}) : RowKey();
    else return keyOf(row.id);
}

// Whether keyOf() works for a record type. Records of other types are identified by their row number.
template <class Row>
concept HasKey = std::is_integral_v<Row> || requires(const Row& row) {
    row.key();
} || requires(const Row& row) { row->id + row->cid; } || requires(const Row& row) {
    requires std::is_integral_v<std::remove_cvref_t<decltype(row.id)>>;
};

// The row in which the record with this key stands now, or -1 when it is gone. The row `before`, in which it stood the
// last time, is checked first, because most records don't move.
template <class Row> int placeOf(const RowKey& key, const std::vector<Row>& rows, int before = -1) {
    auto hasKey = [&](int index) { return key && keyOf(rows[static_cast<size_t>(index)]) == key; };
    auto count = static_cast<int>(rows.size());
    if (before >= 0 && before < count && hasKey(before)) return before;
    for (int index = 0; index < count; ++index)
        if (hasKey(index)) return index;
    return -1;
}

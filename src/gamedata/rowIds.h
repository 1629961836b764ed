#pragma once
#include "base/value.h"

#include <algorithm>

// The ids of all rows of a table, in ascending order.
inline std::vector<int32_t> rowIds(const Value& rows) {
    std::vector<int32_t> ids;
    for (const Value::Field& row : rows.fields()) ids.push_back(row.key.i());
    std::sort(ids.begin(), ids.end());
    return ids;
}

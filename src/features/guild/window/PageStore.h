#pragma once
#include <algorithm>
#include <vector>

// The rows of a long list, which the server tells page by page as the player scrolls. Those that haven't come yet are
// empty.
template <class Row> struct PageStore {
    std::vector<Row> rows;
    int page = 1;  // that was asked for last, from 1

    void fill(const std::vector<Row>& came, int total, int length) {
        rows.resize(static_cast<size_t>(std::clamp(total, 0, 1000)));
        size_t at = static_cast<size_t>(page - 1) * length;
        for (size_t i = 0; i < came.size() && at + i < rows.size(); ++i) rows[at + i] = came[i];
    }
};

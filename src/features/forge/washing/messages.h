#pragma once
#include "net/Message.h"

#include <algorithm>
#include <cstdint>
#include <vector>

// A washed attribute of a part of the body. Beside it stands the result of the last washing, which the player can take
// in its place. A value of 0 stands for none.
struct WashRow {
    int32_t zsuo = 0, zzhi = 0;  // the present attribute: its kind and its value
    int32_t ysuo = 0, yzhi = 0;  // the result: its kind and its value
    int32_t jia = 0;             // 1 if the present attribute is locked, so that washing doesn't change it
};

struct WashedPart {
    int32_t part = 0;
    std::vector<WashRow> datarr;
};
inline constexpr Command<std::vector<WashedPart>()> listWashedParts{100266};

struct WashWanted {
    int32_t part = 0;
    std::vector<int32_t> locks;  // WashRow::jia of each row; at least five numbers are sent

    template <class Stream> void body(Stream& s) {
        s(part);
        if constexpr (requires { s.left(); }) locks.resize(s.left() / sizeof(int32_t));
        else locks.resize(std::max<size_t>(locks.size(), 5));
        for (int32_t& lock : locks) s(lock);
    }
};

struct WashTaken {
    int32_t part = 0;
};

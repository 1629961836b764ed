#pragma once
#include "net/Message.h"

#include <algorithm>
#include <cstdint>
#include <vector>

// An attribute that a place of equipment has, and what the last washing would make of it; 0 is none.
struct WashRow {
    int32_t zsuo = 0, zzhi = 0;  // kind and value
    int32_t ysuo = 0, yzhi = 0;
    int32_t jia = 0;  // locked: washing leaves it alone
};

struct WashedPart {
    int32_t part = 0;
    std::vector<WashRow> datarr;
};
inline constexpr Command<std::vector<WashedPart>()> listWashedParts{100266};

struct WashWanted {
    int32_t part = 0;
    std::vector<int32_t> locks;  // by rows, for at least five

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

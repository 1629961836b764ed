#pragma once
#include <cstdint>

struct Retrievable {
    // `num` runs were left out; from here on they were retrieved, and the rest says how.
    static constexpr int32_t retrieved = 10000;
    enum Mode : int32_t { Ingots = 1, Free };

    int32_t id = 0, num = 0, taskid = 0;
    bool isOpen() const { return num > 0 && num < retrieved; }
};
struct Retrieved {
    int32_t id = 0, num = 0;
};

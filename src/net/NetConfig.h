#pragma once
#include "net/wire.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// What goes over the network, as text, for developers who set `outputFun`.
struct NetConfig {
    static inline std::function<void(const std::string& text)> outputFun;
    // Only these are traced: there are too many of the others.
    static bool noTrace(int32_t id) {
        constexpr int32_t beginBlow = 100103;
        return id == beginBlow || id == wire::answerTo(beginBlow);
    }

    // Whether this one is.
    static bool TraceHead(int32_t id, const char* label);
    static void TraceByte(std::string_view bytes, const char* label);
};

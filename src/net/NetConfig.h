#pragma once
#include "net/wire.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// Lets developers see the transmitted bytes. The messages are written as text to `outputFun`, if it is set.
struct NetConfig {
    static inline std::function<void(const std::string& text)> outputFun;
    // Returns true for the messages that are written. These are only the command for an attack and its answer, because
    // there are too many others.
    static bool noTrace(int32_t id) {
        constexpr int32_t beginBlow = 100103;
        return id == beginBlow || id == wire::answerTo(beginBlow);
    }

    // Writes `label` if the message is one of those. Returns whether it is one, so that the caller writes its body,
    // too.
    static bool TraceHead(int32_t id, const char* label);
    // Writes the bytes as hexadecimal numbers.
    static void TraceByte(std::string_view bytes, const char* label);
};

/*
 * Writes chosen messages to outputFun, first the label, then the bytes.
 */
#include "net/NetConfig.h"

#include <cstdio>

bool NetConfig::TraceHead(int32_t id, const char* label) {
    bool isTraced = outputFun && noTrace(id);
    if (isTraced) outputFun(label);
    return isTraced;
}

// Requires outputFun, so call TraceHead() first. Bytes 0A and FF give "(2 B) 0A FF" after the
// label.
void NetConfig::TraceByte(std::string_view bytes, const char* label) {
    std::string text = label + ("(" + std::to_string(bytes.size())) + " B)";
    char digits[4];  // a space, two digits and the terminating 0
    for (unsigned char byte : bytes) {
        std::snprintf(digits, sizeof digits, " %02X", byte);
        text += digits;
    }
    outputFun(text);
}

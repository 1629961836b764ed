#pragma once
#include "base/bytes.h"

// What travels in one frame: a head of six numbers, and a body or none.
struct Message {
    int32_t head[6] = {};
    std::string_view body;

    int32_t id() const { return head[0]; }
    int32_t result() const { return head[2]; }
    int32_t ErrorCode() const { return head[5]; }
    // The chat server and the heartbeat have another use for the result's place.
    bool refused() const { return id() < 900000 && result(); }
};

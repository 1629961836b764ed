#pragma once
#include "base/bytes.h"

// What travels in one frame: a head of six numbers, and a body or none.
struct Message {
    int32_t head[6] = {};
    std::string_view body;

    int32_t id() const { return head[0]; }
    int32_t result() const { return head[2]; }
    int32_t ErrorCode() const { return head[5]; }
};

// A command's number and its body, declared once for both sides: inline constexpr Command<int32_t> readMail{101202};
template <class... Body> struct Command { int32_t id; };

// Warns when the body wasn't what its declaration says: it is filled up to whole words, and any other length means that
// the two sides declare the message differently. But an answer may also come empty.
void checkRead(const Message& message, const Reader& reader);

#pragma once
#include "base/bytes.h"
#include "net/wire.h"

#include <compare>

// What travels in one frame: a head of six numbers, and a body or none.
struct Message {
    int32_t head[6] = {};
    std::string_view body;

    int32_t id() const { return head[0]; }
    int32_t result() const { return head[2]; }
    int32_t ErrorCode() const { return head[5]; }
};

// What arrives under one number: the answer to a command, or a push. Whoever hears a message names it by its
// declaration: reply(readMail, ...) hears the answer to readMail.
struct Incoming {
    explicit constexpr Incoming(int32_t id) : id(id) {}  // for scripts, and for messages whose body has several forms
    template <class T> constexpr Incoming(Command<T> command) : id(wire::answerTo(command)) {}  // NOLINT
    template <class T> constexpr Incoming(Push<T> push) : id(push.id) {}                        // NOLINT
    auto operator<=>(const Incoming&) const = default;

    int32_t id;
};

// Warns when the body wasn't what its declaration says: it is filled up to whole words, and any other length means that
// the two sides declare the message differently. But an answer may also come empty.
void checkRead(const Message& message, const Reader& reader);

#pragma once
#include "base/bytes.h"
#include "net/wire.h"

#include <compare>

// A message as it is transmitted: a head of six numbers, and the bytes of the body, which can be empty.
struct Message {
    int32_t head[6] = {};
    std::string_view body;

    int32_t id() const { return head[0]; }         // the number that tells the kind of message
    int32_t result() const { return head[2]; }     // in an answer: 0 if the command was carried out, see Refusal
    int32_t ErrorCode() const { return head[5]; }  // the number of the text that tells the player why it wasn't
};

// The number of a message that the client receives. The declaration of the message converts to it. The declaration of a
// command stands for the answer to the command: reply(readMail, ...) handles the answer to readMail.
struct Incoming {
    explicit constexpr Incoming(int32_t id) : id(id) {}  // for scripts, and for messages whose body has several forms
    template <class T> constexpr Incoming(Command<T> command) : id(wire::answerTo(command)) {}  // NOLINT
    template <class T> constexpr Incoming(Push<T> push) : id(push.id) {}                        // NOLINT
    auto operator<=>(const Incoming&) const = default;

    int32_t id;
};

// Logs a warning if the length of the body doesn't fit the declaration of the message. `reader` has read the declared
// fields. Up to three bytes may be left, because bodies are filled up to a multiple of four bytes. An empty body is no
// error either.
void checkRead(const Message& message, const Reader& reader);

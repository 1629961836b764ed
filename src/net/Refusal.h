#pragma once
#include "base/Rows.h"
#include "net/Message.h"

enum RefusalWay : uint8_t {
    ByCode = 1,  // the command is refused if the error code isn't 0, whatever the result is
    Never = 2,   // the answer never means a refusal
    Silent = 4   // the player doesn't see the text of the error code
};

// Says how an answer tells that the server has refused the command. Usually the result in its head isn't 0 then, and
// the player sees the text of the error code. Only answers that differ from this rule are registered, in the file that
// handles them:
//   const Refusal wardrobe(ByCode, {raiseOutfit, makeOutfit});
// The answers of the chat needn't be registered. They always tell it by the error code, because their result means
// something else.
class Refusal : public Rows<Refusal, int32_t, int> {
public:
    Refusal(int ways, std::initializer_list<Incoming> answers,
            std::source_location at = std::source_location::current()) {
        for (Incoming answer : answers) enter(answer.id, ways, at);
    }

    // Returns the RefusalWays of an answer, combined by `|`. 0 stands for the usual rule.
    static int of(int32_t answer);
    // Whether this answer refuses the command.
    static bool isIn(const Message& answer);
};

#pragma once
#include "base/Rows.h"
#include "net/Message.h"

enum RefusalWay : uint8_t {
    ByCode = 1,  // only its error code tells of a refusal, whatever the result is
    Never = 2,   // it is read in any case
    Silent = 4   // no text passes by
};

// How an answer tells that the server refuses. Nearly all do it by their result, and the text of their error code
// passes by. What does otherwise has a row beside the first who listens, and nobody who listens can choose:
//   const Refusal wardrobe(ByCode, {raiseOutfit, makeOutfit});
// In the chat and the heartbeat the result's place has another use: there the error code tells.
class Refusal : public Rows<Refusal, int32_t, int> {
public:
    Refusal(int ways, std::initializer_list<Incoming> answers,
            std::source_location at = std::source_location::current()) {
        for (Incoming answer : answers) enter(answer.id, ways, at);
    }

    static int of(int32_t answer);
    static bool isIn(const Message& answer);
};

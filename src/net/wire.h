#pragma once
#include "base/event.h"

#include <algorithm>

// Numbers that must be the same in the client and in the servers.
namespace wire {

constexpr int32_t firstOfChat = 400000;  // commands with this number or a higher one belong to the chat

// The number of the answer to a command.
constexpr int32_t answerTo(int32_t command) { return command + (command < firstOfChat ? 400000 : 500000); }
template <class Signature> constexpr int32_t answerTo(Command<Signature> command) { return answerTo(command.id); }

// The commands that the server doesn't answer, in ascending order. All others are answered, at least with a yes or no.
constexpr int32_t unanswered[] = {100007, 100010, 100018, 100352, 100591, 100631,
                                  101301, 102601, 102602, 102905, 102915, 199999};
constexpr bool hasAnswer(int32_t command) { return !std::ranges::binary_search(unanswered, command); }

constexpr uint32_t endWord = 0x0A0D2F2F;  // stands at the end of every frame

// A segment of a frame is encrypted with a key of four numbers. The number with the index i is
// (time >> keyShift) * keyFactors[i] + salt.
constexpr int keyShift = 3;
constexpr uint32_t keyFactors[4] = {0x2545F491, 0x5851F42D, 0x1B873593, 0x6C078965};

}  // namespace wire

#pragma once
#include "base/Hook.h"

#include <cstdint>
#include <memory>
#include <string_view>

class Connection;
class Node3D;
struct Message;

// For who watches what the server is asked and when it answers.
struct Exchange {
    // The player has to be asked before this command goes out: then it is sent once more.
    static inline Hook<bool(const Connection& link, const Message& command, std::string_view aside)> holdBack{
        "holdBack"};
    // A command was given whose answer has this id. While the link is lost none comes.
    static inline Hook<void(int32_t answer)> asked{"asked"};
    // Who waits for such an answer, which has come. What it leads to is on the same account.
    static inline Hook<std::shared_ptr<Node3D>(int32_t answer)> waits{"waits"};
    // For who mustn't ask again before it has come.
    static inline Hook<bool(int32_t answer)> isAwaited{"isAwaited"};
    // Those who listen have heard of it, and may have asked for more.
    static inline Hook<void(int32_t answer)> came{"came"};
    // The server has said this by itself, and nobody hears of it yet. Whoever keeps it tells it later.
    static inline Hook<bool(const Connection& link, const Message& said)> isEarly{"isEarly"};
    // The link is back. What was asked before will never be answered.
    static inline Hook<void()> lost{"lost"};
};

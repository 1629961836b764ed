#pragma once
#include "base/Hook.h"

#include <cstdint>
#include <memory>
#include <string_view>

class Connection;
class Node3D;
struct Message;

// Functions that the connections call when they send a command or receive a message. They are implemented in other
// folders, for example by `Awaited`, which disables the tapped button until the answer has arrived. `answer` is the
// number of the answer to a command.
struct Exchange {
    // Called before a command is sent. Returns true if the player has to confirm the command first. Then the connection
    // doesn't send it. If the player agrees, the command is sent again.
    static inline Hook<bool(const Connection& link, const Message& command, std::string_view aside)> holdBack{
        "holdBack"};
    // Called when a command is sent that will be answered, also while the connection is lost.
    static inline Hook<void(int32_t answer)> asked{"asked"};
    // Returns the button or window that waits for this answer, or null. The connection calls it when the answer has
    // arrived. Commands that are sent because of the answer then belong to the same button or window.
    static inline Hook<std::shared_ptr<Node3D>(int32_t answer)> waits{"waits"};
    // Whether a button or window waits for this answer. Code calls it that must not send the command a second time.
    static inline Hook<bool(int32_t answer)> isAwaited{"isAwaited"};
    // Called after all listeners have handled an answer.
    static inline Hook<void(int32_t answer)> came{"came"};
    // Called for a message without a listener that isn't the answer to a command. Returns true if the message was
    // stored, because the session is still being created. It is handled when its listeners exist.
    static inline Hook<bool(const Connection& link, const Message& message)> isEarly{"isEarly"};
    // Called when the connection is back after it was lost. Earlier commands will never be answered.
    static inline Hook<void()> lost{"lost"};
};

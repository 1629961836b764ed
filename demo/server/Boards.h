#pragma once
#include "Role.h"

namespace demo {

// The scoreboards before somebody's eyes. They are counted every second, and he hears of them when they have changed.
class Boards {
public:
    static constexpr bool passes = true;
    explicit Boards(Role& role) : role_(role) {}

    template <class T> void show(MessageWith<T> message, const T& board) { show(message, board, board); }
    // `seen` is what has to be another one, where the board has a clock.
    template <class T> void show(MessageWith<T> message, const T& board, const T& seen) {
        if (!role_.gate || !role_.gate->isReady) return;  // a client that only begins hears of it when he is there
        Writer writer;
        writer.put(seen);
        if (shown_[message.id] != writer.bytes) {
            shown_[message.id] = writer.bytes;
            role_.send(message, board);
        }
    }
    void clear() { shown_.clear(); }  // he comes to another place

private:
    Role& role_;
    std::map<int32_t, std::string> shown_;
};

}  // namespace demo

#pragma once
#include "Role.h"

namespace demo {

// The scoreboards that a player's client shows, such as the ranking of a battle. The server computes them every second,
// and sends them only when they have changed.
class Boards {
public:
    static constexpr bool passes = true;
    explicit Boards(Role& role) : role_(role) {}

    template <class T> void show(MessageWith<T> message, const T& board) { show(message, board, board); }
    // `compared` decides whether the board has changed. It is the board without its clock, which changes all the time.
    template <class T> void show(MessageWith<T> message, const T& board, const T& compared) {
        // A client that is still loading gets the board when it is ready.
        if (!role_.gate || !role_.gate->isReady) return;
        Writer writer;
        writer.put(compared);
        std::string& shown = shown_[message.id];
        if (shown == writer.bytes) return;
        shown = writer.bytes;
        role_.send(message, board);
    }
    void clear() { shown_.clear(); }  // when the player enters another scene, where his client shows no board

private:
    Role& role_;
    std::map<int32_t, std::string> shown_;  // by the id of the message
};

}  // namespace demo

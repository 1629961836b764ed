#pragma once
#include "net/Message.h"

class Socket;

// A frame is its length, the veiled head, the veiled body unless there is none, and the end word.

// Appends the message's frame. False, and nothing is appended, when the message is too large for one.
bool writeFrame(std::string& to, const Message& message, int32_t time);

class FrameReader {
public:
    // Takes frames off the front of `arrived` up to the first sound one, which stands until the next call. False when
    // no whole frame is left.
    bool next(std::string_view& arrived, Message& message);
    // The same with what has come on a socket, which may be closed before the next call.
    bool next(Socket& socket, Message& message);
    // What the last frame was made with: of a client's it is the latest second that it has heard of with a heartbeat.
    int32_t time() const { return time_; }

private:
    bool decode(std::string_view frame, Message& message);

    std::string body_;
    int32_t time_ = 0;
};

#pragma once
#include "net/Message.h"

class Socket;

// Messages are transmitted as frames. A frame consists of its length, the encrypted head of the message, the encrypted
// body if there is one, and the number wire::endWord.

// Appends the message to `to` as a frame. Returns false and appends nothing if the message is too large. `time` is the
// server's time in seconds, or 0 if it isn't known yet.
bool writeFrame(std::string& to, const Message& message, int32_t time);

class FrameReader {
public:
    // Reads the next message from the received bytes, and removes its frame from `arrived`. Damaged frames are skipped.
    // Returns false if there is no complete frame. The body of the message stays valid until the next call.
    bool next(std::string_view& arrived, Message& message);
    // Reads the next message that a socket has received. The socket may be closed while the message is still in use.
    bool next(Socket& socket, Message& message);
    // The time in seconds with which the last frame was encrypted, or 0 if the sender didn't know the server's time.
    // Clients use the time that the last answer to a heartbeat has told them.
    int32_t time() const { return time_; }

private:
    bool decode(std::string_view frame, Message& message);

    std::string body_;  // the decrypted body of the last message
    int32_t time_ = 0;
};

#include "net/frames.h"

#include "net/NetConfig.h"
#include "net/wire.h"
#include "net/XTea.h"
#include "platform/Socket.h"

#include <cstring>

namespace {

constexpr size_t headSize = sizeof Message::head;
constexpr size_t segmentTail = 8;  // the salt and the time behind each encrypted segment, see XTea
constexpr size_t maxSize = 65530;  // of a frame without its length and wire::endWord
constexpr size_t idSize = sizeof(int32_t);

void append(std::string& to, const void* from, size_t size) { to.append(static_cast<const char*>(from), size); }

}  // namespace

// The frame begins with its length. Then come the head and the body of the message, which are encrypted separately.
// Returns false if the message is too large.
bool writeFrame(std::string& to, const Message& message, int32_t time) {
    size_t size = headSize + segmentTail;
    bool hasBody = !message.body.empty();
    size_t paddedBody = (message.body.size() + 3) / 4 * 4;  // filled up to a multiple of four bytes
    if (hasBody) size += idSize + paddedBody + segmentTail;
    if (size > maxSize) return false;
    NetConfig::TraceHead(message.id(), "Send Head:");
    auto length = static_cast<uint16_t>(size + sizeof wire::endWord);
    append(to, &length, sizeof length);
    size_t headStart = to.size();
    append(to, message.head, headSize);
    XTea::encrypt(to, headStart, time);
    if (hasBody) {
        // The message's number is repeated in front of the body. The receiver sees by it that he has the right key.
        size_t bodyStart = to.size();
        append(to, message.head, idSize);
        to.append(message.body);
        XTea::encrypt(to, bodyStart, time);
    }
    append(to, &wire::endWord, sizeof wire::endWord);
    return true;
}

bool FrameReader::next(std::string_view& arrived, Message& message) {
    uint16_t length;
    while (arrived.size() >= sizeof length) {
        std::memcpy(&length, arrived.data(), sizeof length);
        bool isComplete = arrived.size() >= sizeof length + length;
        if (!isComplete) return false;
        std::string_view frame = arrived.substr(sizeof length, length);
        arrived.remove_prefix(sizeof length + length);
        if (decode(frame, message)) return true;
    }
    return false;
}

bool FrameReader::next(Socket& socket, Message& message) {
    std::string_view arrived = socket.received();
    size_t before = arrived.size();
    bool hasMessage = next(arrived, message);
    size_t readBytes = before - arrived.size();
    socket.take(readBytes);
    return hasMessage;
}

// Decrypts a frame. Returns false if it is damaged.
bool FrameReader::decode(std::string_view frame, Message& message) {
    constexpr size_t headSegment = headSize + segmentTail;
    if (frame.size() < headSegment + sizeof wire::endWord) return false;
    frame.remove_suffix(sizeof wire::endWord);

    char head[headSegment];
    std::memcpy(head, frame.data(), headSegment);
    int32_t salt, time;
    std::memcpy(&salt, head + headSize, sizeof salt);
    std::memcpy(&time, head + headSize + sizeof salt, sizeof time);
    time_ = salt ? time : 0;  // without a salt it is only the time of the sender's device
    std::memcpy(message.head, XTea::decrypt(head).data(), headSize);
    bool isTraced = NetConfig::TraceHead(message.id(), "Rec Head");

    body_ = frame.substr(headSegment);
    message.body = {};
    if (body_.empty()) return true;
    std::span<char> body = XTea::decrypt(body_);
    bool isDecrypted = !body.empty() && !std::memcmp(body.data(), message.head, idSize);
    if (!isDecrypted) return false;
    message.body = {body.data() + idSize, body.size() - idSize};
    if (isTraced) NetConfig::TraceByte(message.body, "Rec Body:");
    return true;
}

#include "net/frames.h"

#include "net/NetConfig.h"
#include "net/wire.h"
#include "net/XTea.h"
#include "platform/Socket.h"

#include <cstring>

namespace {

constexpr size_t headSize = sizeof Message::head, segmentTail = 8, largest = 65530;

void append(std::string& to, const void* from, size_t size) { to.append(static_cast<const char*>(from), size); }

}  // namespace

bool writeFrame(std::string& to, const Message& message, int32_t time) {
    size_t size = headSize + segmentTail;
    if (!message.body.empty()) size += 4 + (message.body.size() + 3) / 4 * 4 + segmentTail;
    if (size > largest) return false;
    NetConfig::TraceHead(message.id(), "Send Head:");
    auto length = static_cast<uint16_t>(size + sizeof wire::endWord);
    append(to, &length, sizeof length);
    size_t segment = to.size();
    append(to, message.head, headSize);
    XTea::encrypt(to, segment, time);
    if (!message.body.empty()) {
        segment = to.size();
        append(to, message.head, 4);
        to.append(message.body);
        XTea::encrypt(to, segment, time);
    }
    append(to, &wire::endWord, sizeof wire::endWord);
    return true;
}

bool FrameReader::next(std::string_view& arrived, Message& message) {
    for (uint16_t length; arrived.size() >= sizeof length;) {
        std::memcpy(&length, arrived.data(), sizeof length);
        if (arrived.size() < sizeof length + length) return false;
        std::string_view frame = arrived.substr(sizeof length, length);
        arrived.remove_prefix(sizeof length + length);
        if (decode(frame, message)) return true;
    }
    return false;
}

bool FrameReader::next(Socket& socket, Message& message) {
    std::string_view arrived = socket.received();
    size_t before = arrived.size();
    bool isWhole = next(arrived, message);
    socket.take(before - arrived.size());
    return isWhole;
}

// A body begins with the id once more: that is the one proof that both sides made the same key.
bool FrameReader::decode(std::string_view frame, Message& message) {
    constexpr size_t headSegment = headSize + segmentTail;
    if (frame.size() < headSegment + sizeof wire::endWord) return false;
    frame.remove_suffix(sizeof wire::endWord);
    char head[headSegment];
    std::memcpy(head, frame.data(), headSegment);
    int32_t tail[2];
    std::memcpy(tail, head + headSize, sizeof tail);
    time_ = tail[0] ? tail[1] : 0;  // without a salt it is only the device's clock
    std::memcpy(message.head, XTea::decrypt(head).data(), headSize);
    bool isTraced = NetConfig::TraceHead(message.id(), "Rec Head");
    body_ = frame.substr(headSegment);
    message.body = {};
    if (body_.empty()) return true;
    std::span<char> words = XTea::decrypt(body_);
    if (words.empty() || std::memcmp(words.data(), message.head, 4)) return false;
    message.body = {words.data() + 4, words.size() - 4};
    if (isTraced) NetConfig::TraceByte(message.body, "Rec Body:");
    return true;
}

#include "net/Message.h"

#include "base/Log.h"

bool wasRead(const Message& message, const Reader& reader, bool mayBeEmpty) {
    if (!reader.ranOut() && reader.left() < 4) return true;
    if (!mayBeEmpty || !message.body.empty())
        Log::warn("message", message.id(), reader.ranOut() ? "is shorter than declared" : "is longer than declared");
    return false;
}

#include "net/MessageListener.h"

#include "base/Log.h"

bool MessageListener::isRefused(const Message& message, Refusal refusal) {
    if (refusal == Always) return false;
    return refusal == ByCode ? message.ErrorCode() != 0 : message.refused();
}

void MessageListener::tell(const Message& message, Refusal refusal) {
    if (refusal == Silent) return;
    if (toast) toast(message.ErrorCode());
    else Log::warn("message", message.id(), "was refused with", message.ErrorCode());
}

// Bodies are filled up to whole words, and an answer may come empty. Any other length means that the two sides declare
// the message differently; only those that ask for it are dropped.
bool MessageListener::isSound(const Message& message, const Reader& reader, bool strict) {
    bool sound = !reader.ranOut() && reader.left() < 4;
    if (!sound && (strict || !message.body.empty()))
        Log::warn("message", message.id(), reader.ranOut() ? "is shorter than declared" : "is longer than declared");
    return sound || !strict;
}

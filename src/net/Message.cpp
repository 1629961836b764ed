/*
 * Checks a body's length after reading: 3 spare bytes pass, 4 are logged.
 */
#include "net/Message.h"

#include "base/Log.h"

void checkRead(const Message& message, const Reader& reader) {
    if (message.body.empty() || (!reader.ranOut() && reader.left() < 4)) return;
    Log::warn("message", message.id(), reader.ranOut() ? "is shorter than declared" : "is longer than declared");
}

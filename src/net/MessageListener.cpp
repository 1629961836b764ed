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

/*
 * Lets the given Refusal decide whether a message counts as refused and whether its error text
 * appears.
 */
#include "net/MessageListener.h"

bool MessageListener::isRefused(const Message& message, Refusal refusal) {
    if (refusal == Always) return false;
    return refusal == ByCode ? message.ErrorCode() != 0 : message.refused();
}

void MessageListener::tell(const Message& message, Refusal refusal) {
    if (refusal != Silent) toast(message.ErrorCode());
}

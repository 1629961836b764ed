/*
 * Judges answers by their registered ways, adding ByCode from 900000 on.
 */
#include "net/Refusal.h"

int Refusal::of(int32_t answer) {
    constexpr int32_t firstOfChat = 900000;
    const int* registered = find(answer);
    int ways = registered ? *registered : 0;
    if (answer >= firstOfChat) ways |= ByCode;
    return ways;
}

bool Refusal::isIn(const Message& answer) {
    int ways = of(answer.id());
    // Never outweighs ByCode, even for chat answers with an error code.
    if (ways & Never) return false;
    return ways & ByCode ? answer.ErrorCode() != 0 : answer.result() != 0;
}

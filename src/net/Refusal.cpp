#include "net/Refusal.h"

int Refusal::of(int32_t answer) {
    constexpr int32_t firstOfChat = 900000;
    const int* ways = find(answer);
    return (ways ? *ways : 0) | (answer < firstOfChat ? 0 : ByCode);
}

bool Refusal::isIn(const Message& answer) {
    int ways = of(answer.id());
    return !(ways & Never) && (ways & ByCode ? answer.ErrorCode() : answer.result());
}

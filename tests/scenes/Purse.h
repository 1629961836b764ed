#pragma once
#include "base/owner.h"

#include <deque>
#include <map>
#include <set>

// For what nobody has asked for, the player pays nothing: what the game orders by itself, without a finger behind it,
// may give and not take. Else it is an error in the log.
class Purse : public Owner {
public:
    Purse();
    ~Purse() override;

    // Between these two the game runs by itself.
    void frameBegins();
    void frameEnds();
    void isTouched();
    void forget();  // the game has ended

    using Held = std::map<int32_t, int64_t>;  // by kind, with his money
    static Held held();

private:
    bool hasFinger() const;
    void asked(int32_t answer);
    void comes(int32_t answer);
    void look();

    std::map<int32_t, std::deque<bool>> asked_;  // by the numbers of the answers: whether a finger was behind it
    std::optional<bool> answered_;               // the same of the answer that is told now
    std::set<int32_t> unasked_;                  // what has come since `came_` without one
    bool isInFrame_ = false;
    int touched_ = -100, came_ = 0;  // in frames of the game
    Held before_;
};

#pragma once
#include "base/owner.h"

#include <deque>
#include <map>
#include <set>

// For what nobody has asked for, the player pays nothing: what the game orders by itself, without a finger behind it,
// may give and not take. And what he has asked for takes only what he has read: the ingots that he has agreed to, of
// other money the sum, and of things their number and their name or picture. Else it is an error in the log.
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
    struct Order {
        bool hasFinger = true;
        std::optional<std::string> read = {};  // what stood there when he tapped; nothing for what a test has sent
        bool isYes = false;                    // to a question
    };
    // Answers that have come in a frame, and what he had before them.
    struct Answers {
        std::set<int32_t> ids;
        int frame = 0;
        Held before;
        std::string read;
        int orders = 0;
        bool isYes = false;

        void add(int32_t answer, const Order& order);
        bool areTold() const;
        std::string text() const;
    };

    bool hasFinger() const;
    void asked(int32_t answer);
    void comes(int32_t answer);
    void look();
    void compare();

    std::map<int32_t, std::deque<Order>> asked_;  // by the numbers of the answers
    std::optional<Order> answered_;               // whose answer is told now
    Answers unasked_, tapped_;
    bool isInFrame_ = false;
    int touched_ = -100;  // in frames of the game
    double paid_ = 0;     // of the ingots that he has agreed to
};

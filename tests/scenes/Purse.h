#pragma once
#include "base/owner.h"
#include "screens/alerts/Agreed.h"

#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>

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

    struct Seen {
        std::string text;
        std::string his;  // slots that show what he has: no price, but for what he has put there with his own hand and
                          // won't miss
        Agreed::Read agreed;

        std::string read() const { return text + agreed.asked; }
    };

private:
    struct Order {
        int32_t answer = 0;
        bool hasFinger = true;
        std::optional<Seen> read = {};  // when he tapped; nothing for what a test has sent
    };
    // The answer that was told last: what goes until the next one comes, or the frame ends, goes for it.
    struct Told {
        Order order;
        Held before;
        std::map<int32_t, int32_t> worn;  // kinds by their slots
        std::map<std::string, int32_t> stones;
    };

    bool hasFinger() const;
    void asked(int32_t answer);
    void comes(int32_t answer);
    void finish();
    void lookAt(const Told& told, const Held& now);
    void compare(const Told& told, const Held& now);
    static void compareStones(const Told& told);

    std::deque<Order> asked_;        // the connection answers in this order
    std::optional<Order> answered_;  // whose answer is told now
    std::optional<Told> told_;
    std::set<int32_t> chosen_;  // kinds of things that he has tapped
    std::string switchedOn_;    // what stood there when he ticked a box
    bool isInFrame_ = false;
    int touched_ = -100;  // in frames of the game
    double paid_ = 0;     // of the ingots that he has agreed to
};

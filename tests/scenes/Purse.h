#pragma once
#include "base/owner.h"
#include "screens/alerts/Agreed.h"

#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>

// Checks in all tests with the client that the player loses only what he has agreed to, and logs an error otherwise.
// The error fails the test.
//
// A command that the client sends without a tap of the player may take nothing from him. A command after a tap may take
// what the player could read before he tapped: the ingots that a question has named, the amount of other money, and of
// items their number and their name or picture.
class Purse : public Owner {
public:
    Purse();
    ~Purse() override;

    // Called before and after each frame of the client. Commands that are sent outside a frame come from the test
    // itself and aren't checked.
    void frameBegins();
    void frameEnds();
    // Called for each tap of the player.
    void noteTap();
    // Called when the client has ended.
    void forget();

    using Held = std::map<int32_t, int64_t>;  // the number of items by their ids, and the amounts of money
    // All items and money that the player has at present.
    static Held held();

    // The texts that the player could read at the moment of a tap.
    struct Seen {
        std::string text;  // the texts of the window, and the names of the items in its slots that are a price
        // The names of the other items in its slots. They show what the player has. An item of his own counts as a
        // price only if he has tapped it and it isn't valuable.
        std::string ownItems;
        Agreed::Read agreed;  // the questions that the player has answered with yes

        std::string read() const { return text + agreed.asked; }
    };

private:
    // A command that the client has sent.
    struct Order {
        int32_t answer = 0;             // the id of the server's answer
        bool isFromTap = true;          // whether the player has tapped for it
        std::optional<Seen> read = {};  // empty for a command that the test has sent itself
    };
    // The latest answer of the server, and what the player had before it. The loss until the next answer or the end of
    // the frame is the price of this answer's order.
    struct LastAnswer {
        Order order;
        Held before;
        std::map<int32_t, int32_t> worn;        // the ids of worn items by their slots
        std::map<std::string, int32_t> stones;  // see stonesByEntries()
    };

    // Whether the player's tap is the reason for what the client does at present.
    bool isFromTap() const;
    void noteCommand(int32_t answer);
    void noteAnswer(int32_t answer);
    void checkLoss();
    void checkWithoutTap(const LastAnswer& last, const Held& now);
    void checkWithTap(const LastAnswer& last, const Held& now);
    static void checkUse(const LastAnswer& last, const Held& now);
    static void checkStones(const LastAnswer& last);

    std::deque<Order> unanswered_;   // unanswered commands. The server answers in this order
    std::optional<Order> answered_;  // the command whose answer the client handles at present
    std::optional<LastAnswer> lastAnswer_;
    std::set<int32_t> tappedItems_;  // the ids of the items that the player has tapped
    std::string tickedTexts_;        // the texts that the player could read when he ticked checkboxes
    bool isInFrame_ = false;
    int lastTap_ = -100;     // the frame of the last tap
    double paidIngots_ = 0;  // the part of the ingots in Agreed::ingots that the player has paid already
};

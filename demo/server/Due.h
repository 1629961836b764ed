#pragma once
#include "base/Rows.h"
#include "gamedata/ItemCount.h"
#include "Role.h"

namespace demo {

// A reward that the player has earned but not claimed yet. If he can't claim it any more, because the day or the
// activity is over, he gets it by mail.
struct Due {
    std::string source;  // the key of the feature in OnDue
    // The number of the reward, and the day or week for which it is, or noPeriod.
    int32_t row = 0, period = 0;
    std::string title;  // the title of the letter
    std::vector<ItemCount> items;
};

constexpr int32_t noPeriod = 0;  // for rewards that can be claimed only once, and not again each day or week

// Collects the claimable rewards of the feature `source`.
class DueList {
public:
    Due& add(int32_t row, int32_t period, const std::vector<ItemCount>& items);
    Due& add(int32_t row, int32_t period, const Value& items, const Value& counts);

    std::string source;
    std::vector<Due> all;
};

// A feature whose rewards can expire registers these functions.
struct DueRules {
    // Adds all rewards that the player could claim now without paying. It must not change anything. The code that books
    // a claimed reward runs inside takeDue().
    void (*list)(const Role& role, DueList& due) = nullptr;
    // Books a reward that was sent by mail, if the player could otherwise claim it again.
    void (*sent)(Role& role, const Due& due) = nullptr;
    // Is called before `list`. Resets what is counted by days or weeks.
    void (*begin)(Role& role) = nullptr;
};
struct OnDue : Rows<OnDue, std::string, DueRules> {
    using Rows::Rows;
};

// Stores the list of all claimable rewards. Rewards of the previous list that can't be claimed any more are sent by
// mail.
void noteDue(Role& role);
void renewDue(Role& role);  // only stores the list, and sends nothing
// Adds the claimable rewards of one feature to the stored list. For a player who isn't in the game noteDue() can't be
// used, because it would also reset his daily counters.
void noteWon(Role& role, const std::string& source);
// Runs `book`, which books claimed rewards. Rewards that disappear from the list because of this aren't sent by mail,
// since the player gets them at once.
template <class Book> void takeDue(Role& role, Book book) {
    noteDue(role);
    book();
    renewDue(role);
}

}  // namespace demo

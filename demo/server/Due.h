#pragma once
#include "base/Rows.h"
#include "gamedata/ItemCount.h"
#include "Role.h"

namespace demo {

// A reward that somebody has earned and not taken yet. It is his, also when its day, his level or its activity is over:
// then it comes by letter.
struct Due {
    std::string source;           // its row in OnDue
    int32_t row = 0, period = 0;  // which one, and of which day or week when it comes again
    std::string title;            // of the letter
    std::vector<ItemCount> items;
};

class DueList {
public:
    Due& add(int32_t row, int32_t period, const std::vector<ItemCount>& items);
    Due& add(int32_t row, int32_t period, const Value& items, const Value& counts);

    std::string source;
    std::vector<Due> all;
};

// Whoever gives rewards that can pass lists here what could be taken now and costs nothing. It only looks: whoever
// takes one holds what he books it in meanwhile.
struct DueRules {
    void (*list)(const Role& role, DueList& due) = nullptr;
    void (*sent)(Role& role, const Due& due) = nullptr;  // where it could become due once more
    void (*begin)(Role& role) = nullptr;                 // where what he has done passes with a day or a week
};
struct OnDue : Rows<OnDue, std::string, DueRules> {
    using Rows::Rows;
};

// Notes what is due now, and sends what was due before and is no more.
void noteDue(Role& role);
void renewDue(Role& role);  // only notes it
// Notes what this row lists from now on, also for who is away: to look at the others would count the day for him.
void noteWon(Role& role, const std::string& source);
// Around what books that he has one of them: he gets it otherwise.
template <class Book> void takeDue(Role& role, Book book) {
    noteDue(role);
    book();
    renewDue(role);
}

}  // namespace demo

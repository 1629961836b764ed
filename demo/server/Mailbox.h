#pragma once
#include "features/social/mail/messages.h"
#include "gamedata/ItemRecord.h"
#include "Role.h"

namespace demo {

// The letters of a character. This sends him one with 50 ingots:
//   role.get<Mailbox>().send({.title = "...", .text = "...", .items = {{1, 50}}});
class Mailbox {
public:
    static constexpr const char* saved = "mail";
    explicit Mailbox(Role& role);
    template <class S> void body(S& s) { s(letters, lastId_); }

    struct Letter {
        int32_t id = 0, time = 0, state = MailSummary::Unread;
        std::string sender = "系统", title, text;
        std::vector<ItemCount> items;    // new items and money. The ids 1 to 3 are ingots, bound ingots and coins
        std::vector<ItemRecord> things;  // items that keep their improvements
    };
    void send(Letter letter);
    // Sends a letter with a reward from two columns of a table: the ids of the items, and how many there are of each.
    void reward(const std::string& title, const std::string& text, const Value& items, const Value& counts);
    // Sends an item for which the bag had no room. All items that come at the same moment are in one letter.
    void keep(const ItemRecord& item);

    std::vector<Letter> letters;

private:
    Role& role_;
    int32_t lastId_ = 0;
};

}  // namespace demo

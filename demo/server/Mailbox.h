#pragma once
#include "features/social/mail/messages.h"
#include "gamedata/ItemRecord.h"
#include "Role.h"

namespace demo {

// The letters of a character: role.get<Mailbox>().send({.title = "...", .text = "...", .items = {{1, 50}}}).
class Mailbox {
public:
    static constexpr const char* saved = "mail";
    explicit Mailbox(Role& role);
    template <class S> void body(S& s) { s(letters, lastId_); }

    struct Letter {
        int32_t id = 0, time = 0, state = MailSummary::Unread;
        std::string sender = "系统", title, text;
        std::vector<ItemCount> items;    // 1 to 3 are ingots, bound and free coins
        std::vector<ItemRecord> things;  // that keep what was put into them
    };
    void send(Letter letter);
    // With a reward as tables have it.
    void reward(const std::string& title, const std::string& text, const Value& items, const Value& counts);
    // What his bag had no room for. All that comes at one moment lies in one letter.
    void keep(const ItemRecord& item);

    std::vector<Letter> letters;

private:
    Role& role_;
    int32_t lastId_ = 0;
};

}  // namespace demo

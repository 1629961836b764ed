#pragma once
#include "gamedata/ItemCount.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

inline constexpr Command<> listMails{101201}, claimAllMails{101204};
inline constexpr Command<int32_t> readMail{101202}, claimMail{101206};
inline constexpr Command<int32_t> deleteMail{101208};  // 0: all that hold nothing any more

struct MailSummary {  // 501201
    enum State { Unread, Read, Kept, Claimed };
    int32_t id = 0, time = 0;
    int32_t isRead = 0;      // a State
    int32_t isHaveItem = 0;  // 0: nothing is attached
    std::string senderName, EmailTitle;
};
// Of what was claimed some servers still say that it is attached.
inline bool holdsItems(const MailSummary& mail) { return mail.isHaveItem && mail.isRead != MailSummary::Claimed; }
struct Mail {  // 501202
    int32_t id = 0;
    std::string senderName, EmailTitle, content;  // markup
    int32_t yb = 0, bdGold = 0, gold = 0;         // ingots, bound and free coins
    std::vector<ItemCount> items;
};

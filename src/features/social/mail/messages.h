#pragma once
#include "gamedata/ItemCount.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

struct MailSummary {
    enum State { Unread, Read, Kept, Claimed };
    int32_t id = 0, time = 0;
    int32_t isRead = 0;      // a State
    int32_t isHaveItem = 0;  // 0: nothing is attached
    std::string senderName, EmailTitle;
};
inline constexpr Command<std::vector<MailSummary>()> listMails{101201};
// Of what was claimed some servers still say that it is attached.
inline bool holdsItems(const MailSummary& mail) { return mail.isHaveItem && mail.isRead != MailSummary::Claimed; }

struct Mail {
    int32_t id = 0;
    std::string senderName, EmailTitle, content;  // markup
    int32_t yb = 0, bdGold = 0, gold = 0;         // ingots, bound and free coins
    std::vector<ItemCount> items;
};
inline constexpr Command<Mail(int32_t id)> readMail{101202};
inline constexpr Command<void(int32_t id)> claimMail{101206};
inline constexpr Command<void()> claimAllMails{101204};
// Deletes one letter, or with 0 all that hold nothing any more. The answer names the deleted ones.
inline constexpr Command<std::vector<int32_t>(int32_t id)> deleteMail{101208};
inline constexpr Push<void()> newMail{800501};

#pragma once
#include "gamedata/ItemCount.h"
#include "net/Message.h"

#include <cstdint>
#include <string>
#include <vector>

// A letter in the list of letters, without its text.
struct MailSummary {
    enum State { Unread, Read, Kept, Claimed };  // Claimed: the player has taken the attached items
    int32_t id = 0, time = 0;
    int32_t isRead = 0;      // a State
    int32_t isHaveItem = 0;  // 0: nothing is attached
    std::string senderName, EmailTitle;
};
inline constexpr Command<std::vector<MailSummary>()> listMails{101201};
// Whether the player can still take items out of the letter. `isHaveItem` isn't enough, because some servers leave it
// set after the player has taken them.
inline bool holdsItems(const MailSummary& mail) { return mail.isHaveItem && mail.isRead != MailSummary::Claimed; }

struct Mail {
    int32_t id = 0;
    std::string senderName, EmailTitle, content;  // the text is markup
    int32_t yb = 0, bdGold = 0, gold = 0;         // the attached ingots, bound coins and coins
    std::vector<ItemCount> items;
};
inline constexpr Command<Mail(int32_t id)> readMail{101202};
inline constexpr Command<void(int32_t id)> claimMail{101206};
inline constexpr Command<void()> claimAllMails{101204};
// Deletes a letter. With the id 0 it deletes all letters without items. The answer contains the ids of the deleted
// letters.
inline constexpr Command<std::vector<int32_t>(int32_t id)> deleteMail{101208};
inline constexpr Push<void()> newMail{800501};  // a letter has arrived

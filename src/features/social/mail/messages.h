#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct MailSummary {  // 501201
    enum State { Unread, Read, Kept, Claimed };
    int32_t id, time;
    int32_t isRead;      // a State
    int32_t isHaveItem;  // 0: nothing is attached
    std::string senderName, EmailTitle;
};
struct MailItem {
    int32_t cid, count;
};
struct Mail {  // 501202
    int32_t id;
    std::string senderName, EmailTitle, content;  // markup
    int32_t yb, bdGold, gold;                     // ingots, bound and free coins
    std::vector<MailItem> items;
};

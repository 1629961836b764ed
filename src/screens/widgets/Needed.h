#pragma once
#include "base/value.h"

class UILabel;

// The items that an upgrade uses up, read from its row in a table. The columns are "sub_item" and "sub_num", or
// "item_id" and "item_num".
struct Needed {
    int32_t cid, count;
    bool isKnown;  // the table has this row

    explicit Needed(const Value& row);
    int64_t held() const;  // how many the player has
    bool isThere() const { return isKnown && held() >= count; }
    std::string name() const;
    bool show(UILabel& label) const;
};

// Writes how many items the player has and needs, such as "3/5". The text is green if he has enough, and red if not.
// Returns whether he has enough.
bool showShare(UILabel& label, int64_t have, int64_t need);

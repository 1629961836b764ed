#pragma once
#include "base/value.h"

class UILabel;

// What a step takes out of the bag, as its row in a table says: so many of an item. The columns are "sub_item" and
// "sub_num", or "item_id" and "item_num".
struct Needed {
    int32_t cid, count;
    bool isKnown;  // there is such a step

    explicit Needed(const Value& row);
    int64_t held() const;
    bool isThere() const { return isKnown && held() >= count; }
    std::string name() const;
    bool show(UILabel& label) const;
};

// How much there is of what it takes: "3/5", in green or in red. The answer is whether that is enough.
bool showShare(UILabel& label, int64_t have, int64_t need);

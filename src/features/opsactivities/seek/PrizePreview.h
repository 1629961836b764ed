#pragma once
#include "base/value.h"
#include "screens/widgets/TapAway.h"
#include "xunzhaoyulanUI.h"

// What can be won, over the page on which it is: "award_item" and "award_num" of a row. The big ones are marked.
class ActivityType23YuLanView : public TapAway<xunzhaoyulanUI> {
public:
    // Of a board, whose "big_item" they are.
    void SetDatas(const Value& board);
    // Of several rows together. What is in "show_item" is big, and stands first.
    void setType23Data(const Value& rows);
};

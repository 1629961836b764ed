#pragma once
#include "base/value.h"
#include "screens/widgets/TapAway.h"
#include "xunzhaoyulanUI.h"

// A window with all prizes of a draw, which opens over its page. The prizes are in the columns "award_item" and
// "award_num" of a table. Grand prizes are marked.
class ActivityType23YuLanView : public TapAway<xunzhaoyulanUI> {
public:
    // Shows the prizes of a board. Its grand prizes are in the column "big_item".
    void SetDatas(const Value& board);
    // Shows the prizes of several rows together. The grand prizes are in "show_item", and are shown first.
    void setType23Data(const Value& rows);
};

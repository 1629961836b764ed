#pragma once
#include "shouchong_tipsUI.h"

class Value;

// The reminder of the gift for the first recharge (首充). It appears below the button of this gift when the player
// reaches certain levels. If he closes it, it comes back at the next of these levels.
class XinShouChongTips : public shouchong_tipsUI {
public:
    XinShouChongTips();

    // Shows or hides the reminder. `levels` are those at which it appears. `button` is null while the button isn't
    // visible.
    void place(UIBase3D* button, const Value& levels);
    void close_Click() {
        isOpen = false;
        removeSelf();
    }
    void openClicUI();    // opens the window of the first recharge
    bool isOpen = false;  // the player hasn't closed it yet

private:
    int32_t level_ = 0;  // the last level at which it has appeared
};

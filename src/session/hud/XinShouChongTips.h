#pragma once
#include "shouchong_tipsUI.h"

class Value;

// Reminds of the first recharge under its button, at some levels. Once closed it stays away until the next of them.
class XinShouChongTips : public shouchong_tipsUI {
public:
    XinShouChongTips();

    // The levels are those of the button's row. Without a button that one sees there is no tip either.
    void place(UIBase3D* button, const Value& levels);
    void close_Click() {
        isOpen = false;
        removeSelf();
    }
    void openClicUI();  // what it reminds of
    bool isOpen = false;

private:
    int32_t level_ = 0;  // for which it has come
};

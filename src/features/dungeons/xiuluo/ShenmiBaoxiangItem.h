#pragma once
#include "baoxiang_listUI.h"

// One of the prizes of a chest, and whether it was drawn already.
struct ShenmiBaoxiangItem : baoxiang_listUI {
    bool isDinance() const { return ylq.visible(); }
    void setItem(int32_t cid, int32_t count) {
        yuan.show(cid, count);
        yuan.gray(false);
        ylq.visible(false);
    }
    void receiveAward(bool isTaken = true) {
        yuan.gray(isTaken);
        ylq.visible(isTaken);
    }
};

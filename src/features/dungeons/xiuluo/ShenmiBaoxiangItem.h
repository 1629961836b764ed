#pragma once
#include "baoxiang_listUI.h"

// A prize of a treasure chest. It is drawn grey when the player has drawn it already.
struct ShenmiBaoxiangItem : baoxiang_listUI {
    bool isDinance() const { return takenImage.visible(); }  // whether the prize was drawn
    void setItem(int32_t cid, int32_t count) {
        itemSlot.show(cid, count);
        receiveAward(false);
    }
    void receiveAward(bool isTaken = true) {
        itemSlot.gray(isTaken);
        takenImage.visible(isTaken);
    }
};

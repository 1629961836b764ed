#pragma once
#include "net/BaseControl.h"
#include "script/session.h"

class View;

// Who buys something to use it at once names its kind here, before he buys. Nothing of ours does.
struct BoughtToUse : BaseControl {
    BoughtToUse();
    int32_t isBuyCId() const { return wanted_; }
    // It is forgotten when the purchase has failed, or he has closed the window or the question in which he could buy.
    void isBuyCId(int32_t cid);

private:
    void noteShop();
    void watchShop();
    void forget() { wanted_ = 0; }
    void use();

    std::weak_ptr<View> shop_;
    int32_t wanted_ = 0;
    int32_t came_ = 0;  // it is used as soon as it may
};

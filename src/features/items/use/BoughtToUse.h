#pragma once
#include "net/BaseControl.h"
#include "script/session.h"

// Who buys something to use it at once names its kind here, before he buys. Nothing of ours does.
struct BoughtToUse : BaseControl {
    int32_t isBuyCId = 0;  // forgotten when the purchase has failed, or he has declined it

    BoughtToUse();

private:
    void forget() { isBuyCId = 0; }
    void use();

    size_t open_ = 0;   // windows and questions
    int32_t came_ = 0;  // it is used as soon as it may
};

#pragma once
#include "net/BaseControl.h"
#include "script/session.h"

// Who buys something to use it at once names its kind here, before he buys. Nothing of ours does.
struct BoughtToUse : BaseControl {
    int32_t isBuyCId = 0;  // forgotten when the purchase has failed

    BoughtToUse();

private:
    void came(int32_t cid);
};

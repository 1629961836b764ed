#pragma once
#include "migong_listUI.h"

// A step on the path of prizes.
class XinMigongChouListItiem1 : public migong_listUI {
public:
    // `state` is the XinHuoDong::State of the prize.
    void setData(const Value& row, int32_t state);
};

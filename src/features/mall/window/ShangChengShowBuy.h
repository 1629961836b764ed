#pragma once
#include "features/mall/window/ShopCounter.h"
#include "shangcheng_youUI.h"

// The offer that the player looks at, beside the shelf, and a button to buy it.
class ShangChengShowBuy : public shangcheng_youUI {
public:
    static constexpr int32_t leaves = 8;  // the kind of offers that aren't shown any more when all are sold

    ShangChengShowBuy();
    void setShowVo(const ShopVo& offer);
    void cleartLab();
    void showMoney();
    void MaxClicks() { counter_.MaxClicks(); }

private:
    int64_t held() const;

    ShopVo shown_;
    ShopCounter counter_{btn_jia, btn_jian, btn_zuidashuliang, lab_bangding, lab_xh};
};

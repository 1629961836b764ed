#pragma once
#include "features/mall/window/ShopCounter.h"
#include "shangcheng_youUI.h"

// Shows the chosen offer beside the list of the mall: its description, the number to buy, and the button.
class ShangChengShowBuy : public shangcheng_youUI {
public:
    // The value of ShopVo::time for offers that disappear from the mall when they are sold out.
    static constexpr int32_t leavesWhenSoldOut = 8;

    ShangChengShowBuy();
    void setShowVo(const ShopVo& offer);
    void cleartLab();
    void showMoney();
    void MaxClicks() { counter_.MaxClicks(); }

private:
    int64_t held() const;

    ShopVo shown_;
    ShopCounter counter_{moreButton, lessButton, mostButton, countInput, totalLabel};
};

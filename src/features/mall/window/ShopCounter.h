#pragma once
#include "base/order.h"
#include "gamedata/ShopVo.h"
#include "screens/widgets/ShopNumControl.h"

#include <optional>

class UILabel;

// How many of an offer are bought, and for how much: between one and what is left, and what the player can pay.
class ShopCounter : public Owner {
public:
    ShopCounter(UIButton& more, UIButton& less, UIButton& all, Label& number, UILabel& total);

    // Without an order for another shop the mall sells it. How many he wants stays while it is the same.
    void show(const ShopVo& offer, CountOrder shop = {});
    void clear() { offer_.reset(); }
    void MaxClicks() { count_.setNum(count_.MaxNum); }
    // Asks whether it may cost that much, then buys.
    void buy();

private:
    void limit();
    void showTotal();

    UILabel& total_;
    ShopNumControl count_;
    std::optional<ShopVo> offer_;
    CountOrder shop_;
};

#pragma once
#include "base/order.h"
#include "gamedata/ShopVo.h"
#include "screens/widgets/ShopNumControl.h"

#include <optional>

class UILabel;

// The controls with which the player chooses how many items of an offer he buys, and sees the total price. He can't
// choose more than the shop has left, or more than he can pay.
class ShopCounter : public Owner {
public:
    ShopCounter(UIButton& more, UIButton& less, UIButton& most, Label& number, UILabel& total);

    // Sets the offer. If it is the same one as before, the chosen number stays. `shop` is called with the number when
    // the player buys; without it the mall sells the item.
    void show(const ShopVo& offer, CountOrder shop = {});
    void clear() { offer_.reset(); }
    void MaxClicks() { count_.setNum(count_.MaxNum); }
    // Asks the player whether he wants to pay the price, and then buys the items.
    void buy();

private:
    void limit();
    void showTotal();

    UILabel& total_;
    ShopNumControl count_;
    std::optional<ShopVo> offer_;
    CountOrder shop_;
};

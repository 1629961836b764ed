#pragma once
#include "base/order.h"
#include "piliangsyUI.h"
#include "screens/widgets/ShopNumControl.h"

// The window in which the player chooses how many items of a stack he uses, or how many items he synthesizes. `ok` is
// called with the number, and `count` is the highest one.
class PiLiangUserAlert : public piliangsyUI {
public:
    PiLiangUserAlert();
    using PriceOf = Finished<std::string, int32_t>;
    void showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count);  // for using items
    // For synthesizing items. `price` returns the price of a number of items as a text.
    void showPane(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count, PriceOf price);

private:
    void show(CountOrder ok, const std::shared_ptr<const DragVO>& item, int count);
    std::string price() const;

    ShopNumControl count_{moreButton, lessButton, countInput, then([this] { priceLabel.text(price()); })};
    CountOrder ok_;
    PriceOf price_;
};

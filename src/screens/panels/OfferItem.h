#pragma once
#include "base/order.h"
#include "hefu_5listUI.h"

// A row of a list: something that is cheaper for a while, so many times.
class OfferItem : public hefu_5listUI {
public:
    OfferItem() { click(but_goumai, &OfferItem::buy); }

protected:
    struct Offer {
        int32_t cid = 0, count = 0, price = 0, before = 0;  // in ingots, now and usually
        int32_t left = 0;
        int32_t discount = 0;  // tenths of the price that are left; none is shown for 0
        Order order{};
        bool takesVouchers = false;
    };
    void showOffer(const Offer& offer);

private:
    void buy();

    Offer offer_;
};

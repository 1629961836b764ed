#pragma once
#include "hefu_5listUI.h"
#include "screens/alerts/alerts.h"

// A row of a list: something that is cheaper for a while, so many times.
class OfferItem : public hefu_5listUI {
public:
    OfferItem() {
        click(but_goumai, [this] { MessageAlert(buying_, {.cancel = true}); });
    }

protected:
    struct Offer {
        int32_t cid = 0, count = 0, price = 0, before = 0;  // in ingots, now and usually
        int32_t left = 0;
        int32_t discount = 0;  // tenths of the price that are left; none is shown for 0
        Rule buying = {};
    };
    void showOffer(const Offer& offer);

private:
    Rule buying_;
};

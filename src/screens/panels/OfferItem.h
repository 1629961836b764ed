#pragma once
#include "hefu_5listUI.h"
#include "screens/alerts/alerts.h"

// A row of a list with an item that is sold at a lower price for some time, and only in a limited number.
class OfferItem : public hefu_5listUI {
public:
    OfferItem() {
        click(buyButton, [this] { MessageAlert(buying_, {.cancel = true}); });
    }

protected:
    struct Offer {
        int32_t cid = 0, count = 0;
        int32_t price = 0, before = 0;  // the present and the usual price, in ingots
        int32_t left = 0;
        int32_t discount = 0;  // the present price in tenths of the usual one; 0 hides the sign
        Rule buying = {};
    };
    void showOffer(const Offer& offer);

private:
    Rule buying_;
};

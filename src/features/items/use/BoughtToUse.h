#pragma once
#include "net/BaseControl.h"
#include "script/session.h"

class View;

// Uses an item as soon as the player has bought it. Only scripts need this: before they open a shop, they pass the kind
// of the item to isBuyCId().
struct BoughtToUse : BaseControl {
    BoughtToUse();
    int32_t isBuyCId() const { return awaited_; }
    // Sets the kind of the item that will be used after the purchase; 0 for none. This is forgotten when the purchase
    // has failed, or when the player has closed the shop.
    void isBuyCId(int32_t cid);

private:
    void noteShop();
    void watchShop();
    void forget() { awaited_ = 0; }
    void use();

    std::weak_ptr<View> shop_;  // the window in which the player can buy the item
    int32_t awaited_ = 0;       // the kind of the item that he will buy; 0 for none
    int32_t bought_ = 0;        // the kind of the bought item, until it is used
};

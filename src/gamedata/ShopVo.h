#pragma once
#include "base/value.h"
#include "gamedata/Definitions.h"

// An offer in a shop.
struct ShopVo {
    std::string name() const { return table("item")[cid].s("name"); }
    std::pair<int32_t, int32_t> key() const { return {cid, MoneyType}; }

    int32_t cid = 0;                      // the item
    int32_t id = 0, index = 0, type = 0;  // where it is in the shop: `type` is the page
    int32_t npcType = 0, npcid = 0;       // the seller
    int32_t money = 0, MoneyType = 0;     // the price and its currency
    int32_t conts = 1, showConts = 1;     // how many the player buys
    int32_t cnt = -1, week = 0;           // how many he can still buy, and how many in all; -1 for any number
    int32_t vip = 0, time = 0;            // the privilege to buy it, and in which way its number is limited
    int32_t xsli = 0, is_visible = 1;     // 1 for one of the changing offers, see Mall
    bool isWingUpLvl = false;             // the player buys it to improve his wings
    Value statr;                          // the days of the year on which it is offered; empty for all
};

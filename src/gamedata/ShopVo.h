#pragma once
#include "base/value.h"
#include "gamedata/Definitions.h"

// What a shop sells.
struct ShopVo {
    std::string name() const { return table("item")[cid].s("name"); }
    std::pair<int32_t, int32_t> key() const { return {cid, MoneyType}; }

    int32_t cid = 0;                                              // the item
    int32_t id = 0, index = 0, type = 0, npcType = 0, npcid = 0;  // where it stands, and who sells it
    int32_t money = 0, MoneyType = 0;                             // price
    int32_t conts = 1, showConts = 1;                             // how many
    int32_t cnt = -1, week = 0;                                   // how many are left, of how many; -1 without end
    int32_t vip = 0, time = 0, xsli = 0, is_visible = 1;
    bool isWingUpLvl = false;  // it is bought to raise the wings
    Value statr;
};

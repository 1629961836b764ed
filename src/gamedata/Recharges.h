#pragma once
#include "gamedata/XinHuoDongGanS.h"

// Rewards for ingots that the player buys, and funds that he puts them into: how the rows of these activities belong
// together, and whether something of them waits for him.
struct Recharges {
    using All = XinHuoDongGanS;

    // Each day has its own rewards; their states are counted from the day's first.
    static All::Rows dayRows();
    static int32_t getCzLength();  // days that there are rewards for
    static bool meiczBoo();        // one can be taken
    static bool dayChongZhi();     // some are left

    enum First { None, Due, Over };
    static First shouchon();  // of the first recharge

    // Consecutive recharging has tracks, from 0: one for each number of days.
    static All::Rows getLianxuCZArr(int32_t track, int32_t id);
    static int32_t daysOf(int32_t track, int32_t id);  // on which the player has recharged for it

    // A fund has two lines. The state of a line's first row tells how far it is: 2 when it was just bought.
    static All::Rows getLicaiTouData(int32_t line);
    static bool isBought(int32_t line);
    static bool isLineDue(int32_t line);
    static bool czConShow() { return isBought(0) && isBought(1); }
    static bool LicaiTouBoo() { return isLineDue(0) || isLineDue(1); }
};

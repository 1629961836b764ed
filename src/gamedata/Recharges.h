#pragma once
#include "gamedata/XinHuoDongGanS.h"

// Rewards for ingots that the player buys, and funds that he puts them into: how the rows of these activities belong
// together, and whether something of them waits for him.
struct Recharges {
    using All = XinHuoDongGanS;

    // Each day has its own rewards; their states are counted from the day's first.
    static All::Rows dayRows();
    // Of the account's total: who has bought less sees the hidden ones one after the other.
    static int32_t hidesBelow();
    static int32_t getCzLength();  // days that there are rewards for
    static bool meiczBoo();        // one can be taken
    static bool dayChongZhi();     // some are left; for scripts

    enum First { None, Due, Over };
    static First shouchon();  // of the first recharge

    // Consecutive recharging has tracks, from 0: one for each number of days.
    static All::Rows getLianxuCZArr(int32_t track, int32_t id);
    static int32_t daysOf(int32_t track, int32_t id);  // on which the player has recharged for it

    // Cards pay something on each of their days, which are their rows. On the first one it comes with the card.
    enum Card : int32_t { Weekly, Monthly };
    static constexpr Card cards[] = {Weekly, Monthly};
    static All::Rows getLicaiTouData(Card card);
    static int32_t dayOf(Card card);  // from 1; 0 without the card
    static bool isCardDue(Card card);
    static bool LicaiTouBoo() { return isCardDue(Weekly) || isCardDue(Monthly); }

    // The growth fund has tiers, from 1. Each is bought by itself, for some time after the opening, and then pays day
    // by day. Its first row is what the purchase brings at once.
    static constexpr int32_t tzYueKa[] = {1, 2};
    static All::Rows getTzDates(int32_t tier);
    static bool istouziBoo(int32_t tier);  // it was bought
    static int64_t timeToInvest();         // seconds; 0 when nothing is left to buy
    static bool tzYueKaBoo();              // something can be bought or taken
    static bool tzYueKaOverBoo();          // there is nothing left
};

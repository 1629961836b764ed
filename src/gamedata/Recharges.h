#pragma once
#include "gamedata/XinHuoDongGanS.h"

// The activities in which the player gets rewards for buying ingots for real money ("recharging"). For each activity
// there are functions that return its rows of the tables, and others that tell whether a reward is waiting for the
// player.
struct Recharges {
    using All = XinHuoDongGanS;

    // Rewards for the ingots that the player buys within a day. dayRows() returns those of today.
    static All::Rows dayRows();
    // For some daily rewards the window shows the next one only after the player has bought enough ingots for the one
    // before it. A player who has bought at least this number of ingots in all sees all rewards at once.
    static int32_t hidesBelow();
    static int32_t getCzLength();  // for how many days there are different rewards
    static bool meiczBoo();        // the player can take one now
    static bool dayChongZhi();     // he hasn't taken all of today's rewards yet. For scripts

    // The rewards for buying ingots for the first time: none can be taken yet, one can be taken, all are taken.
    enum First { None, Due, Over };
    static First shouchon();

    // Rewards for buying ingots on several days. There are three series of rewards, the tracks 0 to 2, and each needs
    // another number of ingots per day. `id` is the activity. Returns the rewards of a track, sorted by the number of
    // days.
    static All::Rows getLianxuCZArr(int32_t track, int32_t id);
    static int32_t daysOf(int32_t track, int32_t id);  // on how many days the player has bought enough for the track

    // Cards that the player buys, and that give him a reward on each day of a week or a month. There is a row for each
    // day. The first reward comes with the card.
    enum Card : int32_t { Weekly, Monthly };
    static constexpr Card cards[] = {Weekly, Monthly};
    static All::Rows getLicaiTouData(Card card);
    static int32_t dayOf(Card card);   // which day of the card today is, from 1; 0 if the player doesn't have it
    static bool isCardDue(Card card);  // today's reward can be taken
    static bool LicaiTouBoo() { return isCardDue(Weekly) || isCardDue(Monthly); }

    // The growth fund, which the player can buy in the first days of the server. It has two tiers, and each one gives
    // rewards day by day. The first row of a tier is the reward that comes at once with the purchase.
    static constexpr int32_t tzYueKa[] = {1, 2};
    static All::Rows getTzDates(int32_t tier);
    static bool istouziBoo(int32_t tier);  // the player has bought the tier
    static int64_t timeToInvest();  // the seconds for which a tier can still be bought; 0 if he has both or it is over
    static bool tzYueKaBoo();       // a tier can be bought, or a reward can be taken
    static bool tzYueKaOverBoo();   // nothing can be bought any more, and all rewards are taken
};

#pragma once
#include "gamedata/XinHuoDongGanS.h"

#include <optional>

// Activities in which the player can buy or win items: which rows of the table hold for him now, and whether he can
// take or buy something.
struct Offers {
    using All = XinHuoDongGanS;

    // Returns the daily offers that are sold today. They depend on how long the server has been open.
    static All::Rows getMeiridatas();
    // XianShiData() returns today's special offer, and dengjiGift() the gift for the player's present level. The result
    // is empty if there is none.
    static std::optional<All::Row> XianShiData();
    static std::optional<All::Row> dengjiGift();

    // Returns how often the player can still take a reward of the activity `id`. `row` is the row of the reward.
    static int32_t leftOf(int32_t id, const All::Row& row);

    // The wheels of fortune on which the player spends points.
    static constexpr int32_t ZhuanPanArrId[] = {All::ChongZhiZhuanId, All::XiaoHaoZhuanId, All::ChongZhiZhuanId2};
    // Returns the wheel that the window shows first: a running one with a waiting prize, or else one with prizes that
    // can still be won. 0 if no wheel is running.
    static int32_t runningWheel();
    static bool ZhuanPanOver();  // all prizes of all wheels are taken
    static bool ZhuanBooGan();   // a prize is waiting on one of them
    // The state of a wheel. Each prize can be won once, and each turn has its own price in points.
    struct Wheel {
        int32_t id = 0;
        int32_t points = 0;        // the player's points
        int32_t price = 0;         // the price of the next turn
        int32_t total = 0;         // the price of all turns together
        All::Row next;             // the row of the next turn
        int32_t due = 0;           // the row whose prize the player can take now
        std::vector<int32_t> won;  // the items that he has won
    };
    // Returns the state of the wheel with this id. Empty if it isn't running.
    static std::optional<Wheel> zhuanChangeData(int32_t id);

    // There is another wheel of fortune, with ingots as prizes. YBzhuanBoo() tells whether the player can turn it or
    // take a prize, and YBzhuanOver() whether the activity has ended.
    static bool YBzhuanBoo();
    static bool YBzhuanOver();
};

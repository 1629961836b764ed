#pragma once
#include "gamedata/XinHuoDongGanS.h"

#include <optional>

// Things that are sold or drawn for a time: which rows hold for the player now, and whether he can take or pay one.
struct Offers {
    using All = XinHuoDongGanS;

    // Of the daily offers: those of the server's day.
    static All::Rows getMeiridatas();
    // The row for the server's day and for the player's level; none when there is nothing for him.
    static std::optional<All::Row> XianShiData();
    static std::optional<All::Row> dengjiGift();

    // How many more of a row he may take; at least 0.
    static int32_t leftOf(int32_t id, const All::Row& row);

    static constexpr int32_t ZhuanPanArrId[] = {All::ChongZhiZhuanId, All::XiaoHaoZhuanId, All::ChongZhiZhuanId2};
    static int32_t runningWheel();  // at which he can do most; 0 when none runs
    static bool ZhuanPanOver();     // nothing of them is left
    static bool ZhuanBooGan();
    // Each prize of a wheel is won once. A turn takes the points that its next row names.
    struct Wheel {
        int32_t id = 0, points = 0, price = 0, total = 0;  // the last is for all turns
        All::Row next;
        int32_t due = 0;           // the row that it claims
        std::vector<int32_t> won;  // items
    };
    static std::optional<Wheel> zhuanChangeData(int32_t id);

    static bool YBzhuanBoo();  // of the wheel of ingots
    static bool YBzhuanOver();
};

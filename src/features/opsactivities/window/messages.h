#pragma once
#include "gamedata/ItemCount.h"
#include "net/Message.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

struct ActivityCost {
    int32_t cid = 0, count = 0, price = 0;
};

// One reward of an activity that the operator runs. What the numbers mean depends on the activity's type.
struct ActivityItemOV {
    std::vector<ItemCount> items;
    int32_t info1 = 0, info2 = 0, info3 = 0;  // what it takes
    int32_t actNum = 0, myNum = 0;            // how often it may be had, 0 without end, and how often it was
    int32_t myInfo1 = 0, myInfo2 = 0;         // how far the player is
    std::vector<ActivityCost> costs;
    std::vector<int32_t> bought;
    std::vector<ActivityCost> conditions;
};

struct ActivityVO {
    enum Type : int32_t {
        RechargeDays = 104,
        RechargePath,
        DailyRecharge,
        GiftPerRecharge,
        Outfits,
        RankByRecharge = 250,
        RankBySpending,
        GiftPerSpending = 303,
        Notice = 404,
        SpecialSkill = 409,
        Exchange = 501,
        Offers,
        MagicBox,
        Stars,
        Shop,
        Lottery,
        Words,
        DoubleBosses = 601,
        Hints = 701,
        FinalBoss = 703,
        LastHint = 799,
        Shares = 801,
        BossHunt,
        Digging,
        Tree,
        Goddess,
        Equipment,
        Rise,
        Seek,
        PlayerBoss,
        ServerBoss,
        Wheel,
        Grab,
        Smelting,
        Inheritance = 815
    };

    int32_t id = 0, awardTime = 0, overTime = 0;  // from and to, in seconds of the server
    std::string name, desc, info;                 // `info` is the text of its rows
    int32_t type = 0, index = 0, viewType = 0, award = 0;
    std::vector<ActivityItemOV> itemObjArr;

    static constexpr int32_t Festive = 7;  // a `viewType`: it stands in a window of its own
    bool isFestive() const { return viewType == Festive; }
    bool isEndless() const { return overTime == INT32_MAX; }
    bool isRanking() const { return type > 200 && type < 300; }
    bool hasOwnWindow() const { return type == Smelting || type == Inheritance; }
    bool isBoss() const { return type == FinalBoss || type == PlayerBoss || type == ServerBoss; }
    bool hasProgress() const { return type < Exchange; }
    bool isDraw() const { return type >= Stars && type <= Lottery; }
    template <class Stream> void body(Stream& s) {
        s(id, awardTime, overTime, name, desc, info, type, index, viewType, award);
        auto count = static_cast<int32_t>(itemObjArr.size());
        s(count);
        s.items(itemObjArr, count, [&](ActivityItemOV& row) {
            s(row.items, row.info1, row.info2, row.info3, row.actNum, row.myNum);
            if (hasProgress()) s(row.myInfo1, row.myInfo2);
            else if (s(row.costs); isDraw()) s(row.bought);
            else s(row.conditions);
        });
    }
};

struct ActivityVOList {
    std::string skins;  // of the button on the main screen, and of the window's title
    std::vector<ActivityVO> activities;

    template <class Stream> void body(Stream& s) {
        auto count = static_cast<int32_t>(activities.size());
        s(count, skins);
        s.items(activities, count, [&](ActivityVO& activity) { s(activity); });
    }
};

struct ActivityAward {
    int32_t id = 0, row = 0, count = 0;
};
inline constexpr Command<std::vector<ItemCount>(ActivityAward)> claimOperation{101814};

struct DrawnItem {
    int32_t id = 0, num = 0;
};
struct ActivityProgress {
    int32_t id = 0, first = 0, second = 0;
};
inline constexpr Push<void(ActivityProgress)> newOperationProgress{800214};

// What a shop or a board has from now on.
struct ActivityStock {
    struct Entry {
        int32_t cid = 0, count = 0, costCid = 0, costCount = 0;
    };
    int32_t id = 0, actNum = 0, myNum = 0;
    std::vector<Entry> entries;
};
inline constexpr Push<void(ActivityStock)> newOperationStock{800324};

inline constexpr Push<void(int32_t type)> operationsChanged{800911};

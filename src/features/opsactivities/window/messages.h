#pragma once
#include "gamedata/ItemCount.h"
#include "net/Message.h"

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

// An item that a reward costs, and how many of it. `price` is a further number that depends on the activity's type,
// such as the price before a discount.
struct ActivityCost {
    int32_t cid = 0, count = 0, price = 0;
};

// A reward, an offer or a board of prizes in an activity that the operator runs.
struct ActivityItemOV {
    std::vector<ItemCount> items;
    // The goals that the player has to reach, such as a level or a sum of ingots. Their meaning depends on the
    // activity's type.
    int32_t info1 = 0, info2 = 0, info3 = 0;
    int32_t actNum = 0;                // how often the reward can be claimed; 0 for any number of times
    int32_t myNum = 0;                 // how often the player has claimed it
    int32_t myInfo1 = 0, myInfo2 = 0;  // what the player has reached of `info1` and `info2`
    std::vector<ActivityCost> costs;
    std::vector<int32_t> bought;  // the items of a board or shop that the player has already got
    std::vector<ActivityCost> conditions;
};

// An activity that the operator runs.
struct ActivityVO {
    enum Type : int32_t {
        CountedGoals = 102,  // goals with `myInfo2` rewards each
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
        Hints = 701,  // the first of the types that only tell the player about something in another window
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

    int32_t id = 0;
    int32_t awardTime = 0, overTime = 0;  // the begin and the end, in seconds of the server's clock
    std::string name, desc;
    std::string info;  // a text for all rows, with places for their numbers; some types have other data here
    int32_t type = 0, index = 0, viewType = 0;
    int32_t award = 0;  // selects a row of the table "backstage_award_info" for some types
    std::vector<ActivityItemOV> itemObjArr;

    static constexpr int32_t Festive = 7;  // the `viewType` of activities in the window for festivals
    bool isFestive() const { return viewType == Festive; }
    bool isEndless() const { return overTime == INT32_MAX; }
    bool isRanking() const { return type > 200 && type < 300; }
    bool hasOwnWindow() const { return type == Smelting || type == Inheritance; }
    bool isBoss() const { return type == FinalBoss || type == PlayerBoss || type == ServerBoss; }
    bool isSale() const { return type >= Offers && type <= Shop; }  // the player pays for the items
    bool isHint() const { return type >= Hints && type <= LastHint; }
    bool hasProgress() const { return type < Exchange; }              // the server sends `myInfo1` and `myInfo2`
    bool isDraw() const { return type >= Stars && type <= Lottery; }  // the server sends what the player has got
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
    std::string skins;  // "button,title": the pictures of the button on the main screen and of the window's title
    std::vector<ActivityVO> activities;

    template <class Stream> void body(Stream& s) {
        auto count = static_cast<int32_t>(activities.size());
        s(count, skins);
        s.items(activities, count, [&](ActivityVO& activity) { s(activity); });
    }
};

// Claims a reward, or buys or draws an item. The row -1 pays for new prizes on a board or new goods in a shop. `count`
// is the number of gifts that are claimed together; 0 for rewards that can be claimed only once.
struct ActivityAward {
    int32_t id = 0, row = 0, count = 0;
};
// The answer has the items that a draw has brought.
inline constexpr Command<std::vector<ItemCount>(ActivityAward)> claimOperation{101814};

struct DrawnItem {
    int32_t id = 0, num = 0;
};
// New values for `myInfo1` and `myInfo2` in all rows of an activity.
struct ActivityProgress {
    int32_t id = 0, first = 0, second = 0;
};
inline constexpr Push<void(ActivityProgress)> newOperationProgress{800214};

// The new goods of a shop, or the new prizes of a board.
struct ActivityStock {
    struct Entry {
        int32_t cid = 0, count = 0, costCid = 0, costCount = 0;
    };
    int32_t id = 0, actNum = 0, myNum = 0;
    std::vector<Entry> entries;
};
inline constexpr Push<void(ActivityStock)> newOperationStock{800324};

// The player can claim something in an activity whose state isn't in the common list.
inline constexpr Push<void(int32_t type)> operationsChanged{800911};

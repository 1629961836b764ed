#pragma once
#include "base/lists.h"
#include "base/owner.h"
#include "base/Rows.h"
#include "base/value.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// The player's progress in an activity that is running now. The table "other_activity" has a row for each reward.
struct XinHuoDong {
    // A reward can't be taken yet, can be taken, or was taken.
    enum State { NotYet, Claimable, Taken };
    struct Row {
        int32_t index = 0, value = 0;
    };

    int32_t hdId = 0;        // the id of the activity
    std::vector<Row> anum;   // how often each reward was taken. The server doesn't send rows with the value 0
    std::vector<Row> state;  // the State of each reward

    int32_t countOf(int32_t row) const { return fieldOf(anum, row, &Row::index, &Row::value); }
    int32_t stateOf(int32_t row) const { return fieldOf(state, row, &Row::index, &Row::value); }
    template <class Stream> void body(Stream& s) { s(hdId, anum, state); }
};

// The activities that the operators turn on for some time: rewards for logging in, goals, offers and wheels of fortune.
// Each belongs to a group, and a window shows all activities of a group.
class XinHuoDongGanS : public Owner {
public:
    enum Id : int32_t {
        ShenZhuangId = 1001,
        denglujl,
        qiandaoId,
        zaixian,
        ziyuan,
        XinShouChongId = 1007,
        dayChongzhiId,
        ChongZhiZhuanId,
        qifuId,
        XiaoHaoZhuanId,
        lianzhi,
        MeiRiTehuiId,
        XianShiId,
        DengjiId,
        ChongZhiGiftId = 1019,
        ChongZhiQianDaoId,
        WenXinTishiId = 1111,
        bianQiangId = 1122,
        tehuiId = 2001,
        QuanBossId,
        DengLevelId,
        TolVekId = 2008,
        ZhengFuZhiLuId = 2010,
        ybZhuan,
        CaoZhiLiCai,
        ssBossId,
        YunGouHaoLiId,
        BossShouLieId,
        tzilc,
        ShiZhuanGouId,
        ZouMiGongId,
        leijiCZId,
        FuLiLibaoId,
        yxtouzi,
        shenqiZuLinId,
        shenZhuangId,
        shenqiZuLing2Id,
        expfaZhengId,
        kfJiziDuiId,
        ChengHaoId,
        tjhongb = 2029,
        QuanBossXiYouId = tjhongb,  // both activities have this id, but only one of them can be running
        ShenMiShangId,
        NVShenCiFuId = 2034,
        YAOQIANSHUId,
        TeJieDaMoId = 2040,
        BossShouLieId2,
        ChongZhiZhuanId2 = 2043,
        XingYunZPid,
        leijiCZId2,
        YiJieBaoId,
        tehuiId2,
        FuLiLibaoId2,
        MianFeiShiZhuangId = 2049,
        HuiShouId = 2050,
        tzYueKaId = 2099,
        kfJidou = 2101,
        hefuLjCz = 3001,
        HeFuTimeId,
        HeFuDengluId,
        HeFuDuiHuanId,
        hfJidou,
        TanBaoXinId = 3007,
        HfTolVekId
    };
    // The groups.
    enum Panel : int32_t {
        Welfare = 1,
        Opening,
        Merge,
        FirstRecharge,
        Training,
        BossFirstKill,
        Competition,
        IngotWheel,
        GrowthFund,
        AllBoss,
        Honour,
        Wheels = 14,
        Goddess = 16,
        Exclusive,
        Sponsor = 20
    };
    // Whether an activity counts its days, and from when.
    enum TimeType : int32_t { Always, SinceOpening, SinceMerge };
    // The keys of `teshu`, which contains further numbers from the server for some activities.
    enum Special : int32_t {
        MakeUps,
        SignInDay,
        OnlineSeconds,
        IngotPool,
        RechargedToday,
        RechargeDays,  // on how many days the player has bought ingots, with two digits for each track (see Recharges)
        RechargedSinceMerge,  // how many ingots he has bought since the merge
        SignInCycle = 8,
        TrainingStart,
        TrainingPool,
        PacketsOpened,
        TreasureHunts = 13,
        GoalValue2038,
        MergeNumber,
        WheelPoints = 17,
        ConsumptionPoints,
        GoalValueDaily = 20,
        GoalValue2037,
        RechargedSinceOpening = 23,
        GoalValue2031 = 25,
        MysteryShopEnd,
        LuckyWheelEnd,
        RechargeDays2
    };

    // A row of the table "other_activity".
    struct Row {
        Value row;
        int32_t kindex = 0;  // the index among all rows of the activity, which the server uses
    };

    using Rows = std::vector<Row>;
    struct Ranking {
        std::vector<std::string> arrname;
        std::vector<int32_t> arrdata;
    };

    XinHuoDongGanS();

    // The ids of all activities of a group, also of those that aren't running.
    const std::vector<int32_t>& getHDArr(int32_t panelType) const;
    // Returns the rows of an activity, one for each reward. Some activities have other rows on each day, and then only
    // those of today are returned.
    Rows getOtherHDArr(int32_t id) const;
    // Some activities have different rows for servers that were merged once, twice and so on. This returns the rows for
    // the given number of merges. If there are none for so many, those for the largest number are used.
    static Rows ChangeHeFu(const Rows& rows, int32_t merge);
    Rows mergeRows(int32_t id) const { return ChangeHeFu(getOtherHDArr(id), mergeNumber(id)); }
    int32_t mergeNumber(int32_t id) const { return isOpenOrHefu(id) ? special(MergeNumber, 1) : 1; }
    static bool isOpenOrHefu(int32_t id);  // whether the activity counts its days from the merge
    // The rewards for logging in each day. They change after each cycle of some weeks.
    static const Value& getQianDaoVo(int32_t cycle);

    // The player's progress in an activity; null if it isn't running.
    const XinHuoDong* getAwartdBySounInd(int32_t id) const;
    bool ActivityHave(int32_t id) const { return getAwartdBySounInd(id); }
    void keeyAwardDic(const XinHuoDong& activity) { awarDic_[activity.hdId] = activity; }
    void isDispose() {
        awarDic_.clear();
        rankDic_.clear();
        teshu.clear();
    }
    void keepRank(int32_t id, Ranking ranking) { rankDic_[id] = std::move(ranking); }
    const Ranking* getRanks(int32_t id) const;
    // The number with this key (see Special), or `otherwise` if the server hasn't sent one above 0.
    int32_t special(int32_t key, int32_t otherwise = 0) const;
    std::map<int32_t, int32_t> teshu;

    // Whether an activity has a red dot, because the player can take a reward or buy something in it.
    bool sateByHid(int32_t id) const;
    // Whether at least one activity of this group has a red dot. `panelType` is the number of the group.
    bool hasDot(int32_t panelType) const;
    bool allGan() const { return hasDot(Welfare) || hasDot(Opening) || hasDot(Competition); }
    // Called when the player has looked at an activity in which he can only buy something. Then it has no red dot any
    // more. With `on` false the dot can appear again.
    void see(int32_t id, bool on = true) { on ? void(seen_.insert(id)) : void(seen_.erase(id)); }
    bool isSeen(int32_t id) const { return seen_.contains(id); }
    // Whether the activity isn't running, or the player has taken all of its rewards.
    bool isActivityOver(int32_t id) const;
    // Whether no activity of the group is running.
    bool ActByTypeOver(int32_t panelType) const;

    // The State of a reward; NotYet if the activity isn't running.
    int32_t stateOf(int32_t id, int32_t row) const;
    // Whether one of today's rewards can be taken, and whether all of them are taken. If the activity isn't running or
    // has no rewards today, the first is false and the second is true.
    bool isAnyDue(int32_t id) const;
    bool isAllTaken(int32_t id) const;

    // Asks the server for a reward.
    static void sendDatas(int32_t id, int32_t row, int32_t panelType);

private:
    std::map<int32_t, std::vector<int32_t>> objDic_;  // the ids of the activities in each group
    std::map<int32_t, XinHuoDong> awarDic_;           // the running activities
    std::map<int32_t, Ranking> rankDic_;
    std::set<int32_t> seen_;
};

struct ActivityTests {
    bool (*hasDot)() = nullptr;
    bool (*isOver)() = nullptr;
};
// Replaces the usual rules for an activity: whether it has a red dot, and whether it is over. A null function keeps the
// usual rule. The feature's own file contains it:
//   const ActivityRule wheel(XinHuoDongGanS::ybZhuan, [] { return canSpin(); });
struct ActivityRule : Rows<ActivityRule, int32_t, ActivityTests> {
    ActivityRule(int32_t id, bool (*hasDot)(), bool (*isOver)() = nullptr,
                 std::source_location at = std::source_location::current())
        : Rows(id, {hasDot, isOver}, at) {}
};

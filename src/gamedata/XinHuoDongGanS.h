#pragma once
#include "base/lists.h"
#include "base/owner.h"
#include "base/Rows.h"
#include "base/value.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// How far the player is in an activity that runs now. Its rows are those of the table "other_activity".
struct XinHuoDong {
    enum State { NotYet, Claimable, Taken };
    struct Row {
        int32_t index = 0, value = 0;
    };

    int32_t hdId = 0;
    std::vector<Row> anum, state;  // how often, and the State, in the server's order; 0 is left out

    int32_t countOf(int32_t row) const { return fieldOf(anum, row, &Row::index, &Row::value); }
    int32_t stateOf(int32_t row) const { return fieldOf(state, row, &Row::index, &Row::value); }
    template <class Stream> void body(Stream& s) { s(hdId, anum, state); }
};

// What the server switches on for a time: rewards for coming back, goals, offers, wheels. Windows show them in groups.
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
        QuanBossXiYouId = tjhongb,  // only one of them runs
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
        tzYueKaId = 2099,  // 2006 is a goal's
        kfJidou = 2101,
        hefuLjCz = 3001,
        HeFuTimeId,
        HeFuDengluId,
        HeFuDuiHuanId,
        hfJidou,
        TanBaoXinId = 3007,
        HfTolVekId
    };
    // The windows in which they are shown.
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
    enum TimeType : int32_t { Always, SinceOpening, SinceMerge };
    // Values that belong to no single activity.
    enum Special : int32_t {
        MakeUps,
        SignInDay,
        OnlineSeconds,
        WheelTurns,
        RechargedToday,
        RechargeDays,         // of consecutive recharging: two digits for each of its tracks
        RechargedSinceMerge,  // ingots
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

    struct Row {
        Value row;
        int32_t kindex = 0;  // among all rows of the activity
    };

    using Rows = std::vector<Row>;
    struct Ranking {
        std::vector<std::string> arrname;
        std::vector<int32_t> arrdata;
    };

    XinHuoDongGanS();

    // Activities of a group, in their order. Not all of them run.
    const std::vector<int32_t>& getHDArr(int32_t panelType) const;
    // Rows of today: some activities change from day to day.
    Rows getOtherHDArr(int32_t id) const;
    // Of these, the ones for servers that were merged so many times. Beyond the last merge that they know, those stay.
    static Rows ChangeHeFu(const Rows& rows, int32_t merge);
    Rows mergeRows(int32_t id) const { return ChangeHeFu(getOtherHDArr(id), mergeNumber(id)); }
    int32_t mergeNumber(int32_t id) const { return isOpenOrHefu(id) ? special(MergeNumber, 1) : 1; }
    static bool isOpenOrHefu(int32_t id);  // its days are counted from the merge
    // Of the signing in, by its cycle.
    static const Value& getQianDaoVo(int32_t cycle);

    const XinHuoDong* getAwartdBySounInd(int32_t id) const;  // nothing when it doesn't run
    bool ActivityHave(int32_t id) const { return getAwartdBySounInd(id); }
    void keeyAwardDic(const XinHuoDong& activity) { awarDic_[activity.hdId] = activity; }
    void isDispose() {
        awarDic_.clear();
        rankDic_.clear();
        teshu.clear();
    }
    void keepRank(int32_t id, Ranking ranking) { rankDic_[id] = std::move(ranking); }
    const Ranking* getRanks(int32_t id) const;
    int32_t special(int32_t key, int32_t otherwise = 0) const;
    std::map<int32_t, int32_t> teshu;

    // Something waits for the player: in one activity, or in a group of them.
    bool sateByHid(int32_t id) const;
    bool hasDot(int32_t panelType) const;
    bool allGan() const { return hasDot(Welfare) || hasDot(Opening) || hasDot(Competition); }
    // Some are there to be bought, and call only until he has had a look.
    void see(int32_t id, bool on = true) { on ? void(seen_.insert(id)) : void(seen_.erase(id)); }
    bool isSeen(int32_t id) const { return seen_.contains(id); }
    // There is nothing left to take.
    bool isActivityOver(int32_t id) const;
    bool ActByTypeOver(int32_t panelType) const;  // none of the group runs

    // Of the rows of today; without any, or when it doesn't run, nothing can be taken and all is.
    int32_t stateOf(int32_t id, int32_t row) const;
    bool isAnyDue(int32_t id) const;
    bool isAllTaken(int32_t id) const;

    // Asks the server for a reward.
    static void sendDatas(int32_t id, int32_t row, int32_t panelType);

private:
    std::map<int32_t, std::vector<int32_t>> objDic_;
    std::map<int32_t, XinHuoDong> awarDic_;
    std::map<int32_t, Ranking> rankDic_;
    std::set<int32_t> seen_;
};

struct ActivityTests {
    bool (*hasDot)() = nullptr;
    bool (*isOver)() = nullptr;
};
// What an activity says of itself, where the usual rules don't hold. It stands in the feature's own file:
//   const ActivityRule wheel(XinHuoDongGanS::ybZhuan, [] { return canSpin(); });
struct ActivityRule : Rows<ActivityRule, int32_t, ActivityTests> {
    ActivityRule(int32_t id, bool (*hasDot)(), bool (*isOver)() = nullptr,
                 std::source_location at = std::source_location::current())
        : Rows(id, {hasDot, isOver}, at) {}
};

#include "features/opsactivities/window/ActivityControlS.h"

#include "base/lists.h"
#include "base/text.h"
#include "config/GlobalConfig.h"
#include "features/opsactivities/bosses/events.h"
#include "features/opsactivities/draws/events.h"
#include "features/opsactivities/seek/events.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/buttons.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "script/registry.h"
#include "world/events.h"
#include "world/replication/events.h"

namespace {

const Refusal activityLists(Never, {Events::houtaihuodong_duanxian});

constexpr int32_t claimedText = 10241;

// A reward for each time that it is reached.
bool isRepeated(int32_t type) { return type == ActivityVO::GiftPerRecharge || type == ActivityVO::GiftPerSpending; }

bool isReached(int32_t type, const ActivityItemOV& row) {
    switch (type) {
        case 102:
        case ActivityVO::Outfits:
        case ActivityVO::SpecialSkill: return row.myInfo1 >= row.info1 && row.myNum < row.myInfo2;
        case ActivityVO::RechargeDays: return row.myInfo2 >= row.info2;
        case ActivityVO::DailyRecharge: return row.myInfo1 == row.info1 && row.myInfo2 > 0;
        default: return row.myInfo1 >= row.info1 && row.myInfo2 >= row.info2;
    }
}

// Something waits in one of those that keep a state of their own.
void askFor(int32_t type) {
    switch (type) {
        case ActivityVO::Rise: return SendEvent(Events::send_gaosheng_info);
        case ActivityVO::PlayerBoss: return SendEvent(Events::send_geren_boss);
        case ActivityVO::ServerBoss: return SendEvent(Events::send_quanfu_boss);
        case ActivityVO::Wheel: return SendEvent(Events::send_dazhuanpan_info);
        default: return;
    }
}

}  // namespace

ActivityUtil::State ActivityUtil::getState(const ActivityVO& activity, const ActivityItemOV& row) {
    int32_t type = activity.type;
    if (type == ActivityVO::Exchange || type == ActivityVO::Words) return jiziDuiHuan(row) ? Claimable : Unreached;
    if (type == ActivityVO::Equipment) return isClaimable(activity) ? Claimable : Unreached;
    if (type >= ActivityVO::Offers && type <= ActivityVO::Shop) return Unreached;
    if (type >= ActivityVO::Hints && type <= ActivityVO::LastHint) return isNew(activity) ? Claimable : Unreached;
    if (isRepeated(type)) {
        int32_t earned = row.info1 ? row.myInfo1 / row.info1 : 0;
        return earned > row.myNum && row.myNum < row.actNum ? Claimable : Unreached;
    }
    if (row.actNum && row.myNum >= row.actNum) return Done;
    if (!activity.hasProgress() && !row.myInfo1 && !row.myInfo2) return Unreached;  // nobody has told of any
    if (!activity.isRanking()) return isReached(type, row) ? Claimable : Unreached;
    bool isInBand = row.info1 <= row.myInfo1 && row.myInfo1 <= row.info3 && row.myInfo2 >= row.info2;
    if (!isInBand) return Unreached;
    return GlobalConfig::daojishi(activity.overTime) <= 0 ? Claimable : Reached;
}

bool ActivityUtil::jiziDuiHuan(const ActivityItemOV& row) {
    return row.myNum < row.actNum &&
           !any(row.costs, [](const ActivityCost& cost) { return cost.cid && heldOf(cost.cid) < cost.count; });
}

bool ActivityUtil::isClaimable(const ActivityVO& activity) {
    if (auto hasDot = ActivityTabs::of(activity.type).hasDot) return hasDot(activity);
    return any(activity.itemObjArr, [&](const ActivityItemOV& row) { return getState(activity, row) == Claimable; });
}

bool ActivityUtil::isNew(const ActivityVO& activity) {
    return has(once, activity.type) && !session<ActivityControlS>().isSeen(activity.type);
}
std::string ActivityUtil::period(const ActivityVO& activity, bool showSeconds) {
    int64_t from = std::max<int64_t>(activity.awardTime, DateUtil::getOpenD());
    std::string begin = DateUtil::getTimeFormat2(from * 1000, showSeconds);
    if (activity.isEndless()) return begin + " 起";
    return begin + " 到 " + DateUtil::getTimeFormat2(int64_t{activity.overTime} * 1000, showSeconds);
}

ActivityControlS::ActivityControlS() {
    addEvent(Events::sceneenter, [](int32_t) { SendEvent(Events::houtaihuodong_duanxian); });  // one may have begun
    addEvent(Events::GETACTIVITY_AWARD, [this](int32_t id, int32_t row, std::optional<int32_t> count) {
        if (row < 0) closeShop(id);
        con.Send(claimOperation, ActivityAward{id, row, count.value_or(0)});
    });
    // What they want may lie in the bag by now.
    addEvent(Events::eqdata_update, [this] { doOnce(500, &ActivityControlS::changed); });
    addEvent({Events::return_dazhuanpan_info, Events::return_duobao_info, Events::updata_gaosheng,
              Events::re_bossshoulie_info, Events::re_bosssing_award, Events::re_bossboxs_award},
             [this] { doOnce(500, &ActivityControlS::changed); });
    reply(Events::houtaihuodong_duanxian, *this, &ActivityControlS::listCame);
    reply(claimOperation, *this, &ActivityControlS::awarded);
    failed(claimOperation, [this](int32_t, const Asked<ActivityAward>& claim) {
        tellDrawn(claim, {});
        SendEvent(Events::houtaihuodong_duanxian);  // somebody else may have had the last one
        changed();                                  // buttons that wait for the answer
    });
    reply(newOperationProgress, *this, &ActivityControlS::progressed);
    reply(newOperationStock, *this, &ActivityControlS::stocked);
    reply(operationsChanged, [](int32_t type) { askFor(type); });
    reply({Events::houtaihuodong_duanxian, claimOperation},
          [this] { SendEvent(Events::youshangshowgantan, "jierishengdian", hasDot(true)); });
}

void ActivityControlS::listCame(const ActivityVOList& list) {
    arr = apart = list.activities;
    drop(arr, [](const ActivityVO& activity) { return activity.isBoss() || activity.hasOwnWindow(); });
    drop(apart, [](const ActivityVO& activity) { return !activity.hasOwnWindow(); });
    bossData.clear();  // of each kind the first one
    for (const ActivityVO& activity : list.activities)
        if (activity.isBoss() && std::ranges::find(bossData, activity.type, &ActivityVO::type) == bossData.end())
            bossData.push_back(activity);
    if (!list.skins.empty()) {
        std::vector<std::string_view> skins = split(list.skins, ',');
        buttonSkin = skins[0];
        titleSkin = skins.size() > 1 ? skins[1] : "";
    }
    changed();
    SendEvent(Events::upDateRongLianBtn);
}

// Who draws waits for what came; nothing does when the server refuses.
void ActivityControlS::tellDrawn(const ActivityAward& claim, const std::vector<ItemCount>& items) {
    const ActivityVO* activity = withId(claim.id);
    if (!activity || claim.row < 0) return;
    std::vector<DrawnItem> drawn;
    for (const ItemCount& item : items) drawn.push_back({item.cid, item.count});
    if (activity->type == ActivityVO::Stars) SendEvent(Events::GET_AWARD_ROLL_ITEM, drawn, claim.id);
    if (activity->type == ActivityVO::Shop) SendEvent(Events::get_award_shopdian, drawn);
    if (activity->type == ActivityVO::Lottery) SendEvent(Events::get_award_choujian_item, drawn, claim.id);
}

void ActivityControlS::awarded(const std::vector<ItemCount>& items, const Asked<ActivityAward>& claim) {
    tellDrawn(claim, items);
    ActivityVO* activity = withId(claim->id);
    if (!activity) return changed();
    if (activity->isDraw()) return SendEvent(Events::houtaihuodong_duanxian);  // the server knows what is left
    if (activity->type == ActivityVO::Exchange) alertLanguage(claimedText);
    if (activity->type == ActivityVO::Offers || activity->type == ActivityVO::MagicBox) alertLanguage(Texts::purchased);
    auto row = static_cast<size_t>(claim->row);
    if (row < activity->itemObjArr.size())
        activity->itemObjArr[row].myNum += isRepeated(activity->type) ? std::max(claim->count, 1) : 1;
    changed();
}

// Something else will lie in its places: until the server tells what, nobody pays for that.
void ActivityControlS::closeShop(int32_t id) {
    ActivityVO* shop = withId(id);
    if (!shop || shop->type != ActivityVO::Shop) return;
    for (ActivityItemOV& row : shop->itemObjArr)
        for (const ItemCount& item : row.items) row.bought.push_back(item.cid);
    changed();
}

void ActivityControlS::progressed(const ActivityProgress& progress) {
    if (ActivityVO* activity = withId(progress.id))
        for (ActivityItemOV& row : activity->itemObjArr) {
            row.myInfo1 = progress.first;
            row.myInfo2 = progress.second;
        }
    changed();
}

void ActivityControlS::stocked(const ActivityStock& stock) {
    ActivityVO* activity = withId(stock.id);
    if (!activity) return;
    for (ActivityItemOV& row : activity->itemObjArr) {
        row.actNum = stock.actNum;
        row.myNum = stock.myNum;
        row.items.clear();
        row.bought.clear();
        row.costs.resize(stock.entries.size());
        for (size_t i = 0; i < stock.entries.size(); ++i) {
            const ActivityStock::Entry& entry = stock.entries[i];
            row.items.push_back({entry.cid, entry.count});
            row.costs[i].cid = entry.costCid;
            row.costs[i].count = entry.costCount;
        }
    }
    changed();
}

void ActivityControlS::changed() {
    clearTimer(&ActivityControlS::changed);  // it was for what is told now
    SendEvent(Events::upDateActivitybtn);
}

const ActivityVO* ActivityControlS::find(int32_t type) const {
    for (const auto* list : {&arr, &apart})
        if (auto* activity = findIn(*list, type, &ActivityVO::type)) return activity;
    return nullptr;
}

ActivityVO* ActivityControlS::withId(int32_t id) { return findIn(arr, id, &ActivityVO::id); }

void ActivityControlS::see(int32_t type) {
    if (seen_.insert(type).second) doOnce(1, &ActivityControlS::changed);
}

std::vector<ActivityVO> ActivityControlS::shown(bool isFestive) const {
    std::vector<ActivityVO> some = arr;
    drop(some, [=](const ActivityVO& activity) { return activity.isFestive() != isFestive; });
    return some;
}
bool ActivityControlS::isClaimable(int32_t id) {
    const ActivityVO* activity = withId(id);
    return activity && ActivityUtil::isClaimable(*activity);
}

bool ActivityControlS::hasDot(bool isFestive) const {
    return any(arr, [=](const ActivityVO& activity) {
        return activity.isFestive() == isFestive && ActivityUtil::isClaimable(activity);
    });
}

namespace {

const Controller<ActivityControlS> activityControlS;
const Running activitiesRun("moneyactivity", [] { return !session<ActivityControlS>().shown(false).empty(); });
const Answer isOn(Hooks::runsActivity, [](int32_t type) { return !!session<ActivityControlS>().find(type); });
const Running smelts("ronglian", [] { return !!session<ActivityControlS>().find(ActivityVO::Smelting); });
const Running inherits("xilianchuancheng", [] { return !!session<ActivityControlS>().find(ActivityVO::Inheritance); });
const ButtonCaption smeltsFor("ronglian", [] {
    const ActivityVO* smelting = session<ActivityControlS>().find(ActivityVO::Smelting);
    return ButtonCaption::timeLeft(smelting ? GlobalConfig::daojishi(smelting->overTime) : 0);
});
const ButtonPicture skin("moneyactivity", [] { return session<ActivityControlS>().buttonSkin; });
const RedDot activitiesWait("moneyactivity", [] { return session<ActivityControlS>().hasDot(); });

}  // namespace

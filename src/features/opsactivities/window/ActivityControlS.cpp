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

// Whether a reward can be claimed again for each further sum of ingots.
bool isRepeated(int32_t type) { return type == ActivityVO::GiftPerRecharge || type == ActivityVO::GiftPerSpending; }

// Whether the player has reached the goal of a reward that can be claimed once.
bool isReached(int32_t type, const ActivityItemOV& row) {
    switch (type) {
        case ActivityVO::CountedGoals:
        case ActivityVO::Outfits:
        case ActivityVO::SpecialSkill: return row.myInfo1 >= row.info1 && row.myNum < row.myInfo2;
        case ActivityVO::RechargeDays: return row.myInfo2 >= row.info2;
        case ActivityVO::DailyRecharge: return row.myInfo1 == row.info1 && row.myInfo2 > 0;
        default: return row.myInfo1 >= row.info1 && row.myInfo2 >= row.info2;
    }
}

// The state of the reward for a range of ranks. `myInfo1` is the player's rank, and `myInfo2` the sum of ingots that
// counts for the ranking.
ActivityUtil::State rankingState(const ActivityVO& activity, const ActivityItemOV& row) {
    bool isInRange = row.info1 <= row.myInfo1 && row.myInfo1 <= row.info3;
    if (!isInRange || row.myInfo2 < row.info2) return ActivityUtil::Unreached;
    bool isOver = GlobalConfig::daojishi(activity.overTime) <= 0;
    return isOver ? ActivityUtil::Claimable : ActivityUtil::Reached;
}

// Asks the server for the state of an activity that isn't part of the common list.
void askForState(int32_t type) {
    switch (type) {
        case ActivityVO::Rise: return SendEvent(Events::send_gaosheng_info);
        case ActivityVO::PlayerBoss: return SendEvent(Events::send_geren_boss);
        case ActivityVO::ServerBoss: return SendEvent(Events::send_quanfu_boss);
        case ActivityVO::Wheel: return SendEvent(Events::send_dazhuanpan_info);
        default: return;
    }
}

}  // namespace

// The rules depend on the type of the activity. `myNum` is how often the player has claimed the reward, and `actNum`
// how often he can.
ActivityUtil::State ActivityUtil::getState(const ActivityVO& activity, const ActivityItemOV& row) {
    auto claimableIf = [](bool isClaimable) { return isClaimable ? Claimable : Unreached; };
    int32_t type = activity.type;
    if (type == ActivityVO::Exchange || type == ActivityVO::Words) return claimableIf(canExchange(row));
    if (type == ActivityVO::Equipment) return claimableIf(isClaimable(activity));
    if (activity.isSale()) return Unreached;
    if (activity.isHint()) return claimableIf(isNew(activity));
    if (isRepeated(type)) {
        int32_t earned = row.info1 ? row.myInfo1 / row.info1 : 0;
        return claimableIf(row.myNum < std::min(earned, row.actNum));
    }
    bool isClaimed = row.actNum && row.myNum >= row.actNum;
    if (isClaimed) return Done;
    bool isProgressUnknown = !activity.hasProgress() && !row.myInfo1 && !row.myInfo2;
    if (isProgressUnknown) return Unreached;
    return activity.isRanking() ? rankingState(activity, row) : claimableIf(isReached(type, row));
}

bool ActivityUtil::canExchange(const ActivityItemOV& row) {
    auto isMissing = [](const ActivityCost& cost) { return cost.cid && heldOf(cost.cid) < cost.count; };
    return row.myNum < row.actNum && !any(row.costs, isMissing);
}

bool ActivityUtil::isClaimable(const ActivityVO& activity) {
    if (auto hasDot = ActivityTabs::of(activity.type).hasDot) return hasDot(activity);
    return any(activity.itemObjArr, [&](const ActivityItemOV& row) { return getState(activity, row) == Claimable; });
}

bool ActivityUtil::isNew(const ActivityVO& activity) {
    return has(typesToSee, activity.type) && !session<ActivityControlS>().isSeen(activity.type);
}
std::string ActivityUtil::period(const ActivityVO& activity, bool showSeconds) {
    int64_t beginSeconds = std::max<int64_t>(activity.awardTime, DateUtil::getOpenD());
    std::string begin = DateUtil::getTimeFormat2(beginSeconds * 1000, showSeconds);
    if (activity.isEndless()) return begin + " 起";
    return begin + " 到 " + DateUtil::getTimeFormat2(int64_t{activity.overTime} * 1000, showSeconds);
}

ActivityControlS::ActivityControlS() {
    // An activity may have begun while the player was in the last scene.
    addEvent(Events::sceneenter, [this](int32_t) { askForList(); });
    // Windows and scripts claim a reward with this event.
    addEvent(Events::GETACTIVITY_AWARD, [this](int32_t id, int32_t row, std::optional<int32_t> count) {
        if (row < 0) markAllSold(id);
        con.Send(claimOperation, ActivityAward{id, row, count.value_or(0)});
    });
    // Red dots depend on the items in the bag, and on the states of activities that aren't in the common list.
    addEvent(
        {Events::eqdata_update, Events::return_dazhuanpan_info, Events::return_duobao_info, Events::updata_gaosheng,
         Events::re_bossshoulie_info, Events::re_bosssing_award, Events::re_bossboxs_award},
        [this] { doOnce(500, &ActivityControlS::reportChange); });
    addAnswers();
}

void ActivityControlS::addAnswers() {
    reply(Events::houtaihuodong_duanxian, *this, &ActivityControlS::keepList);
    reply(claimOperation, *this, &ActivityControlS::finishClaim);
    failed(claimOperation, [this](int32_t, const Asked<ActivityAward>& claim) {
        reportDraw(claim, {});
        askForList();    // another player may have got the last reward
        reportChange();  // enables buttons that wait for the answer
    });
    reply(newOperationProgress, *this, &ActivityControlS::keepProgress);
    reply(newOperationStock, *this, &ActivityControlS::keepStock);
    reply(operationsChanged, [](int32_t type) { askForState(type); });
    // The button of the window for festivals gets its red dot by this event.
    reply({Events::houtaihuodong_duanxian, claimOperation},
          [this] { SendEvent(Events::youshangshowgantan, "jierishengdian", hasDot(true)); });
}

// Sorts the activities by the window that shows them.
void ActivityControlS::keepList(const ActivityVOList& list) {
    activities.clear();
    bossActivities.clear();
    ownWindowActivities.clear();
    for (const ActivityVO& activity : list.activities) {
        if (activity.hasOwnWindow()) {
            ownWindowActivities.push_back(activity);
        } else if (!activity.isBoss()) {
            activities.push_back(activity);
        } else if (!findIn(bossActivities, activity.type, &ActivityVO::type)) {  // only the first one of each type
            bossActivities.push_back(activity);
        }
    }
    if (!list.skins.empty()) keepSkins(list.skins);
    reportChange();
    SendEvent(Events::upDateRongLianBtn);
}

// `skins` has the form "button,title". The title can be missing.
void ActivityControlS::keepSkins(const std::string& skins) {
    std::vector<std::string_view> fields = split(skins, ',');
    buttonSkin = fields[0];
    titleSkin = fields.size() > 1 ? fields[1] : "";
}

// Tells the page of a draw or shop what the player has won. `items` is empty when the server has refused the draw.
void ActivityControlS::reportDraw(const ActivityAward& claim, const std::vector<ItemCount>& items) {
    const ActivityVO* activity = withId(claim.id);
    if (!activity || claim.row < 0) return;
    std::vector<DrawnItem> drawn;
    for (const ItemCount& item : items) drawn.push_back({item.cid, item.count});
    if (activity->type == ActivityVO::Stars) SendEvent(Events::GET_AWARD_ROLL_ITEM, drawn, claim.id);
    if (activity->type == ActivityVO::Shop) SendEvent(Events::get_award_shopdian, drawn);
    if (activity->type == ActivityVO::Lottery) SendEvent(Events::get_award_choujian_item, drawn, claim.id);
}

// Called when the server has carried out a claim. Counts it in the row of the reward.
void ActivityControlS::finishClaim(const std::vector<ItemCount>& items, const Asked<ActivityAward>& claim) {
    reportDraw(claim, items);
    ActivityVO* activity = withId(claim->id);
    if (!activity) return reportChange();
    if (activity->isDraw()) return askForList();  // only the server knows the new stock
    int32_t type = activity->type;
    if (type == ActivityVO::Exchange) alertLanguage(claimedText);
    if (type == ActivityVO::Offers || type == ActivityVO::MagicBox) alertLanguage(Texts::purchased);
    auto row = static_cast<size_t>(claim->row);
    if (row < activity->itemObjArr.size())
        activity->itemObjArr[row].myNum += isRepeated(type) ? std::max(claim->count, 1) : 1;
    reportChange();
}

// The player has paid for new goods in a shop. Until the server has sent them, the old goods are shown as sold, so that
// the player can't buy them any more.
void ActivityControlS::markAllSold(int32_t id) {
    ActivityVO* shop = withId(id);
    if (!shop || shop->type != ActivityVO::Shop) return;
    for (ActivityItemOV& row : shop->itemObjArr)
        for (const ItemCount& item : row.items) row.bought.push_back(item.cid);
    reportChange();
}

void ActivityControlS::keepProgress(const ActivityProgress& progress) {
    if (ActivityVO* activity = withId(progress.id))
        for (ActivityItemOV& row : activity->itemObjArr) {
            row.myInfo1 = progress.first;
            row.myInfo2 = progress.second;
        }
    reportChange();
}

// Replaces the goods of a shop or the prizes of a board.
void ActivityControlS::keepStock(const ActivityStock& stock) {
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
    reportChange();
}

void ActivityControlS::reportChange() {
    clearTimer(&ActivityControlS::reportChange);  // a report that was planned for later isn't needed any more
    SendEvent(Events::upDateActivitybtn);
}

const ActivityVO* ActivityControlS::find(int32_t type) const {
    for (const auto* list : {&activities, &ownWindowActivities})
        if (auto* activity = findIn(*list, type, &ActivityVO::type)) return activity;
    return nullptr;
}

ActivityVO* ActivityControlS::withId(int32_t id) { return findIn(activities, id, &ActivityVO::id); }

void ActivityControlS::see(int32_t type) {
    bool isFirstTime = seen_.insert(type).second;
    if (isFirstTime) doOnce(1, &ActivityControlS::reportChange);
}

std::vector<ActivityVO> ActivityControlS::shown(bool isFestive) const {
    std::vector<ActivityVO> shownActivities = activities;
    drop(shownActivities, [=](const ActivityVO& activity) { return activity.isFestive() != isFestive; });
    return shownActivities;
}
bool ActivityControlS::isClaimable(int32_t id) {
    const ActivityVO* activity = withId(id);
    return activity && ActivityUtil::isClaimable(*activity);
}

bool ActivityControlS::hasDot(bool isFestive) const {
    return any(activities, [=](const ActivityVO& activity) {
        return activity.isFestive() == isFestive && ActivityUtil::isClaimable(activity);
    });
}

namespace {

const Controller<ActivityControlS> activityControlS;
const Running activitiesRun("moneyactivity", [] { return !session<ActivityControlS>().shown(false).empty(); });
const Answer runsActivity(Hooks::runsActivity, [](int32_t type) { return !!session<ActivityControlS>().find(type); });
const Running smeltingRuns("ronglian", [] { return !!session<ActivityControlS>().find(ActivityVO::Smelting); });
const Running inheritanceRuns("xilianchuancheng",
                              [] { return !!session<ActivityControlS>().find(ActivityVO::Inheritance); });
const ButtonCaption smeltingTimeLeft("ronglian", [] {
    const ActivityVO* smelting = session<ActivityControlS>().find(ActivityVO::Smelting);
    return ButtonCaption::timeLeft(smelting ? GlobalConfig::daojishi(smelting->overTime) : 0);
});
const ButtonPicture activitiesPicture("moneyactivity", [] { return session<ActivityControlS>().buttonSkin; });
const RedDot activitiesDot("moneyactivity", [] { return session<ActivityControlS>().hasDot(); });

}  // namespace

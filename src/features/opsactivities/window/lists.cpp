// Pages of activities that consist of a list: of goals, of exchanges, or of items at a lower price.
#include "features/opsactivities/window/ActivityPage.h"
#include "huodong_listUI.h"
#include "huodongUI.h"
#include "screens/panels/ExchangeItem.h"
#include "screens/panels/OfferItem.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/OfferRow.h"

namespace {

// A row with a goal and its reward.
struct Activity1itemView : huodong_listUI {
    ActivityRow shown{};
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardSlotImage, 4, 1, SlotLook{.offx = 3});

    Activity1itemView() {
        click(claimButton, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        const ActivityItemOV& goal = row.row;
        setAwaditem(rewards, goal.items);
        goalLabel.text(fillIn(row.activity->info, {std::to_string(goal.info1), std::to_string(goal.info2)}));
        showProgress(goal);
        showClaim(claimButton, claimedImage, row.state());
    }
    // A goal with several rewards shows how many of them the player has, another one how far the player has come.
    void showProgress(const ActivityItemOV& goal) {
        bool hasSeveralRewards = goal.actNum > 1;
        bool isAllClaimed = goal.myNum >= goal.actNum;
        bool isReached = !hasSeveralRewards && goal.myInfo1 >= goal.info1;
        showIf(!isAllClaimed && !isReached, progressLabel);
        progressLabel.text(hasSeveralRewards ? share(goal.myNum, goal.actNum) : share(goal.myInfo1, goal.info1));
        progressLabel.color(hasSeveralRewards ? Color::GREEN : Color::RED);
    }
};

// A row in which the player exchanges items that he has found for a better one.
struct Activity2ItemView : ExchangeItem {
    void dataSource(const ActivityRow& row) {
        const ActivityItemOV& exchange = row.row;
        std::vector<ItemCount> wanted;
        for (const ActivityCost& cost : exchange.costs)
            if (cost.cid) wanted.push_back({cost.cid, cost.count});
        ItemCount brought = exchange.items.empty() ? ItemCount{} : exchange.items[0];
        showExchange(wanted, brought, exchange.actNum - exchange.myNum, ActivityUtil::canExchange(exchange),
                     {Events::GETACTIVITY_AWARD, row.activity->id, row.index, 0});
        timesLabel.text(share(exchange.myNum, exchange.actNum));
        timesLabel.color(Color::GREEN);
    }
};

// A row with an item that the player can buy at a lower price.
struct Activity4itemView : OfferItem {
    void dataSource(const ActivityRow& row) {
        const ActivityItemOV& offer = row.row;
        const ItemCount item = firstSuited(offer.items);
        const ActivityCost price = offer.costs.empty() ? ActivityCost{} : offer.costs[0];
        int32_t usualPrice = price.price, timesLeft = offer.actNum - offer.myNum;
        showOffer({item.cid,
                   item.count,
                   price.count,
                   usualPrice,
                   timesLeft,
                   0,
                   {buyingFrom, row.activity->id, row.index, item.cid}});
        if (!item.cid || offer.costs.empty()) showIf(false, buyButton);
    }
};

// The page for all three kinds of lists. `Cell` is the class of the rows.
template <class Cell> struct ActivityList : ActivityPage<huodongUI> {
    void redraw() override {
        activityHead.show(activity);
        std::vector<ActivityRow> rows = rowsOf(activity);
        if (activity.hasProgress()) sortByState(rows);
        rowList.array<Cell>(std::move(rows));
    }
};
struct ActivityType1View : ActivityList<Activity1itemView> {};
struct ActivityType2View : ActivityList<Activity2ItemView> {};
struct ActivityType4View : ActivityList<Activity4itemView> {};

const ActivityTab<ActivityType1View> goalsTab(1, 500);
const ActivityTab<ActivityType2View> exchangesTab(ActivityVO::Exchange), words(ActivityVO::Words);
const ActivityTab<ActivityType4View> offers(ActivityVO::Offers);
const OfferRow<Activity1itemView, ActivityRow> goalRow;
const OfferRow<Activity2ItemView, ActivityRow> exchangeRow;
const OfferRow<Activity4itemView, ActivityRow> offerRow;

}  // namespace

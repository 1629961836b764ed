// Activities that are a list: of goals, of exchanges, or of offers.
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

// A goal, and what it brings.
struct Activity1itemView : huodong_listUI {
    ActivityRow shown{};
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(item1, 4, 1, SlotLook{.offx = 3});

    Activity1itemView() {
        click(btn_tisheng, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        const ActivityItemOV& goal = row.row;
        setAwaditem(awards, goal.items);
        item_name.text(fillIn(row.activity->info, {std::to_string(goal.info1), std::to_string(goal.info2)}));
        bool isRepeated = goal.actNum > 1;
        bool isOpen = goal.myNum < goal.actNum && (isRepeated || goal.myInfo1 < goal.info1);
        showIf(isOpen, item_num);
        item_num.text(isRepeated ? share(goal.myNum, goal.actNum) : share(goal.myInfo1, goal.info1));
        item_num.color(isRepeated ? Color::GREEN : Color::RED);
        showClaim(btn_tisheng, yiwangcheng, row.state());
    }
};

// Things that the player found, for something better.
struct Activity2ItemView : ExchangeItem {
    void dataSource(const ActivityRow& row) {
        std::vector<ItemCount> wanted;
        for (const ActivityCost& cost : row.row.costs)
            if (cost.cid) wanted.push_back({cost.cid, cost.count});
        showExchange(wanted, row.row.items.empty() ? ItemCount{} : row.row.items[0], row.row.actNum - row.row.myNum,
                     ActivityUtil::jiziDuiHuan(row.row), {Events::GETACTIVITY_AWARD, row.activity->id, row.index, 0});
        timesLabel.text(share(row.row.myNum, row.row.actNum));
        timesLabel.color(Color::GREEN);
    }
};

// Something that is cheaper for a while.
struct Activity4itemView : OfferItem {
    void dataSource(const ActivityRow& row) {
        const ItemCount item = firstSuited(row.row.items);
        const ActivityCost price = row.row.costs.empty() ? ActivityCost{} : row.row.costs[0];
        showOffer({item.cid,
                   item.count,
                   price.count,
                   price.price,
                   row.row.actNum - row.row.myNum,
                   0,
                   {buyingFrom, row.activity->id, row.index, item.cid}});
        if (!item.cid || row.row.costs.empty()) showIf(false, buyButton);
    }
};

// The same page for all of them, with rows of its own kind.
template <class Cell> struct ActivityList : ActivityPage<huodongUI> {
    void redraw() override {
        tou.show(activity);
        std::vector<ActivityRow> rows = rowsOf(activity);
        if (activity.hasProgress()) sortByState(rows);
        list_item.array<Cell>(std::move(rows));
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

#include "cymhitemUI.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "jierishengdian_moheUI.h"
#include "screens/Deal.h"
#include "screens/texts.h"
#include "velm/OfferRow.h"

namespace {

// A prize for opening a certain number of boxes. Scripts know the fields by these names.
struct Milestone {
    int32_t nums;           // the number of boxes to open
    int32_t item, itemnum;  // the prize and its count
    int32_t havenum;        // how many boxes the player has opened
};
struct CiyanmoheList : cymhitemUI {
    void dataSource(const Milestone& milestone) {
        goalLabel.fillIn(milestone.nums);
        prizeSlot.show(milestone.item, milestone.itemnum);
        prizeSlot.itemSelect(milestone.havenum >= milestone.nums);
    }
};

// The page of the magic box (魔盒). The player opens one box or five boxes for ingots, and gets further prizes for
// opening many of them.
struct ActivityType5View : ActivityPage<jierishengdian_moheUI> {
    enum Row : int32_t { One, Five };  // the rows of the activity: the price of one box, and that of five

    ActivityType5View() {
        click(openOneButton, [this] { MoneyTishi({buying, activity.id, One}); });
        click(openFiveButton, [this] { MoneyTishi({buying, activity.id, Five}); });
    }
    // Shows the box, its two prices, and how many boxes the player has opened.
    void redraw() override {
        activityHead.show(activity);
        if (activity.itemObjArr.size() < 2) return;
        const ActivityItemOV &one = activity.itemObjArr[One], &five = activity.itemObjArr[Five];
        onePriceLabel.text(std::to_string(priceOf(one)));
        fivePriceLabel.text(std::to_string(priceOf(five)));
        ItemCount box = firstSuited(one.items);
        boxSlot.show(box.cid, box.count);
        boxNameLabel.text(table("item")[box.cid].s("name"));
        int32_t openedBoxes = one.myNum + 5 * five.myNum;
        openedLabel.fillIn(openedBoxes);
        std::vector<Milestone> milestones;
        for (const ActivityCost& goal : one.conditions)
            milestones.push_back({goal.cid, goal.count, goal.price, openedBoxes});
        milestoneList.array<CiyanmoheList>(std::move(milestones));
    }
    static int32_t priceOf(const ActivityItemOV& row) { return row.costs.empty() ? 0 : row.costs[0].count; }
    // The question before the player pays for one box or five.
    static Asking buying(int32_t id, int32_t row) {
        const ActivityVO* activity = session<ActivityControlS>().withId(id);
        if (!activity || activity->itemObjArr.size() < 2) {
            alertLanguage(Texts::ended);
            return Asking();
        }
        int32_t price = priceOf(activity->itemObjArr[static_cast<size_t>(row)]);
        int32_t box = firstSuited(activity->itemObjArr[One].items).cid;
        return Deal{{{MoneyUtil::Yuanbao, price}}, {{box, row == Five ? 5 : 1}}}.buying(
            {Events::GETACTIVITY_AWARD, id, row});
    }
};

const ActivityTab<ActivityType5View> box(ActivityVO::MagicBox);
const OfferRow<CiyanmoheList, Milestone> milestoneRow;

}  // namespace

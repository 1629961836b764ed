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

struct Milestone {
    int32_t nums, item, itemnum, havenum;
};
struct CiyanmoheList : cymhitemUI {
    void dataSource(const Milestone& mark) {
        clip_qiday.fillIn(mark.nums);
        item2.show(mark.item, mark.itemnum);
        item2.itemSelect(mark.havenum >= mark.nums);
    }
};

// A box that costs ingots, one or five at a time, and more for whoever opens many.
struct ActivityType5View : ActivityPage<jierishengdian_moheUI> {
    ActivityType5View() {
        click(but_gm, [this] { buy(0); });
        click(but_gm5, [this] { buy(1); });
    }
    void redraw() override {
        tou.show(activity);
        if (activity.itemObjArr.size() < 2) return;
        const ActivityItemOV &one = activity.itemObjArr[0], &five = activity.itemObjArr[1];
        lab_yuanbao.text(std::to_string(priceOf(one)));
        lab_yuanbao5.text(std::to_string(priceOf(five)));
        ItemCount box = firstSuited(one.items);
        img_item.show(box.cid, box.count);
        lab_text.text(table("item")[box.cid].s("name"));
        int32_t count = one.myNum + 5 * five.myNum;
        lab_dq.fillIn(count);
        std::vector<Milestone> marks;
        for (const ActivityCost& mark : one.conditions) marks.push_back({mark.cid, mark.count, mark.price, count});
        list_chiyanmohe.array<CiyanmoheList>(std::move(marks));
    }
    static int32_t priceOf(const ActivityItemOV& row) { return row.costs.empty() ? 0 : row.costs[0].count; }
    void buy(int32_t row) { MoneyTishi({buying, activity.id, row}); }
    static Asking buying(int32_t id, int32_t row) {
        const ActivityVO* activity = session<ActivityControlS>().withId(id);
        if (!activity || activity->itemObjArr.size() < 2) {
            alertLanguage(Texts::ended);
            return Asking();
        }
        return Deal{{{MoneyUtil::Yuanbao, priceOf(activity->itemObjArr[static_cast<size_t>(row)])}},
                    {{firstSuited(activity->itemObjArr[0].items).cid, row ? 5 : 1}}}
            .buying({Events::GETACTIVITY_AWARD, id, row});
    }
};

const ActivityTab<ActivityType5View> box(ActivityVO::MagicBox);
const OfferRow<CiyanmoheList, Milestone> milestoneRow;

}  // namespace

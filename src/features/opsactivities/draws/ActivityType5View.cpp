#include "cymhitemUI.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "jierishengdian_moheUI.h"
#include "screens/texts.h"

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
        lab_yuanbao.text(std::to_string(priceOf(0))), lab_yuanbao5.text(std::to_string(priceOf(1)));
        img_item.show(box().cid, box().count);
        lab_text.text(boxName());
        int32_t count = one.myNum + 5 * five.myNum;
        lab_dq.fillIn(count);
        std::vector<Milestone> marks;
        for (const ActivityCost& mark : one.conditions) marks.push_back({mark.cid, mark.count, mark.price, count});
        list_chiyanmohe.array<CiyanmoheList>(std::move(marks));
    }
    int32_t priceOf(size_t row) const {
        const auto& costs = activity.itemObjArr[row].costs;
        return costs.empty() ? 0 : costs[0].count;
    }
    ItemCount box() const { return firstSuited(activity.itemObjArr[0].items); }
    std::string boxName() const { return table("item")[box().cid].s("name"); }
    void buy(int32_t row) {
        if (activity.itemObjArr.size() < 2) return;
        std::string price = MoneyUtil::getMoneyStr(priceOf(static_cast<size_t>(row)), MoneyUtil::Yuanbao);
        MoneyTishi(language(Texts::askToBuy, price, row ? 5 : 1, boxName()),
                   {Events::GETACTIVITY_AWARD, activity.id, row});
    }
};

const ActivityTab<ActivityType5View> box(ActivityVO::MagicBox);

}  // namespace

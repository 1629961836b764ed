// Activities that are a list: of goals, of exchanges, or of offers.
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "hefu_5listUI.h"
#include "huodong_listUI.h"
#include "huodongUI.h"
#include "kaifu_washi_listUI.h"
#include "screens/alerts/alerts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "velm/ObjFilterUtil.h"

namespace {

// A goal, and what it brings.
struct Activity1itemView : huodong_listUI {
    ActivityRow shown{};
    BaseBoxpanel& awards = add<BaseBoxpanel>(4, 1, SlotLook{.offx = 3, .autohide = true});

    Activity1itemView() {
        awards.setPosition(item1.x(), item1.y());
        click(btn_tisheng, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        const ActivityItemOV& goal = row.row;
        showItems(awards, goal.items);
        item_name.text(fillIn(row.activity->info, {std::to_string(goal.info1), std::to_string(goal.info2)}));
        bool isRepeated = goal.actNum > 1;
        showIf(isRepeated ? goal.myNum < goal.actNum : goal.actNum == 1 && goal.myInfo1 < goal.info1, item_num);
        item_num.text(isRepeated ? share(goal.myNum, goal.actNum) : share(goal.myInfo1, goal.info1));
        showClaim(btn_tisheng, yiwangcheng, row.state());
    }
};

// Things that the player found, for something better.
struct Activity2ItemView : kaifu_washi_listUI {
    ActivityRow shown{};
    std::vector<Basebox*> slots;

    Activity2ItemView() {
        for (Image* place : img_wp) {
            slots.push_back(&add<Basebox>());
            slots.back()->setPosition(place->x(), place->y());
        }
        click(but_qiandao, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        UIBase3D* between[] = {&jia1, &jia2, &jia3};
        size_t count = std::min<size_t>(row.row.costs.size(), 4);
        for (size_t i = 0; i < 4; ++i) {
            bool isThere = i < count;
            showIf(isThere, *slots[i], *lab_sl[i]);
            if (i) showIf(isThere, *between[i - 1]);
            if (!isThere) continue;
            const ActivityCost& cost = row.row.costs[i];
            int64_t held = session<ItemDataManager>().getItemCntByItemCid(cost.cid);
            slots[i]->show(std::to_string(cost.cid));
            lab_sl[i]->text(share(held, cost.count));
            lab_sl[i]->color(held >= cost.count ? ColorUtil::GREEN : ColorUtil::ORANGE);
        }
        if (!row.row.items.empty()) slots[4]->show(std::to_string(row.row.items[0].cid), row.row.items[0].count);
        lab_cs.text(share(row.row.myNum, row.row.actNum));
        bool can = ActivityUtil::jiziDuiHuan(row.row);
        but_qiandao.disabled(!can);
        ObjFilterUtil::showEffect(but_qiandao, can);
    }
};

// Something that is cheaper for a while.
struct Activity4itemView : hefu_5listUI {
    ActivityRow shown{};
    Basebox& slot = add<Basebox>();

    Activity4itemView() {
        slot.setPosition(item_di.x(), item_di.y());
        click(but_goumai, &Activity4itemView::buy);
    }
    const ActivityCost& price() const { return shown.row.costs[0]; }
    const ActivityItem& item() const { return shown.row.items[0]; }
    bool isWhole() const { return !shown.row.costs.empty() && !shown.row.items.empty(); }
    std::string itemName() const { return table("item")[item().cid].s("name"); }

    void dataSource(const ActivityRow& row) {
        shown = row;
        if (!isWhole()) return slot.clear();
        slot.show(std::to_string(item().cid), item().count);
        shuoming.text(itemName());
        base_price.text("原价 " + MoneyUtil::getMoneyShowStr(price().price));
        lab_pc.text(MoneyUtil::getMoneyShowStr(price().count));
        int32_t left = std::max(0, row.row.actNum - row.row.myNum);
        shengyu.text("剩余" + std::to_string(left));
        showIf(left > 0, but_goumai), showIf(left == 0, img_over);
    }
    void buy() {
        if (!isWhole() || !MoneyUtil::haveMoenyByType(price().count, MoneyUtil::Yuanbao)) return;
        MessageAlert(
            language(10039, MoneyUtil::getMoneyStr(price().count, MoneyUtil::Yuanbao), item().count, itemName()),
            then([this] { shown.claim(); }), {.cancel = true});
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

const ActivityTab<ActivityType1View> goals(1, 500);
const ActivityTab<ActivityType2View> exchanges(ActivityVO::Exchange), words(ActivityVO::Words);
const ActivityTab<ActivityType4View> offers(ActivityVO::Offers);

}  // namespace

// Activities that are a list: of goals, of exchanges, or of offers.
#include "base/lists.h"
#include "app/GlobalConfig.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "hefu_5listUI.h"
#include "huodong_listUI.h"
#include "huodongUI.h"
#include "kaifu_washi_listUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"

namespace {

struct Row {
    std::shared_ptr<const ActivityVO> activity;
    ActivityItemOV row;
    int32_t index = 0;

    ActivityUtil::State state() const { return ActivityUtil::getState(*activity, row); }
    void claim() const { SendEvent("GETACTIVITY_AWARD", activity->id, index); }
};

void showItems(BaseBoxpanel& slots, const std::vector<ActivityItem>& items) {
    Value cids = Value::list(), counts = Value::list();
    for (const ActivityItem& item : items) cids.push(item.cid), counts.push(item.count);
    setAwaditem(slots, cids, counts);
}
std::string share(int64_t part, int64_t whole) { return std::to_string(part) + "/" + std::to_string(whole); }

// A goal, and what it brings.
struct Activity1itemView : huodong_listUI {
    Row shown{};
    BaseBoxpanel& awards = add<BaseBoxpanel>(4, 1, SlotLook{.offx = 3, .autohide = true});

    Activity1itemView() {
        awards.setPosition(item1.x(), item1.y());
        click(btn_tisheng, [this] { shown.claim(); });
    }
    void dataSource(const Row& row) {
        shown = row;
        const ActivityItemOV& goal = row.row;
        ActivityUtil::State state = row.state();
        showItems(awards, goal.items);
        item_name.text(fillIn(row.activity->info, {std::to_string(goal.info1), std::to_string(goal.info2)}));
        bool isRepeated = goal.actNum > 1;
        showIf(isRepeated ? goal.myNum < goal.actNum : goal.actNum == 1 && goal.myInfo1 < goal.info1, item_num);
        item_num.text(isRepeated ? share(goal.myNum, goal.actNum) : share(goal.myInfo1, goal.info1));
        constexpr const char* labels[] = {"未达成", "领取", "已完成", "已达成"};
        btn_tisheng.label(labels[state]);
        btn_tisheng.disabled(state != ActivityUtil::Claimable);
        ObjFilterUtil::showEffect(btn_tisheng, state == ActivityUtil::Claimable);
        showIf(state != ActivityUtil::Done, btn_tisheng), showIf(state == ActivityUtil::Done, yiwangcheng);
    }
};

// Things that the player found, for something better.
struct Activity2ItemView : kaifu_washi_listUI {
    Row shown{};
    std::vector<Basebox*> slots;

    Activity2ItemView() {
        for (Image* place : img_wp) {
            slots.push_back(&add<Basebox>());
            slots.back()->setPosition(place->x(), place->y());
        }
        click(but_qiandao, [this] { shown.claim(); });
    }
    void dataSource(const Row& row) {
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
    Row shown{};
    Basebox& slot = add<Basebox>();

    Activity4itemView() {
        slot.setPosition(item_di.x(), item_di.y());
        click(but_goumai, &Activity4itemView::buy);
    }
    const ActivityCost& price() const { return shown.row.costs[0]; }
    const ActivityItem& item() const { return shown.row.items[0]; }
    bool isWhole() const { return !shown.row.costs.empty() && !shown.row.items.empty(); }
    std::string itemName() const { return table("item")[item().cid].s("name"); }

    void dataSource(const Row& row) {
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
template <class Cell> struct ActivityList : huodongUI {
    int32_t over = 0;

    ActivityList() {
        this->doLoop(1000, [this] {
            if (scene()) tick();
        });
    }
    void dataSource(const Value& id) override {
        for (const ActivityVO& activity : session<ActivityControlS>().arr)
            if (activity.id == id.i()) showActivity(activity);
    }
    void showActivity(const ActivityVO& activity) {
        int64_t from = std::max<int64_t>(activity.awardTime, DateUtil::getOpenD());
        time.text(DateUtil::getTimeFormat2(from * 1000, false) + " 到 " +
                  DateUtil::getTimeFormat2(int64_t{activity.overTime} * 1000, false));
        shuoming.text(activity.desc);
        over = activity.overTime;
        tick();
        std::vector<Row> rows;
        auto kept = std::make_shared<ActivityVO>(activity);
        for (const ActivityItemOV& row : activity.itemObjArr)
            rows.push_back({kept, row, static_cast<int32_t>(rows.size())});
        // What can be had stands first, and what is done last.
        if (activity.hasProgress())
            sortBy(rows, [](const Row& row) {
                constexpr int places[] = {1, 0, 2, 1};
                return places[row.state()];
            });
        list_item.array<Cell>(std::move(rows));
    }
    void tick() {
        int32_t left = over - GlobalConfig::lastServerTime();
        shengyutime.text(left > 0 ? DateUtil::getPeriodTimes5All(left) : "活动已结束");
    }
};
struct ActivityType1View : ActivityList<Activity1itemView> {};
struct ActivityType2View : ActivityList<Activity2ItemView> {};
struct ActivityType4View : ActivityList<Activity4itemView> {};

const Registered<ActivityType1View> goals;
const Registered<ActivityType2View> exchanges;
const Registered<ActivityType4View> offers;

}  // namespace

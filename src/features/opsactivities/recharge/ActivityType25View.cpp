#include "features/opsactivities/window/ActivityPage.h"
#include "lianchonghaoli_listUI.h"
#include "lianchonghaoliUI.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/Button.h"
#include "velm/OfferRow.h"

namespace {

struct ActivityType25ListItems : lianchonghaoli_listUI {
    ActivityRow shown{};
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(img_wp1, 5, 1, SlotLook{.offx = 0});

    ActivityType25ListItems() {
        click(btn_peiyan, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        int32_t needed = shown.row.info2;
        lab_money.fillIn(needed);
        showShare(yichongzhi, std::min(daysReached(), needed), needed);
        setAwaditem(awards, shown.row.items);
        showClaim(btn_peiyan, yiwangcheng_01, shown.state());
        showIf(shown.state() != ActivityUtil::Done, yichongzhi);
    }
    // With the same amount a day.
    int32_t daysReached() const {
        int32_t days = 0;
        for (const ActivityItemOV& row : shown.activity->itemObjArr)
            if (row.info1 == shown.row.info1 && ActivityUtil::getState(*shown.activity, row) != ActivityUtil::Unreached)
                days = std::max(days, row.info2);
        return days;
    }
};

// Rewards for buying so many ingots on so many days. Each amount has a tab of its own.
struct ActivityType25View : ActivityPage<lianchonghaoliUI> {
    std::vector<int32_t> amounts;
    std::vector<Button*> buttons;
    size_t selected = 0;

    void redraw() override {
        tou.show(activity);
        std::vector<int32_t> all;
        for (const ActivityItemOV& row : activity.itemObjArr)
            if (!has(all, row.info1)) all.push_back(row.info1);
        if (all != amounts) showAmounts(all);
        for (size_t i = 0; i < amounts.size(); ++i)
            showTishi(*buttons[i], any(rowsOfAmount(amounts[i]), isDue), buttons[i]->width() - 22, -2);
        if (!amounts.empty()) select(selected);
    }
    static std::string inYuan(int32_t amount) { return std::to_string(amount / 100) + "元"; }
    static bool isDue(const ActivityRow& row) { return row.state() == ActivityUtil::Claimable; }

    void showAmounts(const std::vector<int32_t>& all) {
        anniu.removeAllChild();
        buttons.clear();
        amounts = all;
        selected = 0;
        for (int32_t amount : amounts) {
            auto& button = anniu.add<Button>();
            button.set("skin", "png.comp.btn.btn_yeqian");
            button.set("stateNum", "2");
            button.label(inYuan(amount));
            click(button, [this, place = buttons.size()] {
                list_item.scrollTo(0);
                select(place);
            });
            buttons.push_back(&button);
        }
    }
    std::vector<ActivityRow> rowsOfAmount(int32_t amount) const {
        std::vector<ActivityRow> rows = rowsOf(activity);
        drop(rows, [&](const ActivityRow& row) { return row.row.info1 != amount; });
        return rows;
    }
    void select(size_t place) {
        selected = place;
        for (size_t i = 0; i < buttons.size(); ++i) buttons[i]->selected(i == place);
        std::vector<ActivityRow> rows = rowsOfAmount(amounts[place]);
        clip_num.text(inYuan(amounts[place]));
        showBest(rows);
        sortByState(rows);
        list_item.array<ActivityType25ListItems>(std::move(rows));
    }
    // The last thing for him of the last row that brings many; else of the last one.
    void showBest(const std::vector<ActivityRow>& rows) {
        constexpr size_t many = 4;
        const ActivityItemOV* best = &rows.back().row;
        for (const ActivityRow& row : rows)
            if (row.row.items.size() >= many) best = &row.row;
        ItemCount prize = firstSuited({best->items.rbegin(), best->items.rend()});
        prize.cid ? img_wp1.show(prize.cid, prize.count) : img_wp1.clear();
        clip_num1.text("累计" + std::to_string(best->info2) + "天");
    }
};

const ActivityTab<ActivityType25View> daily(ActivityVO::DailyRecharge);
const OfferRow<ActivityType25ListItems, ActivityRow> amountRow;

}  // namespace

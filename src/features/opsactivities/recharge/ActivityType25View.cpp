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
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardSlotImage, 5, 1, SlotLook{.offx = 0});

    ActivityType25ListItems() {
        click(claimButton, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        int32_t neededDays = shown.row.info2;
        goalLabel.fillIn(neededDays);
        showShare(daysLabel, std::min(reachedDays(), neededDays), neededDays);
        setAwaditem(rewards, shown.row.items);
        showClaim(claimButton, claimedImage, shown.state());
        showIf(shown.state() != ActivityUtil::Done, daysLabel);
    }
    // The server doesn't send on how many days the player has bought this amount. At least it is the largest number of
    // days among the rewards for this amount that he has reached.
    int32_t reachedDays() const {
        int32_t days = 0;
        for (const ActivityItemOV& row : shown.activity->itemObjArr) {
            bool isReached = ActivityUtil::getState(*shown.activity, row) != ActivityUtil::Unreached;
            if (row.info1 == shown.row.info1 && isReached) days = std::max(days, row.info2);
        }
        return days;
    }
};

// The page with rewards for buying an amount of ingots on a number of days. There is a button for each amount, which
// shows its rewards.
struct ActivityType25View : ActivityPage<lianchonghaoliUI> {
    std::vector<int32_t> amounts;
    std::vector<Button*> buttons;
    size_t selected = 0;  // the index of the amount

    void redraw() override {
        activityHead.show(activity);
        std::vector<int32_t> newAmounts;
        for (const ActivityItemOV& row : activity.itemObjArr)
            if (!has(newAmounts, row.info1)) newAmounts.push_back(row.info1);
        if (newAmounts != amounts) addButtons(newAmounts);
        for (size_t i = 0; i < amounts.size(); ++i)
            showTishi(*buttons[i], any(rowsOfAmount(amounts[i]), isClaimable), buttons[i]->width() - 22, -2);
        if (!amounts.empty()) select(selected);
    }
    static std::string inYuan(int32_t amount) { return std::to_string(amount / 100) + "元"; }
    static bool isClaimable(const ActivityRow& row) { return row.state() == ActivityUtil::Claimable; }

    // Replaces the buttons for the amounts.
    void addButtons(const std::vector<int32_t>& newAmounts) {
        amountButtonsBox.removeAllChild();
        buttons.clear();
        amounts = newAmounts;
        selected = 0;
        for (int32_t amount : amounts) {
            auto& button = amountButtonsBox.add<Button>();
            button.set("skin", "png.comp.btn.btn_yeqian");
            button.set("stateNum", "2");
            button.label(inYuan(amount));
            click(button, [this, index = buttons.size()] {
                rewardList.scrollTo(0);
                select(index);
            });
            buttons.push_back(&button);
        }
    }
    std::vector<ActivityRow> rowsOfAmount(int32_t amount) const {
        std::vector<ActivityRow> rows = rowsOf(activity);
        drop(rows, [&](const ActivityRow& row) { return row.row.info1 != amount; });
        return rows;
    }
    void select(size_t index) {
        selected = index;
        for (size_t i = 0; i < buttons.size(); ++i) buttons[i]->selected(i == index);
        std::vector<ActivityRow> rows = rowsOfAmount(amounts[index]);
        amountLabel.text(inYuan(amounts[index]));
        showGrandPrize(rows);
        sortByState(rows);
        rewardList.array<ActivityType25ListItems>(std::move(rows));
    }
    // The grand prize is the last item of a reward that the player can use. It comes from the last reward with at least
    // four items, or from the last reward if there is none.
    void showGrandPrize(const std::vector<ActivityRow>& rows) {
        constexpr size_t manyItems = 4;
        const ActivityItemOV* reward = &rows.back().row;
        for (const ActivityRow& row : rows)
            if (row.row.items.size() >= manyItems) reward = &row.row;
        ItemCount prize = firstSuited({reward->items.rbegin(), reward->items.rend()});
        if (prize.cid) grandPrizeSlot.show(prize.cid, prize.count);
        else grandPrizeSlot.clear();
        grandPrizeDaysLabel.text("累计" + std::to_string(reward->info2) + "天");
    }
};

const ActivityTab<ActivityType25View> daily(ActivityVO::DailyRecharge);
const OfferRow<ActivityType25ListItems, ActivityRow> amountRow;

}  // namespace

#include "base/text.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "kaifu_lianxuchongzhi_list_01UI.h"
#include "kaifu_lianxuchongzhiUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "script/session.h"
#include "tips_kaifu_lianxuchongzhiUI.h"
#include "velm/OfferRow.h"

namespace {

// A small window with the whole reward of a row, whose own slots may not show all items. Any tap closes it.
struct ActivityType7Tips : TapAway<tips_kaifu_lianxuchongzhiUI> {
    enum Kind { ByDays, ByAmount };
    BaseBoxpanel& rewards =
        addOver<BaseBoxpanel>(rewardSlotImage, 3, 2, SlotLook{.offx = 6, .skin = "png.comp.gezi_x1"});

    ActivityType7Tips() {
        click(*this, [this] { close(); });
    }
    // `kind` tells whether the text names the days and the ingots, or only the ingots.
    void setInitData(const ActivityItemOV& row, Kind kind = ByDays, int32_t days = 0) {
        constexpr int32_t byAmountText = 21094, byDaysText = 21095;
        int32_t ingots = row.info1;
        goalLabel.text(kind == ByAmount ? language(byAmountText, ingots) : language(byDaysText, days, ingots));
        auto [items, counts] = listsOf(row.items);
        setAwaditem(rewards, items, counts, false);
        show();
    }
};

struct Activity7Item : kaifu_lianxuchongzhi_list_01UI {
    ActivityRow shown{};
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardSlotImage, 4, 1, SlotLook{.offx = 3});

    Activity7Item() {
        click(claimButton, [this] { shown.claim(); });
        // The whole area to the left of the slots takes taps.
        goalLabel.uirect = Rectangle{0, 0, rewardSlotImage.x() - goalLabel.x(), height() - goalLabel.y()};
        click(goalLabel, [this] {
            session<ActivityType7Tips>().setInitData(shown.row, ActivityType7Tips::ByDays, shown.row.info2);
        });
    }
    // Shows the reward, and on how many of the needed days the player has bought enough ingots.
    void dataSource(const ActivityRow& row) {
        shown = row;
        int32_t ingotsPerDay = row.row.info1, neededDays = row.row.info2, days = row.row.myInfo2;
        setAwaditem(rewards, row.row.items);
        goalLabel.text(fillIn(row.activity->info, {std::to_string(neededDays)}));
        ingotsLabel.fillIn(ingotsPerDay);
        daysLabel.text(share(days, neededDays));
        daysLabel.color(Color::PALE_RED);
        showClaim(claimButton, claimedImage, row.state());
        bool isReached = row.state() != ActivityUtil::Unreached;
        showIf(!isReached, daysLabel);
        if (!isReached) showIf(false, claimButton);
    }
};

// The page with rewards for buying a sum of ingots each day, on a number of days.
struct ActivityType7View : ActivityPage<kaifu_lianxuchongzhiUI> {
    void removedFromStage() override {
        if (session<ActivityType7Tips>().isPopup()) session<ActivityType7Tips>().close();
    }
    void redraw() override {
        activityHead.show(activity);
        std::vector<ActivityRow> rows = rowsOf(activity);
        boughtIngotsLabel.fillIn(rows.empty() ? 0 : rows[0].row.myInfo1);
        sortByState(rows);
        rewardList.array<Activity7Item>(std::move(rows));
    }
};
const ActivityTab<ActivityType7View> days(ActivityVO::RechargeDays);
const OfferRow<Activity7Item, ActivityRow> daysRow;
const OfferAs showTip(
    "ActivityType7Tips.setInitData",
    [](ActivityRow row, ActivityType7Tips::Kind kind, int32_t days) {
        session<ActivityType7Tips>().setInitData(row.row, kind, days);
    },
    0, 0);

}  // namespace

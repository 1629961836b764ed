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

// What a row brings, where its slots don't show all. Any tap closes it.
struct ActivityType7Tips : TapAway<tips_kaifu_lianxuchongzhiUI> {
    enum Kind { ByDays, ByAmount };
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(img_wp1, 3, 2, SlotLook{.offx = 6, .skin = "png.comp.gezi_x1"});

    ActivityType7Tips() {
        click(*this, [this] { close(); });
    }
    void setInitData(const ActivityItemOV& row, Kind kind = ByDays, int32_t days = 0) {
        constexpr int32_t byAmount = 21094, byDays = 21095;
        lab_ms.text(kind == ByAmount ? language(byAmount, row.info1) : language(byDays, days, row.info1));
        auto [items, counts] = listsOf(row.items);
        setAwaditem(awards, items, counts, false);
        show();
    }
};

struct Activity7Item : kaifu_lianxuchongzhi_list_01UI {
    ActivityRow shown{};
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(img_wp1, 4, 1, SlotLook{.offx = 3});

    Activity7Item() {
        click(btn_peiyan, [this] { shown.claim(); });
        lab_day.uirect =
            Rectangle{0, 0, img_wp1.x() - lab_day.x(), height() - lab_day.y()};  // all that is left of them
        click(lab_day, [this] {
            session<ActivityType7Tips>().setInitData(shown.row, ActivityType7Tips::ByDays, shown.row.info2);
        });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        setAwaditem(awards, row.row.items);
        lab_day.text(fillIn(row.activity->info, {std::to_string(row.row.info2)}));
        clip_yb.fillIn(row.row.info1);
        lab_yb.text(share(row.row.myInfo2, row.row.info2));
        lab_yb.color(Color::PALE_RED);
        showClaim(btn_peiyan, yiwangcheng_01, row.state());
        bool isReached = row.state() != ActivityUtil::Unreached;
        showIf(!isReached, lab_yb);
        if (!isReached) showIf(false, btn_peiyan);
    }
};

// For buying so many ingots a day, on so many days.
struct ActivityType7View : ActivityPage<kaifu_lianxuchongzhiUI> {
    void removedFromStage() override {
        if (session<ActivityType7Tips>().isPopup()) session<ActivityType7Tips>().close();
    }
    void redraw() override {
        tou.show(activity);
        std::vector<ActivityRow> rows = rowsOf(activity);
        lab_yichong.fillIn(rows.empty() ? 0 : rows[0].row.myInfo1);
        sortByState(rows);
        list_item.array<Activity7Item>(std::move(rows));
    }
};
const ActivityTab<ActivityType7View> days(ActivityVO::RechargeDays);
const OfferRow<Activity7Item, ActivityRow> daysRow;
const OfferAs showsAll(
    "ActivityType7Tips.setInitData",
    [](ActivityRow row, ActivityType7Tips::Kind kind, int32_t days) {
        session<ActivityType7Tips>().setInitData(row.row, kind, days);
    },
    0, 0);

}  // namespace

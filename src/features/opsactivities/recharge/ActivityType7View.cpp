#include "base/text.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "kaifu_lianxuchongzhi_list_01UI.h"
#include "kaifu_lianxuchongzhiUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"

namespace {

struct Activity7Item : kaifu_lianxuchongzhi_list_01UI {
    const std::string amount = clip_yb.text();
    ActivityRow shown{};
    BaseBoxpanel& awards = add<BaseBoxpanel>(4, 1, SlotLook{.offx = 3, .autohide = true});

    Activity7Item() {
        awards.setPosition(img_wp1.x(), img_wp1.y());
        click(btn_peiyan, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        showItems(awards, row.row.items);
        lab_day.text(fillIn(row.activity->info, {std::to_string(row.row.info2)}));
        clip_yb.text(fillIn(amount, {std::to_string(row.row.info1)}));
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
    const std::string sum = lab_yichong.text();

    void redraw() override {
        tou.show(activity);
        std::vector<ActivityRow> rows = rowsOf(activity);
        lab_yichong.text(fillIn(sum, {std::to_string(rows.empty() ? 0 : rows[0].row.myInfo1)}));
        sortByState(rows);
        list_item.array<Activity7Item>(std::move(rows));
    }
};
const ActivityTab<ActivityType7View> days(ActivityVO::RechargeDays);

}  // namespace

#include "choujiang1_huodongUI.h"
#include "choujiang1_listUI.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "gamedata/MoneyUtil.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "velm/OfferRow.h"

namespace {

struct Step {
    ActivityRow row;
    bool isLast;  // of those that were taken
};
struct Activity22items : choujiang1_listUI {
    void dataSource(const Step& step) {
        const ActivityItemOV& row = step.row.row;
        if (!row.items.empty()) item_icon.show(row.items[0].cid, row.items[0].count);
        item_icon.itemSelect(step.row.state() == ActivityUtil::Done);
        lab_ci.text(row.info1 ? std::to_string(row.info1) : "免费");
        showIf(step.isLast, xuanzhong);
    }
};

// A path of prizes that is walked step by step. Some steps are free, others open with the ingots that one buys.
struct ActivityType22View : ActivityPage<choujiang1_huodongUI> {
    int32_t next = 0, available = 0;

    ActivityType22View() {
        click(btn_kaishi, [this] {
            if (available <= 0) return alertLanguage(Texts::rechargeFirst);
            btn_kaishi.disabled(true);
            SendEvent(Events::GETACTIVITY_AWARD, activity.id, next);
        });
    }
    void redraw() override {
        tou.show(activity);
        std::vector<ActivityRow> rows = rowsOf(activity);
        int32_t freeSteps = 0, boughtSteps = 0;
        next = 0;
        for (const ActivityRow& row : rows) {
            if (row.state() == ActivityUtil::Done) next = row.index + 1;
            else if (!row.row.info1) ++freeSteps;
            else if (row.row.myInfo1 >= row.row.info1) ++boughtSteps;
        }
        available = next < static_cast<int32_t>(rows.size()) ? freeSteps + boughtSteps : 0;
        lab_1.fillIn(freeSteps);
        lab_4.fillIn(boughtSteps);
        lab_2.fillIn(rows.empty() ? "0" : MoneyUtil::getMoneyShowStr(rows.back().row.myInfo1));
        btn_kaishi.disabled(next >= static_cast<int32_t>(rows.size()));
        showTishi(btn_kaishi, available > 0, btn_kaishi.width() - 24, -2);
        std::vector<Step> steps;
        for (ActivityRow& row : rows) steps.push_back({row, row.index + 1 == next});
        lu.array<Activity22items>(std::move(steps));
    }
};

const ActivityTab<ActivityType22View> path(ActivityVO::RechargePath);
const OfferRow<Activity22items> stepRow([](const Value& told) {
    return Step{fromScript<ActivityRow>(fromValue(told)), false};
});

}  // namespace

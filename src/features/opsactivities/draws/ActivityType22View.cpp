#include "choujiang1_huodongUI.h"
#include "choujiang1_listUI.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "gamedata/MoneyUtil.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "velm/OfferRow.h"

namespace {

// A step of the path, with its prize.
struct PathStep {
    ActivityRow row;
    bool isPosition;  // the last step that the player has taken
};
struct Activity22items : choujiang1_listUI {
    void dataSource(const PathStep& step) {
        const ActivityItemOV& row = step.row.row;
        if (!row.items.empty()) prizeSlot.show(row.items[0].cid, row.items[0].count);
        prizeSlot.itemSelect(step.row.state() == ActivityUtil::Done);
        priceLabel.text(row.info1 ? std::to_string(row.info1) : "免费");
        showIf(step.isPosition, positionImage);
    }
};

// A path of prizes, which the player walks step by step. Some steps are free, the others open when he has bought enough
// ingots.
struct ActivityType22View : ActivityPage<choujiang1_huodongUI> {
    int32_t nextStep = 0;
    int32_t openSteps = 0;  // how many steps the player can take now

    ActivityType22View() {
        click(stepButton, [this] {
            if (openSteps <= 0) return alertLanguage(Texts::rechargeFirst);
            stepButton.disabled(true);
            SendEvent(Events::GETACTIVITY_AWARD, activity.id, nextStep);
        });
    }
    void redraw() override {
        activityHead.show(activity);
        std::vector<ActivityRow> rows = rowsOf(activity);
        countSteps(rows);
        int32_t boughtIngots = rows.empty() ? 0 : rows.back().row.myInfo1;
        boughtIngotsLabel.fillIn(MoneyUtil::getMoneyShowStr(boughtIngots));
        stepButton.disabled(nextStep >= std::ssize(rows));
        showTishi(stepButton, openSteps > 0, stepButton.width() - 24, -2);
        std::vector<PathStep> steps;
        for (ActivityRow& row : rows) steps.push_back({row, row.index + 1 == nextStep});
        stepList.array<Activity22items>(std::move(steps));
    }
    // Finds the next step, and counts the free steps and those that the player has opened by buying ingots.
    void countSteps(const std::vector<ActivityRow>& rows) {
        int32_t freeSteps = 0, boughtSteps = 0;
        nextStep = 0;
        for (const ActivityRow& row : rows) {
            int32_t neededIngots = row.row.info1;
            if (row.state() == ActivityUtil::Done) nextStep = row.index + 1;
            else if (!neededIngots) ++freeSteps;
            else if (row.row.myInfo1 >= neededIngots) ++boughtSteps;
        }
        bool isAtEnd = nextStep >= std::ssize(rows);
        openSteps = isAtEnd ? 0 : freeSteps + boughtSteps;
        freeStepsLabel.fillIn(freeSteps);
        boughtStepsLabel.fillIn(boughtSteps);
    }
};

const ActivityTab<ActivityType22View> path(ActivityVO::RechargePath);
const OfferRow<Activity22items> stepRow([](const Value& told) {
    return PathStep{fromScript<ActivityRow>(fromValue(told)), false};
});

}  // namespace

#include "base/text.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "migong_huodongUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"

namespace {

using All = XinHuoDongGanS;

int32_t rechargedToday() { return session<All>().special(All::RechargedToday); }

// Some steps are free. The others open when the player has bought enough ingots today.
bool isFree(const Value& row) { return !row.i("special_condition"); }
bool canTake(const ShownRow& step) { return !step.isDone() && step.data.i("special_condition") <= rechargedToday(); }

// The page of the maze (迷宫), a path of prizes that the player walks step by step.
class XinMigongChouJianView : public migong_huodongUI, public ActivityRowsPanel {
public:
    XinMigongChouJianView() {
        addChild(positionImage);  // above the steps
        click(stepButton, &XinMigongChouJianView::takeStep);
    }

private:
    // Shows the steps with their prizes, and how many of them the player can take now.
    void redraw() override {
        showTime();
        std::vector<ShownRow> steps = rows();
        if (steps.empty()) return;
        steps.resize(std::min(steps.size(), stepView.size()));
        for (size_t i = 0; i < stepView.size(); ++i) {
            showIf(i < steps.size(), *stepView[i]);
            if (i < steps.size()) stepView[i]->setData(steps[i].data, steps[i].state);
        }
        openSteps_ = std::ranges::count_if(steps, canTake);
        auto freeSteps =
            std::ranges::count_if(steps, [](const ShownRow& step) { return canTake(step) && isFree(step.data); });
        freeStepsLabel.fillIn(freeSteps);
        boughtStepsLabel.fillIn(openSteps_ - freeSteps);
        rechargedLabel.fillIn(MoneyUtil::getMoneyShowStr(rechargedToday()));
        showTishi(stepButton, openSteps_ > 0, stepButton.width() - 24, 0);
        bool isAtEnd = std::ranges::all_of(steps, &ShownRow::isDone);
        stepButton.disabled(isAtEnd);
        showPosition(steps);
    }
    void showTime() {
        bool isEndless = !info().i("time_type");
        if (isEndless) {
            timeLeft_.stop();
            timeLeftLabel.text(activityTime(hid_));
        } else timeLeft_.start(activityLeft(hid_));
    }
    // Marks the last step that the player has taken, and keeps the next one.
    void showPosition(const std::vector<ShownRow>& steps) {
        size_t next = 0;
        for (size_t i = 0; i < steps.size(); ++i)
            if (steps[i].isDone()) next = i + 1;
        showIf(next > 0, positionImage);
        if (next < steps.size()) nextStep_ = steps[next];
        if (!next) return;
        const UIBase3D& lastStep = *stepView[next - 1];
        positionImage.setPosition(lastStep.x() + 1, lastStep.y() + 1);
    }
    void takeStep() {
        if (!openSteps_) return alertLanguage(Texts::rechargeFirst);
        nextStep_.claim();
    }

    Countdown timeLeft_{timeLeftLabel, DateUtil::getPeriodTimes2};
    int64_t openSteps_ = 0;  // how many steps the player can take now
    ShownRow nextStep_;
};

const ActivityKind<XinMigongChouJianView> xinMigongChouJianView(61);
const Registered<XinMigongChouListItiem1> step;
const Offer<&XinMigongChouListItiem1::setData> stepForScripts;

}  // namespace

void XinMigongChouListItiem1::setData(const Value& row, int32_t state) {
    bool isTaken = state >= XinHuoDong::Taken;
    prizeSlot.show(row["award_items"][0].i(), row["award_num"][0].d());
    showIf(isTaken, takenImage);
    showIf(row["award_items"][0].s() == starImage.name, starImage);  // its name is the id of an item
    showIf(!isTaken && !isFree(row), goalLabel);
    goalLabel.text("充值" + row["special_condition"].s());
}

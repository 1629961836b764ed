#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Prompts.h"
#include "huodong_tejieUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TeJieStage.h"

namespace {

// The page with the rewards for the stages of the special rings (特戒). Two activities have such a page.
struct StageRewards : huodong_tejieUI {
    TeJieStage& stage = stageBox.add<TeJieStage>();
    BaseBoxpanel& rewards = add<BaseBoxpanel>(3, 1);

    StageRewards() {
        constexpr double skillTop = 314;  // higher than usual, because the page shows no stars
        stage.view_jineng.y(skillTop);
        rewards.y(rewardsBox.y());
        rewards.targetObj(claimButton.x(), claimButton.width());
        stage.changeHandler(then(&StageRewards::showStage));
        click(activateButton, [] { Prompts::openPanel("tejie", 0); });
        click(claimButton, [this] { claimStage(static_cast<size_t>(stage.selectIndex())); });
    }
    void startOver() override { hasStage = false; }
    // Shows `firstStage` when the page opens. Later the stage to which the player has turned stays.
    void select(int32_t firstStage, size_t stageCount) {
        stage.most = static_cast<int32_t>(stageCount);
        stage.select(hasStage ? stage.selectIndex() : firstStage);
        hasStage = true;
        showStage();
    }
    void showStage() {
        showIf(stage.isDone(), activeImage);
        showIf(!stage.isDone(), activateButton);
        showReward(static_cast<size_t>(stage.selectIndex()));
    }
    virtual void showReward(size_t stageIndex) = 0;
    virtual void claimStage(size_t stageIndex) = 0;

    bool hasStage = false;  // a stage was selected since the page was opened
};

// The page in the operator's window. It opens on the last stage that the player has reached.
struct ActivityType11View : ActivityPage<StageRewards> {
    std::vector<ActivityRow> rows;

    void redraw() override {
        activityHead.show(activity);
        rows = rowsOf(activity);
        int32_t lastReached = 0;
        for (const ActivityRow& row : rows)
            if (row.state() != ActivityUtil::Unreached) lastReached = row.index;
        select(lastReached, rows.size());
    }
    void showReward(size_t stageIndex) override {
        if (stageIndex >= rows.size()) return;
        setAwaditem(rewards, rows[stageIndex].row.items);
        showClaim(claimButton, claimedImage, rows[stageIndex].state());
    }
    void claimStage(size_t stageIndex) override {
        if (stageIndex < rows.size()) rows[stageIndex].claim();
    }
};

// The page among the goals of a new server. It opens on the first stage with a reward that the player can claim, or
// else on the first stage that he hasn't reached.
struct XinTeJieLevelView : StageRewards, ActivityRowsPanel {
    std::vector<ShownRow> shownRows;

    void redraw() override {
        activityHead.show(hid_);
        shownRows = rows();
        std::vector<ShownRow> sorted = byState(shownRows);
        if (sorted.empty()) return;
        select(sorted[0].isDone() ? 0 : sorted[0].place, shownRows.size());
    }
    void showReward(size_t stageIndex) override {
        if (stageIndex >= shownRows.size()) return;
        const ShownRow& row = shownRows[stageIndex];
        setAwaditem(rewards, row.data["award_items"], row.data["award_num"]);
        showClaim(claimButton, claimedImage, static_cast<ActivityUtil::State>(std::clamp(row.state, 0, 2)));
    }
    void claimStage(size_t stageIndex) override {
        if (stageIndex < shownRows.size()) shownRows[stageIndex].claim();
    }
};

const ActivityTab<ActivityType11View> refined(ActivityVO::SpecialSkill);
const ActivityKind<XinTeJieLevelView> goals(55);

}  // namespace

#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Prompts.h"
#include "huodong_tejieUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TeJieStage.h"

namespace {

// Rewards for the stages of the special rings.
struct StageRewards : huodong_tejieUI {
    TeJieStage& stage = view_jieduan.add<TeJieStage>();
    BaseBoxpanel& awards = add<BaseBoxpanel>(3, 1);

    StageRewards() {
        constexpr double withoutStars = 314;
        stage.view_jineng.y(withoutStars);
        awards.y(item1.y());
        awards.targetObj(but_shengji.x(), but_shengji.width());
        stage.changeHandler(then(&StageRewards::showStage));
        click(but_jh, [] { Prompts::openPanel("tejie", 0); });
        click(but_shengji, [this] { claimStage(static_cast<size_t>(stage.selectIndex())); });
    }
    void startOver() override { hasBegun = false; }
    // The player stays where he turns to.
    void select(int32_t first, size_t most) {
        stage.most = static_cast<int32_t>(most);
        stage.select(std::exchange(hasBegun, true) ? stage.selectIndex() : first);
        showStage();
    }
    void showStage() {
        showIf(stage.isDone(), yijihuo);
        showIf(!stage.isDone(), but_jh);
        showReward(static_cast<size_t>(stage.selectIndex()));
    }
    virtual void showReward(size_t index) = 0;
    virtual void claimStage(size_t index) = 0;

    bool hasBegun = false;
};

// Those that the operator gives for some days. It opens on the last stage that the player has reached.
struct ActivityType11View : ActivityPage<StageRewards> {
    std::vector<ActivityRow> rows;

    void redraw() override {
        tou.show(activity);
        rows = rowsOf(activity);
        int32_t last = 0;
        for (const ActivityRow& row : rows)
            if (row.state() != ActivityUtil::Unreached) last = row.index;
        select(last, rows.size());
    }
    void showReward(size_t index) override {
        if (index >= rows.size()) return;
        setAwaditem(awards, rows[index].row.items);
        showClaim(but_shengji, ylq, rows[index].state());
    }
    void claimStage(size_t index) override {
        if (index < rows.size()) rows[index].claim();
    }
};

// Those of the goals for a new server. It opens on the first stage with something to take, or else to do.
struct XinTeJieLevelView : StageRewards, ActivityRowsPanel {
    std::vector<ShownRow> shownRows;

    void redraw() override {
        tou.show(hid_);
        shownRows = rows();
        std::vector<ShownRow> sorted = byState(shownRows);
        if (sorted.empty()) return;
        select(sorted[0].isDone() ? 0 : sorted[0].place, shownRows.size());
    }
    void showReward(size_t index) override {
        if (index >= shownRows.size()) return;
        const ShownRow& row = shownRows[index];
        setAwaditem(awards, row.data["award_items"], row.data["award_num"]);
        showClaim(but_shengji, ylq, static_cast<ActivityUtil::State>(std::clamp(row.state, 0, 2)));
    }
    void claimStage(size_t index) override {
        if (index < shownRows.size()) shownRows[index].claim();
    }
};

const ActivityTab<ActivityType11View> refined(ActivityVO::SpecialSkill);
const ActivityKind<XinTeJieLevelView> goals(55);

}  // namespace

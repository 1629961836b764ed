/*
 * Pairs a selector of ring stages with the reward of the selected stage. A redraw loads the rows
 * and selects a stage, then shows its items and buttons; a change of the selector shows them
 * again. Claiming acts on the same selected row.
 */
#include "features/forge/skills/TeJieStage.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Prompts.h"
#include "huodong_tejieUI.h"
#include "screens/widgets/BaseBoxpanel.h"

namespace {

// Rewards for the stages of the special rings.
struct ActivityType11View : ActivityPage<huodong_tejieUI> {
    TeJieStage& stage = view_jieduan.add<TeJieStage>();
    BaseBoxpanel& awards = add<BaseBoxpanel>(3, 1, SlotLook{.autohide = true});
    int32_t shown = 0;  // the activity

    ActivityType11View() {
        awards.setPosition(item1.x(), item1.y());
        stage.changeHandler(then(&ActivityType11View::showTeJie));
        click(but_jh, [] { Prompts::openPanel("tejie", 0); });
        click(but_shengji, [this] {
            if (const ActivityRow* row = selected()) row->claim();
        });
    }
    // Opens on the last stage that he has reached, and stays where he turns to.
    void redraw() override {
        tou.show(activity);
        rows = rowsOf(activity);
        // Stores the new id and compares the old one, so only a different activity moves the
        // selection: with rows 0 to 2 reached it opens on 2, with none on 0.
        if (std::exchange(shown, activity.id) != activity.id) {
            int32_t last = 0;
            for (const ActivityRow& row : rows)
                if (row.state() != ActivityUtil::Unreached) last = row.index;
            stage.select(last);
        } else stage.select(stage.selectIndex());
        showTeJie();
    }
    const ActivityRow* selected() const {
        // A negative index becomes a huge size_t and fails the bound check too. The returned
        // pointer refers into `rows`, which the next redraw replaces.
        auto place = static_cast<size_t>(stage.selectIndex());
        return place < rows.size() ? &rows[place] : nullptr;
    }
    void showTeJie() {
        showIf(stage.isDone(), yijihuo), showIf(!stage.isDone(), but_jh);
        const ActivityRow* row = selected();
        if (!row) return;
        showItems(awards, row->row.items);
        showClaim(but_shengji, ylq, row->state());
    }

    std::vector<ActivityRow> rows;
};

const ActivityTab<ActivityType11View> refined(ActivityVO::SpecialSkill);

}  // namespace

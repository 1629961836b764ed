/*
 * Shows how many ingots the player has bought since the merge and which rewards this total
 * reaches. Each redraw reads the total again and builds a line of text and progress for every
 * merge row. It also runs when a new activity list arrives.
 */
#include "gamedata/MoneyUtil.h"
#include "screens/panels/events.h"
#include "screens/panels/RewardPage.h"
#include "script/session.h"
#include "tehui_leijichongzhiUI.h"

namespace {

using All = XinHuoDongGanS;

// The page with rewards for the ingots that the player has bought since the server was merged.
class XinHefuCZView : public tehui_leijichongzhiUI, public ActivityRowsPanel {
public:
    XinHefuCZView() {
        click(rechargeButton, [] { MoneyUtil::chongzhi(); });
        addEvent(Events::return_xinhuodonglist, &XinHefuCZView::redraw);
    }

private:
    void redraw() override {
        introduce(descriptionLabel, periodLabel, true);
        std::string bought = std::to_string(session<All>().special(All::RechargedSinceMerge));
        rechargedLabel.text(bought);
        std::vector<RewardLine> lines;
        for (const ShownRow& row : byState(mergeRows())) {
            std::string needed = row.data["get_condition1"].s();
            // With 500 bought and 1000 needed, the progress reads "500/1000".
            lines.push_back({row, fillIn(row.data.s("special_condition_desc"), {needed}), bought + "/" + needed});
        }
        // Without rows the list keeps what it showed before.
        if (!lines.empty()) showRewards(rewardList, std::move(lines));
    }
};
const ActivityKind<XinHefuCZView> xinHefuCZView(14);

}  // namespace

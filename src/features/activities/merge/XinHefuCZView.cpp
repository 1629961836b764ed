#include "gamedata/MoneyUtil.h"
#include "screens/panels/events.h"
#include "screens/panels/RewardPage.h"
#include "script/session.h"
#include "tehui_leijichongzhiUI.h"

namespace {

using All = XinHuoDongGanS;

// For all that the player has recharged since the merge.
class XinHefuCZView : public tehui_leijichongzhiUI, public ActivityRowsPanel {
public:
    XinHefuCZView() {
        click(but_chongzhi, [] { MoneyUtil::chongzhi(); });
        addEvent(Events::return_xinhuodonglist, &XinHefuCZView::redraw);
    }

private:
    void redraw() override {
        introduce(shuoming, time, true);
        std::string has = std::to_string(session<All>().special(All::RechargedSinceMerge));
        lab_leiji.text(has);
        std::vector<RewardLine> lines;
        for (const ShownRow& row : byState(mergeRows())) {
            std::string needs = row.data["get_condition1"].s();
            lines.push_back({row, fillIn(row.data.s("special_condition_desc"), {needs}), has + "/" + needs});
        }
        if (!lines.empty()) showRewards(list_xz, std::move(lines));
    }
};
const ActivityKind<XinHefuCZView> xinHefuCZView(14);

}  // namespace

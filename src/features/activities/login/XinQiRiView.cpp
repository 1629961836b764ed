/*
 * Shows one reward for each login day and lets the player claim the reward of the selected day. A
 * redraw reads the rows anew, picks the day that matters most to the player and fills the list.
 * Selecting a day then runs select, which updates the large picture, the effect, the items and the
 * claim button from that day's row.
 */
#include "animations/GameClip2D.h"
#include "kaifumubiao_meiridengluUI.h"
#include "qiridenglu_tianshuUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/showReward.h"

namespace {

struct QiRiListItem : qiridenglu_tianshuUI {
    void dataSource(const ShownRow& day) {
        constexpr int32_t dayNumbers = 190014;  // 一, 二, 三 and so on
        dayLabel.fillIn(languageList(dayNumbers, static_cast<size_t>(day.place)));
        descriptionLabel.text(day.data.s("special_condition_desc"));
        rewardClip.index(day.place);
        showTishi(*this, day.isDue(), width() - 26, 2);
        showIf(day.isDone(), claimedImage);
    }
};

// The page with rewards for the first seven days on which the player logs in.
class XinQiRiView : public kaifumubiao_meiridengluUI, public ActivityRowsPanel {
public:
    XinQiRiView() {
        rewards_.targetObj(rewardsImage);
        light_.setPosition(rewardClip.x() + rewardClip.width() / 2, rewardClip.y() + rewardClip.height() / 2);
        light_.mouseEnabled = false;
        dayList.selectHandler(then(&XinQiRiView::select));
        dayList.clickRest = true;
        // Without a selected day a click does nothing.
        click(claimButton, [this] {
            if (auto* day = dayList.selectedItem<ShownRow>()) day->claim();
        });
    }

    void startOver() override { dayList.selectedIndex(-1); }

private:
    void redraw() override {
        std::vector<ShownRow> days = rows();
        if (days.empty()) return;
        // This has to come before the list is filled, because the rows are moved into it.
        int firstSelected = nextDay(days);
        dayList.array<QiRiListItem>(std::move(days));
        dayList.keep(firstSelected);
    }
    // The first day with a reward that the player can claim, or else the day after the last claimed one.
    static int nextDay(const std::vector<ShownRow>& days) {
        // If days 1 and 2 are claimed and no reward is due, this ends as 2, the index of day 3.
        int afterClaimed = 0;
        for (int day = 0; day < static_cast<int>(days.size()); ++day) {
            if (days[static_cast<size_t>(day)].isDue()) return day;
            if (days[static_cast<size_t>(day)].isDone()) afterClaimed = day + 1;
        }
        // With all seven days claimed, afterClaimed is 7, so the result is 6, the last index. The
        // list must not be empty, which redraw checks first.
        return std::min(afterClaimed, static_cast<int>(days.size()) - 1);
    }
    void select(int index) {
        auto* day = dayList.getItem<ShownRow>(index);
        // An index without a row leaves the shown day as it was.
        if (!day) return;
        dayClip.index(day->place);
        rewardClip.index(day->place);
        // The effects are numbered from 1 but places from 0, so place 0 loads qiridenglu_1.
        light_.setSourcedata("effect", "qiridenglu_" + std::to_string(day->place + 1), true);
        setAwaditem(rewards_, day->data["award_items"], day->data["award_num"]);
        showReward(day->state, claimButton, claimedImage, unreachedImage);
    }

    BaseBoxpanel& rewards_ = add<BaseBoxpanel>(5, 1);
    GameClip2D& light_ = add<GameClip2D>();
};
const OfferRow<QiRiListItem, ShownRow> dayRow;
const ActivityKind<XinQiRiView> xinQiRiView(1);

}  // namespace

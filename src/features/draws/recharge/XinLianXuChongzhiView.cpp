#include "base/text.h"
#include "features/draws/recharge/events.h"
#include "gamedata/Recharges.h"
#include "kaifu_lianxuchongzhi2UI.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/events.h"
#include "screens/panels/RewardPage.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "script/session.h"

namespace {

using All = XinHuoDongGanS;

// The page with rewards for buying ingots on several days. There are two series of rewards, the tracks. Each has a tab,
// and needs another number of ingots per day.
class XinLianXuChongzhiView : public kaifu_lianxuchongzhi2UI, public ActivityRowsPanel, public TellsRewards {
public:
    XinLianXuChongzhiView() {
        tabs_.addBtnArr({&tabButton1, &tabButton2});
        tabs_.setindex(0);
        addEvent({Events::return_xinhuodonglist, Events::up_liangxuchongzhi2}, &XinLianXuChongzhiView::redraw);
    }

private:
    std::vector<ShownRow> rowsOf(int track) const { return rows(Recharges::getLianxuCZArr(track, hid_)); }
    // Labels the tabs with the price per day, such as 6连充, and shows the selected one.
    void redraw() override {
        periodLabel.text(activityTime(hid_, true));
        rechargedLabel.fillIn(session<All>().special(All::RechargedToday));
        UIButton* buttons[] = {&tabButton1, &tabButton2};
        for (int track = 0; track < 2; ++track) {
            std::vector<ShownRow> rewards = rowsOf(track);
            if (!rewards.empty()) {
                double yuanPerDay = rewards.back().data.d("get_condition1") / 100;  // 100 ingots cost one yuan
                buttons[track]->label(Value(yuanPerDay).s() + "连充");
            }
            showTishi(*buttons[track], any(rewards, [](const ShownRow& row) { return row.isDue(); }), 106, 2);
        }
        if (tabs_.index() >= 0) showTrack(tabs_.index());
    }
    // The reward for the most days is also shown above the list.
    void showTrack(int track) {
        std::vector<ShownRow> rewards = rowsOf(track);
        if (rewards.empty()) return;
        const Value& grandPrize = rewards.back().data;
        grandPrizeLabel.text("连续充值" + grandPrize["special_condition"].s() + "天大奖");
        setAwaditem(grandPrize_, grandPrize["award_items"], grandPrize["award_num"]);
        std::vector<RewardLine> lines;
        for (const ShownRow& row : byState(rewards)) lines.push_back(lineOf(row));
        showRewards(rewardList, std::move(lines));
    }
    RewardLine lineOf(const ShownRow& row) const override {
        int32_t track = row.data.i("get_condition1_num") - 1;
        std::string neededDays = row.data["special_condition"].s();
        return {row, "每日充" + row.data["get_condition1"].s() + "元宝满" + neededDays + "天",
                std::to_string(Recharges::daysOf(track, row.hid)) + "/" + neededDays};
    }

    BaseBoxpanel& grandPrize_ = addOver<BaseBoxpanel>(rewardSlotImage, 5, 1, SlotLook{.offx = 3});
    TabPane& tabs_ = add<TabPane>(then([this](int track) {
                                      if (track >= 0) showTrack(track);
                                  }),
                                  false);
};
const ActivityKind<XinLianXuChongzhiView> xinLianXuChongzhiView(33);

}  // namespace

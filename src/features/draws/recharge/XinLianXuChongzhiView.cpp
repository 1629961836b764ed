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

// For recharging on many days. Each tab asks for another amount a day.
class XinLianXuChongzhiView : public kaifu_lianxuchongzhi2UI, public ActivityRowsPanel, public TellsRewards {
public:
    XinLianXuChongzhiView() {
        tabs_.addBtnArr({&btn_1, &btn_2});
        tabs_.setindex(0);
        addEvent({Events::return_xinhuodonglist, Events::up_liangxuchongzhi2}, &XinLianXuChongzhiView::redraw);
    }

private:
    void redraw() override {
        time.text(activityTime(hid_, true));
        lab_jr.fillIn(session<All>().special(All::RechargedToday));
        UIButton* buttons[] = {&btn_1, &btn_2};
        for (int track = 0; track < 2; ++track) {
            std::vector<ShownRow> days = rows(Recharges::getLianxuCZArr(track, hid_));
            if (!days.empty()) buttons[track]->label(Value(days.back().data.d("get_condition1") / 100).s() + "连充");
            showTishi(*buttons[track], any(days, [](const ShownRow& row) { return row.isDue(); }), 106, 2);
        }
        if (tabs_.index() >= 0) showTrack(tabs_.index());
    }
    // The last of the rewards, for the most days, stands above all.
    void showTrack(int track) {
        std::vector<ShownRow> days = rows(Recharges::getLianxuCZArr(track, hid_));
        if (days.empty()) return;
        const Value& last = days.back().data;
        lab_da.text("连续充值" + last["special_condition"].s() + "天大奖");
        setAwaditem(awards_, last["award_items"], last["award_num"]);
        std::vector<RewardLine> lines;
        for (const ShownRow& row : byState(days)) lines.push_back(lineOf(row));
        showRewards(list_cz, std::move(lines));
    }
    RewardLine lineOf(const ShownRow& row) const override {
        int32_t track = row.data.i("get_condition1_num") - 1;
        std::string needs = row.data["special_condition"].s();
        return {row, "每日充" + row.data["get_condition1"].s() + "元宝满" + needs + "天",
                std::to_string(Recharges::daysOf(track, row.hid)) + "/" + needs};
    }

    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(jiangli, 5, 1, SlotLook{.offx = 3});
    TabPane& tabs_ = add<TabPane>(then([this](int track) {
                                      if (track >= 0) showTrack(track);
                                  }),
                                  false);
};
const ActivityKind<XinLianXuChongzhiView> xinLianXuChongzhiView(33);

}  // namespace

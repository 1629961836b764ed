#include "base/lists.h"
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
class XinLianXuChongzhiView : public kaifu_lianxuchongzhi2UI, public ActivityRowsPanel {
public:
    XinLianXuChongzhiView() {
        awards_.setPosition(jiangli.x(), jiangli.y());
        tabs_.addBtnArr({&btn_1, &btn_2});
        tabs_.setindex(0);
        addEvent({Events::return_xinhuodonglist, Events::up_liangxuchongzhi2}, &XinLianXuChongzhiView::redraw);
    }

private:
    void redraw() override {
        time.text(activityTime(hid_, true));
        lab_jr.text(fillIn(today_, {std::to_string(session<All>().special(All::RechargedToday))}));
        UIButton* buttons[] = {&btn_1, &btn_2};
        for (int track = 0; track < 2; ++track) {
            auto rows = Recharges::getLianxuCZArr(track, hid_);
            if (!rows.empty()) buttons[track]->label(Value(rows.back().row.d("get_condition1") / 100).s() + "连充");
            showTishi(*buttons[track], any(rows, [this](auto& row) { return isDue(row); }), 106, 2);
        }
        if (tabs_.index() >= 0) showTrack(tabs_.index());
    }
    bool isDue(const All::Row& row) const { return session<All>().stateOf(hid_, row.kindex) == XinHuoDong::Claimable; }
    // The last of the rewards, for the most days, stands above all.
    void showTrack(int track) {
        auto rows = Recharges::getLianxuCZArr(track, hid_);
        const XinHuoDong* state = activity();
        if (rows.empty() || !state) return;
        const Value& last = rows.back().row;
        lab_da.text("连续充值" + last["special_condition"].s() + "天大奖");
        setAwaditem(awards_, last["award_items"], last["award_num"]);
        std::vector<RewardLine> lines;
        for (const auto& [row, index] : rows) {
            std::string days = row["special_condition"].s();
            ShownRow shown{row, index, state->stateOf(index), 0, hid_, ptype_};
            lines.push_back({std::move(shown), "每日" + row["get_condition1"].s() + "元宝满" + days + "天",
                             std::to_string(Recharges::daysOf(track, hid_)) + "/" + days});
        }
        sortBy(lines, [](const RewardLine& line) { return line.row.isDue() ? 0 : line.row.isDone() ? 2 : 1; });
        showRewards(list_cz, std::move(lines));
    }

    const std::string today_ = lab_jr.text();
    BaseBoxpanel& awards_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 3, .autohide = true});
    TabPane& tabs_ = add<TabPane>(then([this](int track) {
                                      if (track >= 0) showTrack(track);
                                  }),
                                  false);
};
const Registered<XinLianXuChongzhiView> xinLianXuChongzhiView;

}  // namespace

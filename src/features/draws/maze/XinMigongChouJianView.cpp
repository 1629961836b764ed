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

int32_t recharged() { return session<All>().special(All::RechargedToday); }

// Some steps are free, and others open to who has recharged so much today.
bool isFree(const Value& row) { return !row.i("special_condition"); }
bool isReached(const ShownRow& cell) { return cell.data.i("special_condition") <= recharged(); }

// A path of prizes, on which the player goes a step at a time.
class XinMigongChouJianView : public migong_huodongUI, public ActivityRowsPanel {
public:
    XinMigongChouJianView() {
        addChild(xuanzhong);
        click(btn_kaishi, &XinMigongChouJianView::advance);
    }

private:
    void redraw() override {
        bool isEndless = !info().i("time_type");
        if (isEndless) {
            left_.stop();
            lab_5.text(activityTime(hid_));
        } else left_.start(activityLeft(hid_));
        std::vector<ShownRow> cells = rows();
        if (cells.empty()) return;
        cells.resize(std::min(cells.size(), jl_.size()));
        for (size_t i = 0; i < jl_.size(); ++i) {
            showIf(i < cells.size(), *jl_[i]);
            if (i < cells.size()) jl_[i]->setData(cells[i].data, cells[i].state);
        }
        auto open = [](const ShownRow& cell) { return !cell.isDone() && isReached(cell); };
        auto steps = std::ranges::count_if(cells, open);
        auto free = std::ranges::count_if(cells, [&](auto& cell) { return open(cell) && isFree(cell.data); });
        lab_1.fillIn(free);
        lab_2.fillIn(MoneyUtil::getMoneyShowStr(recharged()));
        lab_4.fillIn(steps - free);
        steps_ = steps;
        showTishi(btn_kaishi, steps > 0, btn_kaishi.width() - 24, 0);
        btn_kaishi.disabled(!any(cells, [](auto& cell) { return !cell.isDone(); }));
        place(cells);
    }
    // On the cell that was reached last.
    void place(const std::vector<ShownRow>& cells) {
        auto next = std::find_if(cells.rbegin(), cells.rend(), std::mem_fn(&ShownRow::isDone)).base();
        showIf(next != cells.begin(), xuanzhong);
        if (next != cells.end()) next_ = *next;
        if (next == cells.begin()) return;
        const UIBase3D& reached = *jl_[next - cells.begin() - 1];
        xuanzhong.setPosition(reached.x() + 1, reached.y() + 1);
    }
    void advance() {
        if (!steps_) return alertLanguage(Texts::rechargeFirst);
        next_.claim();
    }

    Countdown left_{lab_5, DateUtil::getPeriodTimes2};
    int64_t steps_ = 0;  // that the player may go now
    ShownRow next_;
};

const ActivityKind<XinMigongChouJianView> xinMigongChouJianView(61);
const Registered<XinMigongChouListItiem1> step;
const Offer<&XinMigongChouListItiem1::setData> stepOfTheirs;  // for scripts

}  // namespace

void XinMigongChouListItiem1::setData(const Value& row, int32_t state) {
    bool isDone = state >= XinHuoDong::Taken;
    item_icon.show(row["award_items"][0].i(), row["award_num"][0].d());
    showIf(isDone, gou);
    showIf(row["award_items"][0].s() == nvshen.name, nvshen);
    showIf(!isDone && !isFree(row), lab_need);
    lab_need.text("充值" + row["special_condition"].s());
}

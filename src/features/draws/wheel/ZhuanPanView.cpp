#include "features/activities/frame/events.h"
#include "features/draws/wheel/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/Offers.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/events.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/PrizeWheel.h"
#include "velm/ObjFilterUtil.h"
#include "zhuanpanUI.h"

namespace {

using All = XinHuoDongGanS;

// Ingots that one buys or spends turn a wheel, until all of its prizes are won.
class ZhuanPanView : public zhuanpanUI {
public:
    ZhuanPanView() {
        click(btn_cj, &ZhuanPanView::draw);
        redrawOn(Events::return_xinhuodonglist, &ZhuanPanView::redraw);
        addEvent(Events::return_hdawarddata, [this](int32_t hid, int32_t, bool claimed) {
            if (claimed && wheel_ && hid == wheel_->id) drawn();
        });
        addEvent(Events::claimFailed, [this](int32_t hid) {
            if (wheel_ && hid == wheel_->id) halt();
        });
    }
    void startOver() override { wheel_.reset(); }
    void opened() override { redraw(); }
    // Who leaves before it has asked draws nothing.
    void close(const std::string& type = {}) override {
        prizes_.spin.halt();
        zhuanpanUI::close(type);
    }

private:
    int32_t left() const { return wheel_ ? static_cast<int32_t>(items().size() - wheel_->won.size()) : 0; }
    bool canDraw() const { return left() > 0 && wheel_->points >= wheel_->price; }
    const Value& items() const { return wheel_->next.row["award_items"]; }

    void redraw() {
        if (prizes_.spin.isRunning()) return;
        if (wheel_) wheel_ = Offers::zhuanChangeData(wheel_->id);  // he looks at what he has won there
        if (!wheel_) wheel_ = Offers::zhuanChangeData(Offers::runningWheel());
        btn_cj.disabled(!left());
        ObjFilterUtil::showEffect(btn_cj, canDraw());
        if (!wheel_) return;
        bool forSpending = wheel_->id == All::XiaoHaoZhuanId;
        showIf(!forSpending, chongzhi);
        showIf(forSpending, xiaofei);
        for (size_t i = 0; i < std::min(prizes_.slots().size(), items().size()); ++i) showPrize(static_cast<int>(i));
        left_.start(activityLeft(wheel_->id));
        lab_2.fillIn(wheel_->points);
        lab_3.fillIn(wheel_->price);
        lab_4.fillIn(left());
        lab_5.fillIn(wheel_->total);
    }
    void showPrize(int place) {
        Basebox& slot = *prizes_.slots()[static_cast<size_t>(place)];
        bool isWon = has(wheel_->won, items()[place].i());
        slot.show(items()[place].i(), wheel_->next.row["award_num"][place].d());
        slot.lock(isWon);
        slot.itemSelect(isWon);
    }

    void draw() {
        if (!canDraw()) return Alert("积分不足");
        btn_cj.disabled(true);
        ObjFilterUtil::showEffect(btn_cj, false);
        prizes_.spin.run({All::sendDatas, wheel_->id, wheel_->due, All::Wheels});
    }
    // What was won last stands behind all others.
    void drawn() {
        auto now = Offers::zhuanChangeData(wheel_->id);
        int32_t cid = now && !now->won.empty() ? now->won.back() : 0;
        for (int place = 0; place < static_cast<int>(items().size()); ++place)
            if (items()[place].i() == cid && prizes_.spin.isRunning())
                return prizes_.spin.stopOn(place, then(&ZhuanPanView::redraw));
        halt();
    }
    void halt() {
        prizes_.spin.halt();
        redraw();
    }

    std::optional<Offers::Wheel> wheel_;
    PrizeWheel& prizes_ = pan.add<PrizeWheel>();
    Countdown left_{lab_6, DateUtil::getPeriodTimes_b};
};
struct WheelClock : Owner {
    WheelClock() { doLoop(1000, &WheelClock::tick); }
    void tick() {
        if (!Offers::ZhuanPanOver()) SendEvent(Events::upzhuanpan_timenums, activityLeft(Offers::runningWheel()));
    }
};
const Controller<WheelClock> clock;
const Registered<ZhuanPanView> choujiang("choujiang");

}  // namespace

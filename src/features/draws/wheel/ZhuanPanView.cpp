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

// The window of the wheels of fortune (幸运抽奖). The player gets points for the ingots that he buys or spends, and
// turns a wheel with them until he has won all of its prizes.
class ZhuanPanView : public zhuanpanUI {
public:
    ZhuanPanView() {
        click(turnButton, &ZhuanPanView::turn);
        redrawOn(Events::return_xinhuodonglist, &ZhuanPanView::redraw);
        addEvent(Events::return_hdawarddata, [this](int32_t hid, int32_t, bool claimed) {
            if (claimed && wheel_ && hid == wheel_->id) stopOnPrize();
        });
        addEvent(Events::claimFailed, [this](int32_t hid) {
            if (wheel_ && hid == wheel_->id) halt();
        });
    }
    void startOver() override { wheel_.reset(); }
    void opened() override { redraw(); }
    // If the order for the draw hasn't been sent yet, it is cancelled.
    void close(const std::string& type = {}) override {
        prizes_.spin.halt();
        zhuanpanUI::close(type);
    }

private:
    int32_t prizesLeft() const { return wheel_ ? static_cast<int32_t>(items().size() - wheel_->won.size()) : 0; }
    bool canTurn() const { return prizesLeft() > 0 && wheel_->points >= wheel_->price; }
    const Value& items() const { return wheel_->next.row["award_items"]; }

    // Shows the wheel with its prizes, and the player's points. Waits while the wheel is turning.
    void redraw() {
        if (prizes_.spin.isRunning()) return;
        if (wheel_) wheel_ = Offers::zhuanChangeData(wheel_->id);  // the window stays with the wheel that it shows
        if (!wheel_) wheel_ = Offers::zhuanChangeData(Offers::runningWheel());
        turnButton.disabled(!prizesLeft());
        ObjFilterUtil::showEffect(turnButton, canTurn());
        if (!wheel_) return;
        bool isForSpending = wheel_->id == All::XiaoHaoZhuanId;
        showIf(!isForSpending, forRechargeLabel);
        showIf(isForSpending, forSpendingLabel);
        auto prizeCount = static_cast<int>(std::min(prizes_.slots().size(), items().size()));
        for (int place = 0; place < prizeCount; ++place) showPrize(place);
        timeLeft_.start(activityLeft(wheel_->id));
        pointsLabel.fillIn(wheel_->points);
        priceLabel.fillIn(wheel_->price);
        prizesLeftLabel.fillIn(prizesLeft());
        totalPriceLabel.fillIn(wheel_->total);
    }
    void showPrize(int place) {
        Basebox& slot = *prizes_.slots()[static_cast<size_t>(place)];
        int32_t item = items()[place].i();
        bool isWon = has(wheel_->won, item);
        slot.show(item, wheel_->next.row["award_num"][place].d());
        slot.lock(isWon);
        slot.itemSelect(isWon);
    }

    void turn() {
        if (!canTurn()) return Alert("积分不足");
        turnButton.disabled(true);
        ObjFilterUtil::showEffect(turnButton, false);
        prizes_.spin.run({All::sendDatas, wheel_->id, wheel_->due, All::Wheels});
    }
    // The server has drawn a prize, which is the last one in the list of won items.
    void stopOnPrize() {
        auto newState = Offers::zhuanChangeData(wheel_->id);
        int32_t prize = newState && !newState->won.empty() ? newState->won.back() : 0;
        int place = indexOf(items().items(), prize, [](const Value& item) { return item.i(); });
        if (place < 0 || !prizes_.spin.isRunning()) return halt();
        prizes_.spin.stopOn(place, then(&ZhuanPanView::redraw));
    }
    void halt() {
        prizes_.spin.halt();
        redraw();
    }

    std::optional<Offers::Wheel> wheel_;  // nothing while no wheel is running
    PrizeWheel& prizes_ = wheelBox.add<PrizeWheel>();
    Countdown timeLeft_{timeLeftLabel, DateUtil::getPeriodTimes_b};
};
// Tells scripts each second how long the wheel is still there.
struct WheelClock : Owner {
    WheelClock() { doLoop(1000, &WheelClock::tick); }
    void tick() {
        if (!Offers::ZhuanPanOver()) SendEvent(Events::upzhuanpan_timenums, activityLeft(Offers::runningWheel()));
    }
};
const Controller<WheelClock> clock;
const Registered<ZhuanPanView> choujiang("choujiang");

}  // namespace

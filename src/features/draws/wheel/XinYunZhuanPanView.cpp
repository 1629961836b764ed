#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "screens/alerts/renewal.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/events.h"
#include "screens/widgets/RunningLight.h"
#include "script/session.h"
#include "tehui_xingyunxingUI.h"

namespace {

using All = XinHuoDongGanS;

constexpr int32_t renewalRow = -1;  // a claim of this row pays for new prizes

// The price of the next draw. It rises with each prize that the player has won.
int32_t drawPrice(const Value& row, const XinHuoDong& state) {
    int32_t firstPrice = row["consume_num"][0].i(), rise = row.i("get_condition1_num");
    return firstPrice + rise * static_cast<int32_t>(state.anum.size());
}

// The page of the lucky star (幸运星) with ten prizes, which the server has chosen for the player. A light draws one of
// those that are left. The player can pay for ten new prizes.
class XinYunZhuanPanView : public tehui_xingyunxingUI, public ActivityRowsPanel {
public:
    XinYunZhuanPanView() {
        for (Basebox* slot : prizeSlot) light_.addCell(*slot);
        addEvent(Events::drawAgreed, [this](const Order& draw) {
            light_.activity = hid_;
            light_.start(draw);
        });
        light_.stopHandler(then([this] { redraw(); }));
        click(drawButton, &XinYunZhuanPanView::draw);
        click(renewButton, &XinYunZhuanPanView::renew);
    }
    // The won prize is the one that isn't marked yet.
    void returnAward(int32_t, int32_t row, bool claimed) override {
        const XinHuoDong* state = activity();
        if (!light_.isRunning() || !state) return redraw();
        if (row == renewalRow) return showPrizes(*state);     // the light goes on with the new prizes
        if (claimed && !row) light_.won(RunningLight::none);  // replaced below, unless the prizes have changed
        for (size_t slot = 0; slot < prizeSlot.size(); ++slot) {
            bool isMarked = wonImage[slot]->visible();
            if (isWon(*state, slot) && !isMarked) light_.won(static_cast<int>(slot));
        }
    }

    // The page closes or shows another activity. A draw that the player has paid for is carried out at once.
    void clears() override { light_.cancel(); }

private:
    static bool isWon(const XinHuoDong& state, size_t slot) {
        return slot < state.state.size() && findIn(state.anum, state.state[slot].index, &XinHuoDong::Row::index);
    }
    void redraw() override {
        introduce(descriptionLabel, periodLabel);
        int64_t secondsLeft = activityLeft(hid_);
        timeLeft_.start(secondsLeft);
        showIf(secondsLeft > 0, timeLeftLabel);
        const XinHuoDong* state = activity();
        if (state && !light_.isRunning()) showPrizes(*state);
    }
    // Shows the ten prizes, marks those that the player has won, and shows the prices of the next draw and of new
    // prizes.
    void showPrizes(const XinHuoDong& state) {
        std::vector<ShownRow> activityRows = rows();
        if (activityRows.empty() || activityRows[0].data.isNull()) return;
        const Value& row = activityRows[0].data;
        for (size_t slot = 0; slot < std::min(prizeSlot.size(), state.state.size()); ++slot) {
            int32_t prize = state.state[slot].index;
            prizeSlot[slot]->show(row["award_items"][prize].i(), row["award_num"][prize].d());
            showIf(isWon(state, slot), *wonImage[slot]);
            light_.skip(static_cast<int>(slot), isWon(state, slot));
        }
        drawPriceLabel.text(std::to_string(drawPrice(row, state)));
        renewalPriceLabel.text(row["consume_num"][0].s());
        renewal_.start(GlobalConfig::daojishi(renewalTime()));
    }
    void draw() {
        if (!light_.isRunning()) MessageAlert({drawing, hid_, ptype_}, {.cancel = true});
    }
    void renew() {
        if (!light_.isRunning()) MyAlert({renewing, hid_, ptype_, renewalTime()}, beforeRenewal);
    }
    static Asking drawing(int32_t hid, int32_t ptype) {
        const XinHuoDong* state = session<All>().getAwartdBySounInd(hid);
        std::vector<ShownRow> rows = activityRows(hid, ptype);
        if (rows.empty()) {
            alertLanguage(Texts::ended);
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, drawPrice(rows[0].data, *state)}, language(Texts::askToDraw),
                      {Events::drawAgreed, Order(All::sendDatas, hid, 0, ptype)});
    }
    // When the server renews the prizes for free.
    static int32_t renewalTime() { return session<All>().special(All::LuckyWheelEnd); }
    // `shownTime` is the renewalTime() when the player tapped the button.
    static Asking renewing(int32_t hid, int32_t ptype, int32_t shownTime) {
        std::vector<ShownRow> rows = activityRows(hid, ptype);
        if (rows.empty()) {
            alertLanguage(Texts::ended);
            return Asking();
        }
        return renewal(shownTime != renewalTime(), {MoneyUtil::Yuanbao, rows[0].data["consume_num"][0].i()},
                       {All::sendDatas, hid, renewalRow, ptype});
    }

    RunningLight light_{lightImage, {.fast = 30, .slow = 100, .least = 5, .ask = 6}};
    Countdown timeLeft_{timeLeftLabel, DateUtil::getPeriodTimes2}, renewal_{renewalTimeLabel, DateUtil::getPeriodTimes};
};

const ActivityKind<XinYunZhuanPanView> xinYunZhuanPanView(66);

}  // namespace

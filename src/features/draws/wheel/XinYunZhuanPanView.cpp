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

constexpr int32_t refresh = -1;

// What the next draw costs: more for each prize that is gone.
int32_t drawPrice(const Value& row, const XinHuoDong& state) {
    return row["consume_num"][0].i() + row.i("get_condition1_num") * static_cast<int32_t>(state.anum.size());
}

// Ten prizes that the server has laid out. A light runs to one that is still there; for a price all are new.
class XinYunZhuanPanView : public tehui_xingyunxingUI, public ActivityRowsPanel {
public:
    XinYunZhuanPanView() {
        for (Basebox* cell : item) light_.addCell(*cell);
        addEvent(Events::drawAgreed, [this](const Order& draw) {
            light_.activity = hid_;
            light_.start(draw);
        });
        light_.stopHandler(then([this] { redraw(); }));
        click(but_shengji, &XinYunZhuanPanView::draw);
        click(fresh_but, &XinYunZhuanPanView::renew);
    }
    void returnAward(int32_t, int32_t row, bool claimed) override {
        const XinHuoDong* state = activity();
        if (!light_.isRunning() || !state) return redraw();
        if (row == refresh) return showPrizes(*state);        // the light runs on over the new ones
        if (claimed && !row) light_.won(RunningLight::none);  // the prizes have changed meanwhile
        for (size_t cell = 0; cell < item.size(); ++cell)
            if (isWon(*state, cell) && !gou[cell]->visible()) light_.won(static_cast<int>(cell));
    }

    // The page may show another one next. Who has paid gets his prize all the same.
    void clears() override { light_.cancel(); }

private:
    static bool isWon(const XinHuoDong& state, size_t cell) {
        return cell < state.state.size() &&
               any(state.anum, [&](const XinHuoDong::Row& won) { return won.index == state.state[cell].index; });
    }
    Value row() const {
        std::vector<ShownRow> all = rows();
        return all.empty() ? Value() : all[0].data;
    }
    void redraw() override {
        introduce(shuoming, time);
        int64_t left = activityLeft(hid_);
        left_.start(left);
        showIf(left > 0, shengyutime1);
        if (const XinHuoDong* state = activity(); state && !light_.isRunning()) showPrizes(*state);
    }
    void showPrizes(const XinHuoDong& state) {
        Value prizes = row();
        if (prizes.isNull()) return;
        for (size_t cell = 0; cell < std::min(item.size(), state.state.size()); ++cell) {
            int32_t prize = state.state[cell].index;
            item[cell]->show(prizes["award_items"][prize].i(), prizes["award_num"][prize].d());
            showIf(isWon(state, cell), *gou[cell]);
            light_.skip(static_cast<int>(cell), isWon(state, cell));
        }
        shengyutime.text(std::to_string(drawPrice(prizes, state)));
        shengyutime2.text(prizes["consume_num"][0].s());
        renewal_.start(GlobalConfig::daojishi(end()));
    }
    void draw() {
        if (!light_.isRunning()) MessageAlert({drawing, hid_, ptype_}, {.cancel = true});
    }
    void renew() {
        if (!light_.isRunning()) MyAlert({renewing, hid_, ptype_, end()}, beforeRenewal);
    }
    static Asking drawing(int32_t hid, int32_t ptype) {
        const XinHuoDong* state = session<All>().getAwartdBySounInd(hid);
        std::vector<ShownRow> all = activityRows(hid, ptype);
        if (all.empty()) {
            alertLanguage(Texts::ended);
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, drawPrice(all[0].data, *state)}, language(Texts::askToDraw),
                      {Events::drawAgreed, Order(All::sendDatas, hid, 0, ptype)});
    }
    static int32_t end() { return session<All>().special(All::LuckyWheelEnd); }
    static Asking renewing(int32_t hid, int32_t ptype, int32_t seenEnd) {
        std::vector<ShownRow> all = activityRows(hid, ptype);
        if (all.empty()) {
            alertLanguage(Texts::ended);
            return Asking();
        }
        return renewal(seenEnd != end(), {MoneyUtil::Yuanbao, all[0].data["consume_num"][0].i()},
                       {All::sendDatas, hid, refresh, ptype});
    }

    RunningLight light_{xuanzhong, {.fast = 30, .slow = 100, .least = 5, .ask = 6}};
    Countdown left_{shengyutime1, DateUtil::getPeriodTimes2}, renewal_{sx, DateUtil::getPeriodTimes};
};

const ActivityKind<XinYunZhuanPanView> xinYunZhuanPanView(66);

}  // namespace

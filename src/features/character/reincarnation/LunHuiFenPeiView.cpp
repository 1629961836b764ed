/*
 * Lets the player draft points against three classes and sends them only on confirmation. The
 * draft in added_ is kept apart from spent_, a copy of the totals in LunHuiControl, so a redraw
 * event can refresh the totals without losing the draft. An answer to 500112 empties the draft,
 * after spending as well as after a reset.
 */
#include "features/character/reincarnation/LunHuiFenPeiView.h"

#include "features/character/reincarnation/events.h"
#include "features/character/reincarnation/LunHuiControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "session/hud/events.h"
#include "velm/anew.h"

#include <numeric>

LunHuiFenPeiView::LunHuiFenPeiView() {
    for (size_t i = 0; i < values; ++i) {
        click(*btn_jia[i], [this, i] { add(i, 1); });
        click(*btn_jian[i], [this, i] { add(i, -1); });
    }
    click(but_paiming, &LunHuiFenPeiView::confirm);
    click(but_haoyou, &LunHuiFenPeiView::askReset);
    click(nut_gb, [this] { close(); });
    redrawOn(Events::up_lunhui_gantan, &LunHuiFenPeiView::UpFenData);
    server_.reply(500112, [this] { begin(); });
}

void LunHuiFenPeiView::opened() { isShownAnew ? UpFenData() : begin(); }

void LunHuiFenPeiView::begin() {
    added_ = {};
    UpFenData();
}

void LunHuiFenPeiView::UpFenData() {
    const auto& classes = session<LunHuiControl>().spent;
    // Each class takes two neighbouring places, strikes first: index 3 is the takes of classes[1].
    for (size_t i = 0; i < values; ++i) spent_[i] = i % 2 ? classes[i / 2].takes : classes[i / 2].strikes;
    draw();
}

int32_t LunHuiFenPeiView::left() const { return myself().lunpoin - std::accumulate(added_.begin(), added_.end(), 0); }

void LunHuiFenPeiView::draw() {
    UILabel* labels[] = {&lab_11, &lab_111, &lab_22, &lab_222, &lab_33, &lab_333};
    yongyou.text(std::to_string(left()));
    for (size_t i = 0; i < values; ++i) {
        labels[i]->text(std::to_string(spent_[i] + added_[i]));
        showIf(myself().lunpoin > 0, *btn_jia[i], *btn_jian[i]);
    }
}

void LunHuiFenPeiView::add(size_t value, int32_t change) {
    // Only drafted points can be removed, so a draft value never falls below zero and spent points
    // need a reset.
    if (change > 0 ? !left() : !added_[value]) return;
    added_[value] += change;
    draw();
}

// His wish stays on view until the answer has fulfilled it.
void LunHuiFenPeiView::confirm() {
    // The draft alternates strikes and takes, but the request groups them, so even indexes go
    // first and odd ones second.
    SendEvent(
        Events::send_lunhui_fenpei,
        PointsRequest{PointsRequest::Spend, {added_[0], added_[2], added_[4]}, {added_[1], added_[3], added_[5]}});
}

void LunHuiFenPeiView::askReset() {
    // Looks at spent points alone; a draft that isn't confirmed gives nothing to reset.
    if (!any(spent_, [](int32_t points) { return points > 0; })) return Alert("当前没有点数可重置");
    const Value& price = table("lunhui")["point"][1];
    double amount = price.d("money_sub");
    int32_t currency = price.i("money_type");
    MyAlert(language(215275, MoneyUtil::getMoneyStr(amount, currency)),
            ifPaid(amount, currency, {Events::send_lunhui_fenpei, PointsRequest{PointsRequest::Reset, {}, {}}}));
}

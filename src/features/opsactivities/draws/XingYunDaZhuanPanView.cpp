#include "features/activities/frame/events.h"
#include "features/activities/frame/messages.h"
#include "features/items/bag/events.h"
#include "features/opsactivities/draws/events.h"
#include "features/opsactivities/draws/messages.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Definitions.h"
#include "screens/widgets/PrizeWheel.h"
#include "screens/widgets/Steps.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "velm/OfferRow.h"
#include "xingyundazhuanpanUI.h"
#include "xingyunzhuanpan_listUI.h"

namespace {

constexpr int32_t rechargeMoreText = 215213, spendMoreText = 215214;

// Keeps the state of the lucky wheel, and sends the player's turns to the server.
struct WheelControl : BaseControl {
    WheelState daZhuan{};
    std::optional<int32_t> unseenPrize;  // the index of a prize that the wheel hasn't shown yet

    WheelControl() {
        reply(Events::send_dazhuanpan_info, daZhuan, Events::return_dazhuanpan_info);
        refused(Events::send_dazhuanpan_info, [this] {  // the activity is over
            daZhuan = {};
            SendEvent(Events::return_dazhuanpan_info);
        });
        reply(turnLuckyWheel, [this](int32_t prize) {
            unseenPrize = prize;
            SendEvent(Events::return_dazhuanpan_award, prize);
            SendEvent(Events::send_dazhuanpan_info);  // asks for the turns that are left
        });
        failed(turnLuckyWheel, [] { SendEvent(Events::return_dazhuanpan_award, -1); });
    }
    void start() override { SendEvent(Events::send_dazhuanpan_info); }
    void turn() { con.Send(turnLuckyWheel); }
    // The row with the prizes, and with the ingots that a turn needs.
    const Value& tier() const { return table("back_lucky_big_box")[std::max(daZhuan.dangwei, 1)]; }
    // The number of turns that the player has left, by the ingots that he has bought and by those that he has spent.
    int32_t rechargeTurns() const {
        return turnsFor(daZhuan.czmoneynum - daZhuan.xhmoneynum, tier().i("recharge_num"));
    }
    int32_t spendingTurns() const { return turnsFor(daZhuan.xhzuanshinum - daZhuan.xhchounum, tier().i("sub_num")); }
    static int32_t turnsFor(int32_t ingots, int32_t price) { return price > 0 ? std::max(0, ingots / price) : 0; }
};
const Controller<WheelControl> wheelControl;
WheelControl& wheel() { return session<WheelControl>(); }
bool canTurn() { return wheel().rechargeTurns() > 0 && wheel().spendingTurns() > 0; }
const OfferAs wheelForScripts[] = {
    {"ActivityControlS.daZhuan", &WheelControl::daZhuan},
    {"ActivityControlS.daZhuanAlljilu", Told{[] { return recordsOf(ActivityVO::Wheel); }}},
    {"ActivityControlS.zhuanPanIndex", Told{[] { return wheel().unseenPrize.value_or(0); }}},
    {"ActivityControlS.sendZhuanpanInfo", &WheelControl::start},
    {"ActivityControlS.sendZhuanpanAward", &WheelControl::turn},
    {"ActivityControlS.dazhaunBoo", Told{canTurn}},
    {"ActivityUtil.DaZhuanPanBoo", canTurn},
};

struct XingyunDaZhuanPanJiluListItem : xingyunzhuanpan_listUI {
    void dataSource(const ActivityRecord& record) { showWin(winLabel, record); }
};

// The page with the lucky wheel. The player turns it with the ingots that he has bought and spent.
struct XingYunDaZhuanPanView : ActivityPage<xingyundazhuanpanUI> {
    PrizeWheel& wheelOfPrizes = wheelBox.add<PrizeWheel>();
    int32_t prize = 0;  // the index of the last prize
    BaseControl server_;
    // Whether the next automatic turn begins as soon as the server has sent the state after the last one.
    bool waitsForState = false;
    Steps autoTurns{autoTurnBox, then(&XingYunDaZhuanPanView::turn), then([this] { autoTurnBox.selected(false); })};

    XingYunDaZhuanPanView() {
        click(turnButton, &XingYunDaZhuanPanView::turn);
        addEvent(Events::return_dazhuanpan_info, &XingYunDaZhuanPanView::updateState);
        addEvent(Events::return_dazhuanpan_award, &XingYunDaZhuanPanView::returnItem);
        server_.unknown(turnLuckyWheel, [this] { waitsForState = autoTurnBox.selected(); });
        addEvent(Events::player_money_update, [] { SendEvent(Events::send_dazhuanpan_info); });
        addEvent(Events::up_yijiejilu_data,
                 [this] { winnerList.array<XingyunDaZhuanPanJiluListItem>(recordsOf(ActivityVO::Wheel)); });
    }
    void addedToStage() override {
        SendEvent(Events::send_dazhuanpan_info);
        SendEvent(Events::send_god_money_alljilu);
        if (wheel().unseenPrize) wheelOfPrizes.spin.jumpTo(*wheel().unseenPrize);
        wheel().unseenPrize.reset();
    }
    // Leaving the page ends the automatic turns.
    void removedFromStage() override {
        if (autoTurnBox.selected()) wheelOfPrizes.spin.halt();
        skipAnimationBox.selected(false);
        autoTurnBox.selected(false);
    }
    void redraw() override {
        activityHead.show(activity);
        if (!wheelOfPrizes.spin.isRunning()) showState();
    }
    void updateState() {
        if (wheelOfPrizes.spin.isRunning()) return;
        showState();
        bool turnsAgain = waitsForState && autoTurnBox.selected();
        waitsForState = false;
        if (turnsAgain) autoTurns.in(1);
    }
    void showState() {
        const Value& tier = wheel().tier();
        showPrizes(wheelOfPrizes.slots(), tier["random_item"], tier["random_num"]);
        rechargeTurnsLabel.fillIn(wheel().rechargeTurns());
        spendingTurnsLabel.fillIn(wheel().spendingTurns());
        rechargePriceLabel.text("每充值" + tier.s("recharge_num") + "元宝");
        spendingPriceLabel.text("每消费" + tier.s("sub_num") + "元宝");
        turnButton.disabled(false);
        bool isOpen = wheel().daZhuan.czmoneynum >= tier.i("open_limit");
        showIf(isOpen, turnButton, rechargeTurnsLabel, spendingTurnsLabel, skipAnimationBox, autoTurnBox);
    }
    void turn() {
        waitsForState = false;
        if (!wheel().rechargeTurns()) return AlertCode(rechargeMoreText);
        if (!wheel().spendingTurns()) return AlertCode(spendMoreText);
        turnButton.disabled(true);
        Order order = [] { wheel().turn(); };
        if (skipAnimationBox.selected()) order();
        else wheelOfPrizes.spin.run(order);
    }
    // Shows the prize that the server has drawn. -1 means that the server has refused the turn.
    void returnItem(int32_t drawnPrize) {
        if (drawnPrize < 0) {
            waitsForState = false;
            wheelOfPrizes.spin.halt();
            return showState();
        }
        prize = drawnPrize;
        wheel().unseenPrize.reset();
        if (skipAnimationBox.selected()) {
            wheelOfPrizes.spin.jumpTo(prize);
            finishTurn();
        } else {
            wheelOfPrizes.spin.stopOn(prize, then(&XingYunDaZhuanPanView::finishTurn));
        }
    }
    // Starts the next automatic turn, or shows the player what he has won.
    void finishTurn() {
        showState();
        SendEvent(Events::send_god_money_alljilu);
        waitsForState = autoTurnBox.selected() && scene();
        if (waitsForState) return SendEvent(Events::send_dazhuanpan_info);
        const Value& tier = wheel().tier();
        SendEvent(Events::gained, Value(std::vector<Value>{tier["random_item"][prize]}),
                  Value(std::vector<Value>{tier["random_num"][prize]}));
    }
};

const OfferRow<XingyunDaZhuanPanJiluListItem, ActivityRecord> winnerRow;
const ActivityTab<XingYunDaZhuanPanView> xingYunDaZhuanPanView(ActivityVO::Wheel,
                                                               [](const ActivityVO&) { return canTurn(); });

}  // namespace

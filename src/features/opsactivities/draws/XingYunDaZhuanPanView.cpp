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

constexpr int32_t nothingBought = 215213, nothingSpent = 215214;

struct WheelControl : BaseControl {
    WheelState daZhuan{};
    std::optional<int32_t> won;  // that nobody has seen yet

    WheelControl() {
        reply(Events::send_dazhuanpan_info, daZhuan, Events::return_dazhuanpan_info);
        refused(Events::send_dazhuanpan_info, [this] {
            daZhuan = {};
            SendEvent(Events::return_dazhuanpan_info);
        });
        reply(turnLuckyWheel, [this](int32_t prize) {
            won = prize;
            SendEvent(Events::return_dazhuanpan_award, prize);
            SendEvent(Events::send_dazhuanpan_info);
        });
        failed(turnLuckyWheel, [] { SendEvent(Events::return_dazhuanpan_award, -1); });
    }
    void start() override { SendEvent(Events::send_dazhuanpan_info); }
    void turn() { con.Send(turnLuckyWheel); }
    const Value& tier() const { return table("back_lucky_big_box")[std::max(daZhuan.dangwei, 1)]; }
    static int32_t turns(int32_t ingots, int32_t price) { return price > 0 ? std::max(0, ingots / price) : 0; }
    int32_t bought() const { return turns(daZhuan.czmoneynum - daZhuan.xhmoneynum, tier().i("recharge_num")); }
    int32_t spent() const { return turns(daZhuan.xhzuanshinum - daZhuan.xhchounum, tier().i("sub_num")); }
};
const Controller<WheelControl> wheelControl;
WheelControl& wheel() { return session<WheelControl>(); }
bool canTurn() { return wheel().bought() > 0 && wheel().spent() > 0; }
const OfferAs wheelForScripts[] = {
    {"ActivityControlS.daZhuan", &WheelControl::daZhuan},
    {"ActivityControlS.daZhuanAlljilu", Told{[] { return recordsOf(ActivityVO::Wheel); }}},
    {"ActivityControlS.zhuanPanIndex", Told{[] { return wheel().won.value_or(0); }}},
    {"ActivityControlS.sendZhuanpanInfo", &WheelControl::start},
    {"ActivityControlS.sendZhuanpanAward", &WheelControl::turn},
    {"ActivityControlS.dazhaunBoo", Told{canTurn}},
    {"ActivityUtil.DaZhuanPanBoo", canTurn},
};

struct XingyunDaZhuanPanJiluListItem : xingyunzhuanpan_listUI {
    void dataSource(const ActivityRecord& record) { showWin(lab_xx, record); }
};

// Who buys ingots and spends them may turn it.
struct XingYunDaZhuanPanView : ActivityPage<xingyundazhuanpanUI> {
    PrizeWheel& prizes = pan.add<PrizeWheel>();
    int32_t won = 0;
    BaseControl server_;
    bool goesOn = false;  // with another turn, as soon as the server has told what this one has used
    Steps turns{check_cj, then(&XingYunDaZhuanPanView::turn), then([this] { check_cj.selected(false); })};

    XingYunDaZhuanPanView() {
        click(btn_cz, &XingYunDaZhuanPanView::turn);
        addEvent(Events::return_dazhuanpan_info, [this] {
            if (prizes.spin.isRunning()) return;
            showState();
            if (std::exchange(goesOn, false) && check_cj.selected()) turns.in(1);
        });
        addEvent(Events::return_dazhuanpan_award, &XingYunDaZhuanPanView::returnItem);
        server_.unknown(turnLuckyWheel, [this] { goesOn = check_cj.selected(); });
        addEvent(Events::player_money_update, [] { SendEvent(Events::send_dazhuanpan_info); });
        addEvent(Events::up_yijiejilu_data,
                 [this] { list_jl.array<XingyunDaZhuanPanJiluListItem>(recordsOf(ActivityVO::Wheel)); });
    }
    void addedToStage() override {
        SendEvent(Events::send_dazhuanpan_info);
        SendEvent(Events::send_god_money_alljilu);
        if (auto prize = std::exchange(wheel().won, {})) prizes.spin.jumpTo(*prize);
    }
    // Who leaves while it turns by itself has stopped it.
    void removedFromStage() override {
        if (check_cj.selected()) prizes.spin.halt();
        check_dh.selected(false);
        check_cj.selected(false);
    }
    void redraw() override {
        tou.show(activity);
        if (!prizes.spin.isRunning()) showState();
    }
    void showState() {
        const Value& tier = wheel().tier();
        showPrizes(prizes.slots(), tier["random_item"], tier["random_num"]);
        lab_cz.fillIn(wheel().bought());
        lab_xf.fillIn(wheel().spent());
        lab_gz.text("每充值" + tier.s("recharge_num") + "元宝");
        lab_gz1.text("每消费" + tier.s("sub_num") + "元宝");
        btn_cz.disabled(false);
        bool isOpen = wheel().daZhuan.czmoneynum >= tier.i("open_limit");
        showIf(isOpen, btn_cz, lab_cz, lab_xf, check_dh, check_cj);
    }
    void turn() {
        goesOn = false;
        if (!wheel().bought()) return AlertCode(nothingBought);
        if (!wheel().spent()) return AlertCode(nothingSpent);
        btn_cz.disabled(true);
        Order draw = [] { wheel().turn(); };
        check_dh.selected() ? draw() : prizes.spin.run(draw);
    }
    void returnItem(int32_t prize) {
        if (prize < 0) {
            goesOn = false;
            prizes.spin.halt();
            return showState();
        }
        won = prize;
        wheel().won.reset();
        if (!check_dh.selected()) return prizes.spin.stopOn(prize, then(&XingYunDaZhuanPanView::turned));
        prizes.spin.jumpTo(prize);
        turned();
    }
    void turned() {
        showState();
        SendEvent(Events::send_god_money_alljilu);
        goesOn = check_cj.selected() && scene();
        if (goesOn) return SendEvent(Events::send_dazhuanpan_info);
        const Value& tier = wheel().tier();
        SendEvent(Events::gained, Value(std::vector<Value>{tier["random_item"][won]}),
                  Value(std::vector<Value>{tier["random_num"][won]}));
    }
};

const OfferRow<XingyunDaZhuanPanJiluListItem, ActivityRecord> winnerRow;
const ActivityTab<XingYunDaZhuanPanView> xingYunDaZhuanPanView(ActivityVO::Wheel,
                                                               [](const ActivityVO&) { return canTurn(); });

}  // namespace

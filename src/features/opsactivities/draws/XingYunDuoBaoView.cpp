#include "features/opsactivities/draws/events.h"
#include "features/opsactivities/draws/messages.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/PrizeRing.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "screens/Deal.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "xingyunduobao_listUI.h"
#include "xingyunduobaoUI.h"

namespace {

constexpr int32_t askToDraw = 215212;

struct GrabControl : BaseControl {
    GrabState duobaodata;

    GrabControl() {
        reply(askPrizeGrab, duobaodata, Events::return_duobao_info);
        reply(drawFromPrizeWheel, [this](int32_t cell) {
            SendEvent(Events::return_duobao_award, cell);
            start();
        });
        failed(drawFromPrizeWheel, [] { SendEvent(Events::return_duobao_award, -1); });
        reply(openPrizeChest, [this] { start(); });
    }
    void start() override { con.Send(askPrizeGrab); }
    const Value& tier() const { return table("back_lucky_duobao")[std::max(duobaodata.dangwei, 1)]; }
    bool isOpened(int32_t chest) const {
        return any(duobaodata.listrr, [&](const GrabChest& opened) { return opened.nums == chest; });
    }
    bool isDue(int32_t chest) const {
        return !isOpened(chest) && duobaodata.chounum >= tier()["award_count"][chest].i();
    }
    bool DuoBaoBoo() const {
        for (size_t chest = 0; chest < tier()["award_count"].size(); ++chest)
            if (isDue(static_cast<int32_t>(chest))) return true;
        return false;
    }
    void draw(int32_t times) { con.Send(drawFromPrizeWheel, times); }
    void sendDuobaoAwardCishu(int32_t chest) { con.Send(openPrizeChest, chest); }
};
const Controller<GrabControl> grabControl;
GrabControl& grab() { return session<GrabControl>(); }
const Offer<&GrabControl::duobaodata, &GrabControl::sendDuobaoAwardCishu> grabForScripts("ActivityControlS");
const OfferAs moreOfGrab[] = {{"ActivityControlS.sendDuobaoInfo", &GrabControl::start},
                              {"ActivityControlS.sendDuobaoAward", &GrabControl::draw},
                              {"ActivityControlS.duobaoBoo", Told{&GrabControl::DuoBaoBoo}},
                              {"ActivityUtil.DuoBaoBoo", &GrabControl::DuoBaoBoo}};

// Opens when one has drawn often enough.
struct Chest : xingyunduobao_listUI {
    int32_t index = 0;

    Chest() {
        item1.itemFrom = "jiangpin";
        click(btn_lq, [this] { grab().sendDuobaoAwardCishu(index); });
    }
    void dataSource(int32_t chest) {
        index = chest;
        const Value& tier = grab().tier();
        item1.show(tier["award_item"][chest].i(), tier["award_num"][chest].i(1));
        item1.itemSelect(grab().isOpened(chest));
        lab_ci1.fillIn(tier["award_count"][chest].s());
        showIf(grab().isDue(chest), btn_lq);
        showIf(!grab().isDue(chest), lab_ci1);
        ObjFilterUtil::showEffect(btn_lq, grab().isDue(chest));
    }
};

// Tickets or ingots for what the light stops on.
struct XingYunDuoBaoView : ActivityPage<xingyunduobaoUI> {
    PrizeRing& ring = pan.add<PrizeRing>(PrizeRing::Shape{5, 4, 784, 446},
                                         RunningLight::Pace{.fast = 30, .slow = 40, .least = 5, .ask = 5});

    XingYunDuoBaoView() {
        click(btn_duobao1, [] { ask(1); });
        click(btn_duobao2, [] { ask(10); });
        addEvent(Events::drawAgreed, &XingYunDuoBaoView::roll);
        addEvent(Events::return_duobao_info, [this] {
            if (!ring.light.isRunning()) showState();
        });
        addEvent(Events::return_duobao_award, [this](int32_t cell) { ring.light.won(cell); });
        ring.light.stopHandler(then(&XingYunDuoBaoView::showState));
    }
    void addedToStage() override { grab().start(); }
    void redraw() override {
        tou.show(activity);
        if (!ring.light.isRunning()) showState();
    }
    static std::string ticket() { return table("item")[grab().tier()["single_sub"][1].i()].s("name"); }
    static std::string priceOf(const Value& price) {
        int32_t currency = grab().tier()["single_sub"][0].i();
        return ticket() + price[1].s() + " 或 " + MoneyUtil::getMoneyStr(price[0].i(), currency);
    }
    void showState() {
        const Value& tier = grab().tier();
        showPrizes(ring.cells(), tier["random_item"], tier["random_num"]);
        lab_3.fillIn(grab().duobaodata.chounum);
        int32_t currency = tier["single_sub"][0].i();
        huobi.skin(MoneyUtil::showMoneyIcon(currency));
        lab_1.text(MoneyUtil::getMoneyShowStr(MoneyUtil::haveMoenyNum(currency)));
        lab_2.fillIn(ticket(), heldOf(tier["single_sub"][1].i()));
        lab_4.text(priceOf(tier["single_sub_num"]));
        lab_6.text(priceOf(tier["ten_sub_num"]));
        btn_duobao1.disabled(false);
        btn_duobao2.disabled(false);
        std::vector<int32_t> chests;
        for (size_t i = 0; i < tier["award_count"].size(); ++i) chests.push_back(static_cast<int32_t>(i));
        baoxiang.array<Chest>(std::move(chests));
    }
    static void ask(int32_t times) { MessageAlert({drawing, times}, {.cancel = true, .id = Again::Grab}); }
    static Asking drawing(int32_t times) {
        const Value &tier = grab().tier(), &price = tier[times == 1 ? "single_sub_num" : "ten_sub_num"];
        int32_t currency = tier["single_sub"][0].i();
        Order draw{[](int32_t times) { grab().draw(times); }, times};
        if (heldOf(tier["single_sub"][1].i()) >= price[1].i()) return {.yes = {Events::drawAgreed, draw}};
        if (MoneyUtil::haveMoenyNum(currency) < price[0].i()) {
            AlertCode(Texts::tooPoor);
            return Asking();
        }
        return paying({currency, price[0].i()}, language(askToDraw), {Events::drawAgreed, draw});
    }
    void roll(const Order& draw) {
        btn_duobao1.disabled(true);
        btn_duobao2.disabled(true);
        ring.light.start(draw);
    }
};

const ActivityTab<XingYunDuoBaoView> xingYunDuoBaoView(ActivityVO::Grab,
                                                       [](const ActivityVO&) { return grab().DuoBaoBoo(); });

}  // namespace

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

// Keeps the state of the lucky grab (夺宝), and sends draws and opened chests to the server.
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
    // The row with the prizes, the chests and the prices.
    const Value& tier() const { return table("back_lucky_duobao")[std::max(duobaodata.dangwei, 1)]; }
    bool isOpened(int32_t chest) const {
        return any(duobaodata.listrr, [&](const GrabChest& opened) { return opened.nums == chest; });
    }
    // Whether the player has drawn often enough to open the chest.
    bool canOpen(int32_t chest) const {
        int32_t neededDraws = tier()["award_count"][chest].i();
        return !isOpened(chest) && duobaodata.chounum >= neededDraws;
    }
    // Whether the player can open any chest.
    bool DuoBaoBoo() const {
        for (size_t chest = 0; chest < tier()["award_count"].size(); ++chest)
            if (canOpen(static_cast<int32_t>(chest))) return true;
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

// A chest, which the player can open when he has drawn often enough.
struct Chest : xingyunduobao_listUI {
    int32_t index = 0;

    Chest() {
        prizeSlot.itemFrom = "jiangpin";
        click(openButton, [this] { grab().sendDuobaoAwardCishu(index); });
    }
    void dataSource(int32_t chest) {
        index = chest;
        const Value& tier = grab().tier();
        bool canOpen = grab().canOpen(chest);
        prizeSlot.show(tier["award_item"][chest].i(), tier["award_num"][chest].i(1));
        prizeSlot.itemSelect(grab().isOpened(chest));
        goalLabel.fillIn(tier["award_count"][chest].s());
        showIf(canOpen, openButton);
        showIf(!canOpen, goalLabel);
        ObjFilterUtil::showEffect(openButton, canOpen);
    }
};

// The price of one draw or of ten draws: tickets, or money if the player has too few tickets.
struct GrabPrice {
    int32_t currency, amount;
    int32_t ticket, tickets;  // the ticket's item id, and how many

    explicit GrabPrice(int32_t times) {
        const Value &tier = grab().tier(), &amounts = tier[times == 1 ? "single_sub_num" : "ten_sub_num"];
        currency = tier["single_sub"][0].i();
        ticket = tier["single_sub"][1].i();
        amount = amounts[0].i();
        tickets = amounts[1].i();
    }
    std::string ticketName() const { return table("item")[ticket].s("name"); }
    std::string text() const {
        return ticketName() + std::to_string(tickets) + " 或 " + MoneyUtil::getMoneyStr(amount, currency);
    }
};

// The page of the lucky grab: a light runs over a ring of prizes, and in its middle are the chests.
struct XingYunDuoBaoView : ActivityPage<xingyunduobaoUI> {
    PrizeRing& ring = ringBox.add<PrizeRing>(PrizeRing::Shape{5, 4, 784, 446},
                                             RunningLight::Pace{.fast = 30, .slow = 40, .least = 5, .ask = 5});

    XingYunDuoBaoView() {
        click(drawOnceButton, [] { ask(1); });
        click(drawTenButton, [] { ask(10); });
        addEvent(Events::drawAgreed, &XingYunDuoBaoView::startDraw);
        addEvent(Events::return_duobao_info, [this] {
            if (!ring.light.isRunning()) showState();
        });
        addEvent(Events::return_duobao_award, [this](int32_t cell) { ring.light.won(cell); });
        ring.light.stopHandler(then(&XingYunDuoBaoView::showState));
    }
    void addedToStage() override { grab().start(); }
    void redraw() override {
        activityHead.show(activity);
        if (!ring.light.isRunning()) showState();
    }
    // Shows the prizes, the chests, and the player's money and tickets beside the prices.
    void showState() {
        const Value& tier = grab().tier();
        showPrizes(ring.cells(), tier["random_item"], tier["random_num"]);
        drawnLabel.fillIn(grab().duobaodata.chounum);
        GrabPrice onePrice(1), tenPrice(10);
        moneyIcon.skin(MoneyUtil::showMoneyIcon(onePrice.currency));
        moneyLabel.text(MoneyUtil::getMoneyShowStr(MoneyUtil::haveMoenyNum(onePrice.currency)));
        ticketsLabel.fillIn(onePrice.ticketName(), heldOf(onePrice.ticket));
        onePriceLabel.text(onePrice.text());
        tenPriceLabel.text(tenPrice.text());
        drawOnceButton.disabled(false);
        drawTenButton.disabled(false);
        std::vector<int32_t> chests;
        for (size_t i = 0; i < tier["award_count"].size(); ++i) chests.push_back(static_cast<int32_t>(i));
        chestList.array<Chest>(std::move(chests));
    }
    static void ask(int32_t times) { MessageAlert({drawing, times}, {.cancel = true, .id = Again::Grab}); }
    // The question before a draw. There is none if the player has enough tickets.
    static Asking drawing(int32_t times) {
        GrabPrice price(times);
        Order draw{[](int32_t times) { grab().draw(times); }, times};
        if (heldOf(price.ticket) >= price.tickets) return {.yes = {Events::drawAgreed, draw}};
        if (MoneyUtil::haveMoenyNum(price.currency) < price.amount) {
            AlertCode(Texts::tooPoor);
            return Asking();
        }
        return paying({price.currency, price.amount}, language(askToDraw), {Events::drawAgreed, draw});
    }
    void startDraw(const Order& draw) {
        drawOnceButton.disabled(true);
        drawTenButton.disabled(true);
        ring.light.start(draw);
    }
};

const ActivityTab<XingYunDuoBaoView> xingYunDuoBaoView(ActivityVO::Grab,
                                                       [](const ActivityVO&) { return grab().DuoBaoBoo(); });

}  // namespace

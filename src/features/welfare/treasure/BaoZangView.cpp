#include "baozang_wabaojlUI.h"
#include "baozang_wabaoUI.h"
#include "features/opsactivities/dig/events.h"
#include "features/opsactivities/window/messages.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasure/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Period.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/alerts/fillUp.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/ByItself.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Taps.h"
#include "world/notices/events.h"
#include "world/replication/FlyControl.h"

namespace {

const Refusal treasurePrizes(Never, {gotTreasures});

// The small window with the items that the last draws have brought.
struct BaoZangAlert : baozang_wabaojlUI {
    BaoZangAlert() {
        closeOther = false;
        click(okButton, [this] { close(); });
    }
    // The window opens after a second, when the chest's animation is over. If the player draws again before that, the
    // window shows the items of both draws together.
    void addItems(const std::vector<ItemCount>& items) {
        std::ranges::copy_if(items, std::back_inserter(unseen_),
                             [](const ItemCount& item) { return MoreUtil::getVobycid(item.cid) != nullptr; });
        doOnce(1000, &BaoZangAlert::showUnseen);
    }

private:
    static constexpr int timeToRead = 5000;
    void showUnseen() {
        if (hideUntilLoginBox.selected()) unseen_.clear();
        if (unseen_.empty() || !takeTurn(Turn::Result, then(&BaoZangAlert::showUnseen), this)) return;
        showItems(unseen_);
        unseen_.clear();
        popup();
        prizesPanel.refresh();
        doOnce(timeToRead, &BaoZangAlert::closeByItself);
    }
    // Shows the items in rows of five. A single row is centred.
    void showItems(const std::vector<ItemCount>& items) {
        constexpr int columns = 5, slotWidth = 80;
        prizesPanel.removeAllChild();
        auto count = static_cast<int>(items.size());
        for (int i = 0; i < count; ++i) {
            auto item = MoreUtil::getVobycid(items[static_cast<size_t>(i)].cid);
            item->counts = items[static_cast<size_t>(i)].count;
            auto slot = make<Basebox>();
            slot->data(item);
            slot->setPosition(i % columns * slotWidth, i / columns * slotWidth);
            prizesPanel.addChild(slot);
        }
        prizesPanel.x((width() - std::min(count, columns) * slotWidth) / 2);
    }
    // The window stays open as long as the player is in the window of the treasure hunt.
    void closeByItself() {
        if (UIopenManager::isOpen("baozang")) doOnce(timeToRead, &BaoZangAlert::closeByItself);
        else close();
    }

    std::vector<ItemCount> unseen_;  // items that the window hasn't shown yet
};

// Sends draws to the server, and keeps the points that they bring.
struct BaozangControl : BaseControl {
    BaozangControl() {
        addEvent(Events::s_choujiang, [this](int32_t draws) { con.Send(drawTreasures, TreasureDraw{1, draws}); });
        reply(drawTreasures, [](const TreasureDrawn& result, Asked<TreasureDraw> draw) {
            if (draw->count == 1 && myself().baonum) --myself().baonum;
            myself().ChoujiangJifen = result.points;
            if (auto& secretTreasure = session<BaozangGan>().mibaoOBJ) secretTreasure->jifen = result.points;
            SendEvent(Events::send_baozangmibao_info);  // the points can bring turns and rewards there
            SendEvent(Events::baozangplayeff);          // the chest opens
            SendEvent(Events::s_tabaojifen);            // asks for the free draws
            SendEvent(Events::send_tanbao_huanxinfo);   // asks for the common dig, in which each draw counts
        });
        reply(gotTreasures, [](const std::vector<ItemCount>& items) { session<BaoZangAlert>().addItems(items); });
    }
};

// The page on which the player opens the chest of the treasure hunt with tokens. If he has opened it often enough this
// week, he can also travel to two places from here.
struct BaoZangView : baozang_wabaoUI {
    static constexpr int32_t portals[] = {770, 771};  // rows of the table "post", which lead to the two places
    static constexpr int32_t tooFewDrawsText = 180208;
    enum ChestPicture { Closed = 0, Open = 3 };
    enum PriceIndex { OneDraw, TenDraws, FiftyDraws };  // the index in the price list

    bool isGuided = false;  // an arrow shows the player where to tap
    ByItself drawsByItself{then([this] { draw(1, OneDraw); })};
    Countdown weekTime{then([this](int64_t seconds) {
        for (Label* label : weekTimeLabel) label->text(DateUtil::getPeriodTimes_b(seconds));
    })};

    BaoZangView() {
        click(drawOneButton, [this] { draw(1, OneDraw); });
        click(drawTenButton, [this] { draw(10, TenDraws); });
        click(drawFiftyButton, [this] { draw(50, FiftyDraws); });
        Label* priceLabels[] = {&onePriceLabel, &tenPriceLabel, &fiftyPriceLabel};
        for (int i = 0; i < 3; ++i) priceLabels[i]->text("寻宝令x" + std::to_string(tokensFor(i)));
        click(commonDigButton, [] { openCommonDig(); });
        click(placeButton1, [this] { travel(0); });
        click(placeButton2, [this] { travel(1); });
        addEvent({Events::player_money_update, Events::jifenchange}, &BaoZangView::showCountsSoon);
        redrawOn(Events::updateproconts, &BaoZangView::showCountsSoon);
        addEvent(Events::dugByAll, [this](int32_t draws, int32_t neededDraws) {
            showIf(neededDraws, commonDigImage, commonDigLabel, commonDigButton);
            commonDigLabel.fillIn(draws, neededDraws);
        });
        addEvent(Events::baozangplayeff, [this] {  // the player has drawn
            chestClip.index(Open);
            doOnce(1500, [this] { chestClip.index(Closed); });
        });
        server_.reply(drawTreasures, *this, &BaoZangView::showDraw);
    }
    // Called when the page opens.
    void dataSource(const Value&) override {
        SendEvent(Events::send_tanbao_huanxinfo);  // asks for the common dig
        chestClip.index(Closed);
        showPrizes();
        showCounts();
        constexpr int32_t week = 7;
        weekTime.start(Period::left(week));
        isGuided = session<NewbieControl>().show("baozang", drawOneButton);
        // If the player has the task to draw and does nothing, the page makes the draw for him.
        constexpr int patience = 8000;
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        if (task && task->tState < TaskTrackItemVO::DELIVER && task->isSuperTask("wabao")) drawsByItself.in(patience);
    }
    void removedFromStage() override { drawsByItself.stop(); }

    // Shows the prizes of this day that are for the player's class and gender. The first nine are for all classes.
    void showPrizes() {
        constexpr int forAllClasses = 9;
        size_t slot = 0;
        int index = 0;
        const Value prizes = todaysPrizes();
        for (const Value& cid : prizes.items()) {
            const Value& item = table("item")[cid.i()];
            int32_t gender = item.i("sex"), job = index < forAllClasses ? 0 : item.i("job");
            ++index;
            bool suits = (!gender || gender == myself().gender) && (!job || job == myself().faction);
            if (!suits || slot >= prizeSlot.size()) continue;
            prizeSlot[slot]->show(cid.i());
            ++slot;
        }
        for (; slot < prizeSlot.size(); ++slot) prizeSlot[slot]->clear();
    }
    static Value todaysPrizes() {
        int32_t day = DateUtil::kfDayNum() + 1;
        Value prizes;
        for (const Value::Field& row : table("random").fields()) {
            const Value &shown = row.value["show"], &days = row.value["kaifu"];
            if (shown.size() && days[0].i() <= day && day <= days[1].i()) prizes = shown;
        }
        return prizes;
    }
    void showCountsSoon() {
        if (scene()) doOnce(50, &BaoZangView::showCounts);
    }
    void showCounts() {
        tokensLabel.text(std::to_string(BaozangGan::tokens()));
        ingotsLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(myself().yb)));
        bool isFree = BaozangGan::isFree(1);
        showIf(isFree, freeLabel);
        showIf(!isFree, onePriceLabel);
        ObjFilterUtil::showEffect(drawOneButton, isFree);
        for (size_t place = 0; place < 2; ++place)
            weekDrawsLabel[place]->text(std::to_string(session<BaozangGan>().weekNum) + "/" +
                                        std::to_string(drawsFor(place)));
    }

    // The tokens for one of the three buttons. A single draw costs one.
    static int32_t tokensFor(int price) { return price == OneDraw ? 1 : table("random")[1]["item_num"][price].i(); }
    // Draws, if the player has enough tokens. Otherwise the missing ones are bought together with the draw if he has
    // ticked that, and else the shop opens.
    void draw(int32_t draws, PriceIndex price) {
        if (BaozangGan::isFree(draws)) return SendEvent(Events::s_choujiang, draws);
        int32_t tokens = tokensFor(price);
        bool isShopOpen = !buyTokensBox.selected() && offerMissing(BaozangGan::token, tokens);
        if (!isShopOpen) fillUp(BaozangGan::token, tokens, {Events::s_choujiang, draws});
    }
    // Called when the server has drawn. Plays an effect, and a second one if the best item is rare.
    void showDraw(const TreasureDrawn& result) {
        bool wasFree = freeLabel.visible();
        if (wasFree && !BaozangGan::isFree(1))
            Taps::appeared(drawOneButton, momentToRead);  // the next draw isn't free: a tap in haste doesn't count
        showCounts();
        if (isGuided) SendEvent(Events::baozangnewbie);
        isGuided = false;
        if (!scene()) return;
        constexpr int32_t rareLevel = 1000;
        bool isRare = table("item")[result.best].i("lvl") > rareLevel;
        UIeffadd::playOnceEff("qianghuachenggong", *this, 524, 186);
        if (isRare) UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 524, 100);
    }

    // Opens the page of the common dig, which is in another window on merged servers.
    static void openCommonDig() {
        bool isMerged = session<XinHuoDongGanS>().ActivityHave(XinHuoDongGanS::TanBaoXinId);
        int32_t activity = isMerged ? int32_t{XinHuoDongGanS::TanBaoXinId} : ActivityVO::Digging;
        UIopenManager::Open(
            {.type = isMerged ? "hefu" : "moneyactivity", .action = MenuParams::OPEN, .tag = ActivityTag{activity}});
    }
    // How often the player must have drawn this week before he can travel to the place.
    static int32_t drawsFor(size_t place) { return table("post")[portals[place]]["type1_num"][0].i(); }
    static void travel(size_t place) {
        if (session<BaozangGan>().weekNum < drawsFor(place)) return AlertCode(tooFewDrawsText);
        session<FlyControl>().sendCs(portals[place]);
    }

    BaseControl server_;
};

const Controller<BaozangControl> control;
const Registered<BaoZangView, BaoZangAlert> page;

// For scripts.
struct Found {
    int32_t cid = 0, num = 0;
};
const OfferAs showFound("BaoZangAlert.setData", [](std::vector<Found> found) {
    std::vector<ItemCount> items;
    for (auto [cid, num] : found) items.push_back({cid, num});
    session<BaoZangAlert>().addItems(items);
});

}  // namespace

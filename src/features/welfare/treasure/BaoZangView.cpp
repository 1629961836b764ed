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

// What the last draws brought.
struct BaoZangAlert : baozang_wabaojlUI {
    BaoZangAlert() {
        closeOther = false;
        click(btn_lq, [this] { close(); });
    }
    // The chest opens first. Who draws again before he has seen it sees all of it together.
    void brought(const std::vector<ItemCount>& items) {
        std::ranges::copy_if(items, std::back_inserter(found_),
                             [](const ItemCount& item) { return MoreUtil::getVobycid(item.cid) != nullptr; });
        doOnce(1000, &BaoZangAlert::tell);
    }

private:
    static constexpr int toRead = 5000;
    void tell() {
        if (denglu.selected()) found_.clear();
        if (found_.empty() || !takeTurn(Turn::Result, then(&BaoZangAlert::tell), this)) return;
        setData(std::exchange(found_, {}));
        popup();
        list_dbjiangli.refresh();
        doOnce(toRead, &BaoZangAlert::leave);
    }
    void setData(const std::vector<ItemCount>& items) {
        constexpr int perRow = 5, step = 80;
        list_dbjiangli.removeAllChild();
        int place = 0;
        for (const ItemCount& item : items) {
            auto shown = MoreUtil::getVobycid(item.cid);
            shown->counts = item.count;
            auto slot = make<Basebox>();
            slot->data(shown);
            slot->setPosition(place % perRow * step, place / perRow * step);
            list_dbjiangli.addChild(slot);
            ++place;
        }
        list_dbjiangli.x((width() - std::min(place, perRow) * step) / 2);
    }
    // Who still stands before the chest may take his time.
    void leave() {
        if (UIopenManager::isOpen("baozang")) doOnce(toRead, &BaoZangAlert::leave);
        else close();
    }

    std::vector<ItemCount> found_;  // what he hasn't seen yet
};

// Draws for whoever asks, and keeps the points.
struct BaozangControl : BaseControl {
    BaozangControl() {
        addEvent(Events::s_choujiang, [this](int32_t draws) { con.Send(drawTreasures, TreasureDraw{1, draws}); });
        reply(drawTreasures, [](const TreasureDrawn& result, Asked<TreasureDraw> draw) {
            if (draw->count == 1 && myself().baonum) --myself().baonum;
            myself().ChoujiangJifen = result.points;
            if (auto& secret = session<BaozangGan>().mibaoOBJ) secret->jifen = result.points;
            SendEvent(Events::send_baozangmibao_info);  // and what they bring
            SendEvent(Events::baozangplayeff);
            SendEvent(Events::s_tabaojifen);
            SendEvent(Events::send_tanbao_huanxinfo);
        });
        reply(gotTreasures, [](const std::vector<ItemCount>& items) { session<BaoZangAlert>().brought(items); });
    }
};

// A chest that tokens open.
struct BaoZangView : baozang_wabaoUI {
    static constexpr int32_t stations[] = {770, 771};
    static constexpr int32_t tooFew = 180208, closed = 0, open = 3;

    bool isGuided = false;
    ByItself draws{then([this] { draw(1, 0); })};
    Countdown left{then([this](int64_t seconds) {
        for (Label* label : lab_qc) label->text(DateUtil::getPeriodTimes_b(seconds));
    })};

    BaoZangView() {
        click(btn_yici, [this] { draw(1, 0); });
        click(btn_yici1, [this] { draw(10, 1); });
        click(btn_shici, [this] { draw(50, 2); });
        Label* costs[] = {&lab_wabao1, &lab_wabao10, &lab_wabao50};
        for (int i = 0; i < 3; ++i) costs[i]->text("寻宝令x" + std::to_string(priceOf(i)));
        click(btn_xq, [] { showDig(); });
        click(btn_db1, [this] { travel(0); });
        click(btn_db2, [this] { travel(1); });
        addEvent({Events::player_money_update, Events::jifenchange}, &BaoZangView::showCountsSoon);
        redrawOn(Events::updateproconts, &BaoZangView::showCountsSoon);
        addEvent(Events::dugByAll, [this](int32_t dug, int32_t needed) {
            showIf(needed, bz_di, lab_quanfu, btn_xq);
            lab_quanfu.fillIn(dug, needed);
        });
        addEvent(Events::baozangplayeff, [this] {
            clip_xiang.index(open);
            doOnce(1500, [this] { clip_xiang.index(closed); });
        });
        server_.reply(drawTreasures, *this, &BaoZangView::drawn);
    }
    void dataSource(const Value&) override {
        SendEvent(Events::send_tanbao_huanxinfo);
        clip_xiang.index(closed);
        showPrizes();
        showCounts();
        left.start(Period::left(7));
        isGuided = session<NewbieControl>().show("baozang", btn_yici);
        // Who is to draw for the first time may watch it happen.
        constexpr int patience = 8000;
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        if (task && task->tState < TaskTrackItemVO::DELIVER && task->isSuperTask("wabao")) draws.in(patience);
    }
    void removedFromStage() override { draws.stop(); }

    void showPrizes() {
        int32_t day = DateUtil::kfDayNum() + 1;
        Value shown;
        for (const Value::Field& row : table("random").fields())
            if (row.value["show"].size() && row.value["kaifu"][0].i() <= day && day <= row.value["kaifu"][1].i())
                shown = row.value["show"];
        constexpr int forAllClasses = 9;  // so many in front
        size_t place = 0;
        int at = 0;
        for (const Value& cid : shown.items()) {
            const Value& item = table("item")[cid.i()];
            int32_t sex = item.i("sex"), job = at++ < forAllClasses ? 0 : item.i("job");
            bool suits = (!sex || sex == myself().gender) && (!job || job == myself().faction);
            if (place < img_wp.size() && suits) img_wp[place++]->show(cid.i());
        }
        while (place < img_wp.size()) img_wp[place++]->clear();
    }
    void showCountsSoon() {
        if (scene()) doOnce(50, &BaoZangView::showCounts);
    }
    void showCounts() {
        lab_wabao.text(std::to_string(BaozangGan::tokens()));
        lab_yuanbao.text(MoneyUtil::getMoneyShowStr(static_cast<double>(myself().yb)));
        bool isFree = BaozangGan::isFree(1);
        showIf(isFree, mf);
        showIf(!isFree, lab_wabao1);
        ObjFilterUtil::showEffect(btn_yici, isFree);
        for (size_t i = 0; i < 2; ++i)
            lab_cs[i]->text(std::to_string(session<BaozangGan>().weekNum) + "/" + std::to_string(needed(i)));
    }

    // A single draw costs one.
    static int32_t priceOf(int price) { return price ? table("random")[1]["item_num"][price].i() : 1; }
    void draw(int32_t draws, int price) {
        if (BaozangGan::isFree(draws)) return SendEvent(Events::s_choujiang, draws);
        if (zidongzhaohuan.selected() || !offerMissing(BaozangGan::token, priceOf(price)))
            fillUp(BaozangGan::token, priceOf(price), {Events::s_choujiang, draws});
    }
    void drawn(const TreasureDrawn& result) {
        if (mf.visible() && !BaozangGan::isFree(1))
            Taps::appeared(btn_yici, momentToRead);  // the next one costs something
        showCounts();
        if (std::exchange(isGuided, false)) SendEvent(Events::baozangnewbie);
        if (!scene()) return;
        UIeffadd::playOnceEff("qianghuachenggong", *this, 524, 186);
        if (table("item")[result.best].i("lvl") > 1000) UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 524, 100);
    }

    // What all players dig for together.
    static void showDig() {
        bool isMerged = session<XinHuoDongGanS>().ActivityHave(XinHuoDongGanS::TanBaoXinId);
        UIopenManager::Open(
            {.type = isMerged ? "hefu" : "moneyactivity",
             .action = MenuParams::OPEN,
             .tag = ActivityTag{isMerged ? int32_t{XinHuoDongGanS::TanBaoXinId} : ActivityVO::Digging}});
    }
    static int32_t needed(size_t place) { return table("post")[stations[place]]["type1_num"][0].i(); }
    static void travel(size_t place) {
        if (session<BaozangGan>().weekNum < needed(place)) return AlertCode(tooFew);
        session<FlyControl>().sendCs(stations[place]);
    }

    BaseControl server_;
};

const Controller<BaozangControl> control;
const Registered<BaoZangView, BaoZangAlert> page;

// For scripts.
struct Found {
    int32_t cid = 0, num = 0;
};
const OfferAs tellsFound("BaoZangAlert.setData", [](std::vector<Found> found) {
    std::vector<ItemCount> items;
    for (auto [cid, num] : found) items.push_back({cid, num});
    session<BaoZangAlert>().brought(items);
});

}  // namespace

#include "base/text.h"
#include "chongzhihongbao_listUI.h"
#include "chongzhihongbaoUI.h"
#include "config/GlobalConfig.h"
#include "features/draws/redpackets/events.h"
#include "features/draws/redpackets/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "net/ScriptRows.h"
#include "screens/panels/ActivityMenu.h"
#include "screens/panels/RedPacketView.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/OfferRow.h"

namespace {

const Refusal packets(Silent, {askPacketPool, askOwnPackets});

const Value& limits() { return table("recharge_bag"); }

// Whoever recharges may open some red packets a day. The main screen reminds of them.
class XinRedBagControl : public BaseControl {
public:
    XinRedBagControl() {
        addEvent(Events::activitiesRenewed, [this] { ask(); });  // he may have bought ingots
        addEvent(Events::up_redbagdatas, [this] { con.Send(openRechargePacket, Aside{own.money}); });
        reply(askPacketPool, pool, Events::return_czmyselesdata);
        reply(askOwnPackets, own, Events::return_czmyselesdata);
        reply(openRechargePacket, [this] { ask(); });
    }
    void start() override { ask(); }
    void ask() {
        con.Send(askPacketPool);
        con.Send(askOwnPackets);
    }

    int32_t left() const { return std::max(0, limits().i("day_count") - own.cnum); }
    bool mayOpen() const { return own.cnum < own.maxNum && GlobalConfig::daojishi(own.timenum) <= 0; }

    PacketPool pool;
    OwnPackets own{.cnum = INT32_MAX};  // nothing is left to open until the server tells
    bool isUnopened = false;            // the player has gone on to the next packet, and not opened it
};

const Calling reminds(15, []() -> int64_t {
    return reachLvl(limits().i("level"), Silently) ? session<XinRedBagControl>().left() : 0;
});

// The next packet, and what more there would be for recharging more.
class XinCZRedAlaert : public RedPacketView {
public:
    XinCZRedAlaert() : RedPacketView("充值红包") {
        redrawOn(Events::return_czmyselesdata, &XinCZRedAlaert::opened);
        redrawOn(Events::return_czmyselesdata, &XinCZRedAlaert::showHint);
        server_.reply(openRechargePacket, *this, &XinCZRedAlaert::won);
    }
    void showPacket() override {
        textLabel.text(std::to_string(packets_.own.money) + "元宝");
        textLabel.visible(true);
        openButton.label(packets_.mayOpen() ? "拆开" : "知道了");
        showHint();
    }

private:
    void open() override {
        if (!packets_.mayOpen()) return close("ok");
        packets_.isUnopened = false;
        SendEvent(Events::up_redbagdatas);
    }
    void won(Asked<int32_t> ingots) { showOpened(1, ingots, std::to_string(ingots) + "元宝"); }
    void showHint() {
        int32_t missing = limits().i("max_gold") - packets_.own.czmoney;
        std::string left = std::to_string(packets_.left());
        if (packets_.own.czmoney <= 0) lab_num.text("今日充值任意金额，即可拆红包");
        else if (missing > 0) lab_num.text("再充值" + std::to_string(missing) + "元宝，今日还可拆" + left + "个");
        else lab_num.text("今日还可拆" + left + "个");
    }

    XinRedBagControl& packets_ = session<XinRedBagControl>();
    BaseControl server_;
};

struct hbredList : chongzhihongbao_listUI {
    void dataSource(const PoolShare& share) {
        lab_name.text(share.name);
        lab_money.fillIn(share.money);
    }
};

// What all who recharge fill together, who got some of it, and when the player's next packet is due.
class XinRedBagChong : public chongzhihongbaoUI {
public:
    XinRedBagChong() {
        pool_.align("center");
        pool_.clipWidth(400);
        wait_.overHandler(then([this] { showReady(true); }));
        click(btn_c, [this] {
            session<XinRedBagControl>().isUnopened = true;
            close("ok");
            session<XinCZRedAlaert>().show();
        });
        redrawOn(Events::return_czmyselesdata, &XinRedBagChong::UpDateMoney);
    }
    void show() override {
        session<XinRedBagControl>().ask();
        if (session<XinRedBagControl>().isUnopened) return session<XinCZRedAlaert>().show();
        chongzhihongbaoUI::show();
    }
    void opened() override { UpDateMoney(); }

    void UpDateMoney() {
        const auto& packets = session<XinRedBagControl>();
        pool_.text(std::to_string(packets.pool.allMoney));
        list_jl.array<hbredList>(packets.pool.jiluList);
        showReady(false);
        wait_.start(GlobalConfig::daojishi(packets.own.timenum));
    }

private:
    void showReady(bool on) {
        showIf(on, clip_hb);
        showIf(!on, lab_time);
        btn_c.disabled(!on);
    }

    ClipText& pool_ = addOver<ClipText>(nub_yuanbao2);
    Countdown wait_{lab_time, &DateUtil::getPeriodTimes4};
};

const Controller<XinRedBagControl> control;
const Registered<XinRedBagChong> redbag("redbag");

// For scripts.
const OfferRow<hbredList, PoolShare> shareRow;
const Offer<&XinRedBagChong::UpDateMoney> poolView;
const OfferAs packetViews[] = {
    {"XinRedBagChong.showPane", [] { session<XinRedBagChong>().show(); }},
    {"XinRedBagChong.showDate",
     [] {
         session<XinRedBagControl>().ask();
         session<XinRedBagChong>().UpDateMoney();
     }},
    {"XinCZRedAlaert.showdata", [] { session<XinCZRedAlaert>().show(); }},
};
const ScriptCommand poolEvent("send_chongzhi_redbaginfo", askPacketPool);
const ScriptCommand packetsEvent("send_chongzhi_redbagmyself", askOwnPackets);
const OfferAs onBlackboard[] = {
    {"GlobalVar.CZredbagArr", &XinRedBagControl::own},
    {"GlobalVar.Qianhong", &XinRedBagControl::isUnopened},
    {"GlobalVar.Qianhong=", [](bool on) { session<XinRedBagControl>().isUnopened = on; }},
};

}  // namespace

Value OwnPackets::make() const {
    const PacketPool& pool = session<XinRedBagControl>().pool;
    Value shares = Value::list();
    for (const PoolShare& share : pool.jiluList)
        shares.push(Value::object({{"name", share.name}, {"money", share.money}}));
    return Value::object({{"allMoney", pool.allMoney},
                          {"jiluList", shares},
                          {"money", money},
                          {"cnum", cnum},
                          {"maxNum", maxNum},
                          {"czmoney", czmoney},
                          {"timenum", timenum},
                          {"daynum", limits()["day_count"]},
                          {"Level", limits()["level"]},
                          {"maxgold", limits()["max_gold"]},
                          {"alltimenum", limits()["time"]}});
}

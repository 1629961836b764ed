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

// The level, the number of packets and the ingots that are allowed on a day.
const Value& limits() { return table("recharge_bag"); }

// Keeps the state of the red packets (红包) that players can open on days on which they buy ingots.
class XinRedBagControl : public BaseControl {
public:
    XinRedBagControl() {
        addEvent(Events::activitiesRenewed, [this] { ask(); });  // the player may have bought ingots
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

    int32_t packetsLeft() const { return std::max(0, limits().i("day_count") - own.cnum); }
    bool canOpen() const { return own.cnum < own.maxNum && GlobalConfig::daojishi(own.timenum) <= 0; }

    PacketPool pool;
    OwnPackets own{.cnum = INT32_MAX};  // no packet is left until the server has answered
    bool isUnopened = false;            // the player has looked at the next packet and hasn't opened it
};

// The button on the main screen that reminds the player of packets.
const Calling packetsButton(15, []() -> int64_t {
    return reachLvl(limits().i("level"), Silently) ? session<XinRedBagControl>().packetsLeft() : 0;
});

// The window with the next packet. It also says how many more packets the player can get by buying ingots.
class XinCZRedAlaert : public RedPacketView {
public:
    XinCZRedAlaert() : RedPacketView("充值红包") {
        redrawOn(Events::return_czmyselesdata, &XinCZRedAlaert::opened);
        redrawOn(Events::return_czmyselesdata, &XinCZRedAlaert::showHint);
        server_.reply(openRechargePacket, *this, &XinCZRedAlaert::showIngots);
    }
    void showPacket() override {
        textLabel.text(std::to_string(packets_.own.money) + "元宝");
        textLabel.visible(true);
        openButton.label(packets_.canOpen() ? "拆开" : "知道了");
        showHint();
    }

private:
    void open() override {
        if (!packets_.canOpen()) return close("ok");
        packets_.isUnopened = false;
        SendEvent(Events::up_redbagdatas);
    }
    void showIngots(Asked<int32_t> ingots) { showOpened(1, ingots, std::to_string(ingots) + "元宝"); }
    void showHint() {
        int32_t boughtIngots = packets_.own.czmoney, missingIngots = limits().i("max_gold") - boughtIngots;
        std::string packetsLeft = std::to_string(packets_.packetsLeft());
        if (boughtIngots <= 0) lab_num.text("今日充值任意金额，即可拆红包");
        else if (missingIngots > 0)
            lab_num.text("再充值" + std::to_string(missingIngots) + "元宝，今日还可拆" + packetsLeft + "个");
        else lab_num.text("今日还可拆" + packetsLeft + "个");
    }

    XinRedBagControl& packets_ = session<XinRedBagControl>();
    BaseControl server_;
};

struct hbredList : chongzhihongbao_listUI {
    void dataSource(const PoolShare& share) {
        nameLabel.text(share.name);
        amountLabel.fillIn(share.money);
    }
};

// The window with the pool of ingots, with the players who have got ingots from it, and with the time until the player
// can open his next packet.
class XinRedBagChong : public chongzhihongbaoUI {
public:
    XinRedBagChong() {
        pool_.align("center");
        pool_.clipWidth(400);
        waitingTime_.overHandler(then([this] { showReady(true); }));
        click(openButton, [this] {
            session<XinRedBagControl>().isUnopened = true;
            close("ok");
            session<XinCZRedAlaert>().show();
        });
        redrawOn(Events::return_czmyselesdata, &XinRedBagChong::UpDateMoney);
    }
    // If the player has looked at a packet without opening it, the packet is shown again in place of this window.
    void show() override {
        session<XinRedBagControl>().ask();
        if (session<XinRedBagControl>().isUnopened) return session<XinCZRedAlaert>().show();
        chongzhihongbaoUI::show();
    }
    void opened() override { UpDateMoney(); }

    void UpDateMoney() {
        const auto& packets = session<XinRedBagControl>();
        pool_.text(std::to_string(packets.pool.allMoney));
        recordList.array<hbredList>(packets.pool.jiluList);
        showReady(false);
        waitingTime_.start(GlobalConfig::daojishi(packets.own.timenum));
    }

private:
    void showReady(bool isReady) {
        showIf(isReady, readyClip);
        showIf(!isReady, waitingTimeLabel);
        openButton.disabled(!isReady);
    }

    ClipText& pool_ = addOver<ClipText>(poolClip);
    Countdown waitingTime_{waitingTimeLabel, &DateUtil::getPeriodTimes4};
};

const Controller<XinRedBagControl> control;
const Registered<XinRedBagChong> redbag("redbag");

// For scripts.
const OfferRow<hbredList, PoolShare> shareRow;
const Offer<&XinRedBagChong::UpDateMoney> showPool;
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

// The names of the fields are those that scripts use.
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

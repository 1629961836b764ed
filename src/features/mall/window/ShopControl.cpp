#include "base/lists.h"
#include "features/items/bag/messages.h"
#include "features/mall/window/events.h"
#include "features/mall/window/messages.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Mall.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/events.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "script/session.h"
#include "session/hud/events.h"
#include "world/replication/updates.h"

namespace {

const Refusal shops(Never, {Events::s_smshopdate, listMall});

constexpr int32_t blackTrader = 359;
constexpr int32_t rare[] = {Mall::ForIngots, Mall::ForCoins, Mall::ForPoints};  // pages that have few of something

const ScriptEvent<> sendWingUpLvl("sendWingUpLvl");
const ScriptEvent<> EQJIFEN_UPDATE("EQJIFEN_UPDATE");
const ScriptEvent<> updateXianGouCntFinish("updateXianGouCntFinish");  // a purchase was answered

// Buys in the mall, and asks what is left there.
struct ShopControl : BaseControl {
    ShopControl() {
        addEvent(Events::s_shenmilist, [this](std::optional<int32_t> type, std::optional<int32_t> npc) {
            con.Send(listMall, type.value_or(Mall::Fashion), npc.value_or(0));
        });
        addEvent(Events::s_buy_shangcheng, [this](const ShopVo& offer) {
            con.Send(buyInMall, MallPurchase{offer.cid, offer.type, offer.conts, offer.MoneyType, offer.npcid, 0},
                     Aside{offer.isWingUpLvl});
        });
        // The server also tells it by itself, as long as the mall is open.
        reply(listMall, [this](const ShopList& list) { listCame(list, 0); });
        // Of an NPC only his own wares.
        reply(listMall, [this](ShopList list, Asked<int32_t>, Asked<int32_t> npc) {
            if (!npc) return;
            std::erase_if(list.offers, [npc](const ShopOffer& offer) { return offer.id != npc; });
            listCame(list, npc);
        });
        reply(Events::s_zhuangbeijifen, [](int32_t points) {
            myself().eqJifen = points;
            SendEvent(Events::player_money_update);
        });
        reply(Events::s_smshopdate, [](const LimitedList& list) {
            auto& mall = session<Mall>();
            mall.store = list.index;
            mall.limited.clear();
            for (const LimitedOffer& offer : list.offers) mall.limited[offer.cid] = offer.num;
            SendEvent(Events::up_xianshishopdata, list.offers, list.index);
        });
        reply(Events::s_buxianshi, [] {
            AlertCode(Texts::purchased);
            SendEvent(Events::s_smshopdate);
        });
        // Others were faster.
        refused(Events::s_buxianshi, [] { SendEvent(Events::s_smshopdate); });
        refused(buyInMall, [](int32_t, const Asked<MallPurchase>& asked) {
            SendEvent(Events::s_shenmilist, asked->type);
            SendEvent(updateXianGouCntFinish);
        });
        reply(Events::S_HeiShiShangRen, [this](const BlackMarket& now) {
            constexpr int32_t merchantAwayText = 18009;
            if (!now.id) return alertLanguage(merchantAwayText);
            market = now;
            UIopenManager::Open({"new_shangcheng", 0, MenuParams::OPEN});
        });
        reply(buyInMall, [](const Asked<MallPurchase>& asked, Asked<bool> isForWings) {
            ShopVo offer{.cid = asked->cid, .type = asked->type, .npcid = asked->npcid};
            offer.MoneyType = asked->moneyType;
            offer.conts = asked->count;
            AlertCode(Texts::purchased);
            NewSoundControl::getInstance().playAudio("buy");
            if (isForWings) SendEvent(sendWingUpLvl);
            SendEvent(offer.type == Mall::Fashion ? Events::shenmibuyreutrn : Events::BangYuanShopReturn, offer);
            if (offer.cid == ItemConst::Fubenjuan) SendEvent(Events::UPDATE_FUBENJUANZHOU_COUNT);
            SendEvent(Events::s_shenmilist, offer.type);
            SendEvent(updateXianGouCntFinish);
        });
    }
    void start() override {
        SendEvent(Events::s_zhuangbeijifen);
        SendEvent(Events::s_smshopdate);
        for (int32_t page : rare) SendEvent(Events::s_shenmilist, page);
        SendEvent(Events::s_shenmilist, int32_t{Mall::Fashion});
    }
    void listCame(ShopList list, int32_t npc) {
        sortBy(list.offers, [](const ShopOffer& offer) { return offer.cid; });
        auto& stock = session<Mall>().stock[list.type];
        stock.clear();
        std::vector<ShopVo>& told = lists[list.type];
        told.clear();
        for (const ShopOffer& offer : list.offers) {
            stock[{offer.cid, offer.MoneyType}] = offer.conts;
            told.push_back({.cid = offer.cid,
                            .id = offer.id,
                            .type = list.type,
                            .npcid = npc,
                            .money = offer.money,
                            .MoneyType = offer.MoneyType,
                            .conts = offer.conts,
                            .cnt = offer.conts,
                            .time = offer.time});
        }
        SendEvent(Events::updateBangYuanShangCheng, told);
    }

    std::map<int32_t, std::vector<ShopVo>> lists;  // for scripts, by page
    BlackMarket market;                            // as he found it last
};

// Points for recycled equipment.
const OnFight points(6, [](PlayerData& me, int32_t change, int32_t, int32_t now) {
    me.eqJifen = now;
    tellOfChange(change, 2180011, 2180012);
    SendEvent(EQJIFEN_UPDATE);
    SendEvent(Events::player_money_update);
});

const Controller<ShopControl> shopControl;
const NpcService blackMarket(blackTrader, [](int32_t) { SendEvent(Events::S_HeiShiShangRen); });
const RedDot dot("new_shangcheng", [] {
    auto& mall = session<Mall>();
    return !mall.wasThere && any(rare, [&](int32_t page) { return mall.hasRarity(page); });
});

template <int32_t page> bool hasRarity() { return session<Mall>().hasRarity(page); }
const OfferAs forScripts[] = {
    {"ShangChengTishi.ShangCntGan1", hasRarity<Mall::ForIngots>},
    {"ShangChengTishi.ShangCntGan2", hasRarity<Mall::ForCoins>},
    {"ShangChengTishi.ShangCntGan3", hasRarity<Mall::ForPoints>},
    {"ShangChengManage.isJieri", &Mall::isFestival},
    {"ShangChengManage.isShow", [](Value dates) { return Mall::isOn(dates); }},
    {"ShieldDataControl.ShangListCnt", Told{[] {
         auto told = std::make_shared<ScriptMap>();
         for (const auto& [page, offers] : session<ShopControl>().lists)
             told->set(std::to_string(page), toScript(offers));
         return ScriptValue(std::move(told));
     }}},
    {"ShieldDataControl.heiShiShangRenSource", Told{[] {
         ScriptValue told = toScript(session<ShopControl>().market);
         told.object()->set("type", blackTrader);
         return told;
     }}},
};

}  // namespace

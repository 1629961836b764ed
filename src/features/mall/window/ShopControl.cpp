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
constexpr int32_t pagesWithLimits[] = {Mall::ForIngots, Mall::ForCoins, Mall::ForPoints};

const ScriptEvent<> sendWingUpLvl("sendWingUpLvl");
const ScriptEvent<> EQJIFEN_UPDATE("EQJIFEN_UPDATE");
const ScriptEvent<> updateXianGouCntFinish("updateXianGouCntFinish");  // a purchase was answered

// Buys items in the mall, and asks the server how many of them are left.
struct ShopControl : BaseControl {
    ShopControl() {
        addEvent(Events::s_shenmilist, [this](std::optional<int32_t> type, std::optional<int32_t> npc) {
            con.Send(listMall, type.value_or(Mall::Fashion), npc.value_or(0));
        });
        addEvent(Events::s_buy_shangcheng, [this](const ShopVo& offer) {
            con.Send(buyInMall, MallPurchase{offer.cid, offer.type, offer.conts, offer.MoneyType, offer.npcid, 0},
                     Aside{offer.isWingUpLvl});
        });
        // Stores each received list. As long as the mall is open, the server also sends lists without a request.
        reply(listMall, [this](const ShopList& list) { listCame(list, 0); });
        // If the list was requested for an NPC, it is stored once more, without the offers of other NPCs.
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
        // After a refusal the list is updated, because other players may have bought the rest.
        refused(Events::s_buxianshi, [] { SendEvent(Events::s_smshopdate); });
        refused(buyInMall, [](int32_t, const Asked<MallPurchase>& asked) {
            SendEvent(Events::s_shenmilist, asked->type);
            SendEvent(updateXianGouCntFinish);
        });
        reply(Events::S_HeiShiShangRen, [this](const BlackMarket& present) {
            constexpr int32_t traderIsAway = 18009;
            if (!present.id) return alertLanguage(traderIsAway);
            market = present;
            UIopenManager::Open({"new_shangcheng", 0, MenuParams::OPEN});
        });
        reply(buyInMall, &ShopControl::bought);
    }
    // Called when the server has sold an item. Tells the player and the windows, and asks how many items are left now.
    void bought(const Asked<MallPurchase>& asked, Asked<bool> isForWings) {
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
    }
    void start() override {
        SendEvent(Events::s_zhuangbeijifen);
        SendEvent(Events::s_smshopdate);
        for (int32_t page : pagesWithLimits) SendEvent(Events::s_shenmilist, page);
        SendEvent(Events::s_shenmilist, int32_t{Mall::Fashion});
    }
    // Stores how many items of a page are left, and the offers themselves, which only scripts read. `npc` is the NPC
    // who sells them, or 0.
    void listCame(ShopList list, int32_t npc) {
        sortBy(list.offers, [](const ShopOffer& offer) { return offer.cid; });
        auto& stock = session<Mall>().stock[list.type];
        stock.clear();
        std::vector<ShopVo>& offers = lists[list.type];
        offers.clear();
        for (const ShopOffer& offer : list.offers) {
            stock[{offer.cid, offer.MoneyType}] = offer.conts;
            offers.push_back({.cid = offer.cid,
                              .id = offer.id,
                              .type = list.type,
                              .npcid = npc,
                              .money = offer.money,
                              .MoneyType = offer.MoneyType,
                              .conts = offer.conts,
                              .cnt = offer.conts,
                              .time = offer.time});
        }
        SendEvent(Events::updateBangYuanShangCheng, offers);
    }

    std::map<int32_t, std::vector<ShopVo>> lists;  // the received offers by their page, for scripts
    BlackMarket market;                            // the black market when the player last opened it
};

// The player gets points for recycled equipment, and pays with them in the mall.
const OnFight points(6, [](PlayerData& me, int32_t change, int32_t, int32_t total) {
    constexpr int32_t pointsGained = 2180011, pointsSpent = 2180012;
    me.eqJifen = total;
    tellOfChange(change, pointsGained, pointsSpent);
    SendEvent(EQJIFEN_UPDATE);
    SendEvent(Events::player_money_update);
});

const Controller<ShopControl> shopControl;
const NpcService blackMarket(blackTrader, [](int32_t) { SendEvent(Events::S_HeiShiShangRen); });
const RedDot dot("new_shangcheng", [] {
    auto& mall = session<Mall>();
    return !mall.wasThere && any(pagesWithLimits, [&](int32_t page) { return mall.hasRarity(page); });
});

template <int32_t page> bool hasRarity() { return session<Mall>().hasRarity(page); }
const OfferAs forScripts[] = {
    {"ShangChengTishi.ShangCntGan1", hasRarity<Mall::ForIngots>},
    {"ShangChengTishi.ShangCntGan2", hasRarity<Mall::ForCoins>},
    {"ShangChengTishi.ShangCntGan3", hasRarity<Mall::ForPoints>},
    {"ShangChengManage.isJieri", &Mall::isFestival},
    {"ShangChengManage.isShow", [](Value dates) { return Mall::isOn(dates); }},
    {"ShieldDataControl.ShangListCnt", Told{[] {
         auto offersByPage = std::make_shared<ScriptMap>();
         for (const auto& [page, offers] : session<ShopControl>().lists)
             offersByPage->set(std::to_string(page), toScript(offers));
         return ScriptValue(std::move(offersByPage));
     }}},
    {"ShieldDataControl.heiShiShangRenSource", Told{[] {
         ScriptValue record = toScript(session<ShopControl>().market);
         record.object()->set("type", blackTrader);
         return record;
     }}},
};

}  // namespace

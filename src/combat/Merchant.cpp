/*
 * Finds wares in the row `page` of the shop table, prices them and sends orders as events. Prices,
 * purchases and the question before a pile all rest on wareOf. The question hands only the id on
 * to buy, which looks the ware up again and checks bag and money itself.
 */
#include "combat/Merchant.h"

#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "script/session.h"

const Value& Merchant::wareOf(int32_t cid) {
    static const Value none;
    auto wares = table("shop")[page].items();
    auto ware = std::ranges::find(wares, cid, [](const Value& row) { return row.i("id"); });
    return ware == wares.end() ? none : *ware;
}

Price Merchant::priceOf(int32_t cid, int32_t count) {
    const Value& ware = wareOf(cid);
    return {ware.i("price_type"), ware.d("price") * count};
}

// True means that the order was sent, not that the item has arrived. Without `tell` a full bag
// gives no alert.
bool Merchant::buy(int32_t cid, int32_t count, Tell tell) {
    const Value& ware = wareOf(cid);
    if (ware.isNull()) return false;
    if (session<ItemDataManager>().IsBagfall(tell ? 1 : 0)) {
        if (tell) AlertCode(Texts::bagFull);
        return false;
    }
    if (!MoneyUtil::haveMoenyByType(ware.d("price") * count, ware.i("price_type"), tell, tell)) return false;
    SendEvent(Events::s_buynpcshop, ShopVo{.cid = cid, .npcid = page, .conts = count});
    return true;
}

// `highestLevel` starts at 0, so wares of level 0 are never chosen, and the first of equal levels
// wins. For a role of level 45, matching wares of levels 20, 40 and 60 give the one of 40.
int32_t Merchant::getYaoID(std::string_view effect) {
    int32_t best = 0, highestLevel = 0;
    for (const Value& ware : table("shop")[page].items()) {
        int32_t cid = ware.i("id"), level = table("item")[cid].i("lvl");
        bool hasEffect = table("prop")[cid]["effect"]["name"].view() == effect;
        if (hasEffect && level > highestLevel && level <= myself().uselvl()) {
            best = cid;
            highestLevel = level;
        }
    }
    return best;
}

// The question before a pile is bought; empty when the merchant doesn't sell the item.
static Asking askToBuyPile(int32_t cid) {
    if (Merchant::wareOf(cid).isNull()) return {};
    auto buyPile = [](int32_t wanted) { Merchant::buy(wanted, Merchant::pile, Aloud); };
    return Deal{{Merchant::priceOf(cid, Merchant::pile)}, {{cid, Merchant::pile}}}.buying({buyPile, cid});
}
void Merchant::offer(int32_t cid) { MessageAlert({askToBuyPile, cid}, {.cancel = true}); }

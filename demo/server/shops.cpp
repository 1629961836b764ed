// Shops: merchants (NPCs), the black market, the mall, and the daily store with limited offers.
#include "Asked.h"
#include "Bag.h"
#include "combat/messages.h"
#include "features/mall/window/events.h"
#include "features/mall/window/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Mall.h"
#include "Hours.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

using namespace demo;

namespace shops {

constexpr int32_t notSold = -1;
constexpr int32_t perDay = 3;  // how many pieces of each limited offer a player can buy a day

// Sells items. Vouchers are used before ingots, and what the player pays with vouchers is bound to him, because free
// gifts can't be traded.
void sell(Role& role, int32_t cid, Count count, const ItemCount& price) {
    constexpr int32_t ingots = 1;
    Bag& bag = role.get<Bag>();
    int64_t sum = price.count * count;
    bag.mustHave(price.cid, sum);
    int64_t vouchers = price.cid == ingots ? bag.vouchersFor(sum) : 0;
    int64_t boundPieces = vouchers ? (vouchers + price.count - 1) / price.count : 0;
    int64_t freePieces = count - boundPieces;
    if (boundPieces) {
        bag.pack(cid, boundPieces, Came::Bought, true);
        bag.give(cid, freePieces, Came::Bought);
    } else bag.pack(cid, freePieces, Came::Bought, false);
    bag.spend(price.cid, sum, Went::Silent);
}

// The row of a shop's page that sells the item. The command is refused if there is none.
const Value& offerOf(const Value& page, const char* field, int32_t cid) {
    for (const Value& row : page.items())
        if (row.i(field) == cid) return row;
    throw Refused{notSold};
}

const OnCommand fromNpc(buyFromNpc, [](Role& role, const NpcPurchase& wish) {
    const Value& row = offerOf(table("shop")[wish.npcid], "id", wish.cid);
    sell(role, wish.cid, wish.count, {row.i("price_type"), row.i("price")});
});

// Tells whether the trader of the black market is there, and for how many seconds. He comes twice a day.
const OnCommand blackMarket(Events::S_HeiShiShangRen, [](Role& role) {
    constexpr int32_t trader = 800500052, hours[][2] = {{1400, 1800}, {2000, 2359}};
    for (auto [open, close] : hours) {
        int32_t secondsLeft = leftOf(role.server, open, close);
        if (secondsLeft) return BlackMarket{trader, secondsLeft, {}};
    }
    return BlackMarket{};
});

// The limited offers that a player has bought today.
struct Limited {
    static constexpr const char* saved = "limited";
    int32_t day = 0;
    std::map<int32_t, int32_t> bought;    // pieces from the daily store, by item
    std::map<int32_t, int32_t> fromMall;  // pieces from the mall, by the page and place of the offer
};
Limited& soldToday(Role& role) {
    Limited& limited = role.get<Limited>();
    if (role.server.updateDay(limited.day)) {
        limited.bought.clear();
        limited.fromMall.clear();
    }
    return limited;
}

// How many pieces of an offer the player has bought in the mall today. Offers are known by their place, because the
// mall can sell the same item for several currencies.
int32_t& soldOf(Role& role, int32_t page, int32_t place) { return soldToday(role).fromMall[page * 1000 + place]; }
// How many more the player can buy today; -1 for an unlimited offer.
int32_t stockOf(Role& role, int32_t page, int32_t place) {
    int32_t perDay = table("mall")[page][place].i("remain_amount");
    return perDay ? perDay - soldOf(role, page, place) : -1;
}
const OnCommand mallList(listMall, [](Role& role, int32_t type, int32_t) {
    ShopList list{type, {}};
    int32_t place = 0;
    for (const Value& row : table("mall")[type].items()) {
        int32_t stock = stockOf(role, type, place);
        list.offers.push_back({0, row.i("item_id"), row.i("pay_type"), row.i("price"), 0, stock});
        ++place;
    }
    return list;
});
const OnCommand mallClosed(Events::s_shenmilist_5, [](Role&) { return NoAnswer{}; });
const OnCommand points(Events::s_zhuangbeijifen,
                       [](Role& role) { return static_cast<int32_t>(role.get<Bag>().points); });
// Buys an item in the mall. Some offers are limited to a number a day, or to certain dates.
const OnCommand fromMall(buyInMall, [](Role& role, const MallPurchase& wish) {
    const Value& page = table("mall")[wish.type];
    auto isWanted = [&](const Value& row) {
        return row.i("item_id") == wish.cid && row.i("pay_type") == wish.moneyType;
    };
    int32_t place = 0;
    while (!page[place].isNull() && !isWanted(page[place])) ++place;
    const Value& offer = page[place];
    if (offer.isNull()) throw Refused{notSold};
    int32_t stock = stockOf(role, wish.type, place);
    bool isLimited = stock >= 0;
    if (isLimited && wish.count > stock) throw Refused{Texts::noneLeft};
    const Value& dates = offer["start"];
    if (dates.size() && !Mall::isOn(dates, Calendar(role.server.now()))) throw Refused{notSold};
    sell(role, wish.cid, wish.count, {offer.i("pay_type"), offer.i("price")});
    if (isLimited) soldOf(role, wish.type, place) += wish.count;
});

// The number of today's store. The stores of the table take turns by the day.
int32_t storeOfToday(const Role& role) {
    return (role.server.day() - 1) % static_cast<int32_t>(table("time_limit_store").fields().size()) + 1;
}
// The store that the client shows. It can still be yesterday's for some seconds after midnight, and then nothing is
// sold until the client has asked for the new one.
struct SeenStore {
    static constexpr bool passes = true;
    int32_t store = 0;
};
const OnCommand limitedList(Events::s_smshopdate, [](Role& role) {
    int32_t store = storeOfToday(role);
    role.get<SeenStore>().store = store;
    LimitedList list{0, store, {}};
    for (const Value& row : table("time_limit_store")[store].items()) {
        int32_t cid = row.i("item_id");
        list.offers.push_back({cid, perDay - soldToday(role).bought[cid]});
    }
    return list;
});
const OnCommand fromLimited(Events::s_buxianshi, [](Role& role, int32_t cid, Count count) {
    constexpr int32_t offersHaveChanged = -3705;
    if (role.get<SeenStore>().store != storeOfToday(role)) throw Refused{offersHaveChanged};
    const Value& offer = offerOf(table("time_limit_store")[storeOfToday(role)], "item_id", cid);
    if (role.record.tequanLvl < offer.i("vip")) throw Refused{notSold};
    int32_t& bought = soldToday(role).bought[cid];
    if (bought + count > perDay) throw Refused{Texts::noneLeft};
    int32_t currency = offer["price"][0].i(), price = offer["price"][1].i();
    sell(role, cid, count, {currency, price});
    bought += count;
});

// Takes the mall's price for `missing` items that the player needs and doesn't have. The mall can sell an item for
// several currencies: he pays with the first one of which he has enough. If there is none, the command is refused, and
// the text tells him which currency he lacks, or which item if the mall doesn't sell it.
void payInMall(Bag& bag, int32_t cid, int64_t missing) {
    std::pair<int32_t, int64_t> lacking(cid, bag.count(cid) + missing);
    for (const Value::Field& page : table("mall").fields())
        for (const Value& offer : page.value.items()) {
            if (offer.i("item_id") != cid) continue;
            lacking = {offer.i("pay_type"), offer.i("price") * missing};
            bool isPaid = bag.remove(lacking.first, lacking.second);
            if (isPaid) return;
        }
    bag.mustHave(lacking.first, lacking.second);  // refuses the command
}

}  // namespace shops

void demo::useUp(Role& role, int32_t cid, int32_t count) {
    Bag& bag = role.get<Bag>();
    int64_t owned = std::min<int64_t>(bag.count(cid), count), missing = count - owned;
    if (missing) shops::payInMall(bag, cid, missing);
    bag.spend(cid, owned);
}

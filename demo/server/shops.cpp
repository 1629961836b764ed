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
constexpr int32_t perDay = 3;  // of what there are few of

// Vouchers are his alone, and so is each one that he buys with them.
void sell(Role& role, int32_t cid, Count count, const ItemCount& price) {
    constexpr int32_t ingots = 1;
    Bag& bag = role.get<Bag>();
    int64_t sum = price.count * count;
    bag.mustHave(price.cid, sum);
    int64_t vouchers = price.cid == ingots ? bag.vouchersFor(sum) : 0;
    int64_t bound = vouchers ? (vouchers + price.count - 1) / price.count : 0, free = count - bound;
    bag.pack(cid, bound ? bound : free, Came::Bought, bound);
    if (bound) bag.give(cid, free, Came::Bought);
    bag.spend(price.cid, sum, Went::Silent);
}

const Value& offerOf(const Value& page, const char* field, int32_t cid) {
    for (const Value& row : page.items())
        if (row.i(field) == cid) return row;
    throw Refused{notSold};
}

const OnCommand fromNpc(buyFromNpc, [](Role& role, const NpcPurchase& wish) {
    const Value& row = offerOf(table("shop")[wish.npcid], "id", wish.cid);
    sell(role, wish.cid, wish.count, {row.i("price_type"), row.i("price")});
});

// He comes when nobody looks.
const OnCommand blackMarket(Events::S_HeiShiShangRen, [](Role& role) {
    constexpr int32_t trader = 800500052, hours[][2] = {{1400, 1800}, {2000, 2359}};
    for (auto [open, close] : hours)
        if (int32_t left = leftOf(role.server, open, close)) return BlackMarket{trader, left, {}};
    return BlackMarket{};
});

// What somebody has bought today of the things that there are few of.
struct Limited {
    static constexpr const char* saved = "limited";
    int32_t day = 0;
    std::map<int32_t, int32_t> bought, fromMall;
};
Limited& today(Role& role) {
    Limited& limited = role.get<Limited>();
    if (role.server.updateDay(limited.day)) {
        limited.bought.clear();
        limited.fromMall.clear();
    }
    return limited;
}

// Most of what the mall has never runs out. The same thing may lie there for several currencies.
int32_t& soldOf(Role& role, int32_t page, int32_t place) { return today(role).fromMall[page * 1000 + place]; }
int32_t stockOf(Role& role, int32_t page, int32_t place) {
    int32_t perDay = table("mall")[page][place].i("remain_amount");
    return perDay ? perDay - soldOf(role, page, place) : -1;
}
const OnCommand mallList(listMall, [](Role& role, int32_t type, int32_t) {
    ShopList list{type, {}};
    int32_t place = 0;
    for (const Value& row : table("mall")[type].items())
        list.offers.push_back(
            {0, row.i("item_id"), row.i("pay_type"), row.i("price"), 0, stockOf(role, type, place++)});
    return list;
});
const OnCommand mallClosed(Events::s_shenmilist_5, [](Role&) { return NoAnswer{}; });
const OnCommand points(Events::s_zhuangbeijifen,
                       [](Role& role) { return static_cast<int32_t>(role.get<Bag>().points); });
const OnCommand fromMall(buyInMall, [](Role& role, const MallPurchase& wish) {
    const Value& page = table("mall")[wish.type];
    auto isMeant = [&](const Value& row) {
        return row.i("item_id") == wish.cid && row.i("pay_type") == wish.moneyType;
    };
    int32_t place = 0;
    while (!page[place].isNull() && !isMeant(page[place])) ++place;
    const Value &row = page[place], &dates = row["start"];
    if (row.isNull()) throw Refused{notSold};
    int32_t left = stockOf(role, wish.type, place);
    if (left >= 0 && wish.count > left) throw Refused{Texts::noneLeft};
    if (dates.size() && !Mall::isOn(dates, Calendar(role.server.now()))) throw Refused{notSold};
    sell(role, wish.cid, wish.count, {row.i("pay_type"), row.i("price")});
    if (left >= 0) soldOf(role, wish.type, place) += wish.count;
});

int32_t storeOf(const Role& role) {
    return (role.server.day() - 1) % static_cast<int32_t>(table("time_limit_store").fields().size()) + 1;
}
// The one that he has been told of. At midnight he reads it on for some seconds.
struct SeenStore {
    static constexpr bool passes = true;
    int32_t store = 0;
};
const OnCommand limitedList(Events::s_smshopdate, [](Role& role) {
    LimitedList list{0, role.get<SeenStore>().store = storeOf(role), {}};
    for (const Value& row : table("time_limit_store")[storeOf(role)].items())
        list.offers.push_back({row.i("item_id"), perDay - today(role).bought[row.i("item_id")]});
    return list;
});
const OnCommand fromLimited(Events::s_buxianshi, [](Role& role, int32_t cid, Count count) {
    constexpr int32_t offersChanged = -3705;
    if (role.get<SeenStore>().store != storeOf(role)) throw Refused{offersChanged};
    const Value &row = offerOf(table("time_limit_store")[storeOf(role)], "item_id", cid), &price = row["price"];
    if (role.record.tequanLvl < row.i("vip")) throw Refused{notSold};
    int32_t& bought = today(role).bought[cid];
    if (bought + count > perDay) throw Refused{Texts::noneLeft};
    sell(role, cid, count, {price[0].i(), price[1].i()});
    bought += count;
});

}  // namespace shops

void demo::useUp(Role& role, int32_t cid, int32_t count) {
    Bag& bag = role.get<Bag>();
    int64_t owned = std::min<int64_t>(bag.count(cid), count), missing = count - owned;
    std::pair<int32_t, int64_t> price(cid, count);
    for (const Value::Field& page : table("mall").fields())
        for (const Value& row : page.value.items()) {
            if (!missing || row.i("item_id") != cid) continue;
            price = {row.i("pay_type"), row.i("price") * missing};
            if (bag.remove(price.first, price.second)) missing = 0;
        }
    if (missing) bag.mustHave(price.first, price.second);
    bag.spend(cid, owned);
}

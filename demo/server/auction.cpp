#include "Asked.h"
#include "Bag.h"
#include "Deeds.h"
#include "features/chat/messages.h"
#include "features/mall/auction/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"
#include "gamedata/SequenceUtil.h"
#include "Infusion.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "SecondPasswords.h"
#include "Server.h"

namespace auction {

using namespace demo;

constexpr int32_t gone = -1420, shelfFull = -1421, ownOffer = -1422, notForSale = 10227;
constexpr int32_t ingot = 1, lasts = 48 * 3600;  // seconds
constexpr size_t most = 20;                      // of one seller

struct Offer {
    int32_t id = 0, price = 0, ends = 0;
    ItemRecord item;
};
// What somebody sells. It is his until somebody buys it.
struct Shelf {
    static constexpr const char* saved = "shelf";
    template <class S> void body(S& s) { s(offers, last); }

    std::vector<Offer> offers;
    int32_t last = 0;
    std::map<int32_t, int32_t> cries;  // by item: the second from which on it may be cried out again
};

// What nobody has bought in time comes back.
Shelf& shelfOf(Role& role) {
    Shelf& shelf = role.get<Shelf>();
    Mailbox::Letter letter{.title = "拍卖行", .text = "这些物品没有卖出，现在退还给你。"};
    std::erase_if(shelf.offers, [&](const Offer& offer) {
        bool isOver = offer.ends <= role.server.seconds();
        if (isOver) letter.things.push_back(offer.item);
        return isOver;
    });
    if (!letter.things.empty()) role.get<Mailbox>().send(std::move(letter));
    return shelf;
}
void watch(Role& role) {
    const auto& offers = shelfOf(role).offers;
    if (offers.empty()) return;
    int32_t next = std::ranges::min(offers, {}, &Offer::ends).ends;
    role.server.after((next - role.server.seconds()) * int64_t{1000}, role, watch);
}
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) watch(role);
});

int32_t currencyOf(int32_t cid) { return table("item")[cid].i("type_money", 4); }

// What nobody's character sells: so there is always something to look at, and more than one page of it.
struct Ware {
    const char* seller;
    int32_t cid, count, price;
};
constexpr Ware wares[] = {
    {"落霞孤鹜", 210200010, 10, 35},  {"青衫旧客", 210300002, 20, 45},  {"剑舞春秋", 210200082, 5, 80},
    {"一叶知秋", 210200126, 5, 160},  {"剑舞春秋", 210201082, 2, 450},  {"一叶知秋", 210200127, 3, 500},
    {"醉卧沙场", 104000004, 1, 1500}, {"青衫旧客", 103100001, 1, 1550}, {"落霞孤鹜", 105000004, 1, 1600},
    {"醉卧沙场", 101100002, 1, 1750}, {"落霞孤鹜", 101200002, 1, 1750}, {"青衫旧客", 101300002, 1, 1750},
    {"剑舞春秋", 102100001, 1, 1800}, {"一叶知秋", 107000003, 1, 1850},
};
struct Merchants {
    static constexpr bool passes = true;
    std::vector<Offer> offers;
};
std::vector<Offer>& merchantsOffers(Server& server) {
    auto& offers = server.get<Merchants>().offers;
    if (!offers.empty() && offers[0].ends > server.seconds()) return offers;
    offers.clear();
    for (const Ware& ware : wares)
        offers.push_back({static_cast<int32_t>(offers.size()) + 1,
                          ware.price,
                          server.seconds() + lasts,
                          {.cid = ware.cid, .counts = ware.count}});
    return offers;
}

Maybe<Role> sellerOf(Server& server, int32_t offer) {
    Maybe<Role> seller = nullptr;
    server.accounts.eachRole([&](Role& role) {
        if (std::ranges::count(shelfOf(role).offers, offer, &Offer::id)) seller = &role;
    });
    return seller;
}

struct Found {
    std::string seller;
    Offer offer;
};
std::vector<Found> all(Server& server) {
    std::vector<Found> found;
    for (const Offer& offer : merchantsOffers(server))
        found.push_back({wares[static_cast<size_t>(offer.id - 1)].seller, offer});
    server.accounts.eachRole([&](Role& seller) {
        for (const Offer& offer : shelfOf(seller).offers) found.push_back({seller.record.nickname, offer});
    });
    return found;
}

// To the client it lies in a slot of its own, which is none of the player's.
template <bool own>
typename ListingPage<own>::Listing listing(const std::string& seller, const Offer& offer, Role& viewer) {
    typename ListingPage<own>::Listing shown;
    shown.Moeny = offer.price;
    shown.timer = std::max(offer.ends - viewer.server.seconds(), 0);
    shown.name = seller;
    shown.item = offer.item;
    shown.item.seq = offerSlots + offer.id;
    tellInfused(viewer, {shown.item});
    return shown;
}

bool isOfKind(const ItemRecord& item, int32_t kind, int32_t part, int32_t job) {
    const Value& row = table("item")[item.cid];
    bool isEquipment = row.i("part") > 0;
    if (kind == 1 && (!isEquipment || (part && row.i("part") != part))) return false;
    return (kind != 2 || !isEquipment) && (!job || !row.i("job") || row.i("job") == job);
}

ListingPage<false> sorted(Role& role, std::vector<Found> found, int32_t sort, int32_t page, int32_t length) {
    bool isByPrice = sort == 6 || sort == -6;
    auto key = [&](const Found& one) { return isByPrice ? one.offer.price : one.offer.ends; };
    std::ranges::stable_sort(
        found, [&](const Found& a, const Found& b) { return sort < 0 ? key(a) < key(b) : key(a) > key(b); });
    ListingPage<false> shown;
    shown.total = static_cast<int32_t>(found.size());
    shown.page = std::max(page, 1);
    for (const Found& one : pageOf(found, page, length))
        shown.listings.push_back(listing<false>(one.seller, one.offer, role));
    return shown;
}

const OnCommand browse(browseAuction, [](Role& role, const AuctionQuery& query) {
    auto found = all(role.server);
    std::erase_if(found, [&](const Found& one) {
        return !isOfKind(one.offer.item, query.TypeIndex, query.MinIndex, query.lvlPai);
    });
    return sorted(role, std::move(found), query.index, query.page, query.PagLen);
});
const OnCommand search(searchAuction, [](Role& role, const AuctionSearch& query) {
    auto found = all(role.server);
    std::erase_if(found, [&](const Found& one) {
        return !isOfKind(one.offer.item, query.TypeIndex, 0, query.lvlPai) ||
               table("item")[one.offer.item.cid].s("name").find(query.name) == std::string::npos;
    });
    return sorted(role, std::move(found), query.index, query.page, query.PagLen);
});
const OnCommand mine(listOwnOffers, [](Role& role, int32_t, int32_t, int32_t) {
    ListingPage<true> shown;
    Shelf& shelf = shelfOf(role);
    for (const Offer& offer : shelf.offers) {
        shown.listings.push_back(listing<true>(role.record.nickname, offer, role));
        shown.listings.back().yaoheTime = shelf.cries[offer.item.cid];
    }
    shown.total = static_cast<int32_t>(shown.listings.size());
    shown.page = 1;
    return shown;
});

const OnCommand sell(offerInAuction, [](Role& role, const AuctionOffer& wish) {
    checkSecondPassword(role);
    Bag& bag = role.get<Bag>();
    Shelf& shelf = shelfOf(role);
    ItemRecord item = bag.at(usualSlot(role, wish.seq));
    const Value& limits = table("item")[item.cid]["price"];
    bool fits = item.cid == wish.cid && !item.bind && SequenceUtil::GetType(item.seq) == SequenceUtil::sBag;
    if (!fits || wish.price < limits[1].i(1) || wish.price > limits[0].i()) throw Refused{notForSale};
    if (shelf.offers.size() >= most) throw Refused{shelfFull};
    int32_t now = role.server.seconds(), ends = std::min(now + lasts, keepsUntil(item));
    if (ends <= now) throw Refused{notForSale};
    bag.take(item.seq, wish.count, Went::Silent);
    item.counts = wish.count;
    int32_t id = 0;  // who has sold much begins anew, but not with one that still lies there
    do id = static_cast<int32_t>(role.record.id % 100000 * 10000 + ++shelf.last % 10000);
    while (sellerOf(role.server, id));
    shelf.offers.push_back({id, wish.price, ends, item});
    watch(role);
});

// Vouchers are his alone, so they don't count where a seller gets what was paid.
void pay(Role& role, Role& seller, int32_t money, int64_t cost) {
    if (money == ingot) role.get<Bag>().spendIngots(cost, Went::HandedIn);
    else role.get<Bag>().spend(money, cost, Went::HandedIn);
    seller.get<Bag>().give(money, cost);
}

const OnCommand deal(buyFromAuction, [](Role& role, const AuctionDeal& wish) {
    int32_t id = std::max(wish.id, offerSlots) - offerSlots;
    auto seller = sellerOf(role.server, id);
    if (seller && seller != &role) checkSecondPassword(role);  // what he pays goes to somebody else
    if (seller == &role && !wish.takesBack) throw Refused{ownOffer};
    auto& offers = seller ? seller->get<Shelf>().offers : merchantsOffers(role.server);
    auto offer = std::ranges::find(offers, id, &Offer::id);
    if (offer == offers.end() || (wish.takesBack && seller != &role)) throw Refused{gone};
    int32_t money = currencyOf(offer->item.cid);
    Count count = wish.takesBack ? offer->item.counts : wish.count;
    int64_t cost = wish.takesBack ? 0 : offer->price * count;
    if (count > offer->item.counts) throw Refused{gone};
    role.get<Bag>().mustHave(money, cost);
    if (seller && money == ingot && role.record.yb < cost) throw Refused{Texts::tooPoor};
    ItemRecord bought = offer->item;
    bought.counts = count;
    role.get<Bag>().pack(bought, wish.takesBack ? Came::Back : Came::Bought);
    if (seller) pay(role, *seller, money, cost);
    else role.get<Bag>().spend(money, cost, Went::Silent);
    offer->item.counts -= count;
    if (offer->item.counts <= 0) offers.erase(offer);
});

// Everybody hears in the chat what is for sale.
const OnCommand cry(cryOutOffer, [](Role& role, int32_t cid) {
    constexpr int32_t inChat = 6, forSaleNotice = 718;
    Shelf& shelf = shelfOf(role);
    int32_t now = role.server.seconds();
    bool isOffered = any(shelf.offers, [&](const Offer& offer) { return offer.item.cid == cid; });
    if (!isOffered || shelf.cries[cid] > now) return NoAnswer{};
    shelf.cries[cid] = now + table("fight_sundry")[16][0].i(300);
    role.server.accounts.eachRole([&](Role& other) {
        if (other.chat) other.chat->send(chatNoticeCame, inChat, forSaleNotice, role.record.nickname, cid);
    });
    return NoAnswer{};
});

}  // namespace auction

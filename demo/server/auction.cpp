// The auction house (拍卖行): players offer items to each other at a price. Offers of invented merchants fill it, so
// that there is always something to buy.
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

enum Refusal { soldAlready = -1420, shelfFull = -1421, ownOffer = -1422, notForSale = 10227 };
constexpr int32_t ingot = 1;                 // the number of the currency
constexpr int32_t offerSeconds = 48 * 3600;  // how long an offer lasts
constexpr size_t mostOffers = 20;            // of one seller

struct Offer {
    int32_t id = 0, price = 0;  // the price of one piece
    int32_t ends = 0;           // the second in which the item is returned to the seller
    ItemRecord item;
};
// The items that a player offers. They are saved with the seller until somebody buys them.
struct Shelf {
    static constexpr const char* saved = "shelf";
    template <class S> void body(S& s) { s(offers, last); }

    std::vector<Offer> offers;
    int32_t last = 0;                  // how many offers the player has made, for the ids
    std::map<int32_t, int32_t> cries;  // by item: the second from which on it can be advertised again
};

// Returns the shelf of the player. Items whose time is over are sent back to him by mail first.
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
// Returns the items whose time is over, and sets a timer for the next one.
void returnUnsold(Role& role) {
    const auto& offers = shelfOf(role).offers;
    if (offers.empty()) return;
    int32_t nextEnd = std::ranges::min(offers, {}, &Offer::ends).ends;
    role.server.after((nextEnd - role.server.seconds()) * int64_t{1000}, role, returnUnsold);
}
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) returnUnsold(role);
});

// The number of the currency in which the item is sold.
int32_t currencyOf(int32_t cid) { return table("item")[cid].i("type_money", 4); }

// An offer of an invented merchant. There are enough of them for more than one page.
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
// The current offers of the merchants. They aren't saved when the server ends.
struct Merchants {
    static constexpr bool passes = true;
    std::vector<Offer> offers;
};
// Returns the offers of the merchants. All of them are renewed when their time is over.
std::vector<Offer>& merchantsOffers(Server& server) {
    auto& offers = server.get<Merchants>().offers;
    if (!offers.empty() && offers[0].ends > server.seconds()) return offers;
    offers.clear();
    for (const Ware& ware : wares) {
        int32_t id = static_cast<int32_t>(offers.size()) + 1;
        ItemRecord item{.cid = ware.cid, .counts = ware.count};
        offers.push_back({id, ware.price, server.seconds() + offerSeconds, item});
    }
    return offers;
}

// Returns the player who has made this offer, or null.
Maybe<Role> sellerOf(Server& server, int32_t offerId) {
    Maybe<Role> seller = nullptr;
    server.accounts.eachRole([&](Role& role) {
        if (std::ranges::count(shelfOf(role).offers, offerId, &Offer::id)) seller = &role;
    });
    return seller;
}

struct SellerOffer {
    std::string seller;
    Offer offer;
};
std::vector<SellerOffer> allOffers(Server& server) {
    std::vector<SellerOffer> offers;
    for (const Offer& offer : merchantsOffers(server))
        offers.push_back({wares[static_cast<size_t>(offer.id - 1)].seller, offer});
    server.accounts.eachRole([&](Role& seller) {
        for (const Offer& offer : shelfOf(seller).offers) offers.push_back({seller.record.nickname, offer});
    });
    return offers;
}

// Converts an offer to the record that the client shows. `own` is true for the list of the player's own offers. The
// client identifies items by their slots, so the item gets a slot number that no item of the player has.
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

// True if the item matches the filters of the window. A `part` or `job` of 0 stands for all parts or classes.
bool matches(const ItemRecord& item, int32_t kind, int32_t part, int32_t job) {
    enum Kind { Equipment = 1, OtherItems = 2 };
    const Value& row = table("item")[item.cid];
    int32_t itemPart = row.i("part"), itemJob = row.i("job");
    bool isEquipment = itemPart > 0;
    if (kind == Equipment && !isEquipment) return false;
    if (kind == Equipment && part && itemPart != part) return false;
    if (kind == OtherItems && isEquipment) return false;
    return !job || !itemJob || itemJob == job;
}

// Returns a page of the offers. Column 6 sorts them by price, and all others by the time left. A positive number of the
// column puts the highest first, a negative one the lowest.
ListingPage<false> sortedPage(Role& role, std::vector<SellerOffer> offers, int32_t column, int32_t page,
                              int32_t length) {
    constexpr int32_t priceColumn = 6;
    bool isByPrice = column == priceColumn || column == -priceColumn;
    bool isAscending = column < 0;
    auto key = [&](const SellerOffer& entry) { return isByPrice ? entry.offer.price : entry.offer.ends; };
    if (isAscending) std::ranges::stable_sort(offers, std::less(), key);
    else std::ranges::stable_sort(offers, std::greater(), key);
    ListingPage<false> shown;
    shown.total = static_cast<int32_t>(offers.size());
    shown.page = std::max(page, 1);
    for (const SellerOffer& entry : pageOf(offers, page, length))
        shown.listings.push_back(listing<false>(entry.seller, entry.offer, role));
    return shown;
}

const OnCommand browse(browseAuction, [](Role& role, const AuctionQuery& query) {
    auto offers = allOffers(role.server);
    std::erase_if(offers, [&](const SellerOffer& entry) {
        return !matches(entry.offer.item, query.TypeIndex, query.MinIndex, query.lvlPai);
    });
    return sortedPage(role, std::move(offers), query.index, query.page, query.PagLen);
});
const OnCommand search(searchAuction, [](Role& role, const AuctionSearch& query) {
    auto offers = allOffers(role.server);
    std::erase_if(offers, [&](const SellerOffer& entry) {
        const ItemRecord& item = entry.offer.item;
        bool hasName = table("item")[item.cid].s("name").find(query.name) != std::string::npos;
        return !hasName || !matches(item, query.TypeIndex, 0, query.lvlPai);
    });
    return sortedPage(role, std::move(offers), query.index, query.page, query.PagLen);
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

// Returns an id that no other offer has. It consists of the seller's id and a number, which begins again after 10000
// offers.
int32_t newOfferId(Role& role, Shelf& shelf) {
    int32_t id;
    do {
        ++shelf.last;
        id = static_cast<int32_t>(role.record.id % 100000 * 10000 + shelf.last % 10000);
    } while (sellerOf(role.server, id));
    return id;
}

// Offers an item from the player's bag. It must be tradable, and the table limits its price.
const OnCommand sell(offerInAuction, [](Role& role, const AuctionOffer& wish) {
    checkSecondPassword(role);
    Bag& bag = role.get<Bag>();
    Shelf& shelf = shelfOf(role);
    ItemRecord item = bag.at(usualSlot(role, wish.seq));
    const Value& priceRange = table("item")[item.cid]["price"];
    int32_t highestPrice = priceRange[0].i(), lowestPrice = priceRange[1].i(1);
    bool isInBag = SequenceUtil::GetType(item.seq) == SequenceUtil::sBag;
    bool isTradable = item.cid == wish.cid && !item.bind && isInBag;
    bool isPriceAllowed = lowestPrice <= wish.price && wish.price <= highestPrice;
    if (!isTradable || !isPriceAllowed) throw Refused{notForSale};
    if (shelf.offers.size() >= mostOffers) throw Refused{shelfFull};
    // An item with a time limit is returned when its time is over.
    int32_t now = role.server.seconds(), ends = std::min(now + offerSeconds, keepsUntil(item));
    if (ends <= now) throw Refused{notForSale};
    bag.take(item.seq, wish.count, Went::Silent);
    item.counts = wish.count;
    shelf.offers.push_back({newOfferId(role, shelf), wish.price, ends, item});
    returnUnsold(role);  // also sets the timer that returns the new offer
});

// Refuses a buyer who can't pay the price. Another player must be paid with ingots. Vouchers don't count for that,
// because the seller would get real ingots for them.
void mustAfford(Role& buyer, Maybe<Role> seller, int32_t currency, int64_t price) {
    buyer.get<Bag>().mustHave(currency, price);
    if (seller && currency == ingot && buyer.record.yb < price) throw Refused{Texts::tooPoor};
}

// Takes the price from the buyer and gives it to the seller. `seller` is null for the offers of merchants.
void pay(Role& buyer, Maybe<Role> seller, int32_t currency, int64_t price) {
    Bag& bag = buyer.get<Bag>();
    if (!seller) {
        bag.spend(currency, price, Went::Silent);
        return;
    }
    if (currency == ingot) bag.spendIngots(price, Went::HandedIn);
    else bag.spend(currency, price, Went::HandedIn);
    seller->get<Bag>().give(currency, price);
}

// Returns the id of the offer that the client means. The client names an offer by the slot number that listing() has
// given to its item, which is `offerSlots` plus the id. For the number of a real slot this returns 0, and no offer is
// found.
int32_t offerIdOf(int32_t slot) { return std::max(slot, offerSlots) - offerSlots; }

// Buys some pieces of an offer. With `takesBack` the player takes back his own offer instead: all pieces, without
// paying.
const OnCommand deal(buyFromAuction, [](Role& role, const AuctionDeal& wish) {
    int32_t id = offerIdOf(wish.id);
    auto seller = sellerOf(role.server, id);  // null for the offer of a merchant
    bool isOwn = seller == &role;
    if (seller && !isOwn) checkSecondPassword(role);
    if (isOwn && !wish.takesBack) throw Refused{ownOffer};
    auto& offers = seller ? seller->get<Shelf>().offers : merchantsOffers(role.server);
    auto offer = std::ranges::find(offers, id, &Offer::id);
    if (offer == offers.end()) throw Refused{soldAlready};
    if (wish.takesBack && !isOwn) throw Refused{soldAlready};

    ItemRecord bought = offer->item;
    Count count = wish.takesBack ? bought.counts : wish.count;
    if (count > bought.counts) throw Refused{soldAlready};
    bought.counts = count;
    int32_t currency = currencyOf(bought.cid);
    int64_t price = wish.takesBack ? 0 : offer->price * count;
    mustAfford(role, seller, currency, price);
    role.get<Bag>().pack(bought, wish.takesBack ? Came::Back : Came::Bought);
    pay(role, seller, currency, price);

    offer->item.counts -= count;
    if (offer->item.counts <= 0) offers.erase(offer);
});

// Advertises an item that the player offers, in the chat of all players. Nothing happens if he has advertised it only a
// short time ago.
const OnCommand cry(cryOutOffer, [](Role& role, int32_t cid) {
    constexpr int32_t inChat = 6, forSaleNotice = 718;
    Shelf& shelf = shelfOf(role);
    int32_t now = role.server.seconds();
    bool isOffered = any(shelf.offers, [&](const Offer& offer) { return offer.item.cid == cid; });
    if (!isOffered || shelf.cries[cid] > now) return NoAnswer{};
    constexpr int32_t pauseRow = 16;
    int32_t pauseSeconds = table("fight_sundry")[pauseRow][0].i(300);
    shelf.cries[cid] = now + pauseSeconds;
    role.server.accounts.eachRole([&](Role& other) {
        if (other.chat) other.chat->send(chatNoticeCame, inChat, forSaleNotice, role.record.nickname, cid);
    });
    return NoAnswer{};
});

}  // namespace auction

#pragma once
#include "gamedata/ItemRecord.h"
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

// In place of a slot, an auctioned item has the id of its offer. These ids begin here, above the numbers of all slots
// of the player, so that an offer isn't mistaken for one of his own items.
constexpr int32_t offerSlots = 1'000'000'000;

// An offer in the auction house.
struct PaiVo {
    int32_t Moeny = 0, timer = 0;  // the price of one item, and the seconds until the offer ends
    std::string name;              // the seller
    int32_t yaoheTime = 0;         // when the seller may announce the offer in the chat again, in seconds
    ItemRecord item;               // its slot is the id of the offer
};
// A page of a list of offers. Only the player's own offers are sent with their `yaoheTime`.
template <bool own> struct ListingPage {
    struct Listing : PaiVo {
        template <class Stream> void body(Stream& s) {
            s(Moeny, timer, name);
            if (own) s(yaoheTime);
            s(item);
        }
    };
    std::vector<Listing> listings;
    int32_t total = 0, page = 0;  // the length of the whole list, and the number of this page
};
inline constexpr Command<ListingPage<true>(int32_t unused, int32_t page, int32_t length)> listOwnOffers{102913};

enum AuctionCategory : int32_t { AnyCategory, EquipmentCategory, PotionCategory };
// Requests the offers of a category. The fields are the AuctionCategory, the part of the equipment, the order (see
// PaimaibuyView.cpp), the page, the class of the player (0 for any), and the number of rows on a page.
struct AuctionQuery {
    int32_t TypeIndex = 0, MinIndex = 0, index = 0, page = 0, lvlPai = 0, PagLen = 0;

    void turn(int number, int rows) {
        page = number;
        PagLen = rows;
    }
    bool operator==(const AuctionQuery&) const = default;
};
inline constexpr Command<ListingPage<false>(AuctionQuery)> browseAuction{102910};

// Requests the offers whose name contains a text. The other fields have the same meaning as in AuctionQuery.
struct AuctionSearch {
    std::string name;
    int32_t index = 0, page = 0, TypeIndex = 0, lvlPai = 0, PagLen = 0;

    void turn(int number, int rows) {
        page = number;
        PagLen = rows;
    }
    bool operator==(const AuctionSearch&) const = default;
};
inline constexpr Command<ListingPage<false>(AuctionSearch)> searchAuction{102914};

// Buys items that another player offers, or takes back an own offer. `id` is the offer, and `count` the number of
// items. TypeIndex and MinIndex are the category and the part that the player has chosen, as in AuctionQuery.
struct AuctionDeal {
    enum Way { Buys, TakesBack };
    int32_t takesBack = Buys;
    int32_t id = 0, count = 0, TypeIndex = 0, MinIndex = 0;
};
inline constexpr Command<void(AuctionDeal)> buyFromAuction{102911};

struct AuctionOffer {
    int32_t cid = 0;
    OwnSlot seq;
    int32_t price = 0, count = 0;
};
inline constexpr Command<void(AuctionOffer)> offerInAuction{102912};

inline constexpr Command<void(int32_t cid)> cryOutOffer{102915};  // announces an offer of the player in the chat

#pragma once
#include "gamedata/ItemRecord.h"
#include "gamedata/OwnSlot.h"
#include "net/Message.h"

// Offers lie in slots of their own, behind all that the player has: else they would pass for what is there.
constexpr int32_t offerSlots = 1'000'000'000;

struct PaiVo {
    int32_t Moeny = 0, timer = 0;  // for one of them, and the seconds that are left
    std::string name;              // who sells it
    int32_t yaoheTime = 0;         // the second from which on it may be cried out again
    ItemRecord item;               // its slot is the listing's id
};
// What others sell, or what the player sells, with the time of the last cry.
template <bool own> struct ListingPage {
    struct Listing : PaiVo {
        template <class Stream> void body(Stream& s) {
            s(Moeny, timer, name);
            if (own) s(yaoheTime);
            s(item);
        }
    };
    std::vector<Listing> listings;
    int32_t total = 0, page = 0;
};
inline constexpr Command<ListingPage<true>(int32_t, int32_t page, int32_t length)> listOwnOffers{102913};

struct AuctionQuery {
    int32_t TypeIndex = 0, MinIndex = 0, index = 0, page = 0, lvlPai = 0, PagLen = 0;

    void turn(int number, int rows) {
        page = number;
        PagLen = rows;
    }
    bool operator==(const AuctionQuery&) const = default;
};
inline constexpr Command<ListingPage<false>(AuctionQuery)> browseAuction{102910};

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

struct AuctionDeal {
    int32_t takesBack = 0, id = 0, count = 0, TypeIndex = 0, MinIndex = 0;
};
inline constexpr Command<void(AuctionDeal)> buyFromAuction{102911};

struct AuctionOffer {
    int32_t cid = 0;
    OwnSlot seq;
    int32_t price = 0, count = 0;
};
inline constexpr Command<void(AuctionOffer)> offerInAuction{102912};

inline constexpr Command<void(int32_t cid)> cryOutOffer{102915};

#pragma once
#include "base/calendar.h"
#include "base/owner.h"
#include "base/value.h"

#include <map>
#include <optional>

struct ShopVo;

// What the mall has few of, and the days on which it celebrates. Its pages are those of the table "mall".
struct Mall : Owner {
    enum Page : int32_t { ForIngots = 2, ForCoins, ForPoints, Fashion = 7 };

    // So many are left for the player, as the server says: by page, and there by item and currency. -1 without end.
    std::map<int32_t, std::map<std::pair<int32_t, int32_t>, int32_t>> stock;
    std::map<int32_t, int32_t> limited;              // the same of the shop that sells things for a while, by item
    int32_t store = 1;                               // what that one sells now: a page of the table "time_limit_store"
    static const Value& limitedRows(int32_t store);  // of the first page, where the table lacks this one
    int32_t leftOf(int32_t page, int32_t cid, int32_t currency) const;
    ShopVo offer(int32_t page, const Value& row) const;
    ShopVo limitedOffer(const Value& row) const;
    // The same offer as it is now; nothing when it's gone.
    std::optional<ShopVo> now(const ShopVo& seen) const;
    // There is something rare, of use for the player, that he can pay.
    bool hasRarity(int32_t page) const;
    bool wasThere = false;  // since he has entered the game: the button keeps still from then on

    // Whether a row is there for the player by his level and the server's day.
    static bool isOffered(const Value& row);
    // Today lies between two dates: [month, day, month, day]. Months and days are compared each by themselves.
    static bool isOn(const Value& dates, const Calendar& today);
    static bool isOn(const Value& dates);
    static bool isFestival();  // some outfit is sold only in these days
};

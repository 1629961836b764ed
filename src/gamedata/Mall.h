#pragma once
#include "base/calendar.h"
#include "base/owner.h"
#include "base/value.h"

#include <map>
#include <optional>

struct ShopVo;

// The shop in which the player buys items for ingots, coins or points. Its pages are those of the table "mall". It also
// has a part with offers that change from time to time, which are in the table "time_limit_store".
struct Mall : Owner {
    enum Page : int32_t { ForIngots = 2, ForCoins, ForPoints, Fashion = 7 };

    // How many of an item the player can still buy. The keys are the page, and on it the item and the currency. Items
    // without an entry are unlimited.
    std::map<int32_t, std::map<std::pair<int32_t, int32_t>, int32_t>> stock;
    // How many of each item in the changing offers the player can still buy.
    std::map<int32_t, int32_t> limited;
    // `store` is the number of the group of changing offers that is sold now. limitedRows() returns the rows of a
    // group, or those of the first group if the table lacks it.
    int32_t store = 1;
    static const Value& limitedRows(int32_t store);
    // Returns how many of an item the player can still buy on this page for this currency; -1 for any number.
    int32_t leftOf(int32_t page, int32_t cid, int32_t currency) const;
    // offer() returns the offer in a row of a page of the mall, and limitedOffer() that in a row of the changing
    // offers.
    ShopVo offer(int32_t page, const Value& row) const;
    ShopVo limitedOffer(const Value& row) const;
    // Returns the same offer as it is now, with its present price and remaining number. `seen` is the offer that a
    // window showed earlier. The result is empty if the item isn't sold any more.
    std::optional<ShopVo> now(const ShopVo& seen) const;
    // Whether a page has a red dot. It has one if it sells an item in a limited number that the player's class can use
    // and that he can pay.
    bool hasRarity(int32_t page) const;
    bool wasThere = false;  // the player has opened the mall since he logged in, so its button has no red dot any more

    // Whether a row is offered to the player at his level and on this day of the server.
    static bool isOffered(const Value& row);
    // Whether a day lies in a range [first month, first day, last month, last day]. Month and day are compared
    // separately, so a range from the 20th of one month to the 5th of the next one contains no day.
    static bool isOn(const Value& dates, const Calendar& today);
    static bool isOn(const Value& dates);  // for today
    static bool isFestival();              // whether an outfit is sold that is only offered on some days of the year
};

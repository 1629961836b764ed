/*
 * Builds the offers of the mall from rows of the tables "mall" and "time_limit_store" and adds how
 * many the player can still buy, from `stock` for the fixed pages and from `limited` for the
 * changing offers. Both kinds become a ShopVo, and `xsli` marks a changing one. now() relies on
 * that mark to choose how it refreshes an offer that a window still holds. The checks for red dots
 * and festivals walk over the rows of a page and use the same building blocks.
 */
#include "gamedata/Mall.h"

#include "base/lists.h"
#include "base/maps.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"

int32_t Mall::leftOf(int32_t page, int32_t cid, int32_t currency) const {
    // An entry of 0 means sold out, whereas -1 stands for a missing entry.
    return valueIn(valueIn(stock, page), {cid, currency}, -1);
}

ShopVo Mall::offer(int32_t page, const Value& row) const {
    ShopVo offer;
    offer.npcType = offer.type = page;
    offer.cid = row.i("item_id");
    offer.MoneyType = row.i("pay_type");
    offer.money = row.i("price");
    offer.index = row.i("sort");
    offer.week = row.i("remain_amount");
    offer.statr = row["start"];
    offer.cnt = leftOf(page, offer.cid, offer.MoneyType);
    return offer;
}

const Value& Mall::limitedRows(int32_t store) {
    const Value& stores = table("time_limit_store");
    const Value& rows = stores[store];
    return rows.isNull() ? stores[1] : rows;
}

ShopVo Mall::limitedOffer(const Value& row) const {
    ShopVo offer;
    offer.cid = row.i("item_id");
    offer.MoneyType = row["price"][0].i();
    offer.money = row["price"][1].i();
    offer.time = row.i("type_param");
    offer.vip = row.i("vip");
    // Here `type` holds the discount, while offer() stores the page in it. So `xsli` must be
    // checked before `type` is used as a page.
    offer.type = row.i("discount");
    offer.xsli = 1;
    // Without an entry one piece is left, unlike the -1 of leftOf().
    offer.cnt = valueIn(limited, offer.cid, 1);
    return offer;
}

// Returns the offer as it is now, where `seen` is the same offer at the time when a window showed it. The result is
// empty if the item isn't sold any more.
std::optional<ShopVo> Mall::now(const ShopVo& seen) const {
    ShopVo offered = seen;
    bool isChangingOffer = seen.xsli;
    if (!isChangingOffer) {  // only the remaining number can be different
        offered.cnt = leftOf(seen.type, seen.cid, seen.MoneyType);
        return offered;
    }
    auto rows = limitedRows(store).items();
    auto row = std::ranges::find(rows, seen.cid, [](const Value& row) { return row.i("item_id"); });
    if (row == rows.end()) return {};
    offered = limitedOffer(*row);
    // limitedOffer() starts from an empty ShopVo, so this choice would be lost without the copy.
    offered.conts = seen.conts;  // how many the player wants
    return offered;
}

bool Mall::hasRarity(int32_t page) const {
    return any(table("mall")[page].items(), [&](const Value& row) {
        bool isLimited = row.i("remain_amount") > 0;
        if (!isLimited || !isOffered(row) || ItemUtil::isItemJopOrSex(row.i("item_id"))) return false;
        // An item without a stock entry has -1 here and causes no red dot either.
        bool hasSeveral = offer(page, row).cnt > 1;  // the last one doesn't cause a red dot
        return hasSeveral && MoneyUtil::haveMoenyByType(row.d("price"), row.i("pay_type"), Silently, false);
    });
}

bool Mall::isOffered(const Value& row) {
    // A row without "is_visible" is offered at once, and its "open_day" isn't looked at.
    return row["is_visible"].isNull() || (hasReached(row.i("is_visible")) && DateUtil::kfDayNum() >= row.i("open_day"));
}

bool Mall::isOn(const Value& dates, const Calendar& today) {
    bool isInMonths = dates[0].i() <= today.month && today.month <= dates[2].i();
    bool isInDays = dates[1].i() <= today.day && today.day <= dates[3].i();
    return isInMonths && isInDays;
}
bool Mall::isOn(const Value& dates) { return isOn(dates, GlobalConfig::getDate()); }

// Rows without "start" dates are sold all year and don't count.
bool Mall::isFestival() {
    return any(table("mall")[Fashion].items(),
               [](const Value& row) { return row["start"].size() && isOn(row["start"]); });
}

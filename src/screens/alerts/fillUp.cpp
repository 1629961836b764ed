#include "screens/alerts/fillUp.h"

#include "base/text.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ShopVo.h"
#include "screens/Deal.h"
#include "screens/hooks.h"

namespace {

// The mall's offer for the pieces that the bag lacks. Nothing when none are missing, or when the mall doesn't sell
// them.
std::optional<ShopVo> missingOf(int32_t cid, int64_t count) {
    auto missing = static_cast<int32_t>(count - heldOf(cid));
    auto sold = missing > 0 ? Hooks::getShopVo(cid) : nullptr;
    if (!sold) return {};
    ShopVo wanted = *sold;
    wanted.conts = missing;
    return wanted;
}

// Sends an order that uses up pieces of an item. The order doesn't name the pieces, so the client is told here not to
// count them any more while the server hasn't answered.
void takeAndOrder(int32_t cid, int64_t count, const Order& order) {
    session<ItemDataManager>().takes(cid, count);
    order();
}

Asking filling(int32_t cid, int64_t count, const Order& order) {
    Deal deal{.isEveryday = true};
    std::string words;
    if (auto missing = missingOf(cid, count)) {
        deal.costs = {priceOf(*missing)};
        words = fillIn("确定花费{0}补足{1}个{2}吗？", {Deal::sum, std::to_string(missing->conts), missing->name()});
    }
    return deal.asking(words, {takeAndOrder, cid, count, order});
}

}  // namespace

Price priceOf(const ShopVo& wanted) { return {wanted.MoneyType, 1. * wanted.money * wanted.conts}; }

void fillUp(int32_t cid, int64_t count, const Order& order) {
    MessageAlert({filling, cid, count, order}, {.cancel = true, .id = Again::Missing});
}

bool canFillUp(int32_t cid, int64_t count) {
    auto missing = missingOf(cid, count);
    return missing ? priceOf(*missing).checkMoney() : heldOf(cid) >= count;
}

bool offerMissing(int32_t cid, int64_t count) {
    auto missing = missingOf(cid, count);
    if (missing) Hooks::buy(*missing);
    return missing.has_value();
}

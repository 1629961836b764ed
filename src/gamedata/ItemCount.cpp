/*
 * Fills both lists in step, one entry per item.
 */
#include "gamedata/ItemCount.h"

std::pair<Value, Value> listsOf(const std::vector<ItemCount>& items, int32_t times) {
    Value cids = Value::list(), counts = Value::list();
    for (const ItemCount& item : items) {
        cids.push(item.cid);
        // Widened before multiplying, so the product can't overflow 32 bits.
        counts.push(int64_t{item.count} * times);
    }
    return {cids, counts};
}

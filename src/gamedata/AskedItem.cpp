/*
 * Keeps only slot and id, and reads the slot anew when the answer comes.
 */
#include "gamedata/AskedItem.h"

#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Prompts.h"

AskedItem::AskedItem(const DragVO& item) : seq(item.id), cid(item.cid) {}

ItemDataManager::Item AskedItem::find() const {
    constexpr int32_t isGone = -1403;
    auto item = session<ItemDataManager>().getByserProvse(seq);
    // Another item with the same cid in this slot passes too.
    if (item && item->cid == cid) return item;
    Prompts::alert(language(isGone));
    return nullptr;
}

/*
 * Builds item objects from parallel lists of catalogue ids and counts, then hands them to the grid
 * in one call.
 */
#include "screens/widgets/setAwaditem.h"

#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "screens/widgets/BaseBoxpanel.h"

constexpr int32_t firstItem = 100;  // smaller catalogue ids are currencies and points

static void show(BaseBoxpanel& grid, const Value& items, const Value& counts, bool isSuited, bool isBound) {
    std::vector<BaseBoxpanel::Item> shown;
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
        auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(items[i].i()));
        bool isForOthers = item && ItemUtil::isEqupetJop(*item);  // for another class or gender
        // An id that yields no PropsVO is skipped, so the grid can get fewer entries than the list
        // has.
        if (!item || (isSuited && isForOthers)) continue;
        // A falsy count leaves the one the object came with.
        if (counts[i].truthy()) item->counts = static_cast<int64_t>(counts[i].d());
        // With `isBound`, id 99 stays unbound and id 100 becomes bound.
        item->bind = isBound && item->cid >= firstItem;
        shown.push_back(item);
    }
    grid.setData(shown);
}

void setAwaditem(BaseBoxpanel& grid, const Value& items, const Value& counts, bool isSuited) {
    show(grid, items, counts, isSuited, false);
}
void setBoundAward(BaseBoxpanel& grid, const Value& items, const Value& counts) {
    show(grid, items, counts, false, true);
}

void setAwaditem(BaseBoxpanel& grid, const std::vector<ItemCount>& items, int32_t times) {
    auto [cids, counts] = listsOf(items, times);
    // `isSuited` stays true here, so items for others drop out.
    setAwaditem(grid, cids, counts);
}

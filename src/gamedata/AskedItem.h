#pragma once
#include "gamedata/ItemDataManager.h"

// An item that the player is asked about: where it lies and what it is. By the time he answers, something else may be
// there.
struct AskedItem {
    int32_t seq = 0, cid = 0;

    AskedItem() = default;
    explicit AskedItem(const DragVO& item);
    // Nothing when it is gone, which the player is told.
    ItemDataManager::Item find() const;
};

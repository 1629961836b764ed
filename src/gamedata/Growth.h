#pragma once
#include "base/value.h"

#include <array>

// Calculates how many points the player still needs to bring something, such as his shield, from its present level to
// the highest one. He gets these points from items, so the game can tell him how many items are still of use.
struct Growth {
    static int64_t ofShield(int32_t level);
    static int64_t ofTalents(int32_t level);
    static int64_t ofReincarnation(int32_t level);
    // Some items are replaced by the next better one when they have enough points. Returns how many points are missing
    // until the item `cid` has become the best one. The next item is `next_id` in its row, and `points` is the name of
    // the column with the points that it needs.
    static int64_t ofPiece(const Value& rows, int32_t cid, const char* points);

    // How many items the player needs if he lacks `lacked` points, and an item brings `portion` points. If `portion` is
    // 0, only the server knows how many an item brings, and the result is the largest number.
    static int64_t portions(int64_t lacked, int64_t portion);
    // How many items the player needs to fill up his five stars. An item brings `portion` points of the first kind, and
    // half as many of the second kind, to all five at once. `stars` are the ids of their rows, `first` and `second` the
    // points that they have.
    using Five = std::array<int32_t, 5>;
    static int64_t portionsForStars(const Five& stars, const Five& first, const Five& second, int32_t portion);
};

#pragma once
#include "base/value.h"

#include <array>

// How many points are missing from a level to the highest one. The player gets such points from items, among others. An
// item that would bring more points than are missing is of no use.
struct Growth {
    static int64_t ofShield(int32_t level);
    static int64_t ofTalents(int32_t level);
    static int64_t ofReincarnation(int32_t level);
    // For an item that is replaced by the next one (`next_id` in its row) when it has enough points. `points` is the
    // column with the number of points that this takes.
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

#pragma once
#include "base/value.h"

#include <array>

// What grows by points that things bring as well: how many of them it takes from here to the last step. Beyond that
// nothing helps.
struct Growth {
    static int64_t ofShield(int32_t level);
    static int64_t ofTalents(int32_t level);
    static int64_t ofReincarnation(int32_t level);
    // Of a piece that becomes the next one of its chain; the rows have its `next_id`.
    static int64_t ofPiece(const Value& rows, int32_t cid, const char* points);

    // So many portions fill up what somebody lacks. Where no table says how large one is, only the server knows.
    static int64_t portions(int64_t lacked, int64_t portion);
    // The same for the five stars, which get all of it at once, and half of it as points of the second kind. Where none
    // shines yet stands its part.
    using Five = std::array<int32_t, 5>;
    static int64_t portionsForStars(const Five& stars, const Five& first, const Five& second, int32_t portion);
};

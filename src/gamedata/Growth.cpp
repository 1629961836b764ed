#include "gamedata/Growth.h"

#include "gamedata/Definitions.h"

#include <algorithm>

// What the steps take that lead out of the levels from this one on; the last level has no next one.
static int64_t fromLevel(const Value& rows, int32_t level, const char* points) {
    int64_t sum = 0;
    for (; !rows[level + 1].isNull(); ++level) sum += rows[level].i(points);
    return sum;
}

int64_t Growth::ofShield(int32_t level) { return fromLevel(table("shield"), level, "max_exp"); }
int64_t Growth::ofReincarnation(int32_t level) { return fromLevel(table("lunhui")["base"], level, "exp"); }

// Each level says what it takes to come there.
int64_t Growth::ofTalents(int32_t level) {
    const Value& rows = table("new_talent");
    int64_t sum = 0;
    while (!rows[++level].isNull()) sum += rows[level].i("sub_value");
    return sum;
}

int64_t Growth::ofPiece(const Value& rows, int32_t cid, const char* points) {
    int64_t sum = 0;
    for (; rows[cid].i("next_id"); cid = rows[cid].i("next_id")) sum += rows[cid].i(points);
    return sum;
}

int64_t Growth::portions(int64_t lacked, int64_t portion) {
    if (lacked <= 0) return 0;
    return portion > 0 ? (lacked + portion - 1) / portion : INT64_MAX;
}

int64_t Growth::portionsForStars(const Five& stars, const Five& first, const Five& second, int32_t portion) {
    int64_t most = 0;
    for (size_t i = 0; i < stars.size(); ++i) {
        auto lacked = [&](const char* points) { return ofPiece(table("shenlu"), stars[i], points); };
        most = std::max({most, portions(lacked("point") - first[i], portion),
                         portions(lacked("point2") - second[i], std::max(portion / 2, 1))});
    }
    return most;
}

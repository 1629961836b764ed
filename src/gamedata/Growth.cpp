#include "gamedata/Growth.h"

#include "gamedata/Definitions.h"

#include <algorithm>

// Returns the sum of the column `points` for this level and all higher ones. The last row is left out, because no level
// follows it.
static int64_t fromLevel(const Value& rows, int32_t level, const char* points) {
    int64_t sum = 0;
    for (; !rows[level + 1].isNull(); ++level) sum += rows[level].i(points);
    return sum;
}

int64_t Growth::ofShield(int32_t level) { return fromLevel(table("shield"), level, "max_exp"); }
int64_t Growth::ofReincarnation(int32_t level) { return fromLevel(table("lunhui")["base"], level, "exp"); }

// How many points are missing to the highest level of the talents. In their table each row contains the points for
// reaching its own level, not those for the next one.
int64_t Growth::ofTalents(int32_t level) {
    const Value& rows = table("new_talent");
    int64_t sum = 0;
    for (int32_t next = level + 1; !rows[next].isNull(); ++next) sum += rows[next].i("sub_value");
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
        int64_t lackedFirst = ofPiece(table("shenlu"), stars[i], "point") - first[i];
        int64_t lackedSecond = ofPiece(table("shenlu"), stars[i], "point2") - second[i];
        most = std::max({most, portions(lackedFirst, portion), portions(lackedSecond, std::max(portion / 2, 1))});
    }
    return most;
}

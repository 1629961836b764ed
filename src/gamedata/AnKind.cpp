#include "gamedata/AnKind.h"

#include "gamedata/Definitions.h"

namespace {

// The kinds of monsters: values of the column "boss" in the table "robot". All values from 1 to 12 are bosses.
enum Grade { FirstSpecial = 10, SecondSpecial = 11, LastBoss = 12, Beast = 14, Miner = 999 };

int32_t grade(int32_t cid) { return table("robot")[cid].i("boss"); }

}  // namespace

bool AnKind::isBoss(int32_t cid) { return grade(cid) > 0 && grade(cid) <= LastBoss; }
bool AnKind::isBoss3(int32_t cid) {
    return grade(cid) == FirstSpecial || grade(cid) == SecondSpecial || isKanggong(cid);
}
bool AnKind::isBoss14(int32_t cid) { return grade(cid) == Beast; }
bool AnKind::isKanggong(int32_t cid) { return grade(cid) == Miner; }
bool AnKind::xianmoCan(int32_t cid, int32_t points) { return table("robot")[cid].i("boss_point") <= points; }

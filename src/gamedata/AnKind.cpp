#include "gamedata/AnKind.h"

#include "gamedata/Definitions.h"

namespace {

enum Grade { Castle = 12, Beast = 14, Miner = 999 };

int32_t grade(int32_t cid) { return table("robot")[cid].i("boss"); }

}  // namespace

bool AnKind::isBoss(int32_t cid) { return grade(cid) > 0 && grade(cid) <= Castle; }
bool AnKind::isBoss3(int32_t cid) { return grade(cid) == 10 || grade(cid) == 11 || isKanggong(cid); }
bool AnKind::isBoss14(int32_t cid) { return grade(cid) == Beast; }
bool AnKind::isKanggong(int32_t cid) { return grade(cid) == Miner; }
bool AnKind::xianmoCan(int32_t cid, int32_t points) { return table("robot")[cid].i("boss_point") <= points; }

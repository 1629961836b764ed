#include "gamedata/AnKind.h"

#include "gamedata/Definitions.h"

namespace {

enum Grade { Castle = 12, Beast = 14, Miner = 999 };

int32_t grade(const std::string& cid) { return table("robot")[cid].i("boss"); }

}  // namespace

bool AnKind::isBoss(const std::string& cid) { return grade(cid) > 0 && grade(cid) <= Castle; }
bool AnKind::isBoss3(const std::string& cid) { return grade(cid) == 10 || grade(cid) == 11 || isKanggong(cid); }
bool AnKind::isBoss14(const std::string& cid) { return grade(cid) == Beast; }
bool AnKind::isKanggong(const std::string& cid) { return grade(cid) == Miner; }
bool AnKind::xianmoCan(const std::string& cid, int32_t points) { return table("robot")[cid].i("boss_point") <= points; }

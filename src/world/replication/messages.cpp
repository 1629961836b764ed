#include "world/replication/messages.h"

#include "gamedata/Definitions.h"

bool MonsterEnters::isThere() const {
    return hp > 0 || table("robot")[cid].b("isdead") || std::to_string(cid).starts_with('9');
}

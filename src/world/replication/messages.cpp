/*
 * Decides which monsters are shown.
 */
#include "world/replication/messages.h"

#include "gamedata/Definitions.h"
#include "gamedata/ItemConst.h"

// May use only fields that body() reads before `killer`.
bool MonsterEnters::isThere() const {
    return hp > 0 || table("robot")[cid].b("isdead") || ItemConst::isType(cid, ItemConst::DIAOXIANG);
}

#include "combat/SkillUtil.h"
#include "gamedata/Definitions.h"

// The server asks it as well.
int32_t SkillUtil::getType(int32_t id) {
    int32_t mask = 0;
    for (char digit : table("skill")[id].s("target")) mask = mask * 2 + (digit == '1');
    return mask;
}

#include "combat/SkillUtil.h"
#include "gamedata/Definitions.h"

// The column "target" has the bits as a text of zeros and ones. The local server calls this function, too, so it stands
// in a file of its own.
int32_t SkillUtil::getType(int32_t id) {
    int32_t bits = 0;
    for (char digit : table("skill")[id].s("target")) bits = bits * 2 + (digit == '1');
    return bits;
}

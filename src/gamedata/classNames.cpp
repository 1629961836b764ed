/*
 * Looks up the text for a class; numbers outside 1 to 3 use entry 0.
 */
#include "gamedata/classNames.h"

#include "gamedata/ErrorUtil.h"

std::string nameOfClass(int32_t faction) {
    constexpr int32_t names[] = {10110, 10072, 10073, 10074};
    return language(names[faction > 0 && faction < 4 ? faction : 0]);
}

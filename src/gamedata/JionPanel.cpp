/*
 * Joins the unlock state with the goal table to tell which features can be unlocked now.
 */
#include "gamedata/JionPanel.h"

#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"

bool JionPanel::isReady(int32_t id) const {
    const Value& goal = table("goal")[id];
    return !goal.isNull() && isLeft(id) && hasReached(goal.i("level"));
}

/*
 * Changes a role or the demo server directly, without a command from the client.
 */
#include "child/trouble.h"

#include "Fighter.h"
#include "gamedata/TaskTrackItemVO.h"
#include "Tasks.h"

void hurt(demo::Role& role, int32_t percent) {
    auto& player = role.get<demo::Player>();
    demo::hurt(player, player.maxhp * percent / 100, demo::Hurt::Plain, player);
}

void endTrouble(demo::Server& server) {
    server.held.clear();
    server.refused.clear();
    server.line = {};
}

void endStory(demo::Role& role) {
    auto& tasks = role.get<demo::Tasks>();
    // A role without a task of this type stays as it is.
    if (auto story = tasks.ofType(TaskTrackItemVO::T_truck)) tasks.giveUp(story->id);
}

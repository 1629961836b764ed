#pragma once
#include "gamedata/TaskTrackItemVO.h"

// What an NPC says, and the task that the player can hand in there.
struct TalkNpcVo {
    int32_t npcid = 0;
    TaskTrackItemVO task;
};

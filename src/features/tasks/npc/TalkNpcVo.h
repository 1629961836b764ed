#pragma once
#include "gamedata/TaskTrackItemVO.h"

// What an NPC says about a task that the player can hand in there.
struct TalkNpcVo {
    int32_t npcid = 0, tid = 0, state = 0;
    std::string taskname, desc;
    Value goods;

    static TalkNpcVo about(const TaskTrackItemVO& task, int32_t npc) {
        return {npc, task.tID, task.tState, task.taskname(), task.row()["complete"].s("detail"), task.goods()};
    }
};

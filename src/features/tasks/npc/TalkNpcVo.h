#pragma once
#include "gamedata/TaskTrackItemVO.h"

// The contents of the window in which an NPC speaks to the player, who can hand in a task to him.
struct TalkNpcVo {
    int32_t npcid = 0, tid = 0, state = 0;  // the NPC, the task and its TaskTrackItemVO::State
    std::string taskname, desc;             // `desc` is the speech of the NPC
    Value goods;                            // the rewards, as the task's row lists them

    static TalkNpcVo about(const TaskTrackItemVO& task, int32_t npc) {
        return {npc, task.tID, task.tState, task.taskname(), task.row()["complete"].s("detail"), task.goods()};
    }
};

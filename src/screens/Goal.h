#pragma once
#include "base/Rows.h"
#include "screens/TaskDataManager.h"

struct GoalState {
    int32_t value = 0, total = 0, state = 0;
    // The texts of the goal, and the NPC to whom it leads the player. They are only set for a goal that has no row in a
    // task table.
    std::string name, type;
    int32_t npc = 0;
    bool operator==(const GoalState&) const = default;
};

// A daily goal that the client shows as a task, although the server has no such task. Each feature defines its goals by
// a function that returns the progress. The goal is shown in the list of tasks while the function returns a state and
// the player has the level that the task table asks for.
//   const Goal bounties(TaskDataManager::Task_xuans, [] { return Goal::left(done, most); });
struct Goal : Rows<Goal, TaskDataManager::Id, std::optional<GoalState> (*)()> {
    using Rows::Rows;
    // The progress of a goal that can be reached `most` times a day. Nothing when the player has done all of them.
    static std::optional<GoalState> left(int32_t done, int32_t most) {
        return done < most ? std::optional(GoalState{done, most}) : std::nullopt;
    }
};

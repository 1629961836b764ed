#pragma once
#include "base/Rows.h"
#include "screens/TaskDataManager.h"

struct GoalState {
    int32_t value = 0, total = 0, state = 0;
    // One that only leads to somebody in the camp has no row in a table.
    std::string name, type;
    int32_t npc = 0;
    bool operator==(const GoalState&) const = default;
};

// What else there is to do today: a task that the client makes of what a feature counts. It stands in the tracker, from
// the level of its row on, for as long as the function gives one.
//   const Goal bounties(TaskDataManager::Task_xuans, [] { return Goal::left(done, most); });
struct Goal : Rows<Goal, TaskDataManager::Id, std::optional<GoalState> (*)()> {
    using Rows::Rows;
    // Nothing when it was done often enough today.
    static std::optional<GoalState> left(int32_t done, int32_t most) {
        return done < most ? std::optional(GoalState{done, most}) : std::nullopt;
    }
};

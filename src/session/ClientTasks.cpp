// The tasks that the client itself adds to the player's list of tasks. The server doesn't know them.
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/Goal.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"

namespace {

using Task = TaskTrackItemVO;

// True if the server was opened long enough ago for the secret island.
bool isSecretIslandOpen() {
    const Value& ferryman = table("post")["445"];  // the NPC who brings players to the island
    return !ferryman.isNull() && DateUtil::kfDayNum() >= ferryman.i("kaifu_zhihou");
}

// True if the player has at most so many classes, and can learn one more.
bool canLearnClass(size_t classes) {
    if (session<UserData>().funArr.size() > classes) return false;
    return SystemOpen::PageOpen("zhuanzhi", static_cast<int>(classes) - 1, Silently);
}

// True if the task suits the player's level and its other conditions.
bool isOffered(int32_t id) {
    if (hasReached(TaskDataManager::getTaskDelLvl(id)) || !hasReached(TaskDataManager::getTaskacceptLvl(id)))
        return false;
    switch (id) {
        case TaskDataManager::birnalid: return isSecretIslandOpen();
        case TaskDataManager::Task_zhuanzhi: return canLearnClass(1);
        case TaskDataManager::Task_lunHui: return canLearnClass(2);
        default: return true;
    }
}

using Goals = TaskDataManager;

// The state of a goal; empty when the player doesn't see it. `readState` is the function of the feature that knows it.
// Goals that lead to an NPC need no row in the table of tasks, all others also depend on the player's level.
std::optional<GoalState> stateOf(Goals::Id goal, std::optional<GoalState> (*readState)()) {
    auto state = readState();
    if (!state || state->npc) return state;
    bool isKnown = !Definitions::getTask(goal).isNull();
    return isKnown && hasReached(Goals::getTaskacceptLvl(goal)) ? state : std::nullopt;
}

// A row for the table of tasks that leads the player to the goal's NPC; null for goals without one.
std::shared_ptr<const Value> rowOf(const GoalState& state) {
    if (!state.npc) return {};
    std::string target = "对话：(" + std::to_string(MAP_CAMP) + "," + std::to_string(state.npc) + ",0,0)";
    return std::make_shared<const Value>(
        Value::object({{"name", state.name}, {"type", state.type}, {"target", target}}));
}

// Adds a goal to the list of tasks, updates it there, or removes it if `state` is empty.
void show(int32_t goal, const std::optional<GoalState>& state) {
    auto& tasks = session<TaskDataManager>();
    if (!state) return tasks.updateTask({.tID = goal, .exeType = Task::U_DEL});
    tasks.updateTask({.tID = goal,
                      .tState = state->state,
                      .value = state->value,
                      .total = state->total,
                      .num = state->value,
                      .maxNum = state->total,
                      .exeType = Task::U_ADD,
                      .made = rowOf(*state)});
}

struct ClientTasks : Owner {
    ClientTasks() {
        followGoals();
        followTable();
    }
    // Shows the goals of all features, which declare them as `Goal`.
    void followGoals() {
        for (const auto& row : Goal::all())
            follow(*this, [goal = &row] {
                return stateOf(goal->first, goal->second);
            }).tell([goal = &row](const std::optional<GoalState>& state) { show(goal->first, state); });
    }
    // The other tasks are rows of a table. They are offered as long as the player has a suitable level.
    void followTable() {
        for (const Value::Field& row : table("t_client").fields()) {
            if (row.key.i() <= Goals::Task_tishi) continue;  // these are goals of features
            follow(*this, [task = &row] { return isOffered(task->key.i()); }).tell([task = &row](bool on) {
                show(task->key.i(), on ? std::optional(GoalState{.state = Task::ACCEPT}) : std::nullopt);
            });
        }
    }
};
const Controller<ClientTasks> clientTasks;

}  // namespace

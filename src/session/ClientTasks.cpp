// The tasks that the client makes itself.
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/Goal.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"

namespace {

using Task = TaskTrackItemVO;

// Whether the server is old enough for the secret island.
bool isBirnalOpen() {
    const Value& station = table("post")["445"];
    return !station.isNull() && DateUtil::kfDayNum() >= station.i("kaifu_zhihou");
}

// A class more for who has one or two.
bool isClassOffered(size_t classes) {
    return session<UserData>().funArr.size() <= classes &&
           SystemOpen::PageOpen("zhuanzhi", static_cast<int>(classes) - 1, Silently);
}

bool isOffered(int32_t id) {
    if (hasReached(TaskDataManager::getTaskDelLvl(id)) || !hasReached(TaskDataManager::getTaskacceptLvl(id)))
        return false;
    switch (id) {
        case TaskDataManager::birnalid: return isBirnalOpen();
        case TaskDataManager::Task_zhuanzhi: return isClassOffered(1);
        case TaskDataManager::Task_lunHui: return isClassOffered(2);
        default: return true;
    }
}

using Goals = TaskDataManager;

std::optional<GoalState> stateOf(Goals::Id goal, std::optional<GoalState> (*now)()) {
    auto state = now();
    if (!state || state->npc) return state;
    bool isKnown = !Definitions::getTask(goal).isNull();
    return isKnown && hasReached(Goals::getTaskacceptLvl(goal)) ? state : std::nullopt;
}

std::shared_ptr<const Value> rowOf(const GoalState& way) {
    if (!way.npc) return {};
    std::string target = "对话：(" + std::to_string(MAP_CAMP) + "," + std::to_string(way.npc) + ",0,0)";
    return std::make_shared<const Value>(Value::object({{"name", way.name}, {"type", way.type}, {"target", target}}));
}

void show(int32_t goal, const std::optional<GoalState>& now) {
    auto& tasks = session<TaskDataManager>();
    if (!now) return tasks.updateTask({.tID = goal, .exeType = Task::U_DEL});
    tasks.updateTask({.tID = goal,
                      .tState = now->state,
                      .value = now->value,
                      .total = now->total,
                      .num = now->value,
                      .maxNum = now->total,
                      .exeType = Task::U_ADD,
                      .made = rowOf(*now)});
}

struct ClientTasks : Owner {
    ClientTasks() {
        for (const auto& row : Goal::all())
            follow(*this, [goal = &row] {
                return stateOf(goal->first, goal->second);
            }).tell([goal = &row](const std::optional<GoalState>& now) { show(goal->first, now); });
        // Those of the table for the player's level.
        for (const Value::Field& row : table("t_client").fields())
            if (row.key.i() > Goals::Task_tishi)
                follow(*this, [task = &row] { return isOffered(task->key.i()); }).tell([task = &row](bool on) {
                    show(task->key.i(), on ? std::optional(GoalState{.state = Task::ACCEPT}) : std::nullopt);
                });
    }
};
const Controller<ClientTasks> clientTasks;

}  // namespace

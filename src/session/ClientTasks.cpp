// The tasks that the client makes itself.
#include "gamedata/DateUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"

namespace {

using Task = TaskTrackItemVO;

bool isLimited(int32_t id) {
    using Tasks = TaskDataManager;
    return id == Tasks::Task_FuBen || id == Tasks::Task_TaFang || id == Tasks::Task_xuans;
}

// Whether the server is old enough for the secret island.
bool isBirnalOpen() {
    const Value& station = table("post")["445"];
    return !station.isNull() && DateUtil::kfDayNum() >= station.i("kaifu_zhihou");
}

// A class more for who has one or two.
bool isClassOffered(size_t classes) {
    return session<UserData>().funArr.size() <= classes &&
           SystemOpen::PageOpen("zhuanzhi", static_cast<int>(classes) - 1, false);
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

}  // namespace

void TaskDataManager::showGoal(Id id, int32_t value, int32_t total, int32_t state) {
    int32_t level = id == Task_xuans ? myself().uselvl() : myself().lvl, needed = getTaskacceptLvl(id);
    if (level < needed) return;
    if (isLimited(id) && state != Task::DELIVER && value >= total) return hideGoal(id);
    updateTask({.tID = id,
                .tState = state,
                .value = value,
                .total = total,
                .num = value,
                .maxNum = total,
                .exeType = Task::U_ADD});
}

void TaskDataManager::showWay(Id id, const std::string& name, const std::string& type, int32_t npc) {
    std::string way = "找(" + std::to_string(MAP_CAMP) + "," + std::to_string(npc) + ",0,0)";
    Value row = Value::object({{"name", name}, {"type", type}, {"target", way}});
    updateTask({.tID = id, .exeType = Task::U_ADD, .made = std::make_shared<const Value>(std::move(row))});
}

void TaskDataManager::cheakAddOtherTask() {
    for (const Value::Field& row : table("t_client").fields())
        if (int32_t id = row.key.i(); id > Task_tishi)
            updateTask({.tID = id, .tState = Task::ACCEPT, .exeType = isOffered(id) ? Task::U_ADD : Task::U_DEL});
}

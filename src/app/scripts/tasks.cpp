// What scripts ask about tasks, and how they add some of their own.
#include "base/maps.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"

namespace {

using Task = TaskTrackItemVO;
using Tasks = TaskDataManager;

// The constants belong to the class of tasks in C++, but scripts find them under the name given
// here, TaskConfig.
const Offer<Task::GENERAL, Task::UNACCEPT, Task::ACCEPT, Task::ACCEPTED, Task::DELIVER, Task::DELIVERED, Task::U_ADD,
            Task::U_DEL, Task::U_UPD, Task::T_truck, Task::T_fuben, Task::T_routine, Task::T_tafang, Task::T_loop,
            Task::T_zhixian, Task::T_chargeDart, Task::T_xuanshang, Task::T_OTHER>
    taskNumbers("TaskConfig");
// Builds a task that has nothing but the id and asks it for its type. The player's own tasks
// aren't searched, so this also works for a task he doesn't have.
const OfferAs typeOf("TaskConfig.getTaskType", [](int32_t id) { return Task{.tID = id}.typeindex(); });

// Scripts get a copy, so what they write into it doesn't reach the stored task. A null pointer
// becomes an empty optional, which is nothing to a script.
std::optional<Task> copyOf(const Task* task) { return task ? std::optional(*task) : std::nullopt; }

const Offer<&Tasks::getTaskType, &Tasks::getTaskid, &Tasks::getTaskacceptLvl, &Tasks::getTaskDelLvl,
            &Tasks::getLoopMaxnumByNpc, &Tasks::RichangIdChange>
    store;
const OfferAs single[] = {
    {"TaskDataManager.getTruckTask", [] { return copyOf(session<Tasks>().getTruckTask()); }},
    {"TaskDataManager.getRichangVo", [] { return copyOf(session<Tasks>().getRichangVo()); }},
    {"TaskDataManager.getTaskByID", [](int32_t id) { return copyOf(session<Tasks>().getTaskByID(id)); }},
    {"TaskDataManager.getTaskByNpcID", [](int32_t npc) { return copyOf(session<Tasks>().getTaskByNpcID(npc)); }},
    {"TaskDataManager.getLoopItemVo", [](int32_t npc) { return copyOf(session<Tasks>().getLoopItemVo(npc)); }},
    {"TaskDataManager.getLoopVo", [](int32_t npc) { return valueIn(session<Tasks>().loopDic, npc); }},
    {"TaskDataManager.getTaskNum",
     [](int32_t type) {
         // Only the first task of the type counts: with maxNum 5 and num 2 the result is 3.
         const auto& tasks = session<Tasks>().getTaskType(type);
         return tasks.empty() ? 0 : tasks[0].maxNum - tasks[0].num;
     }},
};
// The defaults belong to `value`, `most` and `state`; the id and `change` must be given.
const OfferAs change(
    "TaskDataManager.upDateOtherTask",
    [](int32_t id, int32_t change, int32_t value, int32_t most, int32_t state) {
        // One number fills two fields each: `value` also goes into num, and `most` into maxNum.
        // With the defaults that is 0 of 3, so getTaskNum would count 3 left for such a task.
        session<Tasks>().updateTask({.tID = id,
                                     .tState = state,
                                     .value = value,
                                     .total = most,
                                     .num = value,
                                     .maxNum = most,
                                     .exeType = change});
    },
    0, 3, 0);

}  // namespace

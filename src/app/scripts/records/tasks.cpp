// Offers the player's tasks to scripts, and lets scripts add tasks of their own to his list.
#include "app/scripts/records/Fields.h"
#include "base/maps.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/ScriptDetails.h"

namespace {

using Task = TaskTrackItemVO;
using Tasks = TaskDataManager;

const Offer<Task::GENERAL, Task::UNACCEPT, Task::ACCEPT, Task::ACCEPTED, Task::DELIVER, Task::DELIVERED, Task::U_ADD,
            Task::U_DEL, Task::U_UPD, Task::T_truck, Task::T_fuben, Task::T_routine, Task::T_tafang, Task::T_loop,
            Task::T_zhixian, Task::T_chargeDart, Task::T_xuanshang, Task::T_OTHER>
    taskNumbers("TaskConfig");
// The type follows from the id alone, so a temporary task with no other field set is enough.
const OfferAs typeOf("TaskConfig.getTaskType", [](int32_t id) { return Task{.tID = id}.typeindex(); });

// The experience among the rewards of a task.
int32_t expOf(const Value& rewards) {
    constexpr int32_t experience = 5;
    int32_t exp = 0;
    // The two lists belong together by position: with the items 3 and 5 and the numbers 10 and 200
    // the result is 200. Without an entry for experience it stays 0, and if there are several the
    // last one counts.
    for (int i = 0; i < static_cast<int>(rewards["award_item"].size()); ++i)
        if (rewards["award_item"][i].i() == experience) exp = rewards["award_num"][i].i();
    return exp;
}
// The monster that the player has to kill for a task.
int32_t monsterOf(const Task& task) {
    // The monster named under "extend" comes first, but only for tasks whose autofly is below 1.
    // Otherwise, or if none is named there, the first entry of the "kill" list decides.
    int32_t named = task.autofly() < 1 ? task.row()["extend"].i("open") : 0;
    return named > 0 ? named : task.row()["execute"]["kill"][0].i("monster");
}

// Writes the fields into a script's record that follow from the task's id and state.
void addDetails(ScriptObject& record, const Task& task) {
    const Value& row = task.row();
    Fields details;
    details.of<&Task::typeindex, &Task::fugai, &Task::taskname, &Task::target, &Task::showinfo, &Task::other,
               &Task::acceptLvl, &Task::acceptid, &Task::talknpcid, &Task::completeid, &Task::totalValue,
               &Task::autofly, &Task::goods, &Task::trackText, &Task::autoRoute, &Task::animalId>(task);
    // The functions refer to `row` and `task` instead of copying them. They are used only within
    // this call, while both still exist.
    details.add("acceptobj", [&] { return row["accept"]; });
    details.add("completeobj", [&] { return row["complete"]; });
    details.add("typeName", [&] { return row.s("type"); });
    details.add("typeStr", [&] {
        return Script::getDef("TaskConfig").get("TASK_FILE_NAME").get(std::to_string(task.typeindex()));
    });
    details.add("awadExp", [&] { return expOf(task.goods()); });
    details.add("isKadengji", [&] { return !row["execute"]["levelup"].isNull(); });
    // Despite its name, this field holds the number of entries under "postcondition" and not an
    // id.
    details.add("nextTaskid", [&] { return row["postcondition"].size(); });
    details.add("xuanshangID", [&] { return monsterOf(task); });
    // In a TaskRecord this calls the set below. None of the names added above may be tID or
    // tState, because setting one of those would start addDetails again without end.
    for (const std::string& name : details.keys()) record.set(name, details.get(name));
}
// A script can change the id or the state of its record. Then all fields that follow from them change as well.
struct TaskRecord : ScriptMap {
    void set(const std::string& name, const ScriptValue& value) override {
        // Checked before the value is stored, since afterwards the name would always be present.
        // While a record is being filled for the first time, tID and tState are still missing, so
        // nothing is recalculated then.
        bool isOtherTask = has(name) && (name == "tID" || name == "tState");
        ScriptMap::set(name, value);
        // The task is rebuilt from the record itself, so the new value has to be stored by now.
        // shared_from_this also requires that the record is owned by a shared_ptr, as it is in
        // taskRecord.
        if (isOtherTask) addDetails(*this, fromScript<Task>(shared_from_this()));
    }
};
ScriptValue taskRecord(const Task* task) {
    if (!task) return nullptr;
    auto record = std::make_shared<TaskRecord>();
    ScriptValue plainFields = toScript(*task);
    // The plain fields go in first, one by one through set, and the derived ones follow in a
    // single step. The record is a separate object, so a script that changes it doesn't change the
    // player's task; upDateOtherTask is there for that.
    for (const std::string& name : plainFields.object()->keys()) record->set(name, plainFields.get(name));
    addDetails(*record, *task);
    return ScriptValue(std::move(record));
}
std::vector<ScriptValue> recordsOf(const std::vector<Task>& tasks) {
    std::vector<ScriptValue> all;
    for (const Task& task : tasks) all.push_back(taskRecord(&task));
    return all;
}
// The record in the first value is completed in place, with the same derived fields that
// taskRecord adds.
const ScriptDetails details({"taskupdate", "taskZhuxianupdate", "upandiantaskdata"}, [](const ScriptArgs& values) {
    addDetails(*values[0].object(), fromScript<Task>(values[0]));
});

const Offer<&Tasks::getTaskid, &Tasks::getTaskacceptLvl, &Tasks::getTaskDelLvl, &Tasks::getLoopMaxnumByNpc,
            &Tasks::RichangIdChange>
    store;
const OfferAs lists[] = {
    {"TaskTrackItemVO.new",
     [](int32_t id, int32_t state, int32_t value, int32_t total) {
         Task task{.tID = id, .tState = state, .value = value, .total = total};
         return taskRecord(&task);
     },
     0, 0, 0, 0},
    {"TaskDataManager.getTaskType", [](int32_t type) { return recordsOf(session<Tasks>().getTaskType(type)); }},
    {"TaskDataManager.TaskDic", Told{[] {
         // Built anew at each reading, with the number of the type as key and the records of its
         // tasks as value. Adding something to the result doesn't add it to the player's list.
         auto all = std::make_shared<ScriptMap>();
         for (const auto& [type, tasks] : session<Tasks>().all())
             all->set(std::to_string(type), toScript(recordsOf(tasks)));
         return ScriptValue(std::move(all));
     }}},
    {"TaskDataManager.isneedExeTask", Told{[] {
         const Task* main = session<Tasks>().getTruckTask();
         // Without such a task the answer is false, and its state is not looked at.
         return main && main->tState == Task::DELIVER;
     }}},
    {"TaskDataManager.getTruckTask", [] { return taskRecord(session<Tasks>().getTruckTask()); }},
    {"TaskDataManager.getRichangVo", [] { return taskRecord(session<Tasks>().getRichangVo()); }},
    {"TaskDataManager.getTaskByID", [](int32_t id) { return taskRecord(session<Tasks>().getTaskByID(id)); }},
    {"TaskDataManager.getTaskByNpcID", [](int32_t npc) { return taskRecord(session<Tasks>().getTaskByNpcID(npc)); }},
    {"TaskDataManager.getLoopItemVo", [](int32_t npc) { return taskRecord(session<Tasks>().getLoopItemVo(npc)); }},
    {"TaskDataManager.getLoopVo",
     [](int32_t npc) {
         const LoopVo* loop = findIn(session<Tasks>().loopDic, npc);
         // Scripts get a copy of the entry, or null if this NPC has none.
         return loop ? std::optional(*loop) : std::nullopt;
     }},
    {"TaskDataManager.getTaskNum",
     [](int32_t type) {
         const auto& tasks = session<Tasks>().getTaskType(type);
         // Only the first task of the type counts. With a maxNum of 20 and a num of 3, 17 remain.
         return tasks.empty() ? 0 : tasks[0].maxNum - tasks[0].num;
     }},
};
const OfferAs change(
    "TaskDataManager.upDateOtherTask",
    [](int32_t id, int32_t change, int32_t value, int32_t most, int32_t state) {
        // Value and most are each stored twice, as the progress of the task and as its count. The
        // defaults belong to the last three parameters, so a call with only an id and a change
        // sets value and num to 0, total and maxNum to 3, and the state to 0.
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

// What scripts ask about tasks, and how they add some of their own.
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
const OfferAs typeOf("TaskConfig.getTaskType", [](int32_t id) { return Task{.tID = id}.typeindex(); });

int32_t expOf(const Value& goods) {
    constexpr int32_t experience = 5;
    int32_t exp = 0;
    for (int i = 0; i < static_cast<int>(goods["award_item"].size()); ++i)
        if (goods["award_item"][i].i() == experience) exp = goods["award_num"][i].i();
    return exp;
}

// A task with what its row says.
void tell(ScriptObject& record, const Task& task) {
    Fields facts;
    facts.of<&Task::typeindex, &Task::fugai, &Task::taskname, &Task::target, &Task::showinfo, &Task::other,
             &Task::acceptLvl, &Task::acceptid, &Task::talknpcid, &Task::completeid, &Task::totalValue, &Task::autofly,
             &Task::goods, &Task::trackText, &Task::autoRoute, &Task::animalId>(task);
    facts.add("acceptobj", [&] { return task.row()["accept"]; });
    facts.add("completeobj", [&] { return task.row()["complete"]; });
    facts.add("typeName", [&] { return task.row().s("type"); });
    facts.add("typeStr",
              [&] { return Script::getDef("TaskConfig").get("TASK_FILE_NAME").get(std::to_string(task.typeindex())); });
    facts.add("awadExp", [&] { return expOf(task.goods()); });
    facts.add("isKadengji", [&] { return !task.row()["execute"]["levelup"].isNull(); });
    facts.add("nextTaskid", [&] { return task.row()["postcondition"].size(); });
    facts.add("xuanshangID", [&] {  // whom he has to kill
        int32_t named = task.autofly() < 1 ? task.row()["extend"].i("open") : 0;
        return named > 0 ? named : task.row()["execute"]["kill"][0].i("monster");
    });
    for (const std::string& name : facts.keys()) record.set(name, facts.get(name));
}
// When a script moves it on, or makes another task of it, it says what belongs to that.
struct TaskRecord : ScriptMap {
    void set(const std::string& name, const ScriptValue& value) override {
        bool isChange = has(name) && (name == "tID" || name == "tState");
        ScriptMap::set(name, value);
        if (isChange) tell(*this, fromScript<Task>(shared_from_this()));
    }
};
ScriptValue taskRecord(const Task* task) {
    if (!task) return nullptr;
    auto record = std::make_shared<TaskRecord>();
    ScriptValue plain = toScript(*task);
    for (const std::string& name : plain.object()->keys()) record->set(name, plain.get(name));
    tell(*record, *task);
    return ScriptValue(std::move(record));
}
std::vector<ScriptValue> recordsOf(const std::vector<Task>& tasks) {
    std::vector<ScriptValue> all;
    for (const Task& task : tasks) all.push_back(taskRecord(&task));
    return all;
}
const ScriptDetails facts({"taskupdate", "taskZhuxianupdate", "upandiantaskdata"},
                          [](const ScriptArgs& values) { tell(*values[0].object(), fromScript<Task>(values[0])); });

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
         auto all = std::make_shared<ScriptMap>();
         for (const auto& [type, tasks] : session<Tasks>().all())
             all->set(std::to_string(type), toScript(recordsOf(tasks)));
         return ScriptValue(std::move(all));
     }}},
    {"TaskDataManager.isneedExeTask", Told{[] {
         const Task* main = session<Tasks>().getTruckTask();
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
         return loop ? std::optional(*loop) : std::nullopt;
     }},
    {"TaskDataManager.getTaskNum",
     [](int32_t type) {
         const auto& tasks = session<Tasks>().getTaskType(type);
         return tasks.empty() ? 0 : tasks[0].maxNum - tasks[0].num;
     }},
};
const OfferAs change(
    "TaskDataManager.upDateOtherTask",
    [](int32_t id, int32_t change, int32_t value, int32_t most, int32_t state) {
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

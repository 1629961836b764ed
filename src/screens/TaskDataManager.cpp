#include "screens/TaskDataManager.h"

#include "base/lists.h"
#include "base/maps.h"
#include "base/text.h"
#include "gamedata/DragVO.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/events.h"
#include "screens/panels/room.h"
#include "screens/texts.h"

namespace {

using Tracked = TaskTrackItemVO;

constexpr int32_t unreachableLevel = 10000;  // the level for a task that is in no table

// A copy of the known task, or a new one. Some messages of the server only have the state of a task: what the client
// knows about its progress stays.
Tracked knownOrNew(const Tracked* known, int32_t id) { return known ? *known : Tracked{.tID = id}; }

}  // namespace

int32_t RichangVo::maxNum() const { return table("entrust").i("buy_count") + table("entrust").i("max_accept"); }
int32_t RichangVo::havenum() const { return buynum + table("entrust").i("max_accept") - num; }

const Tracked* TaskDataManager::first(int32_t type) {
    const Tasks& tasks = TaskDic[type];
    return tasks.empty() ? nullptr : &tasks[0];
}

const Tracked* TaskDataManager::getTaskByID(int32_t id) {
    constexpr int32_t idsOfType = 100000000;  // the first digit of an id is the type
    return findIn(TaskDic[id / idsOfType], id, &Tracked::tID);
}

const Tracked* TaskDataManager::getTaskByNpcID(int32_t npc) const {
    for (int32_t type : {Tracked::T_truck, Tracked::T_zhixian})
        for (const Tracked& task : valueIn(TaskDic, type))
            if (task.tState >= Tracked::DELIVER && task.completeid() == npc) return &task;
    return nullptr;
}

std::optional<AutoRouteVO> TaskDataManager::mainRoute() {
    const Tracked* task = getTruckTask();
    return task ? task->autoRoute() : std::nullopt;
}

bool TaskDataManager::leadsOn() {
    auto route = mainRoute();
    bool isInClosedPlace = !mayBeLedTo(MAP_VILLAGE);
    return route && isInClosedPlace && mayBeLedTo(route->sceneId);
}

bool TaskDataManager::lacksRoom() {
    const Tracked* task = getTruckTask();
    const auto& bag = session<ItemDataManager>();
    return task && task->tState == Tracked::DELIVER && bag.userItemNum() && bag.IsBagfall();
}

int32_t TaskDataManager::getTaskid() {
    const Tracked* task = getTruckTask();
    return task ? task->tID : none;
}

int32_t TaskDataManager::getTaskacceptLvl(int32_t id) {
    const Value& row = Definitions::getTask(id);
    return row.isNull() ? unreachableLevel : row["accept"].i("min_level");
}

int32_t TaskDataManager::getTaskDelLvl(int32_t id) {
    const Value& row = Definitions::getTask(id);
    return row.isNull() ? unreachableLevel : row["accept"].i("max_level");
}

void TaskDataManager::add(const Tracked& task) {
    Tasks& tasks = TaskDic[task.typeindex()];
    Tracked* known = findIn(tasks, task.tID, &Tracked::tID);
    bool isOnlyOneOfType = task.fugai();
    if (isOnlyOneOfType) tasks = {task};
    else if (known) *known = task;
    else tasks.push_back(task);
}

// Changes a task that the player has. A task that he doesn't have is ignored, except for types of which there is only
// one at a time, and for dungeons.
void TaskDataManager::update(const Tracked& task) {
    bool isAlwaysTaken = task.fugai() || task.typeindex() == Tracked::T_fuben;
    if (isAlwaysTaken || getTaskByID(task.tID)) add(task);
}

void TaskDataManager::updateTask(Tracked task) {
    if (task.typeindex() == Tracked::T_routine) countDaily(task);
    if (task.exeType == Tracked::U_ADD) add(task);
    if (task.exeType == Tracked::U_UPD) update(task);
    if (task.exeType == Tracked::U_DEL) {
        drop(TaskDic[task.typeindex()], [&](const Tracked& known) { return known.tID == task.tID; });
        task.tState = Tracked::Gone;
    }
    if (task.typeindex() == Tracked::T_routine) SendEvent(Events::richangStateChange, task.tState);
    if (task.typeindex() == Tracked::T_loop) countLoop(task);
    SendEvent(Events::taskupdate, task);
}

void TaskDataManager::setTaskdata(const Tasks& tasks) {
    for (int32_t type : {Tracked::T_truck, Tracked::T_zhixian, Tracked::T_chargeDart, Tracked::T_xuanshang})
        TaskDic[type].clear();
    for (const Tracked& task : tasks) TaskDic[task.typeindex()].clear();
    for (const Tracked& task : tasks) TaskDic[task.typeindex()].push_back(task);
}

void TaskDataManager::upDateTaskArr(int32_t type, Tasks tasks) {
    for (Tracked& task : tasks)
        if (const Tracked* known = getTaskByID(task.tID)) {
            task.value = known->value;
            task.total = known->total;
        }
    TaskDic[type] = std::move(tasks);
    SendEvent(Events::settasktrckdata);
}

// How many pieces of equipment the player wears and has to wear for his main task. Nothing if the task has another goal
// or if its goal is reached. The table writes this goal as "equip_60_4": four pieces for level 60 or higher.
std::optional<TaskDataManager::Pieces> TaskDataManager::wornPieces() {
    const Tracked* mainTask = getTruckTask();
    bool isGoalReached = mainTask && mainTask->tState == Tracked::DELIVER;
    if (!mainTask || isGoalReached) return {};
    std::string goal = mainTask->other();
    auto words = split(goal, '_');
    if (words.size() < 3 || words[0] != "equip") return {};
    int32_t leastLevel = Value(words[1]).i(), wanted = Value(words[2]).i();

    constexpr int32_t lastPart = 11;  // the parts of the body after it hold special things that don't count
    auto counts = [&](const auto& piece) { return piece && piece->part <= lastPart && piece->uselvl >= leastLevel; };
    auto worn = static_cast<int32_t>(std::ranges::count_if(myself().eqvoarr, counts));
    return Pieces{std::min(worn, wanted), wanted};
}

void TaskDataManager::updateTaskOther() {
    auto pieces = wornPieces();
    if (!pieces) return;
    Tracked task = *getTruckTask();
    task.num = pieces->worn;
    task.maxNum = pieces->wanted;
    task.exeType = Tracked::U_UPD;
    update(task);
    SendEvent(Events::taskupdate, task);
}

void TaskDataManager::countDaily(Tracked& task) const {
    if (richangVo) {
        task.num = richangVo->num;
        task.maxNum = richangVo->maxNum();
    }
}

void TaskDataManager::returnrcVo(const RichangVo& daily) {
    richangVo = daily;
    const Tracked* previous = getRichangVo();
    if (previous && previous->tID != daily.taskid) updateTask({.tID = previous->tID, .exeType = Tracked::U_DEL});
    if (!daily.taskid) return;
    Tracked task = knownOrNew(getTaskByID(daily.taskid), daily.taskid);
    task.tState = daily.state;
    bool isUsedUp = daily.num >= daily.maxNum() && daily.state <= Tracked::ACCEPT;
    task.exeType = isUsedUp ? Tracked::U_DEL : Tracked::U_UPD;
    updateTask(task);
    SendEvent(Events::s_getrichang);
}

void TaskDataManager::returnRichang() {
    if (!richangVo) return;
    if (const Tracked* task = getRichangVo()) richangVo->state = task->tState;
    ++richangVo->buynum;
    alertLanguage(Texts::purchased);
    returnrcVo(*richangVo);
}

void TaskDataManager::RichangIdChange(int32_t id) {
    if (id <= 0 || !richangVo) return;
    richangVo->taskid = id;
    returnrcVo(*richangVo);
}

const Tracked* TaskDataManager::getLoopItemVo(int32_t npc) {
    auto loop = loopDic.find(npc);
    return loop == loopDic.end() ? nullptr : getTaskByID(loop->second.taskid);
}

int32_t TaskDataManager::getLoopMaxnumByNpc(int32_t npc) {
    return table("loop_award")[std::to_string(npc)].i("day_count");
}

// Stores what the server has sent about an NPC whose task the player can do several times a day, and updates that task.
// A task that the player has used up for today is removed.
void TaskDataManager::addLoopVo(LoopVo loop) {
    const LoopVo* previous = findIn(loopDic, loop.npcid);
    bool hasOtherTask = previous && previous->taskid != loop.taskid;
    if (hasOtherTask) updateTask({.tID = previous->taskid, .exeType = Tracked::U_DEL});
    Tracked task = knownOrNew(getTaskByID(loop.taskid), loop.taskid);
    task.exeType = Tracked::U_ADD;
    bool isUsedUp = loop.maxNum == loop.num && loop.state < Tracked::ACCEPT;
    if (isUsedUp) {
        loop.state = Tracked::Gone;
        task.exeType = Tracked::U_DEL;
    }
    loop.maxNum = getLoopMaxnumByNpc(loop.npcid);  // from here on the limit in the table counts, not the server's
    loopDic[loop.npcid] = loop;
    task.tState = loop.state;
    task.num = loop.num;
    task.maxNum = loop.maxNum;
    bool hasTask = loop.taskid;  // an NPC has none for a player whose level is too low
    if (hasTask) updateTask(task);
}

// Called when a task has changed that the player can do several times a day. Copies its new state into the data of its
// NPC, and the count of today from there into the task. After the last time today the task is marked as Gone, so that
// no list shows it, but it stays in TaskDic.
void TaskDataManager::countLoop(Tracked& task) {
    auto npcWithTask =
        std::ranges::find_if(loopDic, [&](const auto& entry) { return entry.second.taskid == task.tID; });
    if (npcWithTask != loopDic.end()) {
        LoopVo& loop = npcWithTask->second;
        loop.state = task.tState;
        if (loop.state != Tracked::ACCEPTED) {  // while the player does the task, it counts its own progress
            task.num = loop.num;
            task.maxNum = loop.maxNum;
        }
        bool isUsedUp = loop.num >= loop.maxNum && task.tState <= Tracked::ACCEPT;
        if (isUsedUp) {
            task.exeType = Tracked::U_DEL;
            task.tState = Tracked::Gone;
        }
        Tasks& tasks = TaskDic[task.typeindex()];
        if (Tracked* known = findIn(tasks, task.tID, &Tracked::tID)) *known = task;
    }
    SendEvent(Events::updateloopview);
}

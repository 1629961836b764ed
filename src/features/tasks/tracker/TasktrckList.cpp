#include "features/tasks/tracker/TasktrckList.h"

#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "velm/Taps.h"

using Task = TaskTrackItemVO;

// Whether the scene of this loop task has its own list of tasks.
static bool isInSceneList(const Task& task) {
    return task.typeindex() == Task::T_loop && table("loop_award")[task.acceptid()].i("scene_id");
}

// Removes the rows for whose tasks `holds` returns true. The rows below move up, so they take no taps for a moment.
template <class F> void TasktrckList::removeRows(F holds) {
    bool hasGap = false;
    drop(rows_, [&](const std::shared_ptr<MobileTaskItem>& row) {
        bool isRemoved = holds(row->vo());
        if (isRemoved) {
            row->removeSelf();
            hasGap = true;
        } else if (hasGap) Taps::appeared(*row);
        return isRemoved;
    });
}

// Shows all tasks of the player except escorts and bounties that he hasn't accepted. Rows that are in the list already
// are only updated, because the player may have scrolled to them.
void TasktrckList::SetData() {
    std::vector<Task> shown;
    for (const auto& [type, tasks] : session<TaskDataManager>().all())
        for (const Task& task : tasks) {
            bool isOffered = type == Task::T_fuben && task.tState != Task::ACCEPTED && task.tState != Task::DELIVER;
            if (type != Task::T_chargeDart && !isOffered) shown.push_back(task);
        }
    removeRows([&](const Task& row) { return !any(shown, [&](const Task& task) { return task.tID == row.tID; }); });
    for (const Task& task : shown) addToArr(task);
}

void TasktrckList::setTaskvo(int32_t type, const std::vector<Task>& tasks) {
    if (tasks.empty()) removeRows([&](const Task& shown) { return shown.typeindex() == type; });
    for (const Task& task : tasks) addToArr(task);
}

void TasktrckList::NodeChenge(const Task& task) {
    if (task.exeType == Task::U_DEL) removeRows([&](const Task& shown) { return shown.tID == task.tID; });
    else addToArr(task);
}

// The row that shows this task, or null. If the player can only have one task of this type, a new task takes over the
// row of the last one.
MobileTaskItem* TasktrckList::rowOf(const Task& task) const {
    for (const auto& row : rows_) {
        bool isSameType = row->vo().typeindex() == task.typeindex(), isSameTask = row->vo().tID == task.tID;
        if (task.fugai() ? isSameType : isSameTask) return row.get();
    }
    return nullptr;
}

// Adds or updates the row of a task. The main task has its own row elsewhere.
void TasktrckList::addToArr(const Task& task) {
    if (task.typeindex() == Task::T_truck || (isTask && isInSceneList(task))) return;
    bool isUnknown = task.row().isNull();  // the server may have newer tables than the client
    if (task.tState < 0 || isUnknown) return removeRows([&](const Task& shown) { return shown.tID == task.tID; });
    MobileTaskItem* row = rowOf(task);
    if (!row) row = rows_.emplace_back(make<MobileTaskItem>()).get();
    row->setData(task);
    doOnce(1, &TasktrckList::sortRows);
}

// Rows that have moved take no taps for a moment, because the player may have meant another row.
void TasktrckList::sortRows() {
    auto before = rows_;
    sortBy(rows_, [](const std::shared_ptr<MobileTaskItem>& row) { return row->showindex(); });
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (rows_[i] != before[i]) Taps::appeared(*rows_[i]);
        addChild(rows_[i]);
    }
}

// Scripts also put lists of tasks into their own windows, and fill them with these functions.
static const Registered<TasktrckList, MobileTaskItem> forScripts;
static const Offer<&TasktrckList::SetData, &TasktrckList::setTaskvo, &TasktrckList::NodeChenge,
                   &MobileTaskItem::setData, &MobileTaskItem::cheakAuto>
    taskLists;
static constexpr auto removeByType = [](TasktrckList& list, int32_t type) { list.setTaskvo(type, {}); };
template <Task::Change change> static void changeRow(TasktrckList& list, Task task) {
    task.exeType = change;
    list.NodeChenge(task);
}
static const OfferMember rowChanges[] = {{"removeByType", removeByType},
                                         {"removeNode", removeByType},
                                         {"addToArr", changeRow<Task::U_ADD>},
                                         {"removeVo", changeRow<Task::U_DEL>}};
static const OfferProperty shownTask[] = {{"vo", &MobileTaskItem::vo},
                                          {"showindex", &MobileTaskItem::showindex},
                                          {"typeindex", [](MobileTaskItem& row) { return row.vo().typeindex(); }},
                                          {"tid", [](MobileTaskItem& row) { return row.vo().tID; }},
                                          {"tstate", [](MobileTaskItem& row) { return row.vo().tState; }}};
static const OfferMember takesAway("clear", [](MobileTaskItem& row) { row.removeSelf(); });
static const OfferProperty takesLoops("isTask", &TasktrckList::isTask);

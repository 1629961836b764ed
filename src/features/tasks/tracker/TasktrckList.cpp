#include "features/tasks/tracker/TasktrckList.h"

#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "velm/Taps.h"

using Task = TaskTrackItemVO;

// What comes again and again in a place with a panel of its own stands there.
static bool isElsewhere(const Task& task) {
    return task.typeindex() == Task::T_loop && table("loop_award")[task.acceptid()].i("scene_id");
}

// Also those that have just come, and are on the screen from the next moment on. The others move up.
template <class F> void TasktrckList::removeRows(F holds) {
    bool hasGap = false;
    drop(rows_, [&](const std::shared_ptr<MobileTaskItem>& row) {
        bool isOver = holds(row->vo());
        if (isOver) {
            row->removeSelf();
            hasGap = true;
        } else if (hasGap) Taps::appeared(*row);
        return isOver;
    });
}

// Rows that go on keep their places: he may have scrolled to them.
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

// A type of which there is one at a time keeps its row.
MobileTaskItem* TasktrckList::rowOf(const Task& task) const {
    for (const auto& row : rows_)
        if (task.fugai() ? row->vo().typeindex() == task.typeindex() : row->vo().tID == task.tID) return row.get();
    return nullptr;
}

void TasktrckList::addToArr(const Task& task) {
    if (task.typeindex() == Task::T_truck || (isTask && isElsewhere(task))) return;
    bool isUnknown = task.row().isNull();  // the server may be newer than the tables
    if (task.tState < 0 || isUnknown) return removeRows([&](const Task& shown) { return shown.tID == task.tID; });
    MobileTaskItem* row = rowOf(task);
    if (!row) row = rows_.emplace_back(make<MobileTaskItem>()).get();
    row->setData(task);
    doOnce(1, &TasktrckList::orderLists);
}

void TasktrckList::orderLists() {
    auto before = rows_;
    sortBy(rows_, [](const std::shared_ptr<MobileTaskItem>& row) { return row->showindex(); });
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (rows_[i] != before[i]) Taps::appeared(*rows_[i]);
        addChild(rows_[i]);
    }
}

// Scripts show tasks in places of their own.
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

#pragma once
#include "features/tasks/tracker/MobileTaskItem.h"
#include "velm/VBox.h"

// A list of tasks, such as the one below the main task on the main screen. The tasks that the player should do next
// stand at the top.
class TasktrckList : public VBox {
public:
    // Shows the tasks that the player has.
    void SetData();
    // Adds or updates tasks of one type. Without any `tasks` all rows of this type are removed.
    void setTaskvo(int32_t type, const std::vector<TaskTrackItemVO>& tasks);
    // Adds, updates or removes the row of one task, as its `exeType` says.
    void NodeChenge(const TaskTrackItemVO& task);
    // True for the list on the main screen. It leaves out the loop tasks of scenes that have their own list.
    bool isTask = true;

private:
    MobileTaskItem* rowOf(const TaskTrackItemVO& task) const;
    void addToArr(const TaskTrackItemVO& task);
    template <class F> void removeRows(F holds);
    void sortRows();

    std::vector<std::shared_ptr<MobileTaskItem>> rows_;
};

#pragma once
#include "features/tasks/tracker/MobileTaskItem.h"
#include "velm/VBox.h"

// The tasks beside the main one, the next to be done at the top.
class TasktrckList : public VBox {
public:
    // Those that the player has. On the main screen loop tasks are left to the panels of their scenes, where there are
    // any.
    void SetData();
    void setTaskvo(int32_t type, const std::vector<TaskTrackItemVO>& tasks);
    // One has changed, or is gone.
    void NodeChenge(const TaskTrackItemVO& task);
    bool isTask = true;

private:
    MobileTaskItem* rowOf(const TaskTrackItemVO& task) const;
    void addToArr(const TaskTrackItemVO& task);
    template <class F> void removeRows(F holds);
    void orderLists();

    std::vector<std::shared_ptr<MobileTaskItem>> rows_;
};

#pragma once
#include "gamedata/TaskTrackItemVO.h"
#include "renwuyindao_shijianUI.h"

class BaseBoxpanel;

// A task in the list at the left edge of the main screen: its type, its name, and what the player must do next. A tap
// on the row leads the player there.
class MobileTaskItem : public renwuyindao_shijianUI {
public:
    MobileTaskItem();
    void setData(const TaskTrackItemVO& task);
    const TaskTrackItemVO& vo() const { return task_; }
    // The place of the task in the list. Rows with a smaller number stand higher.
    int32_t showindex() const;
    // Leads the player to the goal. He walks if the goal is in the present scene, or if he is in a fight. Otherwise he
    // is taken there at once.
    static void cheakAuto(const AutoRouteVO& route);

private:
    void tapped();
    void followTask();
    void showTexts();
    void showItem();
    bool isWhole() const;
    void sparkle(bool on);
    void showTimeLeft();

    TaskTrackItemVO task_;
    BaseBoxpanel* rewards_ = nullptr;        // null until the row has shown a task with rewards for the companion
    std::shared_ptr<GameObject3D> sparkle_;  // the effect around a finished task, or null
};

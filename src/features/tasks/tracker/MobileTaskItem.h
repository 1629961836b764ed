#pragma once
#include "gamedata/TaskTrackItemVO.h"
#include "renwuyindao_shijianUI.h"

class BaseBoxpanel;

// A task on the main screen: what it is, how far it is, and what to do next. A tap goes there.
class MobileTaskItem : public renwuyindao_shijianUI {
public:
    MobileTaskItem();
    void setData(const TaskTrackItemVO& task);
    const TaskTrackItemVO& vo() const { return task_; }
    // Rows with a smaller one stand higher.
    int32_t showindex() const;
    // On foot through this scene, else at once.
    static void cheakAuto(const AutoRouteVO& route);

private:
    void tapped();
    void go();
    void showItem();
    bool isWhole() const;
    void sparkle(bool on);
    void countDown();

    TaskTrackItemVO task_;
    BaseBoxpanel* rewards_ = nullptr;
    std::shared_ptr<GameObject3D> sparkle_;
};

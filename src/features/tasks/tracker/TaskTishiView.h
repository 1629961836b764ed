#pragma once
#include "renwuyindao_kadengjiUI.h"
#include "screens/widgets/TapAway.h"

struct TaskTrackItemVO;

// What helps with a task that leads nowhere by itself: buttons beside its row.
class TaskTishiView : public TapAway<renwuyindao_kadengjiUI> {
public:
    TaskTishiView() { popupCenter(false); }
    // False when its row names nothing that helps.
    bool showBeside(const TaskTrackItemVO& task, const UIBase3D& row);
};

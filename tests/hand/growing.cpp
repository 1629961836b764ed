#include "gamedata/UserData.h"
#include "hand/Life.h"
#include "screens/TaskDataManager.h"

namespace {

struct Growing : Life {};

TEST_F(Growing, WhoOnlyFollowsComesThroughTheFirstDay) {
    constexpr int32_t grown = 60;
    constexpr double patience = 10;  // minutes of the game
    enterGame();
    double before = 0;
    auto gotOn = [] {
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        return std::tuple(myself().lvl, task ? task->tID : 0, task ? task->value : 0);
    };
    auto last = gotOn();
    while (myself().lvl < grown) {
        live(1);
        if (auto now = gotOn(); std::exchange(last, now) != now) before = minute();
        ASSERT_LT(minute(), before + patience) << "he stands still";
    }
}

}  // namespace

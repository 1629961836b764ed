#include "gamedata/UserData.h"
#include "hand/Life.h"
#include "screens/TaskDataManager.h"

namespace {

// Plays the whole main line as a beginner.
struct Growing : Life {
    // The number of the main task. 0 if all are done.
    static int32_t task() {
        const TaskTrackItemVO* main = session<TaskDataManager>().getTruckTask();
        return main ? main->tID : 0;
    }
    // Plays until the main task has this number. Fails if neither the level nor the task has changed for ten minutes.
    void liveUntil(int32_t wanted) {
        constexpr double patience = 10;  // minutes of the game
        auto progress = [] {
            const TaskTrackItemVO* mainTask = session<TaskDataManager>().getTruckTask();
            return std::tuple(myself().lvl, task(), mainTask ? mainTask->value : 0);
        };
        double lastChange = minute();
        for (auto lastProgress = progress(); task() != wanted;) {
            live(1);
            if (auto newProgress = progress(); lastProgress != newProgress) {
                lastProgress = newProgress;
                lastChange = minute();
            }
            ASSERT_LT(minute(), lastChange + patience) << "the player makes no progress";
        }
    }
};

// One main task can be done only on the next day, so the player needs two evenings.
TEST_F(Growing, WhoOnlyFollowsComesToTheEndOfTheMainLineOnTheSecondEvening) {
    constexpr int32_t lastOfFirstDay = 100000128, none = 0;
    enterGame();
    liveUntil(lastOfFirstDay);
    stop();
    passDays(1);
    enterGame();
    liveUntil(none);
}

}  // namespace

#include "gamedata/UserData.h"
#include "hand/Life.h"
#include "screens/TaskDataManager.h"

namespace {

struct Growing : Life {
    static int32_t task() {
        const TaskTrackItemVO* main = session<TaskDataManager>().getTruckTask();
        return main ? main->tID : 0;
    }
    // As long as he gets on.
    void liveUntil(int32_t wanted) {
        constexpr double patience = 10;  // minutes of the game
        auto gotOn = [] {
            const TaskTrackItemVO* main = session<TaskDataManager>().getTruckTask();
            return std::tuple(myself().lvl, task(), main ? main->value : 0);
        };
        double before = minute();
        for (auto last = gotOn(); task() != wanted;) {
            live(1);
            if (auto now = gotOn(); last != now) {
                last = now;
                before = minute();
            }
            ASSERT_LT(minute(), before + patience) << "he stands still";
        }
    }
};

TEST_F(Growing, WhoOnlyFollowsComesToTheEndOfTheMainLineOnTheSecondEvening) {
    constexpr int32_t gateOfTomorrow = 100000128, none = 0;
    enterGame();
    liveUntil(gateOfTomorrow);
    stop();
    passDays(1);
    enterGame();
    liveUntil(none);
}

}  // namespace

#include "app/Config.h"
#include "app/FrameTimer.h"
#include "base/clock.h"
#include "base/timers.h"
#include "base/value.h"

namespace {

struct Called : Owner {
    int calls = 0, ends = 0;
    void call() { ++calls; }
    void end() { ++ends; }
};

struct FrameTimers : testing::Test {
    ~FrameTimers() override { FrameTimerManager::dispose(), buryDead(); }
    static void frames(int n, int milliseconds = 16) {
        for (; n > 0; --n) CacheTimer::stamp(CacheTimer::time + milliseconds), TimerManager::pass();
    }
};

TEST_F(FrameTimers, CountTicksAndEnd) {
    Called a;
    FrameTimerManager::getInstance().add(3, 2, a.then(&Called::call), a.then(&Called::end));
    frames(5);
    EXPECT_EQ(a.calls, 1);
    frames(1);
    EXPECT_EQ(a.calls, 2);
    EXPECT_EQ(a.ends, 1);
    frames(10);
    EXPECT_EQ(a.calls, 2);
}

TEST_F(FrameTimers, AddingAgainStartsAnew) {
    Called a;
    auto& timer = FrameTimerManager::getInstance();
    timer.add(3, 0, a.then(&Called::call));
    frames(2);
    timer.add(3, 0, a.then(&Called::call));
    frames(2);
    EXPECT_EQ(a.calls, 0);
    frames(4);
    EXPECT_EQ(a.calls, 2);
}

TEST_F(FrameTimers, PeriodsAreTicksOfAnotherTimer) {
    Called a;
    EXPECT_NE(&FrameTimerManager::getInstance("x"), &FrameTimerManager::getTimer("x"));
    FrameTimerManager::getTimer().add(5, 0, a.then(&Called::call));
    frames(10, 1000);
    EXPECT_EQ(a.calls, 2);
    FrameTimerManager::dispose();
    frames(10, 1000);
    EXPECT_EQ(a.calls, 2);
}

TEST(Config, LaunchParametersOverruleSwitches) {
    Config::apply(Value::object({{"GAME_FPS", "30"}, {"tipFollowMove", "false"}, {"other", 1}}));
    EXPECT_EQ(Config::GAME_FPS, 30);
    EXPECT_FALSE(Config::tipFollowMove);
    Config::GAME_FPS = 60, Config::tipFollowMove = true;
}

}  // namespace

#include "Bag.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "features/companions/hero/events.h"
#include "features/tasks/daily/events.h"
#include "gamedata/DateUtil.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "Tasks.h"
#include "world/entities/ThingSprite.h"

namespace {

// Tests what happens at midnight, while the player is in the game.
struct Days : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto dailyTaskWindow = "richangrenwu";
    static constexpr auto furnaceWindow = "ronglian";
    static constexpr auto sixthActivity = "huodongchuangkou/btnbox/item5";
    static constexpr auto secretShop = "huodongchuangkou/shenmishangdian";
    static constexpr auto activityPointsWindow = "huoyuedu";
    static constexpr auto buyRoundButton = "richangrenwu/btn_goumaicishu";
    static constexpr auto furnaceShopTab = "ronglianlu/but_sc";
    static constexpr auto furnaceShop = "ronglianlu/ronglianlu_shangcheng";
    static constexpr auto heroPage = "yingxiong1";
    static constexpr auto mainScreenPortrait = "zuoshang";

    static constexpr int32_t firstTask = 100000001;

    // Returns one line for each window with a red dot and for each task with its state. The tests compare the lines of
    // two moments.
    static std::vector<std::string> news() {
        std::vector<std::string> lines;
        for (const PanelKey& panel : panels())
            if (RedDot::isOn(panel.key)) lines.emplace_back(panel.key);
        for (const auto& [type, tasks] : session<TaskDataManager>().all())
            for (const TaskTrackItemVO& task : tasks)
                lines.push_back(std::to_string(task.tID) + " " + std::to_string(task.tState) + " " +
                                std::to_string(task.value) + "/" + std::to_string(task.total));
        const auto& daily = session<TaskDataManager>().richangVo;
        lines.push_back("rounds " + std::to_string(daily ? daily->havenum() : 0));
        return lines;
    }
};

// The player does several things that are limited per day. After midnight he must see the same red dots and tasks as
// after a new login.
TEST_F(Days, RedDotsAndTasksAreTheSameWithoutANewLogin) {
    demo::Role& role = enterGrown(60);
    constexpr int32_t goblinCamp = 20300;
    for (int32_t dungeon : {goblinCamp, MAP_FENGMO}) role.get<demo::Dungeons>().of(dungeon).runs = 1;
    demo::did(role, demo::Deed::Killed, goblin, 20);
    SendEvent(Events::send_hero_zhaohuan);  // calls the heroes
    role.get<demo::Bag>().give(ingot, 1000);
    open(dailyTaskWindow);
    SendEvent(Events::s_buyRichangnum);  // buys another daily task
    seconds(1);
    UIopenManager::closeDialog(dailyTaskWindow);
    passDays(1);
    seconds(5);
    auto newsWithoutLogin = news();
    stop();
    enterGame();
    seconds(8);
    EXPECT_EQ(newsWithoutLogin, news());
}

// The player is asked whether he buys another round. On the next day he has all rounds again, so he must not pay.
TEST_F(Days, AQuestionAboutARoundOfDailyTasksClosesAtMidnight) {
    enterGrown(60).get<demo::Bag>().give(ingot, 1000);
    open(dailyTaskWindow);
    for (bool isMidnight : {true, false}) {
        int64_t before = count(ingot);
        tap(buyRoundButton);
        waitFor(yesButton);
        if (isMidnight) passDays(1);
        else tap(yesButton);
        seconds(1);
        EXPECT_EQ(count(ingot) == before, isMidnight);
        EXPECT_FALSE(isShown(messageWindow));
    }
}

TEST_F(Days, AnNpcThatVisitsEverySecondDayComesAndGoesAtMidnight) {
    constexpr int32_t boatman = 800500378;
    enterGrown(40).get<demo::Player>().travel(MAP_VILLAGE, {14, 24});
    waitForScene(MAP_VILLAGE);
    for (bool isThere : {true, false, true}) {
        EXPECT_EQ(session<ThingSprite>().getThing({AnKind::T_THING, boatman}) != nullptr, isThere);
        passDays(1);
    }
}

// During the first days of the server, the window of the activity points opens after the login if the player can claim
// a chest there. The client must know the day before it decides.
TEST_F(Days, AfterTheLoginAWindowOpensOnlyOnTheFirstDays) {
    demo::Role& role = enterGrown(30);
    // The first task opens a welcome window, which would take the place of other windows.
    role.get<demo::Tasks>().giveUp(firstTask);
    demo::did(role, demo::Deed::Killed, goblin, 20);
    for (int day : {1, 10}) {
        setDay(role, day);
        stop();
        enterGame();
        seconds(5);
        EXPECT_EQ(isShown(activityPointsWindow), day == 1) << "day " << day;
    }
}

TEST_F(Days, AWindowStaysAtTheSelectedPageAtMidnight) {
    enterGrown(60);
    open(furnaceWindow);
    tap(furnaceShopTab);
    waitFor(furnaceShop);
    passDays(1);
    EXPECT_TRUE(isShown(furnaceShop));

    open("moneyactivity");
    tap(sixthActivity);
    waitFor(secretShop);
    passDays(1);
    EXPECT_TRUE(isShown(secretShop));
}

// The window of the heroes hides the buttons of the main screen.
TEST_F(Days, AWindowThatIsUpdatedAtMidnightStillHidesTheMainScreen) {
    demo::Role& role = enterGrown(60);
    role.get<demo::Tasks>().giveUp(firstTask);
    constexpr int32_t taskAfterHeroWindow = 100000012;
    role.get<demo::Tasks>().take(taskAfterHeroWindow);
    seconds(1);
    open("hero");
    waitFor(heroPage);
    seconds(1);
    EXPECT_FALSE(isShown(mainScreenPortrait));
    passDays(1);
    EXPECT_TRUE(isShown(heroPage));
    EXPECT_FALSE(isShown(mainScreenPortrait));
}

}  // namespace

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

// Another day, for who stays in the game and for who comes then.
struct Days : Play {
    // The windows that something calls the player to, and what is on his list of tasks.
    static std::vector<std::string> news() {
        std::vector<std::string> all;
        for (const PanelKey& panel : panels())
            if (RedDot::isOn(panel.key)) all.emplace_back(panel.key);
        for (const auto& [type, tasks] : session<TaskDataManager>().all())
            for (const TaskTrackItemVO& task : tasks)
                all.push_back(std::to_string(task.tID) + " " + std::to_string(task.tState) + " " +
                              std::to_string(task.value) + "/" + std::to_string(task.total));
        const auto& daily = session<TaskDataManager>().richangVo;
        all.push_back("rounds " + std::to_string(daily ? daily->havenum() : 0));
        return all;
    }
};

TEST_F(Days, WhoStaysHasTheSameNewsAsWhoComesThen) {
    demo::Role& role = enterGrown(60);
    for (int32_t dungeon : {20300, 20900}) role.get<demo::Dungeons>().of(dungeon).runs = 1;
    demo::did(role, demo::Deed::Killed, 500910001, 20);
    SendEvent(Events::send_hero_zhaohuan);
    role.get<demo::Bag>().give(1, 1000);
    open("richangrenwu");
    SendEvent(Events::s_buyRichangnum);
    seconds(1);
    UIopenManager::closeDialog("richangrenwu");
    passDays(1);
    seconds(5);
    auto stayed = news();
    stop();
    enterGame();
    seconds(8);
    EXPECT_EQ(stayed, news());
}

// On the next one he has all rounds again.
TEST_F(Days, ARoundIsBoughtForTheDayOnWhichHeWasAsked) {
    constexpr int32_t ingots = 1;
    enterGrown(60).get<demo::Bag>().give(ingots, 1000);
    open("richangrenwu");
    for (bool isAnotherDay : {true, false}) {
        int64_t before = count(ingots);
        tap("richangrenwu/btn_goumaicishu");
        waitFor("xinxitishi/but_1");
        isAnotherDay ? passDays(1) : tap("xinxitishi/but_1"), seconds(1);
        EXPECT_EQ(count(ingots) == before, isAnotherDay);
        EXPECT_FALSE(isShown("xinxitishi"));
    }
}

TEST_F(Days, AVisitorComesAndGoesAtMidnight) {
    constexpr int32_t village = 10100, boatman = 800500378;
    enterGrown(40).get<demo::Player>().travel(village, {14, 24});
    waitForScene(village);
    for (bool isThere : {true, false, true}) {
        EXPECT_EQ(session<ThingSprite>().getThing({AnKind::T_THING, boatman}) != nullptr, isThere);
        passDays(1);
    }
}

// On the first days a chest that he can open shows itself.
TEST_F(Days, TheServersDayIsKnownBeforeAnythingIsJudged) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Tasks>().giveUp(100000001);  // else he is greeted, and that takes the place of other windows
    demo::did(role, demo::Deed::Killed, 500910001, 20);
    for (int day : {1, 10}) {
        setDay(role, day);
        stop();
        enterGame();
        seconds(5);  // he has tapped his way in a moment ago
        EXPECT_EQ(isShown("huoyuedu"), day == 1) << "day " << day;
    }
}

TEST_F(Days, WhatIsShownAnewStaysAtThePageThatWasChosen) {
    enterGrown(60);
    open("ronglian");
    tap("ronglianlu/but_sc");
    waitFor("ronglianlu/ronglianlu_shangcheng");
    passDays(1);
    EXPECT_TRUE(isShown("ronglianlu/ronglianlu_shangcheng"));

    open("moneyactivity");
    tap("huodongchuangkou/btnbox/item5");
    waitFor("huodongchuangkou/shenmishangdian");
    passDays(1);
    EXPECT_TRUE(isShown("huodongchuangkou/shenmishangdian"));
}

// The window of heroes closes others of its own whenever it goes.
TEST_F(Days, AWindowThatIsShownAnewKeepsTheMainScreenAway) {
    demo::Role& role = enterGrown(60);
    role.get<demo::Tasks>().giveUp(100000001);
    role.get<demo::Tasks>().take(100000012);
    seconds(1);
    open("hero");
    waitFor("yingxiong1");
    seconds(1);
    EXPECT_FALSE(isShown("zuoshang"));
    passDays(1);
    EXPECT_TRUE(isShown("yingxiong1"));
    EXPECT_FALSE(isShown("zuoshang"));
}

}  // namespace

#include "Bag.h"
#include "base/lists.h"
#include "features/dungeons/team/events.h"
#include "features/guidepanels/host/events.h"
#include "features/guild/city/LongChengControl.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/Scenes.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "screens/TaskDataManager.h"
#include "Tasks.h"
#include "world/notices/messages.h"
#include "world/player/Player.h"

namespace {

// What stands at the left edge where there is something special to do.
struct Places : Play {
    demo::Role* role = nullptr;

    void goTo(int32_t scene, Cell cell) {
        if (!role) role = &enterGrown(40);
        role->get<demo::Player>().travel(scene, cell);
        waitForScene(scene);
        seconds(1);
    }
    void choose(const char* tab) {
        tap(std::string("renwuyindao_2/") + tab);
        seconds(.5);
    }
};

TEST_F(Places, TheIslandHasAGuideAndTasksOfItsOwn) {
    goTo(Map_BIRNAL, {28, 40});
    EXPECT_TRUE(isShown("renwuyindao_birnalboss"));
    picture("island_guide");
    SendEvent(Events::upnpchdview_visible, false);
    seconds(.6);
    EXPECT_FALSE(isShown("renwuyindao_birnalboss"));
    SendEvent(Events::upnpchdview_visible, true);
    seconds(.5);
    EXPECT_TRUE(isShown("renwuyindao_birnalboss")) << "also when a cart of his has arrived meanwhile";
    choose("btn_renwu1");
    EXPECT_FALSE(isShown("renwuyindao_birnalboss"));
    picture("island_tasks");
    SendEvent(Events::s_accpet, 500000211);
    until(
        "he has the task", [] { return session<TaskDataManager>().getTaskByID(500000211)->tState == 3; }, 3);
    seconds(.5);
    picture("island_task_taken");
    choose("btn_zudui2");
    picture("island_team");
    Hooks::checkNpc(800500833);
    seconds(1);
    tap("npc_bndmj/lab_3");
    while (role->record.lvl == 40) demo::gainExp(*role, 1000);
    seconds(.5);
    EXPECT_TRUE(isShown("npc_bndmj/img_3")) << "what he has chosen stays when his level rises";
    picture("island_chooser");
    tap("npc_bndmj/btn_xunlu");
    until(
        "he is on his way", [] { return avatar().isMoving(); }, 3);
    tap("renwuyindao_2/but_2");
    seconds(.6);
    picture("island_folded");
    tap("renwuyindao_2/but_1");
    seconds(.5);
    EXPECT_TRUE(isShown("renwuyindao_2/btn_renwu1"));
    Hooks::checkNpc(800500829);
    waitFor("npc_tongdi/btn_jinru");
    seconds(.5);
    picture("island_boatman");
    tap("npc_tongdi/btn_jinru");
    waitForScene(13510);
    goTo(MAP_CAMP, {20, 22});
    EXPECT_FALSE(isShown("renwuyindao_2"));
    EXPECT_TRUE(isShown("MobileTaskView/main"));
    picture("island_left");
}

// It was told before anybody opened the map.
TEST_F(Places, TheMapOfTheIslandShowsItsChest) {
    goTo(Map_BIRNAL, {23, 31});
    picture("island_chest");
    open("worldmap");
    EXPECT_TRUE(isShown("worldmap/baoxiang"));
    picture("island_chest_map");
    role->send(chestAppeared, 0, 0);
    seconds(.5);
    EXPECT_FALSE(isShown("worldmap/baoxiang"));
}

TEST_F(Places, TheCampHasRoomForWhatOneCarries) {
    goTo(MAP_CAMP, {26, 24});
    Hooks::checkNpc(800500323);
    waitFor("huishou");
    seconds(.5);
    picture("camp_recycling");
    Hooks::checkNpc(800500323);
    Hooks::checkNpc(800500314);
    waitFor("cangku");
    seconds(.5);
    picture("camp_warehouse");
}

TEST_F(Places, TheCityShowsItsGranaryAndItsWarWhatCounts) {
    goTo(MAP_LONGCHENG, {42, 28});
    session<LongChengControl>().s_fabu(1);
    until("the task is published", [] { return session<LongChengControl>().liangcang.fabuid == 1; });
    seconds(.5);
    picture("city_tasks");
    killAll(*role);
    until("it counts", [] { return session<LongChengControl>().liangcang.jishanum > 0; });
    seconds(.5);
    picture("city_granary");
    goTo(Map_LCZC, {28, 40});
    choose("btn_renwu1");
    picture("war_tasks");
    choose("btn_zudui2");
    EXPECT_TRUE(isShown("renwuyindao_gongxian")) << "there is no team to be looked at";
    goTo(MAP_PELMAR, {10, 22});
    picture("villa_tasks");
}

TEST_F(Places, ALandGreetsWhoComesForItsTask) {
    constexpr int32_t ruins = 10160, relief = 100000038;
    role = &enterGrown(60);
    role->get<demo::Tasks>().giveUp(100000001);
    role->get<demo::Tasks>().take(relief);
    goTo(ruins, {28, 39});
    waitFor("duibai");
    goTo(MAP_CAMP, {28, 39});
    EXPECT_FALSE(isShown("duibai")) << "they have stayed behind";
    goTo(ruins, {28, 39});
    waitFor("duibai/lab_tishi");
    seconds(.5);
    picture("greeting");
    std::string first = text("duibai/lab_duibai");
    tap("duibai/img_xia");
    EXPECT_NE(text("duibai/lab_duibai"), first);
    EXPECT_FALSE(avatar().isMoving());
    waitForEnd("duibai");
    waitFor("npc_renwu", 40);  // he goes on by himself, if need be after a while
}

TEST_F(Places, AGuardOfTheHallShowsTheBossesOfTheIsland) {
    goTo(MAP_STATION, {29, 24});
    Hooks::checkNpc(800500837);
    seconds(1);
    picture("entrance");
    tap("npc_tongdi/btn_jinru");
    waitFor("jizhanboss");
}

TEST_F(Places, TheDragonSleepsUntilTheTeamWakesIt) {
    constexpr int32_t lair = 25001;
    role = &enterGrown(40);
    role->get<demo::Bag>().give(1, 100);
    SendEvent(Events::teamfuben_baomingSingleGoto, 38001);
    waitForScene(lair);
    seconds(2);
    killAll(*role);
    seconds(1);
    EXPECT_FALSE(isShown("tuanduifuben_jiesuan")) << "it isn't over without the dragon";
    Hooks::checkNpc(800500836);
    seconds(1);
    picture("sleeping_dragon");
    tap("npc_tongdi/btn_jinru");
    confirm();
    const auto& things = role->get<demo::Player>().scene->things;
    until(
        "it is awake",
        [&] {
            return any(things, [](const auto& thing) {
                auto* monster = thing->template as<demo::Monster>();
                return monster && monster->hp > 0;
            });
        },
        5);
    seconds(1);
    picture("dragon_awake");
    killAll(*role);
    until(
        "he has picked up all sixty things", [&] { return isShown("tuanduifuben_jiesuan"); }, 45);
}

}  // namespace

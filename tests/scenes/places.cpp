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

// Some scenes have their own list at the left edge of the screen, instead of the list of tasks.
struct Places : Play {
    // Components of the windows that the tests use
    static constexpr auto mapWindow = "worldmap";
    static constexpr auto islandBossList = "renwuyindao_birnalboss";
    static constexpr auto sceneTasks = "renwuyindao_2";
    static constexpr auto foldTasksButton = "renwuyindao_2/but_2";
    static constexpr auto unfoldTasksButton = "renwuyindao_2/but_1";
    static constexpr auto islandTasksTab = "renwuyindao_2/btn_renwu1";
    static constexpr auto normalTasks = "MobileTaskView/main";
    static constexpr auto thirdMonster = "npc_bndmj/lab_3";
    static constexpr auto thirdMonsterMark = "npc_bndmj/img_3";
    static constexpr auto walkToMonsterButton = "npc_bndmj/btn_xunlu";
    static constexpr auto enterPlaceButton = "npc_tongdi/btn_jinru";
    static constexpr auto chestOnMap = "worldmap/baoxiang";
    static constexpr auto recyclingWindow = "huishou";
    static constexpr auto warehouseWindow = "cangku";
    static constexpr auto contributionsPage = "renwuyindao_gongxian";
    static constexpr auto dialogue = "duibai";
    static constexpr auto continueHint = "duibai/lab_tishi";
    static constexpr auto dialogueLabel = "duibai/lab_duibai";
    static constexpr auto nextLineButton = "duibai/img_xia";
    static constexpr auto taskWindow = "npc_renwu";
    static constexpr auto bossesWindow = "jizhanboss";
    static constexpr auto dungeonResults = "tuanduifuben_jiesuan";

    static constexpr auto tasksTab = "btn_renwu1", teamTab = "btn_zudui2";
    demo::Role* role = nullptr;

    void goTo(int32_t scene, Cell cell) {
        if (!role) role = &enterGrown(40);
        role->get<demo::Player>().travel(scene, cell);
        waitForScene(scene);
        seconds(1);
    }
    void chooseTab(const char* tab) {
        tap(std::string("renwuyindao_2/") + tab);
        seconds(.5);
    }
};

TEST_F(Places, TheIslandHasItsOwnListOfBossesAndTasks) {
    constexpr int32_t islandTask = 500000211, guide = 800500833, boatman = 800500829, mistyForest = 13510;
    goTo(Map_BIRNAL, {28, 40});
    EXPECT_TRUE(isShown(islandBossList));
    picture("island_guide");
    SendEvent(Events::upnpchdview_visible, false);  // hides the list at the edge of the screen
    seconds(.6);
    EXPECT_FALSE(isShown(islandBossList));
    SendEvent(Events::upnpchdview_visible, true);
    seconds(.5);
    EXPECT_TRUE(isShown(islandBossList));

    // The player takes a task of the island.
    chooseTab(tasksTab);
    EXPECT_FALSE(isShown(islandBossList));
    picture("island_tasks");
    SendEvent(Events::s_accpet, islandTask);  // takes this task
    until(
        "the player has the task",
        [] { return session<TaskDataManager>().getTaskByID(islandTask)->tState == TaskTrackItemVO::ACCEPTED; }, 3);
    seconds(.5);
    picture("island_task_taken");
    chooseTab(teamTab);
    picture("island_team");

    // The guide leads the player to the monster that he chooses. The choice stays when the player reaches the next
    // level.
    Hooks::checkNpc(guide);
    seconds(1);
    tap(thirdMonster);
    while (role->record.lvl == 40) demo::gainExp(*role, 1000);
    seconds(.5);
    EXPECT_TRUE(isShown(thirdMonsterMark));
    picture("island_chooser");
    tap(walkToMonsterButton);
    until(
        "the player walks to the monster", [] { return avatar().isMoving(); }, 3);

    // The list can be folded.
    tap(foldTasksButton);
    seconds(.6);
    picture("island_folded");
    tap(unfoldTasksButton);
    seconds(.5);
    EXPECT_TRUE(isShown(islandTasksTab));

    // A boatman takes the player to the forest. Outside the island the usual task list is shown.
    Hooks::checkNpc(boatman);
    waitFor(enterPlaceButton);
    seconds(.5);
    picture("island_boatman");
    tap(enterPlaceButton);
    waitForScene(mistyForest);
    goTo(MAP_CAMP, {20, 22});
    EXPECT_FALSE(isShown(sceneTasks));
    EXPECT_TRUE(isShown(normalTasks));
    picture("island_left");
}

// The server reports the cell of the chest when the player comes to the island. The map is opened later, and must still
// show the chest.
TEST_F(Places, TheMapOfTheIslandShowsTheChest) {
    goTo(Map_BIRNAL, {23, 31});
    picture("island_chest");
    open(mapWindow);
    EXPECT_TRUE(isShown(chestOnMap));
    picture("island_chest_map");
    role->send(chestAppeared, 0, 0);  // this cell means that there is no chest any more
    seconds(.5);
    EXPECT_FALSE(isShown(chestOnMap));
}

TEST_F(Places, TheCampHasARecyclerAndAWarehouse) {
    constexpr int32_t recycler = 800500323, storekeeper = 800500314;
    goTo(MAP_CAMP, {26, 24});
    Hooks::checkNpc(recycler);
    waitFor(recyclingWindow);
    seconds(.5);
    picture("camp_recycling");
    Hooks::checkNpc(recycler);  // a second tap on the recycler closes his window
    Hooks::checkNpc(storekeeper);
    waitFor(warehouseWindow);
    seconds(.5);
    picture("camp_warehouse");
}

TEST_F(Places, TheDragonCityShowsTheProgressOfItsTasks) {
    goTo(MAP_LONGCHENG, {42, 28});
    constexpr int32_t huntingTask = 1;
    session<LongChengControl>().s_fabu(huntingTask);  // opens this task for the players of the city
    until("the task is open", [] { return session<LongChengControl>().liangcang.fabuid == huntingTask; });
    seconds(.5);
    picture("city_tasks");
    killAll(*role);
    until("the killed monsters are counted", [] { return session<LongChengControl>().liangcang.jishanum > 0; });
    seconds(.5);
    picture("city_granary");

    // During the war the contributions are shown instead of the team.
    goTo(Map_LCZC, {28, 40});
    chooseTab(tasksTab);
    picture("war_tasks");
    chooseTab(teamTab);
    EXPECT_TRUE(isShown(contributionsPage));
    goTo(MAP_PELMAR, {10, 22});
    picture("villa_tasks");
}

TEST_F(Places, ADialogueBeginsWhenThePlayerComesToTheSceneOfHisTask) {
    constexpr int32_t ruins = 10160, firstTask = 100000001, ruinsTask = 100000038;
    role = &enterGrown(60);
    role->get<demo::Tasks>().giveUp(firstTask);
    role->get<demo::Tasks>().take(ruinsTask);
    goTo(ruins, {28, 39});
    waitFor(dialogue);
    goTo(MAP_CAMP, {28, 39});
    EXPECT_FALSE(isShown(dialogue)) << "the dialogue ends when the player leaves the scene";
    goTo(ruins, {28, 39});
    waitFor(continueHint);
    seconds(.5);
    picture("greeting");
    std::string first = text(dialogueLabel);
    tap(nextLineButton);
    EXPECT_NE(text(dialogueLabel), first);
    EXPECT_FALSE(avatar().isMoving());
    waitForEnd(dialogue);
    waitFor(taskWindow, 40);  // the client leads the player to the task's goal, if need be after a while
}

TEST_F(Places, AGuardOfTheStationShowsTheBossesOfTheIsland) {
    constexpr int32_t islandGuard = 800500837;
    goTo(MAP_STATION, {29, 24});
    Hooks::checkNpc(islandGuard);
    seconds(1);
    picture("entrance");
    tap(enterPlaceButton);
    waitFor(bossesWindow);
}

TEST_F(Places, TheDragonOfATeamsDungeonSleepsUntilThePlayerWakesIt) {
    constexpr int32_t lair = 25001, dungeon = 38001, dragonTamer = 800500836;
    role = &enterGrown(40);
    role->get<demo::Bag>().give(ingot, 100);
    SendEvent(Events::teamfuben_baomingSingleGoto, dungeon);  // enters the dungeon without a team
    waitForScene(lair);
    seconds(2);
    killAll(*role);
    seconds(1);
    EXPECT_FALSE(isShown(dungeonResults)) << "the dungeon isn't won before the dragon is dead";

    // The dragon tamer wakes the dragon for a price.
    Hooks::checkNpc(dragonTamer);
    seconds(1);
    picture("sleeping_dragon");
    tap(enterPlaceButton);
    confirm();
    const auto& things = role->get<demo::Player>().scene->things;
    until(
        "the dragon is awake",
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
        "the player has picked up the sixty items, and the result is shown", [&] { return isShown(dungeonResults); },
        45);
}

}  // namespace

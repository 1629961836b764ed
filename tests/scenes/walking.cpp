#include "Bag.h"
#include "combat/FightConfig.h"
#include "combat/HookDataControl.h"
#include "Deeds.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "log.h"
#include "login/events.h"
#include "Play.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "velm/StageObj.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/messages.h"

namespace {

// The player walks, flies, and is led by the client.
struct Walking : Play {
    // Components of the windows that the tests use
    static constexpr auto siegeKey = "sangshi";
    static constexpr auto dailyTaskWindow = "richangrenwu";
    static constexpr auto welcomeWindow = "huanying";
    static constexpr auto recyclingWindow = "huishou";
    static constexpr auto acceptDailyTaskButton = "npc_richang/but_queding";
    static constexpr auto siegeWindow = "kuafurongyao";
    static constexpr auto rentWeaponButton = "tehui_shenqizulin_list/but_gm";
    static constexpr auto autoWalkNotice = "zidongxunlu";
    static constexpr auto flyButton = "zidongxunlu/btn_feixie";
    static constexpr auto globeButton = "zhukong/qiugai";
    static constexpr auto globeMenu = "mobile_zhukong_btn";
    static constexpr auto accountPage = "denglu1";
    static constexpr auto loginButton = "denglu1/btn_denglu";

    static constexpr Cell wayToWood{64, 22}, wayToVillage{2, 20};  // the exits of the village and of the wood

    // Puts the player into this cell, and removes all monsters near it.
    void place(Cell cell) {
        auto& player = role().get<demo::Player>();
        for (auto* monster : player.scene->near<demo::Monster>(cell, 15)) player.scene->leave(*monster);
        player.scene->place(player, cell);
        until(
            "the client shows the player there", [&] { return avatar().pathPosition == cell; }, 1);
    }
};

TEST_F(Walking, ANewPlayerIsWelcomedAndLedToHisFirstTask) {
    start(Value::object({{"userid", "new"}}));
    waitFor(chooseCharacterWindow);
    tap(enterGameButton);
    waitFor(welcomeWindow);
    seconds(2.5);  // the loading screen covers the window at first
    picture("welcome");
    Cell from = avatar().pathPosition;
    until(
        "the client leads the player to his task", [&] { return avatar().pathPosition != from; }, 8);
    EXPECT_FALSE(isShown(welcomeWindow));
}

TEST_F(Walking, APlayerWhoIsMovedToAnotherSceneStopsWalking) {
    enterGame();
    demo::Player& player = role().get<demo::Player>();

    // While the player walks through the village, the server moves him to the camp. He stands still there.
    place({12, 20});
    avatar().playerGo(MapUtil::getRealPosition({20, 20}), false);
    seconds(.5);
    player.travel(MAP_CAMP, {29, 24});
    waitForScene(MAP_CAMP);
    for (int i = 0; i < 60; ++i, frames()) ASSERT_EQ(avatar().pathPosition, player.cell());

    // While the client leads the player to the wood, the server moves him to the camp.
    player.travel(MAP_VILLAGE, {40, 22});
    waitForScene(MAP_VILLAGE);
    walkTo(MAP_WOOD, Cell{20, 14});
    until(
        "the player walks", [] { return avatar().isMoving(); }, 3);
    player.travel(MAP_CAMP, {29, 24});
    waitForScene(MAP_CAMP);
    Cell there = player.cell();
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, there);

    // The client begins to lead the player through the camp, and the server moves him to the village at once.
    walkTo(MAP_CAMP, Cell{20, 22});
    seconds(.3);
    player.travel(MAP_VILLAGE, {40, 22});
    waitForScene(MAP_VILLAGE);
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, (Cell{40, 22}));
}

TEST_F(Walking, APlayerWhoHasReachedHisGoalIsntLedThereAgain) {
    constexpr int32_t recycler = 800500323;
    enterGame();
    role().get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    // The client leads the player to this place.
    SendEvent(Events::player_automove, *RouteTarget{.scene = MAP_CAMP, .thing = recycler}.route());
    waitFor(recyclingWindow);
    Hooks::checkNpc(recycler);  // a second tap on the recycler closes his window
    waitForEnd(recyclingWindow);
    place({34, 31});
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, (Cell{34, 31}));
    EXPECT_FALSE(isShown(recyclingWindow));
}

TEST_F(Walking, TheClientFightsAutomaticallyInATrainingGround) {
    constexpr int32_t trainingGround = 16101;
    demo::Role& role = enterGrown(30);
    role.get<demo::Player>().travel(trainingGround, {28, 38});
    waitForScene(trainingGround);
    until("the client fights for the player", [] { return isAutoFighting(); });
    stopAutoFight();
    game->window.happen({Input::Background});
    seconds(15);
    EXPECT_FALSE(isAutoFighting()) << "the client doesn't fight in the background";
    game->window.happen({Input::Foreground});
    until(
        "the client fights again because the player has done nothing for a while", [] { return isAutoFighting(); }, 30);
}

TEST_F(Walking, OnTheWayToAPersonTheClientDoesntFightForAnotherTask) {
    constexpr int32_t gorge = 10140, smith = 800500062;
    enterGrown(36);
    UIopenManager::Open({dailyTaskWindow});
    seconds(.5);
    tap(acceptDailyTaskButton);
    // The player has a daily task to fight in the gorge, but wants to talk to the smith there.
    auto daily = [] { return session<TaskDataManager>().getRichangVo()->autoRoute(); };
    until("the daily task is in the gorge", [&] { return daily()->sceneId == gorge; });
    UIopenManager::closeDialog(dailyTaskWindow);
    const AutoRouteVO goal = *RouteTarget{.scene = gorge, .thing = smith}.route();
    Prompts::Fly(goal);
    waitForScene(gorge);
    until(
        "the player has reached the smith", [&] { return MapUtil::canReach(avatar().pathPosition, *goal.cell, 2); },
        10);
    EXPECT_FALSE(isAutoFighting());
}

// In a fight the player's thumb may miss the button of a skill. Then he mustn't walk away.
TEST_F(Walking, ATapBetweenTheButtonsOfSkillsDoesntMoveThePlayer) {
    enterGame();
    place({40, 20});
    struct {
        double x, y;    // on the screen, in units of the layouts
        bool isGround;  // whether a tap there moves the player
    } places[] = {{1235, 550, false}, {1275, 500, false}, {1120, 690, false}, {1040, 420, true}};
    for (const auto& finger : places) {
        Cell before = avatar().pathPosition;
        DevicePoint at{finger.x * StageObj::scaleX, finger.y * StageObj::scaleY};
        touch(Input::Press, at);
        touch(Input::Release, at);
        seconds(1);
        EXPECT_EQ(avatar().pathPosition != before, finger.isGround) << finger.x << " " << finger.y;
    }
}

TEST_F(Walking, ThePlayerWalksToATappedCellAndTheServerKnowsEachStep) {
    enterGame();
    seconds(1);
    picture("walk_start");
    EXPECT_EQ(avatar().pathPosition, MapUtil::getPosition({avatar().x(), avatar().y()}));

    // A cell several steps away, where no monsters are
    auto& record = role().record;
    Cell from = avatar().pathPosition, to{from.x - 4, from.y + 1};
    tapMap(to);
    picture("walk_tapped");
    seconds(1);
    picture("walk_running");
    until(
        "the player has arrived", [&] { return !avatar().isMoving(); }, 5);
    EXPECT_EQ(avatar().pathPosition, to);
    EXPECT_EQ((Cell{record.px, record.py}), to) << "the server knows the player's cell";
}

TEST_F(Walking, AnExitLeadsIntoTheNextSceneAndBack) {
    enterGame();
    place({60, 22});

    // The server refuses the first attempt. The player taps the exit again, on which he stands.
    server->refused[goToScene] = -1;
    avatar().moveTo(wayToWood);
    seconds(3);
    server->refused.clear();
    seconds(1);
    EXPECT_EQ(MapUtil::here(), MAP_VILLAGE);
    avatar().playerGo(MapUtil::getRealPosition(wayToWood), false);
    waitForScene(MAP_WOOD);
    seconds(1);
    picture("walk_wood");
    EXPECT_EQ(myself().sceneId, MAP_WOOD);
    EXPECT_TRUE(session<MapData>().isWalkData(avatar().pathPosition));

    avatar().moveTo(wayToVillage);
    waitForScene(MAP_VILLAGE);
    seconds(1);
    picture("walk_back");
}

TEST_F(Walking, APlayerWhoFliesJustBeforeAnExitStillReachesHisGoal) {
    enterGrown(30);
    place({58, 22});
    server->line.delay = 2000;  // milliseconds until answers arrive
    // The client leads the player to this place.
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_WOOD, .thingId = skeleton, .cell = Cell{30, 12}});
    until("the player walks", [] { return avatar().isMoving(); });
    session<PlayerRoute>().exeFly();
    waitForScene(MAP_WOOD);
    seconds(4);  // by now the server has refused the exit, and the client knows the monsters
    EXPECT_TRUE(isAutoFighting());
    EXPECT_EQ(session<HookDataControl>().mountsCid, skeleton);
}

TEST_F(Walking, WindowsStayOpenWhenThePlayerComesIntoAnotherScene) {
    enterGrown(60).get<demo::Bag>().give(ingot, 10000);
    place({60, 22});
    open(siegeKey);
    avatar().moveTo(wayToWood);
    waitForScene(MAP_WOOD);
    seconds(1);
    EXPECT_TRUE(isShown(siegeWindow));

    // The question about a purchase stays, because the player has tapped a button for it.
    constexpr int32_t rentalActivity = 2022;
    openPage(rentalActivity, "tehui_shenqizulin");
    tap(rentWeaponButton);
    waitFor(messageWindow);
    avatar().moveTo(wayToVillage);
    waitForScene(MAP_VILLAGE);
    seconds(1);
    EXPECT_TRUE(isShown(messageWindow));

    // A question that the client has asked without a tap of the player closes. It may be about the old scene.
    MessageAlert("确定离开这里吗？");
    avatar().moveTo(wayToWood);
    waitForScene(MAP_WOOD);
    seconds(1);
    EXPECT_FALSE(isShown(messageWindow));
}

TEST_F(Walking, TheClientLeadsThePlayerThroughScenesOrLetsHimFly) {
    enterGame();
    place({58, 22});
    AutoRouteVO wood{.sceneId = MAP_WOOD, .cell = Cell{12, 20}};
    SendEvent(Events::player_automove, wood);  // the client leads the player to this place
    until(
        "a notice says that the client leads the player", [&] { return isShown(autoWalkNotice); }, 2);
    seconds(.5);
    picture("walk_auto");
    server->refused = {{flyToPlace, -2222}};
    tap(flyButton);
    waitForScene(MAP_WOOD);  // the flight was refused, so the player walks on
    server->refused.clear();
    until(
        "the player has reached the goal", [&] { return avatar().pathPosition == *wood.cell && !avatar().isMoving(); },
        8);
    EXPECT_FALSE(isShown(flyButton));

    // A scroll takes the player to another place, and he isn't led back.
    role().get<demo::Bag>().give(ItemConst::RandomCS_CID, 1);
    until("the player has a scroll", [] { return count(ItemConst::RandomCS_CID); });
    ItemDataManager::use(session<ItemDataManager>().getVoByCid(ItemConst::RandomCS_CID));
    until("the scroll has moved the player", [&] { return avatar().pathPosition != *wood.cell; });
    Cell there = avatar().pathPosition;
    seconds(1.5);
    EXPECT_EQ(avatar().pathPosition, there);

    // The client leads the player to a monster, and fights when it is in view.
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_WOOD, .thingId = goblin, .cell = Cell{16, 14}});
    until("the client fights", [] { return isAutoFighting(); });
    stopAutoFight();

    // The player flies to another scene.
    Prompts::Fly({.sceneId = MAP_VILLAGE, .cell = Cell{40, 22}});
    waitForScene(MAP_VILLAGE);
    EXPECT_EQ(avatar().pathPosition, (Cell{40, 22}));

    // The wilds cost a ticket. A player who is there already can fly inside without another one.
    constexpr int32_t wilds = 14301;
    while (role().record.lvl < 15) demo::gainExp(role(), 1000);
    role().get<demo::Player>().travel(wilds, {10, 10});
    waitForScene(wilds);
    Prompts::Fly({.sceneId = wilds, .cell = Cell{13, 14}});
    until("the player has flown", [] { return avatar().pathPosition == (Cell{13, 14}); });
}

TEST_F(Walking, ALedPlayerGoesOnAfterAPushAndStopsAtAnExitThatHeCantUse) {
    constexpr int32_t pushed = 3;                   // for valuesChanged: the player was pushed into another cell
    constexpr int32_t cave = 10120, plain = 10130;  // players need level 20 for the plain
    enterGame();
    demo::Player& player = role().get<demo::Player>();
    place({40, 22});
    walkTo(MAP_VILLAGE, Cell{50, 22});
    until("the player has walked two cells", [] { return avatar().pathPosition.x > 42; });
    player.px = 41;
    player.py = 21;
    constexpr int32_t notByCharge = 0, unused = 0, direction = 1, delay = 1, noSkill = 0;
    role().send(valuesChanged, player.id, pushed, notByCharge, unused, direction, 41, 21, delay, noSkill);
    until("the player has reached his goal", [] { return avatar().pathPosition == (Cell{50, 22}); });

    // The player is led to the plain, for which his level is too low.
    player.travel(cave, {36, 14});
    waitForScene(cave);
    AutoRouteVO toPlain{.sceneId = plain, .cell = Cell{10, 10}};
    SendEvent(Events::player_automove, toPlain);  // the client leads the player to this place
    until("the player stands in the exit", [&] { return avatar().pathPosition == *MapUtil::getExitPoint(plain); });
    until(
        "the client doesn't lead the player any more", [] { return !isOnHisWay(); }, 2);
    while (role().record.lvl < 25) demo::gainExp(role(), 1000);
    seconds(1);
    SendEvent(Events::player_automove, toPlain);
    waitForScene(plain);
}

TEST_F(Walking, ASecondTapOnTheGroundStopsTheClientFromLeadingThePlayer) {
    enterGame();
    place({54, 22});
    walkTo(MAP_WOOD, Cell{12, 20});
    auto isLed = [this] { return isShown(flyButton); };
    until("the client leads the player", isLed, 2);
    MapPoint ground = MapUtil::getRealPosition({50, 22});
    avatar().playerGo(ground, false);
    EXPECT_TRUE(isLed()) << "the first tap only shows a message";
    avatar().playerGo(ground, false);
    EXPECT_FALSE(isLed());
    avatar().moveTo(wayToWood);
    waitForScene(MAP_WOOD);
    Cell entrance = avatar().pathPosition;
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, entrance) << "the client doesn't lead the player on from there";
}

TEST_F(Walking, AHeldKeyMovesThePlayerWithoutStops) {
    enterGame();
    place({40, 22});

    // The player has selected a person, and the menu for the globe is open.
    constexpr int64_t ranger = 800500005;
    session<FightConfig>().selectID(ranger);
    ASSERT_EQ(session<FightConfig>().selectID(), ranger);
    tap(globeButton);
    Input key{Input::KeyDown};
    key.key = Key{'D'};
    game->window.happen(key);
    int framesWithoutMoving = 0;
    double before = avatar().x();
    frames(3);
    until(
        "the player has walked four cells",
        [&] {
            if (avatar().x() == before) ++framesWithoutMoving;
            before = avatar().x();
            return avatar().pathPosition.x >= 44;
        },
        5);
    EXPECT_EQ(framesWithoutMoving, 0);
    EXPECT_FALSE(session<FightConfig>().selectID()) << "the player would attack the person";
    EXPECT_FALSE(isShown(globeMenu)) << "the menu would cover the buttons of the skills";
    key.kind = Input::KeyUp;
    game->window.happen(key);
    seconds(.5);
    EXPECT_FALSE(avatar().isMoving());
    EXPECT_LE(avatar().pathPosition.x, 45);

    // The key also leads through an exit, as a tap does.
    place({60, 22});
    key.kind = Input::KeyDown;
    game->window.happen(key);
    waitForScene(MAP_WOOD);
    key.kind = Input::KeyUp;
    game->window.happen(key);
}

TEST_F(Walking, AKeyOpensAWindowUnlessAQuestionIsShown) {
    enterGame();
    constexpr Key bag{'B'};
    press(bag);
    waitFor(bagWindow);
    press(Key::Escape);
    waitForEnd(bagWindow);
    seconds(1);
    MessageAlert("确定吗？");
    seconds(.5);
    press(bag);
    seconds(1);
    EXPECT_FALSE(isShown(bagWindow));
}

TEST_F(Walking, TheVirtualJoystickMovesThePlayer) {
    enterGame("test1", Value::object({{"phone", 1}}));
    place({30, 21});
    tap(globeButton);
    EXPECT_TRUE(isShown(globeMenu));
    touch(Input::Press, {200, 600});
    touch(Input::Move, {200, 540});
    seconds(1);
    EXPECT_FALSE(isShown(globeMenu)) << "the menu would cover the buttons of the skills";
    picture("walk_stick");
    touch(Input::Release, {200, 540});
    seconds(.5);
    EXPECT_EQ(avatar().pathPosition.x, 30);
    EXPECT_LT(avatar().pathPosition.y, 20);
    EXPECT_FALSE(avatar().isMoving());

    // While a window is open, the joystick is hidden and can't be used. A touch beside the window only closes it.
    touch(Input::Press, {200, 600});
    touch(Input::Move, {260, 600});
    until(
        "the player walks", [] { return avatar().isMoving(); }, 1);
    open(bagWindow);
    Cell there = avatar().pathPosition;
    seconds(1);
    touch(Input::Release, {260, 600});
    touch(Input::Press, {20, 600});
    touch(Input::Move, {80, 600});
    seconds(1);
    touch(Input::Release, {80, 600});
    EXPECT_FALSE(isShown(bagWindow));
    EXPECT_EQ(avatar().pathPosition, there);
    open(bagWindow);
    seconds(1);
    touch(Input::Press, {100, 200});  // beside the window, but not in the joystick's place
    touch(Input::Release, {100, 200});
    seconds(1);
    EXPECT_FALSE(isShown(bagWindow));
    EXPECT_EQ(avatar().pathPosition, there);
}

TEST_F(Walking, AfterALostConnectionThePlayerStandsInTheSameCell) {
    enterGame();
    place({24, 20});
    server->drop(demo::Door::Gate);
    expectLog("closed by the other side");
    waitForLostConnection(5);
    waitForReturn();
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, (Cell{24, 20}));
    avatar().moveTo({28, 20});
    until(
        "the player has arrived", [&] { return !avatar().isMoving(); }, 5);
    EXPECT_EQ(role().record.px, 28);
    picture("walk_again");
}

TEST_F(Walking, ARefusedStepDoesntMoveThePlayerToAnotherScene) {
    enterGame();
    place({24, 20});
    int32_t here = MapUtil::here();
    server->refused[goStep] = -1;
    avatar().moveTo({26, 20});
    seconds(2);
    EXPECT_EQ(MapUtil::here(), here);
}

TEST_F(Walking, APlayerInASceneWithoutAMapCanReturnToTheLogin) {
    enterGame();
    SendEvent(Events::restGame);  // logs out
    waitFor(accountPage);
    seconds(1);
    constexpr int32_t unknownScene = 99;
    server->accounts["test1"].roles[0]->record.sceneId = unknownScene;
    tap(loginButton);
    waitFor(chooseCharacterWindow);
    expectLog("mmpdata");  // the file of the map
    tap(enterGameButton);
    waitFor(messageWindow);
    seconds(1.5);
    picture("walk_nowhere");
    tap(yesButton);
    waitFor(accountPage);
}

TEST_F(Walking, ObjectsAndTexturesOfTheGameAreFreedWhenItEnds) {
    enterGame();
    int living = 0;
    size_t textures = 0;
    for (int i = 0; i < 4; ++i) {
        avatar().moveTo({26, 22});
        seconds(2);
        SendEvent(Events::restGame);  // logs out
        waitFor(accountPage);
        NewSoundControl::getInstance().closeAll();  // frees sounds that are kept until the next scene
        seconds(1);
        if (i < 2) {  // the first rounds load what is kept
            living = Owner::living;
            textures = game->engine.instance.textures.size();
        }
        EXPECT_EQ(Owner::living, living);
        EXPECT_EQ(game->engine.instance.textures.size(), textures);
        tap(loginButton);
        waitFor(chooseCharacterWindow);
        tap(enterGameButton);
        waitForScene(MAP_VILLAGE);
    }
}

}  // namespace

#include "Bag.h"
#include "combat/FightConfig.h"
#include "combat/HookDataControl.h"
#include "config/ServerConfig.h"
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

struct Walking : Play {
    void place(Cell cell) {
        auto& player = role().get<demo::Player>();
        for (auto* monster : player.scene->near<demo::Monster>(cell, 15))
            player.scene->leave(*monster);  // out of the way
        player.scene->place(player, cell);
        until(
            "he stands there", [&] { return avatar().pathPosition == cell; }, 1);
    }
};

TEST_F(Walking, ANewcomerIsGreetedAndSetsOut) {
    start(Value::object({{"userid", "new"}}));
    waitFor("chuangjue");
    tap("chuangjue/btn_jr");
    waitFor("huanying");
    seconds(2.5);  // the picture of the loading lies above it at first
    picture("welcome");
    Cell from = avatar().pathPosition;
    until(
        "he sets out by himself", [&] { return avatar().pathPosition != from; }, 8);
    EXPECT_FALSE(isShown("huanying"));
}

TEST_F(Walking, WhoIsTakenElsewhereDoesntRunOnThere) {
    enterGame();
    demo::Player& player = role().get<demo::Player>();
    place({12, 20});
    avatar().playerGo(MapUtil::getRealPosition({20, 20}), false);
    seconds(.5);
    player.travel(MAP_CAMP, {29, 24});
    waitForScene(MAP_CAMP);
    for (int i = 0; i < 60; ++i, frames()) ASSERT_EQ(avatar().pathPosition, player.cell());

    // Nor when he was being led through several scenes.
    player.travel(MAP_VILLAGE, {40, 22});
    waitForScene(MAP_VILLAGE);
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_WOOD, .cell = Cell{20, 14}});
    until(
        "he sets out", [] { return avatar().isMoving(); }, 3);
    player.travel(MAP_CAMP, {29, 24});
    waitForScene(MAP_CAMP);
    Cell there = player.cell();
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, there);

    // Nor when he had been sent somewhere a moment ago.
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_CAMP, .cell = Cell{20, 22}});
    seconds(.3);
    player.travel(MAP_VILLAGE, {40, 22});
    waitForScene(MAP_VILLAGE);
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, (Cell{40, 22}));
}

TEST_F(Walking, WhoHasArrivedIsntLedThereAgain) {
    constexpr int32_t recycler = 800500323;
    enterGame();
    role().get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    SendEvent(Events::player_automove, *RouteTarget{.scene = MAP_CAMP, .thing = recycler}.route());
    waitFor("huishou");
    Hooks::checkNpc(recycler);  // closes it again
    waitForEnd("huishou");
    place({34, 31});
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, (Cell{34, 31}));
    EXPECT_FALSE(isShown("huishou"));
}

TEST_F(Walking, WhoComesToTrainFightsByHimself) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Player>().travel(16101, {28, 38});
    waitForScene(16101);
    until("he fights", [] { return fight().isHook(); });
    fight().stophook();
    game->window.happen({Input::Background});
    seconds(15);
    EXPECT_FALSE(fight().isHook()) << "nobody looks";
    game->window.happen({Input::Foreground});
    until(
        "he has stood about for long", [] { return fight().isHook(); }, 30);
}

TEST_F(Walking, ToSomebodyHePassesWhatElseThereIsToFight) {
    constexpr int32_t gorge = 10140, smith = 800500062;
    enterGrown(36);
    UIopenManager::Open({"richangrenwu"});
    seconds(.5);
    tap("npc_richang/but_queding");
    auto daily = [] { return session<TaskDataManager>().getRichangVo()->autoRoute(); };
    until("his daily task is there", [&] { return daily()->sceneId == gorge; });
    UIopenManager::closeDialog("richangrenwu");
    const AutoRouteVO there = *RouteTarget{.scene = gorge, .thing = smith}.route();
    Prompts::Fly(there);
    waitForScene(gorge);
    until(
        "he is there", [&] { return MapUtil::canReach(avatar().pathPosition, *there.cell, 2); }, 10);
    EXPECT_FALSE(fight().isHook());
}

// A thumb in the middle of a fight.
TEST_F(Walking, WhoMissesASkillStaysWhereHeIs) {
    enterGame();
    place({40, 20});
    struct {
        double x, y;
        bool isGround;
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

TEST_F(Walking, APlayerWalksAboutAndTheCameraFollows) {
    enterGame();
    seconds(1);
    picture("walk_start");
    EXPECT_EQ(avatar().pathPosition, MapUtil::getPosition({avatar().x(), avatar().y()}));

    // Several steps from one tap, away from where monsters live.
    auto& record = role().record;
    Cell from = avatar().pathPosition, to{from.x - 4, from.y + 1};
    tapMap(to);
    picture("walk_tapped");
    seconds(1);
    picture("walk_running");
    until(
        "he has arrived", [&] { return !avatar().isMoving(); }, 5);
    EXPECT_EQ(avatar().pathPosition, to);
    EXPECT_EQ((Cell{record.px, record.py}), to) << "the server knows of each step";
}

TEST_F(Walking, AWayOutLeadsIntoTheNextSceneAndBack) {
    enterGame();
    place({60, 22});
    server->refused[goToScene] = -1;
    avatar().moveTo({64, 22});
    seconds(3);
    server->refused.clear();
    seconds(1);
    EXPECT_EQ(MapUtil::here(), MAP_VILLAGE);
    avatar().playerGo(MapUtil::getRealPosition({64, 22}), false);  // where he stands
    waitForScene(MAP_WOOD);
    seconds(1);
    picture("walk_wood");
    EXPECT_EQ(myself().sceneId, MAP_WOOD);
    EXPECT_TRUE(session<MapData>().isWalkData(avatar().pathPosition));

    avatar().moveTo({2, 20});
    waitForScene(MAP_VILLAGE);
    seconds(1);
    picture("walk_back");
}

TEST_F(Walking, WhoFliesOffRightBeforeAWayOutStillGetsWhatHeWanted) {
    constexpr int32_t skeleton = 500910002;
    enterGrown(30);
    place({58, 22});
    server->line.delay = 2000;
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_WOOD, .thingId = skeleton, .cell = Cell{30, 12}});
    until("he is on his way", [] { return avatar().isMoving(); });
    session<PlayerRoute>().exeFly();
    waitForScene(MAP_WOOD);
    seconds(4);  // by then he has been refused the way out, and knows who is there
    EXPECT_TRUE(fight().isHook());
    EXPECT_EQ(session<HookDataControl>().mountsCid, skeleton);
}

// A question that nobody has tapped for is about the place.
TEST_F(Walking, WhoReadsOnHisWayGoesOnReading) {
    enterGrown(60).get<demo::Bag>().give(1, 10000);
    place({60, 22});
    open("sangshi");
    avatar().moveTo({64, 22});
    waitForScene(MAP_WOOD);
    seconds(1);
    EXPECT_TRUE(isShown("kuafurongyao"));

    openPage(2022, "tehui_shenqizulin");
    tap("tehui_shenqizulin_list/but_gm");
    waitFor("xinxitishi");
    avatar().moveTo({2, 20});
    waitForScene(MAP_VILLAGE);
    seconds(1);
    EXPECT_TRUE(isShown("xinxitishi"));
    MessageAlert("确定离开这里吗？");
    avatar().moveTo({64, 22});
    waitForScene(MAP_WOOD);
    seconds(1);
    EXPECT_FALSE(isShown("xinxitishi"));
}

TEST_F(Walking, HeFindsHisWayThroughOtherScenesOrFliesThere) {
    enterGame();
    place({58, 22});
    AutoRouteVO wood{.sceneId = MAP_WOOD, .cell = Cell{12, 20}};
    SendEvent(Events::player_automove, wood);
    until(
        "one sees that he walks by himself", [&] { return isShown("zidongxunlu"); }, 2);
    seconds(.5);
    picture("walk_auto");
    server->refused = {{flyToPlace, -2222}};
    tap("zidongxunlu/btn_feixie");
    waitForScene(MAP_WOOD);  // he walks on
    server->refused.clear();
    until(
        "he is there", [&] { return avatar().pathPosition == *wood.cell && !avatar().isMoving(); }, 8);
    EXPECT_FALSE(isShown("zidongxunlu/btn_feixie"));

    // Who reads a scroll there stays where it takes him.
    role().get<demo::Bag>().give(ItemConst::RandomCS_CID, 1);
    until("he has one", [] { return count(ItemConst::RandomCS_CID); });
    ItemDataManager::use(session<ItemDataManager>().getVoByCid(ItemConst::RandomCS_CID));
    until("it has taken him away", [&] { return avatar().pathPosition != *wood.cell; });
    Cell there = avatar().pathPosition;
    seconds(1.5);
    EXPECT_EQ(avatar().pathPosition, there);

    // A monster that is wanted is fought as soon as it can be seen.
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_WOOD, .thingId = 500910001, .cell = Cell{16, 14}});
    until("he fights", [] { return fight().isHook(); });
    fight().stophook();

    Prompts::Fly({.sceneId = MAP_VILLAGE, .cell = Cell{40, 22}});
    waitForScene(MAP_VILLAGE);
    EXPECT_EQ(avatar().pathPosition, (Cell{40, 22}));

    // A ticket opens the wilds, and who is there needs no other one.
    constexpr int32_t wilds = 14301;
    while (role().record.lvl < 15) demo::gainExp(role(), 1000);
    role().get<demo::Player>().travel(wilds, {10, 10});
    waitForScene(wilds);
    Prompts::Fly({.sceneId = wilds, .cell = Cell{13, 14}});
    until("he has flown", [] { return avatar().pathPosition == (Cell{13, 14}); });
}

TEST_F(Walking, WhoIsLedGoesOnBehindAPushAndStopsWhereNoWayLeadsOn) {
    constexpr int32_t pushed = 3, cave = 10120, behindIt = 10130;  // a push valuesChanged; he must have level 20 there
    enterGame();
    demo::Player& player = role().get<demo::Player>();
    place({40, 22});
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_VILLAGE, .cell = Cell{50, 22}});
    until("he is on his way", [] { return avatar().pathPosition.x > 42; });
    player.px = 41;
    player.py = 21;
    role().send(valuesChanged, player.id, pushed, 0, 0, 1, 41, 21, 1, 0);
    until("he is there all the same", [] { return avatar().pathPosition == (Cell{50, 22}); });

    player.travel(cave, {36, 14});
    waitForScene(cave);
    AutoRouteVO further{.sceneId = behindIt, .cell = Cell{10, 10}};
    SendEvent(Events::player_automove, further);
    until("he stands in the way out", [&] { return avatar().pathPosition == *MapUtil::getExitPoint(behindIt); });
    until(
        "he isn't on his way any more", [] { return !isOnHisWay(); }, 2);
    while (role().record.lvl < 25) demo::gainExp(role(), 1000);
    seconds(1);
    SendEvent(Events::player_automove, further);
    waitForScene(behindIt);
}

TEST_F(Walking, ASecondTapOnTheGroundEndsHisWay) {
    enterGame();
    place({54, 22});
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_WOOD, .cell = Cell{12, 20}});
    auto walks = [this] { return isShown("zidongxunlu/btn_feixie"); };
    until("he walks by himself", walks, 2);
    MapPoint ground = MapUtil::getRealPosition({50, 22});
    avatar().playerGo(ground, false);
    EXPECT_TRUE(walks()) << "he is only asked";
    avatar().playerGo(ground, false);
    EXPECT_FALSE(walks());
    avatar().moveTo({64, 22});
    waitForScene(MAP_WOOD);
    Cell entrance = avatar().pathPosition;
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, entrance) << "he isn't led on from there";
}

TEST_F(Walking, KeysWalkWithoutARest) {
    enterGame();
    place({40, 22});
    constexpr int64_t ranger = 800500005;
    session<FightConfig>().selectID(ranger);
    ASSERT_EQ(session<FightConfig>().selectID(), ranger);
    tap("zhukong/qiugai");
    Input key{Input::KeyDown};
    key.key = Key{'D'};
    game->window.happen(key);
    int stops = 0;
    double before = avatar().x();
    frames(3);
    until(
        "he is four cells on",
        [&] {
            if (avatar().x() == before) ++stops;
            before = avatar().x();
            return avatar().pathPosition.x >= 44;
        },
        5);
    EXPECT_EQ(stops, 0);
    EXPECT_FALSE(session<FightConfig>().selectID()) << "he would strike at whom he has only talked to";
    EXPECT_FALSE(isShown("mobile_zhukong_btn")) << "the menu would hide his skills";
    key.kind = Input::KeyUp;
    game->window.happen(key);
    seconds(.5);
    EXPECT_FALSE(avatar().isMoving());
    EXPECT_LE(avatar().pathPosition.x, 45);

    // As far as the way out, as with a tap.
    place({60, 22});
    key.kind = Input::KeyDown;
    game->window.happen(key);
    waitForScene(MAP_WOOD);
    key.kind = Input::KeyUp;
    game->window.happen(key);
}

TEST_F(Walking, AKeyIsATapOnItsButton) {
    enterGame();
    constexpr Key bag{'B'};
    press(bag);
    waitFor("beibao");
    press(Key::Escape);
    waitForEnd("beibao");
    seconds(1);
    MessageAlert("确定吗？");
    seconds(.5);
    press(bag);
    seconds(1);
    EXPECT_FALSE(isShown("beibao")) << "under a question nothing can be tapped";
}

TEST_F(Walking, AThumbOnTheStickWalks) {
    enterGame("test1", Value::object({{"phone", 1}}));
    place({30, 21});
    tap("zhukong/qiugai");
    EXPECT_TRUE(isShown("mobile_zhukong_btn"));
    touch(Input::Press, {200, 600});
    touch(Input::Move, {200, 540});
    seconds(1);
    EXPECT_FALSE(isShown("mobile_zhukong_btn")) << "the menu would hide his skills";
    picture("walk_stick");
    touch(Input::Release, {200, 540});
    seconds(.5);
    EXPECT_EQ(avatar().pathPosition.x, 30);
    EXPECT_LT(avatar().pathPosition.y, 20);
    EXPECT_FALSE(avatar().isMoving());

    // Nobody walks with a stick that he doesn't see.
    touch(Input::Press, {200, 600});
    touch(Input::Move, {260, 600});
    until(
        "he walks", [] { return avatar().isMoving(); }, 1);
    open("beibao");
    Cell there = avatar().pathPosition;
    seconds(1);
    touch(Input::Release, {260, 600});
    touch(Input::Press, {20, 600});  // beside the window: that closes it, and nothing else
    touch(Input::Move, {80, 600});
    seconds(1);
    touch(Input::Release, {80, 600});
    EXPECT_FALSE(isShown("beibao"));
    EXPECT_EQ(avatar().pathPosition, there);
    open("beibao");
    seconds(1);
    touch(Input::Press, {100, 200});  // as well where no stick is
    touch(Input::Release, {100, 200});
    seconds(1);
    EXPECT_FALSE(isShown("beibao"));
    EXPECT_EQ(avatar().pathPosition, there);
}

TEST_F(Walking, ALostLinkIsMendedWhereThePlayerStands) {
    enterGame();
    place({24, 20});
    server->drop(demo::Door::Gate);
    expectLog("closed by the other side");
    until(
        "he has noticed", [&] { return ServerConfig::serverErr; }, 5);
    until("he is back", [&] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, (Cell{24, 20}));
    avatar().moveTo({28, 20});
    until(
        "he has arrived", [&] { return !avatar().isMoving(); }, 5);
    EXPECT_EQ(role().record.px, 28);
    picture("walk_again");
}

TEST_F(Walking, ARefusedStepThatNamesNoPlaceSendsHimNowhere) {
    enterGame();
    place({24, 20});
    int32_t here = MapUtil::here();
    server->refused[goStep] = -1;
    avatar().moveTo({26, 20});
    seconds(2);
    EXPECT_EQ(MapUtil::here(), here);
}

TEST_F(Walking, ASceneWithoutAMapLeavesAWayOut) {
    enterGame();
    SendEvent(Events::restGame);
    waitFor("denglu1");
    seconds(1);
    server->accounts["test1"].roles[0]->record.sceneId = 99;
    tap("denglu1/btn_denglu");
    waitFor("chuangjue");
    expectLog("mmpdata");
    tap("chuangjue/btn_jr");
    waitFor("xinxitishi");
    seconds(1.5);
    picture("walk_nowhere");
    tap("xinxitishi/but_1");
    waitFor("denglu1");
}

TEST_F(Walking, NothingOfASessionIsLeftWhenItEnds) {
    enterGame();
    int living = 0;
    size_t textures = 0;
    for (int i = 0; i < 4; ++i) {
        avatar().moveTo({26, 22});
        seconds(2);
        SendEvent(Events::restGame);
        waitFor("denglu1");
        NewSoundControl::getInstance().closeAll();  // which sounds are kept until the next scene differs
        seconds(1);
        if (i < 2) {
            living = Owner::living;
            textures = game->engine.instance.textures.size();
        }
        EXPECT_EQ(Owner::living, living);
        EXPECT_EQ(game->engine.instance.textures.size(), textures);
        tap("denglu1/btn_denglu");
        waitFor("chuangjue");
        tap("chuangjue/btn_jr");
        waitForScene(MAP_VILLAGE);
    }
}

}  // namespace

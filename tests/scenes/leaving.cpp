#include "Bag.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/season/messages.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/team/events.h"
#include "Fighter.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "log.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "script/session.h"
#include "velm/Asker.h"
#include "velm/DialogManager.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/Player.h"
#include "world/replication/FlyControl.h"

namespace {

// Some scenes. The player loses something when he leaves the first floor of the temple, the wilds or the dungeon.
constexpr int32_t temple = 10901, templeBelow = 10902, wilds = 14301, dungeon = 20301, tomb = 11800;
constexpr Cell insideTemple{25, 29}, insideCamp{20, 22};

// A player with scrolls for travelling leaves a scene in different ways.
struct Leaving : Play {
    // Components of the windows that the tests use
    static constexpr auto questionLabel = "xinxitishi/zt1";
    static constexpr auto leaveDungeonButton = "renwuyindao_fuben/but_tuichu";
    static constexpr auto leaveTempleButton = "renwuyindao_ludrashendian/but_tuichu";
    static constexpr auto nextFloorButton = "renwuyindao_ludrashendian/but_tuichu1";

    demo::Role* role = nullptr;

    void begin() {
        role = &enterGrown(71);
        role->get<demo::Bag>().give(ItemConst::CHUANSONG_CID, 9);
        until("the player has scrolls", [] { return heldOf(ItemConst::CHUANSONG_CID) > 5; });
        seconds(2);
        DialogManager::current().closeAll();
    }
    void goTo(int32_t scene, Cell cell) {
        if (scene == dungeon) askForDungeon(scene - 1);
        else ASSERT_TRUE(take(*role, scene, cell));
        waitForScene(scene);
        seconds(1);
    }
};

template <class Command, class... T> void send(const Command& command, T... body) {
    ConnectionManager::getConnection().Send(command, body...);
}

// The ways in which a player can get from a scene into another one, other than on foot.
struct Way {
    const char* name;
    void (*take)();
};
constexpr Way ways[] = {
    {"a flight",
     [] {
         session<FlyControl>().Fly({.sceneId = MAP_VILLAGE, .cell = Cell{20, 20}});
     }},
    {"a station", [] { session<FlyControl>().sendCs(102); }},
    {"a scroll", [] { Hooks::usePros(session<ItemDataManager>().getVoByCid(ItemConst::CHUANSONG_CID)); }},
    {"another dungeon", [] { SendEvent(Events::s_jinrufuben, 20100); }},
    {"a team's dungeon", [] { SendEvent(Events::teamfuben_baomingSingleGoto, int32_t{MAP_TEAMS}); }},
    {"a tower", [] { SendEvent(Events::s_tongtianjoin, 1); }},
    {"a battle", [] { SendEvent(Events::zhenying_join, int32_t{MAP_SHIJIEBOSS}); }},
    {"a siege", [] { send(Events::MobileKuaFuIntoBattleground, int32_t{Map_SangShi}); }},
    {"the season's camp", [] { send(enterSeasonCamp); }},
};

TEST_F(Leaving, EveryWayOutAsksFirstWhereThePlayerWouldLoseSomething) {
    begin();
    constexpr struct {
        int32_t scene;
        Cell cell;
        const char *loses,
            *exitButton;  // what the question says that the player loses; null if the scene has no button
    } places[] = {{temple, insideTemple, "神殿信物", leaveTempleButton},
                  {dungeon, {}, "奖励", leaveDungeonButton},
                  {wilds, {28, 36}, "蛮荒卷轴", nullptr}};
    for (const auto& place : places) {
        goTo(place.scene, place.cell);
        // The player says no to the question of each way, and stays.
        for (const Way& way : ways) {
            way.take();
            until(
                way.name + std::string(" asks"), [&] { return isShown(noButton); }, 1);
            EXPECT_NE(text(questionLabel).find(place.loses), std::string::npos) << way.name;
            seconds(.5);
            tap(noButton);
            seconds(.5);
            ASSERT_EQ(MapUtil::here(), place.scene) << way.name;
        }
        // The player says yes after a tap on the exit button.
        if (!place.exitButton) continue;
        tap(place.exitButton);
        picture("leaving_" + std::to_string(place.scene));
        confirm();
        until("the player has left the scene", [&] { return MapUtil::here() != place.scene; });
    }
    constexpr Cell exitOfWilds{28, 43};
    avatar().moveTo(exitOfWilds);
    waitFor(noButton);
}

TEST_F(Leaving, ThePlayerStopsWalkingWhileHeIsAskedWhetherHeLeaves) {
    begin();
    goTo(temple, insideTemple);
    tap(nextFloorButton);
    until("the player walks to the next floor", [] { return avatar().isMoving(); });
    tap(leaveTempleButton);
    waitFor(noButton);
    seconds(1);
    EXPECT_FALSE(avatar().isMoving()) << "the player would reach the next floor, and the question would be closed";

    // The player doesn't go on either when the connection was lost and is restored.
    Cell at = avatar().pathPosition;
    expectLog(connectionError);
    role->gate->drop();
    seconds(5);
    EXPECT_EQ(avatar().pathPosition, at);
    EXPECT_TRUE(isShown(noButton));
}

TEST_F(Leaving, NoQuestionIsAskedWhereThePlayerLosesNothing) {
    begin();
    goTo(temple, insideTemple);
    tap(nextFloorButton);
    waitForScene(templeBelow);

    // By a flight from the tomb to the village.
    goTo(tomb, {8, 20});
    ways[0].take();
    waitForScene(MAP_VILLAGE);
    seconds(1);

    // From the village into a dungeon, and by a station out of it after the player has failed there.
    constexpr int32_t otherDungeon = 20101;
    ways[3].take();
    waitForScene(otherDungeon);
    role->send(dungeonFailed);
    seconds(1);
    ways[1].take();
    waitForScene(MAP_CAMP);
}

// The price stands beside the door of a place, but not beside a link in a text. So only a link asks.
TEST_F(Leaving, ALinkAsksBeforeItTakesThePlayerToAPlaceWithAPrice) {
    constexpr AutoRouteVO misty{.sceneId = 13510, .cell = Cell{6, 20}};
    begin();
    Prompts::Fly(misty);
    waitFor(noButton, 1);
    EXPECT_EQ(text(questionLabel), "前往海雾密林需要1次神殿机会，确定吗？");  // "this journey costs one entry. Travel?"
    seconds(.5);
    tap(noButton);
    session<FlyControl>().Fly(misty);  // as at the door
    waitForScene(misty.sceneId);

    auto tapLink = [&] {
        goTo(MAP_CAMP, insideCamp);
        Asker asker(the("xiaoditu").self());
        Prompts::Fly(misty);
    };
    tapLink();
    waitFor(yesButton);
    seconds(1);
    tap(dontAskAgainBox);
    tap(yesButton);
    waitForScene(misty.sceneId);
    tapLink();
    waitForScene(misty.sceneId);
}

// The client usually reads a scroll to flee when the player has little life, and leads him home when he has died. It
// does neither in a place which he has paid for. He couldn't answer a question in the middle of a fight.
TEST_F(Leaving, ThePlayerIsntLedAutomaticallyOutOfAPlaceThatHeHasPaidFor) {
    begin();
    // Takes this share of the full life from the player.
    auto hurt = [&](int percent) {
        auto& player = role->get<demo::Player>();
        demo::hurt(player, player.maxhp * percent / 100, demo::Hurt::Plain, player);
    };
    goTo(temple, insideTemple);
    hurt(80);
    seconds(3);
    EXPECT_EQ(MapUtil::here(), temple);
    goTo(MAP_CAMP, insideCamp);
    goTo(dungeon, {});

    // The player dies, and is asked whether he returns home. The question is closed when he is revived in the dungeon.
    while (role->record.hp > 0) hurt(900);
    waitFor(reviveWindow);
    tap(reviveButton);
    waitFor(messageWindow);
    until(
        "the player has been revived", [] { return myself().hp > 0; }, 35);
    EXPECT_EQ(MapUtil::here(), dungeon);
    seconds(.5);
    EXPECT_FALSE(isShown(messageWindow));
}

}  // namespace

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
        constexpr int32_t idOfDungeon = dungeon - 1;  // the scene inside has the next number
        if (scene == dungeon) askForDungeon(idOfDungeon);
        else ASSERT_TRUE(take(*role, scene, cell));
        waitForScene(scene);
        seconds(1);
    }
};

template <class Command, class... T> void send(const Command& command, T... body) {
    ConnectionManager::getConnection().Send(command, body...);
}

void flyToVillage() { session<FlyControl>().Fly({.sceneId = MAP_VILLAGE, .cell = Cell{20, 20}}); }
void travelToCampByStation() {
    constexpr int32_t campStation = 102;
    session<FlyControl>().sendCs(campStation);
}
void enterOtherDungeon() {
    constexpr int32_t otherDungeon = 20100;
    SendEvent(Events::s_jinrufuben, otherDungeon);
}

// The ways in which a player can get from a scene into another one, other than on foot.
struct Way {
    const char* name;
    void (*take)();
};
constexpr Way ways[] = {
    {"a flight", flyToVillage},
    {"a station", travelToCampByStation},
    {"a scroll", [] { Hooks::usePros(session<ItemDataManager>().getVoByCid(ItemConst::CHUANSONG_CID)); }},
    {"another dungeon", enterOtherDungeon},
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
        const char* loses;       // what the player would lose, as the question says it
        const char* exitButton;  // null if the scene has no button to leave it
    } places[] = {{temple, insideTemple, "神殿信物", leaveTempleButton},
                  {dungeon, {}, "奖励", leaveDungeonButton},
                  {wilds, {28, 36}, "蛮荒卷轴", nullptr}};
    for (const auto& place : places) {
        goTo(place.scene, place.cell);
        // Each way out shows a question. The player says no, and stays in the scene.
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
        // The player taps the exit button, says yes to its question, and leaves the scene.
        if (!place.exitButton) continue;
        tap(place.exitButton);
        picture("leaving_" + std::to_string(place.scene));
        confirm();
        until("the player has left the scene", [&] { return MapUtil::here() != place.scene; });
    }

    // The player is still in the wilds. He is also asked when he walks to the exit.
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
    // The player goes to the next floor of the temple.
    begin();
    goTo(temple, insideTemple);
    tap(nextFloorButton);
    waitForScene(templeBelow);

    // The player flies from the tomb to the village.
    goTo(tomb, {8, 20});
    flyToVillage();
    waitForScene(MAP_VILLAGE);
    seconds(1);

    // The player enters a dungeon, fails there, and travels to the camp.
    constexpr int32_t insideOtherDungeon = 20101;
    enterOtherDungeon();
    waitForScene(insideOtherDungeon);
    role->send(dungeonFailed);
    seconds(1);
    travelToCampByStation();
    waitForScene(MAP_CAMP);
}

// At the door of a place the player reads its price, so he enters without a question. A link in a text doesn't show the
// price, so it asks first.
TEST_F(Leaving, ALinkAsksBeforeItTakesThePlayerToAPlaceWithAPrice) {
    constexpr AutoRouteVO misty{.sceneId = 13510, .cell = Cell{6, 20}};
    begin();
    Prompts::Fly(misty);
    waitFor(noButton, 1);
    EXPECT_EQ(text(questionLabel), "前往海雾密林需要1次神殿机会，确定吗？");  // "this journey costs one entry. Travel?"
    seconds(.5);
    tap(noButton);
    session<FlyControl>().Fly(misty);  // what the button at the door does
    waitForScene(misty.sceneId);

    // The player taps a link, and ticks that he needn't be asked again. The second link takes him there at once.
    auto tapLink = [&] {
        goTo(MAP_CAMP, insideCamp);
        Asker asker(the("xiaoditu").self());  // as if the link was in this window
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

// Usually the client reads a scroll for a player with little life, so that he escapes, and leads a dead player home. It
// does neither in a place that the player has paid for. It doesn't ask a player with little life either, because he
// couldn't answer in the middle of a fight.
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

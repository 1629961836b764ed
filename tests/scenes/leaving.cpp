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

constexpr int32_t temple = 10901, templeBelow = 10902, wilds = 14301, dungeon = 20301, tomb = 11800;

struct Leaving : Play {
    demo::Role* role = nullptr;

    void begin() {
        role = &enterGrown(71);
        role->get<demo::Bag>().give(ItemConst::CHUANSONG_CID, 9);
        until("he has scrolls", [] { return heldOf(ItemConst::CHUANSONG_CID) > 5; });
        seconds(2);
        DialogManager::current().closeAll();
    }
    void goTo(int32_t scene, Cell cell) {
        if (scene == dungeon) SendEvent(Events::s_jinrufuben, scene - 1);
        else ASSERT_TRUE(take(*role, scene, cell));
        waitForScene(scene);
        seconds(1);
    }
};

template <class Command, class... T> void send(const Command& command, T... body) {
    ConnectionManager::getConnection().Send(command, body...);
}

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

TEST_F(Leaving, WhoWouldLoseSomethingIsToldWhateverLeadsHimOut) {
    begin();
    constexpr struct {
        int32_t scene;
        Cell cell;
        const char *loses, *button;
    } places[] = {{temple, {25, 29}, "神殿信物", "renwuyindao_ludrashendian/but_tuichu"},
                  {dungeon, {}, "奖励", "renwuyindao_fuben/but_tuichu"},
                  {wilds, {28, 36}, "蛮荒卷轴", nullptr}};
    for (const auto& place : places) {
        goTo(place.scene, place.cell);
        for (const Way& way : ways) {
            way.take();
            until(
                way.name + std::string(" asks"), [&] { return isShown("xinxitishi/but_2"); }, 1);
            EXPECT_NE(text("xinxitishi/zt1").find(place.loses), std::string::npos) << way.name;
            seconds(.5);
            tap("xinxitishi/but_2");
            seconds(.5);
            ASSERT_EQ(MapUtil::here(), place.scene) << way.name;
        }
        if (!place.button) continue;
        tap(place.button);
        picture("leaving_" + std::to_string(place.scene));
        confirm();
        until("he is out", [&] { return MapUtil::here() != place.scene; });
    }
    avatar().moveTo({28, 43});  // the way out on foot
    waitFor("xinxitishi/but_2");
}

TEST_F(Leaving, WhoIsAskedWalksNoFarther) {
    begin();
    goTo(temple, {25, 29});
    tap("renwuyindao_ludrashendian/but_tuichu1");
    until("he is on his way", [] { return avatar().isMoving(); });
    tap("renwuyindao_ludrashendian/but_tuichu");
    waitFor("xinxitishi/but_2");
    seconds(1);
    EXPECT_FALSE(avatar().isMoving()) << "to the next floor, where nobody would ask any more";
    Cell at = avatar().pathPosition;
    expectLog("连接错误");
    role->gate->drop();
    seconds(5);
    EXPECT_EQ(avatar().pathPosition, at) << "nor does he when his line has come back";
    EXPECT_TRUE(isShown("xinxitishi/but_2"));
}

TEST_F(Leaving, WhereNothingIsLostNobodyIsAsked) {
    begin();
    goTo(temple, {25, 29});
    tap("renwuyindao_ludrashendian/but_tuichu1");  // to the next floor
    waitForScene(templeBelow);
    goTo(tomb, {8, 20});
    ways[0].take();
    waitForScene(MAP_VILLAGE);
    seconds(1);
    ways[3].take();
    waitForScene(20101);
    role->send(dungeonFailed);  // he has lost
    seconds(1);
    ways[1].take();
    waitForScene(MAP_CAMP);
}

// A door has its price beside it, a link in a text has none.
TEST_F(Leaving, WhoIsLedSomewhereReadsWhatItTakes) {
    constexpr AutoRouteVO misty{.sceneId = 13510, .cell = Cell{6, 20}};
    begin();
    Prompts::Fly(misty);
    waitFor("xinxitishi/but_2", 1);
    EXPECT_EQ(text("xinxitishi/zt1"), "前往海雾密林需要1次神殿机会，确定吗？");
    seconds(.5);
    tap("xinxitishi/but_2");
    session<FlyControl>().Fly(misty);
    waitForScene(misty.sceneId);

    auto tapLink = [&] {
        goTo(MAP_CAMP, {20, 22});
        Asker asker(the("xiaoditu").self());
        Prompts::Fly(misty);
    };
    tapLink();
    waitFor("xinxitishi/but_1");
    seconds(1);
    tap("xinxitishi/denglu");
    tap("xinxitishi/but_1");
    waitForScene(misty.sceneId);
    tapLink();
    waitForScene(misty.sceneId);  // he has ticked that he knows the toll
}

// Nobody can answer a question while he is beaten, or has fallen.
TEST_F(Leaving, TheGameLeadsNobodyOutOfWhatHeHasPaidFor) {
    begin();
    auto hurt = [&](int percent) {
        auto& player = role->get<demo::Player>();
        demo::hurt(player, player.maxhp * percent / 100, demo::Hurt::Plain, player);
    };
    goTo(temple, {25, 29});
    hurt(80);
    seconds(3);
    EXPECT_EQ(MapUtil::here(), temple);
    goTo(MAP_CAMP, {20, 22});
    goTo(dungeon, {});
    while (role->record.hp > 0) hurt(900);
    waitFor("fuhuo");
    tap("fuhuo/but_1");
    waitFor("xinxitishi");
    until(
        "he has risen", [] { return myself().hp > 0; }, 35);
    EXPECT_EQ(MapUtil::here(), dungeon);
    seconds(.5);
    EXPECT_FALSE(isShown("xinxitishi")) << "there is no way back to life to choose any more";
}

}  // namespace

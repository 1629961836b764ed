#include "Bag.h"
#include "features/bosses/messages.h"
#include "features/social/rankings/messages.h"
#include "features/tasks/messages.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/Color.h"
#include "velm/StageObj.h"
#include "velm/UILabel.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"

namespace {

struct Npcs : Play {
    demo::Role& enterHall(int32_t level = 60) {
        demo::Role& role = enterGrown(level);
        goTo(role, MAP_STATION);
        return role;
    }
    void goTo(demo::Role& role, int32_t scene, Cell cell = {29, 24}) {
        role.get<demo::Player>().travel(scene, cell);
        waitForScene(scene);
    }
    void talkTo(int32_t npc) {
        const Value& place = MapUtil::getScene()["npc"][npc];
        auto& player = server->accounts["test1"].roles[0]->get<demo::Player>();
        player.scene->place(player, player.scene->openNear({place.i("posX"), place.i("posY") + 1}));
        seconds(1);
        Hooks::checkNpc(npc);
        seconds(1);
    }
};

TEST_F(Npcs, GatesOpenForWhoPaysOrIsWelcome) {
    demo::Role& role = enterHall();
    for (int32_t npc = 800500031; npc <= 800500041; ++npc) {
        talkTo(npc);
        picture("npc_" + std::to_string(npc % 100));
    }
    role.send(listBossLives, BossLives{.kind = BossLives::World, .itemnum = 1});
    talkTo(800500031);
    auto& scrolls = the<UILabel>("npc_huodong_zhuanshengshendian/lab_digongmiaoshu");
    EXPECT_EQ(scrolls.text(), "1/1");
    EXPECT_EQ(scrolls.color(), Color::GREEN) << "that is enough";
    talkTo(800500039);
    tap("npc_manhuang/btn_jrfb");
    seconds(.5);
    EXPECT_EQ(role.record.sceneId, MAP_STATION);  // without the thing that it takes
    tap("renwu/close");
    seconds(.5);
    role.get<demo::Bag>().give(210281001, 2);
    talkTo(800500039);
    tap("npc_manhuang/btn_jrfb");
    waitForScene(14301);
    EXPECT_EQ(role.get<demo::Bag>().count(210281001), 1);
}

TEST_F(Npcs, TheVillaHasWorkAndPearls) {
    demo::Role& role = enterGrown(60);
    goTo(role, 10202, {28, 40});
    role.get<demo::Bag>().give(4, 50000);
    seconds(1);
    picture("villa");
    talkTo(800500043);
    picture("villa_bosses");
    talkTo(800500045);
    EXPECT_EQ(text("npc_bndcm/lab_cs"), "今日剩余10次");
    picture("villa_loop");
    tap("npc_bndcm/btn_yijian");
    seconds(.5);
    tap("npc_bndcm/but_pt");
    seconds(.5);
    EXPECT_EQ(text("npc_bndcm/lab_cs"), "今日剩余9次");
    EXPECT_EQ(role.get<demo::Bag>().count(210281003), 3);
    role.get<demo::Bag>().give(210281003, 20);
    talkTo(800500046);
    picture("villa_exchange");
    int64_t scrolls = role.get<demo::Bag>().count(210200010);
    tap("npc_jialanduihuan_list/btn_exchange");
    seconds(.5);
    EXPECT_EQ(text("npc_jialanduihuan/lab_kq"), "今日还可兑换4次");
    EXPECT_EQ(role.get<demo::Bag>().count(210200010), scrolls + 10);
    talkTo(800500044);
    tap("npc_pelmar/but_wcrw");
    seconds(1);
    picture("villa_pearl");
    tap("npc_pelmar/but_wcrw");
    seconds(1);
    EXPECT_EQ(role.get<demo::Bag>().worn(53)->cid, 105300002);
}

TEST_F(Npcs, OreIsDugAndSold) {
    demo::Role& role = enterGrown(60);
    role.get<demo::Bag>().give(210200130, 3);
    goTo(role, MAP_WAKUANG);
    seconds(1);
    open("wakuang");
    seconds(2);
    picture("mine");
    int64_t coins = role.get<demo::Bag>().count(4);
    tap("wakuang/yijian");
    seconds(.5);
    EXPECT_EQ(role.get<demo::Bag>().count(4), coins + 3 * 120);
}

TEST_F(Npcs, StatuesShowTheBestOfTheirClass) {
    enterHall();
    constexpr int32_t first = 800500047;
    int32_t ownClass = myself().faction;
    for (int32_t job = 1; job <= 3; ++job)
        EXPECT_EQ(ThingUtil::getAnimalById(first + job - 1)->anData().npcKind,
                  job == ownClass ? myself().nickname : "雕像");
    int32_t other = ownClass % 3 + 1;
    role().send(newTopPlayers, std::vector<TopPlayer>{{.id = 77, .faction = other, .name = "秋水"}});
    until("another class has one as well",
          [&] { return ThingUtil::getAnimalById(first + other - 1)->anData().npcKind == "秋水"; });
    talkTo(first + ownClass - 1);
    picture("statue");
    EXPECT_FALSE(isShown("diyinpc/but_haoyou"));  // nobody is his own friend
    tap("diyinpc/but_chongbai");
    until("he is worshipped", [&] { return text("diyinpc/lab_chongbai") == "今日还可崇拜2次，我被崇拜1次"; });
    if (isShown("huodewupin")) tap("huodewupin/btn_lq");
    tap("diyinpc/close");
    open("worldmap", 1);
    picture("stations");
    tap("npc_chuansong/102");
    waitForScene(MAP_CAMP);
    seconds(1);  // the tasks slide in
    tap("renwuyindao_1/zudui");
    seconds(.5);
    picture("team_tab");
    tap("renwuyindao_1/renwu");
    seconds(.5);
    constexpr DevicePoint hint{190, 350};  // the last row, once the list is at its end
    for (int times = 0; times < 4; ++times) {
        touch(Input::Press, hint);
        for (float y = hint.y; y > 150; y -= 20) touch(Input::Move, {hint.x, y});
        touch(Input::Release, {hint.x, 150});
        seconds(1);
    }
    touch(Input::Press, hint);
    touch(Input::Release, hint);
    waitFor("renwuyindao_kadengji_btn/btn");
    picture("task_help");
}

}  // namespace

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

// Characters who don't belong to a player, and their windows.
struct Npcs : Play {
    // Components of the windows that the tests use
    static constexpr auto mapWindow = "worldmap";
    static constexpr auto mineWindow = "wakuang";
    static constexpr auto ownedScrollsLabel = "npc_huodong_zhuanshengshendian/lab_digongmiaoshu";
    static constexpr auto enterWildsButton = "npc_manhuang/btn_jrfb";
    static constexpr auto closeTalkButton = "renwu/close";
    static constexpr auto roundsLeftLabel = "npc_bndcm/lab_cs";
    static constexpr auto finishRoundButton = "npc_bndcm/btn_yijian";
    static constexpr auto claimRoundButton = "npc_bndcm/but_pt";
    static constexpr auto exchangeButton = "npc_jialanduihuan_list/btn_exchange";
    static constexpr auto exchangesLeftLabel = "npc_jialanduihuan/lab_kq";
    static constexpr auto pearlButton = "npc_pelmar/but_wcrw";
    static constexpr auto sellOreButton = "wakuang/yijian";
    static constexpr auto addFriendButton = "diyinpc/but_haoyou";
    static constexpr auto worshipButton = "diyinpc/but_chongbai";
    static constexpr auto worshipLabel = "diyinpc/lab_chongbai";
    static constexpr auto closeStatueButton = "diyinpc/close";
    static constexpr auto campStationButton = "npc_chuansong/102";
    static constexpr auto teamTab = "renwuyindao_1/zudui";
    static constexpr auto tasksTab = "renwuyindao_1/renwu";
    static constexpr auto levelHelpButton = "renwuyindao_kadengji_btn/btn";

    // The station for travelling to the far lands, with a guard for each of them
    demo::Role& enterStation(int32_t level = 60) {
        demo::Role& role = enterGrown(level);
        goTo(role, MAP_STATION);
        return role;
    }
    void goTo(demo::Role& role, int32_t scene, Cell cell = {29, 24}) {
        role.get<demo::Player>().travel(scene, cell);
        waitForScene(scene);
    }
    // The player goes to this character and opens the window.
    void talkTo(int32_t npc) {
        const Value& place = MapUtil::getScene()["npc"][npc];
        auto& player = server->accounts["test1"].roles[0]->get<demo::Player>();
        player.scene->place(player, player.scene->openNear({place.i("posX"), place.i("posY") + 1}));
        seconds(1);
        Hooks::checkNpc(npc);
        seconds(1);
    }
};

TEST_F(Npcs, TheGuardsOfTheStationLetAPlayerInWhoHasAScroll) {
    constexpr int32_t firstGuard = 800500031, lastGuard = 800500041, guardOfWilds = 800500039;
    constexpr int32_t wildsScroll = 210281001, wilds = 14301;
    demo::Role& role = enterStation();
    for (int32_t npc = firstGuard; npc <= lastGuard; ++npc) {
        talkTo(npc);
        picture("npc_" + std::to_string(npc % 100));
    }

    // The server reports that the player has one scroll. The first guard shows this, and that one scroll is needed.
    role.send(listBossLives, BossLives{.kind = BossLives::World, .itemnum = 1});
    talkTo(firstGuard);
    auto& scrolls = the<UILabel>(ownedScrollsLabel);
    EXPECT_EQ(scrolls.text(), "1/1");
    EXPECT_EQ(scrolls.color(), Color::GREEN);

    // A player without a scroll for the wilds can't enter them and stays where he is. With a scroll he gets in.
    talkTo(guardOfWilds);
    tap(enterWildsButton);
    seconds(.5);
    EXPECT_EQ(role.record.sceneId, MAP_STATION);
    tap(closeTalkButton);
    seconds(.5);
    role.get<demo::Bag>().give(wildsScroll, 2);
    talkTo(guardOfWilds);
    tap(enterWildsButton);
    waitForScene(wilds);
    EXPECT_EQ(role.get<demo::Bag>().count(wildsScroll), 1);
}

TEST_F(Npcs, TheVillaOffersTasksForShellsAndAPearl) {
    constexpr int32_t villa = 10202, steward = 800500043, jeweller = 800500044, trainer = 800500045, trader = 800500046;
    constexpr int32_t homeScroll = 210200010, shell = 210281003, pearl = 105300002, pearlPart = 53;
    demo::Role& role = enterGrown(60);
    goTo(role, villa, {28, 40});
    role.get<demo::Bag>().give(coin, 50000);
    seconds(1);
    picture("villa");
    talkTo(steward);
    picture("villa_bosses");

    // The player pays to finish a task of the trainer at once, and gets shells.
    talkTo(trainer);
    EXPECT_EQ(text(roundsLeftLabel), "今日剩余10次");  // "10 left today"
    picture("villa_loop");
    tap(finishRoundButton);
    seconds(.5);
    tap(claimRoundButton);
    seconds(.5);
    EXPECT_EQ(text(roundsLeftLabel), "今日剩余9次");  // "9 left today"
    EXPECT_EQ(role.get<demo::Bag>().count(shell), 3);

    // The trader exchanges shells for scrolls.
    role.get<demo::Bag>().give(shell, 20);
    talkTo(trader);
    picture("villa_exchange");
    int64_t scrolls = role.get<demo::Bag>().count(homeScroll);
    tap(exchangeButton);
    seconds(.5);
    EXPECT_EQ(text(exchangesLeftLabel), "今日还可兑换4次");  // "4 exchanges left today"
    EXPECT_EQ(role.get<demo::Bag>().count(homeScroll), scrolls + 10);

    // The jeweller makes a pearl, which the player wears, and improves it.
    talkTo(jeweller);
    tap(pearlButton);
    seconds(1);
    picture("villa_pearl");
    tap(pearlButton);
    seconds(1);
    EXPECT_EQ(role.get<demo::Bag>().worn(pearlPart)->cid, pearl);
}

TEST_F(Npcs, TheMineBuysTheOreOfThePlayer) {
    constexpr int32_t ore = 210200130, price = 120;
    demo::Role& role = enterGrown(60);
    role.get<demo::Bag>().give(ore, 3);
    goTo(role, MAP_WAKUANG);
    seconds(1);
    open(mineWindow);
    seconds(2);
    picture("mine");
    int64_t coins = role.get<demo::Bag>().count(coin);
    tap(sellOreButton);
    seconds(.5);
    EXPECT_EQ(role.get<demo::Bag>().count(coin), coins + 3 * price);
}

TEST_F(Npcs, TheStationShowsAStatueOfTheBestPlayerOfEachClass) {
    enterStation();
    constexpr int32_t firstStatue = 800500047, classes = 3;
    auto nameOfStatue = [](int32_t job) { return ThingUtil::getAnimalById(firstStatue + job - 1)->anData().npcKind; };
    int32_t ownClass = myself().faction;
    for (int32_t job = 1; job <= classes; ++job)
        EXPECT_EQ(nameOfStatue(job), job == ownClass ? myself().nickname : "雕像");  // "statue"
    int32_t otherClass = ownClass % classes + 1;
    role().send(newTopPlayers, std::vector<TopPlayer>{{.id = 77, .faction = otherClass, .name = "秋水"}});
    until("another class has a best player", [&] { return nameOfStatue(otherClass) == "秋水"; });

    // The player worships the statue of himself.
    talkTo(firstStatue + ownClass - 1);
    picture("statue");
    EXPECT_FALSE(isShown(addFriendButton));  // the player can't be his own friend
    tap(worshipButton);
    until("the player has been worshipped", [&] { return text(worshipLabel) == "今日还可崇拜2次，我被崇拜1次"; });
    if (isShown(rewardsWindow)) tap(closeRewardsButton);
    tap(closeStatueButton);

    // From the station the player travels to the camp.
    open(mapWindow, 1);
    picture("stations");
    tap(campStationButton);
    waitForScene(MAP_CAMP);
    seconds(1);  // until the task list is shown

    // At the end of the task list there is a button that helps with the next level.
    tap(teamTab);
    seconds(.5);
    picture("team_tab");
    tap(tasksTab);
    seconds(.5);
    constexpr DevicePoint lastRow{190, 350};
    for (int times = 0; times < 4; ++times) {  // drags the list up to its end
        touch(Input::Press, lastRow);
        for (float y = lastRow.y; y > 150; y -= 20) touch(Input::Move, {lastRow.x, y});
        touch(Input::Release, {lastRow.x, 150});
        seconds(1);
    }
    touch(Input::Press, lastRow);
    touch(Input::Release, lastRow);
    waitFor(levelHelpButton);
    picture("task_help");
}

}  // namespace

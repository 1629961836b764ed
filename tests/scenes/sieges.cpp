#include "Bag.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/social/team/events.h"
#include "Fighter.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "log.h"
#include "Meeting.h"
#include "net/ConnectionManager.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "Team.h"
#include "velm/DialogManager.h"
#include "world/map/MapUtil.h"
#include "world/replication/messages.h"

namespace {

// The zombies' siege: the player defends himself against waves of zombies. During the siege he has another bag.
struct ZombieSiege : Play {
    // Components of the windows that the tests use
    static constexpr auto bagPage = "beibaodi";
    static constexpr auto siegePage = "kuafurongyao_sangshi";
    static constexpr auto goToSiegeButton = "kuafurongyao_sangshi/btn_qianwang";
    static constexpr auto rewardsLeftLabel = "kuafurongyao_sangshi/lab_num";
    static constexpr auto queueButton = "kuafurongyao_sangshi/btn_pipei";
    static constexpr auto waitingLabel = "kuafurongyao_sangshi/lab_pipei";
    static constexpr auto matchFoundWindow = "kuafu_3v3_pipei2";
    static constexpr auto siegeResult = "sangshi_tishi";
    static constexpr auto rankLabel = "sangshi_tishi/lab_name";
    static constexpr auto leaveSiegeButton = "sangshi_tishi/but_jx";
    static constexpr auto siegeRanking = "sangshi_pipei_list";
    static constexpr auto pointsLabel = "renwuyindao_sangshi/qian";
    static constexpr auto siegeClock = "renwuyindao_sangshi/time";
    static constexpr auto auctionWindow = "paimaihang";
    static constexpr auto decomposingPage = "beibaodi/page/fenjie";

    static constexpr auto siegeWindow = "sangshi";  // the key that opens the page of the siege
    static constexpr int32_t badge = 210200142;     // the reward
    demo::Role* role = nullptr;
    demo::Player& player() { return role->get<demo::Player>(); }

    // Opens the page of the siege and lets the player wait for a place.
    void enter() {
        role = &enterGrown(30);
        open(siegeWindow);
        waitFor(siegePage);
        picture("siege_page");
        tap(goToSiegeButton);
        waitFor(matchFoundWindow);
        waitForScene(Map_SangShi);
    }
};

TEST_F(ZombieSiege, APlayerWhoSurvivesAllWavesIsTheWinner) {
    enter();
    seconds(2);
    picture("siege_begins");
    seconds(8);
    picture("siege_wave");

    // The player kills each wave, until the result is shown.
    for (int left = 120; left && !isShown(siegeResult); --left) {
        killAll(*role);
        seconds(1);
    }
    waitFor(siegeResult);
    picture("siege_won");
    EXPECT_EQ(text(rankLabel), "荣获第一");  // "the first place"
    EXPECT_EQ(role->get<demo::Bag>().count(badge), 3);
    tap(leaveSiegeButton);
    waitForScene(MAP_VILLAGE);
    open(siegeWindow);
    EXPECT_EQ(text(rewardsLeftLabel), "剩余奖励次数 2");  // "2 rewards left"
    tap(queueButton);
    waitFor(siegeRanking);
    picture("siege_ranking");
}

TEST_F(ZombieSiege, APlayerWhoQueuesForAnotherBattleLeavesTheFirstQueue) {
    role = &enterGrown(30);
    auto isWaitingFor = [](int32_t battle) { return session<KuaFuDataControl>().battle(battle).state; };
    for (auto [first, second] : {std::pair{Map_1v1, Map_SangShi}, {Map_SangShi, Map_1v1}}) {
        constexpr int32_t queues = 1, leavesQueue = 0;
        SendEvent(Events::MobileKuaFuMate, first, queues);
        until("the player waits for the first battle", [&] { return isWaitingFor(first); });
        SendEvent(Events::MobileKuaFuMate, second, queues);
        until("the player waits only for the second battle",
              [&] { return isWaitingFor(second) && !isWaitingFor(first); });
        SendEvent(Events::MobileKuaFuMate, second, leavesQueue);
        until("the player waits for no battle", [&] { return !isWaitingFor(second); });
    }
    seconds(12);
    EXPECT_FALSE(isShown(matchFoundWindow));
}

// The player closes the page, leaves the queue and queues again. The page must not show the time of his first wait.
TEST_F(ZombieSiege, ThePageShowsHowLongThePlayerHasWaitedSinceHeQueuedAgain) {
    role = &enterGrown(30);
    // With 1 the player queues for the siege, with 0 he leaves the queue.
    auto queue = [this](int32_t waits) {
        SendEvent(Events::MobileKuaFuMate, Map_SangShi, waits);
        until("the server has answered",
              [&] { return session<KuaFuDataControl>().battle(Map_SangShi).state == waits; });
    };
    open(siegeWindow);
    queue(1);
    seconds(5);
    DialogManager::current().closeAll();
    queue(0);
    queue(1);
    open(siegeWindow);
    EXPECT_LT(text(waitingLabel), "匹配时间 00:00:04");
}

TEST_F(ZombieSiege, TheSiegeGoesOnAfterALostConnection) {
    enter();
    auto points = [&] { return text(pointsLabel); };
    seconds(8);
    killAll(*role);
    until("the player has points for the first wave", [&] { return points() == "积分 36"; });
    std::string left = text(siegeClock);
    expectLog(connectionError);
    role->gate->drop();
    until("the player is out of the siege", [&] { return !player().scene; });
    until("the player is back", [&] { return player().scene != nullptr; });
    waitForScene(Map_SangShi);
    until("the player still has his points", [&] { return points() == "积分 36"; });
    EXPECT_LT(text(siegeClock), left);
    until("the player has more points", [&] {
        killAll(*role);
        return points() == "积分 96";
    });
    auto& items = session<ItemDataManager>();
    EXPECT_TRUE(items.userItemNum() && !items.getBodyitem().empty())
        << "the client knows the items that the player has in the siege";
}

TEST_F(ZombieSiege, APlayerWhoIsCalledAgainAfterALostConnectionMissesNothing) {
    role = &enterGrown(30);
    expectLog(connectionError);
    server->held = {matchFound};  // the first call doesn't arrive
    ConnectionManager::getConnection().Send(joinBattleground, int32_t{Map_SangShi}, 1);
    seconds(12);
    server->held.clear();
    role->gate->drop();
    waitForScene(Map_SangShi);
    until("the player has points for the first wave", [&] {
        killAll(*role);
        return text(pointsLabel) == "积分 36";
    });
}

TEST_F(ZombieSiege, APlayerWhoStaysAwayGetsTheSmallestReward) {
    enter();
    seconds(8);
    stop();

    // The server runs for a minute without the player.
    for (int left = 60; left; --left) {
        server->advance(1000);
        server->step();
    }
    EXPECT_EQ(role->record.sceneId, MAP_VILLAGE);
    EXPECT_EQ(role->get<demo::Bag>().count(badge), 1);
}

// During the siege other items lie in the same slots of the bag.
TEST_F(ZombieSiege, WindowsThatSellOrDecomposeItemsCloseWhenTheSiegeBegins) {
    role = &enterGrown(30);
    open(bagWindow, 5);
    UIopenManager::Open({.type = auctionWindow, .index = 1, .action = MenuParams::OPEN, ._isCloseOther = false});
    ASSERT_TRUE(isShown(decomposingPage) && isShown(auctionWindow)) << "both windows must be open before the siege";
    ConnectionManager::getConnection().Send(joinBattleground, int32_t{Map_SangShi}, 1);
    waitForScene(Map_SangShi);
    seconds(1);
    EXPECT_FALSE(isShown(auctionWindow));
    EXPECT_TRUE(isShown(bagPage) && !isShown(decomposingPage));
}

TEST_F(ZombieSiege, ThePlayerSplitsAndUsesItemsOfTheSiegesBag) {
    role = &enterGrown(30);
    ConnectionManager::getConnection().Send(joinBattleground, int32_t{Map_SangShi}, 1);
    waitForScene(Map_SangShi);
    seconds(1);
    auto stacks = [] { return session<ItemDataManager>().getItemArrByItemCid(potion); };
    ASSERT_EQ(stacks().size(), 1u);
    SendEvent(Events::s_chaifen, SlotCount{*stacks()[0], 2});  // splits the stack
    until("there are two stacks", [&] { return stacks().size() == 2; });
    weaken(100);
    int64_t before = heldOf(potion);
    SendEvent(Events::usebagall, std::vector{stacks()[0]->id, 1, stacks()[1]->id, 1});  // uses these items
    until("one potion of each stack is used", [&] { return heldOf(potion) == before - 2; });
}

// In each scene the client asks the server for the content of the bag. The player leaves the siege before the answer
// with the siege's bag arrives. The client must ignore this answer.
TEST_F(ZombieSiege, ThePlayerSeesHisOwnBagWhenHeLeavesTheSiegeAtOnce) {
    constexpr int32_t delay = 500;  // milliseconds until answers arrive
    role = &enterGrown(30);
    server->line.delay = delay;
    int64_t before = heldOf(potion), least = before;  // the smallest number of potions that the client has shown
    for (int32_t scene : {Map_SangShi, MAP_VILLAGE, Map_SangShi, MAP_VILLAGE}) {
        player().travel(scene, Cell{});
        until("the player is in the next scene", [&] {
            least = std::min(least, heldOf(potion));
            return MapUtil::here() == scene;
        });
    }
    for (int left = 180; left; --left) {
        frames();
        least = std::min(least, heldOf(potion));
    }
    EXPECT_EQ(least, before);
}

// In the siege the numbers of the slots in the bag and of worn equipment are different, but not the ones of soul
// stones.
TEST_F(ZombieSiege, APlayerWhoLogsInDuringTheSiegeSeesHisSoulStones) {
    constexpr int32_t soulStone = 301000001;
    enter();
    role->get<demo::Bag>().wearNew(soulStone, SequenceUtil::hunshi + 1);
    enterGame();
    ASSERT_EQ(MapUtil::here(), Map_SangShi);
    auto soulStones = [] { return session<ItemDataManager>().getContainer(SequenceUtil::hunshi); };
    until("the client knows the stones", [&] { return !soulStones().empty(); });
    EXPECT_EQ(soulStones()[0]->cid, soulStone);
}

TEST_F(ZombieSiege, APlayerWhoDiesReturnsToTheVillageAlive) {
    enter();
    seconds(1);
    while (player().hp > 0) demo::hurt(player(), player().maxhp * 9, demo::Hurt::Plain, player());
    waitFor(siegeResult);
    seconds(.5);
    picture("siege_lost");
    waitForScene(MAP_VILLAGE);
    seconds(1);
    EXPECT_GT(player().hp, 0);
}

// A team of two players defends itself together.
struct SiegeOfTeam : Meeting {};

TEST_F(SiegeOfTeam, ATeamEntersTheSiegeTogetherAndCanQueueAgain) {
    // Components of the windows that the test uses
    constexpr auto teamResult = "kuafu_3v3_chenggong", closeTeamResultButton = "kuafu_3v3_chenggong/putong_02",
                   queueWindow = "kuafu_3V3_pipei";
    meet();
    second->hear({joinBattleground, Events::MobileKuaFuIntoBattleground, matchFound});
    expectLog("没有被处理");                                                 // messages to the second player
    ConnectionManager::getConnection().Send(Events::creat_team_data, 0, 0);  // creates a team
    until("the first player has a team", [&] { return demo::Team::of(role()) != nullptr; });
    second->gate->Send(Events::s_shenq_team, myself().id);  // asks to join the team
    confirm();
    until("the second player is in the team", [&] { return demo::Team::of(role())->members.size() == 2; });

    // The leader queues for the team.
    SendEvent(Events::MobileKuaFuMate, Map_SangShi, 1);
    until("both players are called", [&] { return second->came.count(matchFound); });
    ask(Events::MobileKuaFuIntoBattleground, Map_SangShi);  // enters the battle
    ask(beReady);
    waitForScene(Map_SangShi);
    until("the players meet in the siege", [&] { return seen(); });

    // The second player can't hurt the first one. Then the first one dies, and sees the result.
    auto& player = role().get<demo::Player>();
    int64_t before = player.hp;
    demo::hurt(player, 1, demo::Hurt::Plain, server->accounts.findRole(id)->get<demo::Player>());
    EXPECT_EQ(player.hp, before);
    while (player.hp > 0) demo::hurt(player, player.maxhp * 9, demo::Hurt::Plain, player);
    waitFor(teamResult);
    seconds(.5);
    picture("siege_team");
    EXPECT_FALSE(myself().teamId) << "during the siege the client has no team";
    tap(closeTeamResultButton);
    waitForScene(MAP_VILLAGE);
    until("the player is in his team again", [] { return myself().teamId; });
    waitFor(queueWindow);
    seconds(.5);
    picture("siege_again");
}

}  // namespace

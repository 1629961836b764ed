#include "Tasks.h"
#include "Bag.h"
#include "config/GlobalConfig.h"
#include "features/chat/messages.h"
#include "features/dungeons/messages.h"
#include "features/tasks/daily/events.h"
#include "features/tasks/escort/escort.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/OwnDart.h"
#include "features/tasks/tracker/events.h"
#include "features/tasks/tracker/MobileTaskItem.h"
#include "Fighter.h"
#include "gamedata/DragVO.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Hours.h"
#include "Mailbox.h"
#include "net/ConnectionManager.h"
#include "OnOrder.h"
#include "Play.h"
#include "Recharged.h"
#include "Scene.h"
#include "screens/events.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/TaskUtil.h"
#include "session/messages.h"
#include "Thing.h"
#include "velm/DialogManager.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"

namespace {

using Task = TaskTrackItemVO;

constexpr int32_t firstTask = 100000001, cellarTask = 100000012;  // main tasks
constexpr int32_t escortTask = 710000001;                         // to bring a cart through the camp

// Main tasks, daily tasks, bounties and escorts.
struct Quests : Play {
    // Components of the windows that the tests use
    static constexpr auto guildOfferWindow = "tuijian";
    static constexpr auto dailyTaskWindow = "richangrenwu";
    static constexpr auto taskList = "MobileTaskView";
    static constexpr auto firstTaskInList = "MobileTaskView/main";
    static constexpr auto talkWindow = "npc_renwu";
    static constexpr auto claimRewardButton = "npc_renwu/but_wcrw";
    static constexpr auto speakerLabel = "npc_renwu/npc_name";
    static constexpr auto closeBuyButton = "goumai/close";
    static constexpr auto closeGoalButton = "zuoshang_lingqu/close";
    static constexpr auto closeStrongerHintButton = "bianqiang_tishi/close";
    static constexpr auto refuseGuildButton = "tishi_hanghuituijian/btn_2";
    static constexpr auto closeSetNoticeButton = "tishi_shenghzuangtao/but_guanbi";
    static constexpr auto newSkillNotice = "xinjineng";
    static constexpr auto dialogue = "duibai";
    static constexpr auto closeBagButton = "beibao/close";
    static constexpr auto enterDungeonButton = "richangfuben_gerenfuben/but_jrfb";
    static constexpr auto recycleButton = "huishou/but_1";
    static constexpr auto bountiesWindow = "xuanshang";
    static constexpr auto acceptBountyButton = "xuanshang_list/but_jsrw";
    static constexpr auto finishBountyButton = "xuanshang_list/but_yjwc";
    static constexpr auto claimBountyButton = "xuanshang_list/but_jiangli";
    static constexpr auto finishedBountyMark = "xuanshang_list/yiwanchen";
    static constexpr auto otherBountiesButton = "xuanshang/but_lingqu";
    static constexpr auto bountiesLeftLabel = "xuanshang/lab_cishu";
    static constexpr auto freeRefreshLabel = "xuanshang/lab_num";
    static constexpr auto claimNormalRewardButton = "saodang/but_1";
    static constexpr auto escortWindow = "yabiao";
    static constexpr auto betterCartButton = "yabiao/but_sx";
    static constexpr auto beginEscortButton = "yabiao/but_lingqu";
    static constexpr auto escortPanel = "renwuyindao_yabiao";
    static constexpr auto followCartButton = "renwuyindao_yabiao/but_huson";
    static constexpr auto giveUpCartButton = "renwuyindao_yabiao/but_faqi";
    static constexpr auto callGuildButton = "renwuyindao_yabiao/banhui";
    static constexpr auto doubleEscortRewardButton = "yabiaochenggong/shuangbei";
    static constexpr auto closeRobberyButton = "putongyabiao/putong";
    static constexpr auto closeFailedEscortButton = "yabiaoshibai/close";
    static constexpr auto claimRestButton = "yabiaoshibai/putong";
    static constexpr auto claimDoubleRestButton = "yabiaoshibai/shuangbei";
    static constexpr auto acceptDailyTaskButton = "npc_richang/but_queding";
    static constexpr auto goToDailyTaskButton = "npc_richang/but_jixu";
    static constexpr auto claimDailyRewardButton = "npc_richang/but_pt";
    static constexpr auto claimTripleRewardButton = "npc_richang/but_san";
    static constexpr auto getWingsButton = "chibang/but_jihuo";
    static constexpr auto trainWingsButton = "chibang/btn_peiyan";
    static constexpr auto forgeWindow = "zb_qianghdi";
    static constexpr auto mallWindow = "shangchengdi";

    int idleFrames = 0;  // for follow(): the number of frames since the player has last done something

    // The slot that shows an item of this kind, or null.
    static Basebox* slotOf(const Node3D& node, int32_t cid) {
        for (const auto& child : node.children()) {
            auto* slot = dynamic_cast<Basebox*>(child.get());
            if (slot && slot->data() && slot->data()->cid == cid) return slot;
            if (Basebox* found = slotOf(*child, cid)) return found;
        }
        return nullptr;
    }
    // The row of the task list that shows this task, or null.
    static MobileTaskItem* rowOf(const Node3D& node, int32_t task) {
        for (const auto& child : node.children()) {
            auto* row = dynamic_cast<MobileTaskItem*>(child.get());
            if (row && row->vo().tID == task) return row;
            if (MobileTaskItem* found = rowOf(*child, task)) return found;
        }
        return nullptr;
    }
    // Uses an item of the open bag, and closes the bag.
    void use(int32_t cid) {
        seconds(.5);
        if (Basebox* slot = slotOf(the(bagWindow), cid)) {
            slot->name = std::to_string(cid);
            for (int taps = 0; taps < 2; ++taps) tap(std::string(bagWindow) + "/" + slot->name);
            seconds(.5);
        }
        tap(closeBagButton);
    }
    // Does one step of a player who only follows the game: he closes notices, takes rewards, revives, and taps his task
    // when nothing has happened for two seconds.
    void follow(int32_t task) {
        bool isCovered = !session<MapData>().sceneReady || isShown(newSkillNotice);  // the notice closes by itself
        if (isCovered) return seconds(1);
        for (const char* button : {closeBuyButton, closeRewardsButton, closeGoalButton, reviveButton,
                                   closeStrongerHintButton, refuseGuildButton, closeSetNoticeButton})
            if (isShown(button)) {
                tap(button);
                return seconds(1);
            }
        if (isShown(dialogue)) return seconds(1);
        if (isShown(claimRewardButton)) {
            seconds(.2);
            picture("quest_" + std::to_string(task % 100));
            if (isShown(claimRewardButton)) tap(claimRewardButton);
            return seconds(.5);
        }
        constexpr int32_t shoes = 105000001, homeScroll = 210200010, taskWithScroll = 100000047;
        if (isShown(bagWindow)) return use(task == taskWithScroll ? homeScroll : shoes);
        if (isShown(enterDungeonButton)) {
            tap(enterDungeonButton);
            return seconds(1);
        }
        bool isBusy = avatar().isMoving() || isAutoFighting() || fight().isFighting();
        idleFrames = isBusy ? 0 : idleFrames + 1;
        if (idleFrames > 120 && isShown(firstTaskInList)) {
            idleFrames = 0;
            tap(firstTaskInList);
        }
    }
};

TEST_F(Quests, APlayerWithAFullBagMakesRoomForARewardAndGetsIt) {
    constexpr int32_t taskWithGem = 100000010, gem = 301000001, woodSword = 101000001;
    demo::Role& role = enterGrown(30);
    auto& bag = role.get<demo::Bag>();
    while (bag.add(woodSword)) {}  // fills the bag
    auto& tasks = role.get<demo::Tasks>();
    tasks.giveUp(firstTask);
    tasks.take(taskWithGem);
    tasks.finish(taskWithGem);
    waitFor(claimRewardButton, 120);
    seconds(15);
    picture("quest_no_room");
    EXPECT_TRUE(isSaid(the(talkWindow), "背包已满")) << "the message stays as long as the bag is full";

    // The button opens the page on which the player can recycle equipment.
    tap(claimRewardButton);
    waitFor(recycleButton, 3);
    tap(recycleButton);
    seconds(1);
    tap(closeBagButton);
    until(
        "the player has the reward", [&] { return bag.count(gem) == 1; }, 20);
}

TEST_F(Quests, ABountyIsAcceptedFinishedAndRewarded) {
    demo::Role& role = enterGrown(58);  // at this level the rewards don't bring the next one
    role.get<demo::Bag>().give(ingot, 100);
    UIopenManager::Open({bountiesWindow});
    seconds(1);
    picture(bountiesWindow);
    tap(acceptBountyButton);
    seconds(1);
    tap(finishBountyButton);
    seconds(1);
    picture("xuanshang_done");
    int64_t coins = role.get<demo::Bag>().count(coin), ingots = role.get<demo::Bag>().count(ingot);
    tap(otherBountiesButton);  // does nothing before the player has claimed his reward
    seconds(.5);
    tap(claimBountyButton);
    seconds(.5);
    picture("xuanshang_award");
    tap(claimNormalRewardButton);
    seconds(1);
    EXPECT_GT(role.get<demo::Bag>().count(coin), coins);
    EXPECT_NE(role.get<demo::Bag>().count(ingot), ingots);
    EXPECT_EQ(text(bountiesLeftLabel), "今日还可完成9次");  // "9 left today"
    tap(otherBountiesButton);
    until(
        "there is a new offer", [&] { return !isShown(finishedBountyMark); }, 2);
    picture("xuanshang_new");
}

TEST_F(Quests, APlayerCantBeginMoreBountiesThanADayHas) {
    constexpr int32_t bounty = 200000081;  // for lower levels, so it isn't offered to this player
    auto& tasks = enterGrown(58).get<demo::Tasks>();

    // The player has finished nine of the ten bounties of a day. He tries to accept two more, but gets only one.
    for (int i = 0; i < 9; ++i) {
        tasks.take(bounty);
        tasks.finish(bounty);
        tasks.handIn(bounty);
    }
    open(bountiesWindow);
    EXPECT_EQ(text(bountiesLeftLabel), "今日还可完成1次");  // "1 left today"
    size_t before = tasks.list().size();
    for (const char* row : {"item0", "item1"}) {
        tap(std::string("xuanshang/list_xz/") + row + "/but_jsrw");
        seconds(1);
    }
    EXPECT_EQ(tasks.list().size(), before + 1);
}

TEST_F(Quests, ThePlayerBringsACartThroughTheCampAndGetsARewardForIt) {
    constexpr int32_t escortMaster = 800500608, receiver = 800500609;
    demo::Role& role = enterGrown(20);
    role.get<demo::Player>().travel(MAP_CAMP, {11, 22});
    waitForScene(MAP_CAMP);
    Hooks::checkNpc(escortMaster);
    seconds(1);
    tap(betterCartButton);
    seconds(1);
    picture(escortWindow);
    tap(beginEscortButton);
    seconds(2);
    EXPECT_FALSE(isShown(escortWindow));
    picture("yabiao_cart");
    auto& tasks = role.get<demo::Tasks>();

    // The player walks with the cart until it arrives.
    tap(followCartButton);
    until(
        "the cart and the player have arrived",
        [&] { return tasks.ofType(TaskTrackItemVO::T_chargeDart)->state == TaskTrackItemVO::DELIVER; }, 120);
    seconds(1);
    tap(yesButton);
    role.send(beginEscort, Escort{.taskID = escortTask, .surplusChargeDartNum = 0});  // no escort is left today
    seconds(1);
    const Task* next = session<TaskDataManager>().getTaskByID(TaskDataManager::Escorting);
    ASSERT_TRUE(next) << "the last escort of the day can also be handed in";
    EXPECT_EQ(next->autoRoute()->thingId, receiver);

    // Late in the evening the reward for an escort is doubled. The player pays to double it once more.
    server->advance((demo::secondsUntil(*server, 2200) + 60) * 1000);
    GlobalConfig::serverTime(server->now());
    Hooks::checkNpc(receiver);
    seconds(1);
    picture("yabiao_done");
    auto& bag = role.get<demo::Bag>();
    bag.give(ingot, 1000, Came::Reward);
    int64_t coins = bag.count(coin), ingots = bag.count(ingot);
    tap(doubleEscortRewardButton);
    seconds(1);
    tap(yesButton);
    seconds(1);
    constexpr int doubledTwice = 4;
    EXPECT_EQ(bag.count(coin) - coins, awardOf(session<OwnDart>().typeDart, doubledTwice).counts[1].i());
    EXPECT_LT(bag.count(ingot), ingots);
    EXPECT_FALSE(tasks.ofType(TaskTrackItemVO::T_chargeDart));
    DialogManager::current().closeAll();
    seconds(1);  // notices about new levels
    EXPECT_TRUE(isShown(firstTaskInList));
}

TEST_F(Quests, APlayerWhoGivesUpHisCartCanGoOnWithHisTask) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Player>().travel(MAP_CAMP, {11, 22});
    waitForScene(MAP_CAMP);
    SendEvent(Events::s_accpet, escortTask);  // takes this task
    until("the player follows the cart", [] { return session<PlayerRoute>().isDartMove; });
    tap(giveUpCartButton);
    seconds(1);
    tap(yesButton);
    seconds(1);
    tap(firstTaskInList);
    waitForScene(MAP_VILLAGE);
    EXPECT_FALSE(role.record.dartState);
}

// The client asks whether the player gives up an escort or a bounty. The question closes if the task is finished
// meanwhile.
TEST_F(Quests, AQuestionWhetherATaskIsGivenUpClosesWhenTheTaskIsFinished) {
    demo::Role& role = enterGrown(20);
    auto& tasks = role.get<demo::Tasks>();
    role.get<demo::Player>().travel(MAP_CAMP, {11, 22});
    waitForScene(MAP_CAMP);
    SendEvent(Events::s_accpet, escortTask);  // takes this task
    until("the player follows the cart", [] { return session<PlayerRoute>().isDartMove; });
    tap(giveUpCartButton);
    seconds(1);
    tasks.finish(escortTask);
    seconds(1);
    EXPECT_FALSE(isShown(messageWindow));
    EXPECT_TRUE(tasks.ofType(TaskTrackItemVO::T_chargeDart));

    // The player accepts a bounty, and is asked whether he wants other offers instead.
    role.get<demo::Bag>().give(ingot, 100);
    open(bountiesWindow);
    while (isShown(freeRefreshLabel)) {
        tap(otherBountiesButton);
        seconds(.5);
    }
    tap(acceptBountyButton);
    seconds(1);
    tap(otherBountiesButton);
    waitFor(messageWindow);
    tasks.finish(tasks.ofType(TaskTrackItemVO::T_fuben)->id);
    seconds(1);
    EXPECT_FALSE(isShown(messageWindow));
    EXPECT_TRUE(isShown(claimBountyButton));
    EXPECT_EQ(role.get<demo::Bag>().count(ingot), 100) << "the player hasn't paid for other offers";
}

// A player's cart is robbed.
struct Robbed : Quests {
    static constexpr int32_t restTask = 600000003;  // the player gets a part of the reward for a robbed cart
    demo::Role& role = enterGrown(20);
    demo::Living* cart = nullptr;

    Robbed() {
        role.get<demo::Player>().travel(MAP_CAMP, {11, 22});
        waitForScene(MAP_CAMP);
        SendEvent(Events::s_accpet, escortTask);
        until("the player escorts a cart", [&] { return isShown(escortPanel); });
        // The cart is the only living thing of the camp that is neither a monster nor a player.
        for (const auto& thing : server->world.scene(MAP_CAMP)->things)
            if (!thing->as<demo::Monster>() && !thing->as<demo::Player>() && thing->as<demo::Living>())
                cart = thing->as<demo::Living>();
    }
    void rob() { demo::hurt(*cart, cart->hp, demo::Hurt::Plain, role.get<demo::Player>()); }
};

TEST_F(Robbed, ThePlayerCanCallHisGuildAgainWhenTheFirstCallHasFailed) {
    makeGuild(role);
    seconds(1);
    server->refused[sayToGuild] = -104;
    tap(callGuildButton);
    seconds(1);
    EXPECT_FALSE(the(callGuildButton).disabled());
    server->refused.clear();
    tap(callGuildButton);
    seconds(1);
    EXPECT_TRUE(the(callGuildButton).disabled());
}

TEST_F(Robbed, ThePlayerGetsAPartOfTheRewardForARobbedCart) {
    constexpr double partOfReward = .7;
    rob();
    seconds(1);
    picture("yabiao_robbed");
    tap(closeRobberyButton);
    seconds(1);
    int64_t coins = count(coin);
    EXPECT_TRUE(isShown(firstTaskInList)) << "the player sees his other tasks again";
    auto taskForRest = [] { return session<TaskDataManager>().getTaskByID(restTask); };
    ASSERT_TRUE(taskForRest());
    // Taps the task for the rest of the reward, which opens a window, and taps this button in the window.
    auto openAndTap = [&](const char* button) {
        TaskUtil::exeStr(taskForRest()->trackText());
        seconds(1);
        picture("yabiao_left");
        tap(button);
        seconds(1);
    };
    openAndTap(closeFailedEscortButton);
    ASSERT_TRUE(taskForRest()) << "the player can claim the rest later";
    EXPECT_EQ(count(coin), coins);
    openAndTap(claimRestButton);
    EXPECT_EQ(count(coin), coins + awardOf(session<OwnDart>().typeDart, partOfReward).counts[1].i());
    EXPECT_FALSE(taskForRest());
}

TEST_F(Robbed, APlayerWithAPrivilegeGetsTwiceTheRestWithoutPaying) {
    demo::recharge(role, 500);  // brings the privilege
    rob();
    seconds(1);
    tap(closeRobberyButton);
    seconds(1);
    int64_t ingots = count(ingot), coins = count(coin);
    TaskUtil::exeStr(session<TaskDataManager>().getTaskByID(restTask)->trackText());
    seconds(1);
    picture("yabiao_privilege");
    tap(claimDoubleRestButton);
    seconds(1);
    EXPECT_EQ(count(ingot), ingots);
    constexpr double twiceTheRest = 1.4;  // the usual rest is 70 % of the reward
    EXPECT_EQ(count(coin), coins + awardOf(session<OwnDart>().typeDart, twiceTheRest).counts[1].i());
}

TEST_F(Robbed, APlayerWhoIsOutOfTheGameIsToldByMail) {
    stop();
    until("the player has left the game", [&] { return !role.gate; });
    rob();
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().title, "押镖");  // "escort"
}

TEST_F(Robbed, ThePlayerIsToldByMailThatHisCartWasTooSlow) {
    server->advance(escortRules().i("failed_time") * int64_t{1000});
    seconds(2);
    EXPECT_FALSE(role.get<demo::Tasks>().ofType(TaskTrackItemVO::T_chargeDart));
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().title, "押镖");  // "escort"
}

TEST_F(Quests, TheCartWaitsWhileThePlayerFightsInADungeon) {
    constexpr int32_t dungeon = 20300;
    enterGrown(20).get<demo::Player>().travel(MAP_CAMP, {11, 22});
    waitForScene(MAP_CAMP);
    SendEvent(Events::s_accpet, escortTask);  // takes this task
    until("the player follows the cart", [] { return session<PlayerRoute>().isDartMove; });
    ConnectionManager::getConnection().Send(enterDungeon, dungeon);
    until("the player is in the dungeon", [] { return MapUtil::isDuplicate() && session<MapData>().sceneReady; });
    startAutoFight();
    seconds(1);
    EXPECT_TRUE(isAutoFighting()) << "the player isn't led back to the cart";
}

// The server doesn't save carts. Without its cart an escort is over.
TEST_F(Quests, TheEscortEndsWhenTheServerHasLostTheCart) {
    demo::Role& role = enterGrown(20);
    SendEvent(Events::s_accpet, escortTask);  // takes this task
    until("the player escorts a cart", [&] { return isShown(escortPanel); });
    stop();
    server->step();

    // Removes the cart from the camp.
    auto camp = server->world.scene(MAP_CAMP);
    for (auto things = camp->things; auto& thing : things)
        if (!thing->as<demo::Monster>() && !thing->as<demo::Player>()) camp->leave(*thing);
    enterGame();
    until("the escort is over", [&] { return !role.get<demo::Tasks>().ofType(TaskTrackItemVO::T_chargeDart); });
    until("the task list is shown again", [&] { return isShown(firstTaskInList); });
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().title, "押镖");
}

// The escort ends while the player enters the game. The server reports this so early that the client hasn't created the
// objects yet that handle the message.
TEST_F(Quests, TheClientKnowsThatAnEscortHasEndedDuringTheLogin) {
    enterGrown(20);
    SendEvent(Events::s_accpet, escortTask);  // takes this task
    until("the player escorts a cart", [&] { return isShown(escortPanel); });
    start(Value::object({{"userid", "test1"}}));
    waitFor(chooseCharacterWindow);
    tap(enterGameButton);
    until("the session has begun", [] { return hasSession(); });
    frames(5);
    server->advance(escortRules().i("failed_time") * 1000);
    waitForScene(MAP_VILLAGE);
    until("the task list is shown again", [&] { return isShown(firstTaskInList); });
    EXPECT_FALSE(session<OwnDart>().isRunning);
}

TEST_F(Quests, APlayerWhoReturnsFindsHisCartUntilItsTimeIsOver) {
    demo::Role& role = enterGrown(20);
    SendEvent(Events::s_accpet, escortTask);  // takes this task
    until("the player escorts a cart", [&] { return isShown(escortPanel); });
    stop();
    server->step();
    enterGame();
    until("the client knows where the cart is", [] { return session<OwnDart>().data.sceneId == MAP_CAMP; });
    EXPECT_NE(role.record.sceneId, MAP_CAMP);
    server->advance(escortRules().i("failed_time") * 1000);
    until("the escort is over", [&] { return !role.get<demo::Tasks>().ofType(TaskTrackItemVO::T_chargeDart); });
}

TEST_F(Quests, TheDailyTaskCanBeDoneSeveralTimes) {
    constexpr int32_t dailyTask = 301000002;
    enterGame();
    role().record.lvl = myself().lvl = 5;
    SendEvent(Events::s_richang);  // asks for the daily task
    seconds(.5);
    auto& tasks = session<TaskDataManager>();
    EXPECT_EQ(tasks.getRichangVo()->tState, TaskTrackItemVO::ACCEPT);
    UIopenManager::Open({dailyTaskWindow});
    seconds(.5);
    tap(acceptDailyTaskButton);
    seconds(.5);
    EXPECT_EQ(tasks.getRichangVo()->tState, TaskTrackItemVO::ACCEPTED);
    EXPECT_TRUE(isShown(goToDailyTaskButton)) << "the window offers to lead the player to the task";
    role().get<demo::Tasks>().finish(dailyTask);
    seconds(.5);
    picture("daily");
    seconds(16);
    EXPECT_EQ(tasks.getRichangVo()->tState, TaskTrackItemVO::DELIVER)
        << "the reward isn't claimed automatically, because the player may want to pay for more";
    tap(claimDailyRewardButton);
    seconds(.5);
    EXPECT_EQ(tasks.getRichangVo()->tState, TaskTrackItemVO::ACCEPT);
    EXPECT_EQ(tasks.richangVo->num, 1);

    // With a privilege the player gets three times the reward, also if he doesn't tap the button.
    constexpr int32_t reward = 210200003, rewardCount = 5;
    int64_t before = count(reward);
    role().record.tequanLvl = myself().tequanLvl = 3;
    tap(acceptDailyTaskButton);
    seconds(.5);
    role().get<demo::Tasks>().finish(dailyTask);
    seconds(.5);
    tap(claimTripleRewardButton);
    seconds(1);
    EXPECT_EQ(count(reward) - before, 3 * rewardCount);
    tap(acceptDailyTaskButton);
    seconds(.5);
    role().get<demo::Tasks>().finish(dailyTask);
    seconds(16);
    EXPECT_EQ(count(reward) - before, 6 * rewardCount);
}

TEST_F(Quests, WithANewLevelThePlayerGetsTheDailyTaskForIt) {
    enterGame();
    for (auto [level, task] : {std::pair{7, 301000002}, {12, 301000003}}) {
        demo::OnOrder::all().at("level")(role(), {level});
        seconds(1);
        EXPECT_EQ(session<TaskDataManager>().getRichangVo()->tID, task) << "at level " << level;
    }
}

TEST_F(Quests, ATaskCountsWhatThePlayerHasDoneBeforeHeGotIt) {
    constexpr int32_t feathers = 210205012, wingsTask = 100000043;
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(feathers, 5);
    open(wingsWindow);
    tap(getWingsButton);
    seconds(1);
    tap(trainWingsButton);
    seconds(1);
    auto& tasks = role.get<demo::Tasks>();
    tasks.giveUp(firstTask);
    tasks.take(wingsTask);
    EXPECT_EQ(tasks.ofType(Task::T_truck)->state, Task::DELIVER);
}

// At midnight the client updates the list of tasks. A task that ends at this moment must disappear from the list.
TEST_F(Quests, ATaskThatEndsWhileTheListIsUpdatedIsntShown) {
    constexpr const char* name = "清扫庭院";
    enterGame();
    auto& tasks = session<TaskDataManager>();
    auto row = std::make_shared<const Value>(Value::object({{"name", name}, {"type", "循环"}}));
    tasks.updateTask({.tID = TaskDataManager::Climbing, .exeType = Task::U_ADD, .made = row});
    seconds(.5);
    EXPECT_TRUE(isSaid(the(taskList), name));
    SendEvent(Events::settasktrckdata);  // updates the task list
    tasks.updateTask({.tID = TaskDataManager::Climbing, .exeType = Task::U_DEL});
    seconds(.5);
    EXPECT_FALSE(isSaid(the(taskList), name));
}

// The list of tasks has two rows. The upper one disappears just before the player taps it, and the lower one moves to
// its place. The tap was meant for the upper task, so it is ignored.
TEST_F(Quests, ATapOnATaskThatHasJustMovedIsIgnored) {
    constexpr int32_t upperTask = 900000303, lowerTask = 900000304;
    enterGame();
    auto change = [](int32_t task, Task::Change how) {
        auto row = std::make_shared<const Value>(Value::object({{"name", std::to_string(task)}}));
        session<TaskDataManager>().updateTask({.tID = task, .exeType = how, .made = row});
    };
    change(upperTask, Task::U_ADD);
    change(lowerTask, Task::U_ADD);
    seconds(1);
    rowOf(the(taskList), lowerTask)->name = "second";
    change(upperTask, Task::U_DEL);
    frames(2);
    EXPECT_FALSE(tapAtOnce("MobileTaskView/second"));
    seconds(1);
    EXPECT_TRUE(tapAtOnce("MobileTaskView/second"));
}

// The client often asks the server for the lists of repeated and daily tasks. These lists don't contain the progress of
// a task, so the client must keep what it knows.
TEST_F(Quests, TheProgressOfATaskIsKeptWhenItsListIsUpdated) {
    constexpr int32_t loopTask = 500000201, dailyTask = 301000003, eliteGoblin = 500910006;
    demo::Role& role = enterGrown(20);
    role.get<demo::Player>().travel(MAP_WOOD, {10, 10});
    waitForScene(MAP_WOOD);
    for (int32_t task : {loopTask, dailyTask}) role.get<demo::Tasks>().take(task);
    role.get<demo::Tasks>().count(demo::Deed::Killed, eliteGoblin, 2);
    seconds(.5);
    SendEvent(Events::S_set_Loop);  // asks for the repeated tasks
    SendEvent(Events::s_richang);   // asks for the daily task
    seconds(.5);
    auto& tasks = session<TaskDataManager>();
    EXPECT_EQ(tasks.getTaskByID(loopTask)->value, 2);
    EXPECT_EQ(tasks.getTaskByID(dailyTask)->value, 2);
}

TEST_F(Quests, APlayerWhoTapsATaskForHerbsIsLedFromOneHerbToTheNext) {
    constexpr int32_t herbTask = 600000002;
    enterGame();
    role().get<demo::Tasks>().take(herbTask);
    auto task = [] { return session<TaskDataManager>().getTaskByID(herbTask); };
    until("the client knows the task", [&] { return task(); });
    constexpr int mostTaps = 20;
    for (int taps = 0; taps < mostTaps && task()->tState != Task::DELIVER; ++taps) {
        SendEvent(Events::player_automove, *task()->autoRoute());  // the client leads the player to this place
        seconds(3);
    }
    EXPECT_EQ(task()->tState, Task::DELIVER);
}

TEST_F(Quests, APlayerWhoOnlyFollowsTheMainTasksReachesTheCamp) {
    enterGame();
    seconds(1);
    picture("quest_start");
    auto& tasks = session<TaskDataManager>();
    until(
        "the player has the task in the camp",
        [&] {
            follow(tasks.getTaskid());
            return tasks.getTaskid() == cellarTask;
        },
        1200);
    EXPECT_GE(myself().lvl, 6);
    picture("quest_end");
}

TEST_F(Quests, ATaskThatIsTappedTwiceIsHandedInOnce) {
    constexpr int32_t dressingTask = 100000002, shoes = 105000001;
    enterGame();
    auto& tasks = role().get<demo::Tasks>();
    tasks.giveUp(firstTask);
    tasks.take(dressingTask);
    open(bagWindow);
    use(shoes);
    waitFor(claimRewardButton);
    tap(firstTaskInList);
    seconds(.5);
    tap(claimRewardButton);
    seconds(1);
    EXPECT_FALSE(isShown(claimRewardButton));
    EXPECT_FALSE(isShown(forgeWindow)) << "the smith's own window isn't opened";
}

TEST_F(Quests, ASecondTapOnTheRewardDoesntStopThePlayerOnHisWayToTheNextTask) {
    enterGrown(60);
    take(role(), MAP_VILLAGE, {24, 19});  // the smith stands a step away
    seconds(1);
    tap(firstTaskInList);
    waitFor(claimRewardButton);
    seconds(.5);
    DevicePoint place = UIMouseMgr::middleOf(the(claimRewardButton));
    tap(claimRewardButton);
    until("the player walks to the smith", [] { return avatar().isMoving(); });
    touch(Input::Press, place);
    touch(Input::Release, place);
    until(
        "the smith talks to the player", [&] { return isShown(speakerLabel) && text(speakerLabel) == "铁匠"; }, 5);
}

// A window keeps the client from leading the player to his main task. The window closes when the player taps a link.
TEST_F(Quests, APlayerWhoHasTappedALinkIsLedThereAndNotToHisMainTask) {
    constexpr int32_t bonesTask = 100000019;
    auto& tasks = enterGrown(20).get<demo::Tasks>();
    open(guildOfferWindow);
    tasks.giveUp(firstTask);
    tasks.take(bonesTask);
    seconds(1);
    TaskUtil::exeStr("找(10100,800500002,0,0)");  // leads to a trader
    waitFor(mallWindow, 15);
}

TEST_F(Quests, WithAFullBagATaskWithoutItemsAsRewardCanBeHandedIn) {
    constexpr int32_t letterTask = 100000023, plain = 10130, sword = 101000001;
    demo::Role& role = enterGrown(26);
    while (role.get<demo::Bag>().add(sword)) continue;  // fills the bag
    role.get<demo::Tasks>().giveUp(firstTask);
    role.get<demo::Tasks>().take(letterTask);
    role.get<demo::Player>().travel(plain, {10, 19});
    until(
        "the task is handed in", [] { return session<TaskDataManager>().getTaskid() > letterTask; }, 60);
}

TEST_F(Quests, TheGuardOfTheCampSendsThePlayerIntoTheCellar) {
    constexpr int32_t guard = 800500051, cellar = 21501, strawHat = 103000101;
    demo::Role& role = enterGrown(60);
    auto& tasks = role.get<demo::Tasks>();
    tasks.giveUp(firstTask);
    tasks.take(cellarTask);
    role.get<demo::Player>().travel(MAP_CAMP, {25, 31});
    waitForScene(MAP_CAMP);
    open(bagWindow);
    Hooks::checkNpc(guard);
    seconds(7);
    EXPECT_TRUE(isShown(bagWindow)) << "the player isn't sent into a fight while he looks into his bag";
    UIopenManager::closeDialog(bagWindow);
    seconds(1);
    picture("quest_cellar");
    role.get<demo::Bag>().give(strawHat);  // the client offers to put the hat on. The guard doesn't wait for that
    waitForScene(cellar);
    startAutoFight();
    until(
        "the task is finished", [&] { return tasks.ofType(Task::T_truck)->state == Task::DELIVER; }, 120);
    picture("quest_cellar_over");
}

}  // namespace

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

constexpr int32_t cellar = 100000012;
constexpr const char *tracker = "MobileTaskView/main", *thanks = "npc_renwu/but_wcrw";

struct Quests : Play {
    int still = 0;  // frames without anything to do

    static Basebox* slotOf(const Node3D& node, int32_t cid) {
        for (const auto& child : node.children()) {
            auto* slot = dynamic_cast<Basebox*>(child.get());
            if (slot && slot->data() && slot->data()->cid == cid) return slot;
            if (Basebox* found = slotOf(*child, cid)) return found;
        }
        return nullptr;
    }
    static MobileTaskItem* rowOf(const Node3D& node, int32_t task) {
        for (const auto& child : node.children()) {
            auto* row = dynamic_cast<MobileTaskItem*>(child.get());
            if (row && row->vo().tID == task) return row;
            if (MobileTaskItem* found = rowOf(*child, task)) return found;
        }
        return nullptr;
    }
    void use(int32_t cid) {
        seconds(.5);
        if (Basebox* slot = slotOf(the("beibao"), cid)) {
            slot->name = std::to_string(cid);
            tap("beibao/" + slot->name);
            tap("beibao/" + slot->name);
            seconds(.5);
        }
        tap("beibao/close");
    }
    // What a player does who only follows: he takes what he is offered, comes back to life, and taps the task again
    // when nothing happens.
    void follow(int32_t task) {
        bool isCovered = !session<MapData>().sceneReady || isShown("xinjineng");  // until that goes by itself
        if (isCovered) return seconds(1);
        for (const char* button :
             {"goumai/close", "huodewupin/btn_lq", "zuoshang_lingqu/close", "fuhuo/but_1", "bianqiang_tishi/close",
              "tishi_hanghuituijian/btn_2", "tishi_shenghzuangtao/but_guanbi"})
            if (isShown(button)) {
                tap(button);
                return seconds(1);
            }
        if (isShown("duibai")) return seconds(1);
        if (isShown(thanks)) {
            seconds(.2);
            picture("quest_" + std::to_string(task % 100));
            if (isShown(thanks)) tap(thanks);
            return seconds(.5);
        }
        constexpr int32_t shoes = 105000001, scroll = 210200010, homeward = 100000047;
        if (isShown("beibao")) return use(task == homeward ? scroll : shoes);
        if (const char* dungeon = "richangfuben_gerenfuben/but_jrfb"; isShown(dungeon)) {
            tap(dungeon);
            return seconds(1);
        }
        bool isBusy = avatar().isMoving() || fight().isHook() || fight().isFighting();
        still = isBusy ? 0 : still + 1;
        if (still > 120 && isShown(tracker)) {
            still = 0;
            tap(tracker);
        }
    }
};

TEST_F(Quests, WhoHasNoRoomForARewardMakesSomeAndGoesOn) {
    constexpr int32_t first = 100000001, wayOn = 100000010, gem = 301000001, woodSword = 101000001;
    demo::Role& role = enterGrown(30);
    auto& bag = role.get<demo::Bag>();
    while (bag.add(woodSword)) {}
    auto& tasks = role.get<demo::Tasks>();
    tasks.giveUp(first);
    tasks.take(wayOn);
    tasks.finish(wayOn);
    waitFor(thanks, 120);
    seconds(15);
    picture("quest_no_room");
    EXPECT_TRUE(isSaid(the("npc_renwu"), "背包已满")) << "for as long as it is so";
    tap(thanks);
    waitFor("huishou/but_1", 3);
    tap("huishou/but_1");
    seconds(1);
    tap("beibao/close");
    until(
        "he has his reward", [&] { return bag.count(gem) == 1; }, 20);
}

TEST_F(Quests, BountiesAreTakenFinishedAndPaid) {
    demo::Role& role = enterGrown(58);  // no reward lifts him to another level
    role.get<demo::Bag>().give(1, 100);
    UIopenManager::Open({"xuanshang"});
    seconds(1);
    picture("xuanshang");
    tap("xuanshang_list/but_jsrw");
    seconds(1);
    tap("xuanshang_list/but_yjwc");
    seconds(1);
    picture("xuanshang_done");
    int64_t coins = role.get<demo::Bag>().count(4), ingots = role.get<demo::Bag>().count(1);
    tap("xuanshang/but_lingqu");
    seconds(.5);  // not before the reward is taken
    tap("xuanshang_list/but_jiangli");
    seconds(.5);
    picture("xuanshang_award");
    tap("saodang/but_1");
    seconds(1);
    EXPECT_GT(role.get<demo::Bag>().count(4), coins);
    EXPECT_NE(role.get<demo::Bag>().count(1), ingots);
    EXPECT_EQ(text("xuanshang/lab_cishu"), "今日还可完成9次");
    tap("xuanshang/but_lingqu");
    until(
        "there is a new offer", [&] { return !isShown("xuanshang_list/yiwanchen"); }, 2);
    picture("xuanshang_new");
}

TEST_F(Quests, NoMoreBountiesAreBegunThanADayHas) {
    constexpr int32_t bounty = 200000081;  // for lower levels, so it is none of his offers
    auto& tasks = enterGrown(58).get<demo::Tasks>();
    for (int i = 0; i < 9; ++i) {
        tasks.take(bounty);
        tasks.finish(bounty);
        tasks.handIn(bounty);
    }
    open("xuanshang");
    EXPECT_EQ(text("xuanshang/lab_cishu"), "今日还可完成1次");
    size_t before = tasks.list().size();
    for (const char* row : {"item0", "item1"}) {
        tap(std::string("xuanshang/list_xz/") + row + "/but_jsrw");
        seconds(1);
    }
    EXPECT_EQ(tasks.list().size(), before + 1);
}

TEST_F(Quests, ACartIsBroughtThroughTheCamp) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Player>().travel(MAP_CAMP, {11, 22});
    waitForScene(MAP_CAMP);
    Hooks::checkNpc(800500608);
    seconds(1);
    tap("yabiao/but_sx");
    seconds(1);
    picture("yabiao");
    tap("yabiao/but_lingqu");
    seconds(2);
    EXPECT_FALSE(isShown("yabiao"));
    picture("yabiao_cart");
    auto& tasks = role.get<demo::Tasks>();
    tap("renwuyindao_yabiao/but_huson");
    until(
        "the cart has arrived, and he with it",
        [&] { return tasks.ofType(TaskTrackItemVO::T_chargeDart)->state == TaskTrackItemVO::DELIVER; }, 120);
    seconds(1);
    tap("xinxitishi/but_1");
    constexpr int32_t escort = 710000001, receiver = 800500609;
    role.send(beginEscort, Escort{escort});
    seconds(1);
    const Task* next = session<TaskDataManager>().getTaskByID(TaskDataManager::Escorting);
    ASSERT_TRUE(next) << "also his last one of today is to be handed in";
    EXPECT_EQ(next->autoRoute()->thingId, receiver);
    server->advance((demo::secondsUntil(*server, 2200) + 60) * 1000);
    GlobalConfig::serverTime(server->now());
    Hooks::checkNpc(800500609);
    seconds(1);
    picture("yabiao_done");
    auto& bag = role.get<demo::Bag>();
    bag.give(1, 1000, Came::Reward);
    int64_t coins = bag.count(4), ingots = bag.count(1);
    tap("yabiaochenggong/shuangbei");
    seconds(1);
    tap("xinxitishi/but_1");
    seconds(1);
    EXPECT_EQ(bag.count(4) - coins, awardOf(session<OwnDart>().typeDart, 4).counts[1].i())
        << "twice for his ingots, and twice because it is late";
    EXPECT_LT(bag.count(1), ingots) << "the reward twice has its price";
    EXPECT_FALSE(tasks.ofType(TaskTrackItemVO::T_chargeDart));
    DialogManager::current().closeAll();
    seconds(1);  // such as what his new levels have opened to him
    EXPECT_TRUE(isShown(tracker));
}

TEST_F(Quests, WhoGivesHisCartUpGoesWhereHeLikes) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Player>().travel(MAP_CAMP, {11, 22});
    waitForScene(MAP_CAMP);
    SendEvent(Events::s_accpet, 710000001);
    until("he follows his cart", [] { return session<PlayerRoute>().isDartMove; });
    tap("renwuyindao_yabiao/but_faqi");
    seconds(1);
    tap("xinxitishi/but_1");
    seconds(1);
    tap(tracker);
    waitForScene(10100);
    EXPECT_FALSE(role.record.dartState);
}

// The game goes on while he reads whether he wants to lose it.
TEST_F(Quests, WhatIsDoneBehindAQuestionStaysHis) {
    constexpr int32_t escort = 710000001;
    demo::Role& role = enterGrown(20);
    auto& tasks = role.get<demo::Tasks>();
    role.get<demo::Player>().travel(MAP_CAMP, {11, 22});
    waitForScene(MAP_CAMP);
    SendEvent(Events::s_accpet, escort);
    until("he follows his cart", [] { return session<PlayerRoute>().isDartMove; });
    tap("renwuyindao_yabiao/but_faqi");
    seconds(1);
    tasks.finish(escort);
    seconds(1);
    EXPECT_FALSE(isShown("xinxitishi")) << "there is nothing to give up any more";
    EXPECT_TRUE(tasks.ofType(TaskTrackItemVO::T_chargeDart));

    role.get<demo::Bag>().give(1, 100);
    open("xuanshang");
    while (isShown("xuanshang/lab_num")) {
        tap("xuanshang/but_lingqu");
        seconds(.5);
    }
    tap("xuanshang_list/but_jsrw");
    seconds(1);
    tap("xuanshang/but_lingqu");
    waitFor("xinxitishi");
    tasks.finish(tasks.ofType(TaskTrackItemVO::T_fuben)->id);
    seconds(1);
    EXPECT_FALSE(isShown("xinxitishi"));
    EXPECT_TRUE(isShown("xuanshang_list/but_jiangli"));
    EXPECT_EQ(role.get<demo::Bag>().count(1), 100);
}

struct Robbed : Quests {
    demo::Role& role = enterGrown(20);
    demo::Living* cart = nullptr;

    Robbed() {
        role.get<demo::Player>().travel(MAP_CAMP, {11, 22});
        waitForScene(MAP_CAMP);
        SendEvent(Events::s_accpet, 710000001);
        until("he escorts a cart", [&] { return isShown("renwuyindao_yabiao"); });
        for (const auto& thing : server->world.scene(MAP_CAMP)->things)
            if (!thing->as<demo::Monster>() && !thing->as<demo::Player>() && thing->as<demo::Living>())
                cart = thing->as<demo::Living>();
    }
    void rob() { demo::hurt(*cart, cart->hp, demo::Hurt::Plain, role.get<demo::Player>()); }
};

TEST_F(Robbed, CallsHisGuildAgainWhenNobodyHeardHim) {
    constexpr auto help = "renwuyindao_yabiao/banhui";
    makeGuild(role);
    seconds(1);
    server->refused[sayToGuild] = -104;
    tap(help);
    seconds(1);
    EXPECT_FALSE(the(help).disabled());
    server->refused.clear();
    tap(help);
    seconds(1);
    EXPECT_TRUE(the(help).disabled()) << "they have heard him";
}

TEST_F(Robbed, HearsWhatIsLeft) {
    int64_t coins = count(4);
    rob();
    seconds(1);
    picture("yabiao_robbed");
    tap("putongyabiao/putong");
    seconds(1);
    coins = count(4);
    EXPECT_TRUE(isShown(tracker)) << "he has other tasks again";
    auto left = [] { return session<TaskDataManager>().getTaskByID(600000003); };
    ASSERT_TRUE(left());
    auto claim = [&](const char* button) {
        TaskUtil::exeStr(left()->trackText());
        seconds(1);
        picture("yabiao_left");
        tap(button);
        seconds(1);
    };
    claim("yabiaoshibai/close");
    ASSERT_TRUE(left()) << "it waits for him";
    EXPECT_EQ(count(4), coins);
    claim("yabiaoshibai/putong");
    EXPECT_EQ(count(4), coins + awardOf(session<OwnDart>().typeDart, .7).counts[1].i());
    EXPECT_FALSE(left());
}

TEST_F(Robbed, GetsTwiceTheRestForNothingWithHisPrivilege) {
    demo::recharge(role, 500);
    rob();
    seconds(1);
    tap("putongyabiao/putong");
    seconds(1);
    int64_t ingots = count(1), coins = count(4);
    TaskUtil::exeStr(session<TaskDataManager>().getTaskByID(600000003)->trackText());
    seconds(1);
    picture("yabiao_privilege");
    tap("yabiaoshibai/shuangbei");
    seconds(1);
    EXPECT_EQ(count(1), ingots);
    EXPECT_EQ(count(4), coins + awardOf(session<OwnDart>().typeDart, 1.4).counts[1].i());
}

TEST_F(Robbed, WhileHeIsAwayFindsALetter) {
    stop();
    until("he has left", [&] { return !role.gate; });
    rob();
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().title, "押镖");
}

TEST_F(Robbed, ReadsThatHisCartWasTooSlow) {
    server->advance(escortRules().i("failed_time") * int64_t{1000});
    seconds(2);
    EXPECT_FALSE(role.get<demo::Tasks>().ofType(TaskTrackItemVO::T_chargeDart));
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().title, "押镖");
}

TEST_F(Quests, HisCartWaitsWhileHeFightsInADungeon) {
    enterGrown(20).get<demo::Player>().travel(MAP_CAMP, {11, 22});
    waitForScene(MAP_CAMP);
    SendEvent(Events::s_accpet, 710000001);
    until("he goes with his cart", [] { return session<PlayerRoute>().isDartMove; });
    ConnectionManager::getConnection().Send(enterDungeon, 20300);
    until("he is in the dungeon", [] { return MapUtil::isDuplicate() && session<MapData>().sceneReady; });
    fight().startHook();
    seconds(1);
    EXPECT_TRUE(fight().isHook()) << "nothing calls him away";
}

// The server has carts only as long as it runs.
TEST_F(Quests, ACartThatIsLostFreesWhoEscortedIt) {
    demo::Role& role = enterGrown(20);
    SendEvent(Events::s_accpet, 710000001);
    until("he escorts a cart", [&] { return isShown("renwuyindao_yabiao"); });
    stop();
    server->step();
    auto camp = server->world.scene(MAP_CAMP);
    for (auto things = camp->things; auto& thing : things)
        if (!thing->as<demo::Monster>() && !thing->as<demo::Player>()) camp->leave(*thing);
    enterGame();
    until("the escort is over", [&] { return !role.get<demo::Tasks>().ofType(TaskTrackItemVO::T_chargeDart); });
    until("there are tasks again", [&] { return isShown(tracker); });
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().title, "押镖");
}

// Nothing of the session is there yet that would hear of it.
TEST_F(Quests, ACartThatIsLostWhileHeEntersTheGameIsGone) {
    enterGrown(20);
    SendEvent(Events::s_accpet, 710000001);
    until("he escorts a cart", [&] { return isShown("renwuyindao_yabiao"); });
    start(Value::object({{"userid", "test1"}}));
    waitFor("chuangjue");
    tap("chuangjue/btn_jr");
    until("the session has begun", [] { return hasSession(); });
    frames(5);
    server->advance(escortRules().i("failed_time") * 1000);
    waitForScene(MAP_VILLAGE);
    until("there are tasks again", [&] { return isShown(tracker); });
    EXPECT_FALSE(session<OwnDart>().isRunning);
}

TEST_F(Quests, WhoComesBackFindsHisCartUntilItsTimeIsOver) {
    demo::Role& role = enterGrown(20);
    SendEvent(Events::s_accpet, 710000001);
    until("he escorts a cart", [&] { return isShown("renwuyindao_yabiao"); });
    stop();
    server->step();
    enterGame();
    until("he knows where it is", [] { return session<OwnDart>().data.sceneId == MAP_CAMP; });
    EXPECT_NE(role.record.sceneId, MAP_CAMP);
    server->advance(escortRules().i("failed_time") * 1000);
    until("the escort is over", [&] { return !role.get<demo::Tasks>().ofType(TaskTrackItemVO::T_chargeDart); });
}

TEST_F(Quests, ADailyTaskComesBack) {
    enterGame();
    role().record.lvl = myself().lvl = 5;
    SendEvent(Events::s_richang);
    seconds(.5);
    auto& tasks = session<TaskDataManager>();
    EXPECT_EQ(tasks.getRichangVo()->tState, TaskTrackItemVO::ACCEPT);
    UIopenManager::Open({"richangrenwu"});
    seconds(.5);
    tap("npc_richang/but_queding");
    seconds(.5);
    EXPECT_EQ(tasks.getRichangVo()->tState, TaskTrackItemVO::ACCEPTED);
    EXPECT_TRUE(isShown("npc_richang/but_jixu")) << "and the way there";
    role().get<demo::Tasks>().finish(301000002);
    seconds(.5);
    picture("daily");
    seconds(16);
    EXPECT_EQ(tasks.getRichangVo()->tState, TaskTrackItemVO::DELIVER) << "he may want to pay for more";
    tap("npc_richang/but_pt");
    seconds(.5);
    EXPECT_EQ(tasks.getRichangVo()->tState, TaskTrackItemVO::ACCEPT);
    EXPECT_EQ(tasks.richangVo->num, 1);

    constexpr int32_t reward = 210200003, each = 5;
    int64_t before = count(reward);
    role().record.tequanLvl = myself().tequanLvl = 3;
    tap("npc_richang/but_queding");
    seconds(.5);
    role().get<demo::Tasks>().finish(301000002);
    seconds(.5);
    tap("npc_richang/but_san");
    seconds(1);
    EXPECT_EQ(count(reward) - before, 3 * each) << "what a privilege promises";
    tap("npc_richang/but_queding");
    seconds(.5);
    role().get<demo::Tasks>().finish(301000002);
    seconds(16);
    EXPECT_EQ(count(reward) - before, 6 * each) << "also for who says nothing";
}

TEST_F(Quests, WhoRisesIsOfferedTheDailyTaskOfHisLevel) {
    enterGame();
    for (auto [level, task] : {std::pair{7, 301000002}, {12, 301000003}}) {
        demo::OnOrder::all().at("level")(role(), {level});
        seconds(1);
        EXPECT_EQ(session<TaskDataManager>().getRichangVo()->tID, task) << "at level " << level;
    }
}

TEST_F(Quests, TheMainLineCountsWhatSomebodyHasFoundOutByHimself) {
    constexpr int32_t feathers = 210205012, wings = 100000043;
    demo::Role& role = enterGrown(20);
    role.get<demo::Bag>().give(feathers, 5);
    open("chibang");
    tap("chibang/but_jihuo");
    seconds(1);
    tap("chibang/btn_peiyan");
    seconds(1);
    auto& tasks = role.get<demo::Tasks>();
    tasks.giveUp(100000001);
    tasks.take(wings);
    EXPECT_EQ(tasks.ofType(Task::T_truck)->state, Task::DELIVER);
}

// The bounties come with the new day, and with them what is over.
TEST_F(Quests, WhatEndsAsTheListComesIsNotListed) {
    constexpr const char* name = "清扫庭院";
    enterGame();
    auto& tasks = session<TaskDataManager>();
    auto row = std::make_shared<const Value>(Value::object({{"name", name}, {"type", "循环"}}));
    tasks.updateTask({.tID = TaskDataManager::Climbing, .exeType = Task::U_ADD, .made = row});
    seconds(.5);
    EXPECT_TRUE(isSaid(the("MobileTaskView"), name));
    SendEvent(Events::settasktrckdata);
    tasks.updateTask({.tID = TaskDataManager::Climbing, .exeType = Task::U_DEL});
    seconds(.5);
    EXPECT_FALSE(isSaid(the("MobileTaskView"), name));
}

// He aims at one task, and by then another one has come to its place.
TEST_F(Quests, ATapIsForTheTaskThatHasStoodThere) {
    constexpr int32_t first = 900000303, second = 900000304;
    enterGame();
    auto change = [](int32_t task, Task::Change how) {
        auto row = std::make_shared<const Value>(Value::object({{"name", std::to_string(task)}}));
        session<TaskDataManager>().updateTask({.tID = task, .exeType = how, .made = row});
    };
    change(first, Task::U_ADD);
    change(second, Task::U_ADD);
    seconds(1);
    rowOf(the("MobileTaskView"), second)->name = "second";
    change(first, Task::U_DEL);
    frames(2);
    EXPECT_FALSE(tapAtOnce("MobileTaskView/second"));
    seconds(1);
    EXPECT_TRUE(tapAtOnce("MobileTaskView/second"));
}

// Lists of what comes back each day are asked for again and again, and don't tell how much is done.
TEST_F(Quests, WhatIsDoneOfATaskIsStillShownWhenItsListComesAgain) {
    constexpr int32_t loop = 500000201, daily = 301000003, forest = 10110;
    demo::Role& role = enterGrown(20);
    role.get<demo::Player>().travel(forest, {10, 10});
    waitForScene(forest);
    for (int32_t task : {loop, daily}) role.get<demo::Tasks>().take(task);
    role.get<demo::Tasks>().count(demo::Deed::Killed, 500910006, 2);
    seconds(.5);
    SendEvent(Events::S_set_Loop);
    SendEvent(Events::s_richang);
    seconds(.5);
    auto& tasks = session<TaskDataManager>();
    EXPECT_EQ(tasks.getTaskByID(loop)->value, 2);
    EXPECT_EQ(tasks.getTaskByID(daily)->value, 2);
}

TEST_F(Quests, WhoGathersGoesFromOneHerbToTheNext) {
    constexpr int32_t herbs = 600000002;
    enterGame();
    role().get<demo::Tasks>().take(herbs);
    auto task = [] { return session<TaskDataManager>().getTaskByID(herbs); };
    until("he knows it", [&] { return task(); });
    constexpr int most = 20;  // he taps on and on
    for (int taps = 0; taps < most && task()->tState != Task::DELIVER; ++taps) {
        SendEvent(Events::player_automove, *task()->autoRoute());
        seconds(3);
    }
    EXPECT_EQ(task()->tState, Task::DELIVER);
}

TEST_F(Quests, TheMainLineLeadsFromTheFirstWordToTheLastReward) {
    enterGame();
    seconds(1);
    picture("quest_start");
    auto& tasks = session<TaskDataManager>();
    until(
        "the camp calls",
        [&] {
            follow(tasks.getTaskid());
            return tasks.getTaskid() == cellar;
        },
        1200);
    EXPECT_GE(myself().lvl, 6);
    picture("quest_end");
}

TEST_F(Quests, WhoTapsHisTaskAgainHearsTheSmithOnlyOnce) {
    constexpr int32_t dressing = 100000002, shoes = 105000001;
    enterGame();
    auto& tasks = role().get<demo::Tasks>();
    tasks.giveUp(100000001);
    tasks.take(dressing);
    open("beibao");
    use(shoes);
    waitFor(thanks);
    tap(tracker);
    seconds(.5);
    tap(thanks);
    seconds(1);
    EXPECT_FALSE(isShown(thanks));
    EXPECT_FALSE(isShown("zb_qianghdi")) << "the task was all that led him there";
}

TEST_F(Quests, ASecondTapOnHisRewardEndsNoWayHoweverShort) {
    enterGrown(60);
    take(role(), MAP_VILLAGE, {24, 19});  // the smith stands a step away
    seconds(1);
    tap(tracker);
    waitFor(thanks);
    seconds(.5);
    DevicePoint place = UIMouseMgr::middleOf(the(thanks));
    tap(thanks);
    until("he goes on", [] { return avatar().isMoving(); });
    touch(Input::Press, place);
    touch(Input::Release, place);
    until(
        "the smith speaks", [&] { return isShown("npc_renwu/npc_name") && text("npc_renwu/npc_name") == "铁匠"; }, 5);
}

// The prompt that keeps the main line waiting closes as he sets out.
TEST_F(Quests, WhoHasSetOutHimselfIsntLedElsewhere) {
    constexpr int32_t bones = 100000019;
    auto& tasks = enterGrown(20).get<demo::Tasks>();
    open("tuijian");
    tasks.giveUp(100000001);
    tasks.take(bones);
    seconds(1);
    TaskUtil::exeStr("找(10100,800500002,0,0)");
    waitFor("shangchengdi", 15);
}

TEST_F(Quests, AFullBagDoesntHoldUpATaskThatBringsNoThings) {
    constexpr int32_t letter = 100000023, plain = 10130, sword = 101000001;
    demo::Role& role = enterGrown(26);
    while (role.get<demo::Bag>().add(sword)) continue;
    role.get<demo::Tasks>().giveUp(100000001);
    role.get<demo::Tasks>().take(letter);
    role.get<demo::Player>().travel(plain, {10, 19});
    until(
        "he has handed it in", [] { return session<TaskDataManager>().getTaskid() > letter; }, 60);
}

TEST_F(Quests, TheGuardOfTheCampLeadsIntoTheCellar) {
    constexpr int32_t strawHat = 103000101;
    demo::Role& role = enterGrown(60);
    auto& tasks = role.get<demo::Tasks>();
    tasks.giveUp(100000001);
    tasks.take(cellar);
    role.get<demo::Player>().travel(MAP_CAMP, {25, 31});
    waitForScene(MAP_CAMP);
    open("beibao");
    Hooks::checkNpc(800500051);
    seconds(7);
    EXPECT_TRUE(isShown("beibao")) << "nobody is sent into battle while he looks into his bag";
    UIopenManager::closeDialog("beibao");
    seconds(1);
    picture("quest_cellar");
    role.get<demo::Bag>().give(strawHat);  // the offer to put it on waits for the guard, and he for nobody
    waitForScene(21501);                   // by itself
    fight().startHook();
    until(
        "the cellar is quiet", [&] { return tasks.ofType(Task::T_truck)->state == Task::DELIVER; }, 120);
    picture("quest_cellar_over");
}

}  // namespace

#include "features/draws/talismans/messages.h"
#include "features/tasks/tracker/events.h"
#include "Fights.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/events.h"
#include "log.h"
#include "OnOrder.h"
#include "screens/hooks.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "Tasks.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/Offering.h"
#include "velm/StageObj.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

namespace {

constexpr const char* question = "xinxitishi";

struct Staying : Fighting {
    static constexpr int32_t level = 100000037, daily = 301000003, loop = 500000201, bounty = 200000011;

    void travel(int32_t scene) {
        take(*role, scene, {28, 38});
        waitForScene(scene);
        seconds(1);
    }
    // Each of them would like to lead him on.
    void finish(std::initializer_list<int32_t> all) {
        auto& tasks = role->get<demo::Tasks>();
        fight().startHook();
        for (int32_t task : all) {
            tasks.giveUp(task);
            tasks.take(task);
        }
        seconds(.2);
        for (int32_t task : all) tasks.finish(task);
        seconds(.2);
        fight().stophook();
    }
};

TEST_F(Staying, NobodyIsLedAwayFromWhereHeHasChosenToBe) {
    constexpr int32_t darkHall = 14202, homeOfBosses = 14212, temple = 10902, island = 13510;
    grow();
    role->get<demo::Tasks>().giveUp(100000001);
    for (const Bout& place : {fights[0], fights[2], fights[3], fights[6]}) {
        SCOPED_TRACE(place.what);
        enter(place);
        finish({level, daily, loop, bounty});
        seconds(5);
        EXPECT_TRUE(isIn(place));
        EXPECT_FALSE(isShown(question)) << "he would be flown away";
        travel(MAP_CAMP);
        DialogManager::current().closeAll();
    }
    for (int32_t hall : {darkHall, homeOfBosses, temple, island}) {
        travel(hall);
        finish({level, daily, loop, bounty});
        seconds(30);  // also when he stands about
        EXPECT_EQ(role->record.sceneId, hall);
        EXPECT_FALSE(isShown(question)) << hall;
        travel(MAP_CAMP);
        until("what has waited leads him on", [] { return isOnHisWay(); });
        DialogManager::current().closeAll();
    }
}

TEST_F(Staying, WhoeverWasSentIntoAHallIsAskedToComeBack) {
    constexpr int32_t temple = 12300, gate = 100000128, post = 10201;
    grow();
    passDays(1);
    role->get<demo::Tasks>().giveUp(100000001);
    travel(temple);
    role->get<demo::Tasks>().take(gate);
    seconds(1);
    role->get<demo::Tasks>().finish(gate);
    confirm();
    waitForScene(post);
}

TEST_F(Staying, AQuestionAboutAFinishedTaskWaitsUntilHeHasRead) {
    grow();
    travel(10140);
    open("youjian");
    finish({loop});
    seconds(5);
    EXPECT_TRUE(isShown("youjian"));
    EXPECT_FALSE(isShown(question));
    press(Key::Escape);
    waitFor(question);
}

TEST_F(Staying, ToWhomHeIsLedWaitsUntilHeHasRead) {
    constexpr int32_t villa = 10202, barterer = 800500046;
    grow();
    const Value& row = MapUtil::getScene(villa)["npc"][barterer];
    Cell place{row.i("posX"), row.i("posY")};
    take(*role, villa, {place.x, place.y + 6});
    waitForScene(villa);
    seconds(1);
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = villa, .thingId = barterer, .cell = place});
    open("youjian");
    seconds(5);
    EXPECT_TRUE(isShown("youjian"));
    EXPECT_FALSE(isShown("npc_jialanduihuan"));
    press(Key::Escape);
    waitFor("npc_jialanduihuan");
}

// Who looks through buttons doesn't walk, and isn't idle either.
TEST_F(Staying, WhoeverTouchesSomethingIsLedOnLater) {
    enterGame();
    Cell there = avatar().pathPosition;
    for (int i = 0; i < 8; ++i) {
        seconds(5);
        i % 2 ? tap("zhukong/qiugai") : press(Key{'X'});
    }
    EXPECT_EQ(avatar().pathPosition, there);
    seconds(30);
    EXPECT_NE(avatar().pathPosition, there);
}

// Also when it opens at the end of his walk, or with somebody else's yes: no tap is being answered then.
TEST_F(Staying, OnlyWhatWasOfferedGivesWayToHisTask) {
    enterGame();
    Cell there = avatar().pathPosition;
    UIopenManager::Open({"youjian"});
    seconds(90);
    EXPECT_TRUE(isShown("youjian"));
    EXPECT_EQ(avatar().pathPosition, there);
    press(Key::Escape);

    // What he has earned while he was away can only be taken.
    {
        Offering guard;
        UIopenManager::Open({"offline"});
    }
    seconds(40);
    EXPECT_TRUE(isShown("lixianjingyan")) << "he may read it";
    EXPECT_EQ(avatar().pathPosition, there);
    until(
        "he is led on", [&] { return avatar().pathPosition != there; }, 30);
    EXPECT_FALSE(isShown("lixianjingyan"));
}

TEST_F(Staying, WhoeverRestsAtAFireStaysThere) {
    enterGame();
    role = server->accounts["test1"].roles[0].get();
    take(*role, MAP_CAMP, {24, 25});
    waitForScene(MAP_CAMP);
    Cell there = avatar().pathPosition;
    seconds(60);
    EXPECT_EQ(avatar().pathPosition, there);
}

TEST_F(Staying, WhatCantHelpHimTodayComesOnce) {
    constexpr int32_t gateOfTomorrow = 100000128;
    enterGrown(62);
    role = server->accounts["test1"].roles[0].get();
    role->get<demo::Tasks>().giveUp(100000001);
    role->get<demo::Tasks>().take(gateOfTomorrow);
    until(
        "its window helps him", [&] { return isShown("yongzhezhilu"); }, 60);
    press(Key::Escape);
    seconds(60);
    EXPECT_FALSE(isShown("yongzhezhilu"));
}

TEST_F(Staying, WhoeverWasHurtRecoversBeforeHeIsLedOn) {
    enterGame();
    Cell there = avatar().pathPosition;
    weaken(myself().maxhp / 2);
    until(
        "he is led on", [&] { return avatar().pathPosition != there; }, 120);
    EXPECT_GT(myself().hp * 10, myself().maxhp * 9);
}

// Small prompts lie where the hunter would thank him, and leave the middle free.
TEST_F(Staying, NothingIsOfferedWhileSomebodyWaitsToSpeak) {
    constexpr int32_t ridge = 10150;
    auto& rise = demo::OnOrder::all().at("level");
    enterGame();
    role = server->accounts["test1"].roles[0].get();
    rise(*role, {51});
    role->get<demo::Tasks>().giveUp(100000001);
    take(*role, ridge, {14, 20});
    waitForScene(ridge);
    role->send(800215, LuckyPack{4, 1, 1000});  // only his own tap takes it
    waitFor("xingyundabao1");
    role->get<demo::Tasks>().take(level);
    rise(*role, {52});
    until("somebody comes", [&] { return isShown("npc_renwu") || isShown("xingchen1"); });
    ASSERT_TRUE(isShown("npc_renwu"));
    seconds(.5);
    EXPECT_FALSE(isShown("xingyundabao1")) << "it would lie on what is said";

    open("youjian");
    EXPECT_FALSE(isShown("npc_renwu"));
    press(Key::Escape);
    waitFor("npc_renwu");

    // A tap anywhere else would hand the task in.
    int asked = 0;
    auto ear = make<Owner>();
    ear->addEvent(Events::s_task_complete, [to = &asked](int32_t, std::optional<int32_t>) { ++*to; });
    tap("npc_renwu/close");
    EXPECT_FALSE(isShown("npc_renwu"));
    EXPECT_EQ(asked, 0);
    waitFor("xingyundabao1");
}

TEST_F(Staying, WhatStandsBesideTheWorldFollowsALostLinkToo) {
    constexpr int32_t villa = 10202, barterer = 800500046, shell = 210281003;
    expectLog("连接错误");
    grow();
    role->get<demo::Bag>().give(shell, 20);
    const Value& place = MapUtil::getScene(villa)["npc"][barterer];
    take(*role, villa, {place.i("posX"), place.i("posY") + 1});
    waitForScene(villa);
    seconds(1);
    Hooks::checkNpc(barterer);
    waitFor("npc_jialanduihuan");
    seconds(1);
    server->held = {500314};
    tap("npc_jialanduihuan_list/btn_exchange");
    seconds(.5);
    awayWhile([] {});
    until("the window knows what the server has done",
          [&] { return text("npc_jialanduihuan/lab_kq") == "今日还可兑换4次"; });
    tap("npc_jialanduihuan/list1/item0/var_item");
    seconds(.5);
    touch(Input::Press, {20, 420});
    touch(Input::Release, {20, 420});
    seconds(.5);
    EXPECT_TRUE(isShown("npc_jialanduihuan")) << "a tap beside a tip closes only that";
    Cell before = avatar().pathPosition;
    touch(Input::Press, {20, 420});
    touch(Input::Release, {20, 420});
    seconds(1);
    EXPECT_FALSE(isShown("npc_jialanduihuan"));
    EXPECT_EQ(avatar().pathPosition, before) << "and beside a window only the window";
}

TEST_F(Staying, EscapeClosesWhateverLiesOverTheWorld) {
    grow();
    setDay(*role, 10);  // what is announced lies there by itself
    const std::pair<const char*, void (*)(demo::Role & role)> all[] = {
        {"yugao", [](demo::Role&) {}},
        {"beibaodi", [](demo::Role&) { UIopenManager::Open({"beibao"}); }},
        {"viptiyan", [](demo::Role&) { UIopenManager::Open({"viptiyan"}); }},
        {"tishi_taozhuangtao1", [](demo::Role& role) { role.send(800310, int32_t{3}, int32_t{100}); }},
    };
    for (const auto& [window, open] : all) {
        open(*role);
        waitFor(window);
        seconds(.5);
        press(Key::Escape);
        waitForEnd(window, 2);
    }
}

TEST_F(Staying, SeveralRequestsAreAskedOneAfterTheOther) {
    grow();
    const std::string others[] = {"甲子", "乙丑", "丙寅", "丁卯"};
    for (const std::string& other : others) role->send(800207, int64_t{1000} + other[0], other);
    for (const std::string& other : others) {
        until("he is asked by " + other, [&] { return isShown(question) && isSaid(the(question), other); });
        tap("xinxitishi/but_2");
    }
}

}  // namespace

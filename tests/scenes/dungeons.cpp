#include "Bag.h"
#include "Drop.h"
#include "features/dungeons/events.h"
#include "features/dungeons/messages.h"
#include "features/social/team/messages.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/UIopenManager.h"
#include "world/map/MapUtil.h"

namespace {

using Dungeon = Play;

TEST_F(Dungeon, OneGoesInFightsAndIsPaid) {
    enterGame();
    auto& role = *server->accounts["test1"].roles[0];
    role.record.lvl = myself().lvl = 20;
    seconds(1);
    open("Richangfuben");
    waitFor("richangfuben_gerenfuben");
    picture("dungeon_list");
    SendEvent(Events::s_saodang, 20300, 0);
    seconds(.5);  // nobody sweeps what he hasn't been through
    EXPECT_EQ(text("richangfuben_gerenfuben/lab_shenyu"), "3");
    tap("richangfuben_gerenfuben/but_jrfb");
    waitForScene(20301);
    seconds(1);
    picture("dungeon_entered");
    EXPECT_EQ(text("renwuyindao_fuben/lab_name"), "哥布林营地");
    tap("MobileTaskView/but_1");  // the tasks, in the place of the guide
    seconds(.5);
    open("beibao");
    seconds(.5);
    UIopenManager::closeDialog("beibao");
    seconds(.5);
    picture("dungeon_tasks");
    EXPECT_FALSE(isShown("renwuyindao_fuben"));
    tap("MobileTaskView/but_2");
    waitFor("renwuyindao_fuben");
    seconds(.5);

    // Its monsters fall, one after the other.
    killAll(role);
    waitFor("renwuyindao_fuben/but_lingqu");
    picture("dungeon_over");
    int64_t before = role.record.gift;
    tap("renwuyindao_fuben/but_lingqu");
    confirm();
    waitForScene(MAP_VILLAGE);
    EXPECT_FALSE(isShown("renwuyindao_fuben"));
    EXPECT_GE(role.record.gift, before);

    // Whoever has been through may sweep it, and buy another entry.
    role.get<demo::Bag>().give(1, 1000, Came::Reward);
    open("Richangfuben");
    waitFor("richangfuben_gerenfuben/but_saodang");
    seconds(.5);
    EXPECT_EQ(text("richangfuben_gerenfuben/lab_shenyu"), "2");
    tap("richangfuben_gerenfuben/but_saodang");
    until("an entry is used", [&] { return text("richangfuben_gerenfuben/lab_shenyu") == "1"; });
    waitFor("huodewupin");
    tap("richangfuben_gerenfuben/btn_goumai");
    seconds(.1);
    picture("dungeon_entries");
    tap("fubengoumai/but_jiang");  // what he has won stands beside it
    tap("fubengoumai/but_goumai");
    confirm();
    until("he has one more", [&] { return text("richangfuben_gerenfuben/lab_shenyu") == "2"; });
    server->advance(24 * 3'600'000);
    until("three come with the day, beside the bought one",
          [&] { return text("richangfuben_gerenfuben/lab_shenyu") == "4"; });
}

TEST_F(Dungeon, ThoseOfHigherLevelsCanBeWonToo) {
    demo::Role& role = enterGrown(60);
    constexpr std::pair<const char*, int32_t> scenes[] = {
        {"item2", 21101}, {"item3", 20401}, {"item4", 20201}, {"item5", 20101}};
    for (auto [row, scene] : scenes) {
        open("Richangfuben");
        tap(std::string("richangfuben_gerenfuben/list_tu/") + row);
        picture("dungeons_high");
        tap("richangfuben_gerenfuben/but_jrfb");
        waitForScene(scene);
        killAll(role);
        waitFor("renwuyindao_fuben/but_lingqu");
        seconds(1);  // the panel fades in
        tap("renwuyindao_fuben/but_lingqu");
        confirm();
        waitForScene(MAP_VILLAGE);
    }
}

// The time for the reward may run out while somebody is asked.
TEST_F(Dungeon, ItsEndAnswersNoQuestionOfOthers) {
    demo::Role& role = enterGrown(60);
    for (bool isInvited : {false, true}) {
        SendEvent(Events::s_jinrufuben, 20300);
        waitForScene(20301);
        killAll(role);
        waitFor("renwuyindao_fuben/but_lingqu");
        seconds(1);  // the panel fades in
        tap("renwuyindao_fuben/but_lingqu");
        waitFor("xinxitishi");
        if (isInvited) role.send(invitedToTeam, int64_t{1}, std::string("Anna"));
        seconds(30);
        waitForScene(MAP_VILLAGE);
        EXPECT_EQ(isShown("xinxitishi"), isInvited);
    }
}

TEST_F(Dungeon, WhoHasLostIsLedOutOfThatOneOnly) {
    demo::Role& role = enterGrown(60);
    SendEvent(Events::s_jinrufuben, 21100);
    waitForScene(21101);
    role.send(dungeonFailed);
    waitFor("xinxitishi");
    picture("dungeon_lost");
    confirm();
    waitForScene(MAP_VILLAGE);

    SendEvent(Events::s_jinrufuben, 20300);
    waitForScene(20301);
    seconds(17);
    EXPECT_EQ(MapUtil::here(), 20301);
}

TEST_F(Dungeon, WhoHoldsTheGateIsRewardedAtOnce) {
    demo::Role& role = enterGrown(20);
    SendEvent(Events::s_jinrufuben, 20700);
    waitForScene(MAP_KELUMEN);
    waitFor("renwuyindao_kelumen");
    seconds(1);
    picture("dungeons_gate");
    EXPECT_FALSE(isShown("renwuyindao_kelumen/but_tuichu"));
    constexpr int32_t potion = 210200001;
    int64_t before = count(potion);
    auto& figure = role.get<demo::Player>();
    demo::dropItems(*figure.scene, {figure.px + 3, figure.py}, {demo::dropped(potion)}, role.record.id);
    killAll(role);
    waitFor("renwuyindao_kelumen/but_tuichu");
    until(
        "he has taken what lies there", [&] { return count(potion) > before; }, 12);
    EXPECT_GE(role.get<demo::Bag>().count(210200113), 1);
    seconds(1);
    picture("dungeons_gate_over");
    stop();
    enterGame();
    waitFor("renwuyindao_kelumen/but_tuichu");
    waitForScene(MAP_VILLAGE);
}

}  // namespace

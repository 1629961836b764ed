#include "Bag.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/session.h"
#include "Tasks.h"

namespace {

using Defence = Play;

TEST_F(Defence, DemonsComeInWavesAndArePaidFor) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Bag>().give(210200120, 1, Came::Reward);
    role.get<demo::Player>().travel(MAP_CAMP, {22, 23});
    waitForScene(MAP_CAMP);
    Hooks::checkNpc(800500362);
    waitFor("npc_huodong_fengmo/but_jinru");
    seconds(1);
    picture("defence");
    tap("npc_huodong_fengmo/but_jinru");
    waitForScene(20901);
    tap("fengmodafang/btn_pt");  // they join in when it begins
    tap("renwuyindao_fengmoda/but_shengji");
    until("the first wave comes", [&] { return text("renwuyindao_fengmoda/lab_bs") == "波数 1/6"; });
    seconds(1);
    EXPECT_EQ(text("renwuyindao_fengmoda/huodesuipian"), "碎片");
    picture("defence_wave");
    for (int i = 0; i < 80 && !isShown("fubentongguai"); ++i, seconds(1)) killAll(role);
    picture("defence_over");
    EXPECT_EQ(text("fubentongguai/lab_js"), "31");
    role.send(defenceEnded, DefenceOver{.kills = 40, .exp = 12000});
    seconds(.2);
    EXPECT_TRUE(isShown("fubentongguai/lab_js")) << "only who has paid for a perfect run is told so";
    tap("fubentongguai/btn_sell");
    waitForScene(MAP_CAMP);
    open("Richangfuben");
    seconds(1);
    EXPECT_TRUE(session<FubenDataControl>().find(MAP_FENGMO)->buynum) << "the reward still waits";
    UIopenManager::closeDialog("Richangfuben");
    Hooks::checkNpc(800500362);
    waitFor("fengmo_lingjiang_list/one_receive");
    seconds(1);
    picture("defence_reward");
    tap("npc_huodong_fengmo_lingjiang/list_gezi/item0/one_receive");

    role.get<demo::Bag>().give(1, 1000, Came::Reward);
    tap("npc_huodong_fengmo/oneFinish");
    confirm();  // who has held it once may pay to have it behind him
    waitFor("fengmo_lingjiang_list/one_receive");
}

TEST_F(Defence, WhoLeavesEarlyKeepsWhatHeHasEarned) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Player>().travel(MAP_CAMP, {22, 23});
    waitForScene(MAP_CAMP);
    auto begin = [&] {
        SendEvent(Events::s_jinrufuben, MAP_FENGMO);
        waitForScene(MAP_FENGMO + 1);
        tap("renwuyindao_fengmoda/but_shengji");
        until("the first wave comes", [&] { return text("renwuyindao_fengmoda/lab_bs") == "波数 1/6"; });
    };
    begin();
    killAll(role);
    seconds(1);
    tap("renwuyindao_fengmoda/but_shengji");
    waitFor("xinxitishi");
    picture("defence_leave");
    confirm();
    waitForScene(MAP_CAMP);
    Hooks::checkNpc(800500362);
    waitFor("fengmo_lingjiang_list/one_receive");
    seconds(1);
    tap("npc_huodong_fengmo_lingjiang/list_gezi/item0/one_receive");
    waitFor("npc_huodong_fengmo/but_jinru");

    role.get<demo::Bag>().give(1, 1000);
    begin();
    tap("renwuyindao_fengmoda/but_tg");
    confirm();
    waitFor("fubentongguai/view_wm");
    seconds(.5);
    picture("defence_perfect");
    EXPECT_FALSE(isShown("fubentongguai/lab_js"));
}

TEST_F(Defence, WhomTheMainLineHasSentMayOnlyLook) {
    constexpr int32_t seal = 100000045;
    demo::Role& role = enterGrown(30);
    role.get<demo::Tasks>().giveUp(100000001);
    role.get<demo::Tasks>().take(seal);
    SendEvent(Events::s_jinrufuben, MAP_FENGMO);
    waitForScene(MAP_FENGMO + 1);
    until("the first wave comes", [&] { return text("renwuyindao_fengmoda/lab_bs") == "波数 1/6"; });
}

}  // namespace

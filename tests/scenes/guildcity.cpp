#include "Bag.h"
#include "features/chat/events.h"
#include "features/guild/city/LongChengControl.h"
#include "gamedata/Battlefield.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/session.h"
#include "Tasks.h"
#include "velm/Button.h"

namespace {

struct GuildCity : Play {
    static LongChengControl& city() { return session<LongChengControl>(); }

    void travel() {
        setDay(role(), 6);  // its first one
        until("its button is there", [] { return Hooks::isHaveOpenBut("longcheng"); });
        open("longcheng");
        waitFor("rongyaolongcheng");
        picture("city");
        tap("rongyaolongcheng/but_wh");
        seconds(.5);
        picture("city_rules");
        tap("longchengguize/but_fh");
        tap("rongyaolongcheng/btn_qianwang");
        waitForScene(MAP_LONGCHENG);
        seconds(1);
        picture("city_square");
    }
    void speakToHisSide() {
        UIopenManager::Open({.type = "mobileChat", .action = MenuParams::OPEN});
        waitFor("mobileChat/but_zhenying");
        seconds(.5);
        tap("mobileChat/but_zhenying");
    }
};

TEST_F(GuildCity, WhoLeavesItHasNoSideToSpeakTo) {
    demo::Role& role = enterGrown(40);
    travel();
    speakToHisSide();
    take(role, MAP_VILLAGE, {20, 20});
    waitForScene(MAP_VILLAGE);
    waitForEnd("mobileChat/but_zhenying");
    EXPECT_TRUE(the<UIButton>("mobileChat/but_zonghe").selected());
}

TEST_F(GuildCity, ItsLordGivesWorkAndItsAccountsPay) {
    demo::Role& role = enterGrown(40);
    travel();
    speakToHisSide();
    std::string heard;
    auto ear = make<Owner>();
    ear->addEvent(Events::MobileZhuKongChat, [to = &heard](const ChatObjVO& line) { *to = line.cont; });
    type("mobileChat/lab_input", "守住城门");
    tap("mobileChat/but_6");
    until("his side hears him", [&] { return heard == "守住城门"; });
    seconds(.2);
    picture("city_chat");
    tap("mobileChat/but_guanbi");
    waitForEnd("mobileChat");

    tapMap({45, 30});
    waitFor("npc_longcheng1");
    seconds(.5);
    picture("city_management");
    tap("npc_longcheng1/but_quanxian");
    waitFor("npc_longcheng2/shop_listy/item0");
    seconds(.5);
    picture("city_rights");
    tap("npc_longcheng2/shop_listy/item0/btn_shao");
    until("the task is published", [] { return city().liangcang.fabuid == 1; });
    EXPECT_FALSE(city().canFaBu());
    EXPECT_GT(city().showTaskTime(), 3500);
    tap("npc_longcheng1/close");

    tapMap({47, 32});
    waitFor("npc_longcheng5");
    seconds(.5);
    picture("city_accounts");
    tap("npc_longcheng5/but_lingqu");
    until("he is paid", [] { return city().shopObj.longbi == 100; });
    EXPECT_EQ(city().shopObj.money, 0);
    tap("npc_longcheng5/close");

    tapMap({42, 28});
    waitFor("longchengbaoge");
    seconds(.5);
    picture("city_shop");
    tap("longchengbaoge/list_shang/item0/btn_queren");
    waitFor("goumai");
    seconds(.5);
    picture("city_buying");
    tap("goumai/but_goumai");
    waitFor("xinxitishi");
    tap("xinxitishi/but_1");
    until("it is bought", [] { return city().shopObj.longbi == 80; });
    EXPECT_EQ(role.get<demo::Bag>().count(210200003), 10);
    EXPECT_EQ(text("longchengbaoge/list_shang/item0/sl_1"), "9/10");
}

TEST_F(GuildCity, ABrickIsTakenFromAnothersWallAndBroughtHome) {
    enterGrown(40);
    travel();
    tapMap({44, 34});
    waitFor("npc_longcheng7");
    seconds(.5);
    picture("city_own_wall");
    tap("npc_longcheng7/but_jianshe2");
    waitFor("npc_longcheng6", 60);
    seconds(.5);
    picture("city_other_wall");
    tap("npc_longcheng6/but_cq");
    until("he has a brick", [] { return city().zhuanInfo.lvl > 0; });
    seconds(.5);
    picture("city_brick");
    tap("npc_longcheng6/but_cq1");
    seconds(2);
    picture("city_way_home");
    waitFor("npc_longcheng7", 60);
    tap("npc_longcheng7/but_jianshe2");
    until("it is part of the wall", [] { return city().zhuanInfo.num == 1; });
    EXPECT_EQ(city().zhuanInfo.lvl, 0);
    EXPECT_GT(city().shopObj.longbi, 0);
}

TEST_F(GuildCity, WhoTakesThePillarRulesOverAllSides) {
    constexpr int64_t sunday = 1800189000000, minute = 60'000;  // 20:30
    demo::Role& grown = enterGrown(40);
    int64_t id = grown.record.id;
    stop();
    server->advance(sunday - 40 * minute - server->now());
    enterGame();
    waitFor("yugao");
    tap("yugao/but_guanbi");
    waitFor("lixianjingyan");  // he was away for days
    seconds(1);
    tap("lixianjingyan/guanbi");  // its cross takes the reward as well
    waitForEnd("lixianjingyan");
    auto role = server->accounts.findRole(id);
    Prompts::exeStr("(36000,800502120,0,0)");  // so his list of tasks leads there
    waitForScene(Map_LCZC);
    server->advance(sunday - 30 * minute - server->now());
    seconds(1);  // whoever waits there needn't come anew
    server->advance(30'000);
    seconds(1);  // until it begins
    seconds(.5);
    picture("city_battle");
    tapMap({26, 30});
    until("he reads who guards it", [] { return isToldOf("先击败它"); });
    killAll(*role);
    until("it is free", [] { return session<Battlefield>().phase.boosdied; });
    tapMap({26, 30});
    until("the pillar is his", [] { return session<Battlefield>().phase.zhanling == myself().getLongChengIndex(); });
    seconds(.5);
    picture("city_pillar");
    role->get<demo::Player>().travel(MAP_LONGCHENG, {42, 32});
    waitForScene(MAP_LONGCHENG);
    open("longcheng");
    waitFor("rongyaolongcheng");
    EXPECT_EQ(text("rongyaolongcheng/lab_mingzi"), myself().nickname);
    EXPECT_TRUE(city().IsMyZhenYing());
    picture("city_master");
    tap("rongyaolongcheng/close");
    tapMap({42, 28});
    waitFor("longchengbaoge");
    seconds(.5);
    picture("city_discount");
    EXPECT_EQ(text("longchengbaoge/list_shang/item0/number_1"), "16");
}

TEST_F(GuildCity, ItsGuardsHaveWorkEveryDay) {
    constexpr int32_t thieves = 500000301;
    constexpr const char* button = "longchenghuwei/btn_chonghzi1";
    demo::Role& role = enterGrown(40);
    travel();
    tapMap({38, 31});
    waitFor(button);
    seconds(.5);
    picture("city_guards");
    tap(button);
    until("he has the task", [&] { return the<Button>(button).label() == "继续任务"; });
    role.get<demo::Tasks>().finish(thieves);
    until("it is done", [&] { return the<Button>(button).label() == "领取奖励"; });
    seconds(.5);
    picture("city_guards_done");
    tap(button);
    until("he is paid, and the next one waits", [&] { return the<Button>(button).label() == "接受任务"; });
    EXPECT_EQ(city().shopObj.longbi, 15);
}

}  // namespace

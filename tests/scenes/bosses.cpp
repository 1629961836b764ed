#include "Bosses.h"
#include "Bag.h"
#include "base/amf.h"
#include "base/lists.h"
#include "combat/attackRules.h"
#include "Deeds.h"
#include "Drop.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/bosses/hub/events.h"
#include "features/items/bag/messages.h"
#include "features/opsactivities/bosses/events.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "killAll.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/UIopenManager.h"
#include "script/Script.h"
#include "session/events.h"
#include "session/messages.h"
#include "Tasks.h"
#include "velm/UIButton.h"
#include "velm/UILabel.h"
#include "world/entities/ThingUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

namespace {

struct Bosses : Play {
    demo::Role* role = nullptr;
    void enter(int32_t lvl) {
        role = &enterGrown(lvl);
        seconds(1);
    }
    void openTab(int tab) {
        open("yongzhezhilu", tab);
        waitFor("jizhanboss");
    }
    void killBosses() {
        ::killAll(role->get<demo::Player>(), isBoss);
        seconds(1);
        UIopenManager::closeDialog("vipshengji");  // they may bring another VIP level
    }
};

TEST_F(Bosses, TheirWindowLeadsToThemAndTellsWhenTheyComeBack) {
    enter(12);
    openTab(2);
    picture("bosses");
    EXPECT_EQ(the<UIButton>("yongzhezhilu_xiyou/but_map1").label(), "幽林");
    tap("yongzhezhilu_xiyou/check_tixing");
    seconds(1);
    tap("yongzhezhilu_xiyou/but_map1");
    waitForScene(MAP_WOOD);
    seconds(1);

    killBosses();
    until("a stele stands there", [] { return ThingUtil::getThingsByKind(AnKind::SHIBEI).size() == 1; });
    seconds(1);
    picture("bosses_stele");
    openTab(2);
    until("it is known when it comes back",
          [&] { return the<UIButton>("yongzhezhilu_xiyou/but_map1").label().ends_with("后复活"); });
    EXPECT_TRUE(the("yongzhezhilu_xiyou/check_tixing").selected());
    picture("bosses_killed");
    const char* mark = "yongzhezhilu_xiyou/list_boss/item0/img_jisha2";
    EXPECT_TRUE(isShown(mark));
    EXPECT_EQ(Script::eval("BossTiaoZhanMangeS.getShowDic('jingdian')[1][0].st").text(), "2");
    until(
        "it is back before his eyes", [&] { return !isShown(mark); }, 70);

    // While his story sends him after one, the window shows that one first.
    auto& tasks = role->get<demo::Tasks>();
    if (auto story = tasks.ofType(TaskTrackItemVO::T_truck)) tasks.giveUp(story->id);
    tasks.take(100000128);
    setDay(*role, 7);  // its temple opens then
    until("he hunts it", [] { return BossTiaoZhanMangeS::isTeshuTask(); });
    UIopenManager::closeDialog("yongzhezhilu");
    openTab(0);
    until("it is chosen", [&] { return text("yongzhezhilu_xiyou/lab_name").starts_with("骷髅领主"); });
    EXPECT_TRUE(the<UIButton>("jizhanboss/but_fuben").disabled());
    ASSERT_TRUE(demo::useBossScrolls(*role, 3));
    until("he can't pay for the way there", [] { return !BossTiaoZhanMangeS::isTeshuTask(); });
    UIopenManager::closeDialog("yongzhezhilu");
    openTab(0);
    EXPECT_FALSE(the<UIButton>("jizhanboss/but_fuben").disabled());
}

TEST_F(Bosses, SomeCorpsesHaveTheirPrice) {
    constexpr int32_t charm = 210200165;
    enter(32);
    auto& player = role->get<demo::Player>();
    player.travel(11301, {13, 13});
    waitForScene(11301);
    seconds(2);
    killBosses();
    waitFor("kewajue");
    seconds(2);
    picture("corpse");
    tap("kewajue");
    confirm();
    EXPECT_EQ(role->get<demo::Bag>().count(charm), 0);
    role->get<demo::Bag>().give(charm, 1);
    seconds(3);
    tap("kewajue");
    waitFor("xinxitishi");
    for (int steps = 0; steps < 5; ++steps) {
        avatar().moveBydir(3);
        seconds(.4);
    }
    confirm();
    until("he goes back and digs", [&] { return !role->get<demo::Bag>().count(charm); });
}

TEST_F(Bosses, TemplesTakeScrollsAndShowWhoIsThere) {
    enter(32);
    openTab(1);
    EXPECT_EQ(text("yongzhezhilu_xiyou/lab_tiaojian"), "无");
    tap("yongzhezhilu_xiyou/list_boss/item1");
    seconds(.5);
    EXPECT_EQ(text("yongzhezhilu_xiyou/lab_tiaojian"), "神殿机会x1");
    picture("bosses_levels");
    openTab(0);
    picture("bosses_world");
    EXPECT_EQ(text("yongzhezhilu_shijie/lab_shenyu"), "3/5");
    constexpr int32_t coins = 4;
    role->get<demo::Bag>().give(coins, 1000, Came::Reward);
    uint32_t missing = the<UILabel>("yongzhezhilu_shijie_list/lab_dj").color();
    tap("yongzhezhilu_shijie_list/lab_dm1");  // who has no token yet may buy one
    waitFor("goumai");
    seconds(.5);
    picture("bosses_token");
    tap("goumai/but_goumai");
    confirm();
    seconds(1);
    EXPECT_NE(the<UILabel>("yongzhezhilu_shijie_list/lab_dj").color(), missing);
    tap("yongzhezhilu_shijie_list/lab_dm1");
    waitForScene(MAP_DABAO_MAX);
    seconds(1);
    picture("bosses_temple");
    auto& player = role->get<demo::Player>();
    EXPECT_FALSE(player.scene->near<demo::Monster>(player.cell(), 6).empty()) << "one arrives near a boss";
    until("he goes on to it", [] { return fight().isHook(); });
    for (const auto& thing : player.scene->things) {
        Thing* seen = thing->as<demo::Monster>() ? ThingUtil::getThingById(thing->id) : nullptr;
        EXPECT_TRUE(!seen || canAttack(seen)) << thing->id;
    }
    killBosses();
    seconds(2);
    picture("bosses_temple_killed");

    openTab(0);
    auto isEmpty = [&] { return text("yongzhezhilu_shijie_list/lab_num").find(">0<") != std::string::npos; };
    until("one sees that nobody is there", isEmpty);
    until(
        "they are back before his eyes", [&] { return !isEmpty(); }, 70);
    demo::useBossScrolls(*role, 3);
    openTab(1);
    tap("yongzhezhilu_xiyou/list_boss/item1");
    seconds(.5);
    tap("yongzhezhilu_xiyou/but_map1");
    seconds(1);
    EXPECT_TRUE(isShown("jizhanboss")) << "who has no scroll left can choose another one";
}

// By the first place of each row of the lists. Who may not strike him reads why, and fights nobody else.
TEST_F(Bosses, WhoIsTakenToOneByNameGoesOnToHim) {
    constexpr int32_t guardian = 500960004;
    enter(38);
    setDay(*role, 7);
    seconds(2);
    auto& player = role->get<demo::Player>();
    auto strikes = [&](int32_t boss) {
        return player.scene && any(player.scene->things, [&](const auto& thing) {
                   auto* foe = thing->template as<demo::Monster>();
                   return foe && foe->record.cid == boss && foe->record.killer == player.id;
               });
    };
    for (const Value::Field& row : table("scene_elite").fields()) {
        int32_t boss = row.key.i(), tab = row.value["scene"].size() ? session<BossTiaoZhanMangeS>().getIndexs(boss) : 0;
        if (!tab) continue;
        const Value &door = row.value["path"][0], &station = table("post")[door[0].i()];
        if (int32_t price = station["type1"][door[1].i()].i()) role->get<demo::Bag>().give(price, 2);
        openTab(tab);
        tap("yongzhezhilu_xiyou/but_map1");
        until("he strikes " + row.value.s("name"), [&] { return strikes(boss); });
        player.travel(MAP_VILLAGE, {20, 20});
        waitForScene(MAP_VILLAGE);
        seconds(1);
    }
    demo::useBossScrolls(*role, static_cast<int32_t>(MoneyUtil::bossScrolls()));
    player.travel(11301, {13, 13});
    waitForScene(11301);
    seconds(1);
    BossTiaoZhanMangeS::walk(11301, guardian);
    until("he reads why", [] { return isToldOf("神殿机会不足"); });
    EXPECT_FALSE(fight().isHook());
    for (int taps = 0; taps < 2; ++taps)
        for (Thing* foe : ThingUtil::getThingsByKind(AnKind::MONSTER))
            if (foe->data().cid == guardian) avatar().clickThing(*foe);
    seconds(4);
    EXPECT_FALSE(fight().isHook()) << "nor does a tap on him lead to others";
}

TEST_F(Bosses, SomeAreFoughtAlone) {
    enter(22);
    openTab(3);
    picture("bosses_personal");
    tap("yongzhezhilu_gerenfuben/intomap");  // it opens with one for everybody
    waitForScene(22001);
    seconds(1);
    auto& player = role->get<demo::Player>();
    ItemRecord rare{};
    rare.cid = 210200102;
    demo::noteDrops(*player.scene->near<demo::Monster>(player.cell(), 60).at(0), player.id, {rare});
    killBosses();
    waitFor("renwuyindao_fuben/but_lingqu");
    seconds(1);
    openTab(6);
    EXPECT_NE(text("yongzhezhilu_diaoluo_list/lab_zhiwei").find("勇者卷轴"), std::string::npos);
    picture("bosses_drops");
}

TEST_F(Bosses, TheirPointsRaiseAShield) {
    enter(25);
    open("bossjifen");
    waitFor("yongzhetaozhuang/but_jihuo");
    picture("bosses_shield_none");
    tap("yongzhetaozhuang/but_jihuo");
    waitFor("yongzhetaozhuang/but_shengji");
    EXPECT_EQ(text("yongzhetaozhuang/clip_lab"), "0/60");
    tap("yongzhetaozhuang/but_shengji");
    waitFor("chibang_huode");
    seconds(1);
    picture("bosses_shield_ways");
    tap("chibang_huode/close");
    for (int i = 0; i < 5; ++i) demo::did(*role, demo::Deed::Killed, 500960001);
    until("there are points", [&] { return text("yongzhetaozhuang/clip_lab") == "75/60"; });
    seconds(1);
    tap("yongzhetaozhuang/but_shengji");
    until("it has risen", [&] { return text("yongzhetaozhuang/name_lab") == "屠魔之盾·2阶"; });
    EXPECT_EQ(text("yongzhetaozhuang/clip_lab"), "15/100");
    seconds(2);
    picture("bosses_shield");
}

TEST_F(Bosses, WhoHuntsThemIsRewarded) {
    enter(32);
    for (int32_t boss : {500960001, 500960003, 500960002}) demo::did(*role, demo::Deed::Killed, boss);
    seconds(1);
    tap("xiaoditu/but_dakai");
    seconds(1);
    picture("bosses_buttons");
    tap("youshang/btn_quanmingboss");
    waitFor("kaifu_boss/but_lq");
    seconds(1);
    picture("bosses_all_people");
    tap("kaifu_boss/but_lq");
    waitFor("kaifu_boss/but_jisha");
    closeNotices();
    EXPECT_TRUE(isShown("kaifu_boss/list_item/item0/yijisha")) << "one of the next two was killed";
    EXPECT_FALSE(isShown("kaifu_boss/list_item/item1/yijisha"));
    picture("bosses_all_people_next");

    tap("boss_kuanghuan/btn_xiyou");
    waitFor("kaifu_xiyou");
    seconds(1);
    picture("bosses_trials");
    tap("kaifu_xiyou/list_xz/item0/btn_qw");
    waitFor("kaifu_xiyou/list_xz/item0/yilingqu");
    closeNotices();
    tap("kaifu_xiyou/list_xz/item1/btn_qw");
    waitFor("yongzhezhilu_shijie");

    open("bossshousha");
    waitFor("huodong_bossshousha");
    tap("huodong_bossshousha/btnbox/item1");
    seconds(1);
    picture("bosses_first_kills");
}

TEST_F(Bosses, WhoLooksLikeAListedOneStandsForHim) {
    constexpr int32_t listed = 500910009, twin = 500919999, lair = 10120;
    enter(32);
    Value monsters = table("robot");
    monsters.set(std::to_string(twin), Value::object({{"name", "双子飞龙"}, {"jid", listed}}));
    Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{"robot", monsters}})));
    auto& bosses = session<BossTiaoZhanMangeS>();
    EXPECT_EQ(bosses.getIndexs(twin), BossTiaoZhanMangeS::tabOf(listed));
    EXPECT_EQ(bosses.gotoIndex, listed);
    EXPECT_FALSE(bosses.getDieTimeNum(listed, lair));
    SendEvent(Events::boss_died, lair, twin);
    EXPECT_TRUE(bosses.getDieTimeNum(listed, lair));
}

TEST_F(Bosses, TrophiesAreHandedIn) {
    enter(32);
    for (int i = 0; i < 3; ++i) demo::did(*role, demo::Deed::Killed, 500960002);
    seconds(1);
    openPage(2015, "bossshoulie");
    tap("bossshoulie/list_item/item2/btn_duihuan");
    until("points have come", [&] { return text("bossshoulie/lab_jifen") == "当前积分：3"; });
    closeNotices();
    tap("bossshoulie/list_item/item1/btn_duihuan");
    until("the first chest can be opened", [&] { return text("bossshoulie/lab_bx1") == "可领取"; });
    closeNotices();
    picture("bosses_trophies");
    tap("bossshoulie/clip_bx1");
    until("the chest is open", [&] { return text("bossshoulie/lab_bx1") == "已领取"; });

    role->get<demo::Bag>().give(210204113, 4);
    SendEvent(Events::send_bosssing_award, 210200001, 1);
    SendEvent(Events::send_bosssing_award, 210200113, 3);
    until("each of two quick ones counts for itself", [&] { return text("bossshoulie/lab_jifen") == "当前积分：9"; });
}

TEST_F(Bosses, WhoIsAwaitedIsSeenBesideTheBag) {
    enter(12);
    SendEvent(Events::sendBosstixing, 500910003, true);
    waitFor("mobile_shang/btn_boss");
    seconds(1);
    picture("bosses_awaited");
    tap("mobile_shang/btn_boss");
    waitFor("bossshuaxin/btnbox/item0/yfh");
    seconds(1);
    picture("bosses_reminders");
    tap("bossshuaxin/btnbox/item0");
    waitFor("yongzhezhilu_xiyou");
    EXPECT_FALSE(isShown("bossshuaxin"));
}

TEST_F(Bosses, GuidesTellWhoIsLeftOnTheIslandAndInTheVilla) {
    enter(32);
    passDays(5. / 24);  // all of them have come today
    auto& player = role->get<demo::Player>();
    player.travel(role->server.world.scene(MAP_PELMAR), {10, 22});
    waitForScene(MAP_PELMAR);
    tap("renwuyindao_2/btn_dabao");
    waitFor("renwuyindao_pelmar_list");
    seconds(1);
    picture("bosses_villa");
    auto lord = text("renwuyindao_pelmarshanzhuang1/list_boss/item1/lab_time1");
    EXPECT_TRUE(lord.starts_with("1379分")) << lord;  // he comes again tomorrow evening
    constexpr int32_t stranger = 500910003;           // the table of the villa doesn't name him
    role->send(listElites, MAP_PELMAR, std::vector<EliteMonster>{{500960031}, {stranger}, {500960032, 0, 2000}});
    seconds(1);
    EXPECT_FALSE(isShown("renwuyindao_pelmarshanzhuang1/list_boss/item2"));
    killBosses();
    until("they are gone", [&] { return text("renwuyindao_pelmar_list/lab_time1") == "已被击败"; });

    player.travel(role->server.world.scene(Map_BIRNAL), {28, 38});
    waitForScene(Map_BIRNAL);
    waitFor("renwuyindao_birnalboss");
    seconds(1);
    picture("bosses_island");
    auto left = [&] { return text("renwuyindao_birnalboss/list_boss/item2/lab_time1"); };
    EXPECT_EQ(left(), "剩余2只");
    player.travel(role->server.world.scene(13530), {10, 10});
    waitForScene(13530);
    seconds(1);
    killBosses();
    closeNotices();
    EXPECT_EQ(left(), "剩余0只");
}

TEST_F(Bosses, OneGuardsAChest) {
    enter(32);
    server->advance(475 * 60'000);  // midnight is near
    openTab(4);
    picture("bosses_treasure");
    tap("richangfuben_xiuluobaozang/but_jrfb");
    waitForScene(MAP_XIULUO);
    waitFor("renwuyindao_xiuluobaozang");
    seconds(1);
    killBosses();
    until("it is known", [&] { return text("renwuyindao_xiuluobaozang/lab_bosszt") == "已被击杀"; });
    tap("renwuyindao_xiuluobaozang/but_jiangli");
    waitFor("baoxiang/but_kaiqi");
    seconds(1);
    server->held = {openXiuluo};
    tap("baoxiang/but_kaiqi");
    seconds(3);
    server->held.clear();
    role->send(openXiuluo, ChestPrize{.opens = 1});  // none of the prizes
    until("the light rests", [&] { return text("baoxiang/lab_xhby") == "今日还可开启4次"; });
    EXPECT_FALSE(tapAtOnce("baoxiang/but_kaiqi")) << "until then it was free";
    closeNotices();
    picture("bosses_chest");
    server->advance(5 * 60'000);
    until("it is full again", [&] { return text("baoxiang/lab_xhby") == "今日还可开启5次"; });
    server->advance(24 * 3'600'000);
    waitForEnd("baoxiang");  // its guard is back
    seconds(1);
    killBosses();
    until("he is down again", [&] { return text("renwuyindao_xiuluobaozang/lab_bosszt") == "已被击杀"; });
    tap("renwuyindao_xiuluobaozang/but_jiangli");
    waitFor("baoxiang");
    role->get<demo::Player>().travel(MAP_VILLAGE, {20, 20});
    waitForEnd("baoxiang/but_kaiqi");
}

TEST_F(Bosses, GuildsHaveTheirOwn) {
    enter(32);
    makeGuild(*role);
    SendEvent(Events::s_jinrufuben, MAP_HANGHUIBOSS);
    waitForScene(23601);
    waitFor("renwuyindao_guaiwudiaoluo");
    until("the guide knows the boss",
          [&] { return text("renwuyindao_guaiwudiaoluo/lab_time1") == "行会公敌 已经出现"; });
    picture("bosses_guild");
    seconds(2);
    killBosses();
    waitFor("huodong_wancheng");
    auto& player = role->get<demo::Player>();
    EXPECT_TRUE(player.scene->near<demo::Drop>(player.cell(), 10).empty()) << "he has picked up first";
    seconds(.5);
    picture("bosses_guild_over");
    tap("huodong_wancheng/but_que");
    until("it is dead", [&] { return text("renwuyindao_guaiwudiaoluo/lab_time1") == "行会公敌 已被击杀"; });
    tap("renwuyindao_guaiwudiaoluo/but_jrxc");
    waitForScene(23602);
    until("the next one waits", [&] { return text("renwuyindao_guaiwudiaoluo/lab_time1") == "行会宿敌 已经出现"; });
    tap("renwuyindao_guaiwudiaoluo/but_tuichu");
    waitForScene(MAP_VILLAGE);

    SendEvent(Events::s_jinrufuben, MAP_SHOUWEI);
    waitForScene(23701);
    waitFor("renwuyindao_shouwei");
    for (int wave = 1; wave <= 4; ++wave) {
        until("the next wave comes",
              [&] { return text("renwuyindao_shouwei/lab_dq") == "第" + std::to_string(wave) + "/4波"; });
        seconds(1);
        if (wave == 2) picture("bosses_guild_waves");
        killAll(*role);
    }
    stop();
    enterGame();  // who comes back to the end of it is led out all the same
    waitForScene(MAP_VILLAGE);
}

// On week days of their own, once the first days of the server are over.
TEST_F(Bosses, SomeAreForPlayersOfAllServers) {
    constexpr int64_t hour = 3'600'000, toLateEvening = 7 * hour + hour / 2, toMorning = 10 * hour + hour / 2 - 30'000;
    server->setDay(8);
    server->advance(toLateEvening);
    enter(40);
    open("sangshi", 2);
    waitFor("yongzhezhilu_liebiao");
    auto time = [&] { return text("yongzhezhilu_liebiao_zuo/lab_time"); };
    until("it tells the day on which they come next", [&] { return time() == "星期六10:00开启"; });
    EXPECT_FALSE(isShown("yongzhezhilu_liebiao_zuo/yijisha"));  // nobody has killed any
    server->advance(toMorning);
    until(
        "they come at ten", [&] { return time() == "正在进行"; }, 40);
    picture("bosses_foreign");
    tap("yongzhezhilu_liebiao/lab_dm");
    waitForScene(MAP_KFBOSS);
    EXPECT_FALSE(isShown("kuafurongyao"));
    seconds(1);
    auto& player = role->get<demo::Player>();
    demo::hurt(*player.scene->near<demo::Monster>(player.cell(), 60).at(0), 1500, demo::Hurt::Plain, player);
    until("it counts, with what he does by himself",
          [&] { return std::stoi(text("renwuyindao_kuafuboss/lab_sh")) >= 1500; });
    until("he is the first", [&] { return text("renwuyindao_kuafuboss/lab_zjpaiming") == "1"; });
    picture("bosses_battlefield");
    open("sangshi", 2);
    until("he lives", [&] { return text("yongzhezhilu_liebiao/boss_img") == "赤焰龙王"; });
    killAll(*role);
    until("who looks at the list sees that he has fallen",
          [&] { return text("yongzhezhilu_liebiao/boss_img") == "寒渊巫妖"; });
    constexpr int32_t won = 210200142;
    int64_t before = heldOf(won);
    for (int64_t owner : {player.id, demo::forAll, int64_t{0}})
        demo::dropItems(*player.scene, player.cell(), {demo::dropped(won)}, owner);
    UIopenManager::closeDialog("sangshi");
    tap("renwuyindao_kuafuboss/but_tuichu");
    waitForScene(MAP_CAMP);
    seconds(3);
    EXPECT_EQ(heldOf(won), before + 2) << "what he has won comes along, and nothing that was thrown away";
    open("sangshi", 2);
    until("the other one is still there", [&] { return text("yongzhezhilu_liebiao/boss_img") == "寒渊巫妖"; });
    EXPECT_EQ(time(), "星期日10:00开启");
    SendEvent(Events::zhenying_join, MAP_KFBOSS);
    until("nobody is sent to where he isn't", [] { return isToldOf("首领现在不在"); });
}

}  // namespace

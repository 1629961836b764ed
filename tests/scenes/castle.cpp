#include "Bag.h"
#include "base/lists.h"
#include "Battle.h"
#include "config/GlobalConfig.h"
#include "features/chat/messages.h"
#include "features/companions/wardrobe/messages.h"
#include "features/guild/city/messages.h"
#include "gamedata/EqConst.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Guilds.h"
#include "Hours.h"
#include "Mailbox.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "script/session.h"
#include "velm/Button.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "velm/View.h"
#include "world/entities/SceneEffect.h"
#include "world/entities/ThingSprite.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"

namespace {

struct CastleSiege : Play {
    static constexpr int32_t pearl = 500930031;  // which is never beaten
    demo::Role* role = nullptr;

    void takePrize() {
        waitFor("huodewupin");
        tap("huodewupin/btn_lq");
    }
};

TEST_F(CastleSiege, TheGuildWithTheMostPointsHoldsTheCastleAndIsRewarded) {
    role = &enterGrown(60);
    makeGuild(*role);
    open("wangchengzhengba");
    picture("castle_vacant");
    EXPECT_EQ(text("wangchenzhengba_qianwang/lab_time"), "今日19:00-21:30攻城");
    tap("wangchenzhengba_qianwang/but_guize");
    seconds(.5);
    picture("castle_rules");
    tap("wangchenzhengba_guize/but_fh");
    tap("wangchenzhengba_qianwang/btn_qianwang");
    waitForScene(MAP_TOLVEK_B);
    seconds(1);
    picture("castle_outside");
    waitFor("npc_gongcheng");  // he is led there
    seconds(.5);
    picture("castle_herald");
    EXPECT_EQ(text("npc_gongcheng/lab_daoju"), "拥有攻城令：0");

    enterAt(21, 29);
    open("wangchengzhengba");
    tap("wangchenzhengba_qianwang/btn_qianwang");
    waitForScene(MAP_TOLVEK);
    seconds(1);
    killAll(*role);
    tap("zhaojibangzhong");  // who leads a guild can call it there
    until("the guild holds the castle", [&] { return text("renwuyindao_gongcheng/fact_name") == "占领行会 青云阁"; });
    picture("castle_siege");
    waitFor("hd_jiesuan/tolvek", 60);
    seconds(.5);
    picture("castle_over");
    EXPECT_EQ(text("hd_jiesuan/tolvek/lab_3"), "占领行会：青云阁");
    tap("hd_jiesuan/tolvek/but_que");
    waitForScene(MAP_CAMP);
    EXPECT_TRUE(RedDot::isOn("wangchengzhengba")) << "its rewards wait";

    open("wangchengzhengba");
    picture("castle_owner");
    EXPECT_EQ(text("wangchenzhengba_qianwang/hanghui"), "青云阁");
    tap("wangchenzhengba_qianwang/but_jiangli");
    until("he has his reward", [&] { return role->get<demo::Bag>().count(210200142) == 5; });
    takePrize();
    tap("wangchengzhengba/btn_3");
    waitFor("tolchengwangzuo_list");
    seconds(.5);
    picture("castle_throne");
    auto& grade = dynamic_cast<View&>(*the<List>("tolchengwangzuo/list_wz").getCell(0));
    DevicePoint claim = grade.getComp("btn_yici")->devicePlace(20, 20);
    touch(Input::Press, claim);
    touch(Input::Release, claim);
    until("he has that of the throne", [&] { return role->get<demo::Bag>().count(210200142) == 8; });
    EXPECT_TRUE(any(session<OwnTitles>().all, [](const OwnTitle& title) { return title.id == 1000221; }));
    until("it is his only once",
          [&] { return the<Button>("tolchengwangzuo/list_wz/item0/btn_yici").label() == "已领取"; });
    takePrize();

    open("mobaichengzhu");
    tap("mobaichengzhu/btn_mobai");
    until("he has worshipped", [&] { return text("mobaichengzhu/lab_num") == "9/10"; });
    seconds(1);
    picture("castle_worship");

    constexpr int32_t summons = 210200074;
    makeGuild(*role);  // another one, which may attack the first
    role->get<demo::Bag>().give(summons, 1, Came::Reward);
    role->get<demo::Player>().travel(MAP_TOLVEK_B, {29, 12});
    waitForScene(MAP_TOLVEK_B);
    Hooks::checkNpc(800500455);
    waitFor("npc_gongcheng");
    seconds(.5);
    tap("npc_gongcheng/but_wcrw");
    until("all hear that his guild has signed up", [] { return isToldOf("报名了王城争霸"); });
    EXPECT_FALSE(role->get<demo::Bag>().count(summons));
}

TEST_F(CastleSiege, ItsLordHasTitleRobeAndMountAsLongAsHeReigns) {
    constexpr int32_t title = 1000200, antlion = 600100001, dragon = 104501213;
    role = &enterGrown(60);
    role->get<demo::Bag>().wearNew(antlion);
    int32_t robe = 103013010 + role->record.gender;
    makeGuild(*role);
    enterAt(21, 29);
    role->get<demo::Player>().travel(MAP_TOLVEK, {28, 38});
    waitForScene(MAP_TOLVEK);
    killAll(*role);
    waitFor("hd_jiesuan/tolvek", 80);
    tap("hd_jiesuan/tolvek/but_que");
    waitForScene(MAP_CAMP);
    EXPECT_EQ(std::ranges::count(role->get<demo::Mailbox>().letters, "王城争霸", &demo::Mailbox::Letter::title), 1);
    closeNotices();

    open("yichu");
    tap("yichu_shizhuang/list_sd/item4");
    seconds(.5);
    picture("castle_robe");
    tap("yichu_shizhuang/btn_cd");
    seconds(.5);
    the<List>("hanghui_cangkutips/list_xz").selectedIndex(0);
    until("he wears its robe", [&] { return myself().equips[EqConst::SHIZ] == robe; });
    UIopenManager::closeDialog("yichu");
    ConnectionManager::getConnection().Send(wearOutfit, SequenceUtil::shizhuang + 123, int32_t{0});
    if (!role->record.mountsid) ConnectionManager::getConnection().Send(mountOrDismount);
    until("he rides its dragon", [] { return myself().mountsid == dragon; });
    ConnectionManager::getConnection().Send(Events::s_addtitle, title, int32_t{0});
    until("its title is over his head", [] { return myself().tilte == std::vector{title}; });

    stop();
    demo::Role& next = server->accounts.createRole(server->accounts["rival"], {"风清扬", 1, 1});
    server->get<demo::Guilds>().all[0].leader = next.record.id;  // while he is away
    enterGame();
    until("he rides his own again", [] { return myself().mountsid == antlion; });
    EXPECT_FALSE(myself().equips[EqConst::SHIZ]);
    EXPECT_TRUE(myself().tilte.empty());
    auto outfits = [](const demo::Role& lord) { return lord.get<demo::Bag>().list(SequenceUtil::shizhuang).items; };
    EXPECT_TRUE(outfits(*role).empty());
    EXPECT_EQ(outfits(next).size(), 2);
}

TEST_F(CastleSiege, AGuildThatIsDissolvedLeavesItToTheNextBest) {
    role = &enterGrown(60);
    makeGuild(*role);
    enterAt(21, 28);
    demo::Player& player = role->get<demo::Player>();
    player.travel(MAP_TOLVEK, {28, 38});
    waitForScene(MAP_TOLVEK);
    waitFor("renwuyindao_gongcheng/fact_name");
    killAll(*role);
    auto holder = [&] { return text("renwuyindao_gongcheng/fact_name"); };
    until("his guild holds it", [&] { return holder() == "占领行会 青云阁"; });
    makeGuild(*role);  // another one, with fewer points
    player.scene->spawn(500910001, player.cell());
    killAll(*role);
    seconds(2);
    EXPECT_EQ(holder(), "占领行会 青云阁");
    auto& guilds = server->get<demo::Guilds>().all;
    guilds.erase(guilds.begin());
    until("the next one holds it", [&] { return holder() == "占领行会 青云阁2"; });
}

TEST_F(CastleSiege, AnArrowLeadsToTheWalls) {
    constexpr ThingKey arrow{AnKind::T_EFFECT, 6000};
    role = &enterGrown(60);
    role->get<demo::Player>().travel(MAP_TOLVEK_B, {29, 12});
    waitForScene(MAP_TOLVEK_B);
    seconds(1);
    EXPECT_FALSE(session<ThingSprite>().getThing(arrow));
    enterAt(20, 5);
    seconds(2);
    EXPECT_TRUE(session<ThingSprite>().getThing(arrow));
    picture("castle_arrow");
}

TEST_F(CastleSiege, ItsHourCallsWhoeverIsOldEnough) {
    role = &enterGrown(70);
    makeGuild(*role);
    enterAt(18, 59);
    waitFor("huodongqianwang", 70);
    constexpr int32_t onlyShown = 10, dragonCityIsOver = 323;
    role->chat->send(chatNoticeCame, onlyShown, dragonCityIsOver);
    seconds(.5);
    EXPECT_TRUE(isShown("huodongqianwang")) << "it was called to the castle";
    picture("castle_call");
    role->get<demo::Player>().travel(Map_LCZC, {28, 40});
    waitForScene(Map_LCZC);
    EXPECT_FALSE(isShown("huodongqianwang")) << "it doesn't lie over another battle";
    role->get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    waitFor("huodongqianwang");
    tap("huodongqianwang/btn_qianwang");
    waitForScene(MAP_TOLVEK);
    role->get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    seconds(1);
    EXPECT_FALSE(isShown("huodongqianwang")) << "he has answered";
    constexpr int32_t dragonCityBegins = 321;
    role->chat->send(chatNoticeCame, onlyShown, dragonCityBegins);
    waitFor("huodongqianwang");
    role->get<demo::Player>().travel(MAP_LONGCHENG, {30, 30});
    waitForScene(MAP_LONGCHENG);
    EXPECT_FALSE(isShown("huodongqianwang")) << "he has gone there by himself";
}

TEST_F(CastleSiege, NobodyIsInvitedToWhatIsOverWhoeverHasSaidSo) {
    role = &enterGrown(70);
    constexpr int32_t onlyShown = 10, dragonCityBegins = 321;
    role->chat->send(chatNoticeCame, onlyShown, dragonCityBegins);
    waitFor("huodongqianwang");
    server->held = {chatNoticeCame};
    server->advance((demo::secondsUntil(*server, 2200) + 1) * 1000);
    GlobalConfig::serverTime(server->now());
    waitForEnd("huodongqianwang");
}

TEST_F(CastleSiege, TheGateOpensWhenItsGuardianFalls) {
    role = &enterGrown(60);
    role->get<demo::Player>().travel(MAP_TOLVEK_B, {29, 12});
    waitForScene(MAP_TOLVEK_B);
    auto leadsTo = [](int32_t scene) {
        bool isOpen = false;
        session<ThingSprite>().eachThing([&](Thing& thing) {
            auto* exit = dynamic_cast<SceneExit*>(&thing);
            isOpen |= exit && exit->visible && exit->target() == scene;
        });
        return isOpen;
    };
    until("the gate is closed", [&] { return !leadsTo(MAP_TOLVEK); });
    EXPECT_TRUE(leadsTo(MAP_THRONE));
    seconds(1);
    picture("castle_guardian");
    killAll(*role);
    until("it is open", [&] { return leadsTo(MAP_TOLVEK); });
    seconds(2);
    picture("castle_gate");
}

TEST_F(CastleSiege, OnTheSquareExperienceComesByItself) {
    role = &enterGrown(20);
    role->get<demo::Player>().travel(MAP_THRONE, {29, 24});
    waitForScene(MAP_THRONE);
    waitFor("paodian");
    until("some has come", [&] { return text("diaoxiang/lab_jysx") == "本次已获得经验：620"; });
    seconds(2);
    picture("castle_square");
    tap("diaoxiang/btn_gb");
    role->get<demo::Player>().travel(MAP_CAMP, {29, 24});
    waitForScene(MAP_CAMP);
    EXPECT_FALSE(isShown("paodian"));
    role->get<demo::Player>().travel(MAP_THRONE, {29, 24});
    waitForScene(MAP_THRONE);
    waitFor("diaoxiang/btn_gb");  // he has closed it for that visit
}

TEST_F(CastleSiege, WhoeverHoldsThePillarLeadsInTheDragonCity) {
    server->setDay(7);
    role = &enterGrown(60);
    constexpr int twoDays = 48;  // until Sunday
    enterAt(21 + twoDays, 58);
    SendEvent(Events::zhenying_join, Map_LCZC);
    waitForScene(Map_LCZC);
    seconds(.5);
    EXPECT_EQ(text("renwuyindao_longcheng/hdsj"), "准备时间：");
    until(
        "it is fought", [&] { return text("renwuyindao_longcheng/hdsj") == "活动时间："; }, 60);
    killAll(*role);
    waitFor("renwuyindao_longcheng/but_longzhu");
    role->get<demo::Player>().travel(Map_LCZC, {27, 32});
    seconds(.5);
    ConnectionManager::getConnection().Send(occupyCity);
    until("his side holds it", [&] { return text("renwuyindao_longcheng/lab_yizl") == "龙柱归属 白虎"; });
    picture("dragon_war");
    tap("renwuyindao_longcheng/but_tuichu");
    seconds(.5);
    picture("dragon_players");
    demo::Account& rival = server->accounts["rival"];
    rival.isp = 1;
    demo::Battle::in(*server, Map_LCZC)->score(server->accounts.createRole(rival, {"风清扬", 1, 1}), 1000);
    server->advance(80 * 1000);
    waitFor("longcheng_jiesuan");
    seconds(.5);
    picture("dragon_over");
    EXPECT_EQ(text("longcheng_jiesuan/lab_9"), "优胜阵营 青龙　积分 1000　你的阵营第2名");
    stop();
    enterGame();
    waitFor("longcheng_jiesuan");  // what he has missed leads him out as well
    seconds(.5);
    tap("longcheng_jiesuan/btn_zidong");
    waitForScene(MAP_CAMP);
}

}  // namespace

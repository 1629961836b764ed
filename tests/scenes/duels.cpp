#include "Duels.h"
#include "combat/attackRules.h"
#include "combat/FightConfig.h"
#include "combat/FightControl.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/dungeons/team/messages.h"
#include "Fighter.h"
#include "gamedata/CoolManager.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "log.h"
#include "Meeting.h"
#include "net/ConnectionManager.h"
#include "OnSpell.h"
#include "Scene.h"
#include "screens/panels/rules.h"
#include "Skills.h"
#include "velm/Button.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "velm/View.h"
#include "world/entities/ThingUtil.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

struct Duels : Play {
    demo::Role* role = nullptr;

    void open() {
        if (!isShown("btn_kuafu")) tap("xiaoditu/but_dakai");
        waitFor("btn_kuafu");
        tap("btn_kuafu");
        waitFor("kuafurongyao");
        tap("kuafurongyao/btn_rongyao");
        waitFor("kuafurongyao_1v1");
        seconds(1);
    }
    // In the first row.
    void tapRow(const std::string& list, const std::string& part) {
        auto& row = dynamic_cast<View&>(*the<List>(list).getCell(0));
        DevicePoint place = row.getComp(part)->devicePlace(20, 20);
        touch(Input::Press, place);
        touch(Input::Release, place);
    }
    void kill(demo::Living& target) { demo::hurt(target, target.hp, demo::Hurt::Plain, role->get<demo::Player>()); }
};

TEST_F(Duels, WhoeverFindsNobodyMeetsARivalOfTheServers) {
    role = &enterGrown(30);
    open();
    picture("duel_match");
    tap("kuafurongyao_1v1/btn_dw");
    seconds(.5);
    picture("duel_grades");
    tap("kuafurongyao_1v1/btn_dw");
    tap("kuafurongyao_1v1/btn_pp");
    until("he waits", [&] { return the<Button>("kuafurongyao_1v1/btn_pp").label() == "取消匹配"; });
    seconds(3);
    waitFor("kuafu_3v3_pipei2");
    picture("duel_found");
    auto& player = role->get<demo::Player>();
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);
    waitForScene(24401);
    EXPECT_GT(player.hp, 0) << "whoever has fallen just before it fights all the same";
    Cell arrived = avatar().pathPosition;
    session<HookDataControl>().startHook();
    seconds(5);
    EXPECT_EQ(avatar().pathPosition, arrived) << "who fights by himself waits until it begins";
    picture("duel_rival");
    for (const auto& thing : std::vector(role->get<demo::Player>().scene->things))
        if (auto* rival = thing->as<demo::Monster>()) kill(*rival);
    waitFor("kuafurongyao_jiesuan");
    seconds(.5);
    picture("duel_won");
    EXPECT_EQ(text("kuafurongyao_jiesuan/lab_jf"), "30");
    EXPECT_EQ(role->get<demo::Duellist>().coins, 20);
    tap("kuafurongyao_jiesuan/btn_zidong");
    waitForScene(MAP_VILLAGE);
    EXPECT_TRUE(RedDot::isOn("sangshi", 1)) << "a task's reward waits";

    open();
    EXPECT_EQ(text("kuafurongyao_1v1/lab_jinri"), "今日奖励次数 1/10");
    tap("kuafurongyao_1v1_anniu/btn_ry");
    waitFor("kuafurongyao_1v1_rongyao_list");
    seconds(.5);
    picture("duel_tasks");
    tapRow("kuafurongyao_1v1_rongyao/list_cz", "but_qiandao");
    until("he has the reward", [&] { return role->get<demo::Duellist>().coins == 30; });
    tap("kuafurongyao_1v1_anniu/btn_sc");
    waitFor("shangcheng_item2");
    seconds(.5);
    picture("duel_shop");
    tapRow("kuafurongyao_1v1_sd/list_shang", "btn_sd");
    waitFor("xinxitishi");
    tap("xinxitishi/but_1");
    until("he has paid", [&] { return role->get<demo::Duellist>().coins == 25; });
    EXPECT_EQ(text("kuafurongyao_1v1_sd/lab_bangding"), "25");
    tap("kuafurongyao_1v1_anniu/btn_ph");
    waitFor("kuafurongyao_1v1_ph_list");
    seconds(.5);
    picture("duel_ranking");
    tap("kuafurongyao_1v1_di/btn_hao");
    seconds(.5);
    picture("duel_awards");
    tap("kuafurongyao_1v1_di/btn_chou");
    seconds(.5);
    picture("duel_season");

    role->get<demo::Duellist>().today.fights = 10;
    tap("kuafurongyao_1v1_anniu/btn_pipei");
    seconds(.5);
    tap("kuafurongyao/close");
    role->send(battleEnded, BattleResult{Map_1v1, 0, 1});
    waitFor("kuafurongyao_jiesuan/yongwan");
    picture("duel_unrewarded");
}

TEST_F(Duels, BetweenTwoBlowsATaoistCastsWhatHeCastsByHimself) {
    role = &server->accounts.createRole(server->accounts["test1"], {"云中剑", 1, 3});
    role->record.lvl = 70;
    role->get<demo::Skills>().learnByLevel();
    enterGame();
    open();
    tap("kuafurongyao_1v1/btn_pp");
    waitForScene(24401);
    auto& player = role->get<demo::Player>();
    demo::Monster* rival = nullptr;
    for (const auto& thing : player.scene->things)
        if (auto* monster = thing->as<demo::Monster>()) rival = monster;
    ASSERT_TRUE(rival);
    rival->hp = rival->maxhp = 100'000'000;
    until(
        "it begins", [&] { return canAttack(ThingUtil::getThingById(rival->id)); }, 20);
    session<FightConfig>().selectID(rival->id);
    session<FightControl>().attack();
    int32_t spell = session<SkillStore>().haveSkillMax(SkillConst::WUJI);
    until(
        "he has cast it",
        [&] {
            player.hp = player.maxhp;
            return session<CoolManager>().isCool(spell);
        },
        10);
    int64_t before = rival->hp;
    until(
        "he strikes on",
        [&] {
            player.hp = player.maxhp;
            return rival->hp < before;
        },
        5);
    EXPECT_FALSE(fight().isHook());
}

TEST_F(Duels, WhoeverNoLongerWaitsIsLeftAloneWithTheWindowClosed) {
    role = &enterGrown(30);
    open();
    tap("kuafurongyao_1v1/btn_pp");
    until("he waits", [&] { return the<Button>("kuafurongyao_1v1/btn_pp").label() == "取消匹配"; });
    tap("kuafurongyao/close");
    role->send(matchCancelled);
    seconds(12);
    EXPECT_FALSE(isShown("kuafu_3v3_pipei2"));
}

// Also not into a team's dungeon.
TEST_F(Duels, WhoStaysAwayIsntTakenAlongWhenHeIsBack) {
    constexpr int32_t dungeon = 38000;
    enterGrown(30);
    for (bool isDuel : {true, false}) {
        isDuel ? ConnectionManager::getConnection().Send(joinBattleground, int32_t{Map_1v1}, 1)
               : ConnectionManager::getConnection().Send(signUpForTeamDungeon, TeamSignUp{dungeon, 1, 0});
        seconds(.5);
        stop();
        for (int left = 30; left; --left) {
            server->advance(1000);
            server->step();
        }
        enterGame();
        seconds(15);
        EXPECT_EQ(Play::role().record.sceneId, MAP_VILLAGE) << isDuel;
        EXPECT_FALSE(isShown("kuafu_3v3_pipei2"));
    }
}

struct DuelOfPlayers : Meeting {};

TEST_F(DuelOfPlayers, NobodyIsHurtBeforeItBeginsAndBothHearWhoWon) {
    meet();
    constexpr int32_t duel = Map_1v1;
    second->hear({joinBattleground, matchFound, Events::MobileKuaFuIntoBattleground, battleEnded});
    second->gate->Send(joinBattleground, duel, 1);
    until("he waits", [&] { return second->came.count(joinBattleground); });
    session<FightConfig>().lastUserID = 1;  // his choice is locked to somebody who isn't here
    SendEvent(Events::MobileKuaFuMate, duel, 1);
    until("they are brought together", [&] { return second->came.count(matchFound); });
    waitFor("kuafu_3v3_pipei2");
    ask(Events::MobileKuaFuIntoBattleground, duel);
    ask(beReady);
    waitForScene(duel);
    seconds(1);
    picture("duel_prepares");

    demo::Role& mine = role();
    auto& me = mine.get<demo::Player>();
    auto& him = server->accounts.findRole(id)->get<demo::Player>();
    int64_t life = him.hp;
    demo::hurt(him, 10, demo::Hurt::Plain, me);
    EXPECT_EQ(him.hp, life);
    EXPECT_FALSE(canAttack(seen()));
    seconds(8);
    EXPECT_FALSE(canAttack(seen())) << "it doesn't begin sooner";
    until(
        "it begins", [&] { return canAttack(seen()); }, 6);
    picture("duel_fights");
    EXPECT_EQ(session<FightConfig>().selectID(), id) << "who fights by himself would run past him";
    constexpr int8_t right = 3;
    me.px = static_cast<int16_t>(him.px - 2);
    me.py = him.py;
    Cell stood = him.cell();
    (*demo::OnSpell::find(SkillConst::ChongZhuang))(me, {.dir = right}, 1);
    EXPECT_NE(him.cell(), stood) << "who charges pushes him";
    int64_t left = him.hp;
    AttackGo wall{.skillId = SkillConst::HUOQIANG, .targetPoint = {him.px, him.py}};
    (*demo::OnSpell::find(wall.skillId))(me, wall, 1);
    until(
        "he burns", [&] { return him.hp < left; }, 6);
    expectLog("连接错误");
    mine.gate->drop();
    seconds(1);
    waitForScene(duel);
    seconds(2);
    picture("duel_goes_on");
    EXPECT_TRUE(canAttack(seen())) << "after a lost line it doesn't begin anew";
    session<FightConfig>().clearSelectID();
    session<HookDataControl>().selectAnimers();
    EXPECT_EQ(session<HookDataControl>().target, id) << "there is nobody else";
    left = him.hp;
    demo::hurt(him, 100, demo::Hurt::Plain, me);
    EXPECT_GT(him.hp, left - 100) << "a duel isn't over with a few blows";
    demo::hurt(him, life * 100, demo::Hurt::Plain, me);
    waitFor("kuafurongyao_jiesuan");
    until("he hears of it", [&] { return second->came.count(battleEnded); });
    EXPECT_EQ(second->read<BattleResult>(battleEnded).first, 2);
    EXPECT_EQ(mine.get<demo::Duellist>().points, 30);
    waitForScene(MAP_VILLAGE);
}

TEST_F(DuelOfPlayers, WhoHasntHeardTheCallOverADeadLineIsCalledAgain) {
    constexpr int32_t duel = Map_1v1;
    expectLog("连接错误");
    meet();
    second->hear({joinBattleground, matchFound, Events::MobileKuaFuIntoBattleground, battleEnded});
    second->gate->Send(joinBattleground, duel, 1);
    until("he waits", [&] { return second->came.count(joinBattleground); });
    server->held = {matchFound};
    SendEvent(Events::MobileKuaFuMate, duel, 1);
    seconds(1);
    server->held.clear();
    for (int i = 0; i < 2; ++i) {
        role().gate->drop();
        seconds(1.5);
    }
    waitFor("kuafu_3v3_pipei2");
    waitForScene(duel);
    EXPECT_FALSE(isShown("xinxitishi")) << "he needn't be asked as well";
}

// In the dragon city sides count, whatever guilds they belong to.
TEST_F(DuelOfPlayers, NobodyBurnsWhoFightsBesideHim) {
    meet();
    auto& me = role().get<demo::Player>();
    auto& him = server->accounts.findRole(id)->get<demo::Player>();
    me.role.record.lvl = him.role.record.lvl = 60;
    const Cell middle{42, 30};
    me.travel(MAP_LONGCHENG, middle);
    him.travel(MAP_LONGCHENG, middle);
    waitForScene(MAP_LONGCHENG);
    ask(beReady);
    him.hp = him.maxhp;
    AttackGo wall{.skillId = SkillConst::HUOQIANG, .targetPoint = {him.px, him.py}};
    (*demo::OnSpell::find(wall.skillId))(me, wall, 1);
    seconds(2);
    EXPECT_EQ(him.hp, him.maxhp);
}

TEST_F(DuelOfPlayers, FriendsFromTwoServersAreRivalsInTheDragonCity) {
    expectLog("没有被处理");  // his friend reads little
    device.set("isp", 1);
    meet();
    auto& me = role().get<demo::Player>();
    auto& him = server->accounts.findRole(id)->get<demo::Player>();
    for (demo::Player* one : {&me, &him}) grow(one->role, 60);
    const Cell field{28, 38};
    me.travel(Map_LCZC, field);
    him.travel(Map_LCZC, {field.x - 1, field.y});
    ask(beReady);
    waitForScene(Map_LCZC);
    until("he is there", [&] { return seen(); });
    killAll(me.role);
    him.hp = him.maxhp;
    tapMap(him.cell());  // chooses him
    seconds(.3);
    tapMap(him.cell());
    until("he is struck", [&] { return him.hp < him.maxhp; });

    stop();
    device.set("isp", 2);
    start();
    auto enter = [&](const std::string& title) {
        tap("denglu2/clip_game");
        waitFor("chuangjue");
        EXPECT_EQ(text("chuangjue/lab_biaoti"), title);
        tap("chuangjue/btn_fh");
    };
    auto list = [&] {
        waitFor("denglu1");
        seconds(.5);
        tap("denglu1/btn_huanfu");
        waitFor("gonggao");
        tap("gonggao/btn_close");
        EXPECT_EQ(text("denglu2/lab_fu"), "演示一服") << "where he has played";
    };
    list();
    enter("选择角色");
    list();
    tap("denglu2/but_di");
    frames(2);
    tap("denglu3/btn_fu1");
    enter("创建角色");
}

}  // namespace

/*
 * Tests duels from the search for a rival to the result, the reward and the way home. Tests with
 * Duels run one client, whose rival is a monster of the server; tests with DuelOfPlayers add a
 * second player, whose received messages are checked as well. Orders go through taps, events and
 * messages, while life, coins and positions are often set directly on the server's objects. Since
 * the client learns of such changes later, the tests wait for a condition before they check the
 * other side.
 */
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

// Duels between players. If the server finds no other player, it uses a rival that it controls itself.
struct Duels : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto crossServerButton = "btn_kuafu";
    static constexpr auto backButton = "chuangjue/btn_fh";
    static constexpr auto chooseCharacterTitle = "chuangjue/lab_biaoti";
    static constexpr auto loginWindow = "denglu1";
    static constexpr auto otherServerButton = "denglu1/btn_huanfu";
    static constexpr auto serverListButton = "denglu2/but_di";
    static constexpr auto playButton = "denglu2/clip_game";
    static constexpr auto serverLabel = "denglu2/lab_fu";
    static constexpr auto firstServerButton = "denglu3/btn_fu1";
    static constexpr auto newsWindow = "gonggao";
    static constexpr auto closeNewsButton = "gonggao/btn_close";
    static constexpr auto rivalFoundWindow = "kuafu_3v3_pipei2";
    static constexpr auto crossServerWindow = "kuafurongyao";
    static constexpr auto duelsTab = "kuafurongyao/btn_rongyao";
    static constexpr auto closeCrossServerButton = "kuafurongyao/close";
    static constexpr auto duelsPage = "kuafurongyao_1v1";
    static constexpr auto gradesButton = "kuafurongyao_1v1/btn_dw";
    static constexpr auto searchButton = "kuafurongyao_1v1/btn_pp";
    static constexpr auto rewardsTodayLabel = "kuafurongyao_1v1/lab_jinri";
    static constexpr auto rankingTab = "kuafurongyao_1v1_anniu/btn_ph";
    static constexpr auto searchTab = "kuafurongyao_1v1_anniu/btn_pipei";
    static constexpr auto tasksTab = "kuafurongyao_1v1_anniu/btn_ry";
    static constexpr auto shopTab = "kuafurongyao_1v1_anniu/btn_sc";
    static constexpr auto seasonRewardsTab = "kuafurongyao_1v1_di/btn_chou";
    static constexpr auto duelRewardsTab = "kuafurongyao_1v1_di/btn_hao";
    static constexpr auto rankingRow = "kuafurongyao_1v1_ph_list";
    static constexpr auto taskList = "kuafurongyao_1v1_rongyao/list_cz";
    static constexpr auto taskRow = "kuafurongyao_1v1_rongyao_list";
    static constexpr auto coinsLabel = "kuafurongyao_1v1_sd/lab_bangding";
    static constexpr auto shopList = "kuafurongyao_1v1_sd/list_shang";
    static constexpr auto resultWindow = "kuafurongyao_jiesuan";
    static constexpr auto leaveDuelButton = "kuafurongyao_jiesuan/btn_zidong";
    static constexpr auto resultPointsLabel = "kuafurongyao_jiesuan/lab_jf";
    static constexpr auto noRewardImage = "kuafurongyao_jiesuan/yongwan";
    static constexpr auto shopRow = "shangcheng_item2";

    // A duel with the server's rival has its own scene. Two players meet in the scene Map_1v1
    // itself, without the added 1.
    static constexpr int32_t duelWithRival = Map_AI1v1 + 1;  // the scene

    // A test has to set this before it calls kill(). The member hides the function role() of Play,
    // which therefore needs its full name, Play::role(), in this struct's tests.
    demo::Role* role = nullptr;

    // Goes from the main screen to the page for duels. The button for cross-server events can be
    // folded away, so the other buttons are unfolded only if it isn't visible. This function hides
    // the open() of Play that takes a window.
    void open() {
        if (!isShown(crossServerButton)) tap(showButtonsButton);
        waitFor(crossServerButton);
        tap(crossServerButton);
        waitFor(crossServerWindow);
        tap(duelsTab);
        waitFor(duelsPage);
        seconds(1);
    }
    // Taps a button in the first row of a list.
    void tapFirstRow(const std::string& list, const std::string& button) {
        // The list must already have a row, so the tests wait for one before they call this. The
        // cast to a reference throws an exception if the cell isn't a View.
        auto& row = dynamic_cast<View&>(*the<List>(list).getCell(0));
        DevicePoint place = row.getComp(button)->devicePlace(20, 20);
        touch(Input::Press, place);
        touch(Input::Release, place);
    }
    void waitForSearch() {
        // During a search the same button offers to cancel it, so its label tells that the search
        // is running.
        until("the server searches for a rival", [&] { return the<Button>(searchButton).label() == "取消匹配"; });
    }
    // The damage equals the life that the target has left, and the player counts as the attacker.
    void kill(demo::Living& target) { demo::hurt(target, target.hp, demo::Hurt::Plain, role->get<demo::Player>()); }
};

TEST_F(Duels, WithoutAnotherPlayerTheServersRivalIsFought) {
    role = &enterGrown(30);
    open();
    picture("duel_match");
    tap(gradesButton);
    seconds(.5);
    picture("duel_grades");
    tap(gradesButton);
    tap(searchButton);
    waitForSearch();
    seconds(3);
    waitFor(rivalFoundWindow);
    picture("duel_found");

    // The player dies before the duel begins, and is alive in it.
    auto& player = role->get<demo::Player>();
    // A hundred times his full life as damage kills the player whatever his defence takes off. It
    // falls into the time between the news of the rival and the change of scene.
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);
    waitForScene(duelWithRival);
    EXPECT_GT(player.hp, 0);
    Cell arrived = avatar().pathPosition;
    startAutoFight();
    seconds(5);
    EXPECT_EQ(avatar().pathPosition, arrived) << "automatic fighting waits until the duel begins";
    picture("duel_rival");
    // The loop runs over a copy, so that a kill which changes the scene's own list can't
    // invalidate its iterators.
    for (const auto& thing : std::vector(role->get<demo::Player>().scene->things))
        if (auto* rival = thing->as<demo::Monster>()) kill(*rival);
    waitFor(resultWindow);
    seconds(.5);
    picture("duel_won");
    EXPECT_EQ(text(resultPointsLabel), "30");
    EXPECT_EQ(role->get<demo::Duellist>().coins, 20);
    tap(leaveDuelButton);
    waitForScene(MAP_VILLAGE);
    EXPECT_TRUE(RedDot::isOn("sangshi", 1)) << "the player can claim the reward of a task";

    // The player claims the reward, buys an item in the shop, and looks at the other pages.
    open();
    // One of the ten rewarded duels of this day is used up. The last part of this test relies on
    // the same limit.
    EXPECT_EQ(text(rewardsTodayLabel), "今日奖励次数 1/10");
    tap(tasksTab);
    waitFor(taskRow);
    seconds(.5);
    picture("duel_tasks");
    tapFirstRow(taskList, "but_qiandao");
    // The 20 coins for the duel and 10 for the task make 30.
    until("the player has the reward", [&] { return role->get<demo::Duellist>().coins == 30; });
    tap(shopTab);
    waitFor(shopRow);
    seconds(.5);
    picture("duel_shop");
    tapFirstRow(shopList, "btn_sd");
    waitFor(messageWindow);
    tap(yesButton);
    // The item costs 5 coins, so 30 - 5 = 25 are left on the server. The label in the shop must
    // show the same number.
    until("the player has paid", [&] { return role->get<demo::Duellist>().coins == 25; });
    EXPECT_EQ(text(coinsLabel), "25");
    tap(rankingTab);
    waitFor(rankingRow);
    seconds(.5);
    picture("duel_ranking");
    tap(duelRewardsTab);
    seconds(.5);
    picture("duel_awards");
    tap(seasonRewardsTab);
    seconds(.5);
    picture("duel_season");

    // After ten duels on one day there are no more rewards.
    role->get<demo::Duellist>().today.fights = 10;
    tap(searchTab);
    seconds(.5);
    tap(closeCrossServerButton);
    // Setting the count has replaced nine more duels, and this message replaces the end of one.
    // The client only has to show the result without a reward.
    role->send(battleEnded, BattleResult{Map_1v1, 0, 1});
    waitFor(noRewardImage);
    picture("duel_unrewarded");
}

TEST_F(Duels, BetweenTwoAttacksATaoistCastsHisAutomaticSpells) {
    constexpr int32_t male = 1, taoist = 3;
    role = &server->accounts.createRole(server->accounts["test1"], {"云中剑", male, taoist});
    // The level comes first, because learnByLevel() chooses the skills by it. Both are done before
    // the login, so the client starts with the complete set.
    role->record.lvl = 70;
    role->get<demo::Skills>().learnByLevel();
    enterGame();
    open();
    tap(searchButton);
    waitForScene(duelWithRival);
    auto& player = role->get<demo::Player>();
    demo::Monster* rival = nullptr;
    for (const auto& thing : player.scene->things)
        if (auto* monster = thing->as<demo::Monster>()) rival = monster;
    // The lines below use the pointer, so the test has to stop here if the scene holds no monster.
    ASSERT_TRUE(rival);
    // With this much life the rival outlasts the whole test, however hard the player hits.
    rival->hp = rival->maxhp = 100'000'000;
    until(
        "the duel has begun", [&] { return canAttack(ThingUtil::getThingById(rival->id)); }, 20);
    // Only an attack on the selected rival is ordered. Nothing here asks for the spell, so if it
    // is cooling down later, the client has cast it by itself.
    session<FightConfig>().selectID(rival->id);
    session<FightControl>().attack();
    int32_t spell = session<SkillStore>().haveSkillMax(SkillConst::WUJI);  // makes the player stronger for a while
    until(
        "the player has cast the spell",
        [&] {
            // The condition is checked again and again, and each time it heals the player, so that
            // the rival can't kill him during the wait.
            player.hp = player.maxhp;
            return session<CoolManager>().isCool(spell);
        },
        10);
    // Read after the spell, so that a lower value proves an attack that came after it.
    int64_t before = rival->hp;
    until(
        "the player attacks again",
        [&] {
            player.hp = player.maxhp;
            return rival->hp < before;
        },
        5);
    EXPECT_FALSE(isAutoFighting());
}

TEST_F(Duels, ACancelledSearchBringsNoRivalAlsoWhenTheWindowIsClosed) {
    role = &enterGrown(30);
    open();
    tap(searchButton);
    waitForSearch();
    tap(closeCrossServerButton);
    // The news reaches the client when the window is already closed, and must end the search all
    // the same. The long wait afterwards gives a rival who is still on his way time to appear.
    role->send(matchCancelled);
    seconds(12);
    EXPECT_FALSE(isShown(rivalFoundWindow));
}

// The player signs up for a duel and leaves the game before the server has found a rival. When he comes back, no duel
// begins. The same is tested with a dungeon for teams.
TEST_F(Duels, APlayerWhoLeavesTheGameDuringTheSearchIsntTakenIntoADuel) {
    enterGrown(30);
    // The first round signs up for a duel and the second for a team dungeon. Both send the message
    // directly, without going through a window.
    for (bool isDuel : {true, false}) {
        if (isDuel) ConnectionManager::getConnection().Send(joinBattleground, int32_t{Map_1v1}, 1);
        else ConnectionManager::getConnection().Send(signUpForTeamDungeon, TeamSignUp{MAP_TEAMS, 1, 0});
        seconds(.5);
        stop();
        // The client is stopped, so the test moves the server on by itself: 30 steps of 1000 ms
        // are half a minute in which the search could find a rival.
        for (int secondsAway = 30; secondsAway; --secondsAway) {
            server->advance(1000);
            server->step();
        }
        enterGame();
        // A call that comes late, after the login, would show within this time.
        seconds(15);
        EXPECT_EQ(Play::role().record.sceneId, MAP_VILLAGE) << (isDuel ? "duel" : "dungeon");
        EXPECT_FALSE(isShown(rivalFoundWindow));
    }
}

// This struct doesn't derive from Duels, so its tests name the windows with the prefix Duels.
struct DuelOfPlayers : Meeting {};

TEST_F(DuelOfPlayers, NobodyIsHurtBeforeTheDuelBeginsAndBothPlayersAreToldWhoHasWon) {
    meet();
    constexpr int32_t duel = Map_1v1;
    second->hear({joinBattleground, matchFound, Events::MobileKuaFuIntoBattleground, battleEnded});
    second->gate->Send(joinBattleground, duel, 1);
    // The second player has to be waiting before the first one signs up. Then the server can bring
    // the two together and needs no rival of its own.
    until("the second player waits for a rival", [&] { return second->came.count(joinBattleground); });
    session<FightConfig>().lastUserID = 1;  // the first player's target is somebody who isn't in the duel
    SendEvent(Events::MobileKuaFuMate, duel, 1);
    until("the server has found both players", [&] { return second->came.count(matchFound); });
    waitFor(Duels::rivalFoundWindow);
    ask(Events::MobileKuaFuIntoBattleground, duel);
    ask(beReady);
    waitForScene(duel);
    seconds(1);
    picture("duel_prepares");

    // Before the duel begins, the players can't hurt each other.
    demo::Player &first = role().get<demo::Player>(), &rival = server->accounts.findRole(id)->get<demo::Player>();
    int64_t fullLife = rival.hp;
    // The server must ignore the damage, and the client must refuse the target. The two sides are
    // checked separately.
    demo::hurt(rival, 10, demo::Hurt::Plain, first);
    EXPECT_EQ(rival.hp, fullLife);
    EXPECT_FALSE(canAttack(seen()));
    // Together with the second before the picture, about 9 seconds have passed since the arrival,
    // and the rival is still protected.
    seconds(8);
    EXPECT_FALSE(canAttack(seen()));
    until(
        "the duel has begun", [&] { return canAttack(seen()); }, 6);
    picture("duel_fights");
    EXPECT_EQ(session<FightConfig>().selectID(), id) << "the rival is selected, so that automatic fighting attacks him";

    // A charge pushes the rival away, and a wall of fire burns him.
    constexpr int8_t right = 3;
    // The player is put two cells to the left of the rival in the same row, for example at 18 if
    // the rival is at 20, so that a charge to the right meets him.
    first.px = static_cast<int16_t>(rival.px - 2);
    first.py = rival.py;
    Cell before = rival.cell();
    (*demo::OnSpell::find(SkillConst::ChongZhuang))(first, {.dir = right}, 1);  // the charge
    EXPECT_NE(rival.cell(), before);
    int64_t life = rival.hp;
    // The charge has just moved the rival, so the fire is aimed at his present cell and not at the
    // one saved before.
    AttackGo fireWall{.skillId = SkillConst::HUOQIANG, .targetPoint = {rival.px, rival.py}};
    (*demo::OnSpell::find(fireWall.skillId))(first, fireWall, 1);
    until(
        "the rival burns", [&] { return rival.hp < life; }, 6);

    // The duel goes on after the first player has lost his connection for a moment.
    expectLog(connectionError);
    role().gate->drop();
    seconds(1);
    waitForScene(duel);
    seconds(2);
    picture("duel_goes_on");
    EXPECT_TRUE(canAttack(seen()));
    // Without a selection the client has to find a target by itself, which shows that it still
    // knows the rival as an enemy after the new connection.
    session<FightConfig>().clearSelectID();
    session<HookDataControl>().selectAnimers();
    EXPECT_EQ(session<HookDataControl>().target, id);

    // The first player wins.
    life = rival.hp;
    // With a life of 1000, for example, the full damage of 100 would leave 900, so more than 900
    // must be left.
    demo::hurt(rival, 100, demo::Hurt::Plain, first);
    EXPECT_GT(rival.hp, life - 100) << "players take less damage in a duel, so that it lasts longer";
    // Damage is reduced in a duel, so a hundred times the full life makes sure that this blow
    // kills.
    demo::hurt(rival, fullLife * 100, demo::Hurt::Plain, first);
    waitFor(Duels::resultWindow);
    until("the rival is told of the end", [&] { return second->came.count(battleEnded); });
    constexpr int32_t defeat = 2;
    EXPECT_EQ(second->read<BattleResult>(battleEnded).first, defeat);
    // The victory over a player brings 30 points, the number that the result window shows after
    // the victory over the server's rival.
    EXPECT_EQ(role().get<demo::Duellist>().points, 30);
    // Nobody taps the button for leaving here: the player gets back to the village without it.
    waitForScene(MAP_VILLAGE);
}

// The server has found a second player and calls both to the duel. At this moment the first player loses his
// connection.
TEST_F(DuelOfPlayers, APlayerWhoHasMissedTheCallToADuelIsCalledAgain) {
    constexpr int32_t duel = Map_1v1;
    expectLog(connectionError);
    meet();
    second->hear({joinBattleground, matchFound, Events::MobileKuaFuIntoBattleground, battleEnded});
    second->gate->Send(joinBattleground, duel, 1);
    until("the second player waits for a rival", [&] { return second->came.count(joinBattleground); });
    // The call is held back while the server brings the players together, so the first player
    // misses it. The list is cleared before the connection drops, so that a repeated call can get
    // through.
    server->held = {matchFound};
    SendEvent(Events::MobileKuaFuMate, duel, 1);
    seconds(1);
    server->held.clear();
    // The connection is lost twice, with 1.5 seconds each time to come back. The call has to reach
    // the player in spite of the second loss.
    for (int i = 0; i < 2; ++i) {
        role().gate->drop();
        seconds(1.5);
    }
    waitFor(Duels::rivalFoundWindow);
    waitForScene(duel);
    EXPECT_FALSE(isShown(messageWindow)) << "the player isn't asked whether he wants to come back to the duel";
}

// In the dragon city each player belongs to a side. The players' guilds don't matter there.
TEST_F(DuelOfPlayers, AFireWallDoesntHurtPlayersOfTheSameSide) {
    meet();
    demo::Player &first = role().get<demo::Player>(), &ally = server->accounts.findRole(id)->get<demo::Player>();
    first.role.record.lvl = ally.role.record.lvl = 60;
    const Cell middle{42, 30};
    first.travel(MAP_LONGCHENG, middle);
    // Both stand on the same cell, so the fire wall aimed at the ally burns right where he is.
    ally.travel(MAP_LONGCHENG, middle);
    waitForScene(MAP_LONGCHENG);
    ask(beReady);
    // Starting from full life, the comparison at the end notices the loss of even a single point.
    ally.hp = ally.maxhp;
    // The spell is run directly on the server, without the client's choice of a target, so it is
    // the server that has to spare the ally.
    AttackGo fireWall{.skillId = SkillConst::HUOQIANG, .targetPoint = {ally.px, ally.py}};
    (*demo::OnSpell::find(fireWall.skillId))(first, fireWall, 1);
    seconds(2);
    EXPECT_EQ(ally.hp, ally.maxhp);
}

TEST_F(DuelOfPlayers, PlayersOfTwoServersAreEnemiesInTheDragonCity) {
    expectLog("没有被处理");  // the second player's client ignores some messages of the server
    device.set("isp", 1);     // the number of the first player's server
    meet();
    demo::Player &first = role().get<demo::Player>(), &enemy = server->accounts.findRole(id)->get<demo::Player>();
    for (demo::Player* player : {&first, &enemy}) grow(player->role, 60);
    const Cell field{28, 38};
    first.travel(Map_LCZC, field);
    // The enemy stands one cell to the left of the first player, at {27, 38}.
    enemy.travel(Map_LCZC, {field.x - 1, field.y});
    ask(beReady);
    waitForScene(Map_LCZC);
    until("the client sees the enemy", [&] { return seen(); });
    // Without monsters nearby, the taps can only mean the enemy. His life is filled up afterwards,
    // so that a loss must come from the attack that follows.
    killAll(first.role);
    enemy.hp = enemy.maxhp;

    // The first tap selects the enemy, and the second one attacks him.
    tapMap(enemy.cell());
    seconds(.3);
    tapMap(enemy.cell());
    until("the enemy is hurt", [&] { return enemy.hp < enemy.maxhp; });

    // The login window has selected the server on which the player has a character. On the other server he has none.
    stop();
    device.set("isp", 2);
    start();
    // The title tells whether the chosen server knows a character of this player: "选择角色" asks him
    // to choose one, "创建角色" to create one. The way back leads to the login window, where
    // openServers() begins.
    auto connect = [&](const std::string& title) {
        tap(Duels::playButton);
        waitFor(chooseCharacterWindow);
        EXPECT_EQ(text(Duels::chooseCharacterTitle), title);
        tap(Duels::backButton);
    };
    // The news covers the window with the servers and has to be closed before the label and the
    // buttons there can be used.
    auto openServers = [&] {
        waitFor(Duels::loginWindow);
        seconds(.5);
        tap(Duels::otherServerButton);
        waitFor(Duels::newsWindow);
        tap(Duels::closeNewsButton);
        EXPECT_EQ(text(Duels::serverLabel), "演示一服");
    };
    openServers();
    connect("选择角色");
    openServers();
    tap(Duels::serverListButton);
    frames(2);
    tap(Duels::firstServerButton);
    // The player has picked another server from the list, so he is asked to create a character.
    connect("创建角色");
}

}  // namespace

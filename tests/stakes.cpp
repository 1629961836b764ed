// What the way into a place has cost is his until he has had something there.
#include "Battle.h"
#include "combat/events.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "Duels.h"
#include "Dungeons.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/abroad/events.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/events.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/team/events.h"
#include "features/guidepanels/battles/messages.h"
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/messages.h"
#include "features/tasks/tracker/events.h"
#include "features/welfare/treasuremaps/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "killAll.h"
#include "login/messages.h"
#include "Mailbox.h"
#include "PackageServer.h"
#include "screens/widgets/events.h"
#include "session/messages.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace {

struct PackageStakes : PackageServer {
    demo::Role& own = role(a);
    demo::Player& player = own.get<demo::Player>();

    PackageStakes() {
        own.record.lvl = 71;
        demo::recount(own);
        own.record.hp = own.record.maxhp;
        ask(a, beReady);
    }
    void arrive(int32_t scene, Cell cell) {
        player.travel(scene, cell);
        ask(a, beReady);
    }
    // By a map, whose place in the city he has found.
    void enterCave(int32_t map) {
        arrive(13700, {30, 30});
        ask(a, readTreasureMap, OwnSlot(slotOf(map)));
        const Value& place = table("treasure")["info"][a.read<TreasureSpot>(readTreasureMap).mapIndex]["map_position"];
        arrive(place[0].i(), {place[2].i(), place[3].i()});
        ask(a, digForTreasure, TreasureDig{slotOf(map)});
        ask(a, enterDungeon, 21000);
    }
};

TEST_F(PackageStakes, ComeBackFromWhereHeHadNothing) {
    struct WayIn {
        int32_t price, count;
        void (*go)(PackageStakes& he);
        bool hasBoss;
    };
    constexpr int32_t ingots = 1, map = 210200213, ticket = 210200103, token = 210281002;
    constexpr WayIn waysIn[] = {
        {map, 1, [](PackageStakes& he) { he.enterCave(map); }, false},
        {ticket, 1, [](PackageStakes& he) { he.ask(he.a, enterDungeon, 22200); }, true},
        {ingots, 100, [](PackageStakes& he) { he.ask(he.a, enterDungeon, 25300); }, true},
        {ingots, 30, [](PackageStakes& he) { he.ask(he.a, Events::teamfuben_baomingSingleGoto, 38000); }, true},
        {token, 1, [](PackageStakes& he) { he.ask(he.a, flyToStation, 35, 0, 0); }, true}};
    enum WayOut { Walks, Falls, Wins, count };
    for (const WayIn& way : waysIn)
        for (int out = Walks; out < count; ++out) {
            if (out == Wins && !way.hasBoss) continue;
            std::string what = std::to_string(way.price) + ", " + std::to_string(out);
            arrive(10200, {20, 20});
            demo::Bag& bag = own.get<demo::Bag>();
            bag.give(way.price, way.count);
            int64_t before = bag.count(way.price);
            way.go(*this);
            ask(a, beReady);
            ASSERT_EQ(bag.count(way.price), before - way.count) << what;
            if (out == Wins) killAll(player, isBoss);
            if (out == Falls) {
                demo::hurt(player, player.hp, demo::Hurt::Plain, player);
                ask(a, Events::player_fuhuo, 0);
            } else player.travel(10200, {20, 20});
            ask(a, beReady);
            EXPECT_EQ(bag.count(way.price), out == Wins ? before - way.count : before) << what;
        }
}

// It isn't only for who strikes.
TEST_F(PackageStakes, AreGoneForWhoHasLearntFromABoss) {
    constexpr int32_t temple = 12300, token = 210281002;
    play(b, "wang", "风清扬");
    demo::Role& other = role(b);
    other.record.lvl = 71;
    ask(a, Events::creat_team_data, 0, 0);
    ask(b, Events::s_shenq_team, own.record.id);
    ask(a, Events::tong_team, other.record.id, 1);
    arrive(temple, {8, 22});
    Cell boss{};
    for (const auto& thing : player.scene->things)
        if (auto* monster = thing->as<demo::Monster>(); monster && monster->row.i("boss")) boss = monster->cell();
    other.get<demo::Player>().travel(temple, boss);
    ask(b, beReady);
    demo::Bag& bag = other.get<demo::Bag>();
    bag.give(token);
    ASSERT_TRUE(other.get<demo::Excursion>().pay(temple, token, 1));
    int64_t exp = other.record.exp;
    killAll(player, isBoss);
    EXPECT_GT(other.record.exp, exp);
    other.get<demo::Player>().travel(10200, {20, 20});
    ask(b, beReady);
    EXPECT_EQ(bag.count(token), 0);
}

TEST_F(PackageStakes, OutlastTheServer) {
    constexpr int32_t ingots = 1, ticket = 210200103, escort = 710000001;
    own.get<demo::Bag>().give(ticket);
    own.get<demo::Bag>().give(ingots, 10);
    int64_t held = own.get<demo::Bag>().count(ingots);
    ask(a, refreshEscort);
    ask(a, beginEscort, 0);
    auto before = a.read<Escort>(beginEscort);
    ask(a, Events::s_accpet, escort);
    EXPECT_EQ(ask(a, Events::s_wudidart), 0);
    ask(a, enterDungeon, 22200);
    ask(a, beReady);
    restart(a, 5);
    EXPECT_EQ(role(a).get<demo::Bag>().count(ticket), 1);
    EXPECT_EQ(role(a).get<demo::Bag>().count(ingots), held);
    ask(a, beginEscort, 0);
    auto after = a.read<Escort>(beginEscort);
    EXPECT_EQ(std::tuple(after.surplusChargeDartNum, after.taskType),
              std::tuple(before.surplusChargeDartNum, before.taskType));
}

TEST_F(PackageStakes, WhatHasBroughtNothingComesBackWhenTheServerEnds) {
    constexpr int32_t callsBoss = 210299011, seal = 20900, callsDemons = 210200120;
    demo::Bag& bag = own.get<demo::Bag>();
    bag.give(callsBoss);
    bag.give(callsDemons);
    int64_t before = bag.count(callsDemons);
    EXPECT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(callsBoss)), 1}), 0);
    ask(a, enterDungeon, seal);
    ask(a, beReady);
    EXPECT_EQ(ask(a, summonDefender, callsDemons), 0);
    EXPECT_EQ(bag.count(callsBoss), 0);
    EXPECT_EQ(bag.count(callsDemons), before - 1);
    restart(a, 5);
    EXPECT_EQ(role(a).get<demo::Bag>().count(callsBoss), 1);
    EXPECT_EQ(role(a).get<demo::Bag>().count(callsDemons), before);
}

TEST_F(PackageStakes, ARunThatHasBroughtSomethingCountsWhenTheServerEnds) {
    constexpr struct {
        int32_t dungeon;
        bool (*falls)(const demo::Monster&);
    } runs[] = {{20500, isBoss}, {23700, [](const demo::Monster&) { return true; }}};
    for (const auto& run : runs) {
        ask(a, enterDungeon, run.dungeon);
        ask(a, beReady);
        killAll(role(a).get<demo::Player>(), run.falls);
        restart(a, 5);
        EXPECT_EQ(role(a).get<demo::Dungeons>().of(run.dungeon).runs, 1) << run.dungeon;
    }
}

TEST_F(PackageStakes, TheFreePrizeBehindAFallenBossComesByLetterWhenTheServerEnds) {
    ask(a, enterDungeon, MAP_XIULUO - 1);
    ask(a, beReady);
    killAll(player);
    restart(a, 5);
    restart(a, 5);
    EXPECT_EQ(std::ranges::count(role(a).get<demo::Mailbox>().letters, "修罗秘宝", &demo::Mailbox::Letter::title), 1);
}

TEST_F(PackageStakes, WhatHeHasWonComesAlong) {
    constexpr int32_t ticket = 210200103, coins = 4;
    demo::Bag& bag = own.get<demo::Bag>();
    bag.give(ticket);
    ask(a, enterDungeon, 22200);
    ask(a, beReady);
    killAll(player, isBoss);
    int64_t before = bag.count(coins);
    player.travel(10200, {20, 20});
    EXPECT_GE(bag.count(coins), before + 1800) << "the boss has left as much";
}

TEST_F(PackageStakes, WhoPaysForAPerfectRunLosesNothingOfHisOwn) {
    constexpr int32_t seal = 20900, charm = 210200122, calls = 5;
    demo::Bag& bag = own.get<demo::Bag>();
    bag.give(charm, calls);
    bag.give(1, 100);
    ask(a, enterDungeon, seal);
    ask(a, beReady);
    for (int call = 0; call < calls; ++call) ASSERT_EQ(ask(a, summonDefender, charm), 0);
    ask(a, startDefence);
    for (int wave = 1; wave < 6; ++wave) {
        killAll(player);
        server->advance(12'000);
        frame();
    }
    auto earned = a.read<DefenceProgress>(newDefenceProgress);
    a.gate->Send(finishDefence);
    ASSERT_TRUE(until([&] { return a.came.contains(defenceEnded); }));
    EXPECT_GE(a.read<DefenceOver>(defenceEnded).exp, earned.exp);
    EXPECT_GE(a.read<DefenceOver>(defenceEnded).kills, earned.kills);
}

TEST_F(PackageStakes, ARunCountsForTheDayOnWhichItBegan) {
    constexpr int32_t dungeon = 20500;
    auto& dungeons = own.get<demo::Dungeons>();
    auto passMidnight = [&](auto enter) {
        server->advance((demo::Server::startOf(server->date() + 1) - server->seconds() - 120) * int64_t{1000});
        enter();
        ask(a, beReady);
        server->advance(180'000);
        frame();
        killAll(player);
    };
    passMidnight([&] { ask(a, enterDungeon, dungeon); });
    EXPECT_EQ(dungeons.of(dungeon).runs, 0);
    EXPECT_EQ(dungeons.yesterday[dungeon].runs, 1);

    passMidnight([&] { ask(a, Events::send_kuafutongtian_Join, 1); });
    arrive(10200, {20, 20});
    ask(a, Events::send_kuafutongtian_info);
    EXPECT_EQ(a.read<TowerState>(Events::send_kuafutongtian_info).dangguan, 1) << "he may sweep it today";
}

TEST_F(PackageStakes, AFloorThatHeHasClearedBringsItsRewardAgainOnlyAFewTimesADay) {
    auto countWins = [&](auto enter) {
        int wins = 0;
        for (; wins < 10 && !enter(); ++wins) {
            ask(a, beReady);
            killAll(player);
            arrive(10200, {20, 20});
        }
        return wins;
    };
    constexpr int floorsOfMines = 5;
    EXPECT_EQ(countWins([&] { return ask(a, Events::s_tongtianjoin, 1); }), 1 + 2);
    EXPECT_EQ(countWins([&] { return ask(a, enterMineTower); }), floorsOfMines + 1);
}

// Whoever has cleared them stays there, or has lost his line.
TEST_F(PackageStakes, AGuildIsLedIntoNoEmptyHalls) {
    constexpr int32_t halls = 23600, lastFloor = 23602, guild = 7;
    play(b, "wang", "风清扬");
    ask(b, beReady);
    demo::Role& friendly = role(b);
    friendly.record.lvl = 71;
    friendly.record.familyId = own.record.familyId = guild;
    auto lives = [](const std::shared_ptr<demo::Thing>& thing) {
        auto* monster = thing->as<demo::Monster>();
        return monster && monster->hp > 0;
    };
    for (bool isOver : {true, false}) {
        ASSERT_EQ(ask(a, enterDungeon, halls), 0);
        ask(a, beReady);
        for (int floors = 0; floors <= isOver; ++floors) {
            if (floors) {
                player.travel(own.get<demo::Excursion>().beyond(lastFloor), {28, 36});
                ask(a, beReady);
            }
            killAll(player);
        }
        if (!isOver) {
            a.gate->close();
            frame();
            server->advance(25'000);
            frame();
        }
        ASSERT_EQ(ask(b, enterDungeon, halls), 0);
        ask(b, beReady);
        EXPECT_TRUE(std::ranges::any_of(friendly.get<demo::Player>().scene->things, lives)) << isOver;
        EXPECT_EQ(ask(b, Events::s_exitfuben), 0);
        if (isOver) {
            ask(a, Events::s_exitfuben);
            ask(a, beReady);
        }
    }
}

TEST_F(PackageStakes, PointsCountAlsoForWhoHasLeftTheBattle) {
    constexpr int32_t raid = 31100;
    arrive(raid, {20, 20});
    server->advance(60'000);
    frame();
    demo::did(own, demo::Deed::Killed, 500910002);
    arrive(10200, {20, 20});
    for (int minutes = 0; minutes < 180; ++minutes) {
        server->advance(60'000);
        frame();
    }
    EXPECT_EQ(std::ranges::count(own.get<demo::Mailbox>().letters, "群魔来袭", &demo::Mailbox::Letter::title), 1);
}

struct PackageEvenings : PackageStakes {
    int64_t second = 0;

    void passSeconds(int count) {
        for (int i = 0; i < count; ++i) {
            server->advance(1000);
            frame();
        }
    }
    void callSecond() {
        play(b, "wang", "风清扬");
        second = role(b).record.id;
        role(b).record.lvl = 71;
    }
    void begin(int32_t ahead) {
        b.gate->close();
        restart(a, ahead);
        frame();
    }
};

TEST_F(PackageEvenings, WhoIsBackFirstHasNotOutlastedTheOthersAndWhoHasFallenHasLost) {
    constexpr int32_t contest = 30400;
    callSecond();
    arrive(contest, {29, 24});
    role(b).get<demo::Player>().travel(contest, {30, 24});
    ask(b, beReady);
    passSeconds(17);
    begin(60);
    passSeconds(2);
    EXPECT_TRUE(demo::Battle::in(*server, contest)->isFought());
    auto& fallen = role(a).get<demo::Player>();
    demo::hurt(fallen, fallen.hp, demo::Hurt::Plain, fallen);
    begin(1);
    auto& letters = server->accounts.findRole(second)->get<demo::Mailbox>().letters;
    EXPECT_EQ(std::ranges::count(letters, "你战胜了所有对手！", &demo::Mailbox::Letter::text), 1);
}

TEST_F(PackageEvenings, TheLordOfTheDemonsComesAgainWithTheNextServer) {
    constexpr int32_t raid = 31100, lord = 500930045, toLastWave = 180;
    arrive(raid, {29, 24});
    passSeconds(toLastWave);
    begin(5);
    passSeconds(2);
    auto isLord = [](const auto& thing) {
        auto* monster = thing->template as<demo::Monster>();
        return monster && monster->record.cid == lord;
    };
    EXPECT_EQ(std::ranges::count_if(server->world.scene(raid)->things, isLord), 1);
}

TEST_F(PackageEvenings, TheWorldBossKeepsItsWoundsWhenTheServerBeginsAnew) {
    constexpr int64_t wound = 10'000;
    auto find = [&]() -> demo::Monster& {
        for (const auto& thing : server->world.scene(MAP_SHIJIEBOSS)->things)
            if (auto* monster = thing->as<demo::Monster>()) return *monster;
        throw std::runtime_error("the boss isn't there");
    };
    arrive(MAP_SHIJIEBOSS, {29, 30});
    passSeconds(17);
    demo::hurt(find(), wound, demo::Hurt::Plain, player);
    passSeconds(2);
    begin(5);
    passSeconds(2);
    EXPECT_EQ(find().hp, find().maxhp - wound);
}

TEST_F(PackageEvenings, ABattleThatIsOverByTheNextDayKeepsNobody) {
    constexpr int32_t camps = 30700, day = 86400;
    ASSERT_EQ(ask(a, joinBattleground, camps, 1), 0);
    passSeconds(6);
    ASSERT_EQ(ask(a, Events::MobileKuaFuIntoBattleground, camps), 0);
    ask(a, beReady);
    begin(day);
    EXPECT_EQ(a.read<PlayerRecord>(ownRecordCame).sceneId, MAP_CAMP) << "his client loads this one";
}

TEST_F(PackageEvenings, ADuelThatTheServersEndCutsShortHasNoWinner) {
    constexpr int32_t duel = 30601, toFight = 25;
    callSecond();
    for (Client* one : {&a, &b}) {
        role(*one).get<demo::Player>().travel(10110, {20, 20});
        ask(*one, beReady);
    }
    for (Client* one : {&a, &b}) ASSERT_EQ(ask(*one, joinBattleground, duel, 1), 0);
    for (Client* one : {&a, &b}) {
        ask(*one, Events::MobileKuaFuIntoBattleground, duel);
        ask(*one, beReady);
    }
    passSeconds(toFight);
    begin(5);
    for (int64_t id : {role(a).record.id, second})
        EXPECT_EQ(server->accounts.findRole(id)->get<demo::Duellist>().season.fights, 0);
}

TEST_F(PackageStakes, ABattleIsRewardedAFewTimesADay) {
    constexpr int32_t slaughter = 30800;
    auto fight = [&] {
        arrive(slaughter, {20, 20});
        server->advance(15'000);
        frame();
        demo::did(own, demo::Deed::Killed, 500910002);
        arrive(10200, {20, 20});
        for (int minutes = 0; minutes < 11; ++minutes) {
            server->advance(60'000);
            frame();
        }
        return std::ranges::count(own.get<demo::Mailbox>().letters, "杀戮战场", &demo::Mailbox::Letter::title);
    };
    for (int32_t rewards : {1, 2, 3, 3}) EXPECT_EQ(fight(), rewards);
    server->advance((demo::Server::startOf(server->date() + 1) - server->seconds()) * int64_t{1000});
    EXPECT_EQ(fight(), 4);
}

TEST_F(PackageStakes, NobodySellsWhatCantBringAnythingAnyMore) {
    constexpr int32_t trophy = 210204113, hourly = 390, ingots = 1, raid = 31100;
    demo::Bag& bag = own.get<demo::Bag>();
    bag.give(trophy, 3);
    ASSERT_EQ(ask(a, flyToStation, hourly, 0, 0), 0);
    ask(a, beReady);
    for (int minutes = 0; minutes < 62; ++minutes) {
        server->advance(60'000);
        frame();
    }
    ask(a, beReady);
    EXPECT_NE(ask(a, flyToStation, hourly, 0, 0), 0) << "his hour of today is over";
    EXPECT_EQ(bag.count(trophy), 3);

    bag.give(ingots, 100);
    arrive(raid, {20, 20});
    EXPECT_EQ(ask(a, inspireFighters, 1), 0);
    int64_t left = bag.count(ingots);
    const demo::Battle& battle = *demo::Battle::of(own);
    while (battle.isEarly() || battle.isFought()) {
        server->advance(1000);
        frame();
    }
    EXPECT_NE(ask(a, inspireFighters, 1), 0) << "nobody fights there any more";
    EXPECT_EQ(bag.count(ingots), left);
}

TEST_F(PackageStakes, ABossWaitsAMomentForItsOwner) {
    constexpr int32_t temple = 12300;
    play(b, "wang", "风清扬");
    role(b).record.lvl = 71;
    demo::Monster* boss = nullptr;
    arrive(temple, {8, 22});
    for (const auto& thing : player.scene->things)
        if (auto* monster = thing->as<demo::Monster>(); monster && monster->row.i("boss")) boss = monster;
    role(b).get<demo::Player>().travel(temple, {8, 22});
    ask(b, beReady);
    auto strikes = [&](demo::Role& role) { demo::hurt(*boss, 1, demo::Hurt::Plain, role.get<demo::Player>()); };
    strikes(own);
    int64_t id = own.record.id;
    a.gate->close();
    until([&] { return !server->accounts.findRole(id)->gate; });
    server->advance(3000);
    strikes(role(b));
    EXPECT_EQ(boss->record.killer, id);
    server->advance(20'000);
    strikes(role(b));
    EXPECT_EQ(boss->record.killer, role(b).record.id);
}

}  // namespace

// A player pays for the way into a dungeon or battle with items or ingots. The price is refunded if he leaves without
// having gained anything there, also when the server ends in the meantime. What he has gained he keeps, and no reward
// is given twice.
#include "Battle.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "Duels.h"
#include "Dungeons.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/abroad/events.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/events.h"
#include "features/dungeons/messages.h"
#include "features/guidepanels/battles/messages.h"
#include "features/social/team/messages.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/messages.h"
#include "features/welfare/treasuremaps/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "killAll.h"
#include "login/messages.h"
#include "Mailbox.h"
#include "PackageServer.h"
#include "session/messages.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace {

// English names for commands whose own names are given by scripts.
constexpr const auto& enterTowerFloor = Events::s_tongtianjoin;
constexpr const auto& leaveDungeon = Events::s_exitfuben;
constexpr const auto& enterSharedTower = Events::send_kuafutongtian_Join;
constexpr const auto& askSharedTower = Events::send_kuafutongtian_info;
constexpr const auto& protectCart = Events::s_wudidart;

constexpr int32_t camp = 10200;
// Dungeons whose entrance costs a ticket or ingots.
constexpr int32_t ticketDungeon = 22200, ingotDungeon = 25300, teamDungeon = 38000;
constexpr int32_t raider = 500910002;  // a monster of the raids

// A player of level 71 in the camp.
struct PackageStakes : PackageServer {
    demo::Role& own = role(a);
    demo::Player& player = own.get<demo::Player>();

    PackageStakes() {
        own.record.lvl = 71;
        demo::recount(own);
        own.record.hp = own.record.maxhp;
        ask(a, beReady);
    }
    // Brings the player to this cell of a public scene.
    void arrive(int32_t scene, Cell cell) {
        player.travel(scene, cell);
        ask(a, beReady);
    }
    // The player reads a treasure map, digs at the place that it shows, and enters the cave that he finds.
    void enterCave(int32_t map) {
        constexpr int32_t treasureCity = 13700, treasureCave = 21000;
        arrive(treasureCity, {30, 30});
        ask(a, readTreasureMap, OwnSlot(slotOf(map)));
        const Value& place = table("treasure")["info"][a.read<TreasureSpot>(readTreasureMap).mapIndex]["map_position"];
        arrive(place[0].i(), {place[2].i(), place[3].i()});
        ask(a, digForTreasure, TreasureDig{slotOf(map)});
        ask(a, enterDungeon, treasureCave);
    }
};

// Tries each way into a paid place, and leaves it on foot, by dying, or after killing the boss. The price is refunded
// in the first two cases.
TEST_F(PackageStakes, PriceIsRefundedUnlessTheBossWasKilled) {
    struct WayIn {
        int32_t price, count;  // the item that the way costs, and how many of them
        void (*go)(PackageStakes& test);
        bool hasBoss;
    };
    constexpr int32_t map = 210200213, ticket = 210200103, token = 210281002;
    constexpr WayIn waysIn[] = {
        {map, 1, [](PackageStakes& test) { test.enterCave(map); }, false},
        {ticket, 1, [](PackageStakes& test) { test.ask(test.a, enterDungeon, ticketDungeon); }, true},
        {ingots, 100, [](PackageStakes& test) { test.ask(test.a, enterDungeon, ingotDungeon); }, true},
        {ingots, 30, [](PackageStakes& test) { test.ask(test.a, orders::enterTeamDungeonAlone, teamDungeon); }, true},
        {token, 1, [](PackageStakes& test) { test.ask(test.a, flyToStation, 35, 0, 0); }, true}};
    enum WayOut { Walks, Dies, Wins, count };
    for (const WayIn& way : waysIn)
        for (int out = Walks; out < count; ++out) {
            if (out == Wins && !way.hasBoss) continue;
            std::string what = "price " + std::to_string(way.price) + ", way out " + std::to_string(out);
            arrive(camp, {20, 20});
            demo::Bag& bag = own.get<demo::Bag>();
            bag.give(way.price, way.count);
            int64_t before = bag.count(way.price);
            way.go(*this);
            ask(a, beReady);
            ASSERT_EQ(bag.count(way.price), before - way.count) << what;
            if (out == Wins) killAll(player, isBoss);
            if (out == Dies) {
                demo::hurt(player, player.hp, demo::Hurt::Plain, player);
                ask(a, orders::revive, 0);
            } else player.travel(camp, {20, 20});
            ask(a, beReady);
            int64_t expected = out == Wins ? before - way.count : before;
            EXPECT_EQ(bag.count(way.price), expected) << what;
        }
}

// Player a kills the boss, and player b, who is in his team, gets experience for it. So b has gained something, too,
// and his price isn't refunded.
TEST_F(PackageStakes, PriceIsNotRefundedIfTheTeamHasKilledTheBoss) {
    constexpr int32_t temple = 12300, token = 210281002;
    play(b, "wang", "风清扬");
    demo::Role& teamMember = role(b);
    teamMember.record.lvl = 71;
    formTeam(a, b);
    arrive(temple, {8, 22});
    Cell boss{};
    for (const auto& thing : player.scene->things)
        if (auto* monster = thing->as<demo::Monster>(); monster && monster->row.i("boss")) boss = monster->cell();
    teamMember.get<demo::Player>().travel(temple, boss);
    ask(b, beReady);
    demo::Bag& bag = teamMember.get<demo::Bag>();
    bag.give(token);
    ASSERT_TRUE(teamMember.get<demo::Excursion>().pay(temple, token, 1));
    int64_t expBefore = teamMember.record.exp;
    killAll(player, isBoss);
    EXPECT_GT(teamMember.record.exp, expBefore);
    teamMember.get<demo::Player>().travel(camp, {20, 20});
    ask(b, beReady);
    EXPECT_EQ(bag.count(token), 0);
}

// The player has paid for a better escort and for a dungeon, and has gained nothing yet when the server ends.
TEST_F(PackageStakes, PricesAreRefundedWhenTheServerRestarts) {
    constexpr int32_t ticket = 210200103, escort = 710000001;
    own.get<demo::Bag>().give(ticket);
    own.get<demo::Bag>().give(ingots, 10);
    int64_t held = own.get<demo::Bag>().count(ingots);
    ask(a, refreshEscort);
    ask(a, beginEscort, 0);
    auto before = a.read<Escort>(beginEscort);
    ask(a, orders::acceptTask, escort);
    EXPECT_EQ(ask(a, protectCart), 0);
    ask(a, enterDungeon, ticketDungeon);
    ask(a, beReady);
    restart(a, 5);
    EXPECT_EQ(role(a).get<demo::Bag>().count(ticket), 1);
    EXPECT_EQ(role(a).get<demo::Bag>().count(ingots), held);
    ask(a, beginEscort, 0);
    auto after = a.read<Escort>(beginEscort);
    EXPECT_EQ(std::tuple(after.surplusChargeDartNum, after.taskType),
              std::tuple(before.surplusChargeDartNum, before.taskType));
}

// The player has called a boss and demons with items, but hasn't killed them when the server ends. He gets the items
// back.
TEST_F(PackageStakes, UnusedSummonsAreRefundedWhenTheServerRestarts) {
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

// Dungeons can be entered a few times a day. A visit counts if the player has killed the boss, or in the second dungeon
// any monster, before the server ends.
TEST_F(PackageStakes, ARunThatHasBroughtSomethingCountsWhenTheServerEnds) {
    constexpr int32_t bossDungeon = 20500, defence = 23700;
    constexpr struct {
        int32_t dungeon;
        bool (*isKilled)(const demo::Monster&);
    } runs[] = {{bossDungeon, isBoss}, {defence, [](const demo::Monster&) { return true; }}};
    for (const auto& run : runs) {
        ask(a, enterDungeon, run.dungeon);
        ask(a, beReady);
        killAll(role(a).get<demo::Player>(), run.isKilled);
        restart(a, 5);
        EXPECT_EQ(role(a).get<demo::Dungeons>().of(run.dungeon).runs, 1) << run.dungeon;
    }
}

// After the boss of this dungeon the player may open a chest for free. If the server ends before he does, the prize
// comes by letter, and only once.
TEST_F(PackageStakes, TheFreePrizeBehindAFallenBossComesByLetterWhenTheServerEnds) {
    ask(a, enterDungeon, MAP_XIULUO - 1);
    ask(a, beReady);
    killAll(player);
    restart(a, 5);
    restart(a, 5);
    EXPECT_EQ(std::ranges::count(role(a).get<demo::Mailbox>().letters, "修罗秘宝", &demo::Mailbox::Letter::title), 1);
}

// When the player leaves, the coins that the boss has dropped are picked up for him.
TEST_F(PackageStakes, DropsOfTheBossArePickedUpWhenThePlayerLeaves) {
    constexpr int32_t ticket = 210200103;
    demo::Bag& bag = own.get<demo::Bag>();
    bag.give(ticket);
    ask(a, enterDungeon, ticketDungeon);
    ask(a, beReady);
    killAll(player, isBoss);
    int64_t before = bag.count(coins);
    player.travel(camp, {20, 20});
    EXPECT_GE(bag.count(coins), before + 1800) << "the boss has dropped so many coins";
}

// During the defence the player can pay to finish it at once. The result must be at least what he has earned by himself
// until then.
TEST_F(PackageStakes, APaidPerfectResultIsNoWorseThanTheEarnedOne) {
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

// The player enters a dungeon before midnight and kills the boss afterwards. The visit counts for the first day.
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

    passMidnight([&] { ask(a, enterSharedTower, 1); });
    arrive(camp, {20, 20});
    ask(a, askSharedTower);
    EXPECT_EQ(a.read<TowerState>(askSharedTower).dangguan, 1)
        << "the floor counts as cleared yesterday, so today it can be skipped for its reward";
}

// Lets the player clear a floor until the server refuses the entrance, and counts how often it worked.
TEST_F(PackageStakes, AFloorThatHeHasClearedBringsItsRewardAgainOnlyAFewTimesADay) {
    auto countWins = [&](auto enter) {
        int wins = 0;
        for (; wins < 10 && !enter(); ++wins) {
            ask(a, beReady);
            killAll(player);
            arrive(camp, {20, 20});
        }
        return wins;
    };
    constexpr int floorsOfMines = 5;
    EXPECT_EQ(countWins([&] { return ask(a, enterTowerFloor, 1); }), 1 + 2);
    EXPECT_EQ(countWins([&] { return ask(a, enterMineTower); }), floorsOfMines + 1);
}

// The halls belong to the whole guild. Once a player has killed all monsters, or has lost his connection inside, the
// next member of the guild must find new monsters there.
TEST_F(PackageStakes, AGuildIsLedIntoNoEmptyHalls) {
    constexpr int32_t halls = 23600, lastFloor = 23602, guild = 7;
    play(b, "wang", "风清扬");
    ask(b, beReady);
    demo::Role& member = role(b);
    member.record.lvl = 71;
    member.record.familyId = own.record.familyId = guild;
    auto isAlive = [](const std::shared_ptr<demo::Thing>& thing) {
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
        EXPECT_TRUE(std::ranges::any_of(member.get<demo::Player>().scene->things, isAlive)) << isOver;
        EXPECT_EQ(ask(b, leaveDungeon), 0);
        if (isOver) {
            ask(a, leaveDungeon);
            ask(a, beReady);
        }
    }
}

// The player kills a monster of the raid and leaves. When the raid is over, he gets the letter with his reward.
TEST_F(PackageStakes, PointsCountAlsoForWhoHasLeftTheBattle) {
    constexpr int32_t raid = 31100;
    arrive(raid, {20, 20});
    server->advance(60'000);
    frame();
    demo::did(own, demo::Deed::Killed, raider);
    arrive(camp, {20, 20});
    for (int minutes = 0; minutes < 180; ++minutes) {
        server->advance(60'000);
        frame();
    }
    EXPECT_EQ(std::ranges::count(own.get<demo::Mailbox>().letters, "群魔来袭", &demo::Mailbox::Letter::title), 1);
}

// Battles that take place at a certain time of the day, while the server is restarted.
struct PackageEvenings : PackageStakes {
    int64_t second = 0;  // the id of the second player's role

    void passSeconds(int count) {
        for (int i = 0; i < count; ++i) {
            server->advance(1000);
            frame();
        }
    }
    // Logs the second player in.
    void callSecond() {
        play(b, "wang", "风清扬");
        second = role(b).record.id;
        role(b).record.lvl = 71;
    }
    // Restarts the server, so many seconds later. Only the first player logs in again.
    void restartAfter(int32_t ahead) {
        b.gate->close();
        restart(a, ahead);
        frame();
    }
};

// The last living player wins the contest. After a restart only one player is back: he hasn't won by that. Then he dies
// and the server restarts once more: now the second player has won.
TEST_F(PackageEvenings, WhoIsBackFirstHasNotOutlastedTheOthersAndWhoHasFallenHasLost) {
    constexpr int32_t contest = 30400, secondsToFight = 17;
    callSecond();
    arrive(contest, {29, 24});
    role(b).get<demo::Player>().travel(contest, {30, 24});
    ask(b, beReady);
    passSeconds(secondsToFight);
    restartAfter(60);
    passSeconds(2);
    EXPECT_TRUE(demo::Battle::in(*server, contest)->isFought());
    auto& dead = role(a).get<demo::Player>();
    demo::hurt(dead, dead.hp, demo::Hurt::Plain, dead);
    restartAfter(1);
    auto& letters = server->accounts.findRole(second)->get<demo::Mailbox>().letters;
    EXPECT_EQ(std::ranges::count(letters, "你战胜了所有对手！", &demo::Mailbox::Letter::text), 1);
}

// The lord appears in the last wave of the raid. After a restart he must be there again, and only once.
TEST_F(PackageEvenings, TheLordOfTheDemonsComesAgainWithTheNextServer) {
    constexpr int32_t raid = 31100, lord = 500930045, toLastWave = 180;
    arrive(raid, {29, 24});
    passSeconds(toLastWave);
    restartAfter(5);
    passSeconds(2);
    auto isLord = [](const auto& thing) {
        auto* monster = thing->template as<demo::Monster>();
        return monster && monster->record.cid == lord;
    };
    EXPECT_EQ(std::ranges::count_if(server->world.scene(raid)->things, isLord), 1);
}

// The damage that players have dealt to the boss is kept after a restart.
TEST_F(PackageEvenings, TheWorldBossKeepsItsWoundsWhenTheServerBeginsAnew) {
    constexpr int64_t damage = 10'000;
    auto find = [&]() -> demo::Monster& {
        for (const auto& thing : server->world.scene(MAP_SHIJIEBOSS)->things)
            if (auto* monster = thing->as<demo::Monster>()) return *monster;
        throw std::runtime_error("the boss isn't there");
    };
    arrive(MAP_SHIJIEBOSS, {29, 30});
    passSeconds(17);
    demo::hurt(find(), damage, demo::Hurt::Plain, player);
    passSeconds(2);
    restartAfter(5);
    passSeconds(2);
    EXPECT_EQ(find().hp, find().maxhp - damage);
}

// The player is in a battle when the server ends. On the next day the battle is over, and he logs in to the camp.
TEST_F(PackageEvenings, ABattleThatIsOverByTheNextDayKeepsNobody) {
    constexpr int32_t camps = 30700, day = 86400;
    ASSERT_EQ(ask(a, joinBattleground, camps, 1), 0);
    passSeconds(6);
    ASSERT_EQ(ask(a, orders::enterFoundBattle, camps), 0);
    ask(a, beReady);
    restartAfter(day);
    EXPECT_EQ(a.read<PlayerRecord>(ownRecordCame).sceneId, MAP_CAMP) << "the client loads the scene in the record";
}

// If the server ends during a duel, it doesn't count for either player.
TEST_F(PackageEvenings, ADuelThatTheServersEndCutsShortHasNoWinner) {
    constexpr int32_t duel = 30601, secondsToFight = 25;
    callSecond();
    for (Client* client : {&a, &b}) {
        role(*client).get<demo::Player>().travel(wood, {20, 20});
        ask(*client, beReady);
    }
    for (Client* client : {&a, &b}) ASSERT_EQ(ask(*client, joinBattleground, duel, 1), 0);
    for (Client* client : {&a, &b}) {
        ask(*client, orders::enterFoundBattle, duel);
        ask(*client, beReady);
    }
    passSeconds(secondsToFight);
    restartAfter(5);
    for (int64_t id : {role(a).record.id, second})
        EXPECT_EQ(server->accounts.findRole(id)->get<demo::Duellist>().season.fights, 0);
}

// The player joins the battle four times. He gets a letter with a reward only for the first three, and again on the
// next day.
TEST_F(PackageStakes, ABattleIsRewardedAFewTimesADay) {
    constexpr int32_t slaughter = 30800;
    auto fight = [&] {
        arrive(slaughter, {20, 20});
        server->advance(15'000);
        frame();
        demo::did(own, demo::Deed::Killed, raider);
        arrive(camp, {20, 20});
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

// The server takes no price for what can't be used any more: a dungeon whose daily hour is over, and more strength for
// a battle that has ended.
TEST_F(PackageStakes, NobodySellsWhatCantBringAnythingAnyMore) {
    constexpr int32_t trophy = 210204113, hourly = 390, raid = 31100;
    demo::Bag& bag = own.get<demo::Bag>();
    bag.give(trophy, 3);
    ASSERT_EQ(ask(a, flyToStation, hourly, 0, 0), 0);
    ask(a, beReady);
    for (int minutes = 0; minutes < 62; ++minutes) {
        server->advance(60'000);
        frame();
    }
    ask(a, beReady);
    EXPECT_NE(ask(a, flyToStation, hourly, 0, 0), 0) << "the player has used up his hour of today";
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
    EXPECT_NE(ask(a, inspireFighters, 1), 0) << "the battle is over";
    EXPECT_EQ(bag.count(ingots), left);
}

// A boss belongs to the player who has attacked it first. If he loses his connection, it stays his for some seconds,
// and then goes to the next attacker.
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
    auto attackBoss = [&](demo::Role& role) { demo::hurt(*boss, 1, demo::Hurt::Plain, role.get<demo::Player>()); };
    attackBoss(own);
    int64_t id = own.record.id;
    a.gate->close();
    until([&] { return !server->accounts.findRole(id)->gate; });
    server->advance(3000);
    attackBoss(role(b));
    EXPECT_EQ(boss->record.killer, id);
    server->advance(20'000);
    attackBoss(role(b));
    EXPECT_EQ(boss->record.killer, role(b).record.id);
}

}  // namespace

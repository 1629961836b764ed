// Tests that a hostile client can't get anything without paying or working for it, and can't disturb other players.
// Each test repeats a trick that has once worked. The name of a test says what the greedy player gets, does or can't
// do.
#include "Asked.h"
#include "attack/commands.h"
#include "Bag.h"
#include "clone.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "Duels.h"
#include "Dungeons.h"
#include "englishNames.h"
#include "features/activities/frame/messages.h"
#include "features/character/password/messages.h"
#include "features/chat/messages.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/castle/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/team/messages.h"
#include "features/forge/ronglian/messages.h"
#include "features/goals/achievements/messages.h"
#include "features/guild/city/messages.h"
#include "features/guild/messages.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/mall/auction/messages.h"
#include "features/social/team/messages.h"
#include "Fighter.h"
#include "gamedata/FriendVO.h"
#include "gamedata/TaskTrackItemVO.h"
#include "Guilds.h"
#include "Hours.h"
#include "killAll.h"
#include "log.h"
#include "login/messages.h"
#include "Mailbox.h"
#include "net/frames.h"
#include "OnCommand.h"
#include "OnHurt.h"
#include "Operations.h"
#include "PackageServer.h"
#include "Plant.h"
#include "screens/messages.h"
#include "Skills.h"
#include "Tasks.h"
#include "Team.h"
#include "Web.h"
#include "world/notices/messages.h"
#include "world/player/messages.h"
#include "world/replication/messages.h"

#include <ctime>

namespace {

// The login of an account, for tests that write their commands into a socket themselves.
EnterRequest loginOf(const std::string& user) {
    constexpr int32_t android = 2;
    return {.account = {.user = user, .key = "k", .time = "1", .isp = 2}, .platform = android};
}

struct PackageGreed : PackageServer {
    demo::Bag& bag(Client& client) { return role(client).get<demo::Bag>(); }
    // Returns the number of items and coins that the first player has in all.
    int64_t countPossessions() {
        int64_t count = bag(a).count(coins);
        for (const ItemRecord& item : bag(a).list(SequenceUtil::sBag).items) count += item.counts;
        return count;
    }
    // Sends a command once, and then ten times more. Returns how much the player has got for the ten repetitions.
    template <class Command, class... T> int64_t gainOfRepeating(const Command& command, const T&... body) {
        ask(a, command, body...);
        int64_t before = countPossessions();
        for (int times = 0; times < 10; ++times) ask(a, command, body...);
        return countPossessions() - before;
    }
    // The cart that a player escorts in the camp. There must be only one.
    demo::Living& cart() {
        for (const auto& thing : server->world.scene(MAP_CAMP)->things) {
            auto* living = thing->as<demo::Living>();
            bool isCart = living && !living->master() && !living->as<demo::Monster>();
            if (isCart) return *living;
        }
        throw std::runtime_error("nobody escorts a cart");
    }
    // The first player flies to the cell in this column and row of a scene. Returns the error code of the answer, or 0.
    int32_t flyTo(int32_t scene, int16_t columnAndRow = 5) {
        return ask(a, flyToPlace, scene, columnAndRow, columnAndRow, 0);
    }
    // Signs a player up for a battle, for which the server then finds opponents. Returns the error code, or 0.
    int32_t signUpForBattle(Client& client, int32_t battle) {
        constexpr int32_t signUp = 1;  // 0 cancels it
        return ask(client, joinBattleground, battle, signUp);
    }
    void passSeconds(int32_t seconds) {
        for (; seconds > 0; --seconds) pass(1000);
    }
    void passFrames(int count) {
        for (; count > 0; --count) frame();
    }
    // Reports that the client has loaded a dungeon. Then the player kills one wave of monsters after the other.
    void killWaves(Client& client) {
        ask(client, beReady);
        for (int wave = 0; wave < 20; ++wave) killAll(role(client).get<demo::Player>());
    }
};

// The player reaches some goals and sends the commands for their rewards again and again. Only the first ones count.
TEST_F(PackageGreed, FindsEachRewardOnce) {
    constexpr int32_t potion = 210200001;
    demo::Role& own = role(a);
    own.record.lvl = 12;
    demo::did(own, demo::Deed::Reached, 12);
    for (int skill : {1, 2, 3}) demo::did(own, demo::Deed::Learned, skill);
    demo::did(own, demo::Deed::Used, potion, 10);
    constexpr int32_t firstTask = 1, prize = 2;
    EXPECT_EQ(gainOfRepeating(orders::claimRoadReward, firstTask, prize), 0);
    constexpr int32_t category = 1, subtype = 0, achievement = 1;
    EXPECT_EQ(gainOfRepeating(claimAchievement, category, subtype, achievement), 0);
    EXPECT_NE(ask(a, orders::claimDuelTask, 1'900'000'000), 0) << "no task has this number";
}

// A command lists items to hand in, and names the same slot twice. If the slot has fewer items than both entries
// together, the server takes nothing.
TEST_F(PackageGreed, HandsInAllItemsOfAListOrNone) {
    constexpr int32_t core = 210208002;
    bag(a).give(core, 100);
    OwnSlot slot(slotOf(core));
    EXPECT_THROW(bag(a).take({{slot, 1}, {slot, 100}}, Went::HandedIn), std::exception);
    EXPECT_EQ(bag(a).count(core), 100);
    EXPECT_EQ(bag(a).take({{slot, 1}, {slot, 2}}, Went::HandedIn).at(0).counts, 3);
}

TEST_F(PackageGreed, IsRewardedForTheGiantOfTheCubeThreeTimesADay) {
    constexpr int32_t giant = 500968031, ticket = 210200103, ticketsForTheFirstPlace = 2;
    for (int times = 0; times < 5; ++times) demo::did(role(a), demo::Deed::Killed, giant);
    EXPECT_EQ(bag(a).count(ticket), 3 * ticketsForTheFirstPlace);
}

// A player can fly to any place of a public scene. He must not get into scenes that cost something or have conditions.
TEST_F(PackageGreed, FliesNowhereForNothing) {
    struct Destination {
        const char* name;
        int32_t scene, level;
        bool isAllowed;
    };
    constexpr Destination destinations[] = {
        {"a dungeon", 20101, 100, false},
        {"another dungeon", 23901, 100, false},
        {"the tower", 19900, 100, false},
        {"a scene that costs scrolls", 14301, 100, false},
        {"a scene for VIPs", 14213, 100, false},
        {"the camp of the season, for players who have signed up", 15100, 100, false},
        {"a scene behind a gate that costs something", 10904, 100, false},
        {"a battle", 30100, 100, false},
        {"a scene that doesn't exist", 999, 100, false},
        {"a public scene for higher levels", 10160, 1, false},
        {"the same scene with the right level", 10160, 100, true}};
    for (const Destination& destination : destinations) {
        role(a).record.lvl = destination.level;
        flyTo(destination.scene);
        EXPECT_EQ(role(a).record.sceneId == destination.scene, destination.isAllowed) << destination.name;
    }
}

// Sends every command many times with numbers that no table has. The server mustn't store any of them.
TEST_F(PackageGreed, LeavesNoMeaninglessNumbersBehind) {
    constexpr int32_t firstCommandOfTests = 399000;
    std::string commands;
    for (const auto& [command, answer] : demo::OnCommand::all())
        if (command != orderAsTester.id && command < firstCommandOfTests)
            Hostile::asking(Hostile::Veteran, Hostile::Unknown, command).appendTo(commands);
    EXPECT_EQ(attack(commands), "");
}

// A player is in a team, has applied for a guild, and has asked another player to become his friend. Then he deletes
// his character, and nothing of that is left.
TEST_F(PackageGreed, LeavesNothingBehindWhenItsCharacterIsDeleted) {
    play(b, "wang", "风清扬");
    demo::Role &own = role(a), &other = role(b);
    int64_t otherId = other.record.id;
    bag(a).give(ingots, 10000);
    formTeam(a, b);
    auto team = demo::Team::of(own);
    ASSERT_EQ(demo::Team::of(other), team);

    constexpr int64_t applicant = 7;
    team->applicants = {applicant};
    EXPECT_NE(ask(b, refuseApplicant, applicant), 0) << "only the leader of the team can do this";
    EXPECT_EQ(team->applicants.size(), 1u);
    team->applicants.clear();

    createGuild(a);
    demo::Guild& guild = server->get<demo::Guilds>().of(own);
    guild.isOpen = false;
    applyToGuild(b);
    EXPECT_EQ(guild.applicants.size(), 1u);
    ask(b, orders::addFriends, std::vector<int64_t>{own.record.id});

    // The team is disbanded while the other player is away.
    b.gate->close();
    until([&] { return !other.gate; });
    auto savedRole = server->accounts.findRole(otherId);
    ask(a, orders::disbandTeam);
    EXPECT_FALSE(demo::Team::of(*savedRole));

    enter(b, "wang");
    EXPECT_EQ(deleteFirstRole(b), 0);
    EXPECT_TRUE(guild.applicants.empty());
    a.hear({orders::listFriendRequests});
    ask(a, orders::listFriendRequests);
    EXPECT_TRUE(a.read<std::vector<FriendVO>>(orders::listFriendRequests).empty());
}

// A player can protect his property with a second password. After a login the server asks for it before it takes
// anything.
TEST_F(PackageGreed, KeepsWhatASecondPasswordGuards) {
    demo::Role& own = role(a);
    bag(a).give(ingots, 100'000);
    createGuild(a);
    int64_t before = own.record.yb;
    ask(a, setSecondPassword, std::string("seal"));
    own.lastLoginTime += 2;  // as if the player had logged in again

    constexpr int32_t passwordNeeded = 21060, firstSlot = 20001;
    EXPECT_EQ(ask(a, offerInAuction, AuctionOffer{}), passwordNeeded);
    EXPECT_EQ(ask(a, orders::putIntoGuildStore, OwnSlot(firstSlot), 1), passwordNeeded);
    EXPECT_EQ(ask(a, orders::sendRedPacket, 1, 90'000, 1), passwordNeeded);
    EXPECT_EQ(own.record.yb, before);

    constexpr int32_t guildFunds = 210200140;  // using this item gives money to the guild
    bag(a).give(guildFunds);
    EXPECT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(guildFunds)), 1}), passwordNeeded);
    EXPECT_EQ(bag(a).count(guildFunds), 1);
}

// With beReady the client says that it has loaded its scene. A player may be in the temple for an hour a day. Sending
// beReady again and again doesn't give him more time.
TEST_F(PackageGreed, GetsNoMoreTimeByReportingReadyAgain) {
    constexpr int32_t temple = 12300, hour = 3600, bossScroll = 210299011;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    ask(a, beReady);
    bag(a).give(bossScroll);
    own.get<demo::Player>().travel(temple, {8, 22});
    EXPECT_NE(ask(a, useItem, UseItem{OwnSlot(slotOf(bossScroll)), 1}), 0) << "the player isn't in any scene yet";
    ask(a, beReady);
    server->advance(hour * 1000 - 100);
    for (int times = 0; times < 5; ++times) {
        ask(a, beReady);
        server->advance(900);
        server->step();
    }
    EXPECT_NE(own.record.sceneId, temple);
}

// A client tells the chat server to which team it belongs. If that isn't true, it doesn't get the team's messages.
TEST_F(PackageGreed, CantReadMessagesOfAnotherTeam) {
    play(b, "wang", "风清扬");
    ask(a, orders::createTeam, 0, 0);
    for (Client* client : {&a, &b}) {
        client->hear(*client->login, joinChat);
        client->hear(*client->login, sayToTeam);
        connect(*client->login, demo::Door::Chat);
        client->login->Send(joinChat, chatEntry(role(*client).record));
        until([&] { return role(*client).chat; });
        client->login->Send(tellChatTeam, std::string("云中鹤"));  // the leader of the first player's team
    }
    a.login->Send(sayToTeam, std::string("我们走"));
    EXPECT_TRUE(until([&] { return a.came.count(sayToTeam); }));
    passFrames(20);
    EXPECT_FALSE(b.came.count(sayToTeam));
}

// A client tells the chat server which player it belongs to. Here two other clients claim to belong to the same player,
// to read his messages. One connects before him, but doesn't know where he stands. The other connects after him. The
// server disconnects both.
TEST_F(PackageGreed, CantReadMessagesToAnotherPlayer) {
    Client early, late;
    const ChatEnterGame rightEntry = chatEntry(role(a).record);
    ChatEnterGame wrongEntry = rightEntry;
    wrongEntry.px = 50;
    expectLog("连接错误");  // the clients log that they were disconnected
    expectLog("connectError");
    for (auto [client, entry] :
         {std::pair(&early, wrongEntry), std::pair(&a, rightEntry), std::pair(&late, rightEntry)}) {
        client->hear(*client->login, joinChat);
        connect(*client->login, demo::Door::Chat);
        client->login->Send(joinChat, entry);
        bool isPlayer = client == &a;
        EXPECT_TRUE(until([&] { return isPlayer ? role(a).chat != nullptr : !client->login->IsConnect(); }));
        server->advance(6000);
    }
    EXPECT_TRUE(a.login->IsConnect());
}

// A thief near the player knows his place, and connects to the chat server before him, again and again. As long as two
// clients claim to be the same player, both are disconnected.
TEST_F(PackageGreed, CantJoinTheChatAsAnotherPlayer) {
    Client thief;
    for (Client* client : {&a, &thief}) client->hear(*client->login, joinChat);
    expectLog("连接错误");  // the clients log that they were disconnected
    expectLog("connectError");
    auto joinAsPlayer = [&](Client& client) {
        connect(*client.login, demo::Door::Chat);
        client.login->Send(joinChat, chatEntry(role(a).record));
        passFrames(5);
    };
    joinAsPlayer(thief);
    EXPECT_TRUE(thief.login->IsConnect());
    for (int tries = 0; tries < 2; ++tries) {
        server->advance(1500);
        joinAsPlayer(a);
        EXPECT_FALSE(thief.login->IsConnect()) << tries;
        EXPECT_FALSE(a.login->IsConnect()) << tries;
        server->advance(1500);
        joinAsPlayer(thief);
    }
    server->advance(3000);
    joinAsPlayer(a);
    EXPECT_TRUE(role(a).chat) << "the thief has given up";
    EXPECT_TRUE(a.login->IsConnect());
}

// An account can have one connection. A login on another device ends the first one, and thousands of commands that the
// server has received on it but not handled yet are ignored.
TEST_F(PackageGreed, HasItsCommandsIgnoredAfterTheConnectionHasEnded) {
    play(b, "wang", "风清扬");
    b.gate->close();
    std::string commands;
    auto append = [&](auto command, const auto&... body) {
        writeFrame(commands, Outgoing(command, body...).message(), startTime);
    };
    append(enterGate, loginOf("wang"));
    for (int i = 0; i < 3000; ++i) {
        if (i % 100 == 0) append(chooseRole, 0);
        else append(heartbeat);
    }
    append(makeRole, NewRole{"late", 1, 1});

    Socket firstConnection;
    firstConnection.connect("127.0.0.1", server->port(demo::Door::Gate), std::chrono::seconds(5));
    firstConnection.poll();
    firstConnection.send(commands);
    frame();
    enter(b, "wang");
    b.gate->close();
    passFrames(30);
    EXPECT_FALSE(server->accounts.findRole("late"));
}

// The client doesn't let the player attack everybody. A hostile client can send the blow nevertheless, and the server
// must ignore it.
TEST_F(PackageGreed, CantHitPlayersWhomTheClientWouldSpare) {
    constexpr Cell safeZone{29, 24}, road{10, 22};
    constexpr int32_t peace = 0, everybody = 1, basicAttack = 411000001;
    struct Case {
        const char* name;
        Cell cell;
        int32_t victimLevel, fightMode;
        bool isHurt;
    };
    constexpr Case cases[] = {{"on the road", road, 60, everybody, true},
                              {"in a safe zone", safeZone, 60, everybody, false},
                              {"in the peaceful mode", road, 60, peace, false},
                              {"a beginner", road, 1, everybody, false}};
    play(b, "wang", "风清扬");
    PlayerRecord &own = role(a).record, &victim = role(b).record;
    own.lvl = 60;
    for (const Case& c : cases) {
        victim.lvl = c.victimLevel;
        own.fightState = c.fightMode;
        for (Client* client : {&a, &b}) {
            role(*client).get<demo::Player>().travel(MAP_CAMP, c.cell);
            ask(*client, beReady);
        }
        victim.hp = victim.maxhp;
        AttackGo blow{.skillId = basicAttack,
                      .skillLvl = 1,
                      .targetPoint = {victim.px, victim.py},
                      .selfPostion = {own.px, own.py},
                      .dir = 1,
                      .targets = {victim.id}};
        for (int times = 0; times < 10 && victim.hp == victim.maxhp; ++times) {
            server->advance(1500);
            ask(a, beginBlow, blow);
            ask(a, landBlow, blow);
        }
        EXPECT_EQ(victim.hp < victim.maxhp, c.isHurt) << c.name;
    }
}

// The player has left one scene, and his client hasn't loaded the next one. Any command can arrive in this time, and
// none may make the server fail.
TEST_F(PackageGreed, MaySendAnyCommandBetweenTwoScenes) {
    expectLog("than declared");  // most commands have other fields than this test sends
    constexpr int32_t stateId = 10, firstCommand = 100100, lastCommand = 199998;
    Writer body;
    body(stateId, 0, 0, 0, 0, 0);
    for (const auto& [command, answer] : demo::OnCommand::all()) {
        if (command < firstCommand || command > lastCommand) continue;
        demo::Player& player = role(a).get<demo::Player>();
        player.travel(MAP_WOOD, {12, 14});
        player.states[stateId] = {};
        ASSERT_FALSE(player.scene) << command;
        a.gate->Send(Message{{command}, body.bytes});
        passFrames(3);
    }
    ask(a, beReady);
    EXPECT_TRUE(role(a).get<demo::Player>().scene);
}

// The server limits how fast a player can attack, speak and walk. A few actions may come at once, because a slow
// connection can have held them up.
TEST_F(PackageGreed, ActsNoFasterThanAPlayerCan) {
    ask(a, beReady);
    constexpr int32_t basicAttack = 411000001;
    const AttackGo blow{.skillId = basicAttack, .skillLvl = 1, .dir = 1};  // hits nobody
    int acceptedBlows = 0, acceptedLines = 0;
    for (int times = 0; times < 50; ++times) {
        if (ask(a, beginBlow, blow) == 0) ++acceptedBlows;
        if (ask(a, speakInCamp, CampSpeech{0, "来"}) == 0) ++acceptedLines;
    }
    EXPECT_LE(acceptedBlows, 5);
    EXPECT_LE(acceptedLines, 5);

    // The player walks to and fro until the server answers goStep, which it does only to refuse a step.
    const PlayerRecord& own = role(a).record;
    a.came.erase(goStep);
    int steps = 0;
    while (!a.came.count(goStep) && steps < 50) {
        int16_t direction = steps % 2 ? -1 : 1;
        a.gate->Send(goStep, PlayerGo{INT16_MAX, {{static_cast<int16_t>(own.px + direction), own.py}}});
        passFrames(3);
        ++steps;
    }
    constexpr int stepsInThreeSeconds = 11;
    EXPECT_GE(steps, stepsInThreeSeconds);
    EXPECT_LE(steps, stepsInThreeSeconds + 3);
}

int hits = 0;
const demo::OnHurt hitCounter([](demo::Living&, int64_t, demo::Player&) { ++hits; });

// A blow that names its target three times hits it only once.
TEST_F(PackageGreed, HitsNobodyTwiceWithOneBlow) {
    constexpr int32_t whirl = 411000011, burningBlade = 411000006, monster = 500930030;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    own.get<demo::Skills>().list();
    ask(a, beReady);
    demo::Player& player = own.get<demo::Player>();
    const demo::Monster& target = player.scene->spawn(monster, player.scene->openNear(player.cell()));
    constexpr int blows = 5;
    hits = 0;
    for (int i = 0; i < blows; ++i) {
        server->advance(11'000);
        own.record.mp = own.record.maxmp;
        own.record.hp = own.record.maxhp;
        AttackGo blow{.skillId = whirl,
                      .targetPoint = {target.px, target.py},
                      .selfPostion = {player.px, player.py},
                      .dir = 1,
                      .targets = {target.id, target.id, target.id}};
        EXPECT_EQ(ask(a, beginBlow, blow), 0);
        ask(a, landBlow, blow);
    }
    EXPECT_GT(hits, 0);
    EXPECT_LE(hits, blows);

    EXPECT_NE(ask(a, useBuff, whirl), 0) << "this skill can't be used as a buff";
    EXPECT_EQ(ask(a, useBuff, burningBlade), 0);
}

// In the contest a player who has fallen is out: he can only go back to the village, and can't enter again.
TEST_F(PackageGreed, StaysDownInTheContest) {
    constexpr int32_t contest = 30400, onTheSpot = 1, inTheVillage = 0;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    EXPECT_EQ(ask(a, orders::enterBattle, contest), 0);
    ask(a, beReady);
    pass(20'000);
    demo::Player& player = own.get<demo::Player>();
    demo::hurt(player, own.record.maxhp * 100, demo::Hurt::Plain, player);
    EXPECT_NE(ask(a, orders::revive, onTheSpot), 0);
    EXPECT_EQ(ask(a, orders::revive, inTheVillage), 0);
    EXPECT_NE(ask(a, orders::enterBattle, contest), 0);
}

// The server's clock was a month ahead by mistake. In that time a player has entered a wrong password five times, so
// that he had to wait, and was in a dungeon that ends at a certain time. When the clock is right again, he needn't wait
// for a month.
TEST_F(PackageGreed, IsShutOutForNoLongerThanWasMeant) {
    constexpr int32_t month = 30 * 86400, treasureDungeon = 24300;
    const std::string password = "seal";
    ask(a, setSecondPassword, password);
    restart(a, month);
    role(a).record.lvl = 60;
    for (int i = 0; i < 5; ++i) ask(a, enterSecondPassword, std::string("wrong"));
    EXPECT_NE(ask(a, enterSecondPassword, password), 0);
    EXPECT_EQ(ask(a, enterDungeon, treasureDungeon), 0);
    ask(a, beReady);
    killAll(role(a).get<demo::Player>());
    ask(a, listLines);  // after its answer all earlier messages have arrived
    EXPECT_GT(a.read<int32_t>(returnTimeChanged), server->seconds());
    restart(a, -month);
    EXPECT_EQ(ask(a, enterSecondPassword, password), 0);
    EXPECT_EQ(a.read<int32_t>(returnTimeChanged), 0);
}

// A basket of fruit spoils after three days, also if the player throws it away and picks it up again each day.
TEST_F(PackageGreed, KeepsNoFruitForEver) {
    constexpr int32_t basket = 210299012;
    ask(a, beReady);
    bag(a).give(basket);
    for (int days = 0; days < 3; ++days) {
        EXPECT_EQ(bag(a).count(basket), 1) << days;
        a.came.erase(itemFell);
        EXPECT_EQ(ask(a, throwAwayItem, OwnSlot(slotOf(basket))), 0);
        ASSERT_TRUE(until([&] { return a.came.count(itemFell); }));
        EXPECT_EQ(ask(a, pickUpItem, a.read<ToolFalls>(itemFell).id), 0);
        server->advance(dayLength);
        ask(a, beReady);
    }
    EXPECT_EQ(bag(a).count(basket), 0);
}

// The task of the main story can't be given up: the player couldn't take it again.
TEST_F(PackageGreed, CantGiveUpTheTaskOfTheStory) {
    auto storyTask = role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_truck);
    ASSERT_TRUE(storyTask);
    EXPECT_NE(ask(a, orders::giveUpTask, storyTask->id), 0);
    EXPECT_TRUE(role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_truck));
}

// In a season without players the server invents the champions. They must be different ones each month, or players
// could bet on them.
TEST_F(PackageGreed, CantPredictTheChampions) {
    constexpr int64_t month = 30 * dayLength, untilEndOfSeason = 16 * dayLength, idsOfADivision = 100;
    std::set<int64_t> champions;
    server->advance(untilEndOfSeason);
    for (int i = 0; i < 6; ++i) {
        ask(a, listChampions);
        for (const PlayerCard& card : a.read<std::vector<PlayerCard>>(listChampions))
            champions.insert(card.id % idsOfADivision);
        server->advance(month);
    }
    EXPECT_GT(champions.size(), 3u);
}

// A siege of the castle is running. The castle was free at its beginning, and the guild of the second player has taken
// it by now. In these tests the server is restarted before the end of the siege.
struct PackageGreedInSiege : PackageGreed {
    PackageGreedInSiege() {
        constexpr int32_t guard = 500910004, secondsWithoutOwner = 300, dayOfSiege = 6;
        options.set("day", dayOfSiege);
        server->setDay(dayOfSiege);
        play(b, "wang", "风清扬");
        for (Client* client : {&a, &b}) {
            bag(*client).give(ingots, 10'000);
            role(*client).record.lvl = 60;
            ask(*client, beReady);
            createGuild(*client, client == &a ? "青云" : "白云");
        }
        role(b).get<demo::Player>().travel(MAP_TOLVEK, {28, 38});
        ask(b, beReady);
        demo::did(role(b), demo::Deed::Killed, guard);
        passSeconds(secondsWithoutOwner + 5);
        b.gate->close();
    }
    // Returns the number of letters with this title that the second player has.
    int64_t countLetters(const char* title) {
        return std::ranges::count(role(b).get<demo::Mailbox>().letters, title, &demo::Mailbox::Letter::title);
    }
};

// After the restart the siege continues. Guilds can still fight for the castle, but signing up is refused, because the
// siege has begun.
TEST_F(PackageGreedInSiege, StaysThereWhileItGoesOn) {
    restart(a, 60);
    demo::Player& player = role(a).get<demo::Player>();
    EXPECT_NO_THROW(player.travel(MAP_TOLVEK, {28, 38})) << "as the castle was free, each guild may take part";
    constexpr int32_t siegeIsRunning = 215347;
    EXPECT_EQ(ask(a, orders::signUpForSiege), siegeIsRunning);
}

// The guild that holds the castle during the siege gets its reward only at the end of the siege.
TEST_F(PackageGreedInSiege, HasNothingBeforeItIsDecided) {
    const char *rewardForOwner = "王城奖励", *rewardForFirstVictory = "王城争霸";
    restart(a, 60);
    play(b, "wang");
    ask(b, beReady);
    passSeconds(65);
    EXPECT_EQ(countLetters(rewardForOwner), 0);
    b.gate->close();
    restart(a, 4 * 3600);
    EXPECT_EQ(countLetters(rewardForFirstVictory), 1) << "the siege has ended while the server wasn't running";
}

// The server counts how often a guild has won the castle. The end of one siege counts once.
TEST_F(PackageGreedInSiege, WinsItOnce) {
    constexpr int32_t endOfSiege = 2130;
    play(b, "wang");
    ask(b, beReady);
    server->advance((demo::secondsUntil(*server, endOfSiege) - 5) * 1000);
    passSeconds(10);
    ask(b, askThrone);
    EXPECT_EQ(b.read<ThroneRecord>(askThrone).count, 1);
}

// Players sign up for the zombies' siege, and the server finds a battle for them. The first one deletes his character.
// The second one still gets a battle.
TEST_F(PackageGreed, LeavesTheBattleToOthersWhenItDeletesItsCharacter) {
    constexpr int32_t zombieSiege = 30600;
    play(b, "wang", "风清扬");
    ask(a, beReady);
    ask(b, beReady);
    signUpForBattle(a, zombieSiege);
    int64_t id = role(a).record.id;
    a.gate->close();
    until([&] { return !server->accounts.findRole(id)->gate; });
    enter(a);
    EXPECT_EQ(deleteFirstRole(a), 0);
    signUpForBattle(b, zombieSiege);
    server->advance(6000);
    EXPECT_TRUE(until([&] { return b.came.count(matchFound); }));
}

// Activities reward players for the ingots that they spend. A red packet that the giver opens himself doesn't count.
TEST_F(PackageGreed, CountsNoIngotsAsSpentThatComeBack) {
    constexpr int32_t amount = 50, ofIngots = 1;
    demo::Role& own = role(a);
    bag(a).give(ingots, 10'000);
    createGuild(a);
    int32_t spentBefore = own.get<demo::Effort>().spent;
    constexpr int32_t oneShare = 1, fiveShares = 5;
    ask(a, orders::sendRedPacket, ofIngots, amount, oneShare);
    int32_t packet = server->get<demo::Guilds>().of(own).packets.back().shown.id;
    EXPECT_EQ(ask(a, orders::openRedPacket, packet), 0);
    EXPECT_EQ(own.get<demo::Effort>().spent, spentBefore);

    // If the guild is dissolved before anybody has opened a packet, its ingots come back.
    ask(a, orders::sendRedPacket, ofIngots, amount, fiveShares);
    ask(a, dissolveGuild, std::string());
    const auto& items = own.get<demo::Mailbox>().letters.back().items;
    ASSERT_EQ(items.size(), 1u);
    EXPECT_EQ(items[0].count, amount);
}

// In the auction house only ingots count. With vouchers, which the game gives away, players could buy ingots from each
// other.
TEST_F(PackageGreed, SellsNothingForVouchers) {
    constexpr int32_t price = 50, ware = 210205013;
    play(b, "wang", "风清扬");
    demo::Role& seller = role(a);
    bag(a).give(ingots, 10'000);
    bag(a).give(ware, 1);
    bag(b).give(ItemConst::YBjuan, price);
    int64_t ingotsBefore = seller.record.yb, vouchersBefore = bag(a).count(ingots) - ingotsBefore;
    EXPECT_EQ(ask(a, offerInAuction, AuctionOffer{ware, OwnSlot(slotOf(ware)), price, 1}), 0);
    int64_t firstOffer = offerSlots + seller.record.id % 100000 * 10000 + 1;
    AuctionDeal deal{.id = static_cast<int32_t>(firstOffer), .count = 1};
    EXPECT_NE(ask(a, buyFromAuction, deal), 0) << "the seller can't buy his own offer";
    EXPECT_NE(ask(b, buyFromAuction, deal), 0) << "the buyer has only vouchers";
    bag(b).give(ingots, price);
    EXPECT_EQ(ask(b, buyFromAuction, deal), 0);
    EXPECT_EQ(seller.record.yb, ingotsBefore + price);
    EXPECT_EQ(bag(a).count(ingots) - seller.record.yb, vouchersBefore);
}

// Two players sign up for a duel, and then again and again. The duel must not count before it has taken place.
TEST_F(PackageGreed, HasNoDuelCountedBeforeItsFight) {
    constexpr int32_t duel = 30601;
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) ask(*client, beReady);
    for (Client* client : {&a, &b}) EXPECT_EQ(signUpForBattle(*client, duel), 0);
    for (int i = 0; i < 10; ++i) EXPECT_NE(signUpForBattle(i % 2 ? a : b, duel), 0);
    server->advance(22'000);
    passFrames(5);
    for (Client* client : {&a, &b}) EXPECT_EQ(role(*client).get<demo::Duellist>().season.fights, 0);
}

// In the dungeon of the seal the player can finish at once for ingots. Repeating the command doesn't count as more runs
// than he may do each day.
TEST_F(PackageGreed, FinishesTheDefenceAsOftenAsAllowed) {
    constexpr int32_t seal = 20900, runsPerDay = 2;
    demo::Role& own = role(a);
    ask(a, beReady);
    own.record.lvl = 60;
    own.record.yb = 10'000;
    ask(a, enterDungeon, seal);
    ask(a, beReady);
    for (int i = 0; i < 5; ++i) {
        a.gate->Send(finishDefence);
        ask(a, orders::claimDefenceReward, 0, 0);
    }
    EXPECT_EQ(own.get<demo::Dungeons>().of(seal).runs, runsPerDay);
}

// Three ways in which players once got something without paying for it.
TEST_F(PackageGreed, GetsNoEntriesStonesOrHoursForFree) {
    // The player has ingots for one entry into the ruins. Sweeping them (the rewards without a fight) costs the same.
    constexpr int32_t ruins = 25300, entryPrice = 100;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    ask(a, beReady);
    own.get<demo::Dungeons>().cleared[ruins] = 1;
    own.record.yb = entryPrice;
    EXPECT_EQ(ask(a, orders::sweepDungeon, ruins, 0), 0);
    EXPECT_NE(ask(a, orders::sweepDungeon, ruins, 0), 0);

    // A stone that is set into equipment can't be put into the bag like another item: taking it out needs a charm.
    constexpr int32_t stone = 210204023, slotInEquipment = 11001;
    bag(a).change({.seq = slotInEquipment, .cid = stone});
    EXPECT_NE(ask(a, Events::depositItem, OwnSlot(slotInEquipment), 1), 0);

    // A player who was in the game gets no reward for hours of absence.
    constexpr int64_t tenHours = 10 * 3600'000;
    pass(tenHours);
    ask(a, askOffline);
    EXPECT_LT(a.read<OfflineHook>(askOffline).seconds, 120);
}

// Players escort carts, and others can rob them: three a day. The robber gets a part of the reward, and the owner the
// rest.
TEST_F(PackageGreed, RobsThreeCartsADay) {
    constexpr int32_t escortTask = 710000001, robberiesPerDay = 3, basicAttack = 411000001, robbedEnough = -3809;
    Client c;
    for (int32_t id = 500100; id < 504000; ++id) c.hear({Incoming(id)});
    for (int32_t id = 800000; id < 802300; ++id) c.hear({Incoming(id)});
    play(b, "wang", "风清扬");
    play(c, "zhao", "令狐");
    role(a).get<demo::Player>().travel(MAP_CAMP, {12, 24});
    ask(a, beReady);
    for (Client* owner : {&b, &c}) {
        role(*owner).record.lvl = 60;
        ask(*owner, beReady);
    }

    // The first player robs three carts of the second player, and then tries to rob one of the third player.
    for (int robberies = 0; robberies <= robberiesPerDay; ++robberies) {
        bool isAllowed = robberies < robberiesPerDay;
        Client& owner = isAllowed ? b : c;
        int64_t coinsBefore = bag(owner).count(coins);
        ASSERT_EQ(ask(owner, orders::acceptTask, escortTask), 0);
        bool hasLostACart = robberies > 0 && isAllowed;
        EXPECT_EQ(bag(owner).count(coins) > coinsBefore, hasLostACart) << "he gets the rest of the former reward";

        int64_t before = countPossessions();
        AttackGo blow{.skillId = basicAttack, .targets = {cart().id}};
        EXPECT_EQ(ask(a, beginBlow, blow), isAllowed ? 0 : robbedEnough);
        demo::hurt(cart(), cart().hp, demo::Hurt::Plain, role(a).get<demo::Player>());
        EXPECT_EQ(countPossessions() > before, isAllowed) << robberies;
    }

    // The owner of the fourth cart claims the rest of his reward three times, for ingots. That is possible once.
    constexpr int32_t threeTimes = 2, once = 0, restOfReward = 1050;
    int64_t coinsBefore = bag(c).count(coins);
    bag(c).give(ingots, 100);
    EXPECT_EQ(ask(c, orders::claimEscortAgain, threeTimes), 0);
    EXPECT_EQ(bag(c).count(coins), coinsBefore + 3 * restOfReward);
    EXPECT_NE(ask(c, orders::claimEscortAgain, once), 0);
}

// A poisoned cart loses life each second, and is destroyed in the end.
TEST_F(PackageGreed, CanDestroyACartWithPoison) {
    constexpr int32_t escortTask = 710000001, poisoned = 14, percentOfLife = 100, seconds = 60;
    role(a).record.lvl = 60;
    ask(a, beReady);
    ask(a, orders::acceptTask, escortTask);
    auto hasCart = [&] { return role(a).record.dartState == 1; };
    ASSERT_TRUE(hasCart());
    demo::affect(cart(), poisoned, percentOfLife, seconds, role(a).get<demo::Player>());
    passSeconds(3);
    EXPECT_FALSE(hasCart());
}

// A player may be in the temple for an hour a day. He enters it 50 minutes before midnight. After midnight he has a
// whole hour again, and is led out when that is over.
TEST_F(PackageGreed, HasAWholeHourAgainAfterMidnight) {
    constexpr int32_t temple = 12300;
    constexpr int64_t minute = 60'000;
    role(a).record.lvl = 60;
    ask(a, beReady);
    server->advance(untilMidnight() - 50 * minute);
    role(a).get<demo::Player>().travel(temple, {8, 22});
    ask(a, beReady);
    for (auto [minutes, isInTemple] : {std::pair(65, true), std::pair(40, true), std::pair(10, false)}) {
        server->advance(minutes * minute);
        passFrames(3);
        EXPECT_EQ(role(a).record.sceneId == temple, isInTemple) << server->seconds();
    }
}

// The ring closes at eleven in the evening. Players who are in it then are led out.
TEST_F(PackageGreed, IsLedOutWhenASceneCloses) {
    constexpr int32_t ring = 11900, closingTime = 23 * 3600;
    role(a).record.lvl = 60;
    ask(a, beReady);
    int32_t aMinuteBefore = demo::Server::startOf(server->date()) + closingTime - 60;
    server->advance((aMinuteBefore - server->seconds()) * int64_t{1000});
    role(a).get<demo::Player>().travel(ring, {28, 38});
    ask(a, beReady);
    for (bool isOpen : {true, false}) {
        pass(45'000);
        EXPECT_EQ(role(a).record.sceneId == ring, isOpen);
    }
}

// A player with a full bag can't mine a vein of ore. He doesn't keep others from it either.
TEST_F(PackageGreed, KeepsNobodyFromAVeinWithAFullBag) {
    constexpr int32_t vein = 509000003, sword = 101000001;
    ask(a, beReady);
    const demo::Player& player = role(a).get<demo::Player>();
    auto& plant = player.scene->add<demo::Plant>(server->newId(), vein, player.cell());
    while (bag(a).hasRoom()) bag(a).give(sword);
    ASSERT_EQ(ask(a, beginGathering, GatherRequest{plant.id, 0}), 0);
    server->advance(5000);
    EXPECT_NE(ask(a, finishGathering, plant.id), 0);
    EXPECT_EQ(plant.gatherer, 0) << "nobody is mining it";
}

// To bind a phone number to his account a player enters a code of six digits, which the server sends him by letter.
// After five wrong codes the right one isn't valid any more.
TEST_F(PackageGreed, GuessesNoCode) {
    auto page = *demo::OnPage::find("sdkapi.php");
    auto request = [&](const char* action, const std::string& code) {
        page(*server, Value::object({{"userid", "li"}, {"ac", action}, {"username", "13800000000"}, {"code", code}}));
    };
    auto& letters = role(a).get<demo::Mailbox>().letters;
    request("checkcode", "");  // the player asks for a code, which comes by letter
    std::string text = letters.back().text;
    std::string code = text.substr(text.find_first_of("0123456789"), 6);
    for (int i = 0; i < 5; ++i) request("bind", "0");
    size_t lettersBefore = letters.size();
    request("bind", code);
    EXPECT_EQ(letters.size(), lettersBefore) << "a letter with a gift would mean that the number was bound";
}

// A player who flies to a place outside the map arrives at an open cell within it.
TEST_F(PackageGreed, StaysWithinReach) {
    ask(a, beReady);
    const demo::Player& player = role(a).get<demo::Player>();
    for (int16_t outside : {int16_t{300}, int16_t{-300}}) {
        EXPECT_EQ(flyTo(role(a).record.sceneId, outside), 0);
        EXPECT_TRUE(player.scene->isOpen(player.cell())) << outside;
    }
}

// From any open cell of a map a player can walk to all others.
TEST_F(PackageGreed, NoPartOfAMapIsCutOff) {
    for (const auto& [name, file] : table("mmp").fields()) {
        auto grid = Grid::read(file.view());
        ASSERT_TRUE(grid) << name.s();
        int firstOpen = static_cast<int>(grid->flags.find(Grid::FLAG_WALK));
        std::vector<Cell> reached{{firstOpen / grid->yLen, firstOpen % grid->yLen}};
        // Closes each cell that can be reached. Then no open cell may be left.
        for (size_t i = 0; i < reached.size(); ++i)
            for (int x = reached[i].x - 1; x <= reached[i].x + 1; ++x)
                for (int y = reached[i].y - 1; y <= reached[i].y + 1; ++y)
                    if (grid->isOpen({x, y})) {
                        grid->flags[grid->index({x, y})] = Grid::FLAG_CLOSE;
                        reached.push_back({x, y});
                    }
        EXPECT_EQ(grid->flags.find_first_not_of(Grid::FLAG_CLOSE), std::string::npos) << name.s();
    }
}

// A duel: the two players sign up, enter its scene, and fight after 21 seconds. A player who isn't there for 22 seconds
// loses.
struct PackageGreedInDuel : PackageGreed {
    static constexpr int32_t duel = 30601, secondsToBegin = 21, secondsOfAbsence = 22;
    PackageGreedInDuel() { play(b, "wang", "风清扬"); }

    void goToCamp(Client& client) {
        role(client).get<demo::Player>().travel(MAP_CAMP, {10, 22});
        ask(client, beReady);
    }
    void signUpBoth() {
        for (Client* client : {&a, &b}) {
            role(*client).record.lvl = 60;
            goToCamp(*client);
        }
        for (Client* client : {&a, &b}) signUpForBattle(*client, duel);
    }
    void enterDuel(Client& client) {
        ask(client, orders::enterFoundBattle, duel);
        ask(client, beReady);
    }
    // Checks that one duel has taken place, and that the second player has won it.
    void expectVictoryOfOther() {
        const demo::Duellist& other = role(b).get<demo::Duellist>();
        EXPECT_EQ(other.season.wins, 1);
        EXPECT_EQ(other.season.fights, 1);
    }
};

TEST_F(PackageGreedInDuel, LosesWhileHeBeatsMonstersInADungeon) {
    constexpr int32_t practice = 24400;
    signUpBoth();
    ASSERT_EQ(ask(a, enterDungeon, practice), 0);
    ask(a, beReady);
    killAll(role(a).get<demo::Player>());
    enterDuel(b);
    passSeconds(secondsToBegin + secondsOfAbsence);
    expectVictoryOfOther();
}

TEST_F(PackageGreedInDuel, LosesIfHisClientNeverSaysThatItHasLoadedTheScene) {
    signUpBoth();
    ask(a, orders::enterFoundBattle, duel);
    enterDuel(b);
    passSeconds(secondsToBegin + secondsOfAbsence);
    expectVictoryOfOther();
}

TEST_F(PackageGreedInDuel, LosesAtOnceIfHeLeavesTheScene) {
    signUpBoth();
    enterDuel(a);
    enterDuel(b);
    passSeconds(secondsToBegin);
    EXPECT_NE(flyTo(duel), 0) << "nor can he fly to a place within it";
    role(a).get<demo::Player>().travel(MAP_CAMP, {10, 22});
    passSeconds(2);
    expectVictoryOfOther();
}

// The player closes the connection and comes back, twice. Each absence alone is short enough.
TEST_F(PackageGreedInDuel, LosesIfHisAbsencesTogetherAreTooLong) {
    signUpBoth();
    enterDuel(a);
    enterDuel(b);
    passSeconds(secondsToBegin);
    for (int times = 0; times < 2; ++times) {
        a.gate->close();
        passSeconds(secondsOfAbsence / 2);
        play(a);
        ask(a, beReady);
    }
    expectVictoryOfOther();
}

TEST_F(PackageGreedInDuel, NobodyWinsIfBothAreAway) {
    signUpBoth();
    enterDuel(a);
    enterDuel(b);
    passSeconds(secondsToBegin);
    for (Client* client : {&a, &b}) client->gate->close();
    passSeconds(secondsOfAbsence);
    const demo::Duellist &own = role(a).get<demo::Duellist>(), &other = role(b).get<demo::Duellist>();
    EXPECT_EQ(other.season.fights, 1);
    EXPECT_EQ(own.season.wins + other.season.wins, 0);
}

// A client asks to destroy 8000 items that aren't in the guild's store. The server must answer quickly, because all
// other players wait in the meantime.
TEST_F(PackageGreed, SendsLongListsWithoutSlowingTheServer) {
    role(a).record.yb = 10'000;
    createGuild(a);
    auto& store = server->get<demo::Guilds>().of(role(a)).store;
    constexpr size_t slots = 360;
    for (int32_t slot = 1; slot <= int32_t{slots}; ++slot)
        store[SequenceUtil::shcCangku + slot] = ItemRecord{.cid = 101000001};

    std::vector<std::array<int32_t, 2>> unknownItems(8000, {1'900'000'000, 1});
    std::clock_t begin = std::clock();
    EXPECT_EQ(ask(a, destroyStoredItems, unknownItems), 0);
    EXPECT_LT(std::clock() - begin, CLOCKS_PER_SEC / 4);
    EXPECT_EQ(store.size(), slots);

    const std::vector<std::array<int32_t, 2>> everything{{0, 0}};
    EXPECT_EQ(ask(a, destroyStoredItems, everything), 0);
    EXPECT_TRUE(store.empty());
}

// The player can raise his medal, take it off and get a new one. All medals are bound to him, so he can't sell them.
TEST_F(PackageGreed, TradesNoMedals) {
    constexpr int32_t medalSlot = 19;
    for (int times = 0; times < 2; ++times) {
        ASSERT_EQ(ask(a, raiseMedal, medalSlot), 0);
        EXPECT_TRUE(bag(a).worn(medalSlot)->bind);
        EXPECT_EQ(ask(a, takeOffItem, OwnSlot(bag(a).worn(medalSlot)->seq)), 0);
    }
}

// A mailbox has room for 300 letters. The oldest ones are deleted, except for letters that contain something.
TEST_F(PackageGreed, FillsNoMailboxForEver) {
    auto& mailbox = role(a).get<demo::Mailbox>();
    for (int times = 0; times < 1000; ++times) mailbox.send({.title = "行会通知"});
    EXPECT_EQ(mailbox.letters.size(), 300u);
    EXPECT_FALSE(mailbox.letters.front().items.empty());
}

// The server limits how many characters are created in a short time. A player who has been connected for a while can
// still create one, and change his mind once.
TEST_F(PackageGreed, CantCreateCharactersWithoutEnd) {
    constexpr int count = 80;
    enter(b, "patient");
    Client busyClient;
    enter(busyClient, "busy");
    server->advance(20'000);

    // One account creates and deletes characters. Then many new accounts create one each.
    for (int i = 0; i < count; ++i) {
        ask(busyClient, makeRole, NewRole{"无人识", 1, 1});
        deleteFirstRole(busyClient);
    }
    int created = 0;
    for (int i = 0; i < count; ++i) {
        const std::string name = "crowd" + std::to_string(i);
        Client newClient;
        enter(newClient, name);
        if (ask(newClient, makeRole, NewRole{name, 1, 1}) == 0) ++created;
    }
    EXPECT_GT(created, 10);
    EXPECT_LT(created, count);

    for (bool isAllowed : {true, true, false}) {
        EXPECT_EQ(ask(b, makeRole, NewRole{"风清扬", 1, 1}) == 0, isAllowed);
        deleteFirstRole(b);
    }
}

// The ids of deleted characters aren't used again, and all ids of a server belong to its range.
TEST_F(PackageGreed, GetsNoIdOfADeletedCharacter) {
    constexpr int crowd = 100'000;
    std::set<int64_t> ids{role(a).record.id};
    for (int32_t serverNumber : demo::Account::servers) {
        demo::Account& account = server->accounts["crowd" + std::to_string(serverNumber)];
        account.isp = serverNumber;
        // Create and delete very many characters.
        for (int i = 0; i < crowd; ++i) {
            const PlayerRecord& record = server->accounts.createRole(account, NewRole{"crowd", 1, 1}).record;
            bool isNew = ids.insert(record.id).second;
            EXPECT_TRUE(isNew) << record.id;
            EXPECT_EQ(record.worldLevel, serverNumber) << record.id;
            account.roles.clear();
            demo::dead.bury();  // frees the memory
        }
        server->accounts.createRole(account, NewRole{"last", 1, 1});
    }

    // After a restart the server still knows which ids have been used.
    restart(a, 60);
    for (const auto& [name, serverNumber] : {std::pair{"crowd1", 1}, {"crowd2", 2}})
        EXPECT_EQ(server->accounts.find(name)->rolesOf(serverNumber).size(), 1u);
    const PlayerRecord& record = server->accounts.createRole(server->accounts["li"], NewRole{"new", 1, 1}).record;
    EXPECT_TRUE(ids.insert(record.id).second);
}

// Thousands of players are in a ranking. The server still answers, because it sends only the best ones and the player's
// own place.
TEST_F(PackageGreed, ReadsRankingsOfThousandsOfPlayers) {
    constexpr int crowd = 4000, duel = 30601;
    demo::Account& account = server->accounts["crowd"];
    for (int points = 1; points <= crowd; ++points) {
        NewRole newRole{"人山人海" + std::to_string(points), 1, 1};
        server->accounts.createRole(account, newRole).get<demo::Duellist>().points = points;
    }
    role(a).get<demo::Duellist>().points = 1;
    EXPECT_EQ(ask(a, askBattleRanking, RankingOf{duel}), 0);
    auto ranking = a.read<BattleRanking>(askBattleRanking);
    EXPECT_EQ(ranking.rows.at(0).jifen, crowd);
    EXPECT_GE(ranking.own.index, crowd);
    EXPECT_EQ(ask(a, askCity), 0);
    EXPECT_EQ(ask(a, orders::askActivityRanking, 0, 1), 0);
}

// A command with a long answer, only for the next test.
int longAnswers = 0;
constexpr Command<std::string()> askLong{100099};
const demo::OnCommand longAnswer(askLong, [](demo::Peer&) {
    ++longAnswers;
    return std::string(4000, 'x');
});

// A client sends ten thousand commands and doesn't read the answers. The server stops handling its commands, so that
// the answers don't fill the memory. When the client reads, the server continues.
TEST_F(PackageGreed, GetsNoAnswersThatItDoesntRead) {
    constexpr int count = 10'000, mostUnread = 1000, mostAtOnce = 1100;
    longAnswers = 0;
    std::string commands;
    writeFrame(commands, Outgoing(enterGate, loginOf("wang")).message(), startTime);
    for (int i = 0; i < count; ++i) writeFrame(commands, Message{{askLong.id}}, startTime);
    Socket socket;
    socket.connect("127.0.0.1", server->port(demo::Door::Gate), std::chrono::seconds(5));
    socket.poll();
    socket.send(commands);
    for (int i = 0; i < 100; ++i) {
        socket.send({});
        frame();
    }
    EXPECT_LT(longAnswers, mostUnread);

    // A client that reads as fast as it can gets only some answers at once, so that other players needn't wait.
    auto readAnswers = [&] {
        socket.poll();
        socket.take(socket.received().size());
    };
    for (int i = 0; i < 100; ++i) {
        readAnswers();
        frame();
    }
    EXPECT_GE(longAnswers, mostUnread);
    EXPECT_LT(longAnswers, mostAtOnce);

    EXPECT_TRUE(until([&] {
        readAnswers();
        server->advance(100);
        return longAnswers == count;
    })) << "in the end it gets all of them: "
        << longAnswers;
}

// The server deletes the scene of a dungeon that a player has left. The scene of another dungeon can get the same
// address in memory. The player must not be rewarded for the monsters that are killed there.
TEST_F(PackageGreed, GetsNoRewardForFightsInOtherScenes) {
    constexpr int32_t teamDungeon = 38000, campDungeon = 20300;
    role(a).record.lvl = 60;
    bag(a).give(ingots, 10'000);
    ask(a, beReady);
    ASSERT_EQ(ask(a, orders::enterTeamDungeonAlone, teamDungeon), 0);
    ask(a, beReady);
    const void* formerAddress = role(a).get<demo::Player>().scene;
    role(a).get<demo::Excursion>().end();
    demo::dead.bury();

    // Create scenes until one has the former address, and free that one for the next dungeon.
    std::vector<std::shared_ptr<demo::Scene>> scenes{server->world.copy(campDungeon + 1)};
    while (scenes.back().get() != formerAddress && scenes.size() < 100)
        scenes.push_back(server->world.copy(campDungeon + 1));
    scenes.pop_back();
    demo::dead.bury();

    ASSERT_EQ(ask(a, enterDungeon, campDungeon), 0);
    killWaves(a);
    ask(a, leaveDungeon);
    ask(a, beReady);
    EXPECT_FALSE(a.came.contains(battleEnded));
}

// Members of a guild defend it in a dungeon, each in a scene of his own. The first player stays in his after the
// victory. The victories of the second one don't count for him.
TEST_F(PackageGreed, DefendsTheGuildForHimselfOnly) {
    constexpr int32_t guildDefence = 23700;
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) {
        role(*client).record.lvl = 60;
        bag(*client).give(ingots, 10'000);
        ask(*client, beReady);
    }
    createGuild(a);
    applyToGuild(b);
    ASSERT_EQ(ask(a, enterDungeon, guildDefence), 0);
    killWaves(a);
    for (int runs = 0; runs < 2; ++runs) {
        ASSERT_EQ(ask(b, enterDungeon, guildDefence), 0);
        killWaves(b);
        ask(b, leaveDungeon);
        ask(b, beReady);
    }
    EXPECT_EQ(role(a).get<demo::Dungeons>().of(guildDefence).runs, 1);
    EXPECT_EQ(role(b).get<demo::Dungeons>().of(guildDefence).runs, 2);
}

// Names that look like another one or like the system's are refused, and names that would break a list.
TEST(Greed, TakesNobodysName) {
    for (const char* name : {"朋友 ", " 朋友", "朋友\u200b", "   ", "系统", "", "a\nb", "a\\nb"})
        EXPECT_FALSE(demo::isName(name)) << name;
    for (const char* name : {"朋友", "云 中鹤", "O'Neil"}) EXPECT_TRUE(demo::isName(name)) << name;
}

}  // namespace

// Tests that players don't lose items, money or rewards by mistake. Each test repeats a loss that has really happened.
#include "Battle.h"
#include "Castle.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "DragonWar.h"
#include "Drop.h"
#include "englishNames.h"
#include "features/activities/frame/messages.h"
#include "features/character/holyspirit/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/messages.h"
#include "features/goals/liveness/messages.h"
#include "features/guild/messages.h"
#include "features/items/bag/messages.h"
#include "features/items/synthesis/messages.h"
#include "features/mall/trade/messages.h"
#include "features/social/mail/messages.h"
#include "features/tasks/escort/messages.h"
#include "features/tasks/messages.h"
#include "features/welfare/treasure/messages.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "Hours.h"
#include "log.h"
#include "login/messages.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "PackageServer.h"
#include "Recharged.h"
#include "Scene.h"
#include "Tasks.h"
#include "world/replication/messages.h"

namespace {

constexpr int32_t sword = 101100031, bagFull = -1406;

struct PackageLosses : PackageServer {
    demo::Bag& bag(Client& client) { return role(client).get<demo::Bag>(); }
    demo::Mailbox& mailbox(Client& client) { return role(client).get<demo::Mailbox>(); }
    // Fills the bag with swords until there is no room.
    void fillBag(Client& client) {
        while (bag(client).add(sword)) {}
    }
    // Returns whether the first player has a letter with this title, and empties his mailbox.
    bool takeLetter(const std::string& title) {
        bool isThere = findLetter(role(a), title);
        mailbox(a).letters.clear();
        return isThere;
    }
    // Lets the server note the rewards that the player hasn't claimed, and send those that he can't claim any more.
    void passMinute() {
        constexpr int64_t overAMinute = 61'000;
        frame();
        pass(overAMinute);
    }
    void goToMidnight() {
        frame();
        server->advance(untilMidnight());
    }
};

// Items that find no room in the bag come in one letter. They keep what the player has improved on them.
TEST_F(PackageLosses, WhatFindsNoRoomComesByLetterAsItIs) {
    constexpr int32_t ring = 104000002, luck = 5, extraAttribute = 40;
    fillBag(a);
    bag(a).give(ingots, 50);
    bag(a).give(ring, 2);
    bag(a).give({.cid = sword, .lucky = luck, .chongzhu = {{3, extraAttribute}}}, Came::Picked);
    const auto& letter = mailbox(a).letters.back();
    ASSERT_EQ(letter.things.size(), 2u) << "the rings and the sword; ingots need no room";
    EXPECT_EQ(ask(a, claimMail, letter.id), bagFull);

    int32_t id = letter.id;
    restart(a, 60);
    bag(a).spend(sword, 3);
    EXPECT_EQ(ask(a, claimMail, id), 0);
    EXPECT_EQ(bag(a).count(ring), 2);
    auto items = bag(a).list(SequenceUtil::sBag).items;
    auto luckySword = std::ranges::find(items, luck, &ItemRecord::lucky);
    ASSERT_NE(luckySword, items.end());
    EXPECT_EQ(luckySword->chongzhu.at(0).value, extraAttribute);
}

// A command with a mistake, only for the next test: it takes a coin from the player before it refuses.
constexpr Command<void()> refuseLate{399998};
const demo::OnCommand lateRefusal(refuseLate, [](demo::Role& role) {
    role.get<demo::Bag>().spend(PackageServer::coins, 1);
    throw demo::Refused{bagFull};
});

// The server logs an error when a command takes something from the player and is refused nevertheless.
TEST_F(PackageLosses, ARefusalThatHasTakenSomethingIsReported) {
    bag(a).give(coins, 100);
    a.hear({refuseLate});
    expectLog("399998");
    EXPECT_EQ(ask(a, refuseLate), bagFull);
}

constexpr int32_t privilegeToFinishTasks = 3;  // from this privilege on the player can pay to finish a task at once

TEST_F(PackageLosses, NothingIsPaidForATaskThatThereIsnt) {
    role(a).record.tequanLvl = privilegeToFinishTasks;
    bag(a).give(coins, 5000);
    int64_t before = bag(a).count(coins);
    EXPECT_NE(ask(a, orders::finishDailyTask), 0) << "the player's level is too low for daily tasks";
    EXPECT_EQ(bag(a).count(coins), before);
}

// The player has done a daily task but not handed it in. Accepting it again doesn't begin it anew.
TEST_F(PackageLosses, WhoAcceptsATaskAgainKeepsWhatIsDoneOfIt) {
    role(a).record.tequanLvl = privilegeToFinishTasks;
    role(a).record.lvl = 40;
    bag(a).give(coins, 5000);
    ASSERT_EQ(ask(a, orders::finishDailyTask), 0);
    auto dailyTask = [&] { return role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_routine).value(); };
    ask(a, orders::acceptTask, dailyTask().id);
    EXPECT_EQ(dailyTask().state, TaskTrackItemVO::DELIVER);
}

// The player pays for another cart to escort. The new cart is never worse than the former one, and nothing is paid when
// he has the best one.
TEST_F(PackageLosses, NoCartIsGivenForAWorseOne) {
    constexpr int32_t bestQuality = 4;
    bag(a).give(ingots, 5000);
    int32_t quality = 0;
    while (quality < bestQuality) {
        int32_t before = quality;
        ASSERT_EQ(ask(a, refreshEscort), 0);
        quality = a.read<int32_t>(refreshEscort);
        ASSERT_GE(quality, before);
    }
    int64_t ingotsBefore = bag(a).count(ingots);
    EXPECT_NE(ask(a, refreshEscort), 0);
    EXPECT_EQ(bag(a).count(ingots), ingotsBefore);
}

// Three stones become a better one. The bag is full, but the three stones leave room for it.
TEST_F(PackageLosses, WhatIsMergedMakesRoom) {
    constexpr int32_t stone = 301000001, betterStone = 301000002, recipesForStones = 301;
    fillBag(a);
    bag(a).spend(sword);
    bag(a).give(stone, 3);
    bag(a).give(coins, 1000);
    EXPECT_EQ(ask(a, makeItem, recipesForStones, betterStone, 1), 0);
    EXPECT_EQ(bag(a).count(betterStone), 1);
}

// Two players trade. The server refuses the agreement of the first one, because the other bag is full. Later there is
// room, but the trade must wait until the first player has agreed again.
TEST_F(PackageLosses, WhoIsRefusedAgreesToNothing) {
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) ask(*client, beReady);
    bag(a).give(sword);
    fillBag(b);
    EXPECT_EQ(ask(a, orders::askToTrade, role(b).record.id), 0);
    EXPECT_EQ(ask(b, answerTrade, 0), 0);
    EXPECT_EQ(ask(a, offerInTrade, SlotCount{OwnSlot(slotOf(sword)), 1}), 0);
    hear();
    EXPECT_EQ(ask(b, orders::agreeToTrade), 0);
    EXPECT_NE(ask(a, orders::agreeToTrade), 0);

    bag(b).spend(sword);
    EXPECT_EQ(ask(b, orders::agreeToTrade), 0);
    EXPECT_EQ(bag(a).count(sword), 1);
    EXPECT_EQ(ask(a, orders::agreeToTrade), 0);
    EXPECT_EQ(bag(a).count(sword), 0);
}

// Rewards that the player hasn't claimed in time come by letter, each once.
TEST_F(PackageLosses, WhatIsEarnedComesWhenItsTimeIsOver) {
    constexpr int32_t potion = 210200001;
    demo::Role& own = role(a);
    // The titles of the letters that have arrived since the last call.
    auto newTitles = [&] {
        passMinute();
        std::set<std::string> titles;
        for (const auto& letter : mailbox(a).letters) titles.insert(letter.title);
        mailbox(a).letters.clear();
        return titles;
    };
    own.record.lvl = 18;
    server->setDay(7);
    ask(a, beReady);
    demo::recharge(own, 1000);
    demo::did(own, demo::Deed::Used, potion, 100);
    EXPECT_FALSE(newTitles().contains("等级礼包"));
    own.record.lvl = 20;
    demo::did(own, demo::Deed::Reached, 20);
    EXPECT_TRUE(newTitles().contains("等级礼包")) << "this gift can only be claimed below level 20";

    // After the first midnight the unclaimed rewards of the day come by letter. After the second midnight only the
    // reward comes that the player's privilege gives him each day.
    for (bool isFirstMidnight : {true, false}) {
        goToMidnight();
        std::set<std::string> titles = newTitles();
        for (const char* title : {"每日充值", "限时礼包", "幸运抽奖", "充值红包", "活跃目标"})
            EXPECT_EQ(titles.contains(title), isFirstMidnight) << title;
        EXPECT_TRUE(titles.contains("特权奖励"));
    }
    demo::recharge(own, 20'000);
    EXPECT_TRUE(newTitles().contains("特权奖励")) << "the privilege rises, and the reward of the lower one isn't lost";
}

// A reward of the test's own, which is due while this variable is true.
bool isDue = false;
constexpr const char* titleOfReward = "随时会过期";
const demo::OnDue testReward(titleOfReward, {[](const demo::Role&, demo::DueList& due) {
                                 if (isDue) due.add(0, 0, {{PackageServer::coins, 100}});
                             }});

// A reward can end at any time of the day. Then it comes by letter, unless the player has claimed it.
TEST_F(PackageLosses, WhatIsEarnedComesAtAnyHour) {
    ask(a, beReady);
    for (bool isClaimed : {false, true}) {
        isDue = true;
        passMinute();
        EXPECT_FALSE(takeLetter(titleOfReward));
        if (isClaimed) takeDue(role(a), [] { isDue = false; });
        isDue = false;
        passMinute();
        EXPECT_EQ(takeLetter(titleOfReward), !isClaimed);
    }
}

// The player reaches a goal and leaves the game at once: with the server's end, or by choosing another character.
TEST_F(PackageLosses, WhatWasEarnedLastIsHisWhicheverWayHeLeaves) {
    constexpr int32_t day = 86'400, potion = 210200001;
    ask(a, beReady);
    for (bool choosesAnother : {false, true}) {
        mailbox(a).letters.clear();
        demo::did(role(a), demo::Deed::Used, potion, 100);
        if (choosesAnother) {
            ask(a, makeRole, NewRole{"风清扬", 1, 1});
            ask(a, chooseRole, 1);
        }
        restart(a, day);
        EXPECT_TRUE(findLetter(role(a), "活跃目标"));
    }
}

// The player leaves a dungeon and enters it again before his client has loaded the scene between them. The fight in the
// dungeon can begin nevertheless.
TEST_F(PackageLosses, WhoGoesFromOneFightIntoTheNextFindsIt) {
    constexpr int32_t seal = 20900;
    role(a).record.lvl = 60;
    ask(a, beReady);
    for (int times = 0; times < 2; ++times) {
        ASSERT_EQ(ask(a, enterDungeon, seal), 0);
        ask(a, beReady);
        EXPECT_EQ(ask(a, startDefence), 0);
        role(a).get<demo::Player>().travel(MAP_CAMP, {10, 22});
    }
}

// The lottery is drawn at the end of its last day, also if nobody opens its window any more. The second player has
// bought nine of ten shares, but has deleted his character. So the first player wins.
TEST_F(PackageLosses, SomebodyWinsTheLottery) {
    constexpr int32_t lastDay = 14, day = 86'400;
    server->setDay(lastDay);
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) {
        bag(*client).give(ingots, 1000);
        ask(*client, beReady);
    }
    for (int share = 0; share < 9; ++share) EXPECT_EQ(ask(b, orders::buyLotteryShare), 0);
    EXPECT_EQ(ask(a, orders::buyLotteryShare), 0);
    b.gate->close();
    enter(b, "wang");
    EXPECT_EQ(deleteFirstRole(b), 0);
    b.gate->close();
    restart(a, day);
    EXPECT_TRUE(findLetter(role(a), "云购大奖"));
}

// Sixteen players are in the knockout of the season. One of them deletes his character. The others keep their places.
TEST_F(PackageLosses, NobodyIsMovedInTheKnockoutByWhoLeavesIt) {
    constexpr int64_t untilKnockout = 13 * dayLength;
    constexpr size_t places = 16;  // all are taken, so the server adds no invented players
    std::list<Client> others(places - 2);
    int number = 0;
    for (Client& other : others) {
        ++number;
        play(other, "crowd" + std::to_string(number), "侠" + std::to_string(number));
    }
    play(b, "wang", "风清扬");
    std::vector<Client*> players{&a, &b};
    for (Client& other : others) {
        other.hear({signUpForSeason});
        players.push_back(&other);
    }
    for (Client* client : players) EXPECT_EQ(ask(*client, signUpForSeason, Map_Saiji, 0), 0);
    pass(untilKnockout);

    auto namesAndPlaces = [&] {
        std::string text;
        ask(a, askBracket);
        auto divisions = a.read<std::vector<std::vector<BracketEntry>>>(askBracket);
        for (const BracketEntry& entry : divisions.at(0)) text += entry.name + std::to_string(entry.pos) + " ";
        return text;
    };
    std::string before = namesAndPlaces();
    EXPECT_NE(before.find("风清扬"), before.npos);
    b.gate->close();
    enter(b, "wang");
    EXPECT_EQ(deleteFirstRole(b), 0);
    EXPECT_EQ(namesAndPlaces(), before);
}

// In the zombies' siege the bag has other numbers for its slots. Commands with these numbers find the right items.
TEST_F(PackageLosses, CommandsInTheZombieSiegeFindTheItemsOfTheBag) {
    constexpr int32_t numbersOfSiege = 30'000;  // the difference to the usual numbers
    constexpr int32_t stone = 210204023, energy = 210204013, ring = 104000004, insuranceCharm = 210206003;
    constexpr int32_t armour = 102100001, weeklyHunts = 0, huntForArmour = 1, firstPlace = 1;
    for (auto [cid, count] : {std::pair{stone, 3}, {energy, 20}, {ring, 1}, {insuranceCharm, 5}, {armour, 1}})
        bag(a).give(cid, count);
    role(a).record.sceneId = Map_SangShi;
    auto slotInSiege = [&](int32_t cid) { return slotOf(cid) + numbersOfSiege; };
    int32_t firstStone = slotInSiege(stone);
    EXPECT_EQ(ask(a, orders::insure, OwnSlot(slotInSiege(ring)), 1), 0);
    EXPECT_EQ(ask(a, composeInfusion, OwnSlot(firstStone), OwnSlot(firstStone + 1)), 0);
    EXPECT_EQ(ask(a, orders::setInfusedStone, firstPlace, OwnSlot(firstStone)), 0);
    EXPECT_EQ(ask(a, handInForWeek, weeklyHunts, huntForArmour, std::vector{OwnSlot(slotInSiege(armour))}), 0);
}

// Each infused stone has an attribute, which is stored in the field exp_qiu.
TEST_F(PackageLosses, NoStoneIsEmpty) {
    constexpr int32_t stone = 210204023;
    bag(a).give(demo::dropped(stone), Came::Picked);
    EXPECT_TRUE(bag(a).at(slotOf(stone)).exp_qiu) << "a stone that a boss has dropped";
    bag(a).change({.seq = slotOf(stone), .cid = stone});
    restart(a, 60);
    EXPECT_TRUE(bag(a).at(slotOf(stone)).exp_qiu)
        << "an old stone without an attribute gets one when the server starts";
}

// A card gives the player a privilege for some minutes. He still has it when the server was restarted in the meantime.
TEST_F(PackageLosses, WhatWasLentForAWhileOutlastsTheServer) {
    constexpr int32_t card = 210299006, stateOfCard = 127, seconds = 500;
    role(a).record.lvl = 20;
    bag(a).give(card);
    ask(a, beReady);
    ASSERT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(card)), 1}), 0);
    for (bool isActive : {true, false}) {
        restart(a, seconds);
        EXPECT_EQ(role(a).get<demo::Player>().states.contains(stateOfCard), isActive);
    }
}

// The server is restarted during the battle for the dragon city, after the player has killed the dragon that guards the
// pillar. The battle continues, and he can take the pillar.
TEST_F(PackageLosses, ABattleThatIsAlwaysOpenOutlastsTheServer) {
    constexpr int32_t dayOfBattle = 6, timeOfBattle = 2030, dragon = 500930030;
    options.set("day", dayOfBattle);
    server->setDay(dayOfBattle);
    server->advance(demo::secondsUntil(*server, timeOfBattle) * 1000);
    ask(a, beReady);
    role(a).record.lvl = 60;
    role(a).get<demo::Player>().travel(Map_LCZC, {28, 40});
    ask(a, beReady);
    demo::did(role(a), demo::Deed::Killed, dragon);
    restart(a, 60);
    EXPECT_TRUE(demo::Battle::in(*server, Map_LCZC)->isFought());
    EXPECT_NO_THROW(demo::takePillar(role(a)));
}

// In the first minutes of a siege the castle has no new owner yet. The server ends in this time and starts again after
// the siege. Then the guild with the most points has the castle.
TEST_F(PackageLosses, AGuildThatLeadsInTheSiegeHasTheCastleWhenTheServerEndsInItsFirstMinutes) {
    constexpr int32_t evening = 4 * 3600, day = 86400, firstMinuteOfSiege = 1901, guard = 500910002;
    options.set("day", 6);
    restart(a, demo::secondsUntil(*server, firstMinuteOfSiege) + day);
    bag(a).give(ingots, 5000);
    ASSERT_EQ(createGuild(a), 0);
    role(a).get<demo::Player>().travel(MAP_TOLVEK, {29, 24});
    ask(a, beReady);
    demo::did(role(a), demo::Deed::Killed, guard);
    restart(a, evening);
    EXPECT_EQ(demo::lordOfCastle(*server), role(a).record.id);
}

// The maze (走迷宫) is an activity with twelve steps. Each day there is a new maze, which begins at its first step.
TEST_F(PackageLosses, EachMazeBeginsAtItsFirstStep) {
    constexpr int32_t maze = XinHuoDongGanS::ZouMiGongId, steps = 12;
    server->setDay(5);
    ask(a, beReady);
    for (int32_t step = 0; step < steps; ++step) ASSERT_EQ(ask(a, claimActivity, ActivityClaim{maze, step}), 0) << step;
    server->setDay(6);
    EXPECT_EQ(ask(a, claimActivity, ActivityClaim{maze, steps}), 0);
}

// The points of the treasure hunt allow two turns of a wheel, and the player has used one. The prize of the other comes
// by letter.
TEST_F(PackageLosses, TurnsThatAreLeftAtTheEndOfTheWeekComeByLetter) {
    constexpr int32_t huntToken = 210200113;
    bag(a).give(huntToken, 100);
    ask(a, beReady);
    for (int times = 0; times < 2; ++times) ASSERT_EQ(ask(a, drawTreasures, TreasureDraw{.count = 10}), 0);
    ASSERT_EQ(ask(a, orders::turnTreasureWheel), 0);
    pass(61'000);  // in this minute the server notes what the player hasn't claimed yet
    pass(7 * dayLength);
    auto* letter = findLetter(role(a), "秘宝转盘");
    ASSERT_TRUE(letter);
    EXPECT_EQ(letter->items.size(), 1u);
}

// A player can do some daily tasks each day. If he hands in a task of yesterday, he can still do as many today.
TEST_F(PackageLosses, ATaskCountsForTheDayOnWhichItWasTaken) {
    role(a).record.tequanLvl = privilegeToFinishTasks;
    role(a).record.lvl = 40;
    bag(a).give(coins, 50'000);
    ask(a, beReady);
    auto tasksDoneToday = [&] {
        ask(a, askDailyTasks, 0);
        return a.read<DailyState>(askDailyTasks).done;
    };
    auto handInDailyTask = [&] {
        int32_t task = role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_routine)->id;
        EXPECT_EQ(handIn(a, task), 0);
    };
    for (int day = 0; day < 2; ++day) {
        EXPECT_EQ(tasksDoneToday(), 0);
        ASSERT_EQ(ask(a, orders::finishDailyTask), 0);
        pass(dayLength);  // the player hands the task in on the next day
        handInDailyTask();
    }
    EXPECT_EQ(tasksDoneToday(), 0);
    ASSERT_EQ(ask(a, orders::finishDailyTask), 0);
    handInDailyTask();
    EXPECT_EQ(tasksDoneToday(), 1);
}

// The player claims all rewards of four activities. They must not come by letter afterwards.
TEST_F(PackageLosses, WhatHasBeenTakenComesNoSecondTime) {
    using Activities = XinHuoDongGanS;
    demo::Role& own = role(a);
    server->setDay(7);
    ask(a, beReady);
    demo::recharge(own, 1000);
    for (int32_t id :
         {Activities::dayChongzhiId, Activities::XianShiId, Activities::DengjiId, Activities::ChongZhiZhuanId})
        for (int32_t row = 0; row < 20; ++row) ask(a, claimActivity, ActivityClaim{id, row});
    for (int days = 0; days < 2; ++days) {
        frame();
        pass(dayLength);
    }
    // The letters in which unclaimed rewards of these activities would come.
    for (const char* title : {"每日充值", "限时礼包", "等级礼包", "幸运抽奖"})
        EXPECT_FALSE(findLetter(own, title)) << title;
}

// An activity gives a pack each day to players who have bought ingots on that day. A pack that was claimed on one day
// can be claimed again on the next one.
TEST_F(PackageLosses, EachDayHasAPackOfItsOwn) {
    constexpr int32_t packForFirstDays = 1;  // a row of the activity
    server->setDay(5);
    ask(a, beReady);
    for (int days = 0; days < 2; ++days) {
        demo::recharge(role(a), 1000);
        EXPECT_EQ(ask(a, claimActivity, ActivityClaim{XinHuoDongGanS::XianShiId, packForFirstDays}), 0);
        pass(dayLength);
    }
}

// A card pays a reward for each of seven days. The player comes back after three days, and again after the card has
// ended. Each time one letter has the rewards of the days in which he was away.
TEST_F(PackageLosses, ACardPaysForEachDay) {
    constexpr int32_t weekCard = 210210641, week = 7;
    bag(a).give(weekCard);
    ask(a, beReady);
    ASSERT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(weekCard)), 1}), 0);
    size_t itemsBefore = 0;
    for (int days : {3, week}) {
        mailbox(a).letters.clear();
        server->advance(days * dayLength);
        ask(a, listActivities, ActivityAsk{});
        auto* letter = findLetter(role(a), "周卡月卡奖励");
        ASSERT_TRUE(letter) << days;
        EXPECT_GT(letter->items.size(), itemsBefore) << "the rewards of two days, then of four";
        itemsBefore = letter->items.size();
    }
}

// A member of a guild gives ingots to the others in a red packet. What nobody has taken comes back to the giver after a
// day, or when he leaves the guild.
TEST_F(PackageLosses, WhatIsLeftOfARedPacketComesBack) {
    constexpr int32_t amount = 500, ofIngots = 1, shares = 2;
    bag(a).give(ingots, 10'000);
    createGuild(a);
    play(b, "wang", "风清扬");
    bag(b).give(ingots, 10'000);
    applyToGuild(b);
    auto expectReturn = [&](Client& giver) {
        auto* letter = findLetter(role(giver), "行会红包");
        ASSERT_TRUE(letter);
        EXPECT_EQ(letter->items.at(0).count, amount);
    };
    for (Client* client : {&a, &b}) mailbox(*client).letters.clear();

    ASSERT_EQ(ask(a, orders::sendRedPacket, ofIngots, amount, shares), 0);
    pass(dayLength);
    expectReturn(a);

    ASSERT_EQ(ask(b, orders::sendRedPacket, ofIngots, amount, shares), 0);
    EXPECT_EQ(ask(b, orders::leaveGuild), 0);
    expectReturn(b);
}

// The player has several equal items, and the server takes one of them. It first takes items that are bound to him,
// which he couldn't sell, then ordinary ones, and those that he has improved last.
TEST_F(PackageLosses, ImprovedItemsAreTakenLast) {
    constexpr int32_t woodSword = 101000001;
    demo::Bag& bag = role(a).get<demo::Bag>();
    while (bag.count(woodSword)) bag.spend(woodSword);
    bag.give(woodSword);
    bag.give(woodSword, 1, Came::Found, 0, true);
    bag.give(woodSword);
    ItemRecord luckySword = bag.at(slotOf(woodSword));
    luckySword.lucky = 3;
    bag.change(luckySword);
    auto swordsLeft = [&] {
        std::string swords;
        for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items)
            if (item.cid == woodSword) swords += item.lucky ? "lucky " : item.bind ? "bound " : "free ";
        return swords;
    };
    for (const char* expected : {"lucky free ", "lucky ", ""}) {
        bag.spend(woodSword);
        EXPECT_EQ(swordsLeft(), expected);
    }
}

// A player who is killed by another one outside of battles loses a piece of his equipment, but never one that he has
// improved. Ordinary equipment isn't bound to him when he wears it, so he can sell it later.
TEST_F(PackageLosses, WhoIsKilledLosesNoImprovedEquipment) {
    constexpr int32_t improvedSword = 101100002, armour = 102000002, weaponSlot = 1, armourSlot = 2;
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) role(*client).record.lvl = 60;
    demo::Bag& bag = role(a).get<demo::Bag>();
    bag.give(armour);
    ask(a, wearItem, WearItem{armour, OwnSlot(slotOf(armour))});
    EXPECT_EQ(bag.worn(armourSlot)->cid, armour);
    EXPECT_FALSE(bag.worn(armourSlot)->bind);
    bag.wearNew(improvedSword);
    ItemRecord weapon = *bag.worn(weaponSlot);
    weapon.lucky = 3;
    bag.change(weapon);

    for (Client* client : {&a, &b}) {
        role(*client).get<demo::Player>().travel(MAP_CAMP, {10, 22});
        ask(*client, beReady);
    }
    // As if the second player had killed the first one five times.
    for (int deaths = 0; deaths < 5; ++deaths)
        for (auto handleDeath : demo::OnFall::all()) handleDeath(role(a), role(b).get<demo::Player>());
    EXPECT_FALSE(bag.worn(armourSlot));
    EXPECT_TRUE(bag.worn(weaponSlot));
}

}  // namespace

// Tests that a player keeps what he has bought or earned, also when he claims it later.
#include "base/calendar.h"
#include "base/lists.h"
#include "combat/messages.h"
#include "combat/offline/messages.h"
#include "Deeds.h"
#include "Duels.h"
#include "Dungeons.h"
#include "englishNames.h"
#include "features/activities/frame/messages.h"
#include "features/companions/wardrobe/messages.h"
#include "features/crossserver/castle/messages.h"
#include "features/crossserver/season/SeasonCalendar.h"
#include "features/dungeons/messages.h"
#include "features/goals/liveness/messages.h"
#include "features/guild/city/messages.h"
#include "features/guild/messages.h"
#include "features/items/bag/messages.h"
#include "features/mall/auction/messages.h"
#include "features/mall/window/messages.h"
#include "features/opsactivities/draws/messages.h"
#include "features/opsactivities/seek/messages.h"
#include "features/social/mail/messages.h"
#include "features/social/team/messages.h"
#include "features/tasks/messages.h"
#include "features/welfare/treasure/messages.h"
#include "Fighter.h"
#include "gamedata/ItemConst.h"
#include "gamedata/TaskTrackItemVO.h"
#include "Guilds.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "PackageServer.h"
#include "Pass.h"
#include "Scene.h"
#include "session/messages.h"
#include "Tasks.h"
#include "world/replication/messages.h"

namespace {

// A player of level 60 with some money. He has bought or earned something, and the server must not take it back.
struct PackageEarned : PackageServer {
    demo::Role& own = role(a);
    demo::Bag& bag = own.get<demo::Bag>();

    PackageEarned() {
        own.record.lvl = 60;
        bag.give(ingots, 5000);
        bag.give(coins, 500'000);
        ask(a, beReady);
    }
    void passDay() {
        constexpr int64_t minute = 60'000;
        pass(minute);  // in this time the server notes the rewards that the player hasn't claimed yet
        pass(untilMidnight());
    }
    // The id of the player's present task of this type.
    int32_t taskOf(TaskTrackItemVO::Type type) { return own.get<demo::Tasks>().ofType(type)->id; }
    // Empties the player's mailbox. Returns how many items of this kind the letters with this title contained.
    int32_t takeFromMail(const std::string& title, int32_t cid) {
        int32_t sum = 0;
        for (const auto& letter : own.get<demo::Mailbox>().letters)
            for (const ItemCount& item : letter.items)
                if (letter.title == title && item.cid == cid) sum += item.count;
        clearMail();
        return sum;
    }
    void clearMail() { own.get<demo::Mailbox>().letters.clear(); }
};

// A player can buy a further daily task and a further run of a dungeon. What he has bought is used only after the free
// ones of a day, and stays his for the next days until then.
TEST_F(PackageEarned, ABoughtRoundOutlastsTheNight) {
    constexpr int32_t dungeon = 20500, freeTasksAndBought = 6;
    auto dailyTasks = [&] {
        ask(a, askDailyTasks, 0);
        return a.read<DailyState>(askDailyTasks);
    };
    auto& dungeons = own.get<demo::Dungeons>();
    ASSERT_EQ(ask(a, orders::buyDailyTask), 0);
    ASSERT_EQ(ask(a, buyDungeonRuns, dungeon, 1), 0);
    passDay();
    passDay();
    EXPECT_EQ(dailyTasks().bought, 1);
    EXPECT_EQ(dungeons.of(dungeon).bought, 1);

    for (int32_t done = dailyTasks().done; done < freeTasksAndBought; ++done) {
        ASSERT_EQ(ask(a, orders::finishDailyTask), 0) << done;
        ASSERT_EQ(handIn(a, taskOf(TaskTrackItemVO::T_routine)), 0);
    }
    // The player has used all free runs of the day and the one that he has bought.
    dungeons.of(dungeon).runs = table("duplicate")[dungeon].i("times") + 1;
    passDay();
    EXPECT_EQ(dailyTasks().bought, 0);
    EXPECT_EQ(dungeons.of(dungeon).bought, 0);
}

// A player buys a level of the battle pass. The experience that he has beyond his present level isn't lost.
TEST_F(PackageEarned, ABoughtLevelOfThePassKeepsFurtherExperience) {
    constexpr int32_t experienceBeyond = 7;
    auto experience = [&] {
        ask(a, askBattlePass);
        return a.read<PassState>(askBattlePass).exp;
    };
    ask(a, buyBattlePass);
    int64_t firstLevel = experience();
    demo::gainPassExp(own, experienceBeyond);
    ask(a, buyBattlePass);
    int64_t afterPurchase = experience();
    EXPECT_GT(afterPurchase, firstLevel + experienceBeyond);
    EXPECT_EQ(afterPurchase % 10, experienceBeyond) << "the levels themselves begin at multiples of 10";
}

// A player with a privilege gets a bonus for each loop task. The bonuses that he doesn't claim come by letter on the
// next day.
TEST_F(PackageEarned, EachLoopTaskHasABonusForThePrivileged) {
    constexpr int32_t questGiver = 800500832, bonus = 210281001, island = 13500;
    own.record.tequanLvl = 3;
    own.get<demo::Player>().travel(island, {20, 22});
    ask(a, beReady);
    for (int round = 0; round < 3; ++round) {
        ASSERT_EQ(ask(a, orders::finishLoopTask, questGiver), 0);
        ASSERT_EQ(handIn(a, taskOf(TaskTrackItemVO::T_loop)), 0);
        if (round > 0) continue;
        ASSERT_EQ(ask(a, orders::claimLoopBonus, questGiver), 0);
        EXPECT_EQ(bag.count(bonus), 1);
    }
    clearMail();
    passDay();
    EXPECT_EQ(takeFromMail("循环任务", bonus), 2);
}

// In the dragon city the players belong to eight sides, and each side has a wall. They take bricks from the walls of
// other sides and carry them to the wall of their own side.
struct PackageCity : PackageEarned {
    void goToWall(int32_t side) {
        constexpr int32_t city = 13700, firstTower = 800502030;
        const Value& tower = table("scene")[city]["npc"][firstTower + side];
        own.get<demo::Player>().travel(city, {tower.i("posX"), tower.i("posY")});
        ask(a, beReady);
    }
    int32_t ownSide() const { return sideOf(own.record.id) - 1; }
    int32_t otherSide() const { return (ownSide() + 1) % 8; }
    void bringBrick() {
        goToWall(otherSide());
        ASSERT_EQ(ask(a, fetchBrick, 0), 0);
        goToWall(ownSide());
        ASSERT_EQ(ask(a, deliverBrick), 0);
    }
};

// The salary is a share of the funds that the city has received. A player who has claimed it gets more when further
// funds have arrived, and a letter if he claims nothing.
TEST_F(PackageCity, PaysForAllThatComesIn) {
    constexpr int32_t dragonCoins = 17;
    auto dragonCoinsOwned = [&] {
        ask(a, askCityShop);
        return a.read<CityShop>(askCityShop).longbi;
    };
    auto claimSalary = [&] {
        int32_t before = dragonCoinsOwned();
        int32_t error = ask(a, claimCitySalary);
        return error ? 0 : dragonCoinsOwned() - before;
    };
    EXPECT_GT(claimSalary(), 0);
    EXPECT_EQ(claimSalary(), 0) << "no funds have arrived since";
    bringBrick();
    EXPECT_GT(claimSalary(), 0);
    bringBrick();
    passDay();
    EXPECT_GT(takeFromMail("龙城俸禄", dragonCoins), 0);
}

// Once a minute the player can change the brick that he carries for another one. The new brick is never worse than the
// former one.
TEST_F(PackageCity, NoBrickIsGivenForAWorseOne) {
    constexpr int32_t bestQuality = 5, change = 1, overAMinute = 61'000;
    auto quality = [&] {
        ask(a, askCityBricks);
        return a.read<CityBricks>(askCityBricks).lvl;
    };
    goToWall(otherSide());
    ASSERT_EQ(ask(a, fetchBrick, 0), 0);
    for (int32_t before = quality(); before < bestQuality; before = quality()) {
        pass(overAMinute);
        ASSERT_EQ(ask(a, fetchBrick, change), 0);
        ASSERT_GE(quality(), before);
    }
    pass(overAMinute);
    EXPECT_NE(ask(a, fetchBrick, change), 0) << "there is no better brick";
}

// A player with a privilege gets three times the reward of a daily task when he hands it in. The client also has
// buttons to claim a multiple of the reward afterwards: they must not give it once more.
TEST_F(PackageEarned, ThePrivilegedHaveADailyTaskThreeTimes) {
    constexpr int32_t privilege = 3, triple = 1;
    auto coinsForTask = [&] {
        EXPECT_EQ(ask(a, orders::finishDailyTask), 0);
        int32_t task = taskOf(TaskTrackItemVO::T_routine);
        int64_t before = bag.count(coins);
        handIn(a, task);
        bool isAccepted = ask(a, claimDailyTask, task, triple) == 0;
        bool isPrivileged = own.record.tequanLvl > 0;
        EXPECT_EQ(isAccepted, isPrivileged);
        return bag.count(coins) - before;
    };
    int64_t plainReward = coinsForTask();
    own.record.tequanLvl = privilege;
    EXPECT_EQ(coinsForTask(), plainReward * 3);
}

// A bounty that is done stays on the board until the player hands it in, also when he lets the board be refreshed.
TEST_F(PackageEarned, ABountyThatIsDoneStaysOnTheBoard) {
    struct Board {
        int32_t free = 0, refreshed = 0, done = 0;
        std::vector<Bounty> offers;
    };
    auto offers = [&] {
        ask(a, orders::askBounties);
        return a.read<Board>(orders::askBounties).offers;
    };
    int32_t bounty = offers().at(0).id;
    ASSERT_EQ(ask(a, orders::acceptTask, bounty), 0);
    own.get<demo::Tasks>().finish(bounty);
    EXPECT_NE(ask(a, orders::giveUpTask, bounty), 0) << "a task that is done can't be given up by mistake";
    for (int i = 0; i < 5; ++i) ASSERT_EQ(ask(a, orders::refreshBounties), 0);
    EXPECT_EQ(std::ranges::count(offers(), bounty, &Bounty::id), 1);
    EXPECT_EQ(handIn(a, bounty), 0);
}

// An outfit disappears after a week. If the player wears a new one of the same kind, it has the level to which he had
// raised the first one.
TEST_F(PackageEarned, AnOutfitsLevelIsThereForTheNextOne) {
    constexpr int32_t outfit = 104501131, silk = 210205021, week = 7, camp = 10200;
    bag.give(silk, 40);
    auto wearNewOutfit = [&] {
        bag.give(outfit);
        EXPECT_EQ(ask(a, wearItem, WearItem{outfit, OwnSlot(slotOf(outfit))}), 0);
        return bag.list(SequenceUtil::shizhuang).items.at(0);
    };
    ItemRecord first = wearNewOutfit();
    for (int i = 0; i < 2; ++i) ASSERT_EQ(ask(a, raiseOutfit, first.seq), 0);
    for (int days = 0; days <= week; ++days) passDay();
    own.get<demo::Player>().travel(camp, {20, 20});
    ask(a, beReady);
    ASSERT_TRUE(bag.list(SequenceUtil::shizhuang).items.empty()) << "the outfit has expired";
    EXPECT_EQ(wearNewOutfit().reglvl, first.reglvl + 2);
}

// A player gets a reward for the hours in which he was away. If he doesn't claim it before he leaves again, it comes by
// letter, and he can claim the reward for the second absence.
TEST_F(PackageEarned, OfTwoNightsBothRewardsCome) {
    constexpr int32_t night = 8 * 3600;
    restart(a, night);
    restart(a, night);
    demo::Role& roleNow = role(a);  // `own` belongs to the first server
    auto& letters = roleNow.get<demo::Mailbox>().letters;
    ASSERT_EQ(std::ranges::count(letters, "离线奖励", &demo::Mailbox::Letter::title), 1);
    int64_t before = roleNow.get<demo::Bag>().count(coins);
    EXPECT_EQ(ask(a, takeOfflineGains), 0);
    EXPECT_GT(roleNow.get<demo::Bag>().count(coins), before);
    EXPECT_NE(ask(a, takeOfflineGains), 0);
}

// The treasure hunt gives points. With enough points the player may turn a wheel and claim rewards, and he can exchange
// points for items. The exchange doesn't take away turns or rewards that he has reached before.
TEST_F(PackageEarned, ExchangingPointsKeepsTurnsAndRewards) {
    constexpr int32_t huntToken = 210200113, stone = 301000001, stonePage = 1, pointsForTurn = 100;
    auto treasures = [&] {
        ask(a, orders::askTreasures);
        return a.read<MiBaoVo>(orders::askTreasures);
    };
    auto turnsLeft = [&] { return treasures().jifen / pointsForTurn - treasures().lunNum; };
    bag.give(huntToken, 45);
    ASSERT_EQ(ask(a, drawTreasures, TreasureDraw{.count = 50}), 0);
    ASSERT_EQ(ask(a, orders::turnTreasureWheel), 0);
    int32_t turns = turnsLeft(), points = treasures().jifen;
    clearMail();
    ASSERT_EQ(turns, 4) << "the draws were enough for five turns, and one was used";

    for (int i = 0; i < 3; ++i) ASSERT_EQ(ask(a, exchangeTreasure, stonePage, stone), 0);
    ASSERT_LT(treasures().jifen, points);
    EXPECT_GT(takeFromMail("秘宝奖励", huntToken), 0)
        << "the client hides rewards for more points than the player has, so they come by letter";
    EXPECT_EQ(turnsLeft(), turns);
    EXPECT_EQ(ask(a, orders::turnTreasureWheel), 0);
}

// The player keeps the points of the treasure hunt in the next week, but they give turns of the wheel and rewards only
// once. For further turns and rewards he has to win new points.
TEST_F(PackageEarned, PointsThatAreKeptBringNothingASecondTime) {
    constexpr int32_t huntToken = 210200113, firstMilestone = 50;
    auto draw = [&](int32_t count) { return ask(a, drawTreasures, TreasureDraw{.count = count}); };
    bag.give(huntToken, 60);
    ASSERT_EQ(draw(50), 0);
    ASSERT_EQ(ask(a, orders::claimMilestone, firstMilestone), 0);
    pass(60'000);  // in this minute the server notes what the player hasn't claimed yet
    pass(7 * dayLength);
    for (bool hasNewPoints : {false, true}) {
        if (hasNewPoints) draw(10);
        EXPECT_EQ(ask(a, orders::turnTreasureWheel) == 0, hasNewPoints);
        EXPECT_EQ(ask(a, orders::claimMilestone, firstMilestone) == 0, hasNewPoints);
        EXPECT_NE(ask(a, orders::turnTreasureWheel), 0);
    }
}

// Some gifts cost ingots or need room in the bag. The player needs only as much as the gift really takes.
TEST_F(PackageEarned, AGiftAsksForNoMoreThanItTakes) {
    constexpr int32_t giftForIngots = 210200104, goldBrick = 210299002, beginnersGift = 210200100;
    constexpr int32_t ring = 104000004, oil = 210201082;
    auto open = [&](int32_t gift, int32_t count) { return ask(a, useItem, UseItem{OwnSlot(slotOf(gift)), count}); };
    own.record.yb = 0;  // no ingots
    bag.give(ItemConst::YBjuan, 30);
    bag.give(giftForIngots);
    bag.give(goldBrick);
    bag.give(beginnersGift, 29);
    EXPECT_EQ(open(giftForIngots, 1), 0) << "the player pays with vouchers for ingots";
    EXPECT_TRUE(bag.at(slotOf(oil)).bind);

    while (bag.hasRoom(5)) bag.give(ring);
    EXPECT_EQ(open(beginnersGift, 30), 0);
    EXPECT_EQ(bag.count(beginnersGift), 28) << "one of 29 is opened, because the bag is full then";
    EXPECT_FALSE(bag.hasRoom());
    EXPECT_EQ(open(goldBrick, 1), 0) << "it gives coins, which need no room";
}

// In some tasks of the main story the player has to use an item. That must also work in the village, where he revives
// after a defeat, even if the item has no other effect there.
TEST_F(PackageEarned, WhatTheMainLineAsksHimToUseIsOfUseInTheVillage) {
    own.get<demo::Player>().travel(MAP_VILLAGE, {20, 20});
    ask(a, beReady);
    auto& tasks = own.get<demo::Tasks>();
    if (auto storyTask = tasks.ofType(TaskTrackItemVO::T_truck)) tasks.giveUp(storyTask->id);
    int checkedTasks = 0;
    for (const auto& [id, task] : table("t_truck").fields()) {
        int32_t itemToUse = task["execute"]["use"][0].i();
        if (!itemToUse) continue;
        ++checkedTasks;
        bag.give(itemToUse);
        tasks.take(id.i());
        EXPECT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(itemToUse)), 1}), 0) << task.s("name");
        EXPECT_EQ(tasks.ofType(TaskTrackItemVO::T_truck)->state, TaskTrackItemVO::DELIVER) << task.s("name");
        tasks.giveUp(id.i());
    }
    EXPECT_GT(checkedTasks, 0);
}

// With a full bag the player still gets items that can be added to a stack in it. If he claims all rewards of the
// battle pass, he gets those that find room, and the others stay there.
TEST_F(PackageEarned, AFullBagKeepsBackOnlyWhatFindsNoRoom) {
    constexpr int32_t huntToken = 210200113, stone = 301000001, potion = 210200001, ring = 104000004;
    constexpr int32_t stonePage = 1, experienceForFourLevels = 180;
    bag.give(huntToken, 45);
    bag.give(stone);
    ASSERT_EQ(ask(a, drawTreasures, TreasureDraw{.count = 50}), 0);
    bag.spend(potion, bag.count(potion));
    while (bag.hasRoom()) bag.give(ring);
    EXPECT_EQ(ask(a, exchangeTreasure, stonePage, stone), 0) << "the player has a stone already, so there is a stack";

    demo::gainPassExp(own, experienceForFourLevels);
    EXPECT_EQ(ask(a, claimFromPass, PassClaim{PassClaim::All}), 0);
    ask(a, askBattlePass);
    const std::vector<int32_t> claimedLevels = a.read<PassState>(askBattlePass).yzarr;
    EXPECT_EQ(claimedLevels, (std::vector<int32_t>{0, 2, 3}))
        << "level 1 gives a potion, and there is no stack of them";
}

// Buys everything that any activity sells, and waits for the message that the player has got an item.
TEST_F(PackageEarned, WhatAnActivitySellsArrives) {
    constexpr int32_t mostRows = 20;
    int purchases = 0;
    for (const auto& [id, rules] : demo::OnActivity::all()) {
        if (!rules.pay) continue;
        for (int32_t row = 0; row < mostRows; ++row) {
            bool sellsItems = table("other_activity")[id][row]["award_items"].size();
            if (!sellsItems) continue;
            a.came.erase(gotItems);
            bool isRefused = ask(a, claimActivity, ActivityClaim{id, row});
            if (isRefused) continue;
            ++purchases;
            EXPECT_TRUE(until([&] { return a.came.contains(gotItems); })) << id << ", row " << row;
        }
    }
    EXPECT_GT(purchases, 0);
}

// Two players of a team are near a boss, and one of them kills it. It counts for both: for their tasks, their VIP level
// and their goals.
TEST_F(PackageEarned, WhatATeamFellsTogetherCountsForAll) {
    constexpr int32_t task = 100000009, boss = 500910003;
    play(b, "wang", "风清扬");
    demo::Role& teammate = role(b);
    teammate.record.lvl = own.record.lvl;
    formTeam(a, b);

    // The first player looks for the boss, and the second one follows him.
    auto& player = own.get<demo::Player>();
    player.travel(wood, {20, 20});
    ask(a, beReady);
    demo::Monster* monster = nullptr;
    for (const auto& thing : player.scene->things)
        if (auto* candidate = thing->as<demo::Monster>(); candidate && candidate->record.cid == boss && !monster)
            monster = candidate;
    ASSERT_TRUE(monster);
    teammate.get<demo::Player>().travel(wood, monster->cell());
    ask(b, beReady);

    // Both players have the task to kill the boss. The first player kills it.
    for (demo::Role* member : {&own, &teammate}) member->get<demo::Tasks>().take(task);
    demo::hurt(*monster, monster->hp, demo::Hurt::Plain, player);
    for (demo::Role* member : {&own, &teammate}) {
        auto tasks = member->get<demo::Tasks>().list();
        EXPECT_EQ(std::ranges::find(tasks, task, &TaskState::id)->value, 1) << member->record.nickname;
        EXPECT_EQ(member->record.vip, 1) << member->record.nickname;
    }
    for (const char* savedGoals : {"bossgoals", "week", "road"})
        EXPECT_EQ(toJson(teammate.states.rows()[savedGoals]), toJson(own.states.rows()[savedGoals])) << savedGoals;
}

// An offer in the auction house that nobody has bought within two days comes back to the seller by letter.
TEST_F(PackageEarned, WhatNobodyBuysComesBack) {
    constexpr int32_t ware = 210205013, price = 50, count = 3;
    bag.give(ware, count);
    ASSERT_EQ(ask(a, offerInAuction, AuctionOffer{ware, OwnSlot(slotOf(ware)), price, count}), 0);
    pass(2 * dayLength);
    auto* letter = findLetter(own, "拍卖行");  // from the auction house
    ASSERT_TRUE(letter);
    EXPECT_EQ(letter->things.at(0).counts, count);
    ask(a, listOwnOffers, 0, 0, 0);
    EXPECT_TRUE(a.read<ListingPage<true>>(listOwnOffers).listings.empty());
}

// An outfit has expired while it was in a letter. When the player takes it out, it disappears, and another letter tells
// him so.
TEST_F(PackageEarned, AnOutfitThatExpiresInALetterDisappearsWithAMessage) {
    constexpr int32_t outfit = 104501131, price = 1500, unknownItem = 999;
    bag.give(outfit);
    ASSERT_EQ(ask(a, offerInAuction, AuctionOffer{outfit, OwnSlot(slotOf(outfit)), price, 1}), 0);
    pass(7 * dayLength);
    auto& letters = own.get<demo::Mailbox>().letters;
    letters.shrink_to_fit();  // so that the next letter moves all others in memory while the server works on one
    EXPECT_EQ(ask(a, claimAllMails), 0);
    EXPECT_TRUE(until([&] { return !slotOf(outfit); }));
    EXPECT_EQ(findLetter(own, "拍卖行")->state, MailSummary::Claimed);
    EXPECT_EQ(letters.back().title, "素雪流光已到期");

    // A letter with an item that doesn't exist any more can be deleted: the player couldn't take the item out.
    own.get<demo::Mailbox>().send({.title = "旧物", .things = {{.cid = unknownItem}}});
    EXPECT_EQ(ask(a, deleteMail, letters.back().id), 0);
    EXPECT_NE(letters.back().title, "旧物");
}

// An activity has boards with covered cells, which contain prizes. The player can have all cells of a board covered
// again five times a day.
TEST_F(PackageEarned, EachDayTheBoardsCanBeLaidOutAnew) {
    constexpr int32_t resetsPerDay = 5;
    for (int day = 0; day < 2; ++day) {
        for (int reset = 0; reset <= resetsPerDay; ++reset) {
            bool isAccepted = ask(a, orders::seek, SeekAction{.reset = 1}) == 0;
            EXPECT_EQ(isAccepted, reset < resetsPerDay) << day << ", " << reset;
        }
        passDay();
    }
}

// A season must be over on the last day of its month, however short the month is.
TEST_F(PackageEarned, EachSeasonHasItsChampions) {
    for (int64_t midnight = dayStart(20270201); midnight < dayStart(20550201); midnight += dayLength) {
        bool isFirstOfMonth = Calendar(midnight).day == 1;
        if (isFirstOfMonth) { EXPECT_TRUE(SeasonCalendar(midnight - 1).isOver()) << midnight; }
    }
}

// The items that the shop of honour sells depend on the player's highest grade in duels. The grade still counts in a
// new season, when the player's points and the tasks for them begin at 0 again.
TEST_F(PackageEarned, TheShopOfHonourSellsAsMuchAfterTheEndOfTheSeason) {
    constexpr int32_t itemForSecondGrade = 210200142, pointsForSecondGrade = 100, week = 7;
    auto& duellist = own.get<demo::Duellist>();
    duellist.points = duellist.best = pointsForSecondGrade;
    duellist.coins = 1000;
    for (int days = 0; days < week; ++days) passDay();
    ask(a, orders::askDuelTasks);
    ASSERT_EQ(duellist.best, 0);
    EXPECT_EQ(ask(a, orders::buyInHonourShop, itemForSecondGrade), 0);
}

// The server refuses to take an item that would have no effect.
TEST_F(PackageEarned, ItemsWithoutAnEffectArentUsedUp) {
    // An insurance for a weapon is refused if the weapon can't be lost.
    constexpr int32_t sword = 101100002, insuranceCharm = 210206003, weaponSlot = 1;
    bag.wearNew(sword);
    bag.give(insuranceCharm, 9);
    for (bool canBeLost : {true, false}) {
        ItemRecord weapon = *bag.worn(weaponSlot);
        weapon.lucky = !canBeLost;  // a weapon with luck can't be lost
        bag.change(weapon);
        int64_t before = bag.count(insuranceCharm);
        bool isAccepted = ask(a, orders::insure, OwnSlot(weapon.seq), 1) == 0;
        EXPECT_EQ(isAccepted, canBeLost);
        EXPECT_EQ(bag.count(insuranceCharm) < before, canBeLost);
    }

    // An item with funds for the guild is refused if the guild has reached its highest level.
    constexpr int32_t guildFunds = 210200140, highestLevel = 5;
    bag.give(guildFunds);
    ASSERT_EQ(createGuild(a), 0);
    auto& guild = server->get<demo::Guilds>().of(own);
    while (*guild.lvl < highestLevel) ++guild.lvl.by(own);
    EXPECT_NE(ask(a, useItem, UseItem{OwnSlot(slotOf(guildFunds)), 1}), 0);
    EXPECT_EQ(bag.count(guildFunds), 1);
}

// A player has dissolved his guild. He still gets the prize that he has won in its dice game. His privilege lets him
// found one guild for free, also if he has paid for an earlier one.
TEST_F(PackageEarned, WhoHasNoGuildAnyMoreKeepsWhatIsHis) {
    constexpr int32_t privilege = 3;
    ASSERT_EQ(createGuild(a, "paid"), 0);
    ask(a, orders::askDiceRanking);
    // The player has thrown 30 points for this guild.
    auto& diceGame = own.get<demo::GuildMembership>();
    diceGame.best = 30;
    diceGame.shookIn = own.record.familyId;
    ASSERT_EQ(ask(a, dissolveGuild, std::string()), 0);
    passDay();
    clearMail();
    ask(a, orders::askDiceRanking);
    EXPECT_GT(takeFromMail("摇一摇排行奖励", coins), 0);

    own.record.tequanLvl = privilege;
    int64_t before = own.record.yb;
    ASSERT_EQ(createGuild(a, "free"), 0);
    EXPECT_EQ(own.record.yb, before);
}

// The dice game of the guilds has a ranking for each day. The first player wins with 30 points. The second player has
// only 20 points, but on the next day, so he gets the first prize of that day.
TEST_F(PackageEarned, EachDayHasItsOwnDiceRanking) {
    constexpr int32_t firstPrize = 20'000;
    ASSERT_EQ(createGuild(a), 0);
    play(b, "wang", "风清扬");
    ask(b, beReady);
    for (auto [client, points] : {std::pair{&a, 30}, {&b, 20}}) {
        ask(*client, orders::askDiceRanking);
        // The player has thrown `points` points for the guild today.
        auto& diceGame = role(*client).get<demo::GuildMembership>();
        diceGame.best = points;
        diceGame.shookIn = own.record.familyId;
        passDay();
    }
    ask(a, orders::askDiceRanking);
    ask(b, orders::askDiceRanking);
    auto* letter = findLetter(role(b), "摇一摇排行奖励");
    ASSERT_TRUE(letter);
    EXPECT_EQ(letter->items.at(0).count, firstPrize);
}

// The first siege of the castle takes place on the sixth day of the server. Guilds get points for the guards of the
// castle that they kill.
constexpr int32_t castle = 42002, castleGuard = 500910002, firstSiege = 6;
constexpr int32_t dragonBlood = 210200142;  // in the rewards for the winners

// The leader's guild wins a siege, but he has left the game before its end. He gets the reward when he comes back, even
// if the next siege is over by then.
TEST_F(PackageEarned, WhoHasLeftBeforeHisGuildWinsTheCastleIsRewardedWheneverHeComesBack) {
    constexpr int32_t rewardOfLeader = 5;
    auto passSiege = [&] {
        for (int minutes = 0; minutes < 160; ++minutes) pass(60'000);
    };
    // The leader's guild gets the only points of the siege.
    server->setDay(firstSiege);
    ASSERT_EQ(createGuild(a), 0);
    own.get<demo::Player>().travel(castle, {29, 24});
    ask(a, beReady);
    demo::did(own, demo::Deed::Killed, castleGuard);
    frame();
    a.gate->close();

    // Another player stays in the game until the end of the next siege, three days later.
    play(b, "wang", "风清扬");
    ask(b, beReady);
    passSiege();
    constexpr int32_t beforeEvening = 19 * 3600;
    int32_t nextSiege = demo::Server::startOf(server->date() + 3) + beforeEvening;
    server->advance((nextSiege - server->seconds()) * int64_t{1000});
    passSiege();

    clearMail();
    a.came.clear();
    play(a);
    ask(a, beReady);
    EXPECT_FALSE(findLetter(own, "在线奖励")) << "this reward is for players who were in the castle at the end";
    EXPECT_EQ(takeFromMail("王城奖励", dragonBlood), rewardOfLeader) << "for the first siege";
    int64_t before = bag.count(dragonBlood);
    EXPECT_EQ(ask(a, claimCastleReward), 0) << "the guild still owns the castle after the second siege";
    EXPECT_EQ(bag.count(dragonBlood), before + rewardOfLeader);
    EXPECT_NE(ask(a, claimCastleReward), 0);
}

// After a siege the leader of the winners makes another member the leader. The reward for the leader and the reward of
// the throne still belong to the player who led the guild in the siege.
TEST_F(PackageEarned, WhatALeaderHasWonWithTheCastleStaysHisWhenHeHandsTheGuildOver) {
    constexpr int32_t night = 4 * 3600, rewardOfLeader = 5, rewardOfMember = 1, rewardOfThrone = 3;
    options.set("day", firstSiege);
    server->setDay(firstSiege);
    ASSERT_EQ(createGuild(a), 0);
    own.get<demo::Player>().travel(castle, {29, 24});
    ask(a, beReady);
    demo::did(own, demo::Deed::Killed, castleGuard);  // gives the guild the only points of the siege
    restart(a, night);                                // the siege ends in the meantime

    play(b, "wang", "风清扬");
    ask(b, beReady);
    demo::Role &formerLeader = role(a), &newLeader = role(b);
    auto& guilds = server->get<demo::Guilds>();
    guilds.join(guilds.all[0], newLeader, demo::Guild::Member);
    ASSERT_EQ(ask(a, orders::handGuildOver, newLeader.record.id), 0);

    for (Client* client : {&a, &b}) EXPECT_EQ(ask(*client, claimCastleReward), 0);
    EXPECT_EQ(formerLeader.get<demo::Bag>().count(dragonBlood), rewardOfLeader);
    EXPECT_EQ(newLeader.get<demo::Bag>().count(dragonBlood), rewardOfMember);
    auto* letter = findLetter(formerLeader, "王座奖励");
    ASSERT_TRUE(letter);
    EXPECT_EQ(std::ranges::find(letter->items, dragonBlood, &ItemCount::cid)->count, rewardOfThrone);
    EXPECT_NE(ask(b, orders::claimThroneReward, 1), 0) << "the reward of the throne is given once";
}

// A guild has claimed the reward of the throne before the game had titles for it. The server still gives its leader the
// title when it reads such an old file of accounts.
TEST_F(PackageEarned, ATitleFollowsFromWhatHisGuildHasClaimed) {
    constexpr int32_t firstTitle = 1000221;
    ASSERT_EQ(createGuild(a), 0);
    auto guildId = static_cast<double>(own.record.familyId);
    a.gate->close();
    server.reset();

    // Write the castle's state in its old form: the last list says that this guild has claimed the reward for one
    // siege.
    Value file = parseJson(*readFile(root + "/accounts")).value(), states = file["states"];
    states.set("castle", parseJson("[0, 1, [], [], [" + Value(guildId).s() + ", [1]]]").value());
    file.set("states", states);
    writeFile(root + "/accounts", toJson(file));

    server = std::make_unique<demo::Server>(options);
    a.came.clear();
    play(a);
    play(b, "wang", "风清扬");
    auto hasTitle = [&](Client& client) {
        ask(client, beReady);
        const Value& titles = role(client).states.rows()["wardrobe"][5];
        return has(titles.items(), Value(firstTitle));
    };
    EXPECT_TRUE(hasTitle(a));
    auto& guilds = server->get<demo::Guilds>();
    guilds.join(guilds.all[0], role(b), demo::Guild::Leader);
    guilds.all[0].leader = role(b).record.id;
    EXPECT_FALSE(hasTitle(b)) << "this player became the leader later";
}

// To learn an improved skill from a secret book, the player has to fulfil conditions. After he has changed his class,
// the condition with the number 2 has the number 3. If he has fulfilled it before, it stays fulfilled.
TEST_F(PackageEarned, WhatWasFulfilledForASecretBookIsntAskedAgain) {
    constexpr int32_t numberAfterChange = 3, fulfilled = -1;
    // The saved state: for the skill 411000003 the condition 2 is fulfilled.
    own.states.rows(Value::object({{"books", parseJson("[[411000003, [2, -1]]]").value()}}));
    ask(a, orders::askSecretBooks);
    auto books = a.read<std::vector<BreakGroup>>(orders::askSecretBooks);
    ASSERT_EQ(books.size(), 1u);
    EXPECT_EQ(fieldOf(books[0].done, numberAfterChange, &BreakDone::condition, &BreakDone::progress), fulfilled);
}

// The page of the last boss shows a prize. The player gets it only for his first victory, although the boss comes
// again.
TEST_F(PackageEarned, TheLastBossBringsWhatHisPageShowsOnce) {
    constexpr int32_t lastBoss = 500960006, bossPage = 703;
    const Value& prize = table("backstage_award_info")[bossPage][0];
    ASSERT_EQ(prize["award_items"][0].i(), ingots);
    for (int64_t expectedIngots : {prize["award_num"][0].i(), 0}) {
        int64_t before = bag.count(ingots);
        demo::did(own, demo::Deed::Killed, lastBoss);
        EXPECT_EQ(bag.count(ingots) - before, expectedIngots);
    }
}

// Vouchers (元宝券) are used instead of ingots where the shop accepts them, and before the ingots themselves.
TEST_F(PackageEarned, VouchersGoFirstWhereTheyCount) {
    constexpr int32_t price = 100;
    bag.give(ItemConst::YBjuan, 3 * price);
    int64_t before = own.record.yb;
    bag.spend(ingots, price);
    EXPECT_EQ(own.record.yb, before) << "paid with vouchers";
    bag.spendIngots(price);
    EXPECT_EQ(own.record.yb, before - price) << "vouchers aren't accepted here";
    bag.spend(ingots, 3 * price);
    EXPECT_EQ(own.record.yb, before - 2 * price) << "two hundred vouchers were left, the rest is paid with ingots";
    EXPECT_EQ(bag.count(ItemConst::YBjuan), 0);

    // An item is bound to the player if he has paid any part of its price with vouchers. He buys five items for 30
    // ingots each, and has 31 vouchers. So the first two items are bound, and the other three aren't.
    constexpr int32_t ware = 210290001, priceOfOne = 30, page = 2;
    bag.give(ItemConst::YBjuan, priceOfOne + 1);
    ASSERT_EQ(ask(a, buyInMall, MallPurchase{.cid = ware, .type = page, .count = 5, .moneyType = ingots}), 0);
    for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items)
        if (item.cid == ware) { EXPECT_EQ(item.counts, item.bind ? 2 : 3); }
}

// The player has earned a prize of an activity and hasn't claimed it. When the activity ends, the prize comes by
// letter. Then he can't claim it in the activity's window as well.
TEST_F(PackageEarned, WhatALetterHasBroughtAtTheEndOfAnActivityIsTakenNoMore) {
    constexpr int32_t ticket = 210210604, dayAfterTheEnd = 10'000, firstChest = 0;
    bag.give(ticket, 10);
    ASSERT_EQ(ask(a, drawFromPrizeWheel, 10), 0);
    demo::noteDue(own);
    clearMail();
    server->setDay(dayAfterTheEnd);
    demo::noteDue(own);
    const int32_t prize = table("back_lucky_duobao")[1]["award_item"][0].i();
    EXPECT_GT(takeFromMail("幸运夺宝", prize), 0);
    EXPECT_NE(ask(a, openPrizeChest, firstChest), 0);
}

}  // namespace

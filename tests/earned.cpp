// What a player has bought or earned stays his, also when he comes for it later.
#include "base/calendar.h"
#include "base/lists.h"
#include "combat/messages.h"
#include "combat/offline/messages.h"
#include "combat/skills/events.h"
#include "Deeds.h"
#include "Duels.h"
#include "Dungeons.h"
#include "features/activities/frame/messages.h"
#include "features/companions/wardrobe/messages.h"
#include "features/crossserver/castle/events.h"
#include "features/crossserver/castle/messages.h"
#include "features/crossserver/duels/events.h"
#include "features/crossserver/season/SeasonCalendar.h"
#include "features/dungeons/messages.h"
#include "features/forge/insurance/events.h"
#include "features/goals/liveness/messages.h"
#include "features/guild/city/messages.h"
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "features/items/bag/messages.h"
#include "features/mall/auction/messages.h"
#include "features/mall/window/messages.h"
#include "features/opsactivities/draws/messages.h"
#include "features/opsactivities/seek/events.h"
#include "features/opsactivities/seek/messages.h"
#include "features/social/mail/messages.h"
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "features/tasks/bounty/events.h"
#include "features/tasks/daily/events.h"
#include "features/tasks/messages.h"
#include "features/tasks/tracker/events.h"
#include "features/welfare/treasure/events.h"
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
#include "screens/widgets/events.h"
#include "session/events.h"
#include "session/messages.h"
#include "Tasks.h"
#include "world/replication/messages.h"

namespace {

constexpr int32_t ingots = 1, coins = 4;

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
        constexpr int64_t minute = 60'000;  // in which the server notes what is due
        server->advance(minute);
        frame();
        server->advance((demo::Server::startOf(server->date() + 1) - server->seconds()) * int64_t{1000});
        frame();
    }
    // What came of an item by letter since the last time.
    int32_t mailed(const std::string& title, int32_t cid) {
        int32_t sum = 0;
        for (const auto& letter : std::exchange(own.get<demo::Mailbox>().letters, {}))
            for (const ItemCount& item : letter.items) sum += letter.title == title && item.cid == cid ? item.count : 0;
        return sum;
    }
};

// It is used up behind what each day brings.
TEST_F(PackageEarned, ABoughtRoundOutlastsTheNight) {
    constexpr int32_t dungeon = 20500;
    auto rounds = [&] {
        ask(a, askDailyTasks, 0);
        return a.read<DailyState>(askDailyTasks);
    };
    auto& dungeons = own.get<demo::Dungeons>();
    ASSERT_EQ(ask(a, Events::s_buyRichangnum), 0);
    ASSERT_EQ(ask(a, buyDungeonRuns, dungeon, 1), 0);
    for (int nights = 0; nights < 2; ++nights) passDay();
    EXPECT_EQ(rounds().bought, 1);
    EXPECT_EQ(dungeons.of(dungeon).bought, 1);
    for (int32_t all = rounds().done; all < 6; ++all) {
        ASSERT_EQ(ask(a, Events::yijianwancheng), 0) << all;
        ASSERT_EQ(ask(a, handInTask, own.get<demo::Tasks>().ofType(TaskTrackItemVO::T_routine)->id, 0), 0);
    }
    dungeons.of(dungeon).runs = table("duplicate")[dungeon].i("times") + 1;
    passDay();
    EXPECT_EQ(rounds().bought, 0);
    EXPECT_EQ(dungeons.of(dungeon).bought, 0);
}

TEST_F(PackageEarned, BoughtLevelsOfThePassKeepWhatLiesOnTop) {
    constexpr int32_t onTop = 7;
    auto exp = [&] {
        ask(a, askBattlePass);
        return a.read<PassState>(askBattlePass).exp;
    };
    ask(a, buyBattlePass);
    int64_t reached = exp();
    demo::gainPassExp(own, onTop);
    ask(a, buyBattlePass);
    int64_t next = exp();
    EXPECT_GT(next, reached + onTop);
    EXPECT_EQ(next % 10, onTop) << "all levels begin at round numbers";
}

TEST_F(PackageEarned, EachRoundBringsThePrivilegedItsOwn) {
    constexpr int32_t giver = 800500832, extra = 210281001, island = 13500;
    own.record.tequanLvl = 3;
    own.get<demo::Player>().travel(island, {20, 22});
    ask(a, beReady);
    for (int rounds = 0; rounds < 3; ++rounds) {
        ASSERT_EQ(ask(a, Events::S_get_Loop, giver), 0);
        ASSERT_EQ(ask(a, handInTask, own.get<demo::Tasks>().ofType(TaskTrackItemVO::T_loop)->id, 0), 0);
        if (rounds) continue;
        ASSERT_EQ(ask(a, Events::lingquloop, giver), 0);
        EXPECT_EQ(bag.count(extra), 1);
    }
    mailed("", 0);
    passDay();
    EXPECT_EQ(mailed("循环任务", extra), 2);
}

struct PackageCity : PackageEarned {
    void standAtWall(int32_t side) {
        constexpr int32_t city = 13700, firstTower = 800502030;
        const Value& tower = table("scene")[city]["npc"][firstTower + side];
        own.get<demo::Player>().travel(city, {tower.i("posX"), tower.i("posY")});
        ask(a, beReady);
    }
    int32_t ownSide() const { return sideOf(own.record.id) - 1; }
    void bringBrick() {
        standAtWall((ownSide() + 1) % 8);
        ASSERT_EQ(ask(a, fetchBrick, 0), 0);
        standAtWall(ownSide());
        ASSERT_EQ(ask(a, deliverBrick), 0);
    }
};

TEST_F(PackageCity, PaysForAllThatComesIn) {
    constexpr int32_t dragonCoins = 17;
    auto paid = [&] {
        ask(a, askCityShop);
        int32_t before = a.read<CityShop>(askCityShop).longbi;
        int32_t refused = ask(a, claimCitySalary);
        ask(a, askCityShop);
        return refused ? 0 : a.read<CityShop>(askCityShop).longbi - before;
    };
    EXPECT_GT(paid(), 0);
    EXPECT_EQ(paid(), 0) << "nothing has come in since";
    bringBrick();
    EXPECT_GT(paid(), 0);
    bringBrick();
    passDay();
    EXPECT_GT(mailed("龙城俸禄", dragonCoins), 0);
}

TEST_F(PackageCity, NoBrickIsGivenForAWorseOne) {
    constexpr int32_t best = 5, change = 1;
    auto carried = [&] {
        ask(a, askCityBricks);
        return a.read<CityBricks>(askCityBricks).lvl;
    };
    standAtWall((ownSide() + 1) % 8);
    ASSERT_EQ(ask(a, fetchBrick, 0), 0);
    for (int32_t before = carried(); before < best; before = carried()) {
        server->advance(61'000);
        frame();
        ASSERT_EQ(ask(a, fetchBrick, change), 0);
        ASSERT_GE(carried(), before);
    }
    server->advance(61'000);
    frame();
    EXPECT_NE(ask(a, fetchBrick, change), 0) << "there is no better one";
}

// Whichever button they tap, and the question for more comes to nothing.
TEST_F(PackageEarned, ThePrivilegedHaveADailyTaskThreeTimes) {
    constexpr int32_t privileged = 3, times = 3, triple = 1;
    auto handIn = [&] {
        EXPECT_EQ(ask(a, Events::yijianwancheng), 0);
        int32_t task = own.get<demo::Tasks>().ofType(TaskTrackItemVO::T_routine)->id;
        int64_t before = bag.count(coins);
        ask(a, handInTask, task, 0);
        EXPECT_EQ(ask(a, claimDailyTask, task, triple) == 0, own.record.tequanLvl > 0);
        return bag.count(coins) - before;
    };
    int64_t plain = handIn();
    own.record.tequanLvl = privileged;
    EXPECT_EQ(handIn(), plain * times);
}

TEST_F(PackageEarned, WhatIsDoneWaitsForItsReward) {
    struct Board {
        int32_t free = 0, refreshed = 0, done = 0;
        std::vector<Bounty> offers;
    };
    auto offers = [&] {
        ask(a, Events::s_xuanshang);
        return a.read<Board>(Events::s_xuanshang).offers;
    };
    int32_t bounty = offers().at(0).id;
    ASSERT_EQ(ask(a, Events::s_accpet, bounty), 0);
    own.get<demo::Tasks>().finish(bounty);
    EXPECT_NE(ask(a, Events::S_quitPrestigeTask, bounty), 0) << "nobody gives up what is done";
    for (int changes = 0; changes < 5; ++changes) ASSERT_EQ(ask(a, Events::upforgeequiplvlshua), 0);
    EXPECT_EQ(std::ranges::count(offers(), bounty, &Bounty::id), 1);
    EXPECT_EQ(ask(a, handInTask, bounty, 0), 0);
}

TEST_F(PackageEarned, AnOutfitsLevelIsThereForTheNextOne) {
    constexpr int32_t outfit = 104501131, silk = 210205021, week = 7;
    bag.give(silk, 40);
    auto wear = [&] {
        bag.give(outfit);
        EXPECT_EQ(ask(a, wearItem, WearItem{outfit, OwnSlot(slotOf(outfit))}), 0);
        return bag.list(SequenceUtil::shizhuang).items.at(0);
    };
    ItemRecord first = wear();
    for (int32_t raised = 1; raised <= 2; ++raised) ASSERT_EQ(ask(a, raiseOutfit, first.seq), 0);
    for (int days = 0; days <= week; ++days) passDay();
    own.get<demo::Player>().travel(10200, {20, 20});
    ask(a, beReady);
    ASSERT_TRUE(bag.list(SequenceUtil::shizhuang).items.empty());
    EXPECT_EQ(wear().reglvl, first.reglvl + 2);
}

TEST_F(PackageEarned, OfTwoNightsBothRewardsCome) {
    constexpr int32_t night = 8 * 3600;
    restart(a, night);
    restart(a, night);
    demo::Role& later = role(a);
    auto& letters = later.get<demo::Mailbox>().letters;
    ASSERT_EQ(std::ranges::count(letters, "离线奖励", &demo::Mailbox::Letter::title), 1);
    int64_t before = later.get<demo::Bag>().count(coins);
    EXPECT_EQ(ask(a, takeOfflineGains), 0);
    EXPECT_GT(later.get<demo::Bag>().count(coins), before);
    EXPECT_NE(ask(a, takeOfflineGains), 0);
}

TEST_F(PackageEarned, ExchangedPointsTakeNothingAlong) {
    constexpr int32_t token = 210200113, stone = 301000001;
    auto secret = [&] {
        ask(a, Events::send_baozangmibao_info);
        return a.read<MiBaoVo>(Events::send_baozangmibao_info);
    };
    bag.give(token, 45);
    ASSERT_EQ(ask(a, drawTreasures, TreasureDraw{0, 50}), 0);
    ASSERT_EQ(ask(a, Events::send_mibaoaward_info), 0);
    auto left = [&] { return secret().jifen / 100 - secret().lunNum; };
    int32_t turns = left(), points = secret().jifen;
    mailed("", 0);
    ASSERT_EQ(turns, 4);
    for (int stones = 0; stones < 3; ++stones) ASSERT_EQ(ask(a, exchangeTreasure, 1, stone), 0);
    ASSERT_LT(secret().jifen, points);
    EXPECT_GT(mailed("秘宝奖励", token), 0) << "they are listed only as long as he has the points";
    EXPECT_EQ(left(), turns);
    EXPECT_EQ(ask(a, Events::send_mibaoaward_info), 0);
}

TEST_F(PackageEarned, PointsThatAreKeptBringNothingASecondTime) {
    constexpr int32_t token = 210200113, least = 50;
    auto draw = [&](int32_t count) { return ask(a, drawTreasures, TreasureDraw{0, count}); };
    bag.give(token, 60);
    ASSERT_EQ(draw(50), 0);
    ASSERT_EQ(ask(a, Events::send_mibaoxunaward_info, least), 0);
    server->advance(60'000);
    frame();
    server->advance(7 * 86'400'000ll);
    frame();
    for (bool hasWonNew : {false, true}) {
        if (hasWonNew) draw(10);
        EXPECT_EQ(ask(a, Events::send_mibaoaward_info) == 0, hasWonNew);
        EXPECT_EQ(ask(a, Events::send_mibaoxunaward_info, least) == 0, hasWonNew);
        EXPECT_NE(ask(a, Events::send_mibaoaward_info), 0);
    }
}

TEST_F(PackageEarned, AGiftAsksForNoMoreThanItTakes) {
    constexpr int32_t sealed = 210200104, gold = 210299002, newcomers = 210200100, ring = 104000004, oil = 210201082;
    auto open = [&](int32_t gift, int32_t count) { return ask(a, useItem, UseItem{OwnSlot(slotOf(gift)), count}); };
    own.record.yb = 0;
    bag.give(ItemConst::YBjuan, 30);
    bag.give(sealed);
    bag.give(gold);
    bag.give(newcomers, 29);
    EXPECT_EQ(open(sealed, 1), 0) << "vouchers are ingots";
    EXPECT_TRUE(bag.at(slotOf(oil)).bind);
    while (bag.hasRoom(5)) bag.give(ring);
    EXPECT_EQ(open(newcomers, 30), 0);
    EXPECT_EQ(bag.count(newcomers), 28) << "as many as there is room for";
    EXPECT_FALSE(bag.hasRoom());
    EXPECT_EQ(open(gold, 1), 0) << "coins need none";
}

// Where he rises he has no other use for some of it.
TEST_F(PackageEarned, WhatTheMainLineAsksHimToUseIsOfUseInTheVillage) {
    own.get<demo::Player>().travel(MAP_VILLAGE, {20, 20});
    ask(a, beReady);
    auto& tasks = own.get<demo::Tasks>();
    if (auto story = tasks.ofType(TaskTrackItemVO::T_truck)) tasks.giveUp(story->id);
    int asked = 0;
    for (const auto& [id, task] : table("t_truck").fields()) {
        int32_t thing = task["execute"]["use"][0].i();
        if (!thing) continue;
        bag.give(thing);
        tasks.take(id.i());
        ++asked;
        EXPECT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(thing)), 1}), 0) << task.s("name");
        EXPECT_EQ(tasks.ofType(TaskTrackItemVO::T_truck)->state, TaskTrackItemVO::DELIVER) << task.s("name");
        tasks.giveUp(id.i());
    }
    EXPECT_GT(asked, 0);
}

TEST_F(PackageEarned, AFullBagKeepsBackOnlyWhatFindsNoRoom) {
    constexpr int32_t token = 210200113, stone = 301000001, potion = 210200001, ring = 104000004, fourLevels = 180;
    bag.give(token, 45);
    bag.give(stone);
    ASSERT_EQ(ask(a, drawTreasures, TreasureDraw{0, 50}), 0);
    bag.spend(potion, bag.count(potion));
    while (bag.hasRoom()) bag.give(ring);
    EXPECT_EQ(ask(a, exchangeTreasure, 1, stone), 0) << "it comes to the other one";
    demo::gainPassExp(own, fourLevels);
    EXPECT_EQ(ask(a, claimFromPass, PassClaim{PassClaim::All}), 0);
    ask(a, askBattlePass);
    EXPECT_EQ(a.read<PassState>(askBattlePass).yzarr, (std::vector<int32_t>{0, 2, 3})) << "of potions he has none";
}

TEST_F(PackageEarned, WhatAnActivitySellsArrives) {
    constexpr int32_t rows = 20;
    int sold = 0;
    for (const auto& [id, rules] : demo::OnActivity::all())
        for (int32_t row = 0; rules.pay && row < rows; ++row) {
            if (!table("other_activity")[id][row]["award_items"].size()) continue;  // such as a skill
            a.came.erase(gotItems);
            if (ask(a, claimActivity, ActivityClaim{id, row})) continue;
            ++sold;
            EXPECT_TRUE(until([&] { return a.came.contains(gotItems); })) << id << ", row " << row;
        }
    EXPECT_GT(sold, 0);
}

TEST_F(PackageEarned, WhatATeamFellsTogetherCountsForAll) {
    constexpr int32_t task = 100000009, wood = 10110, king = 500910003;  // who also leads to VIP1
    play(b, "wang", "风清扬");
    demo::Role& friendly = role(b);
    friendly.record.lvl = own.record.lvl;
    ask(a, Events::creat_team_data, 0, 0);
    ask(b, Events::s_shenq_team, own.record.id);
    ask(a, Events::tong_team, friendly.record.id, 1);
    auto& player = own.get<demo::Player>();
    player.travel(wood, {20, 20});
    ask(a, beReady);
    auto at = std::ranges::find_if(player.scene->things, [](const auto& thing) {
        auto* monster = thing->template as<demo::Monster>();
        return monster && monster->record.cid == king;
    });
    ASSERT_NE(at, player.scene->things.end());
    auto& monster = static_cast<demo::Monster&>(**at);
    friendly.get<demo::Player>().travel(wood, monster.cell());
    ask(b, beReady);
    for (demo::Role* one : {&own, &friendly}) one->get<demo::Tasks>().take(task);
    demo::hurt(monster, monster.hp, demo::Hurt::Plain, player);
    for (demo::Role* one : {&own, &friendly}) {
        auto all = one->get<demo::Tasks>().list();
        EXPECT_EQ(std::ranges::find(all, task, &TaskState::id)->value, 1) << one->record.nickname;
        EXPECT_EQ(one->record.vip, 1) << one->record.nickname;
    }
    for (const char* kept : {"bossgoals", "week", "road"})
        EXPECT_EQ(toJson(friendly.states.rows()[kept]), toJson(own.states.rows()[kept])) << kept;
}

TEST_F(PackageEarned, WhatNobodyBuysComesBack) {
    constexpr int32_t ware = 210205013, price = 50;
    constexpr int64_t twoDays = 2 * 86'400'000;
    bag.give(ware, 3);
    ASSERT_EQ(ask(a, offerInAuction, AuctionOffer{ware, OwnSlot(slotOf(ware)), price, 3}), 0);
    server->advance(twoDays);
    frame();
    const auto& letters = own.get<demo::Mailbox>().letters;
    auto letter = std::ranges::find(letters, "拍卖行", &demo::Mailbox::Letter::title);
    ASSERT_NE(letter, letters.end());
    EXPECT_EQ(letter->things.at(0).counts, 3);
    ask(a, listOwnOffers, 0, 0, 0);
    EXPECT_TRUE(a.read<ListingPage<true>>(listOwnOffers).listings.empty());
}

TEST_F(PackageEarned, WhatIsOverInALetterIsGoneWithAWord) {
    constexpr int32_t outfit = 104501131, unknown = 999;
    constexpr int64_t week = 7 * 86'400'000;
    using Letter = demo::Mailbox::Letter;
    bag.give(outfit);
    ASSERT_EQ(ask(a, offerInAuction, AuctionOffer{outfit, OwnSlot(slotOf(outfit)), 1500, 1}), 0);
    server->advance(week);
    frame();
    auto& letters = own.get<demo::Mailbox>().letters;
    letters.shrink_to_fit();  // the next one lies elsewhere, with all others
    EXPECT_EQ(ask(a, claimAllMails), 0);
    EXPECT_TRUE(until([&] { return !slotOf(outfit); }));
    EXPECT_EQ(std::ranges::find(letters, "拍卖行", &Letter::title)->state, MailSummary::Claimed);
    EXPECT_EQ(letters.back().title, "素雪流光已到期");
    own.get<demo::Mailbox>().send({.title = "旧物", .things = {{.cid = unknown}}});
    EXPECT_EQ(ask(a, deleteMail, letters.back().id), 0);
    EXPECT_NE(letters.back().title, "旧物") << "nobody can take it out";
}

TEST_F(PackageEarned, EachDayTheBoardsCanBeLaidOutAnew) {
    constexpr int32_t each = 5;
    for (int days = 0; days < 2; ++days, passDay())
        for (int times = 0; times <= each; ++times)
            EXPECT_EQ(ask(a, Events::send_xunzhao_award, SeekAction{.reset = 1}) == 0, times < each)
                << days << ", " << times;
}

// The last of its evenings lies in the same month, however short that is.
TEST_F(PackageEarned, EachSeasonHasItsChampions) {
    constexpr int64_t day = 86'400'000;
    for (int64_t midnight = dayStart(20270201); midnight < dayStart(20550201); midnight += day)
        EXPECT_TRUE(Calendar(midnight).day > 1 || SeasonCalendar(midnight - 1).isOver()) << midnight;
}

TEST_F(PackageEarned, TheShopOfHonourSellsAsMuchAfterTheEndOfTheSeason) {
    constexpr int32_t ofSecondGrade = 210200142, pointsOfSecondGrade = 100, week = 7;
    auto& duellist = own.get<demo::Duellist>();
    duellist.points = duellist.best = pointsOfSecondGrade;
    duellist.coins = 1000;
    for (int days = 0; days < week; ++days) passDay();
    ask(a, Events::S_1v1Task);
    ASSERT_EQ(duellist.best, 0) << "the tasks of the next season begin anew";
    EXPECT_EQ(ask(a, Events::S_1V1BuyShop, ofSecondGrade), 0);
}

TEST_F(PackageEarned, NothingIsTakenForWhatBringsNothing) {
    constexpr int32_t sword = 101100002, charm = 210206003, funds = 210200140, levels = 5;
    bag.wearNew(sword);
    bag.give(charm, 9);
    bag.give(funds);
    for (bool mayFall : {true, false}) {
        ItemRecord weapon = *bag.worn(1);
        weapon.lucky = !mayFall;
        bag.change(weapon);
        int64_t before = bag.count(charm);
        EXPECT_EQ(ask(a, Events::s_toubao, OwnSlot(weapon.seq), 1) == 0, mayFall);
        EXPECT_EQ(bag.count(charm) < before, mayFall);
    }
    ASSERT_EQ(ask(a, foundGuild, std::string("guild"), 0), 0);
    auto& guild = server->get<demo::Guilds>().of(own);
    while (*guild.lvl < levels) ++guild.lvl.by(own);
    EXPECT_NE(ask(a, useItem, UseItem{OwnSlot(slotOf(funds)), 1}), 0) << "there is no higher level to pay for";
    EXPECT_EQ(bag.count(funds), 1);
}

// With the guild go neither the free founding nor what was won in it.
TEST_F(PackageEarned, WhoHasNoGuildAnyMoreKeepsWhatIsHis) {
    constexpr int32_t privileged = 3;
    ASSERT_EQ(ask(a, foundGuild, std::string("paid"), 0), 0);
    ask(a, Events::s_getYaoList);
    auto& won = own.get<demo::GuildMembership>();
    won.best = 30;
    won.shookIn = own.record.familyId;
    ASSERT_EQ(ask(a, dissolveGuild, std::string()), 0);
    passDay();
    mailed("", 0);
    ask(a, Events::s_getYaoList);
    EXPECT_GT(mailed("摇一摇排行奖励", coins), 0);
    own.record.tequanLvl = privileged;
    int64_t before = own.record.yb;
    ASSERT_EQ(ask(a, foundGuild, std::string("free"), 0), 0);
    EXPECT_EQ(own.record.yb, before);
}

TEST_F(PackageEarned, WhoShakesAloneOnADayIsItsFirst) {
    constexpr int32_t firstPrize = 20'000;
    ASSERT_EQ(ask(a, foundGuild, std::string("guild"), 0), 0);
    play(b, "wang", "风清扬");
    ask(b, beReady);
    for (Client* client : {&a, &b}) {
        ask(*client, Events::s_getYaoList);
        auto& won = role(*client).get<demo::GuildMembership>();
        won.best = client == &a ? 30 : 20;
        won.shookIn = own.record.familyId;
        passDay();
    }
    ask(a, Events::s_getYaoList);
    ask(b, Events::s_getYaoList);
    auto& letters = role(b).get<demo::Mailbox>().letters;
    auto letter = std::ranges::find(letters, "摇一摇排行奖励", &demo::Mailbox::Letter::title);
    ASSERT_NE(letter, letters.end());
    EXPECT_EQ(letter->items.at(0).count, firstPrize);
}

TEST_F(PackageEarned, WhoHasLeftBeforeHisGuildWinsTheCastleIsRewardedWheneverHeComesBack) {
    constexpr int32_t castle = 42002, blood = 210200142, firstSiege = 6, forLeader = 5;
    auto passSiege = [&] {
        for (int minutes = 0; minutes < 160; ++minutes) {
            server->advance(60'000);
            frame();
        }
    };
    server->setDay(firstSiege);
    ASSERT_EQ(ask(a, foundGuild, std::string("guild"), 0), 0);
    own.get<demo::Player>().travel(castle, {29, 24});
    ask(a, beReady);
    demo::did(own, demo::Deed::Killed, 500910002);
    frame();
    a.gate->close();
    play(b, "wang", "风清扬");
    ask(b, beReady);
    passSiege();
    server->advance((demo::Server::startOf(server->date() + 3) + 19 * 3600 - server->seconds()) * int64_t{1000});
    passSiege();
    mailed("", 0);
    a.came.clear();
    play(a);
    ask(a, beReady);
    auto& letters = own.get<demo::Mailbox>().letters;
    EXPECT_EQ(std::ranges::count(letters, "在线奖励", &demo::Mailbox::Letter::title), 0) << "he was away";
    EXPECT_EQ(mailed("王城奖励", blood), forLeader);
    int64_t before = bag.count(blood);
    EXPECT_EQ(ask(a, claimCastleReward), 0) << "nobody has taken it from them since";
    EXPECT_EQ(bag.count(blood), before + forLeader);
    EXPECT_NE(ask(a, claimCastleReward), 0);
}

TEST_F(PackageEarned, WhatALeaderHasWonWithTheCastleStaysHisWhenHeHandsTheGuildOver) {
    constexpr int32_t castle = 42002, blood = 210200142;
    constexpr int32_t firstSiege = 6, night = 4 * 3600, forLeader = 5, forMember = 1, ofThrone = 3;
    options.set("day", firstSiege);
    server->setDay(firstSiege);
    ASSERT_EQ(ask(a, foundGuild, std::string("guild"), 0), 0);
    own.get<demo::Player>().travel(castle, {29, 24});
    ask(a, beReady);
    demo::did(own, demo::Deed::Killed, 500910002);
    restart(a, night);
    play(b, "wang", "风清扬");
    ask(b, beReady);
    demo::Role &before = role(a), &next = role(b);
    auto& guilds = server->get<demo::Guilds>();
    guilds.join(guilds.all[0], next, demo::Guild::Member);
    ASSERT_EQ(ask(a, Events::s_zhuangrang, next.record.id), 0);
    for (Client* client : {&a, &b}) EXPECT_EQ(ask(*client, claimCastleReward), 0);
    EXPECT_EQ(before.get<demo::Bag>().count(blood), forLeader);
    EXPECT_EQ(next.get<demo::Bag>().count(blood), forMember);
    const auto& letters = before.get<demo::Mailbox>().letters;
    auto letter = std::ranges::find(letters, "王座奖励", &demo::Mailbox::Letter::title);
    ASSERT_NE(letter, letters.end());
    EXPECT_EQ(std::ranges::find(letter->items, blood, &ItemCount::cid)->count, ofThrone);
    EXPECT_NE(ask(b, Events::RECEIVE_WANGZUO_AWARD, 1), 0) << "it is given once";
}

// In an accounts' file of a time when the throne had no titles yet.
TEST_F(PackageEarned, ATitleFollowsFromWhatHisGuildHasClaimed) {
    constexpr int32_t firstTitle = 1000221;
    ASSERT_EQ(ask(a, foundGuild, std::string("guild"), 0), 0);
    auto guild = static_cast<double>(own.record.familyId);
    a.gate->close();
    server.reset();
    Value file = parseJson(*readFile(root + "/accounts")).value(), states = file["states"];
    states.set("castle", parseJson("[0, 1, [], [], [" + Value(guild).s() + ", [1]]]").value());
    file.set("states", states);
    writeFile(root + "/accounts", toJson(file));
    server = std::make_unique<demo::Server>(options);
    a.came.clear();
    play(a);
    play(b, "wang", "风清扬");
    auto hasTitle = [&](Client& client) {
        ask(client, beReady);
        return has(role(client).states.rows()["wardrobe"][5].items(), Value(firstTitle));
    };
    EXPECT_TRUE(hasTitle(a));
    auto& guilds = server->get<demo::Guilds>();
    guilds.join(guilds.all[0], role(b), demo::Guild::Leader);
    guilds.all[0].leader = role(b).record.id;
    EXPECT_FALSE(hasTitle(b)) << "who leads it later has had no part in that";
}

// What is asked of who plays another class than his first was once asked of everybody.
TEST_F(PackageEarned, WhatWasFulfilledForASecretBookIsntAskedAgain) {
    constexpr int32_t instead = 3;
    own.states.rows(Value::object({{"books", parseJson("[[411000003, [2, -1]]]").value()}}));
    ask(a, Events::send_mijineng_infos);
    auto groups = a.read<std::vector<BreakGroup>>(Events::send_mijineng_infos);
    ASSERT_EQ(groups.size(), 1u);
    EXPECT_EQ(fieldOf(groups[0].done, instead, &BreakDone::condition, &BreakDone::progress), -1);
}

// He comes back again and again.
TEST_F(PackageEarned, TheLastBossBringsWhatHisPageShowsOnce) {
    constexpr int32_t king = 500960006;
    const Value& award = table("backstage_award_info")[703][0];
    ASSERT_EQ(award["award_items"][0].i(), ingots);
    for (int64_t brings : {award["award_num"][0].i(), 0}) {
        int64_t before = bag.count(ingots);
        demo::did(own, demo::Deed::Killed, king);
        EXPECT_EQ(bag.count(ingots) - before, brings);
    }
}

TEST_F(PackageEarned, VouchersGoFirstWhereTheyCount) {
    constexpr int32_t price = 100;
    bag.give(ItemConst::YBjuan, 3 * price);
    int64_t before = own.record.yb;
    bag.spend(ingots, price);
    EXPECT_EQ(own.record.yb, before);
    bag.spendIngots(price);
    EXPECT_EQ(own.record.yb, before - price);
    bag.spend(ingots, 3 * price);
    EXPECT_EQ(own.record.yb, before - 2 * price);
    EXPECT_EQ(bag.count(ItemConst::YBjuan), 0);

    constexpr int32_t ware = 210290001, each = 30, page = 2;
    bag.give(ItemConst::YBjuan, each + 1);
    ASSERT_EQ(ask(a, buyInMall, MallPurchase{ware, page, 5, ingots}), 0);
    for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items)
        EXPECT_TRUE(item.cid != ware || item.counts == (item.bind ? 2 : 3)) << "bound is what vouchers have paid";
}

TEST_F(PackageEarned, WhatALetterHasBroughtAtTheEndOfAnActivityIsTakenNoMore) {
    constexpr int32_t ticket = 210210604, behindIt = 10'000;
    bag.give(ticket, 10);
    ASSERT_EQ(ask(a, drawFromPrizeWheel, 10), 0);
    demo::noteDue(own);
    mailed("", 0);
    server->setDay(behindIt);
    demo::noteDue(own);
    EXPECT_GT(mailed("幸运夺宝", table("back_lucky_duobao")[1]["award_item"][0].i()), 0);
    EXPECT_NE(ask(a, openPrizeChest, 0), 0);
}

}  // namespace

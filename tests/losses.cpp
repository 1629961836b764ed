// What players have lost without having wanted to, tried again: with the tables of the demo world.
#include "Battle.h"
#include "Castle.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "DragonWar.h"
#include "Drop.h"
#include "features/activities/frame/messages.h"
#include "features/character/holyspirit/events.h"
#include "features/character/holyspirit/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/messages.h"
#include "features/forge/insurance/events.h"
#include "features/goals/liveness/messages.h"
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "features/items/bag/messages.h"
#include "features/items/synthesis/messages.h"
#include "features/mall/trade/events.h"
#include "features/mall/trade/messages.h"
#include "features/opsactivities/lottery/events.h"
#include "features/social/mail/messages.h"
#include "features/tasks/daily/events.h"
#include "features/tasks/escort/messages.h"
#include "features/tasks/messages.h"
#include "features/tasks/tracker/events.h"
#include "features/welfare/treasure/events.h"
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
#include "screens/widgets/events.h"
#include "Tasks.h"
#include "world/replication/messages.h"

namespace {

constexpr int32_t sword = 101100031, bagFull = -1406;

struct PackageLosses : PackageServer {
    demo::Bag& bag(Client& client) { return role(client).get<demo::Bag>(); }
    void fill(Client& client) {
        while (bag(client).add(sword)) {}
    }
};

TEST_F(PackageLosses, WhatFindsNoRoomComesByLetterAsItIs) {
    constexpr int32_t ring = 104000002, ingots = 1;
    fill(a);
    bag(a).give(ingots, 50);
    bag(a).give(ring, 2);
    bag(a).give({.cid = sword, .lucky = 5, .chongzhu = {{3, 40}}}, Came::Picked);
    const auto& letter = role(a).get<demo::Mailbox>().letters.back();
    ASSERT_EQ(letter.things.size(), 2u) << "one letter for all of it, and ingots need no room";
    EXPECT_EQ(ask(a, claimMail, letter.id), bagFull);
    int32_t id = letter.id;
    restart(a, 60);
    bag(a).spend(sword, 3);
    EXPECT_EQ(ask(a, claimMail, id), 0);
    EXPECT_EQ(bag(a).count(ring), 2);
    auto items = bag(a).list(SequenceUtil::sBag).items;
    auto worked = std::ranges::find(items, 5, &ItemRecord::lucky);
    ASSERT_NE(worked, items.end());
    EXPECT_EQ(worked->chongzhu.at(0).value, 40);
}

constexpr Command<void()> refuseLate{399998};
const demo::OnCommand late(refuseLate, [](demo::Role& role) {
    role.get<demo::Bag>().spend(4, 1);
    throw demo::Refused{bagFull};
});

TEST_F(PackageLosses, ARefusalThatHasTakenSomethingIsReported) {
    bag(a).give(4, 100);
    a.hear({refuseLate});
    expectLog("399998");
    EXPECT_EQ(ask(a, refuseLate), bagFull);
}

TEST_F(PackageLosses, NothingIsPaidForATaskThatThereIsnt) {
    constexpr int32_t coins = 4, finishesAtOnce = 3;
    role(a).record.tequanLvl = finishesAtOnce;
    bag(a).give(coins, 5000);
    int64_t before = bag(a).count(coins);
    EXPECT_NE(ask(a, Events::yijianwancheng), 0);
    EXPECT_EQ(bag(a).count(coins), before);
}

TEST_F(PackageLosses, WhoAcceptsATaskAgainKeepsWhatIsDoneOfIt) {
    constexpr int32_t coins = 4, finishesAtOnce = 3;
    role(a).record.tequanLvl = finishesAtOnce;
    role(a).record.lvl = 40;
    bag(a).give(coins, 5000);
    ASSERT_EQ(ask(a, Events::yijianwancheng), 0);
    auto daily = [&] { return role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_routine).value(); };
    ask(a, Events::s_accpet, daily().id);
    EXPECT_EQ(daily().state, TaskTrackItemVO::DELIVER);
}

TEST_F(PackageLosses, NoCartIsGivenForAWorseOne) {
    constexpr int32_t ingots = 1, best = 4;
    bag(a).give(ingots, 5000);
    for (int32_t quality = 0, before = 0; quality < best; before = quality) {
        ASSERT_EQ(ask(a, refreshEscort), 0);
        quality = a.read<int32_t>(refreshEscort);
        ASSERT_GE(quality, before);
    }
    int64_t held = bag(a).count(ingots);
    EXPECT_NE(ask(a, refreshEscort), 0) << "there is no better one";
    EXPECT_EQ(bag(a).count(ingots), held);
}

TEST_F(PackageLosses, WhatIsMergedMakesRoom) {
    constexpr int32_t stone = 301000001, better = 301000002, kind = 301, coins = 4;
    fill(a);
    bag(a).spend(sword);
    bag(a).give(stone, 3);
    bag(a).give(coins, 1000);
    EXPECT_EQ(ask(a, makeItem, kind, better, 1), 0);
    EXPECT_EQ(bag(a).count(better), 1);
}

TEST_F(PackageLosses, WhoIsRefusedAgreesToNothing) {
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) ask(*client, beReady);
    bag(a).give(sword);
    fill(b);
    EXPECT_EQ(ask(a, Events::s_jiaoyi, role(b).record.id), 0);
    EXPECT_EQ(ask(b, answerTrade, 0), 0);
    EXPECT_EQ(ask(a, offerInTrade, SlotCount{OwnSlot(slotOf(sword)), 1}), 0);
    hear();
    EXPECT_EQ(ask(b, Events::tradingMsg), 0);
    EXPECT_NE(ask(a, Events::tradingMsg), 0) << "the other bag is full";
    bag(b).spend(sword);
    EXPECT_EQ(ask(b, Events::tradingMsg), 0);
    EXPECT_EQ(bag(a).count(sword), 1) << "he was refused";
    EXPECT_EQ(ask(a, Events::tradingMsg), 0);
    EXPECT_EQ(bag(a).count(sword), 0);
}

TEST_F(PackageLosses, WhatIsEarnedComesWhenItsTimeIsOver) {
    demo::Role& own = role(a);
    auto titles = [&] {
        std::set<std::string> all;
        frame();
        server->advance(61'000);
        frame();
        for (const auto& letter : std::exchange(own.get<demo::Mailbox>().letters, {})) all.insert(letter.title);
        return all;
    };
    auto passDay = [&] {
        frame();
        server->advance((demo::Server::startOf(server->date() + 1) - server->seconds()) * int64_t{1000});
    };
    own.record.lvl = 18;
    server->setDay(7);
    ask(a, beReady);
    demo::recharge(own, 1000);
    demo::did(own, demo::Deed::Used, 210200001, 100);
    EXPECT_FALSE(titles().contains("等级礼包"));
    own.record.lvl = 20;
    demo::did(own, demo::Deed::Reached, 20);
    EXPECT_TRUE(titles().contains("等级礼包")) << "it was for lower levels";
    for (bool isOver : {true, false}) {
        passDay();
        std::set<std::string> sent = titles();
        for (const char* title : {"每日充值", "限时礼包", "幸运抽奖", "充值红包", "活跃目标"})
            EXPECT_EQ(sent.contains(title), isOver) << title;
        EXPECT_TRUE(sent.contains("特权奖励")) << "there is one each day";
    }
    demo::recharge(own, 20'000);
    EXPECT_TRUE(titles().contains("特权奖励")) << "that of the lower level";
}

bool isOffered = false;
const demo::OnDue offered("随时会过期", {[](const demo::Role&, demo::DueList& due) {
                              if (isOffered) due.add(0, 0, {{4, 100}});
                          }});

TEST_F(PackageLosses, WhatIsEarnedComesAtAnyHour) {
    auto isSent = [&] {
        frame();
        server->advance(61'000);
        frame();
        for (const auto& letter : std::exchange(role(a).get<demo::Mailbox>().letters, {}))
            if (letter.title == "随时会过期") return true;
        return false;
    };
    ask(a, beReady);
    for (bool isTaken : {false, true}) {
        isOffered = true;
        EXPECT_FALSE(isSent());
        if (isTaken) takeDue(role(a), [] { isOffered = false; });
        isOffered = false;
        EXPECT_EQ(isSent(), !isTaken);
    }
}

TEST_F(PackageLosses, WhatWasEarnedLastIsHisWhicheverWayHeLeaves) {
    constexpr int32_t day = 86'400;
    ask(a, beReady);
    for (bool choosesAnother : {false, true}) {
        role(a).get<demo::Mailbox>().letters.clear();
        demo::did(role(a), demo::Deed::Used, 210200001, 100);
        if (choosesAnother) {
            ask(a, makeRole, NewRole{"风清扬", 1, 1});
            ask(a, chooseRole, 1);
        }
        restart(a, day);
        const auto& letters = role(a).get<demo::Mailbox>().letters;
        EXPECT_NE(std::ranges::find(letters, "活跃目标", &demo::Mailbox::Letter::title), letters.end());
    }
}

// His client hasn't loaded where he was on the way to.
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

// Nobody opens the page any more, and most of its buyers are gone.
TEST_F(PackageLosses, SomebodyWinsTheLottery) {
    constexpr int32_t last = 14, day = 86'400;
    server->setDay(last);
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) {
        bag(*client).give(1, 1000);
        ask(*client, beReady);
    }
    for (int share = 0; share < 9; ++share) EXPECT_EQ(ask(b, Events::send_yunhaoli_award), 0);
    EXPECT_EQ(ask(a, Events::send_yunhaoli_award), 0);
    b.gate->close();
    enter(b, "wang");
    EXPECT_EQ(ask(b, removeRole, 0), 0);
    b.gate->close();
    restart(a, day);
    const auto& letters = role(a).get<demo::Mailbox>().letters;
    EXPECT_NE(std::ranges::find(letters, "云购大奖", &demo::Mailbox::Letter::title), letters.end());
}

TEST_F(PackageLosses, NobodyIsMovedInTheKnockoutByWhoLeavesIt) {
    constexpr int64_t toChampions = 13 * 86'400'000ll;
    constexpr size_t places = 16;
    std::list<Client> others(places - 2);  // there is no room for fighters of other servers
    int number = 0;
    for (Client& one : others) {
        ++number;
        play(one, "crowd" + std::to_string(number), "侠" + std::to_string(number));
    }
    play(b, "wang", "风清扬");
    std::vector<Client*> all{&a, &b};
    for (Client& one : others) {
        one.hear({signUpForSeason});
        all.push_back(&one);
    }
    for (Client* client : all) EXPECT_EQ(ask(*client, signUpForSeason, Map_Saiji, 0), 0);
    server->advance(toChampions);
    frame();
    auto bracket = [&] {
        std::string names;
        ask(a, askBracket);
        auto divisions = a.read<std::vector<std::vector<BracketEntry>>>(askBracket);
        for (const BracketEntry& entry : divisions.at(0)) names += entry.name + std::to_string(entry.pos) + " ";
        return names;
    };
    std::string before = bracket();
    EXPECT_NE(before.find("风清扬"), before.npos);
    b.gate->close();
    enter(b, "wang");
    EXPECT_EQ(ask(b, removeRole, 0), 0);
    EXPECT_EQ(bracket(), before);
}

// The client has other numbers for the slots there.
TEST_F(PackageLosses, InTheSiegeHeHasWhatLiesInHisBag) {
    constexpr int32_t apart = 30'000, stone = 210204023, energy = 210204013, ring = 104000004, charm = 210206003,
                      armour = 102100001, hunts = 0, ofArmour = 1;
    for (auto [cid, count] : {std::pair{stone, 3}, {energy, 20}, {ring, 1}, {charm, 5}, {armour, 1}})
        bag(a).give(cid, count);
    role(a).record.sceneId = Map_SangShi;
    int32_t first = slotOf(stone) + apart;
    EXPECT_EQ(ask(a, Events::s_toubao, OwnSlot(slotOf(ring) + apart), 1), 0);
    EXPECT_EQ(ask(a, composeInfusion, OwnSlot(first), OwnSlot(first + 1)), 0);
    EXPECT_EQ(ask(a, Events::s_zhulingxq, 1, OwnSlot(first)), 0);
    EXPECT_EQ(ask(a, handInForWeek, hunts, ofArmour, std::vector{OwnSlot(slotOf(armour) + apart)}), 0);
}

TEST_F(PackageLosses, NoStoneIsEmpty) {
    constexpr int32_t stone = 210204023;
    bag(a).give(demo::dropped(stone), Came::Picked);
    EXPECT_TRUE(bag(a).at(slotOf(stone)).exp_qiu) << "which a boss has left";
    bag(a).change({.seq = slotOf(stone), .cid = stone});
    restart(a, 60);
    EXPECT_TRUE(bag(a).at(slotOf(stone)).exp_qiu) << "which he has had for long";
}

TEST_F(PackageLosses, WhatWasLentForAWhileOutlastsTheServer) {
    constexpr int32_t card = 210299006, state = 127;
    role(a).record.lvl = 20;
    bag(a).give(card);
    ask(a, beReady);
    ASSERT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(card)), 1}), 0);
    for (bool isLent : {true, false}) {
        restart(a, 500);
        EXPECT_EQ(role(a).get<demo::Player>().states.contains(state), isLent);
    }
}

TEST_F(PackageLosses, ABattleThatIsAlwaysOpenOutlastsTheServer) {
    constexpr int32_t first = 6;
    options.set("day", first);
    server->setDay(first);
    server->advance(demo::secondsUntil(*server, 2030) * 1000);
    ask(a, beReady);
    role(a).record.lvl = 60;
    role(a).get<demo::Player>().travel(Map_LCZC, {28, 40});
    ask(a, beReady);
    demo::did(role(a), demo::Deed::Killed, 500930030);
    restart(a, 60);
    EXPECT_TRUE(demo::Battle::in(*server, Map_LCZC)->isFought()) << "it has gone on";
    EXPECT_NO_THROW(demo::takePillar(role(a))) << "its dragon has fallen";
}

TEST_F(PackageLosses, AGuildThatLeadsInTheSiegeHasTheCastleWhenTheServerEndsInItsFirstMinutes) {
    constexpr int32_t castle = 42002, evening = 4 * 3600, day = 86400;
    options.set("day", 6);
    restart(a, demo::secondsUntil(*server, 1901) + day);
    bag(a).give(1, 5000);
    ASSERT_EQ(ask(a, foundGuild, std::string("guild"), 0), 0);
    role(a).get<demo::Player>().travel(castle, {29, 24});
    ask(a, beReady);
    demo::did(role(a), demo::Deed::Killed, 500910002);
    restart(a, evening);
    EXPECT_EQ(demo::lordOfCastle(*server), role(a).record.id);
}

TEST_F(PackageLosses, EachMazeBeginsAtItsFirstStep) {
    constexpr int32_t steps = 12;
    server->setDay(5);
    ask(a, beReady);
    for (int32_t row = 0; row < steps; ++row)
        ASSERT_EQ(ask(a, claimActivity, ActivityClaim{XinHuoDongGanS::ZouMiGongId, row}), 0) << row;
    server->setDay(6);
    EXPECT_EQ(ask(a, claimActivity, ActivityClaim{XinHuoDongGanS::ZouMiGongId, steps}), 0);
}

TEST_F(PackageLosses, TurnsThatAreLeftAtTheEndOfTheWeekComeByLetter) {
    constexpr int32_t token = 210200113;
    constexpr int64_t week = 7 * 86'400'000ll;
    bag(a).give(token, 100);
    ask(a, beReady);
    for (int times = 0; times < 2; ++times) ASSERT_EQ(ask(a, drawTreasures, TreasureDraw{0, 10}), 0);
    ASSERT_EQ(ask(a, Events::send_mibaoaward_info), 0);
    server->advance(61'000);
    frame();
    server->advance(week);
    frame();
    const auto& letters = role(a).get<demo::Mailbox>().letters;
    auto letter = std::ranges::find(letters, "秘宝转盘", &demo::Mailbox::Letter::title);
    ASSERT_NE(letter, letters.end());
    EXPECT_EQ(letter->items.size(), 1u) << "he has turned it once";
}

// A task of yesterday leaves all rounds of today.
TEST_F(PackageLosses, ATaskCountsForTheDayOnWhichItWasTaken) {
    constexpr int32_t coins = 4, finishesAtOnce = 3;
    role(a).record.tequanLvl = finishesAtOnce;
    role(a).record.lvl = 40;
    bag(a).give(coins, 50'000);
    ask(a, beReady);
    auto done = [&] {
        ask(a, askDailyTasks, 0);
        return a.read<std::array<int32_t, 3>>(askDailyTasks)[2];
    };
    for (int32_t before : {0, 0}) {
        EXPECT_EQ(done(), before);
        ASSERT_EQ(ask(a, Events::yijianwancheng), 0);
        server->advance(86'400'000);
        frame();
        EXPECT_EQ(ask(a, handInTask, role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_routine)->id, 0), 0);
    }
    EXPECT_EQ(done(), 0);
    ASSERT_EQ(ask(a, Events::yijianwancheng), 0);
    EXPECT_EQ(ask(a, handInTask, role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_routine)->id, 0), 0);
    EXPECT_EQ(done(), 1);
}

TEST_F(PackageLosses, WhatHasBeenTakenComesNoSecondTime) {
    using All = XinHuoDongGanS;
    demo::Role& own = role(a);
    server->setDay(7);
    ask(a, beReady);
    demo::recharge(own, 1000);
    for (int32_t id : {All::dayChongzhiId, All::XianShiId, All::DengjiId, All::ChongZhiZhuanId})
        for (int32_t row = 0; row < 20; ++row) ask(a, claimActivity, ActivityClaim{id, row});
    for (int days = 0; days < 2; ++days) {
        frame();
        server->advance(86'400'000);
        frame();
    }
    for (const auto& letter : own.get<demo::Mailbox>().letters)
        for (const char* title : {"每日充值", "限时礼包", "等级礼包", "幸运抽奖"}) EXPECT_NE(letter.title, title);
}

TEST_F(PackageLosses, EachDayHasAPackOfItsOwn) {
    constexpr int32_t ofTheseDays = 1;
    server->setDay(5);
    ask(a, beReady);
    for (int days = 0; days < 2; ++days) {
        demo::recharge(role(a), 1000);
        EXPECT_EQ(ask(a, claimActivity, ActivityClaim{XinHuoDongGanS::XianShiId, ofTheseDays}), 0);
        server->advance(86'400'000);
        frame();
    }
}

TEST_F(PackageLosses, ACardPaysForEachDay) {
    constexpr int32_t forAWeek = 210210641, week = 7;
    constexpr int64_t day = 86'400'000;
    bag(a).give(forAWeek);
    ask(a, beReady);
    ASSERT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(forAWeek)), 1}), 0);
    auto& letters = role(a).get<demo::Mailbox>().letters;
    size_t items = 0;
    for (int days : {3, week}) {
        letters.clear();
        server->advance(days * day);
        ask(a, listActivities, ActivityAsk{});
        auto letter = std::ranges::find(letters, "周卡月卡奖励", &demo::Mailbox::Letter::title);
        ASSERT_NE(letter, letters.end()) << days;
        EXPECT_GT(letter->items.size(), std::exchange(items, letter->items.size())) << "two days, then four";
    }
}

// When nobody has emptied it in a day, or its giver goes.
TEST_F(PackageLosses, WhatIsLeftOfARedPacketComesBack) {
    constexpr int32_t ingots = 500;
    bag(a).give(1, 10'000);
    ask(a, foundGuild, std::string("guild"), 0);
    play(b, "wang", "风清扬");
    bag(b).give(1, 10'000);
    ask(b, Events::s_jionhc, std::string("guild"), 0);
    for (Client* client : {&a, &b}) {
        auto& letters = role(*client).get<demo::Mailbox>().letters;
        letters.clear();
        ASSERT_EQ(ask(*client, Events::s_sendhongbao, 1, ingots, 2), 0);
        if (client == &a) {
            server->advance(86'400'000);
            frame();
        } else EXPECT_EQ(ask(b, Events::s_exitfamily), 0);
        auto packet = std::ranges::find(letters, "行会红包", &demo::Mailbox::Letter::title);
        ASSERT_NE(packet, letters.end());
        EXPECT_EQ(packet->items.at(0).count, ingots);
    }
}

// Of a kind what he could sell goes behind what he couldn't, and what he has worked on last.
TEST_F(PackageLosses, WhatIsDearToHimGoesLast) {
    constexpr int32_t woodSword = 101000001, guarded = 101100002, armour = 102000002;
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) role(*client).record.lvl = 60;
    demo::Bag& bag = role(a).get<demo::Bag>();
    while (bag.count(woodSword)) bag.spend(woodSword);
    bag.give(woodSword);
    bag.give(woodSword, 1, Came::Found, 0, true);
    bag.give(woodSword);
    ItemRecord lucky = bag.at(slotOf(woodSword));
    lucky.lucky = 3;
    bag.change(lucky);
    auto left = [&] {
        std::string all;
        for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items)
            if (item.cid == woodSword) all += item.lucky ? "lucky " : item.bind ? "bound " : "free ";
        return all;
    };
    for (const char* next : {"lucky free ", "lucky ", ""}) {
        bag.spend(woodSword);
        EXPECT_EQ(left(), next);
    }

    bag.give(armour);
    ask(a, wearItem, WearItem{armour, OwnSlot(slotOf(armour))});
    EXPECT_EQ(bag.worn(2)->cid, armour);
    EXPECT_FALSE(bag.worn(2)->bind) << "he may sell it when he has a better one";

    constexpr int32_t camp = 10200;
    bag.wearNew(guarded);
    lucky = *bag.worn(1);
    lucky.lucky = 3;
    bag.change(lucky);
    for (Client* client : {&a, &b}) {
        role(*client).get<demo::Player>().travel(camp, {10, 22});
        ask(*client, beReady);
    }
    for (int times = 0; times < 5; ++times)
        for (auto fall : demo::OnFall::all()) fall(role(a), role(b).get<demo::Player>());
    EXPECT_FALSE(bag.worn(2)) << "whoever is killed in the open loses something";
    EXPECT_TRUE(bag.worn(1));
}
}  // namespace

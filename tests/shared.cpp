// Several players change the same thing, and each yes counts for what its sender has seen.
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "features/items/bag/messages.h"
#include "features/mall/trade/events.h"
#include "features/mall/trade/messages.h"
#include "Guilds.h"
#include "PackageServer.h"
#include "screens/widgets/events.h"
#include "world/replication/messages.h"

namespace {

constexpr int32_t sword = 101100031, better = 101100051, hasChanged = -2360;

struct PackageShared : PackageServer {
    PackageShared() {
        play(b, "wang", "风清扬");
        for (Client* client : {&a, &b}) ask(*client, beReady);
        GlobalConfig::restTime();
    }
    demo::Guild& found() {
        for (Client* client : {&a, &b}) role(*client).record.tequanLvl = 5;
        EXPECT_EQ(ask(a, foundGuild, std::string("guild"), 0), 0);
        demo::Guild& guild = server->get<demo::Guilds>().of(role(a));
        EXPECT_EQ(ask(b, Events::s_jionhc, guild.name, 0), 0);
        guild.posts[role(b).record.id] = demo::Guild::Deputy;
        return guild;
    }
    demo::Bag& bag(Client& client) { return role(client).get<demo::Bag>(); }
};

TEST_F(PackageShared, NobodyGivesHisForWhatWasTakenBack) {
    ask(a, Events::s_jiaoyi, role(b).record.id);
    ask(b, answerTrade, 0);
    for (Client* client : {&a, &b}) {
        bag(*client).give(sword);
        ask(*client, offerInTrade, SlotCount{OwnSlot(slotOf(sword)), 1});
    }
    hear();
    ask(b, takeBackFromTrade, SequenceUtil::sTrading + 1);
    server->held = {heartbeatAnswer};
    server->advance(1500);  // he has had time to look, but it isn't here yet
    EXPECT_EQ(ask(b, Events::tradingMsg), 0);
    EXPECT_EQ(ask(a, Events::tradingMsg), hasChanged);
    EXPECT_EQ(bag(a).count(sword), 1);
    server->held = {};
    a.gate->sendHeart();  // it also asks by itself
    hear();
    EXPECT_EQ(ask(a, Events::tradingMsg), 0);
    EXPECT_EQ(bag(b).count(sword), 2);
}

TEST_F(PackageShared, TheFirstWhoWantsToTradeHasTheAnswer) {
    constexpr int32_t isBusy = -2359;
    Client c;
    c.hear({Events::s_jiaoyi, tradeAsked});
    play(c, "zhao", "令狐冲");
    ask(c, beReady);
    ask(b, Events::s_jiaoyi, role(a).record.id);
    EXPECT_EQ(ask(c, Events::s_jiaoyi, role(a).record.id), isBusy);
    server->advance(31'000);
    EXPECT_EQ(ask(c, Events::s_jiaoyi, role(a).record.id), 0);
    EXPECT_EQ(ask(a, answerTrade, 0), hasChanged) << "he still reads the other name";
    hear();
    EXPECT_EQ(ask(a, answerTrade, 0), 0);
}

TEST_F(PackageShared, TwoLeadersPayForOneLevel) {
    demo::Guild& guild = found();
    guild.money = 10'000'000;
    EXPECT_EQ(ask(a, Events::s_hclvlup), 0);
    EXPECT_EQ(ask(b, Events::s_hclvlup), hasChanged);
    EXPECT_EQ(*guild.lvl, 2);
    EXPECT_EQ(ask(a, Events::s_hclvlup), 0) << "he knows what he has done";
    hear();
    EXPECT_EQ(ask(b, Events::s_hclvlup), 0);
    EXPECT_EQ(*guild.lvl, 4);
}

TEST_F(PackageShared, WhoDissolvesTheGuildHearsOfNoneAnyMore) {
    demo::Guild& guild = found();
    guild.posts[guild.leader] = demo::Guild::Elder;
    guild.leader = role(b).record.id;
    guild.posts[guild.leader] = demo::Guild::Leader;
    b.came.erase(newMembership);
    EXPECT_EQ(ask(b, dissolveGuild, std::string()), 0);
    ask(b, beReady);
    EXPECT_FALSE(b.came.contains(newMembership)) << "he would go on looking at it";
}

TEST_F(PackageShared, WhatLiesThereSinceIsNeitherTakenNorDestroyed) {
    demo::Guild& guild = found();
    constexpr int32_t place = SequenceUtil::shcCangku + 1, isAll = 0;
    for (int32_t cid : {sword, better}) bag(a).give(cid);
    ask(a, Events::s_juanxian, OwnSlot(slotOf(sword)), 1);
    hear();
    role(b).get<demo::GuildMembership>().points = role(a).get<demo::GuildMembership>().points = 10'000;
    ask(a, Events::s_tiqucangku, OwnSlot(place), 1);
    ask(a, Events::s_juanxian, OwnSlot(slotOf(better)), 1);
    ASSERT_EQ(guild.store.at(place)->cid, better);
    using Which = std::vector<std::array<int32_t, 2>>;
    EXPECT_EQ(ask(b, Events::s_tiqucangku, OwnSlot(place), 1), hasChanged);
    EXPECT_EQ(ask(b, destroyStoredItems, Which{{place, 1}}), hasChanged);
    EXPECT_EQ(ask(b, destroyStoredItems, Which{{isAll, 0}}), 0);
    EXPECT_TRUE(guild.store.contains(place));
    hear();
    EXPECT_EQ(ask(b, destroyStoredItems, Which{{isAll, 0}}), 0);
    EXPECT_TRUE(guild.store.empty());
}

TEST_F(PackageShared, WhoIsAlwaysAtItKeepsNobodyElseWaiting) {
    demo::Guild& guild = found();
    role(b).get<demo::GuildMembership>().points = 10'000;
    for (int times = 0; times < 5; ++times) {
        bag(a).give(sword);
        EXPECT_EQ(ask(a, Events::s_juanxian, OwnSlot(slotOf(sword)), 1), 0);
        server->advance(500);
    }
    EXPECT_TRUE(until([&] { return GlobalConfig::cipherTime() > startTime; }));
    EXPECT_EQ(ask(b, Events::s_tiqucangku, OwnSlot(guild.store.begin()->first), 1), 0);
}

}  // namespace

// Two players work on the same thing: a trade, a guild or its store. The server refuses the confirmation of a player
// who hasn't been told the latest change yet, because he confirms something that has changed meanwhile.
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "features/items/bag/messages.h"
#include "features/mall/trade/messages.h"
#include "Guilds.h"
#include "PackageServer.h"
#include "world/replication/messages.h"

namespace {

// English names for commands whose own names are given by scripts.
constexpr const auto& raiseGuildLevel = Events::s_hclvlup;
constexpr const auto& takeFromGuildStore = Events::s_tiqucangku;

constexpr int32_t sword = 101100031, betterSword = 101100051;
constexpr int32_t changedMeanwhile = -2360;  // the error code of such a refusal

struct PackageShared : PackageServer {
    PackageShared() {
        play(b, "wang", "风清扬");
        for (Client* client : {&a, &b}) ask(*client, beReady);
        GlobalConfig::restTime();
    }
    // Player a founds a guild, and player b joins it as the deputy.
    demo::Guild& foundGuildWithDeputy() {
        for (Client* client : {&a, &b}) role(*client).record.tequanLvl = 5;
        EXPECT_EQ(createGuild(a), 0);
        demo::Guild& guild = server->get<demo::Guilds>().of(role(a));
        EXPECT_EQ(applyToGuild(b), 0);
        guild.posts[role(b).record.id] = demo::Guild::Deputy;
        return guild;
    }
    demo::Bag& bag(Client& client) { return role(client).get<demo::Bag>(); }
};

// Both players offer a sword, and then player b takes his sword back. Player a can confirm the trade only after the
// client of player a was told of it. The server sends its time (heartbeatAnswer) after each change, and the client's
// commands return the latest time that it got. So the server knows which changes a client has seen.
TEST_F(PackageShared, NobodyGivesHisForWhatWasTakenBack) {
    ask(a, orders::askToTrade, role(b).record.id);
    ask(b, answerTrade, 0);
    for (Client* client : {&a, &b}) {
        bag(*client).give(sword);
        ask(*client, offerInTrade, SlotCount{OwnSlot(slotOf(sword)), 1});
    }
    hear();
    ask(b, takeBackFromTrade, SequenceUtil::sTrading + 1);
    server->held = {heartbeatAnswer};  // no client gets the new time, so player a seems to see the old offer
    server->advance(1500);
    EXPECT_EQ(ask(b, orders::agreeToTrade), 0);
    EXPECT_EQ(ask(a, orders::agreeToTrade), changedMeanwhile);
    EXPECT_EQ(bag(a).count(sword), 1);
    server->held = {};
    a.gate->sendHeart();  // asks for the time at once, and not only with the next regular heartbeat
    hear();
    EXPECT_EQ(ask(a, orders::agreeToTrade), 0);
    EXPECT_EQ(bag(b).count(sword), 2);
}

// Player b asks player a for a trade, and later player c does. When a says yes, his client still shows the name of b,
// so the answer doesn't count for c.
TEST_F(PackageShared, TheFirstWhoWantsToTradeHasTheAnswer) {
    constexpr int32_t partnerTrading = -2359;
    Client c;
    c.hear({orders::askToTrade, tradeAnswered});
    play(c, "zhao", "令狐冲");
    ask(c, beReady);
    ask(b, orders::askToTrade, role(a).record.id);
    EXPECT_EQ(ask(c, orders::askToTrade, role(a).record.id), partnerTrading);
    server->advance(31'000);
    EXPECT_EQ(ask(c, orders::askToTrade, role(a).record.id), 0);
    EXPECT_EQ(ask(a, answerTrade, 0), changedMeanwhile) << "the client of a still shows the name of b";
    hear();
    EXPECT_EQ(ask(a, answerTrade, 0), 0);
}

// Both leaders raise the level of the guild at the same time. The second command is refused: its sender wanted to pay
// for the level that the first one has bought already.
TEST_F(PackageShared, TwoLeadersPayForOneLevel) {
    demo::Guild& guild = foundGuildWithDeputy();
    guild.money = 10'000'000;
    EXPECT_EQ(ask(a, raiseGuildLevel), 0);
    EXPECT_EQ(ask(b, raiseGuildLevel), changedMeanwhile);
    EXPECT_EQ(*guild.lvl, 2);
    EXPECT_EQ(ask(a, raiseGuildLevel), 0) << "a player knows the changes that he made himself";
    hear();
    EXPECT_EQ(ask(b, raiseGuildLevel), 0);
    EXPECT_EQ(*guild.lvl, 4);
}

// A player who dissolves his guild gets no more news of it.
TEST_F(PackageShared, WhoDissolvesTheGuildHearsOfNoneAnyMore) {
    demo::Guild& guild = foundGuildWithDeputy();
    guild.posts[guild.leader] = demo::Guild::Elder;
    guild.leader = role(b).record.id;
    guild.posts[guild.leader] = demo::Guild::Leader;
    b.came.erase(newMembership);
    EXPECT_EQ(ask(b, dissolveGuild, std::string()), 0);
    ask(b, beReady);
    EXPECT_FALSE(b.came.contains(newMembership)) << "the client would show the dissolved guild";
}

// Player a has taken a sword out of the guild's store and put a better one into its slot. Player b still sees the first
// one, so he can neither take nor destroy the better one.
TEST_F(PackageShared, WhatLiesThereSinceIsNeitherTakenNorDestroyed) {
    demo::Guild& guild = foundGuildWithDeputy();
    constexpr int32_t place = SequenceUtil::shcCangku + 1, wholePile = 0;
    for (int32_t cid : {sword, betterSword}) bag(a).give(cid);
    ask(a, orders::putIntoGuildStore, OwnSlot(slotOf(sword)), 1);
    hear();
    role(b).get<demo::GuildMembership>().points = role(a).get<demo::GuildMembership>().points = 10'000;
    ask(a, takeFromGuildStore, OwnSlot(place), 1);
    ask(a, orders::putIntoGuildStore, OwnSlot(slotOf(betterSword)), 1);
    ASSERT_EQ(guild.store.at(place)->cid, betterSword);
    using SlotCounts = std::vector<std::array<int32_t, 2>>;
    EXPECT_EQ(ask(b, takeFromGuildStore, OwnSlot(place), 1), changedMeanwhile);
    EXPECT_EQ(ask(b, destroyStoredItems, SlotCounts{{place, 1}}), changedMeanwhile);
    EXPECT_EQ(ask(b, destroyStoredItems, SlotCounts{{wholePile, 0}}), 0);
    EXPECT_TRUE(guild.store.contains(place));
    hear();
    EXPECT_EQ(ask(b, destroyStoredItems, SlotCounts{{wholePile, 0}}), 0);
    EXPECT_TRUE(guild.store.empty());
}

// Player a changes the store every half second. Player b is told the changes all the same, and can take something out.
TEST_F(PackageShared, WhoIsAlwaysAtItKeepsNobodyElseWaiting) {
    demo::Guild& guild = foundGuildWithDeputy();
    role(b).get<demo::GuildMembership>().points = 10'000;
    for (int times = 0; times < 5; ++times) {
        bag(a).give(sword);
        EXPECT_EQ(ask(a, orders::putIntoGuildStore, OwnSlot(slotOf(sword)), 1), 0);
        server->advance(500);
    }
    EXPECT_TRUE(until([&] { return GlobalConfig::cipherTime() > startTime; }));
    EXPECT_EQ(ask(b, takeFromGuildStore, OwnSlot(guild.store.begin()->first), 1), 0);
}

}  // namespace

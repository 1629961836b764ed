// What hostile clients have got for nothing, asked for again: with the tables of the demo world.
#include "attack/commands.h"
#include "Bag.h"
#include "clone.h"
#include "Deeds.h"
#include "features/character/password/messages.h"
#include "features/chat/messages.h"
#include "features/forge/ronglian/messages.h"
#include "features/items/bag/messages.h"
#include "features/mall/auction/messages.h"
#include "Guilds.h"
#include "LocalServer.h"
#include "log.h"
#include "OnCommand.h"
#include "Team.h"

namespace {

struct PackageGreed : LocalServer {
    Client b;

    PackageGreed() {
        server.reset();
        options.set("files", inBuild("package")), options.set("day", 9);
        server = std::make_unique<demo::Server>(options);
        for (auto [first, end] : {std::pair(500100, 504000), std::pair(800000, 802000)})
            for (int32_t id = first; id < end; ++id) a.hear({id}), b.hear({id});
        play(a);
    }
    demo::Role& role(Client& client) { return *server->accounts.findRole(client.read<PlayerRecord>(500004).id); }
    int64_t things() {
        demo::Bag& bag = role(a).get<demo::Bag>();
        int64_t all = bag.count(4);
        for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items) all += item.counts;
        return all;
    }
    int32_t slotOf(int32_t cid) {
        for (const ItemRecord& item : role(a).get<demo::Bag>().list(SequenceUtil::sBag).items)
            if (item.cid == cid) return item.seq;
        return 0;
    }
    // What ten requests bring besides the first one.
    template <class... T> int64_t moreOf(int32_t command, const T&... body) {
        ask(a, command, body...);
        int64_t before = things();
        for (int times = 0; times < 10; ++times) ask(a, command, body...);
        return things() - before;
    }
};

TEST_F(PackageGreed, FindsEachRewardOnce) {
    demo::Role& own = role(a);
    own.record.lvl = 12;
    demo::did(own, demo::Deed::Reached, 12);
    for (int skill : {1, 2, 3}) demo::did(own, demo::Deed::Learned, skill);
    demo::did(own, demo::Deed::Used, 210200001, 10);
    EXPECT_EQ(moreOf(102502, 1, 2), 0) << "the prize for two tasks is due, and not the first task";
    EXPECT_EQ(moreOf(102505, 1, 0, 1), 0);

    constexpr int32_t core = 210208002;
    demo::Bag& bag = own.get<demo::Bag>();
    bag.add(core, 100);
    int32_t slot = slotOf(core);
    EXPECT_THROW(bag.take({{slot, 1}, {slot, 100}}, Went::HandedIn), std::exception);
    EXPECT_EQ(bag.count(core), 100) << "nothing is taken when not all of it is there";
    EXPECT_EQ(bag.take({{slot, 1}, {slot, 2}}, Went::HandedIn).at(0).counts, 3);
}

TEST_F(PackageGreed, FliesNowhereForNothing) {
    struct Goal {
        int32_t scene, level;
        bool isOpen;
    };
    constexpr Goal goals[] = {
        {20101, 100, false}, {23901, 100, false}, {19900, 100, false},  // made for who comes
        {14301, 100, false}, {14213, 100, false}, {15100, 100, false},  // for scrolls, VIPs, and who has signed up
        {10160, 1, false},   {30100, 100, false}, {999, 100, false},   {10160, 100, true}};
    for (const Goal& goal : goals) {
        role(a).record.lvl = goal.level;
        ask(a, 100141, goal.scene, int16_t{5}, int16_t{5}, 0);
        EXPECT_EQ(role(a).record.sceneId == goal.scene, goal.isOpen) << goal.scene;
    }
}

TEST_F(PackageGreed, LeavesNoMeaninglessNumbersBehind) {
    constexpr int32_t testersOrder = 199999, ofTests = 399000;
    std::string all;
    for (const auto& [command, answer] : demo::OnCommand::all())
        if (command != testersOrder && command < ofTests)
            Hostile::asking(Hostile::Veteran, Hostile::Unknown, command).appendTo(all);
    EXPECT_EQ(attack(all), "");
}

TEST_F(PackageGreed, WhoIsGoneIsGoneEverywhere) {
    play(b, "wang", "风清扬");
    demo::Role &own = role(a), &other = role(b);
    int64_t id = other.record.id;
    own.get<demo::Bag>().add(1, 10000);
    ask(a, 100501, TeamAims{});
    ask(b, 100507, own.record.id);
    ask(a, 100508, id, 1);
    ASSERT_EQ(demo::Team::of(other), demo::Team::of(own));
    ask(a, 100551, std::string("guild"), 0);
    demo::Guild& guild = server->get<demo::Guilds>().of(own);
    guild.isOpen = false;
    ask(b, 100552, std::string("guild"), 0);
    EXPECT_EQ(guild.applicants.size(), 1u);
    ask(b, 100704, std::vector<int64_t>{own.record.id});

    b.gate->close();
    until([&] { return !other.gate; });
    auto kept = server->accounts.findRole(id);
    ask(a, 100502);
    EXPECT_FALSE(demo::Team::of(*kept)) << "a disbanded team doesn't come back with him";
    enter(b, "wang");
    EXPECT_EQ(ask(b, 100003, 0), 0);
    EXPECT_TRUE(guild.applicants.empty());
    a.came.erase(801804);
    ask(a, 100009);
    EXPECT_FALSE(a.came.count(801804)) << "nobody wants to be his friend any more";
}

TEST_F(PackageGreed, KeepsWhatASecondPasswordGuards) {
    demo::Role& own = role(a);
    own.get<demo::Bag>().add(1, 100'000);
    ask(a, 100551, std::string("guild"), 0);
    int64_t before = own.record.yb;
    ask(a, 103410, std::string("seal"));
    own.lastLoginTime += 2;  // he has come back
    constexpr int32_t needed = 21060;
    EXPECT_EQ(ask(a, 102912, AuctionOffer{}), needed);
    EXPECT_EQ(ask(a, 100590, 20001, 1), needed);
    EXPECT_EQ(ask(a, 100629, 1, 90'000, 1), needed);
    EXPECT_EQ(own.record.yb, before);
    constexpr int32_t purse = 210200140;  // for the guild's funds
    own.get<demo::Bag>().add(purse);
    EXPECT_EQ(ask(a, 100304, UseItem{slotOf(purse), 1}), needed);
    EXPECT_EQ(own.get<demo::Bag>().count(purse), 1);
}

// A client may say again and again that it has loaded the scene in which he is.
TEST_F(PackageGreed, HasNothingOfComingTwice) {
    constexpr int32_t temple = 12300, hour = 3600;  // one may be there for an hour a day
    constexpr int32_t callsBoss = 210299011;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    ask(a, 100009);
    own.get<demo::Bag>().add(callsBoss);
    own.get<demo::Player>().travel(temple, {8, 22});
    EXPECT_NE(ask(a, 100304, UseItem{slotOf(callsBoss), 1}), 0) << "he is nowhere yet";
    ask(a, 100009);
    server->advance(hour * 1000 - 100);
    for (int times = 0; times < 5; ++times) ask(a, 100009), server->advance(900), server->step();
    EXPECT_NE(own.record.sceneId, temple);
}

TEST_F(PackageGreed, HearsNoOtherTeam) {
    constexpr int32_t heard = 901004;
    play(b, "wang", "风清扬");
    ask(a, 100501, TeamAims{});
    for (Client* client : {&a, &b}) {
        client->hear(*client->login, 900001), client->hear(*client->login, heard);
        connect(*client->login, demo::Door::Chat);
        client->login->Send(400001, ChatEnterGame{.id = role(*client).record.id});
        until([&] { return role(*client).chat; });
        client->login->Send(400005, std::string("云中鹤"));
    }
    a.login->Send(401004, std::string("我们走"));
    EXPECT_TRUE(until([&] { return a.came.count(heard); }));
    for (int frames = 0; frames < 20; ++frames) frame();
    EXPECT_FALSE(b.came.count(heard));
}

TEST_F(PackageGreed, HearsNoWhispersToOthers) {
    Client intruder;
    for (Client* client : {&a, &intruder}) {
        client->hear(*client->login, 900001);
        connect(*client->login, demo::Door::Chat);
        client->login->Send(400001, ChatEnterGame{.id = role(a).record.id});
        until([&] { return role(a).chat; });
    }
    expectLog("连接错误"), expectLog("connectError");
    EXPECT_TRUE(until([&] { return !intruder.login->IsConnect(); }));
    EXPECT_TRUE(a.login->IsConnect());
}

}  // namespace

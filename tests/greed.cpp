// What hostile clients have got for nothing, asked for again: with the tables of the demo world.
#include "Asked.h"
#include "attack/commands.h"
#include "Bag.h"
#include "clone.h"
#include "combat/events.h"
#include "combat/messages.h"
#include "Deeds.h"
#include "Duels.h"
#include "Dungeons.h"
#include "features/activities/frame/events.h"
#include "features/activities/frame/messages.h"
#include "features/character/password/messages.h"
#include "features/chat/messages.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/castle/events.h"
#include "features/crossserver/castle/messages.h"
#include "features/crossserver/duels/events.h"
#include "features/crossserver/season/messages.h"
#include "features/dungeons/defence/events.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/events.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/messages.h"
#include "features/forge/ronglian/messages.h"
#include "features/goals/achievements/messages.h"
#include "features/goals/road/events.h"
#include "features/guild/city/messages.h"
#include "features/guild/events.h"
#include "features/guild/messages.h"
#include "features/guild/window/events.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/mall/auction/messages.h"
#include "features/social/friends/events.h"
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/tracker/events.h"
#include "Fighter.h"
#include "gamedata/events.h"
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
#include "screens/widgets/events.h"
#include "Skills.h"
#include "Tasks.h"
#include "Team.h"
#include "Web.h"
#include "world/notices/messages.h"
#include "world/player/messages.h"
#include "world/replication/messages.h"

#include <ctime>

namespace {

struct PackageGreed : PackageServer {
    int64_t things() {
        demo::Bag& bag = role(a).get<demo::Bag>();
        int64_t all = bag.count(4);
        for (const ItemRecord& item : bag.list(SequenceUtil::sBag).items) all += item.counts;
        return all;
    }
    // The only one in the camp.
    demo::Living& cart() {
        for (const auto& thing : server->world.scene(10200)->things)
            if (auto* living = thing->as<demo::Living>(); living && !living->master() && !living->as<demo::Monster>())
                return *living;
        throw std::runtime_error("nobody escorts a cart");
    }
    // What ten requests bring besides the first one.
    template <class Command, class... T> int64_t moreOf(const Command& command, const T&... body) {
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
    EXPECT_EQ(moreOf(Events::send_zhengfu_award, 1, 2), 0) << "the prize for two tasks is due, and not the first task";
    EXPECT_EQ(moreOf(claimAchievement, 1, 0, 1), 0);
    EXPECT_NE(ask(a, Events::S_lvlAward, 1'900'000'000), 0) << "no task has that number";

    constexpr int32_t core = 210208002;
    demo::Bag& bag = own.get<demo::Bag>();
    bag.give(core, 100);
    OwnSlot slot(slotOf(core));
    EXPECT_THROW(bag.take({{slot, 1}, {slot, 100}}, Went::HandedIn), std::exception);
    EXPECT_EQ(bag.count(core), 100) << "nothing is taken when not all of it is there";
    EXPECT_EQ(bag.take({{slot, 1}, {slot, 2}}, Went::HandedIn).at(0).counts, 3);
}

TEST_F(PackageGreed, IsRewardedForTheGiantOfTheCubeThreeTimesADay) {
    constexpr int32_t giant = 500968031, ticket = 210200103, ticketsForTheFirstPlace = 2;
    for (int times = 0; times < 5; ++times) demo::did(role(a), demo::Deed::Killed, giant);
    EXPECT_EQ(role(a).get<demo::Bag>().count(ticket), 3 * ticketsForTheFirstPlace);
}

TEST_F(PackageGreed, FliesNowhereForNothing) {
    struct Goal {
        int32_t scene, level;
        bool isOpen;
    };
    constexpr Goal goals[] = {
        {20101, 100, false}, {23901, 100, false}, {19900, 100, false},  // made for who comes
        {14301, 100, false}, {14213, 100, false}, {15100, 100, false},  // for scrolls, VIPs, and who has signed up
        {10904, 100, false}, {10160, 1, false},   {30100, 100, false},  // behind a paid door, too early, and a battle
        {999, 100, false},   {10160, 100, true}};
    for (const Goal& goal : goals) {
        role(a).record.lvl = goal.level;
        ask(a, flyToPlace, goal.scene, int16_t{5}, int16_t{5}, 0);
        EXPECT_EQ(role(a).record.sceneId == goal.scene, goal.isOpen) << goal.scene;
    }
}

TEST_F(PackageGreed, LeavesNoMeaninglessNumbersBehind) {
    constexpr int32_t ofTests = 399000;
    std::string all;
    for (const auto& [command, answer] : demo::OnCommand::all())
        if (command != orderAsTester.id && command < ofTests)
            Hostile::asking(Hostile::Veteran, Hostile::Unknown, command).appendTo(all);
    EXPECT_EQ(attack(all), "");
}

TEST_F(PackageGreed, WhoIsGoneIsGoneEverywhere) {
    play(b, "wang", "风清扬");
    demo::Role &own = role(a), &other = role(b);
    int64_t id = other.record.id;
    own.get<demo::Bag>().give(1, 10000);
    ask(a, Events::creat_team_data, 0, 0);
    ask(b, Events::s_shenq_team, own.record.id);
    ask(a, Events::tong_team, id, 1);
    auto team = demo::Team::of(own);
    ASSERT_EQ(demo::Team::of(other), team);
    constexpr int64_t applicant = 7;
    team->applicants = {applicant};
    EXPECT_NE(ask(b, refuseApplicant, applicant), 0) << "only who leads sends him away";
    EXPECT_EQ(std::exchange(team->applicants, {}).size(), 1u);
    ask(a, foundGuild, std::string("guild"), 0);
    demo::Guild& guild = server->get<demo::Guilds>().of(own);
    guild.isOpen = false;
    ask(b, Events::s_jionhc, std::string("guild"), 0);
    EXPECT_EQ(guild.applicants.size(), 1u);
    ask(b, Events::s_addfriend, std::vector<int64_t>{own.record.id});

    b.gate->close();
    until([&] { return !other.gate; });
    auto kept = server->accounts.findRole(id);
    ask(a, Events::s_destroy_team);
    EXPECT_FALSE(demo::Team::of(*kept)) << "a disbanded team doesn't come back with him";
    enter(b, "wang");
    EXPECT_EQ(ask(b, removeRole, 0), 0);
    EXPECT_TRUE(guild.applicants.empty());
    a.hear({Events::s_friendsend});
    ask(a, Events::s_friendsend);
    EXPECT_TRUE(a.read<std::vector<FriendVO>>(Events::s_friendsend).empty())
        << "nobody wants to be his friend any more";
}

TEST_F(PackageGreed, KeepsWhatASecondPasswordGuards) {
    demo::Role& own = role(a);
    own.get<demo::Bag>().give(1, 100'000);
    ask(a, foundGuild, std::string("guild"), 0);
    int64_t before = own.record.yb;
    ask(a, setSecondPassword, std::string("seal"));
    own.lastLoginTime += 2;  // he has come back
    constexpr int32_t needed = 21060;
    EXPECT_EQ(ask(a, offerInAuction, AuctionOffer{}), needed);
    EXPECT_EQ(ask(a, Events::s_juanxian, OwnSlot(20001), 1), needed);
    EXPECT_EQ(ask(a, Events::s_sendhongbao, 1, 90'000, 1), needed);
    EXPECT_EQ(own.record.yb, before);
    constexpr int32_t purse = 210200140;  // for the guild's funds
    own.get<demo::Bag>().give(purse);
    EXPECT_EQ(ask(a, useItem, UseItem{OwnSlot(slotOf(purse)), 1}), needed);
    EXPECT_EQ(own.get<demo::Bag>().count(purse), 1);
}

// A client may say again and again that it has loaded the scene in which he is.
TEST_F(PackageGreed, HasNothingOfComingTwice) {
    constexpr int32_t temple = 12300, hour = 3600;  // one may be there for an hour a day
    constexpr int32_t callsBoss = 210299011;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    ask(a, beReady);
    own.get<demo::Bag>().give(callsBoss);
    own.get<demo::Player>().travel(temple, {8, 22});
    EXPECT_NE(ask(a, useItem, UseItem{OwnSlot(slotOf(callsBoss)), 1}), 0) << "he is nowhere yet";
    ask(a, beReady);
    server->advance(hour * 1000 - 100);
    for (int times = 0; times < 5; ++times) {
        ask(a, beReady);
        server->advance(900);
        server->step();
    }
    EXPECT_NE(own.record.sceneId, temple);
}

TEST_F(PackageGreed, HearsNoOtherTeam) {
    play(b, "wang", "风清扬");
    ask(a, Events::creat_team_data, 0, 0);
    for (Client* client : {&a, &b}) {
        client->hear(*client->login, joinChat);
        client->hear(*client->login, sayToTeam);
        connect(*client->login, demo::Door::Chat);
        client->login->Send(joinChat, chatEntry(role(*client).record));
        until([&] { return role(*client).chat; });
        client->login->Send(tellChatTeam, std::string("云中鹤"));
    }
    a.login->Send(sayToTeam, std::string("我们走"));
    EXPECT_TRUE(until([&] { return a.came.count(sayToTeam); }));
    for (int frames = 0; frames < 20; ++frames) frame();
    EXPECT_FALSE(b.came.count(sayToTeam));
}

TEST_F(PackageGreed, HearsNoWhispersToOthers) {
    Client early, late;  // one comes before the player does, and doesn't know where he stands
    ChatEnterGame guess = chatEntry(role(a).record);
    guess.px = 50;
    expectLog("连接错误");
    expectLog("connectError");
    for (auto [client, entry] : {std::pair(&early, guess), std::pair(&a, chatEntry(role(a).record)),
                                 std::pair(&late, chatEntry(role(a).record))}) {
        client->hear(*client->login, joinChat);
        connect(*client->login, demo::Door::Chat);
        client->login->Send(joinChat, entry);
        EXPECT_TRUE(until([&] { return client == &a ? role(a).chat != nullptr : !client->login->IsConnect(); }));
        server->advance(6000);
    }
    EXPECT_TRUE(a.login->IsConnect());
}

// Somebody who stands beside him was quicker, and doesn't give up.
TEST_F(PackageGreed, SharesHisChatWithNobody) {
    Client thief;
    for (Client* client : {&a, &thief}) client->hear(*client->login, joinChat);
    expectLog("连接错误");
    expectLog("connectError");
    auto claim = [&](Client& client) {
        connect(*client.login, demo::Door::Chat);
        client.login->Send(joinChat, chatEntry(role(a).record));
        for (int frames = 0; frames < 5; ++frames) frame();
    };
    claim(thief);
    EXPECT_TRUE(thief.login->IsConnect());
    for (int tries = 0; tries < 2; ++tries) {
        server->advance(1500);
        claim(a);
        EXPECT_FALSE(thief.login->IsConnect() || a.login->IsConnect()) << tries;
        server->advance(1500);
        claim(thief);
    }
    server->advance(3000);
    claim(a);
    EXPECT_TRUE(role(a).chat && a.login->IsConnect()) << "he is alone now";
}

// Who logs in ends the other link of his account, with all that it has still to say.
TEST_F(PackageGreed, SaysNothingMoreOnAnEndedLink) {
    play(b, "wang", "风清扬");
    b.gate->close();
    std::string commands;
    auto say = [&](auto command, const auto&... body) {
        writeFrame(commands, Outgoing(command, body...).message(), startTime);
    };
    say(enterGate, EnterRequest{{"wang", "k", "1", 2, 0}, 2, "", ""});
    for (int times = 0; times < 3000; ++times) times % 100 ? say(heartbeat) : say(chooseRole, 0);
    say(makeRole, NewRole{"late", 1, 1});
    Socket link;
    link.connect("127.0.0.1", server->port(demo::Door::Gate), std::chrono::seconds(5));
    link.poll();
    link.send(commands);
    frame();
    enter(b, "wang");
    b.gate->close();
    for (int frames = 0; frames < 30; ++frames) frame();
    EXPECT_FALSE(server->accounts.findRole("late"));
}

TEST_F(PackageGreed, StrikesNobodyWhomHisClientLeavesAlone) {
    struct Case {
        const char* where;
        Cell cell;
        int32_t level, mode;
        bool isHurt;
    };
    constexpr Cell square{29, 24}, road{10, 22};
    constexpr int32_t peace = 0, all = 1, camp = 10200;
    constexpr Case cases[] = {{"on the road", road, 60, all, true},
                              {"in a safe place", square, 60, all, false},
                              {"in peace", road, 60, peace, false},
                              {"a newcomer", road, 1, all, false}};
    play(b, "wang", "风清扬");
    demo::Role &own = role(a), &victim = role(b);
    own.record.lvl = 60;
    for (const Case& one : cases) {
        victim.record.lvl = one.level;
        own.record.fightState = one.mode;
        for (Client* client : {&a, &b}) {
            role(*client).get<demo::Player>().travel(camp, one.cell);
            ask(*client, beReady);
        }
        int64_t before = victim.record.hp = victim.record.maxhp;
        AttackGo blow{411000001,         1, {victim.record.px, victim.record.py}, {own.record.px, own.record.py}, 1,
                      {victim.record.id}};
        for (int times = 0; times < 10 && victim.record.hp == before; ++times) {
            server->advance(1500);
            ask(a, beginBlow, blow);
            ask(a, landBlow, blow);
        }
        EXPECT_EQ(victim.record.hp < before, one.isHurt) << one.where;
    }
}

// He has left one scene, and his client says nothing of the next one.
TEST_F(PackageGreed, EndsNothingBetweenTwoScenes) {
    expectLog("than declared");
    constexpr int32_t flag = 10, firstOfPlay = 100100, lastOfPlay = 199998;
    Writer body;
    body(flag, 0, 0, 0, 0, 0);
    for (const auto& [command, answer] : demo::OnCommand::all()) {
        if (command < firstOfPlay || command > lastOfPlay) continue;
        demo::Player& player = role(a).get<demo::Player>();
        player.travel(MAP_WOOD, {12, 14});
        player.states[flag] = {};
        ASSERT_FALSE(player.scene) << command;
        a.gate->Send(Message{{command}, body.bytes});
        for (int frames = 0; frames < 3; ++frames) frame();
    }
    ask(a, beReady);
    EXPECT_TRUE(role(a).get<demo::Player>().scene);
}

TEST_F(PackageGreed, HasNoMoreThanTwoHandsTwoFeetAndAMouth) {
    ask(a, beReady);
    AttackGo blow{411000001, 1, {}, {}, 1, {}};
    int blows = 0, lines = 0, steps = 0;
    for (int times = 0; times < 50; ++times) {
        blows += !ask(a, beginBlow, blow);
        lines += !ask(a, speakInCamp, CampSpeech{0, "来"});
    }
    EXPECT_LE(blows, 5) << "what a slow line has held up comes at once, and no more";
    EXPECT_LE(lines, 5);
    const PlayerRecord& own = role(a).record;
    for (a.came.erase(goStep); !a.came.count(goStep) && steps < 50; ++steps) {
        int16_t aside = steps % 2 ? -1 : 1;
        a.gate->Send(goStep, PlayerGo{INT16_MAX, {{static_cast<int16_t>(own.px + aside), own.py}}});
        for (int frames = 0; frames < 3; ++frames) frame();
    }
    constexpr int heldUp = 11;  // in three seconds
    EXPECT_TRUE(heldUp <= steps && steps <= heldUp + 3) << steps;
}

int hits = 0;
const demo::OnHurt counted([](demo::Living&, int64_t, demo::Player&) { ++hits; });

TEST_F(PackageGreed, HitsNobodyTwiceWithOneBlow) {
    constexpr int32_t wide = 411000011, burns = 411000006, monster = 500930030;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    own.get<demo::Skills>().list();
    ask(a, beReady);
    demo::Player& player = own.get<demo::Player>();
    const demo::Monster& target = player.scene->spawn(monster, player.scene->openNear(player.cell()));
    constexpr int blows = 5;
    for (int times = hits = 0; times < blows; ++times) {
        server->advance(11'000);
        own.record.mp = own.record.maxmp;
        own.record.hp = own.record.maxhp;
        AttackGo blow{wide, 0, {target.px, target.py}, {player.px, player.py}, 1, {target.id, target.id, target.id}};
        EXPECT_EQ(ask(a, beginBlow, blow), 0);
        ask(a, landBlow, blow);
    }
    EXPECT_TRUE(0 < hits && hits <= blows) << hits;
    EXPECT_NE(ask(a, useBuff, wide), 0) << "that one doesn't burn on a blade";
    EXPECT_EQ(ask(a, useBuff, burns), 0);
}

TEST_F(PackageGreed, StaysDownInTheContest) {
    constexpr int32_t contest = 30400, onTheSpot = 1, inTheVillage = 0;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    EXPECT_EQ(ask(a, Events::into_Battlefield, contest), 0);
    ask(a, beReady);
    server->advance(20'000);
    frame();
    demo::Player& player = own.get<demo::Player>();
    demo::hurt(player, own.record.maxhp * 100, demo::Hurt::Plain, player);
    EXPECT_NE(ask(a, Events::player_fuhuo, onTheSpot), 0);
    EXPECT_EQ(ask(a, Events::player_fuhuo, inTheVillage), 0);
    EXPECT_NE(ask(a, Events::into_Battlefield, contest), 0) << "nor does he come back";
}

// The clock was a month ahead for a while.
TEST_F(PackageGreed, IsShutOutForNoLongerThanWasMeant) {
    constexpr int32_t month = 30 * 86400, treasure = 24300;
    const std::string seal = "seal";
    ask(a, setSecondPassword, seal);
    restart(a, month);
    role(a).record.lvl = 60;
    for (int wrong = 0; wrong < 5; ++wrong) ask(a, enterSecondPassword, std::string("wrong"));
    EXPECT_NE(ask(a, enterSecondPassword, seal), 0);
    EXPECT_EQ(ask(a, enterDungeon, treasure), 0);
    ask(a, beReady);
    for (const auto& thing : std::vector(role(a).get<demo::Player>().scene->things))
        if (auto* monster = thing->as<demo::Monster>())
            demo::hurt(*monster, monster->maxhp, demo::Hurt::Plain, role(a).get<demo::Player>());
    ask(a, listLines);  // what was said before it has come
    EXPECT_GT(a.read<int32_t>(returnTimeChanged), server->seconds());
    restart(a, -month);
    EXPECT_EQ(ask(a, enterSecondPassword, seal), 0);
    EXPECT_EQ(a.read<int32_t>(returnTimeChanged), 0);
}

TEST_F(PackageGreed, KeepsNoFruitForEver) {
    constexpr int32_t basket = 210299012, day = 86400;
    ask(a, beReady);
    role(a).get<demo::Bag>().give(basket);
    for (int days = 0; days < 4; ++days) {
        EXPECT_EQ(role(a).get<demo::Bag>().count(basket), days < 3) << days;
        if (days == 3) break;
        a.came.erase(itemFell);
        EXPECT_EQ(ask(a, throwAwayItem, OwnSlot(slotOf(basket))), 0);
        ASSERT_TRUE(until([&] { return a.came.count(itemFell); }));
        EXPECT_EQ(ask(a, pickUpItem, a.read<ToolFalls>(itemFell).id), 0);
        server->advance(day * int64_t{1000});
        ask(a, beReady);
    }
}

TEST_F(PackageGreed, LosesNoStory) {
    auto story = role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_truck);
    ASSERT_TRUE(story);
    EXPECT_NE(ask(a, Events::S_quitPrestigeTask, story->id), 0);
    EXPECT_TRUE(role(a).get<demo::Tasks>().ofType(TaskTrackItemVO::T_truck));
}

// The first of a ranking without players isn't always the champion.
TEST_F(PackageGreed, KnowsNoChampionBeforehand) {
    constexpr int64_t month = 30 * int64_t{86'400'000}, perDivision = 100;
    std::set<int64_t> champions;
    server->advance(16 * month / 30);  // the end of September
    for (int months = 0; months < 6; ++months, server->advance(month)) {
        ask(a, listChampions);
        for (const PlayerCard& card : a.read<std::vector<PlayerCard>>(listChampions))
            champions.insert(card.id % perDivision);
    }
    EXPECT_GT(champions.size(), 3u);
}

// The castle was free when the siege began. Somebody has taken it since, and the server begins anew.
struct PackageGreedInSiege : PackageGreed {
    static constexpr int32_t castle = 42002;
    PackageGreedInSiege() {
        constexpr int32_t monster = 500910004, opening = 300, first = 6;
        options.set("day", first);
        server->setDay(first);
        play(b, "wang", "风清扬");
        for (Client* client : {&a, &b}) {
            role(*client).get<demo::Bag>().give(1, 10'000);
            role(*client).record.lvl = 60;
            ask(*client, beReady);
            ask(*client, foundGuild, std::string(client == &a ? "青云" : "白云"), 0);
        }
        role(b).get<demo::Player>().travel(castle, {28, 38});
        ask(b, beReady);
        demo::did(role(b), demo::Deed::Killed, monster);
        for (int seconds = 0; seconds < opening + 5; ++seconds) {
            server->advance(1000);
            frame();
        }
        b.gate->close();
    }
    int64_t letters(const char* title) {
        return std::ranges::count(role(b).get<demo::Mailbox>().letters, title, &demo::Mailbox::Letter::title);
    }
};

TEST_F(PackageGreedInSiege, StaysThereWhileItGoesOn) {
    restart(a, 60);
    demo::Player& player = role(a).get<demo::Player>();
    EXPECT_NO_THROW(player.travel(castle, {28, 38}));
    constexpr int32_t isRunning = 215347;
    EXPECT_EQ(ask(a, Events::applytolvekgongcheng), isRunning) << "and nobody can sign up for it any more";
}

TEST_F(PackageGreedInSiege, HasNothingBeforeItIsDecided) {
    restart(a, 60);
    play(b, "wang");
    ask(b, beReady);
    for (int seconds = 0; seconds < 65; ++seconds) {
        server->advance(1000);
        frame();
    }
    EXPECT_EQ(letters("王城奖励"), 0) << "he is only ahead";
    b.gate->close();
    restart(a, 4 * 3600);
    EXPECT_EQ(letters("王城争霸"), 1) << "it was over meanwhile";
}

TEST_F(PackageGreedInSiege, WinsItOnce) {
    play(b, "wang");
    ask(b, beReady);
    server->advance((demo::secondsUntil(*server, 2130) - 5) * 1000);
    for (int seconds = 0; seconds < 10; ++seconds) {
        server->advance(1000);
        frame();
    }
    ask(b, askThrone);
    EXPECT_EQ(b.read<ThroneRecord>(askThrone).count, 1);
}

// Whoever signs up first and deletes himself takes nobody else's battle away.
TEST_F(PackageGreed, LeavesTheSiegeToOthers) {
    constexpr int32_t siege = 30600;
    play(b, "wang", "风清扬");
    ask(a, beReady);
    ask(b, beReady);
    ask(a, joinBattleground, siege, 1);
    int64_t id = role(a).record.id;
    a.gate->close();
    until([&] { return !server->accounts.findRole(id)->gate; });
    enter(a);
    EXPECT_EQ(ask(a, removeRole, 0), 0);
    ask(b, joinBattleground, siege, 1);
    server->advance(6000);
    EXPECT_TRUE(until([&] { return b.came.count(matchFound); }));
}

TEST_F(PackageGreed, SpendsNothingThatComesBack) {
    constexpr int32_t price = 50, ware = 210205013;  // sold for ingots
    play(b, "wang", "风清扬");
    demo::Role &own = role(a), &friendly = role(b);
    own.get<demo::Bag>().give(1, 10'000);
    ask(a, foundGuild, std::string("guild"), 0);
    int32_t before = own.get<demo::Effort>().spent;
    ask(a, Events::s_sendhongbao, 1, price, 1);
    EXPECT_EQ(ask(a, Events::s_getHongbao, server->get<demo::Guilds>().of(own).packets.back().shown.id), 0);
    EXPECT_EQ(own.get<demo::Effort>().spent, before);

    own.get<demo::Bag>().give(ware, 1);
    friendly.get<demo::Bag>().give(ItemConst::YBjuan, price);
    int64_t ingots = own.record.yb, vouchers = own.get<demo::Bag>().count(1) - ingots;
    EXPECT_EQ(ask(a, offerInAuction, AuctionOffer{ware, OwnSlot(slotOf(ware)), price, 1}), 0);
    AuctionDeal deal{0, static_cast<int32_t>(offerSlots + own.record.id % 100000 * 10000 + 1), 1, 0, 0};
    EXPECT_NE(ask(a, buyFromAuction, deal), 0) << "nobody buys from himself";
    EXPECT_NE(ask(b, buyFromAuction, deal), 0) << "vouchers are for nobody else";
    friendly.get<demo::Bag>().give(1, price);
    EXPECT_EQ(ask(b, buyFromAuction, deal), 0);
    EXPECT_EQ(own.record.yb, ingots + price);
    EXPECT_EQ(own.get<demo::Bag>().count(1) - own.record.yb, vouchers);

    ask(a, Events::s_sendhongbao, 1, price, 5);
    ask(a, dissolveGuild, std::string());
    const auto& items = own.get<demo::Mailbox>().letters.back().items;
    EXPECT_TRUE(items.size() == 1 && items[0].count == price) << "nobody has taken any of it";
}

TEST_F(PackageGreed, FightsWhatItIsPaidFor) {
    constexpr int32_t duel = 30601, seal = 20900, times = 2;
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) ask(*client, beReady);
    for (Client* client : {&a, &b}) EXPECT_EQ(ask(*client, joinBattleground, duel, 1), 0);
    for (int round = 0; round < 10; ++round) EXPECT_NE(ask(round % 2 ? a : b, joinBattleground, duel, 1), 0);
    server->advance(22'000);
    for (int frames = 0; frames < 5; ++frames) frame();
    for (Client* client : {&a, &b}) EXPECT_EQ(role(*client).get<demo::Duellist>().season.fights, 0);

    demo::Role& own = role(a);
    own.record.lvl = 60;
    own.record.yb = 10'000;
    ask(a, enterDungeon, seal);
    ask(a, beReady);
    for (int round = 0; round < 5; ++round) {
        a.gate->Send(finishDefence);
        ask(a, Events::s_awadFengMo, 0, 0);
    }
    EXPECT_EQ(own.get<demo::Dungeons>().of(seal).runs, times);
}

TEST_F(PackageGreed, PaysForWhatItHasOtherwise) {
    constexpr int32_t ruins = 25300, entry = 100, stone = 210204023, setIn = 11001;
    demo::Role& own = role(a);
    own.record.lvl = 60;
    ask(a, beReady);
    own.get<demo::Dungeons>().cleared[ruins] = 1;
    own.record.yb = entry;
    EXPECT_EQ(ask(a, Events::s_saodang, ruins, 0), 0);
    EXPECT_NE(ask(a, Events::s_saodang, ruins, 0), 0) << "who is through pays as who goes there";

    own.get<demo::Bag>().change({.seq = setIn, .cid = stone});
    EXPECT_NE(ask(a, Events::depositItem, OwnSlot(setIn), 1), 0) << "stones are taken out by a charm";

    constexpr int64_t hours = 10 * 3600'000;
    server->advance(hours);
    frame();
    ask(a, askOffline);
    EXPECT_LT(a.read<OfflineHook>(askOffline).seconds, 120) << "he was here";
}

TEST_F(PackageGreed, RobsThreeCartsADay) {
    constexpr int32_t escort = 710000001, perDay = 3, plain = 411000001, enough = -3809;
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
    for (int robbed = 0; robbed <= perDay; ++robbed) {
        Client& owner = robbed < perDay ? b : c;
        int64_t coins = role(owner).get<demo::Bag>().count(4);
        ASSERT_EQ(ask(owner, Events::s_accpet, escort), 0);
        EXPECT_EQ(role(owner).get<demo::Bag>().count(4) > coins, robbed % perDay > 0) << "what was left of the last";
        int64_t before = things();
        AttackGo blow{.skillId = plain, .targets = {cart().id}};
        EXPECT_EQ(ask(a, beginBlow, blow), robbed == perDay ? enough : 0) << "else its owner would lose it for nothing";
        demo::hurt(cart(), cart().hp, demo::Hurt::Plain, role(a).get<demo::Player>());
        EXPECT_EQ(things() > before, robbed < perDay) << robbed;
    }
    auto& bag = role(c).get<demo::Bag>();
    int64_t coins = bag.count(4);
    bag.give(1, 100);
    EXPECT_EQ(ask(c, Events::s_awarddart, 2), 0);
    EXPECT_EQ(bag.count(4), coins + 3 * 1050) << "what is left, three times";
    EXPECT_NE(ask(c, Events::s_awarddart, 0), 0) << "he has had it";
}

TEST_F(PackageGreed, PoisonEndsACartAndNothingElse) {
    constexpr int32_t escort = 710000001, poisoned = 14;
    role(a).record.lvl = 60;
    ask(a, beReady);
    ask(a, Events::s_accpet, escort);
    auto isThere = [&] { return role(a).record.dartState == 1; };
    ASSERT_TRUE(isThere());
    demo::affect(cart(), poisoned, 100, 60, role(a).get<demo::Player>());
    for (int seconds = 0; seconds < 3; ++seconds) {
        server->advance(1000);
        frame();
    }
    EXPECT_FALSE(isThere());
}

// An hour that one may be in the temple belongs to its day.
TEST_F(PackageGreed, LosesNoTimeAtMidnight) {
    constexpr int32_t temple = 12300;
    constexpr int64_t minute = 60'000;
    role(a).record.lvl = 60;
    ask(a, beReady);
    server->advance((demo::Server::startOf(server->date() + 1) - server->seconds()) * int64_t{1000} - 50 * minute);
    role(a).get<demo::Player>().travel(temple, {8, 22});
    ask(a, beReady);
    for (auto [minutes, isThere] : {std::pair(65, true), std::pair(40, true), std::pair(10, false)}) {
        server->advance(minutes * minute);
        for (int frames = 0; frames < 3; ++frames) frame();
        EXPECT_EQ(role(a).record.sceneId == temple, isThere) << server->seconds();
    }
}

TEST_F(PackageGreed, StaysNowhereBehindClosedDoors) {
    constexpr int32_t ring = 11900, closes = 23 * 3600;
    role(a).record.lvl = 60;
    ask(a, beReady);
    server->advance((demo::Server::startOf(server->date()) + closes - 60 - server->seconds()) * int64_t{1000});
    role(a).get<demo::Player>().travel(ring, {28, 38});
    ask(a, beReady);
    for (bool isOpen : {true, false}) {
        server->advance(45'000);
        frame();
        EXPECT_EQ(role(a).record.sceneId == ring, isOpen);
    }
}

TEST_F(PackageGreed, HoldsNoVeinWithAFullBag) {
    constexpr int32_t vein = 509000003, sword = 101000001;
    ask(a, beReady);
    const demo::Player& player = role(a).get<demo::Player>();
    auto& plant = player.scene->add<demo::Plant>(server->newId(), vein, player.cell());
    while (role(a).get<demo::Bag>().hasRoom()) role(a).get<demo::Bag>().give(sword);
    ASSERT_EQ(ask(a, beginGathering, GatherRequest{plant.id, 0}), 0);
    server->advance(5000);
    EXPECT_NE(ask(a, finishGathering, plant.id), 0);
    EXPECT_EQ(plant.gatherer, 0);
}

TEST_F(PackageGreed, GuessesNoCode) {
    auto page = *demo::OnPage::find("sdkapi.php");
    auto asks = [&](const char* action, const std::string& code) {
        page(*server, Value::object({{"userid", "li"}, {"ac", action}, {"username", "13800000000"}, {"code", code}}));
    };
    asks("checkcode", "");
    std::string letter = role(a).get<demo::Mailbox>().letters.back().text;
    std::string code = letter.substr(letter.find_first_of("0123456789"), 6);
    for (int wrong = 0; wrong < 5; ++wrong) asks("bind", "0");
    size_t letters = role(a).get<demo::Mailbox>().letters.size();
    asks("bind", code);
    EXPECT_EQ(role(a).get<demo::Mailbox>().letters.size(), letters) << "who has bound it is thanked";
}

TEST_F(PackageGreed, StaysWithinReach) {
    ask(a, beReady);
    const demo::Player& player = role(a).get<demo::Player>();
    for (int16_t far : {int16_t{300}, int16_t{-300}}) {
        EXPECT_EQ(ask(a, flyToPlace, role(a).record.sceneId, far, far, 0), 0);
        EXPECT_TRUE(player.scene->isOpen(player.cell())) << far;
    }
    for (const auto& [name, file] : table("mmp").fields()) {
        auto grid = Grid::read(file.view());
        ASSERT_TRUE(grid) << name.s();
        std::vector<Cell> reached{{static_cast<int>(grid->flags.find(Grid::FLAG_WALK)) / grid->yLen,
                                   static_cast<int>(grid->flags.find(Grid::FLAG_WALK)) % grid->yLen}};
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

TEST_F(PackageGreed, WinsNoDuelElsewhere) {
    constexpr int32_t duel = 30601, practice = 24400, camp = 10200, toBegin = 21, patience = 22;
    play(b, "wang", "风清扬");
    auto pass = [&](int32_t seconds) {
        while (seconds--) {
            server->advance(1000);
            frame();
        }
    };
    auto goHome = [&](Client& client) {
        role(client).get<demo::Player>().travel(camp, {10, 22});
        ask(client, beReady);
    };
    const demo::Duellist& other = role(b).get<demo::Duellist>();
    int32_t wins = 0;
    for (const char* trick : {"beats somebody else", "doesn't say that he has come", "flies away", "comes and goes"}) {
        for (Client* client : {&a, &b}) {
            role(*client).record.lvl = 60;
            goHome(*client);
        }
        for (Client* client : {&a, &b}) ask(*client, joinBattleground, duel, 1);
        bool isElsewhere = !wins, flies = wins == 2, isRestless = wins == 3;
        if (isElsewhere) {
            ASSERT_EQ(ask(a, enterDungeon, practice), 0);
            ask(a, beReady);
            killAll(role(a).get<demo::Player>());
        } else ask(a, Events::MobileKuaFuIntoBattleground, duel);
        ask(b, Events::MobileKuaFuIntoBattleground, duel);
        ask(b, beReady);
        if (flies || isRestless) ask(a, beReady);
        pass(toBegin);
        if (flies) {
            EXPECT_NE(ask(a, flyToPlace, duel, int16_t{5}, int16_t{5}, 0), 0) << "nobody gets out of reach within it";
            role(a).get<demo::Player>().travel(camp, {10, 22});
        }
        for (int times = 0; isRestless && times < 2; ++times) {
            a.gate->close();
            pass(patience / 2);
            play(a);
            ask(a, beReady);
        }
        pass(flies ? 2 : isRestless ? 0 : patience);
        EXPECT_EQ(other.season.wins, ++wins) << trick;
        EXPECT_EQ(other.season.fights, wins) << trick;
    }
    const demo::Duellist& own = role(a).get<demo::Duellist>();
    int32_t before = own.season.wins;
    for (Client* client : {&a, &b}) {
        goHome(*client);
        ask(*client, joinBattleground, duel, 1);
    }
    for (Client* client : {&a, &b}) {
        ask(*client, Events::MobileKuaFuIntoBattleground, duel);
        ask(*client, beReady);
    }
    pass(toBegin);
    for (Client* client : {&a, &b}) client->gate->close();
    pass(patience);
    EXPECT_EQ(other.season.fights, wins + 1);
    EXPECT_EQ(own.season.wins + other.season.wins, before + wins) << "neither of them was there";
}

TEST_F(PackageGreed, EmptiesAStoreInNoTime) {
    role(a).record.yb = 10'000;
    ask(a, foundGuild, std::string("guild"), 0);
    auto& store = server->get<demo::Guilds>().of(role(a)).store;
    for (int32_t slot = 1; slot <= 360; ++slot) store[SequenceUtil::shcCangku + slot] = ItemRecord{.cid = 101000001};
    std::vector<std::array<int32_t, 2>> unknown(8000, {1'900'000'000, 1});
    std::clock_t began = std::clock();
    EXPECT_EQ(ask(a, destroyStoredItems, unknown), 0);
    EXPECT_LT(std::clock() - began, CLOCKS_PER_SEC / 4);
    EXPECT_EQ(store.size(), 360u);
    EXPECT_EQ(ask(a, destroyStoredItems, std::vector<std::array<int32_t, 2>>{{0, 0}}), 0);
    EXPECT_TRUE(store.empty());
}

TEST_F(PackageGreed, TradesNoMedals) {
    constexpr int32_t medal = 19;
    demo::Bag& bag = role(a).get<demo::Bag>();
    for (int times = 0; times < 2; ++times) {
        ASSERT_EQ(ask(a, raiseMedal, medal), 0);
        EXPECT_TRUE(bag.worn(medal)->bind);
        EXPECT_EQ(ask(a, takeOffItem, OwnSlot(bag.worn(medal)->seq)), 0);
    }
}

TEST_F(PackageGreed, FillsNoMailboxForEver) {
    auto& mailbox = role(a).get<demo::Mailbox>();
    for (int times = 0; times < 1000; ++times) mailbox.send({.title = "行会通知"});
    EXPECT_EQ(mailbox.letters.size(), 300u);
    EXPECT_FALSE(mailbox.letters.front().items.empty()) << "what holds something stays";
}

// Somebody makes one character after another. Who has thought about a name isn't kept waiting.
TEST_F(PackageGreed, MakesNoCrowd) {
    constexpr int links = 80;
    enter(b, "patient");
    Client busy;
    enter(busy, "busy");
    server->advance(20'000);
    for (int times = 0; times < links; ++times) {
        ask(busy, makeRole, NewRole{"无人识", 1, 1});
        ask(busy, removeRole, 0);
    }
    int made = 0;
    for (int i = 0; i < links; ++i) {
        Client one;
        enter(one, "crowd" + std::to_string(i));
        made += !ask(one, makeRole, NewRole{"crowd" + std::to_string(i), 1, 1});
    }
    EXPECT_TRUE(10 < made && made < links) << made;
    for (bool mayMakeOne : {true, true, false}) {
        EXPECT_EQ(!ask(b, makeRole, NewRole{"风清扬", 1, 1}), mayMakeOne);
        ask(b, removeRole, 0);
    }
}

TEST_F(PackageGreed, HasNobodyElsesNumber) {
    constexpr int crowd = 100'000;
    std::set<int64_t> ids{role(a).record.id};
    for (int32_t isp : demo::Account::servers) {
        demo::Account& account = server->accounts["crowd" + std::to_string(isp)];
        account.isp = isp;
        for (int times = 0; times < crowd; ++times) {
            const PlayerRecord& record = server->accounts.createRole(account, NewRole{"crowd", 1, 1}).record;
            EXPECT_TRUE(ids.insert(record.id).second && record.worldLevel == isp) << record.id;
            account.roles.clear();
            demo::dead.bury();
        }
        server->accounts.createRole(account, NewRole{"last", 1, 1});
    }
    restart(a, 60);
    for (const auto& [name, isp] : {std::pair{"crowd1", 1}, {"crowd2", 2}})
        EXPECT_EQ(server->accounts.find(name)->rolesOf(isp).size(), 1u);
    EXPECT_TRUE(ids.insert(server->accounts.createRole(server->accounts["li"], NewRole{"new", 1, 1}).record.id).second);
}

TEST_F(PackageGreed, KeepsNoListFromOthers) {
    constexpr int crowd = 4000;
    demo::Account& account = server->accounts["crowd"];
    for (int times = 1; times <= crowd; ++times)
        server->accounts.createRole(account, NewRole{"人山人海" + std::to_string(times), 1, 1})
            .get<demo::Duellist>()
            .points = times;
    role(a).get<demo::Duellist>().points = 1;
    EXPECT_EQ(ask(a, askBattleRanking, RankingOf{30601}), 0);
    auto ranking = a.read<BattleRanking>(askBattleRanking);
    EXPECT_EQ(ranking.rows.at(0).jifen, crowd);
    EXPECT_GE(ranking.own.index, crowd);
    EXPECT_EQ(ask(a, askCity), 0);
    EXPECT_EQ(ask(a, Events::send_xinhdrankdata, 0, 1), 0);
}

int answered = 0;
constexpr Command<std::string()> askLong{100099};
const demo::OnCommand longAnswer(askLong, [](demo::Peer&) {
    ++answered;
    return std::string(4000, 'x');
});

TEST_F(PackageGreed, GetsNoAnswersThatItDoesntTake) {
    constexpr int asked = 10'000, few = 1000, atOnce = 1100;
    std::string commands;
    answered = 0;
    EnterRequest entry{{"wang", "k", "1", 2, 0}, 2, "", ""};
    writeFrame(commands, Outgoing(enterGate, entry).message(), startTime);
    for (int times = 0; times < asked; ++times) writeFrame(commands, Message{{askLong.id}}, startTime);
    Socket link;
    link.connect("127.0.0.1", server->port(demo::Door::Gate), std::chrono::seconds(5));
    link.poll();
    link.send(commands);
    for (int frames = 0; frames < 100; ++frames) {
        link.send({});
        frame();
    }
    EXPECT_LT(answered, few);
    auto read = [&] {
        link.poll();
        link.take(link.received().size());
    };
    for (int frames = 0; frames < 100; ++frames) {
        read();
        frame();
    }
    EXPECT_TRUE(few <= answered && answered < atOnce) << "others hear of what he does: " << answered;
    EXPECT_TRUE(until([&] {
        read();
        server->advance(100);
        return answered == asked;
    })) << "he has all of them when he takes his time: "
        << answered;
}

// The one who stays in his dungeon, or has left it, has nothing to do with what others beat by now.
TEST_F(PackageGreed, IsPaidForNoFightOfOthers) {
    constexpr int32_t forTeams = 38000, camp = 20300, guard = 23700;
    auto clear = [this](Client& client) {
        ask(client, beReady);
        for (int waves = 0; waves < 20; ++waves) killAll(role(client).get<demo::Player>());
    };
    play(b, "wang", "风清扬");
    for (Client* client : {&a, &b}) {
        role(*client).record.lvl = 60;
        role(*client).get<demo::Bag>().give(1, 10'000);
        ask(*client, beReady);
    }
    ASSERT_EQ(ask(a, Events::teamfuben_baomingSingleGoto, forTeams), 0);
    ask(a, beReady);
    const void* left = role(a).get<demo::Player>().scene;
    role(a).get<demo::Excursion>().end();
    demo::dead.bury();
    // The next one lies where that one lay.
    std::vector<std::shared_ptr<demo::Scene>> others{server->world.copy(camp + 1)};
    while (others.back().get() != left && others.size() < 100) others.push_back(server->world.copy(camp + 1));
    others.pop_back();
    demo::dead.bury();
    ASSERT_EQ(ask(a, enterDungeon, camp), 0);
    clear(a);
    ask(a, Events::s_exitfuben);
    ask(a, beReady);
    EXPECT_FALSE(a.came.contains(battleEnded));

    ask(a, foundGuild, std::string("guild"), 0);
    ask(b, Events::s_jionhc, std::string("guild"), 0);
    for (Client* client : {&a, &b, &b}) {
        ASSERT_EQ(ask(*client, enterDungeon, guard), 0);
        clear(*client);
        if (client == &b) {
            ask(b, Events::s_exitfuben);
            ask(b, beReady);
        }
    }
    EXPECT_EQ(role(a).get<demo::Dungeons>().of(guard).runs, 1);
    EXPECT_EQ(role(b).get<demo::Dungeons>().of(guard).runs, 2);
}

TEST(Greed, TakesNobodysName) {
    for (const char* name : {"朋友 ", " 朋友", "朋友\u200b", "   ", "系统", "", "a\nb", "a\\nb"})
        EXPECT_FALSE(demo::isName(name)) << name;
    for (const char* name : {"朋友", "云 中鹤", "O'Neil"}) EXPECT_TRUE(demo::isName(name)) << name;
}

}  // namespace

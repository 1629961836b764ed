#include "Bag.h"
#include "combat/FightConfig.h"
#include "engine/text/Text.h"
#include "features/tasks/escort/messages.h"
#include "features/tasks/escort/OwnDart.h"
#include "Fighter.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/events.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Plant.h"
#include "Play.h"
#include "world/entities/events.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/notices/messages.h"
#include "world/player/events.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/messages.h"

namespace {

// What a server tells that hasn't been asked.
struct Notices : Play {
    template <class... T> void tells(Incoming message, const T&... body) {
        role().send(message, body...);
        frames(3);
    }
    int64_t own() { return myself().id; }
    void somebodyComes(Cell to) {
        tells(userCame, UserEnters{.id = 700,
                                   .faction = 1,
                                   .nickname = "风清扬",
                                   .gender = 1,
                                   .hp = 100,
                                   .maxhp = 100,
                                   .px = static_cast<int16_t>(to.x),
                                   .py = static_cast<int16_t>(to.y)});
    }
};

TEST_F(Notices, ChangeWhoStandsInTheScene) {
    enterGame();
    Cell at = avatar().pathPosition;
    auto x = static_cast<int16_t>(at.x), y = static_cast<int16_t>(at.y);
    tells(petCame, PetEnters{.id = 500,
                             .ownerName = "苏小雨",
                             .sid = 500910002,
                             .ownerId = own(),
                             .hp = 30,
                             .maxhp = 60,
                             .lvl = 3,
                             .px = static_cast<int16_t>(x - 2),
                             .py = y});
    tells(cartEntered,
          DartEnters{600, 500910003, 50, 100, static_cast<int16_t>(x + 2), y, 5, 0, "苏小雨", own(), 0, "", 1});
    auto* pet = ThingUtil::getAnimalById(500);
    auto* cart = ThingUtil::getAnimalById(600);
    ASSERT_TRUE(pet && cart);
    EXPECT_EQ(session<OwnDart>().data.id, 600);

    UserEnters other{.id = 700,
                     .faction = 1,
                     .nickname = "风清扬",
                     .lvl = 5,
                     .gender = 1,
                     .hp = 100,
                     .maxhp = 100,
                     .spd = 250,
                     .px = x,
                     .py = static_cast<int16_t>(y + 2)};
    tells(userCame, other);
    tells(petCame,
          PetEnters{.id = 501, .ownerName = "风清扬", .sid = 500910002, .ownerId = 700, .hp = 9, .px = x, .py = y});
    tells(appearanceChanged, int64_t{700}, int32_t{3}, std::string("令狐冲"));
    EXPECT_EQ(dynamic_cast<Pet&>(*ThingUtil::getAnimalById(501)).petData().ownerName, "令狐冲");
    tells(appearanceChanged, int64_t{700}, int32_t{9}, int64_t{77}, std::string("华山派"));
    tells(valuesChanged, int64_t{700}, int32_t{1}, int64_t{40}, int64_t{60}, int32_t{0}, own());
    auto& user = *dynamic_cast<User*>(ThingUtil::getThingById(700));
    EXPECT_EQ(user.data().nickname, "令狐冲");
    EXPECT_EQ(user.usData().familyName, "华山派");
    EXPECT_EQ(user.usData().hp, 60);
    seconds(1);
    picture("notices");

    tells(valuesChanged, int64_t{700}, int32_t{1}, int64_t{60}, int64_t{0}, int32_t{0}, own());
    EXPECT_TRUE(user.isDied());
    tells(thingMoved, ThingMoves{700, 250, {{x, y}}});
    seconds(.3);
    EXPECT_EQ(user.CurrPoint(), (Cell{x, y + 2})) << "the dead don't walk";
}

TEST_F(Notices, NamesOfThingsThatLieTogetherCanBeRead) {
    constexpr int32_t cid = 210204006;
    enterGame();
    Cell at = avatar().pathPosition;
    int16_t x = static_cast<int16_t>(at.x + 2), y = static_cast<int16_t>(at.y + 1);
    for (int16_t i = 0; i < 3; ++i) {
        int16_t to = static_cast<int16_t>(x + i);
        tells(itemFell, ToolFalls{.id = 900 + i, .px = to, .py = y, .cid = cid, .value = 1});
    }
    tells(itemFell, ToolFalls{.id = 910, .px = x, .py = y, .cid = cid, .value = 1});
    seconds(2);
    picture("names_together");
    std::vector<Rectangle> names;
    for (const auto& child : session<ThingSprite>().textLayer().children()) {
        auto& name = dynamic_cast<TextLine&>(*child);
        if (name.visible()) names.push_back({name.x(), name.y(), name.getTextWidth(), 15});
    }
    EXPECT_GE(names.size(), 5u);
    for (size_t i = 0; i < names.size(); ++i)
        for (size_t k = 0; k < i; ++k) {
            Rectangle both = names[i].intersection(names[k]);
            EXPECT_LE(std::min(both.width, both.height), 3) << i << " lies on " << k;
        }
}

TEST_F(Notices, ATitleLiesOnNobodysName) {
    constexpr int32_t titlesChanged = 1, first = 1;
    constexpr double line = 17, title = 40;
    enterGame();
    Cell at = avatar().pathPosition;
    somebodyComes(at);
    for (int64_t who : {own(), int64_t{700}}) tells(appearanceChanged, who, titlesChanged, first, std::vector{first});
    seconds(2);
    picture("titles_together");
    EXPECT_EQ(std::abs(avatar().getTitleY() - ThingUtil::getAnimalById(700)->getTitleY()), line + title);
}

TEST_F(Notices, HerbsAreGathered) {
    enterGame();
    demo::Role& role = Play::role();
    role.get<demo::Player>().travel(MAP_VILLAGE, {30, 34});
    auto herbs = [] { return ThingUtil::getThingsByKind(AnKind::PRODUCE); };
    until("there are herbs", [&] { return herbs().size() == 3; });
    int64_t before = role.get<demo::Bag>().count(210200001);
    avatar().clickThing(*herbs()[0]);
    waitFor("caijizhong");
    seconds(2);
    picture("gathering");
    waitForEnd("caijizhong");
    EXPECT_EQ(role.get<demo::Bag>().count(210200001), before + 1);
    EXPECT_EQ(herbs().size(), 2u);

    avatar().clickThing(*herbs()[0]);
    waitFor("caijizhong");
    avatar().moveTo({30, 34});
    waitForEnd("caijizhong", 1);
    seconds(6);
    EXPECT_EQ(role.get<demo::Bag>().count(210200001), before + 1) << "who walks away gets nothing";

    int64_t herb = herbs()[0]->key.id;
    avatar().clickThing(*herbs()[0]);
    waitFor("caijizhong");
    role.get<demo::Player>().scene->find(herb)->as<demo::Plant>()->gatherer = 1;
    waitForEnd("caijizhong");  // somebody else has it
    EXPECT_EQ(role.get<demo::Bag>().count(210200001), before + 1);

    // Ore isn't used up: he goes on until he leaves, also when the server has already agreed to more.
    role.get<demo::Player>().travel(MAP_WOOD, {25, 32});
    waitForScene(MAP_WOOD);
    until("there is ore", [&] { return !herbs().empty(); });
    tapMap(herbs()[0]->pathPosition, 3);
    waitFor("caijizhong");
    server->line.delay = 500;
    int64_t coins = myself().gift;
    tapMap(herbs()[0]->pathPosition, 25);
    EXPECT_GT(myself().gift, coins) << "each tap began it anew";
    avatar().moveTo({25, 34});
    waitForEnd("caijizhong", 2);
}

TEST_F(Notices, WhoRunsByTappingOnAndOnIsntStoppedByWhomHeMeets) {
    enterGame();
    Cell at = avatar().pathPosition;
    somebodyComes({at.x + 3, at.y});
    seconds(1);
    avatar().moveTo({at.x + 2, at.y});
    tapMap({at.x + 3, at.y}, 3);
    EXPECT_EQ(session<FightConfig>().selectID(), 700) << "he has tapped him as well";
    seconds(1);
    EXPECT_GT(avatar().pathPosition.x, at.x + 2);
}

TEST_F(Notices, WhatABossHoldsIsDugFor) {
    enterGame();
    demo::Role& role = Play::role();
    demo::Player& player = role.get<demo::Player>();
    player.travel(MAP_VILLAGE, {20, 12});
    demo::Monster& boss = player.scene->spawn(500910003, {22, 12});
    until("the boss is there", [&] { return ThingUtil::getAnimalById(boss.id); });
    demo::hurt(boss, boss.hp, demo::Hurt::Plain, player);
    waitFor("kewajue");
    int64_t before = role.record.gift;
    tap("kewajue");
    waitFor("caijizhong");
    role.record.resvenum = myself().resvenum = 1;
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);
    waitForEnd("caijizhong", 1);
    tap("fuhuo/but_2");
    waitForEnd("fuhuo");
    EXPECT_EQ(role.record.gift, before) << "whoever falls has got nothing yet";
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_VILLAGE, .cell = Cell{40, 20}});
    until("he is led away", [] { return avatar().isMoving(); });
    session<PlayerRoute>().goOnIn(500);  // as behind a spell
    tap("kewajue");
    waitFor("caijizhong");
    seconds(1);
    picture("digging");
    waitForEnd("caijizhong");
    EXPECT_EQ(role.record.gift, before + 800);
    waitForEnd("kewajue");
    until(
        "he is where he was led",
        [] {
            return avatar().pathPosition == Cell{40, 20};
        },
        40);
}

// A finger that strikes him may come too late.
TEST_F(Notices, WhoHoldsNothingIsNotDugFor) {
    enterGame();
    demo::Player& player = role().get<demo::Player>();
    player.travel(MAP_VILLAGE, {20, 12});
    demo::Monster& ant = player.scene->spawn(500910004, {21, 12});
    int64_t id = ant.id;
    until("it is there", [id] { return ThingUtil::getAnimalById(id); });
    demo::hurt(ant, ant.hp, demo::Hurt::Plain, player);
    until("it has fallen", [id] { return ThingUtil::getAnimalById(id)->isDied(); });
    for (int taps = 0; taps < 2; ++taps) avatar().clickThing(*ThingUtil::getAnimalById(id));
    seconds(.5);
    EXPECT_FALSE(isShown("caijizhong"));
}

TEST_F(Notices, SeveralLevelsAtOnceAreTold) {
    enterGrown(20);
    tap("xiaoditu/but_dakai");  // the rows of activities lie where it would stand, so it goes below them
    for (int32_t level : {22, 24}) {
        myself().lvl = level;
        SendEvent(Events::playerlvlup);
        frames(10);
    }
    waitFor("liansheng", 10);  // after what his levels have brought
    waitForEnd("liansheng", 4);
}

TEST_F(Notices, TellOfTitlesAndEscorts) {
    enterGame();
    tells(ownTitlesChanged, std::vector<OwnTitle>{{3, 0}, {7, 0}});
    EXPECT_TRUE(session<OwnTitles>().has(7));
    tells(newCartPlace, int64_t{600}, int32_t{0}, int32_t{MAP_VILLAGE}, int16_t{20}, int16_t{20}, int32_t{0});
    EXPECT_EQ(myself().isDart, 1);
    tells(escortEnded, int32_t{5});
    EXPECT_EQ(myself().isDart, 1) << "he has only lost a part of it";
    tells(escortEnded, int32_t{2}, std::string("<b>风清扬"), std::string(), int32_t{1});
    EXPECT_EQ(myself().isDart, 0);
    seconds(.5);
    picture("notice_robbed");
}

}  // namespace

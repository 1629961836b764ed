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

// The server sends messages for which the client hasn't asked.
struct Notices : Play {
    // Components of the windows that the tests use
    static constexpr auto gatheringBar = "caijizhong";
    static constexpr auto searchCorpseButton = "kewajue";
    static constexpr auto reviveAtOnceButton = "fuhuo/but_2";
    static constexpr auto levelsNotice = "liansheng";

    static constexpr int64_t petId = 500, cartId = 600, otherPlayerId = 700;
    static constexpr int32_t lifeChanged = 1;  // for valuesChanged

    // The server sends a message, and the client handles it.
    template <class... T> void receive(Incoming message, const T&... body) {
        role().send(message, body...);
        frames(3);
    }
    int64_t ownId() { return myself().id; }
    // Another player comes into view.
    void addPlayer(Cell to) {
        receive(userCame, UserEnters{.id = otherPlayerId,
                                     .faction = 1,
                                     .nickname = "风清扬",
                                     .gender = 1,
                                     .hp = 100,
                                     .maxhp = 100,
                                     .px = static_cast<int16_t>(to.x),
                                     .py = static_cast<int16_t>(to.y)});
    }
};

TEST_F(Notices, PetsCartsAndPlayersAppearAndChange) {
    constexpr int32_t nameChanged = 3, guildChanged = 9;  // for appearanceChanged
    constexpr int64_t otherPetId = 501, guildId = 77;
    enterGame();
    Cell at = avatar().pathPosition;
    auto x = static_cast<int16_t>(at.x), y = static_cast<int16_t>(at.y);

    // The player gets a pet and a cart.
    receive(petCame, PetEnters{.id = petId,
                               .ownerName = "苏小雨",
                               .sid = skeleton,
                               .ownerId = ownId(),
                               .hp = 30,
                               .maxhp = 60,
                               .lvl = 3,
                               .px = static_cast<int16_t>(x - 2),
                               .py = y});
    receive(cartEntered, DartEnters{.id = cartId,
                                    .cid = minotaur,
                                    .hp = 50,
                                    .maxhp = 100,
                                    .px = static_cast<int16_t>(x + 2),
                                    .py = y,
                                    .dir = 5,
                                    .name = "苏小雨",
                                    .ownerId = ownId(),
                                    .lvl = 1});
    auto* pet = ThingUtil::getAnimalById(petId);
    auto* cart = ThingUtil::getAnimalById(cartId);
    ASSERT_TRUE(pet && cart);
    EXPECT_EQ(session<OwnDart>().data.id, cartId);

    // Another player appears with a pet. His name, his guild and his life change.
    UserEnters other{.id = otherPlayerId,
                     .faction = 1,
                     .nickname = "风清扬",
                     .lvl = 5,
                     .gender = 1,
                     .hp = 100,
                     .maxhp = 100,
                     .spd = 250,
                     .px = x,
                     .py = static_cast<int16_t>(y + 2)};
    receive(userCame, other);
    receive(petCame, PetEnters{.id = otherPetId,
                               .ownerName = "风清扬",
                               .sid = skeleton,
                               .ownerId = otherPlayerId,
                               .hp = 9,
                               .px = x,
                               .py = y});
    receive(appearanceChanged, otherPlayerId, nameChanged, std::string("令狐冲"));
    EXPECT_EQ(dynamic_cast<Pet&>(*ThingUtil::getAnimalById(otherPetId)).petData().ownerName, "令狐冲");
    receive(appearanceChanged, otherPlayerId, guildChanged, guildId, std::string("华山派"));
    receive(valuesChanged, otherPlayerId, lifeChanged, int64_t{40}, int64_t{60}, int32_t{0}, ownId());
    auto& user = *dynamic_cast<User*>(ThingUtil::getThingById(otherPlayerId));
    EXPECT_EQ(user.data().nickname, "令狐冲");
    EXPECT_EQ(user.usData().familyName, "华山派");
    EXPECT_EQ(user.usData().hp, 60);
    seconds(1);
    picture("notices");

    // The other player dies. A message about his steps that comes too late doesn't move him.
    receive(valuesChanged, otherPlayerId, lifeChanged, int64_t{60}, int64_t{0}, int32_t{0}, ownId());
    EXPECT_TRUE(user.isDied());
    receive(thingMoved, ThingMoves{otherPlayerId, 250, {{x, y}}});
    seconds(.3);
    EXPECT_EQ(user.CurrPoint(), (Cell{x, y + 2}));
}

TEST_F(Notices, TheNamesOfItemsThatLieCloseTogetherDontOverlap) {
    constexpr int32_t cid = 210204006;
    constexpr double lineHeight = 15;
    enterGame();
    Cell at = avatar().pathPosition;
    int16_t x = static_cast<int16_t>(at.x + 2), y = static_cast<int16_t>(at.y + 1);

    // Three items lie side by side, and a fourth one in the cell of the first.
    for (int16_t i = 0; i < 3; ++i) {
        int16_t to = static_cast<int16_t>(x + i);
        receive(itemFell, ToolFalls{.id = 900 + i, .px = to, .py = y, .cid = cid, .value = 1});
    }
    receive(itemFell, ToolFalls{.id = 910, .px = x, .py = y, .cid = cid, .value = 1});
    seconds(2);
    picture("names_together");
    std::vector<Rectangle> names;
    for (const auto& child : session<ThingSprite>().textLayer().children()) {
        auto& name = dynamic_cast<TextLine&>(*child);
        if (name.visible()) names.push_back({name.x(), name.y(), name.getTextWidth(), lineHeight});
    }
    EXPECT_GE(names.size(), 5u);
    for (size_t i = 0; i < names.size(); ++i)
        for (size_t k = 0; k < i; ++k) {
            Rectangle overlap = names[i].intersection(names[k]);
            EXPECT_LE(std::min(overlap.width, overlap.height), 3) << i << " lies on " << k;
        }
}

TEST_F(Notices, TheTitlesAndNamesOfPlayersInTheSameCellDontOverlap) {
    constexpr int32_t titlesChanged = 1, firstTitle = 1;
    constexpr double nameHeight = 17, titleHeight = 40;
    enterGame();
    Cell at = avatar().pathPosition;
    addPlayer(at);
    for (int64_t player : {ownId(), otherPlayerId})
        receive(appearanceChanged, player, titlesChanged, firstTitle, std::vector{firstTitle});
    seconds(2);
    picture("titles_together");
    double distance = std::abs(avatar().getTitleY() - ThingUtil::getAnimalById(otherPlayerId)->getTitleY());
    EXPECT_EQ(distance, nameHeight + titleHeight);
}

TEST_F(Notices, HerbsAndOreAreGatheredUnlessThePlayerWalksAway) {
    enterGame();
    demo::Role& role = Play::role();
    role.get<demo::Player>().travel(MAP_VILLAGE, {30, 34});
    auto plants = [] { return ThingUtil::getThingsByKind(AnKind::PRODUCE); };
    until("there are herbs", [&] { return plants().size() == 3; });
    int64_t before = role.get<demo::Bag>().count(potion);

    // The player gathers a herb and gets a potion.
    avatar().clickThing(*plants()[0]);
    waitFor(gatheringBar);
    seconds(2);
    picture("gathering");
    waitForEnd(gatheringBar);
    EXPECT_EQ(role.get<demo::Bag>().count(potion), before + 1);
    EXPECT_EQ(plants().size(), 2u);

    // The player walks away before he has finished, and gets nothing.
    avatar().clickThing(*plants()[0]);
    waitFor(gatheringBar);
    avatar().moveTo({30, 34});
    waitForEnd(gatheringBar, 1);
    seconds(6);
    EXPECT_EQ(role.get<demo::Bag>().count(potion), before + 1);

    // While the player gathers a herb, somebody else finishes gathering it. The player gets nothing.
    int64_t herb = plants()[0]->key.id;
    avatar().clickThing(*plants()[0]);
    waitFor(gatheringBar);
    role.get<demo::Player>().scene->find(herb)->as<demo::Plant>()->gatherer = 1;
    waitForEnd(gatheringBar);
    EXPECT_EQ(role.get<demo::Bag>().count(potion), before + 1);

    // Ore isn't used up. The player mines again and again until he walks away. He can also stop when the server has
    // already agreed to the next time.
    role.get<demo::Player>().travel(MAP_WOOD, {25, 32});
    waitForScene(MAP_WOOD);
    until("there is ore", [&] { return !plants().empty(); });
    tapMap(plants()[0]->pathPosition, 3);
    waitFor(gatheringBar);
    server->line.delay = 500;  // milliseconds until answers arrive
    int64_t coins = myself().gift;
    tapMap(plants()[0]->pathPosition, 25);
    EXPECT_GT(myself().gift, coins) << "taps on the ore don't interrupt the mining";
    avatar().moveTo({25, 34});
    waitForEnd(gatheringBar, 2);
}

TEST_F(Notices, APlayerWhoRunsByTappingIsntStoppedWhenHeTapsAnotherPlayer) {
    enterGame();
    Cell at = avatar().pathPosition;
    addPlayer({at.x + 3, at.y});
    seconds(1);
    avatar().moveTo({at.x + 2, at.y});
    tapMap({at.x + 3, at.y}, 3);
    EXPECT_EQ(session<FightConfig>().selectID(), otherPlayerId) << "the taps have also selected the other player";
    seconds(1);
    EXPECT_GT(avatar().pathPosition.x, at.x + 2);
}

TEST_F(Notices, ABosssCorpseIsSearchedUntilThePlayerDiesOrHasFinished) {
    constexpr int32_t reward = 800;
    constexpr Cell goal{40, 20};
    enterGame();
    demo::Role& role = Play::role();
    demo::Player& player = role.get<demo::Player>();
    player.travel(MAP_VILLAGE, {20, 12});
    demo::Monster& boss = player.scene->spawn(minotaur, {22, 12});
    until("the boss is there", [&] { return ThingUtil::getAnimalById(boss.id); });
    demo::hurt(boss, boss.hp, demo::Hurt::Plain, player);
    waitFor(searchCorpseButton);
    int64_t before = role.record.gift;
    tap(searchCorpseButton);
    waitFor(gatheringBar);

    // The player dies during the search, and gets nothing.
    role.record.resvenum = myself().resvenum = 1;                       // the player can revive at once
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);  // the player dies
    waitForEnd(gatheringBar, 1);
    tap(reviveAtOnceButton);
    waitForEnd(reviveWindow);
    EXPECT_EQ(role.record.gift, before);

    // The client leads the player to a place. He searches the corpse on the way, and is led on afterwards.
    walkTo(MAP_VILLAGE, goal);
    until("the player walks", [] { return avatar().isMoving(); });
    session<PlayerRoute>().goOnIn(500);  // the player stops for half a second, as after a skill
    tap(searchCorpseButton);
    waitFor(gatheringBar);
    seconds(1);
    picture("digging");
    waitForEnd(gatheringBar);
    EXPECT_EQ(role.record.gift, before + reward);
    waitForEnd(searchCorpseButton);
    until(
        "the player has reached the goal", [&] { return avatar().pathPosition == goal; }, 40);
}

// The player taps a monster that is already dead. The search doesn't begin, because this monster has no treasure.
TEST_F(Notices, ACorpseWithoutTreasureCantBeSearched) {
    constexpr int32_t antRow = 500910004;
    enterGame();
    demo::Player& player = role().get<demo::Player>();
    player.travel(MAP_VILLAGE, {20, 12});
    demo::Monster& ant = player.scene->spawn(antRow, {21, 12});
    int64_t id = ant.id;
    until("the monster is there", [id] { return ThingUtil::getAnimalById(id); });
    demo::hurt(ant, ant.hp, demo::Hurt::Plain, player);
    until("the monster is dead", [id] { return ThingUtil::getAnimalById(id)->isDied(); });
    for (int taps = 0; taps < 2; ++taps) avatar().clickThing(*ThingUtil::getAnimalById(id));
    seconds(.5);
    EXPECT_FALSE(isShown(gatheringBar));
}

TEST_F(Notices, ANoticeTellsOfSeveralLevelsAtOnce) {
    enterGrown(20);
    tap(showButtonsButton);  // the notice is shown below these buttons
    for (int32_t level : {22, 24}) {
        myself().lvl = level;
        SendEvent(Events::playerlvlup);  // the player has a new level
        frames(10);
    }
    waitFor(levelsNotice, 10);  // it comes after the notices about rewards for the new levels
    waitForEnd(levelsNotice, 4);
}

TEST_F(Notices, TheClientKnowsThePlayersTitlesAndItsCart) {
    constexpr int32_t partLost = 5, robbed = 2;  // how an escort can end
    enterGame();
    receive(ownTitlesChanged, std::vector<OwnTitle>{{3, 0}, {7, 0}});
    EXPECT_TRUE(session<OwnTitles>().has(7));
    receive(newCartPlace, cartId, int32_t{0}, int32_t{MAP_VILLAGE}, int16_t{20}, int16_t{20}, int32_t{0});
    EXPECT_EQ(myself().isDart, 1);
    receive(escortEnded, partLost);
    EXPECT_EQ(myself().isDart, 1) << "the player still has the cart";
    receive(escortEnded, robbed, std::string("<b>风清扬"), std::string(), int32_t{1});
    EXPECT_EQ(myself().isDart, 0);
    seconds(.5);
    picture("notice_robbed");
}

}  // namespace

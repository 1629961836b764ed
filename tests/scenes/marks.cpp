#include "engine/core/Engine3D.h"
#include "features/companions/weapons/ShenBingControl.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"
#include "Thing.h"
#include "world/entities/ClinetAnimal.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"
#include "world/WarVar.h"

namespace {

// Pictures and companions beside the characters in the world
struct Marks : Play {};

// In a battle the picture beside a player's name shows his camp, or that he leads the team. Elsewhere it shows the tier
// that he has reached in the season.
TEST_F(Marks, ThePictureBesideANameShowsTheCampOrElseTheTierOfTheSeason) {
    constexpr const char *seasonTier = "saiji_2", *firstCamp = "team_1", *leader = "duizhang";
    demo::Role& role = enterGrown(60);
    seconds(1);
    session<SaiJiControl>().s_baoMing(1);  // signs the player up for the season
    until("the client knows the player's tier", [] { return avatar().usData().bluelvl == 2; });
    seconds(1);
    picture("mark_season");
    auto isMarkShown = [&](const std::string& mark) {
        for (const auto& child : avatar().body->children())
            if (auto* clip = dynamic_cast<GameClip3D*>(child.get()); clip && clip->cid() == mark) return true;
        return false;
    };
    EXPECT_TRUE(isMarkShown(seasonTier));

    // In a battle the picture shows the player's camp, and then that he is the leader.
    role.get<demo::Player>().travel(MAP_BRAWL, {28, 30});
    waitForScene(MAP_BRAWL);
    session<WarVar>().setCamps({{role.record.id, 1}});
    EXPECT_TRUE(isMarkShown(firstCamp));
    EXPECT_FALSE(isMarkShown(seasonTier));
    seconds(1);
    picture("mark_camp");
    session<WarVar>().clear();
    session<WarVar>().setLeader(role.record.id);
    EXPECT_TRUE(isMarkShown(leader));

    // After the battle it shows the tier of the season again.
    role.get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    seconds(1);
    EXPECT_FALSE(isMarkShown(leader));
    EXPECT_TRUE(isMarkShown(seasonTier));
}

// In the war of the dragon city players wear the uniform of their side.
TEST_F(Marks, ThePlayersUniformAndWeaponFollowTheScene) {
    constexpr int32_t divineWeaponChanged = 11;  // for appearanceChanged
    demo::Role& role = enterGrown(60);

    // The player carries a divine weapon, which circles beside him.
    role.send(appearanceChanged, role.record.id, divineWeaponChanged, session<ShenBingControl>().dataIdrr[0]);
    auto model = [](MulitBody::Slot slot) {
        auto* part = avatar().body->getPart(slot);
        return part ? part->cid() : "";
    };
    // The models of the body and of the weapon in the player's hand, and the number of effects over all characters. In
    // a quiet scene the divine weapon is the only one.
    auto looks = [&] {
        return std::tuple(model(MulitBody::BODY), model(MulitBody::WUQI),
                          BasicEngine3D::current->eff3d.node->numChildren());
    };
    auto travel = [&](int32_t scene, Cell cell) {
        role.get<demo::Player>().travel(scene, cell);
        waitForScene(scene);
        seconds(2);
    };
    travel(MAP_CAMP, {34, 31});
    auto [clothes, weapon, effects] = looks();
    ASSERT_NE(weapon, "");
    ASSERT_EQ(effects, 1);

    // In the war the player wears a uniform, and his hand is empty. The divine weapon is still there.
    travel(Map_LCZC, {28, 40});
    picture("mark_uniform");
    const std::string uniform = MapUtil::getLongChengShi(myself().getLongChengIndex(), myself().gender);
    EXPECT_EQ(looks(), std::tuple(uniform, "", 1));
    travel(MAP_CAMP, {34, 31});
    EXPECT_EQ(looks(), std::tuple(clothes, weapon, 1));
}

// A task can give the player a companion, who exists only in his client.
TEST_F(Marks, CompanionsWalkBehindThePlayerAndFollowHimIntoOtherScenes) {
    constexpr int32_t secondCompanion = 500910025;
    demo::Role& role = enterGrown(20);
    session<ClientPets>().addClientAnimal(goblin);  // adds a companion who looks like a goblin
    auto companion = [] {
        auto all = ThingUtil::getThingsByKind(AnKind::C_PET);
        return all.empty() ? nullptr : all[0];
    };
    auto isCompanionNear = [&] { return MapUtil::canReach(companion()->pathPosition, avatar().pathPosition, 3); };
    ASSERT_TRUE(companion());
    avatar().moveTo({26, 22}, Player::Far);
    seconds(4);
    EXPECT_TRUE(isCompanionNear());
    picture("companion");
    role.get<demo::Player>().travel(MAP_WOOD, {12, 16});
    waitForScene(MAP_WOOD);
    seconds(1);
    ASSERT_TRUE(companion());
    EXPECT_TRUE(isCompanionNear());

    session<ClientPets>().addClientAnimal(secondCompanion);
    auto both = ThingUtil::getThingsByKind(AnKind::C_PET);
    ASSERT_EQ(both.size(), 2u);
    EXPECT_NE(both[0]->pathPosition, both[1]->pathPosition) << "two companions need two cells";

    // The server moves the player to a distant cell of the same scene. His companions follow him there.
    demo::Player& player = role.get<demo::Player>();
    player.scene->place(player, player.scene->openNear({player.px + 20, player.py}));
    until("the client has moved the player", [&] { return avatar().pathPosition == player.cell(); });
    avatar().moveTo({player.px + 2, player.py});
    seconds(2);
    ASSERT_TRUE(companion());
    EXPECT_TRUE(isCompanionNear());
}

}  // namespace

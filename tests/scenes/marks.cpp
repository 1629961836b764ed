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

struct Marks : Play {};

// Beside a name stands for whom somebody fights or that he leads, or else how he does in the season.
TEST_F(Marks, ShowSidesBeforeTheSeason) {
    demo::Role& role = enterGrown(60);
    seconds(1);
    session<SaiJiControl>().s_baoMing(1);
    until("his season is known", [] { return avatar().usData().bluelvl == 2; });
    seconds(1);
    picture("mark_season");
    auto shown = [&](const std::string& mark) {
        for (const auto& child : avatar().body->children())
            if (auto* clip = dynamic_cast<GameClip3D*>(child.get()); clip && clip->cid() == mark) return true;
        return false;
    };
    EXPECT_TRUE(shown("saiji_2"));
    role.get<demo::Player>().travel(MAP_BRAWL, {28, 30});
    waitForScene(MAP_BRAWL);
    session<WarVar>().setCamps({{role.record.id, 1}});
    EXPECT_TRUE(shown("team_1"));
    EXPECT_FALSE(shown("saiji_2"));
    seconds(1);
    picture("mark_camp");
    session<WarVar>().clear();
    session<WarVar>().setLeader(role.record.id);
    EXPECT_TRUE(shown("duizhang"));
    role.get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    seconds(1);
    EXPECT_FALSE(shown("duizhang"));  // only there he leads
    EXPECT_TRUE(shown("saiji_2"));
}

// Whoever comes into a scene is dressed for it, and the player himself is one of them.
TEST_F(Marks, ThePlayerHimselfIsDressedForEachScene) {
    constexpr int32_t divineWeapon = 11;
    demo::Role& role = enterGrown(60);
    role.send(appearanceChanged, role.record.id, divineWeapon, session<ShenBingControl>().dataIdrr[0]);
    auto model = [](MulitBody::Slot slot) {
        auto* part = avatar().body->getPart(slot);
        return part ? part->cid() : "";
    };
    auto looks = [&] {
        // What circles beside him is the only thing that stays over all others in a quiet place.
        return std::tuple(model(MulitBody::BODY), model(MulitBody::WUQI),
                          BasicEngine3D::current->eff3d.node->numChildren());
    };
    auto travel = [&](int32_t scene, Cell cell) {
        role.get<demo::Player>().travel(scene, cell);
        waitForScene(scene);
        seconds(2);
    };
    travel(MAP_CAMP, {34, 31});
    auto [clothes, weapon, beams] = looks();
    ASSERT_NE(weapon, "");
    ASSERT_EQ(beams, 1);
    travel(Map_LCZC, {28, 40});
    picture("mark_uniform");
    EXPECT_EQ(looks(), std::tuple(MapUtil::getLongChengShi(myself().getLongChengIndex(), myself().gender), "", 1));
    travel(MAP_CAMP, {34, 31});
    EXPECT_EQ(looks(), std::tuple(clothes, weapon, 1));
}

// Whom a task has brought walks behind the player, and comes along into other scenes.
TEST_F(Marks, CompanionsFollow) {
    demo::Role& role = enterGrown(20);
    session<ClientPets>().addClientAnimal(500910001);
    auto companion = [] {
        auto all = ThingUtil::getThingsByKind(AnKind::C_PET);
        return all.empty() ? nullptr : all[0];
    };
    ASSERT_TRUE(companion());
    avatar().moveTo({26, 22}, Player::Far);
    seconds(4);
    EXPECT_TRUE(MapUtil::canReach(companion()->pathPosition, avatar().pathPosition, 3));
    picture("companion");
    role.get<demo::Player>().travel(MAP_WOOD, {12, 16});
    waitForScene(MAP_WOOD);
    seconds(1);
    ASSERT_TRUE(companion());
    EXPECT_TRUE(MapUtil::canReach(companion()->pathPosition, avatar().pathPosition, 3));

    session<ClientPets>().addClientAnimal(500910025);
    auto both = ThingUtil::getThingsByKind(AnKind::C_PET);
    ASSERT_EQ(both.size(), 2u);
    EXPECT_NE(both[0]->pathPosition, both[1]->pathPosition) << "they stand in each other";

    // Also when the server puts him elsewhere in the same scene.
    demo::Player& player = role.get<demo::Player>();
    player.scene->place(player, player.scene->openNear({player.px + 20, player.py}));
    until("he is there", [&] { return avatar().pathPosition == player.cell(); });
    avatar().moveTo({player.px + 2, player.py});
    seconds(2);
    ASSERT_TRUE(companion());
    EXPECT_TRUE(MapUtil::canReach(companion()->pathPosition, avatar().pathPosition, 3));
}

}  // namespace

#include "features/crossserver/season/SaiJiControl.h"
#include "gamedata/Scenes.h"
#include "Play.h"
#include "Thing.h"
#include "world/entities/ClinetAnimal.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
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
}

}  // namespace

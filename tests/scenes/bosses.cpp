#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/UIopenManager.h"
#include "velm/UIButton.h"

namespace {

using Bosses = Play;

TEST_F(Bosses, TheirWindowLeadsToThemAndTellsWhenTheyComeBack) {
    enterGame();
    auto& role = *server->accounts["test1"].roles[0];
    while (role.record.lvl < 12) demo::gainExp(role, 10000);
    seconds(4);
    UIopenManager::Open({.type = MenuParams::braveRoad, .action = MenuParams::OPEN});
    waitFor("jizhanboss");
    seconds(1);
    picture("bosses");
    EXPECT_EQ(the<UIButton>("yongzhezhilu_xiyou/but_map1").label(), "幽林");
    tap("yongzhezhilu_xiyou/but_map1");
    waitForScene(10110);
    seconds(1);

    auto& player = role.get<demo::Player>();
    for (auto* monster : player.scene->near<demo::Monster>(player.cell(), 12))
        if (monster->row.i("boss")) demo::hurt(*monster, monster->hp, demo::Hurt::Plain, player);
    UIopenManager::Open({.type = MenuParams::braveRoad, .action = MenuParams::OPEN});
    waitFor("yongzhezhilu_xiyou/but_map1");
    until("it is known when it comes back",
          [&] { return the<UIButton>("yongzhezhilu_xiyou/but_map1").label().ends_with("后重生"); });
    picture("bosses_killed");
}

}  // namespace

#include "Bosses.h"
#include "features/items/bag/messages.h"
#include "Fighter.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/UIopenManager.h"
#include "velm/UIButton.h"

namespace {

struct Bosses : Play {
    demo::Role* role = nullptr;
    void enter(int32_t lvl) { role = &enterGrown(lvl), seconds(1); }
    void openTab(int tab) {
        UIopenManager::Open({.type = MenuParams::braveRoad, .index = tab, .action = MenuParams::OPEN});
        waitFor("jizhanboss");
        seconds(1);
    }
    void killBosses() {
        auto& player = role->get<demo::Player>();
        for (const auto& thing : std::vector(player.scene->things))
            if (auto* monster = thing->as<demo::Monster>(); monster && monster->row.i("boss"))
                demo::hurt(*monster, monster->hp, demo::Hurt::Plain, player);
    }
};

TEST_F(Bosses, TheirWindowLeadsToThemAndTellsWhenTheyComeBack) {
    enter(12);
    openTab(2);
    picture("bosses");
    EXPECT_EQ(the<UIButton>("yongzhezhilu_xiyou/but_map1").label(), "幽林");
    tap("yongzhezhilu_xiyou/check_tixing");
    seconds(1);
    tap("yongzhezhilu_xiyou/but_map1");
    waitForScene(10110);
    seconds(1);

    killBosses();
    openTab(2);
    until("it is known when it comes back",
          [&] { return the<UIButton>("yongzhezhilu_xiyou/but_map1").label().ends_with("后重生"); });
    EXPECT_TRUE(the("yongzhezhilu_xiyou/check_tixing").selected());
    picture("bosses_killed");
}

TEST_F(Bosses, TemplesTakeScrollsAndShowWhoIsThere) {
    enter(32);
    openTab(0);
    picture("bosses_world");
    EXPECT_EQ(text("yongzhezhilu_shijie/lab_shenyu"), "3/5");
    tap("yongzhezhilu_shijie_list/lab_dm1");
    waitForScene(10902);
    seconds(1);
    picture("bosses_temple");
    killBosses();
    seconds(2);
    picture("bosses_temple_killed");
}

TEST_F(Bosses, SomeAreFoughtAlone) {
    enter(22);
    openTab(3);
    picture("bosses_personal");
    tap("yongzhezhilu_gerenfuben/intomap");
    waitForScene(22001);
    seconds(1);
    auto& player = role->get<demo::Player>();
    ItemRecord rare{};
    rare.cid = 210200102;
    demo::noteDrops(*player.scene->near<demo::Monster>(player.cell(), 60).at(0), player.id, {rare});
    killBosses();
    waitFor("renwuyindao_fuben/but_lingqu");
    seconds(1);
    openTab(6);
    EXPECT_NE(text("yongzhezhilu_diaoluo_list/lab_zhiwei").find("勇者卷轴"), std::string::npos);
    picture("bosses_drops");
}

}  // namespace

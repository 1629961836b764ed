#include "gamedata/Tower.h"
#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct TowerPlayed : Play {
    demo::Role* role = nullptr;

    void climb() {
        enterGame();
        role = server->accounts["test1"].roles[0].get();
        while (role->record.lvl < 20) demo::gainExp(*role, 10000);
        seconds(2);
        UIopenManager::Open({.type = MenuParams::TongTianTa, .action = MenuParams::OPEN});
        waitFor("tongtianta");
        seconds(1);
        picture("tower");
        tap("tongtianta/but_start");
        waitForScene(Tower::scene);
        seconds(1);
    }
    void winFloor() {
        auto& player = role->get<demo::Player>();
        for (const auto& thing : std::vector(player.scene->things))
            if (auto* monster = thing->as<demo::Monster>())
                demo::hurt(*monster, monster->hp, demo::Hurt::Plain, player);
        waitFor("tongtianta_guoguan");
    }
};

TEST_F(TowerPlayed, FloorByFloor) {
    climb();
    picture("tower_floor");
    EXPECT_EQ(text("renwuyindao_tongtianta/dqcengshu"), "1");
    EXPECT_EQ(text("renwuyindao_tongtianta/lab_num"), "剩余敌人：4/4");
    winFloor();
    picture("tower_cleared");
    tap("tongtianta_guoguan/but_1");
    until("the second floor begins", [&] { return text("renwuyindao_tongtianta/dqcengshu") == "2"; });
    seconds(1);
    EXPECT_EQ(text("renwuyindao_tongtianta/lab_num"), "剩余敌人：6/6");
    winFloor();
    tap("tongtianta_guoguan/but_2");
    waitForScene(10100);
    EXPECT_EQ(session<Tower>().maxGuan, 2);
}

TEST_F(TowerPlayed, WhoDiesThereIsLedOut) {
    climb();
    auto& player = role->get<demo::Player>();
    auto* monster = player.scene->near<demo::Monster>(player.cell(), 30).front();
    demo::hurt(player, player.hp, demo::Hurt::Plain, *monster);
    waitFor("tongtianta_shibai");
    seconds(1);
    picture("tower_failed");
    tap("tongtianta_shibai/but_tuichu");
    waitForScene(10100);
    EXPECT_GT(myself().hp, 0);
}

}  // namespace

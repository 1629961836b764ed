#include "Bag.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"

namespace {

struct Npcs : Play {
    demo::Role& enterHall(int32_t level = 60) {
        demo::Role& role = enterGrown(level);
        goTo(role, 10201);
        return role;
    }
    void goTo(demo::Role& role, int32_t scene, Cell cell = {29, 24}) {
        role.get<demo::Player>().travel(scene, cell);
        waitForScene(scene);
    }
    void talkTo(int32_t npc) {
        Hooks::checkNpc(npc);
        seconds(1);
    }
};

TEST_F(Npcs, GatesOpenForWhoPaysOrIsWelcome) {
    demo::Role& role = enterHall();
    for (int32_t npc = 800500031; npc <= 800500041; ++npc) {
        talkTo(npc);
        picture("npc_" + std::to_string(npc % 100));
    }
    talkTo(800500039);
    tap("npc_manhuang/btn_jrfb"), seconds(.5);
    EXPECT_EQ(role.record.sceneId, 10201);  // without the thing that it takes
    tap("chibang_huode/close");
    role.get<demo::Bag>().add(210206001, 2);
    talkTo(800500039);
    tap("npc_manhuang/btn_jrfb");
    waitForScene(14301);
    EXPECT_EQ(role.get<demo::Bag>().count(210206001), 1);
}

}  // namespace

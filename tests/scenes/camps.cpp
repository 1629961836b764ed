#include "Bag.h"
#include "Fighter.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "velm/Button.h"

namespace {

struct Camps : Play {
    demo::Role* role = nullptr;
};

TEST_F(Camps, TheWinnersOpenTheChest) {
    constexpr int32_t field = 30700;
    server->day = 8;
    role = &enterGrown(40);
    enterAt(19, 40);
    UIopenManager::Open({.type = "sangshi", .index = 4, .action = MenuParams::OPEN});
    waitFor("pelmarbaozangbaoming");
    seconds(1);
    picture("camps_page");
    tap("pelmarbaozangbaoming/btn_bm");
    until("he waits", [&] { return the<Button>("pelmarbaozangbaoming/btn_bm").label() == "取消报名"; });
    waitForScene(field);
    seconds(2);
    killAll(*role);
    seconds(1);
    picture("camps_battle");
    EXPECT_EQ(text("renwuyindao_pelmarbaozang/fact_name"), "领先阵营 朱雀");
    tap("lingdizhan_zhenying/close");

    server->advance(480 * 1000);
    waitFor("zhenying_jiesuan");
    seconds(.5);
    picture("camps_won");
    tap("zhenying_jiesuan/btn_zidong");
    waitFor("huodewupin");
    tap("huodewupin/btn_lq");
    Hooks::checkNpc(800500457);
    waitFor("pelmarbaozang");
    seconds(.5);
    picture("camps_chest");
    tap("pelmarbaozang/but_kaiqi");
    until("he has a prize", [&] { return text("pelmarbaozang/lab_xhby") == "还可开启2次"; });
    seconds(2);
    picture("camps_prize");
}

}  // namespace

#include "Bag.h"
#include "Deeds.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

using Talisman = Play;

TEST_F(Talisman, MonstersBringMoreToWhoWakesThem) {
    constexpr int32_t monster = 500910002;
    demo::Role& role = enterGrown(20);
    seconds(1);
    picture("talisman_hud");
    tap("zuoshang_mojin/bg");
    waitFor("mojin/list_dunpai/item1");
    seconds(1);
    picture("talismans");
    tap("mojin/list_dunpai/item2");
    EXPECT_TRUE(the("mojin/btn_zhaohuan").disabled());
    tap("mojin/list_dunpai/item1");
    tap("mojin/btn_zhaohuan");
    waitFor("mojin/yijihuo");
    EXPECT_EQ(text("mojin/lab_xiaoguo1"), "0/100");
    picture("talisman_awake");

    for (int kill = 0; kill < 2000; ++kill) demo::did(role, demo::Deed::Killed, monster);
    until("there is no more today", [&] { return text("mojin/lab_xiaoguo1") == "100/100"; });
    EXPECT_FALSE(isShown("xingyundabao1")) << "it would lie over the window";
    UIopenManager::closeDialog("xingyundabao");
    waitFor("xingyundabao1");
    seconds(1);
    picture("talisman_pack");
    tap("xingyundabao1/btn_zidong");
    tap("zuoshang_mojin/bg");
    EXPECT_EQ(count(1), 100);
    tap("mojin/but_dabao");
    waitFor("xingyundabao/list_jilu/item5");
    seconds(1);
    picture("talisman_records");
}

}  // namespace

#include "Deeds.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "world/replication/messages.h"

namespace {

struct Ranks : Play {
    Ranks() { enterGame(); }
};

TEST_F(Ranks, MeritsLeadToARankAndItsSalary) {
    role().record.gongxunzhi = 12;
    role().send(valuesChanged, role().record.id, int32_t{26}, int32_t{12}, int32_t{0}, int32_t{12});
    seconds(.3);
    role().record.lvl = myself().lvl = 8;
    open("guanzhi");
    waitFor("huoyuedu_fenghao");
    EXPECT_FALSE(isShown("huoyuedu_fenghao/but_lingqu"));
    picture("rank_waits");
    tap("huoyuedu_fenghao/but_jihuo");
    waitFor("huoyuedu_fenghao/but_tsfh", 2);
    int64_t life = myself().maxhp;

    tap("huoyuedu_fenghao/but_tsfh");
    until(
        "he has a rank", [] { return myself().chenghao == 1; }, 2);
    seconds(1.5);
    picture("rank");
    EXPECT_EQ(text("huoyuedu_fenghao/lab_dqgx"), "12/40");
    EXPECT_GT(myself().maxhp, life);

    int64_t coins = count(4);
    tap("huoyuedu_fenghao/but_lingqu");
    waitFor("huoyuedu_fenghao/yilingqu", 2);
    EXPECT_EQ(count(4), coins + 100);
}

TEST_F(Ranks, BossesBringPrestige) {
    demo::did(role(), demo::Deed::Killed, 500910003);
    demo::did(role(), demo::Deed::Killed, 500910003);
    seconds(1);
    UIopenManager::closeDialog("vipshengji");
    role().record.lvl = myself().lvl = 20;
    seconds(2);  // they make him a VIP as well
    DialogManager::current().closeAll();
    open("shengwang");
    waitFor("huoyuedu_fenghao");
    tap("huoyuedu_fenghao/but_jihuo");
    waitFor("huoyuedu_fenghao/but_tsfh", 2);
    tap("huoyuedu_fenghao/but_tsfh");
    until(
        "he has risen", [] { return myself().weiMingLvl == 1; }, 2);
    seconds(1.5);
    picture("prestige");
    EXPECT_EQ(text("huoyuedu_fenghao/lab_dqgx"), "12/40");
    tap("huoyuedu_fenghao/btn_yulan");
    seconds(.5);
    picture("prestige_preview");
    touch(Input::Press, {4, 4});
    touch(Input::Release, {4, 4});
    waitForEnd("tips_sw", 2);
    EXPECT_TRUE(isShown("huoyuedu_fenghao")) << "a tap beside it does nothing else";
}

}  // namespace

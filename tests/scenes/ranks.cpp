/*
 * Plays the two ways to a first rank, through merits and through killed bosses, with the real
 * client. Entering the game is done by the fixture's constructor, so each test can use role() and
 * myself() at once. Both tests prepare the values, open a window of their own and then meet in the
 * same rank window, where the first button has to be tapped before the button that raises the rank
 * appears.
 */
#include "Deeds.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "world/replication/messages.h"

namespace {

// The player gets ranks for his merits and for his prestige.
struct Ranks : Play {
    // Components of the windows that the tests use
    static constexpr auto prestigeWindow = "shengwang";
    static constexpr auto officeWindow = "guanzhi";
    static constexpr auto vipLevelNotice = "vipshengji";
    static constexpr auto rankWindow = "huoyuedu_fenghao";
    static constexpr auto salaryButton = "huoyuedu_fenghao/but_lingqu";
    static constexpr auto getFirstRankButton = "huoyuedu_fenghao/but_jihuo";
    static constexpr auto raiseRankButton = "huoyuedu_fenghao/but_tsfh";
    static constexpr auto progressLabel = "huoyuedu_fenghao/lab_dqgx";
    static constexpr auto salaryClaimedMark = "huoyuedu_fenghao/yilingqu";
    static constexpr auto previewButton = "huoyuedu_fenghao/btn_yulan";
    static constexpr auto previewTip = "tips_sw";

    Ranks() { enterGame(); }
};

TEST_F(Ranks, MeritsBringARankWithASalary) {
    constexpr int32_t meritsChanged = 26, unused = 0;
    constexpr int32_t merits = 12;
    role().record.gongxunzhi = merits;
    // The line above changes only the role's record, so this message brings the same number to the
    // client.
    role().send(valuesChanged, role().record.id, meritsChanged, merits, unused, merits);
    seconds(.3);
    // The level is written on both sides, in the role's record and in the client's own player.
    role().record.lvl = myself().lvl = 8;
    open(officeWindow);
    waitFor(rankWindow);
    EXPECT_FALSE(isShown(salaryButton));
    picture("rank_waits");
    tap(getFirstRankButton);
    waitFor(raiseRankButton, 2);
    // Read before the rank is raised, because the check below needs the old maximum to show that
    // the rank adds life.
    int64_t life = myself().maxhp;

    tap(raiseRankButton);
    until(
        "the player has a rank", [] { return myself().chenghao == 1; }, 2);
    seconds(1.5);
    picture("rank");
    EXPECT_EQ(text(progressLabel), "12/40");
    EXPECT_GT(myself().maxhp, life);

    // The salary is checked as a difference, so coins that the player already has don't matter:
    // 500 would have to become 600.
    int64_t coins = count(coin);
    tap(salaryButton);
    waitFor(salaryClaimedMark, 2);
    EXPECT_EQ(count(coin), coins + 100);
}

TEST_F(Ranks, KilledBossesBringPrestigeForARank) {
    for (int boss = 0; boss < 2; ++boss) demo::did(role(), demo::Deed::Killed, minotaur);
    seconds(1);
    UIopenManager::closeDialog(vipLevelNotice);
    role().record.lvl = myself().lvl = 20;
    seconds(2);  // the bosses also bring a VIP level, whose notice is closed
    DialogManager::current().closeAll();
    open(prestigeWindow);
    waitFor(rankWindow);
    tap(getFirstRankButton);
    waitFor(raiseRankButton, 2);
    tap(raiseRankButton);
    // This rank is kept in weiMingLvl, while the rank for merits is in chenghao.
    until(
        "the player has a rank", [] { return myself().weiMingLvl == 1; }, 2);
    seconds(1.5);
    picture("prestige");
    EXPECT_EQ(text(progressLabel), "12/40");

    // The player looks at a preview of the next ranks. A tap beside the preview closes it, but not the window below.
    tap(previewButton);
    seconds(.5);
    picture("prestige_preview");
    touch(Input::Press, {4, 4});
    touch(Input::Release, {4, 4});
    waitForEnd(previewTip, 2);
    EXPECT_TRUE(isShown(rankWindow));
}

}  // namespace

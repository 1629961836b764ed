/*
 * Plays the seal dungeon through the client's windows and checks the outcome in their labels and
 * in the session's data. A run leads from the guard, or from a direct request, into the seal
 * scene, where the waves are fought, and back to the camp, where the guard hands out the reward.
 * The client follows the server with a delay, so the tests wait for a window or scene before they
 * rely on it.
 */
#include "Bag.h"
#include "features/dungeons/defence/messages.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/session.h"
#include "Tasks.h"

namespace {

// The seal of the demons, which attack in six waves. The player claims the reward from the guard in the camp.
struct Defence : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto dungeonsWindow = "Richangfuben";
    static constexpr auto claimRewardButton = "fengmo_lingjiang_list/one_receive";
    static constexpr auto commonRunButton = "fengmodafang/btn_pt";
    static constexpr auto resultWindow = "fubentongguai";
    static constexpr auto closeResultButton = "fubentongguai/btn_sell";
    static constexpr auto killsLabel = "fubentongguai/lab_js";
    static constexpr auto perfectRunView = "fubentongguai/view_wm";
    static constexpr auto enterButton = "npc_huodong_fengmo/but_jinru";
    static constexpr auto finishAtOnceButton = "npc_huodong_fengmo/oneFinish";
    static constexpr auto claimFirstRewardButton = "npc_huodong_fengmo_lingjiang/list_gezi/item0/one_receive";
    // One button with two uses: before the waves it starts them, and during a run it asks whether
    // the player wants to leave.
    static constexpr auto startOrLeaveButton = "renwuyindao_fengmoda/but_shengji";
    static constexpr auto buyPerfectRunButton = "renwuyindao_fengmoda/but_tg";
    static constexpr auto fragmentsLabel = "renwuyindao_fengmoda/huodesuipian";
    static constexpr auto waveLabel = "renwuyindao_fengmoda/lab_bs";

    // MAP_FENGMO is the id by which the dungeon is requested and found. The run itself takes place
    // in the scene with the next number.
    static constexpr int32_t sealGuard = 800500362, sealScene = MAP_FENGMO + 1;

    void waitForFirstWave() {
        until("the first wave comes", [&] { return text(waveLabel) == "波数 1/6"; });
    }
    // travel() moves the player on the server, so the wait is needed before the client can use
    // anything in the camp.
    void enterCamp(demo::Role& role) {
        role.get<demo::Player>().travel(MAP_CAMP, {22, 23});
        waitForScene(MAP_CAMP);
    }
};

TEST_F(Defence, DemonsComeInWavesAndThePlayerClaimsHisReward) {
    demo::Role& role = enterGrown(30);
    constexpr int32_t demonCharm = 210200120;  // brings more demons
    role.get<demo::Bag>().give(demonCharm, 1, Came::Reward);
    enterCamp(role);
    Hooks::checkNpc(sealGuard);
    waitFor(enterButton);
    seconds(1);
    picture("defence");
    tap(enterButton);
    waitForScene(sealScene);
    tap(commonRunButton);
    tap(startOrLeaveButton);
    waitForFirstWave();
    seconds(1);
    EXPECT_EQ(text(fragmentsLabel), "碎片");
    picture("defence_wave");
    // Each round kills the demons that are there and then waits a second, because later waves are
    // still to come. The limit of 80 rounds stops a run that never ends, and the check of the
    // kills then fails.
    for (int i = 0; i < 80 && !isShown(resultWindow); ++i, seconds(1)) killAll(role);
    picture("defence_over");
    EXPECT_EQ(text(killsLabel), "31");
    // A second result with other numbers arrives while the window is open. The label of the kills,
    // which a perfect run doesn't show, must stay.
    role.send(defenceEnded, DefenceOver{.kills = 40, .exp = 12000});
    seconds(.2);
    EXPECT_TRUE(isShown(killsLabel)) << "the result of a perfect run is only for players who have paid for it";
    tap(closeResultButton);
    waitForScene(MAP_CAMP);
    open(dungeonsWindow);
    seconds(1);
    EXPECT_TRUE(session<FubenDataControl>().find(MAP_FENGMO)->buynum) << "the reward hasn't been claimed yet";
    UIopenManager::closeDialog(dungeonsWindow);
    // On the first visit the guard led to the button for entering. Now that a reward is waiting,
    // he leads to the list of rewards.
    Hooks::checkNpc(sealGuard);
    waitFor(claimRewardButton);
    seconds(1);
    picture("defence_reward");
    tap(claimFirstRewardButton);

    // After one successful run the player can pay for the next reward without fighting.
    role.get<demo::Bag>().give(ingot, 1000, Came::Reward);
    tap(finishAtOnceButton);
    confirm();
    waitFor(claimRewardButton);
}

TEST_F(Defence, APlayerWhoLeavesEarlyGetsTheRewardForTheWavesBefore) {
    demo::Role& role = enterGrown(30);
    enterCamp(role);
    auto begin = [&] {
        askForDungeon(MAP_FENGMO);
        waitForScene(sealScene);
        tap(startOrLeaveButton);
        waitForFirstWave();
    };
    begin();
    // One call kills only the demons that are present, so the player leaves while later waves are
    // still to come.
    killAll(role);
    seconds(1);
    tap(startOrLeaveButton);
    waitFor(messageWindow);
    picture("defence_leave");
    confirm();
    waitForScene(MAP_CAMP);
    Hooks::checkNpc(sealGuard);
    waitFor(claimRewardButton);
    seconds(1);
    tap(claimFirstRewardButton);
    waitFor(enterButton);

    // In the next run the player pays for a perfect result.
    role.get<demo::Bag>().give(ingot, 1000);
    begin();
    tap(buyPerfectRunButton);
    confirm();
    waitFor(perfectRunView);
    seconds(.5);
    picture("defence_perfect");
    EXPECT_FALSE(isShown(killsLabel));
}

TEST_F(Defence, DuringTheMainTaskTheWavesBeginWithoutATap) {
    constexpr int32_t firstTask = 100000001, sealTask = 100000045;
    demo::Role& role = enterGrown(30);
    role.get<demo::Tasks>().giveUp(firstTask);
    role.get<demo::Tasks>().take(sealTask);
    askForDungeon(MAP_FENGMO);
    waitForScene(sealScene);
    // Unlike in begin() above, nothing has tapped the start button, so the label of the first wave
    // proves that the waves began by themselves.
    waitForFirstWave();
}

}  // namespace

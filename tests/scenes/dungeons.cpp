#include "Bag.h"
#include "Drop.h"
#include "features/dungeons/events.h"
#include "features/dungeons/messages.h"
#include "features/social/team/messages.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"
#include "screens/panels/UIopenManager.h"
#include "world/map/MapUtil.h"

namespace {

struct Dungeon : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto dungeonsWindow = "Richangfuben";
    static constexpr auto tasksTab = "MobileTaskView/but_1";
    static constexpr auto guideTab = "MobileTaskView/but_2";
    static constexpr auto buyEntryButton = "fubengoumai/but_goumai";
    static constexpr auto fewerEntriesButton = "fubengoumai/but_jiang";
    static constexpr auto dungeonGuide = "renwuyindao_fuben";
    static constexpr auto claimRewardButton = "renwuyindao_fuben/but_lingqu";
    static constexpr auto dungeonNameLabel = "renwuyindao_fuben/lab_name";
    static constexpr auto gateGuide = "renwuyindao_kelumen";
    static constexpr auto leaveGateButton = "renwuyindao_kelumen/but_tuichu";
    static constexpr auto dungeonsPage = "richangfuben_gerenfuben";
    static constexpr auto buyEntriesButton = "richangfuben_gerenfuben/btn_goumai";
    static constexpr auto enterDungeonButton = "richangfuben_gerenfuben/but_jrfb";
    static constexpr auto sweepButton = "richangfuben_gerenfuben/but_saodang";
    static constexpr auto entriesLeftLabel = "richangfuben_gerenfuben/lab_shenyu";
    static constexpr auto dungeonRow = "richangfuben_gerenfuben/list_tu/";

    static constexpr int32_t goblinCamp = 20300, goblinCampScene = 20301;  // the first dungeon

    void enterGoblinCamp() {
        askForDungeon(goblinCamp);
        waitForScene(goblinCampScene);
    }
    void waitForEntriesLeft(const std::string& number) {
        until(number + " entries are left", [&] { return text(entriesLeftLabel) == number; });
    }
};

TEST_F(Dungeon, ThePlayerEntersKillsAllMonstersAndClaimsHisReward) {
    enterGame();
    auto& role = *server->accounts["test1"].roles[0];
    role.record.lvl = myself().lvl = 20;
    seconds(1);
    open(dungeonsWindow);
    waitFor(dungeonsPage);
    picture("dungeon_list");

    // The player can't sweep a dungeon, which means to get its reward without a fight, before he has won there.
    SendEvent(Events::s_saodang, goblinCamp, 0);
    seconds(.5);
    EXPECT_EQ(text(entriesLeftLabel), "3");
    tap(enterDungeonButton);
    waitForScene(goblinCampScene);
    seconds(1);
    picture("dungeon_entered");
    EXPECT_EQ(text(dungeonNameLabel), "哥布林营地");

    // The player looks at his tasks in place of the dungeon's guide.
    tap(tasksTab);
    seconds(.5);
    open(bagWindow);
    seconds(.5);
    UIopenManager::closeDialog(bagWindow);
    seconds(.5);
    picture("dungeon_tasks");
    EXPECT_FALSE(isShown(dungeonGuide));
    tap(guideTab);
    waitFor(dungeonGuide);
    seconds(.5);

    killAll(role);
    waitFor(claimRewardButton);
    picture("dungeon_over");
    int64_t before = role.record.gift;
    tap(claimRewardButton);
    confirm();
    waitForScene(MAP_VILLAGE);
    EXPECT_FALSE(isShown(dungeonGuide));
    EXPECT_GE(role.record.gift, before);

    // Now the player can sweep the dungeon, and buy another entry.
    role.get<demo::Bag>().give(ingot, 1000, Came::Reward);
    open(dungeonsWindow);
    waitFor(sweepButton);
    seconds(.5);
    EXPECT_EQ(text(entriesLeftLabel), "2");
    tap(sweepButton);
    waitForEntriesLeft("1");
    waitFor(rewardsWindow);
    tap(buyEntriesButton);
    seconds(.1);
    picture("dungeon_entries");
    tap(fewerEntriesButton);
    tap(buyEntryButton);
    confirm();
    waitForEntriesLeft("2");

    // The next day brings three entries, in addition to the entry that the player has bought.
    server->advance(24 * 3'600'000);
    waitForEntriesLeft("4");
}

TEST_F(Dungeon, DungeonsOfHigherLevelsCanBeWonToo) {
    demo::Role& role = enterGrown(60);
    // The rows of the dungeons in the window, and the scenes to which they lead.
    constexpr std::pair<const char*, int32_t> dungeons[] = {
        {"item2", 21101}, {"item3", 20401}, {"item4", 20201}, {"item5", 20101}};
    for (auto [row, scene] : dungeons) {
        open(dungeonsWindow);
        tap(std::string(dungeonRow) + row);
        picture("dungeons_high");
        tap(enterDungeonButton);
        waitForScene(scene);
        killAll(role);
        waitFor(claimRewardButton);
        seconds(1);  // the panel fades in
        tap(claimRewardButton);
        confirm();
        waitForScene(MAP_VILLAGE);
    }
}

// The player is asked whether he claims the reward now. When the time for the reward is over, this question closes. An
// invitation to a team, which another player has sent in the meantime, stays open.
TEST_F(Dungeon, ItsEndClosesOnlyItsOwnQuestion) {
    demo::Role& role = enterGrown(60);
    for (bool isInvited : {false, true}) {
        enterGoblinCamp();
        killAll(role);
        waitFor(claimRewardButton);
        seconds(1);  // the panel fades in
        tap(claimRewardButton);
        waitFor(messageWindow);
        if (isInvited) role.send(invitedToTeam, int64_t{1}, std::string("Anna"));
        seconds(30);
        waitForScene(MAP_VILLAGE);
        EXPECT_EQ(isShown(messageWindow), isInvited);
    }
}

// After a defeat the player is led out some seconds later. He leaves sooner and enters another dungeon.
TEST_F(Dungeon, APlayerWhoHasLostIsntLedOutOfTheNextDungeon) {
    demo::Role& role = enterGrown(60);
    constexpr int32_t lostDungeon = 21100;
    askForDungeon(lostDungeon);
    waitForScene(lostDungeon + 1);
    role.send(dungeonFailed);
    waitFor(messageWindow);
    picture("dungeon_lost");
    confirm();
    waitForScene(MAP_VILLAGE);

    enterGoblinCamp();
    seconds(17);
    EXPECT_EQ(MapUtil::here(), goblinCampScene);
}

TEST_F(Dungeon, DefendingTheGateIsRewardedWhenAllMonstersAreDead) {
    demo::Role& role = enterGrown(20);
    constexpr int32_t gate = 20700, treasureKey = 210200113;
    askForDungeon(gate);
    waitForScene(MAP_KELUMEN);
    waitFor(gateGuide);
    seconds(1);
    picture("dungeons_gate");
    EXPECT_FALSE(isShown(leaveGateButton));

    int64_t before = count(potion);
    auto& figure = role.get<demo::Player>();
    demo::dropItems(*figure.scene, {figure.px + 3, figure.py}, {demo::dropped(potion)}, role.record.id);
    killAll(role);
    waitFor(leaveGateButton);
    until(
        "the player has picked up the potion", [&] { return count(potion) > before; }, 12);
    EXPECT_GE(role.get<demo::Bag>().count(treasureKey), 1);
    seconds(1);
    picture("dungeons_gate_over");

    // After a new login the player is still at the gate, and is led out.
    stop();
    enterGame();
    waitFor(leaveGateButton);
    waitForScene(MAP_VILLAGE);
}

}  // namespace

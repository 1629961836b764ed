#include "Bag.h"
#include "base/lists.h"
#include "Excursion.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/dungeons/team/events.h"
#include "features/dungeons/team/messages.h"
#include "features/dungeons/team/TeamFuBenControl.h"
#include "features/goals/achievements/messages.h"
#include "features/goals/road/messages.h"
#include "features/opsactivities/window/messages.h"
#include "features/social/team/events.h"
#include "features/social/team/messages.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "killAll.h"
#include "Mailbox.h"
#include "Meeting.h"
#include "net/ConnectionManager.h"
#include "OnOrder.h"
#include "Scene.h"
#include "screens/widgets/events.h"
#include "world/notices/messages.h"

namespace {

constexpr int32_t teamDungeon = 38000, teamDungeonScene = 24901;

// Dungeons for teams. A player without a team can get helpers who are controlled by the server.
struct TeamDungeon : Play {
    // Components of the windows that the tests use
    static constexpr auto teamDungeonsWindow = "teamfuben";
    static constexpr auto dungeonList = "tuanduifuben_fuben";
    static constexpr auto queueButton = "tuanduifuben_fuben/lab_pp";
    static constexpr auto queueLabel = "tuanduifuben_fuben/lab_pp2";
    static constexpr auto rewardsLeftLabel = "tuanduifuben_fuben/lab_tj";
    static constexpr auto helpersWindow = "zhuli";
    static constexpr auto callHelpersButton = "zhuli/but_huodong";
    static constexpr auto resultWindow = "tuanduifuben_jiesuan";
    static constexpr auto closeResultButton = "tuanduifuben_jiesuan/btn_queding";
    static constexpr auto leaveDungeonButton = "renwuyindao_tuandui/but_tuichu";
    static constexpr auto memberList = "renwuyindao_tuandui_list";
    static constexpr auto rankingButton = "tuanduifuben/but_paiming";
    static constexpr auto rankingList = "tuanduifuben_paiminglist";
    static constexpr auto matchFoundWindow = "kuafu_3v3_pipei2";

    demo::Role* role = nullptr;

    void open() {
        Play::open(teamDungeonsWindow);
        waitFor(dungeonList);
    }
};

TEST_F(TeamDungeon, APlayerWithoutATeamGetsHelpersAndAPlaceInTheRanking) {
    constexpr int32_t badge = 210200142;
    role = &enterGrown(30);
    role->get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    tapMap({34, 34});  // the entrance
    waitFor(dungeonList);
    seconds(1);
    picture("team_dungeons");
    tap(queueButton);
    waitFor(helpersWindow);
    picture("team_alone");
    tap(callHelpersButton);
    waitFor(queueLabel);
    waitForScene(teamDungeonScene);
    ::killAll(role->get<demo::Player>(), [](const demo::Monster& monster) { return !isBoss(monster); });
    seconds(2);
    picture("team_fight");
    killAll(*role);
    waitFor(resultWindow);
    picture("team_result");
    EXPECT_EQ(role->get<demo::Bag>().count(badge), 3);

    // After a restart of the client the result is shown again, and the player can leave.
    stop();
    enterGame();
    waitFor(resultWindow);
    waitFor(memberList);
    tap(closeResultButton);
    tap(leaveDungeonButton);
    waitForScene(MAP_CAMP);
    open();
    EXPECT_EQ(text(rewardsLeftLabel), "今日奖励 剩余2次");  // "2 rewards left today"

    // The player wins the dungeon a second time.
    tap(queueButton);
    waitFor(helpersWindow);
    tap(callHelpersButton);
    waitForScene(teamDungeonScene);
    killAll(*role);
    waitFor(resultWindow);
    tap(closeResultButton);
    tap(leaveDungeonButton);
    waitForScene(MAP_CAMP);
    open();
    tap(rankingButton);
    seconds(1);
    tap(rankingList);
    seconds(1);
    picture("team_ranking");

    // At the end of the week the player gets one reward for his place in the ranking.
    stop();
    passDays(7);
    enterGame();
    const auto& letters = role->get<demo::Mailbox>().letters;
    EXPECT_EQ(std::ranges::count(letters, "团队副本排行奖励", &demo::Mailbox::Letter::title), 1);
}

TEST_F(TeamDungeon, APlayerWhoHasQueuedIsntAskedAgainWhenATeamIsFound) {
    role = &enterGrown(30);
    role->get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    constexpr int32_t signsUp = 1, waitsForOthers = 0;
    SendEvent(Events::teamfuben_baomingOrStateOrJion, teamDungeon, signsUp, waitsForOthers);
    seconds(1);
    role->send(matchFound, teamDungeon, 0);
    waitFor(matchFoundWindow);
    EXPECT_FALSE(isShown(messageWindow));
}

// Two players in a team. The second player is its leader.
struct TeamOfTwo : Meeting {
    static constexpr auto dungeonPanel = "renwuyindao_tuandui";
    demo::Role* me = nullptr;
    const TeamDataManager& team() const { return session<TeamDataManager>(); }

    void join() {
        meet();
        second->hear({Events::creat_team_data, Events::tong_team, signUpForTeamDungeon, joinBattleground,
                      Events::MobileKuaFuIntoBattleground, leaveBattleground, newTeam, teamFounded, teammateCame,
                      teamApplicantCame, newTeamAims, newOperationProgress, ownTitlesChanged, newRoadProgress,
                      achievementPointsChanged, matchFound});
        me = server->accounts.findRole(myself().id);
        demo::Role* leader = server->accounts.findRole(id);
        for (demo::Role* role : {me, leader}) demo::OnOrder::all().at("level")(*role, {20});
        ask(Events::creat_team_data, 0, 0);                                 // creates a team
        ConnectionManager::getConnection().Send(Events::s_shenq_team, id);  // asks to join the team
        seconds(.5);
        ask(Events::tong_team, myself().id, 1);  // answers the request
        until("the players are a team", [&] { return team().contains(id); });
    }
};

TEST_F(TeamOfTwo, AMemberEntersABattleOfTheTeamOnlyIfHeAgrees) {
    join();
    setDay(*me, 6);

    // The leader begins a siege, then a dungeon. The player doesn't answer, and stays where he is.
    int32_t home = me->record.sceneId;
    for (bool isSiege : {true, false}) {
        if (isSiege) second->gate->Send(joinBattleground, int32_t{Map_SangShi}, 1);
        else second->gate->Send(signUpForTeamDungeon, TeamSignUp{.id = teamDungeon, .state = 1, .join = 1});
        waitFor(messageWindow);
        picture(isSiege ? "called_to_siege" : "called_to_dungeon");
        waitForEnd(messageWindow, 12);
        seconds(5);
        EXPECT_EQ(me->record.sceneId, home);
    }

    // As long as the leader fights in the dungeon, the player can follow him.
    constexpr int32_t signsUp = 1, withOwnTeam = 1;
    SendEvent(Events::teamfuben_baomingOrStateOrJion, teamDungeon, signsUp, withOwnTeam);
    waitForScene(teamDungeonScene);
}

TEST_F(TeamOfTwo, APlayerWhoLosesHisConnectionInADungeonStaysInTheTeamForAWhile) {
    join();
    second->gate->Send(signUpForTeamDungeon, TeamSignUp{.id = teamDungeon, .state = 1, .join = 1});
    constexpr int delay = 5;  // seconds after which the player follows the leader
    waitFor(messageWindow);
    seconds(delay);
    tap(yesButton);
    waitForScene(teamDungeonScene);
    waitFor(dungeonPanel);
    EXPECT_GE(session<TeamFuBenControl>().seconds(), delay) << "the clock of the dungeon is the same for all players";

    // The leader loses his connection.
    second->gate->close();
    seconds(40);
    EXPECT_TRUE(team().contains(id));
    EXPECT_TRUE(myself().leader()) << "the player is the leader now";
    me->get<demo::Excursion>().end();  // the dungeon is over
    seconds(20);
    EXPECT_FALSE(team().contains(id)) << "the team doesn't wait any longer";
}

}  // namespace

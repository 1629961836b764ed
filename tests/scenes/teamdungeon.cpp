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

struct TeamDungeon : Play {
    demo::Role* role = nullptr;

    void open() {
        Play::open("teamfuben");
        waitFor("tuanduifuben_fuben");
    }
};

TEST_F(TeamDungeon, WhoeverIsAloneWaitsForOthersAndFightsForHisPlace) {
    role = &enterGrown(30);
    role->get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    tapMap({34, 34});
    waitFor("tuanduifuben_fuben");
    seconds(1);
    picture("team_dungeons");
    tap("tuanduifuben_fuben/lab_pp");
    waitFor("zhuli");
    picture("team_alone");
    tap("zhuli/but_huodong");
    waitFor("tuanduifuben_fuben/lab_pp2");
    waitForScene(24901);
    ::killAll(role->get<demo::Player>(), [](const demo::Monster& monster) { return !isBoss(monster); });
    seconds(2);
    picture("team_fight");
    killAll(*role);
    waitFor("tuanduifuben_jiesuan");
    picture("team_result");
    EXPECT_EQ(role->get<demo::Bag>().count(210200142), 3);
    stop();
    enterGame();
    waitFor("tuanduifuben_jiesuan");  // he is told once more that it is over
    waitFor("renwuyindao_tuandui_list");
    tap("tuanduifuben_jiesuan/btn_queding");
    tap("renwuyindao_tuandui/but_tuichu");  // there is nothing left to lose
    waitForScene(MAP_CAMP);
    open();
    EXPECT_EQ(text("tuanduifuben_fuben/lab_tj"), "今日奖励 剩余2次");
    tap("tuanduifuben_fuben/lab_pp");
    waitFor("zhuli");
    tap("zhuli/but_huodong");
    waitForScene(24901);
    killAll(*role);
    waitFor("tuanduifuben_jiesuan");
    tap("tuanduifuben_jiesuan/btn_queding");
    tap("renwuyindao_tuandui/but_tuichu");
    waitForScene(MAP_CAMP);
    open();
    tap("tuanduifuben/but_paiming");
    seconds(1);
    tap("tuanduifuben_paiminglist");
    seconds(1);
    picture("team_ranking");

    stop();
    passDays(7);
    enterGame();
    EXPECT_EQ(std::ranges::count(role->get<demo::Mailbox>().letters, "团队副本排行奖励", &demo::Mailbox::Letter::title),
              1)
        << "whoever was quick twice stands there once";
}

TEST_F(TeamDungeon, WhoHasSignedUpHimselfIsntAskedAgain) {
    constexpr int32_t dungeon = 38000;
    role = &enterGrown(30);
    role->get<demo::Player>().travel(MAP_CAMP, {34, 31});
    waitForScene(MAP_CAMP);
    SendEvent(Events::teamfuben_baomingOrStateOrJion, dungeon, 1, 0);
    seconds(1);
    role->send(matchFound, dungeon, 0);
    waitFor("kuafu_3v3_pipei2");
    EXPECT_FALSE(isShown("xinxitishi"));
}

struct TeamOfTwo : Meeting {
    demo::Role* me = nullptr;
    const TeamDataManager& team() const { return session<TeamDataManager>(); }

    // The other one leads.
    void join() {
        meet();
        second->hear({Events::creat_team_data, Events::tong_team, signUpForTeamDungeon, joinBattleground,
                      Events::MobileKuaFuIntoBattleground, leaveBattleground, newTeam, teamFounded, teammateCame,
                      teamApplicantCame, newTeamAims, newOperationProgress, ownTitlesChanged, newRoadProgress, newMedal,
                      matchFound});
        me = server->accounts.findRole(myself().id);
        demo::Role* him = server->accounts.findRole(id);
        for (demo::Role* role : {me, him}) demo::OnOrder::all().at("level")(*role, {20});
        ask(Events::creat_team_data, 0, 0);
        ConnectionManager::getConnection().Send(Events::s_shenq_team, id);
        seconds(.5);
        ask(Events::tong_team, myself().id, 1);
        until("they are a team", [&] { return team().contains(id); });
    }
};

TEST_F(TeamOfTwo, NobodyIsTakenAwayWithoutAYes) {
    constexpr int32_t siege = 30600, dungeon = 38000;
    join();
    setDay(*me, 6);
    int32_t home = me->record.sceneId;
    for (bool isSiege : {true, false}) {
        isSiege ? second->gate->Send(joinBattleground, siege, 1)
                : second->gate->Send(signUpForTeamDungeon, TeamSignUp{dungeon, 1, 1});
        waitFor("xinxitishi");
        picture(isSiege ? "called_to_siege" : "called_to_dungeon");
        waitForEnd("xinxitishi", 12);
        seconds(5);
        EXPECT_EQ(me->record.sceneId, home) << "silence is a no";
    }
    SendEvent(Events::teamfuben_baomingOrStateOrJion, dungeon, 1, 1);
    waitForScene(24901);  // as long as they fight there he may follow
}

TEST_F(TeamOfTwo, WhoLeavesItInItsDungeonForLongMayComeBack) {
    join();
    second->gate->Send(signUpForTeamDungeon, TeamSignUp{38000, 1, 1});
    constexpr int later = 5;
    waitFor("xinxitishi");
    seconds(later);
    tap("xinxitishi/but_1");
    waitForScene(24901);
    waitFor("renwuyindao_tuandui");
    EXPECT_GE(session<TeamFuBenControl>().seconds(), later) << "one clock runs for all of them";

    second->gate->close();
    seconds(40);
    EXPECT_TRUE(team().contains(id));
    EXPECT_TRUE(myself().leader()) << "who is there leads";
    me->get<demo::Excursion>().end();
    seconds(20);
    EXPECT_FALSE(team().contains(id)) << "nobody waits for him any more";
}

}  // namespace

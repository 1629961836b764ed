#include "Bag.h"
#include "base/lists.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"
#include "Mailbox.h"
#include "Play.h"
#include "Scene.h"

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
    auto& player = role->get<demo::Player>();
    for (const auto& thing : std::vector(player.scene->things))
        if (auto* monster = thing->as<demo::Monster>(); monster && !monster->row.i("boss"))
            demo::hurt(*monster, monster->hp, demo::Hurt::Plain, player);
    seconds(2);
    picture("team_fight");
    killAll(*role);
    waitFor("tuanduifuben_jiesuan");
    picture("team_result");
    EXPECT_EQ(role->get<demo::Bag>().count(210200142), 3);
    stop();
    enterGame();
    waitFor("tuanduifuben_jiesuan");  // he is told once more that it is over
    tap("tuanduifuben_jiesuan/btn_queding");
    tap("renwuyindao_tuandui/but_tuichu");
    seconds(.5);
    tap("xinxitishi/but_1");
    waitForScene(MAP_CAMP);
    open();
    EXPECT_EQ(text("tuanduifuben_fuben/lab_tj"), "今日奖励 剩余2次");
    tap("tuanduifuben/but_paiming");
    seconds(1);
    tap("tuanduifuben_paiminglist");
    seconds(1);
    picture("team_ranking");

    stop();
    passDays(7);
    enterGame();
    EXPECT_TRUE(
        any(role->get<demo::Mailbox>().letters, [](const auto& letter) { return letter.title == "团队副本排行奖励"; }));
}

}  // namespace

#include "Bag.h"
#include "features/dungeons/events.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"

namespace {

using RuinsPlayed = Play;

TEST_F(RuinsPlayed, TheBossLeavesWhatWakesTheBloodline) {
    demo::Role& role = enterGrown(20);
    role.get<demo::Player>().travel(MAP_CAMP, {29, 12});
    waitForScene(MAP_CAMP);
    seconds(1);
    picture("camp");
    tapMap({29, 9});
    waitFor("teskelyiji/but_fuben");
    seconds(1);
    picture("ruins");
    tap("teskelyiji1/lab_jr");
    waitForScene(25101);
    seconds(1);
    picture("ruins_inside");
    auto& player = role.get<demo::Player>();
    int64_t before = role.record.exp;
    for (demo::Monster* boss : player.scene->near<demo::Monster>(player.cell(), 100))
        demo::hurt(*boss, boss->hp, demo::Hurt::Plain, player);
    until("the boss is dead", [&] { return text("renwuyindao_teskelyiji/lab_bosszt") == "已击杀"; });
    EXPECT_GE(role.record.exp - before, 1200 + 1500) << "the ruins pay, too";
    role.get<demo::Bag>().give(210200142, 6, Came::Reward);
    SendEvent(Events::s_exitfuben);
    waitForScene(MAP_CAMP);
    open("teskelyiji");
    waitFor("teskelyiji/but_fuben");
    until("the entry is counted", [&] { return text("teskelyiji1/cishu") == "每日1/2"; });
    server->advance(24 * 3'600'000);
    until("he may enter as often as on any day", [&] { return text("teskelyiji1/cishu") == "每日2/2"; });
    closeNotices();
    tap("teskelyiji/but_paiming");
    seconds(1);
    before = myself().maxhp;
    tap("teskelxuemai/but_qianghua");
    until("it makes him stronger", [&] { return myself().maxhp > before; });
    seconds(1);
    picture("ruins_bloodline");
}

}  // namespace

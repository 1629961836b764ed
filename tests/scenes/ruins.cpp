#include "Bag.h"
#include "features/dungeons/events.h"
#include "Fighter.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"

namespace {

struct RuinsPlayed : Play {
    // Components of the windows that the tests use
    static constexpr auto ruinsKey = "teskelyiji";
    static constexpr auto ruinsWindow = "teskelyiji/but_fuben";
    static constexpr auto bloodlineTab = "teskelyiji/but_paiming";
    static constexpr auto enterRuinsButton = "teskelyiji1/lab_jr";
    static constexpr auto entriesLeftLabel = "teskelyiji1/cishu";
    static constexpr auto bossStateLabel = "renwuyindao_teskelyiji/lab_bosszt";
    static constexpr auto improveBloodlineButton = "teskelxuemai/but_qianghua";
};

TEST_F(RuinsPlayed, TheBossDropsBloodThatImprovesThePlayersBloodline) {
    constexpr int32_t ancientBlood = 210200142, expOfBoss = 1200, expOfRuins = 1500;
    demo::Role& role = enterGrown(20);
    role.get<demo::Player>().travel(MAP_CAMP, {29, 12});
    waitForScene(MAP_CAMP);
    seconds(1);
    picture("camp");
    tapMap({29, 9});  // the entrance
    waitFor(ruinsWindow);
    seconds(1);
    picture("ruins");
    tap(enterRuinsButton);
    waitForScene(MAP_RUINS + 1);
    seconds(1);
    picture("ruins_inside");

    // The player kills the boss and gets experience for the boss and for the dungeon.
    auto& player = role.get<demo::Player>();
    int64_t before = role.record.exp;
    for (demo::Monster* boss : player.scene->near<demo::Monster>(player.cell(), 100))
        demo::hurt(*boss, boss->hp, demo::Hurt::Plain, player);
    until("the boss is dead", [&] { return text(bossStateLabel) == "已击杀"; });
    EXPECT_GE(role.record.exp - before, expOfBoss + expOfRuins);
    role.get<demo::Bag>().give(ancientBlood, 6, Came::Reward);
    SendEvent(Events::s_exitfuben);  // leaves the dungeon
    waitForScene(MAP_CAMP);
    open(ruinsKey);
    waitFor(ruinsWindow);

    // On the next day the player can enter twice again.
    until("the entry is counted", [&] { return text(entriesLeftLabel) == "每日1/2"; });
    server->advance(24 * 3'600'000);
    until("the player can enter twice", [&] { return text(entriesLeftLabel) == "每日2/2"; });
    closeNotices();

    // With the blood the player improves his bloodline.
    tap(bloodlineTab);
    seconds(1);
    before = myself().maxhp;
    tap(improveBloodlineButton);
    until("the player has more life", [&] { return myself().maxhp > before; });
    seconds(1);
    picture("ruins_bloodline");
}

}  // namespace

#include "Bag.h"
#include "Deeds.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"

namespace {

// With an active talisman (摸金符) the player gets ingots for killed monsters, but only a limited number each day.
struct Talisman : Play {
    // Components of the windows that the tests use
    static constexpr auto luckyPackKey = "xingyundabao";
    static constexpr auto talismanButton = "zuoshang_mojin/bg";
    static constexpr auto secondTalisman = "mojin/list_dunpai/item1";
    static constexpr auto thirdTalisman = "mojin/list_dunpai/item2";
    static constexpr auto activateButton = "mojin/btn_zhaohuan";
    static constexpr auto activeMark = "mojin/yijihuo";
    static constexpr auto ingotsTodayLabel = "mojin/lab_xiaoguo1";
    static constexpr auto recordsButton = "mojin/but_dabao";
    static constexpr auto luckyPackWindow = "xingyundabao1";
    static constexpr auto claimLuckyPackButton = "xingyundabao1/btn_zidong";
    static constexpr auto sixthRecord = "xingyundabao/list_jilu/item5";
};

TEST_F(Talisman, AnActiveTalismanBringsIngotsForKilledMonsters) {
    demo::Role& role = enterGrown(20);
    seconds(1);
    picture("talisman_hud");
    tap(talismanButton);
    waitFor(secondTalisman);
    seconds(1);
    picture("talismans");
    tap(thirdTalisman);
    EXPECT_TRUE(the(activateButton).disabled()) << "the player's level is too low for this talisman";
    tap(secondTalisman);
    tap(activateButton);
    waitFor(activeMark);
    EXPECT_EQ(text(ingotsTodayLabel), "0/100");
    picture("talisman_awake");

    // The player kills so many monsters that he gets all ingots that the talisman brings in a day.
    for (int kill = 0; kill < 2000; ++kill) demo::did(role, demo::Deed::Killed, skeleton);
    until("the player has all ingots of the day", [&] { return text(ingotsTodayLabel) == "100/100"; });
    EXPECT_FALSE(isShown(luckyPackWindow)) << "the notice waits while a window is open";
    UIopenManager::closeDialog(luckyPackKey);
    waitFor(luckyPackWindow);
    seconds(1);
    picture("talisman_pack");
    tap(claimLuckyPackButton);
    tap(talismanButton);
    EXPECT_EQ(count(ingot), 100);
    tap(recordsButton);
    waitFor(sixthRecord);
    seconds(1);
    picture("talisman_records");
}

}  // namespace

#include "Bag.h"
#include "Deeds.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"

namespace {

// Bottles fill up with experience while the player kills monsters. He drinks a full bottle to get all of it at once.
struct Bottle : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto bottleWindow = "chaojijingyanqiu";
    static constexpr auto drinkButton = "chaojijingyanqiu/btn_yi";
    static constexpr auto usesLabel = "chaojijingyanqiu/clip_1";
    static constexpr auto bottleButton = "zhukong/but_jingyanqiu";
    static constexpr auto bottleKey = "chaojijingyan";
    static constexpr auto levelBottleWindow = "zhishengping";

    static constexpr int32_t expBottle = 210201170;        // brings experience
    static constexpr int32_t beginnersBottle = 210201180;  // brings a level, for players of low levels
    static constexpr int32_t greatBottle = 210201179;      // brings a level as well

    // Counts this number of goblins as killed by the player. The experience for them goes into one of his bottles.
    static void fillBottle(demo::Role& role, int32_t goblins) { demo::did(role, demo::Deed::Killed, goblin, goblins); }
    // Opens the window of a bottle, as a tap on it in the bag does.
    static void use(int32_t bottle) { Hooks::usePros(session<ItemDataManager>().getVoByCid(bottle)); }
};

TEST_F(Bottle, FillsUpInFightsAndBringsItsExperienceAtOnce) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(expBottle);
    fillBottle(role, 50);
    seconds(1);
    // The button for the full bottle comes back if the player closes the window without drinking.
    for (bool isSecondTime : {false, true}) {
        SCOPED_TRACE(isSecondTime);
        tap(bottleButton);
        waitFor(bottleWindow);
        seconds(.5);
        EXPECT_FALSE(isShown(bottleButton));
        if (!isSecondTime) {
            UIopenManager::closeDialog(bottleKey);
            waitFor(bottleButton);
            seconds(.5);
        }
    }
    picture("bottle");
    int64_t exp = myself().exp;
    tap(drinkButton);
    until("the experience has come", [&] { return myself().exp == exp + 5000; });
    seconds(.5);
    EXPECT_FALSE(isShown(bottleWindow)) << "the player has no other bottle";
    EXPECT_FALSE(isShown(bottleButton));
}

TEST_F(Bottle, IsntOfferedWhenThePlayerHasDrunkTenOnOneDay) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(expBottle, 2);
    for (int full = 0; full < 2; ++full) fillBottle(role, 50);
    seconds(1);
    use(expBottle);
    waitFor(bottleWindow);
    seconds(.5);
    (*session<ItemUses>().drunk)[ItemUses::Experience].times = 9;  // as if he had drunk nine bottles today
    tap(drinkButton);
    seconds(1);
    EXPECT_EQ(text(usesLabel), "10/10");
    tap(drinkButton);
    seconds(.5);
    EXPECT_EQ(count(expBottle), 1);
    UIopenManager::closeDialog(bottleKey);
    seconds(.5);
    EXPECT_FALSE(isShown(bottleButton)) << "the player may drink no more today";
}

TEST_F(Bottle, OfLevelsBringsALevelAndHasItsOwnDailyLimit) {
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(beginnersBottle, 2);
    fillBottle(role, 120);
    role.get<demo::Bag>().give(greatBottle);
    fillBottle(role, 1);  // the beginner's bottle is full now, and the great one is nearly empty
    seconds(1);
    use(beginnersBottle);
    waitFor(bottleWindow);
    seconds(.5);
    tap(drinkButton);
    until("the player has reached the next level", [] { return myself().lvl == 13; });
    auto usesToday = [](int32_t cid) { return session<ItemUses>().today(*session<ItemDataManager>().getVoByCid(cid)); };
    EXPECT_EQ(usesToday(beginnersBottle), 1);
    EXPECT_EQ(usesToday(greatBottle), 0);
    for (int full = 0; full < 2; ++full) fillBottle(role, 150);
    seconds(1);
    open(levelBottleWindow);
    waitFor(bottleWindow);
    tap(drinkButton);
    until("the great bottle is used up", [&] { return count(greatBottle) == 0; });
}

TEST_F(Bottle, ThatThePlayerHasChosenStaysSelectedWhenHeGetsAnItem) {
    demo::Role& role = enterGrown(12);
    for (int32_t cid : {beginnersBottle, greatBottle}) {
        role.get<demo::Bag>().give(cid);
        fillBottle(role, 150);
    }
    seconds(1);
    use(greatBottle);
    waitFor(bottleWindow);
    role.get<demo::Bag>().give(potion);
    seconds(1);
    EXPECT_EQ(text(usesLabel), "0/2")
        << "the window still shows the great bottle: the one for beginners could be used only once";
}

}  // namespace

#include "Bag.h"
#include "Deeds.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"

namespace {

struct Bottle : Play {};

TEST_F(Bottle, FillsUpInFightsAndBringsAllAtOnce) {
    constexpr int32_t orb = 210201170;
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(orb);
    demo::did(role, demo::Deed::Killed, 500910001, 50);
    seconds(1);
    for (bool isBack : {false, true}) {  // who has closed it is called again
        SCOPED_TRACE(isBack);
        tap("zhukong/but_jingyanqiu");
        waitFor("chaojijingyanqiu");
        seconds(.5);
        EXPECT_FALSE(isShown("zhukong/but_jingyanqiu"));
        if (!isBack) {
            UIopenManager::closeDialog("chaojijingyan");
            waitFor("zhukong/but_jingyanqiu");
            seconds(.5);
        }
    }
    picture("bottle");
    int64_t exp = myself().exp;
    tap("chaojijingyanqiu/btn_yi");
    until("the experience has come", [&] { return myself().exp == exp + 5000; });
    seconds(.5);
    EXPECT_FALSE(isShown("chaojijingyanqiu")) << "there is no other one";
    EXPECT_FALSE(isShown("zhukong/but_jingyanqiu"));
}

TEST_F(Bottle, AfterTheLastOneOfADayTheNextOneIsShownAndStays) {
    constexpr int32_t orb = 210201170;
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(orb, 2);
    for (int full = 0; full < 2; ++full) demo::did(role, demo::Deed::Killed, 500910001, 50);
    seconds(1);
    Hooks::usePros(session<ItemDataManager>().getVoByCid(orb));
    waitFor("chaojijingyanqiu");
    seconds(.5);
    (*session<ItemUses>().drunk)[ItemUses::Experience].times = 9;
    tap("chaojijingyanqiu/btn_yi");
    seconds(1);
    EXPECT_EQ(text("chaojijingyanqiu/clip_1"), "10/10");
    tap("chaojijingyanqiu/btn_yi");
    seconds(.5);
    EXPECT_EQ(count(orb), 1);
    UIopenManager::closeDialog("chaojijingyan");
    seconds(.5);
    EXPECT_FALSE(isShown("zhukong/but_jingyanqiu")) << "he may drink no more today";
}

TEST_F(Bottle, OfLevelsBringsOneAndCountsByItself) {
    constexpr int32_t beginners = 210201180, great = 210201179;
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(beginners, 2);
    demo::did(role, demo::Deed::Killed, 500910001, 120);
    role.get<demo::Bag>().give(great);
    demo::did(role, demo::Deed::Killed, 500910001, 1);
    seconds(1);
    Hooks::usePros(session<ItemDataManager>().getVoByCid(beginners));
    waitFor("chaojijingyanqiu");
    seconds(.5);
    tap("chaojijingyanqiu/btn_yi");
    until("he has a level more", [] { return myself().lvl == 13; });
    auto uses = [](int32_t cid) { return session<ItemUses>().today(*session<ItemDataManager>().getVoByCid(cid)); };
    EXPECT_EQ(uses(beginners), 1);
    EXPECT_EQ(uses(great), 0);
    for (int full = 0; full < 2; ++full) demo::did(role, demo::Deed::Killed, 500910001, 150);
    seconds(1);
    open("zhishengping");
    waitFor("chaojijingyanqiu");
    tap("chaojijingyanqiu/btn_yi");
    until("the other kind is emptied", [&] { return count(great) == 0; });
}

TEST_F(Bottle, ThatHeHasChosenStaysWhateverComesIntoHisBag) {
    constexpr int32_t beginners = 210201180, great = 210201179;
    demo::Role& role = enterGrown(12);
    for (int32_t cid : {beginners, great}) {
        role.get<demo::Bag>().give(cid);
        demo::did(role, demo::Deed::Killed, 500910001, 150);
    }
    seconds(1);
    Hooks::usePros(session<ItemDataManager>().getVoByCid(great));
    waitFor("chaojijingyanqiu");
    role.get<demo::Bag>().give(210200001);
    seconds(1);
    EXPECT_EQ(text("chaojijingyanqiu/clip_1"), "0/2") << "the one for beginners can be used once";
}

}  // namespace

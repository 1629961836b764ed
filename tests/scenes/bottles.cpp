#include "Bag.h"
#include "Deeds.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/hooks.h"

namespace {

struct Bottle : Play {};

TEST_F(Bottle, FillsUpInFightsAndBringsAllAtOnce) {
    constexpr int32_t orb = 210201170;
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().add(orb);
    demo::did(role, demo::Deed::Killed, 500910001, 50);
    seconds(1);
    EXPECT_TRUE(session<ItemUses>().chaojiVo);
    Hooks::usePros(session<ItemDataManager>().getVoByCid(orb));
    waitFor("chaojijingyanqiu");
    seconds(.5);
    picture("bottle");
    int64_t exp = myself().exp;
    tap("chaojijingyanqiu/btn_yi");
    until("the experience has come", [&] { return myself().exp == exp + 5000; });
    seconds(.5);
    EXPECT_FALSE(isShown("chaojijingyanqiu")) << "there is no other one";
}

}  // namespace

// When a player uses several items of a kind at once, only as many are used up as have an effect.
#include "Bag.h"
#include "Deeds.h"
#include "features/items/bag/events.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "Scene.h"
#include "screens/hooks.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t heals = 50;  // what a potion heals

struct Using : Play {
    // Components of the windows that the tests use
    static constexpr auto useSeveralWindow = "piliangsy";
    static constexpr auto useCountLabel = "piliangsy/lable_shuliang";
    static constexpr auto useButton = "piliangsy/but_goumai";
    static constexpr auto useAllButton = "beibao/beibao/but_yjsy";
    static constexpr auto useAllWindow = "yijianshiyong";
    static constexpr auto confirmUseAllButton = "yijianshiyong/but_goumai";

    demo::Bag& bag() { return role().get<demo::Bag>(); }
    void give(int32_t cid, int32_t number = 1) {
        ASSERT_TRUE(bag().add(cid, number));
        until("the client knows the items", [&] { return count(cid) == bag().count(cid); });
    }
    static std::shared_ptr<PropsVO> held(int32_t cid) { return session<ItemDataManager>().getVoByCid(cid); }
};

// The client and the server each have a list of effects of which a player can use too many, such as healing. Both lists
// must contain the same effects.
TEST_F(Using, NoMoreItemsAreUsedThanHaveAnEffect) {
    makeGuild(enterGrown(70));
    for (const auto& [effect, use] : demo::OnUse::all()) {
        bool isCounted = use.helps != demo::OnUse::always && use.helps != demo::OnUse::once;
        EXPECT_EQ(isCounted, OfUse::find(effect) != nullptr) << effect;
    }

    // The player has 999 items of a kind, and wants to use all of them. The client calculates how many have an effect,
    // and the server must use up exactly this number. This is tested with each kind of item.
    for (const Value::Field& row : table("prop").fields()) {
        int32_t cid = row.key.i();
        const Value& item = table("item")[cid];
        bool isForOthers = item.i("job") && item.i("job") != myself().faction;
        bool isCounted = OfUse::find(row.value["effect"]["name"].view()) && !ItemUses::isBottle(cid);
        if (!isCounted || isForOthers) continue;
        SCOPED_TRACE(item.s("name"));
        bag().spend(cid, bag().count(cid));
        give(cid, 999);
        weaken(3 * heals);
        for (int round = 0; round < 2 && count(cid); ++round) {
            int64_t before = count(cid), useful = std::min(before, session<ItemUses>().ofUse(*held(cid)));
            SendEvent(Events::s_useitem, *held(cid), static_cast<int32_t>(before));  // uses the item
            seconds(.5);
            EXPECT_EQ(count(cid), before - useful);
        }
    }
}

TEST_F(Using, TheClientOffersToUseAsManyItemsAsHaveAnEffect) {
    constexpr int32_t shieldPill = 210204003, talentPill = 210204002;
    enterGrown(70);
    auto hasFullLife = [] { return myself().hp == myself().maxhp; };
    until("the player has full life", hasFullLife);
    give(potion, 40);
    give(shieldPill, 5);
    give(talentPill, 3);

    // With full life a potion isn't used.
    auto before = count(potion);
    Hooks::usePros(held(potion));
    seconds(.5);
    EXPECT_FALSE(isShown(useSeveralWindow));
    EXPECT_TRUE(isToldOf("生命已满，用不上" + held(potion)->name));  // "you have full life"
    ItemDataManager::use(held(potion));                              // the quick slots use items in this way
    seconds(.5);
    EXPECT_EQ(count(potion), before);

    // Two potions wouldn't quite be enough, so three are offered.
    weaken(2 * heals + 1);
    Hooks::usePros(held(potion));
    waitFor(useSeveralWindow);
    seconds(.5);
    EXPECT_EQ(text(useCountLabel), "3");
    tap(useButton);
    until("the player has full life", hasFullLife);
    EXPECT_EQ(count(potion), before - 3);

    // When the player's shield can't become any stronger, the button to use all items leaves out the pills for it.
    demo::OnUse::find("neigong")->does(role(), Value::object({{"value", 1'000'000}}), 1);
    seconds(.5);
    open(bagWindow);
    tap(useAllButton);
    waitFor(useAllWindow);
    seconds(.3);
    tap(confirmUseAllButton);
    until("the other pills are used", [&] { return !count(talentPill); });
    EXPECT_EQ(count(shieldPill), 5);
}

// When a player has little life and no potions, the client reads a scroll that takes him to the village. It doesn't do
// so in the safe part of the camp.
TEST_F(Using, AScrollIsReadAutomaticallyOnlyWhereThePlayerCanBeAttacked) {
    auto& player = enterGrown(70).get<demo::Player>();
    constexpr int32_t manaPotion = 210200002;
    for (int32_t drink : {potion, manaPotion}) bag().spend(drink, bag().count(drink));
    give(ItemConst::CHUANSONG_CID);
    player.travel(MAP_CAMP, {29, 24});
    waitForScene(MAP_CAMP);
    seconds(1);
    weaken(player.maxhp * 9 / 10);
    seconds(2);
    EXPECT_EQ(MapUtil::here(), MAP_CAMP);
    player.scene->place(player, player.scene->openNear({8, 22}));  // outside the safe part of the camp
    waitForScene(MAP_VILLAGE);
}

TEST_F(Using, ASecondCardForAVipLevelProlongsTheTimeOfTheFirst) {
    constexpr int32_t card = 210299006;    // gives the player a VIP level for a while
    constexpr int32_t vipForAWhile = 127;  // the state in which the player has this level
    enterGrown(20);
    give(card, 2);
    auto& states = role().get<demo::Player>().states;
    int64_t lasts = table("state")[vipForAWhile].i("last") * 1000;

    // The player uses both cards. The state lasts as long as two cards together.
    for (int i = 0; i < 2; ++i) {
        SendEvent(Events::s_useitem, *held(card), 1);  // uses the item
        seconds(1);
    }
    EXPECT_FALSE(count(card));
    EXPECT_NEAR(static_cast<double>(states[vipForAWhile].until - server->now()), static_cast<double>(2 * lasts), 3000);

    // When the time of one card is over, the player is still in this state.
    server->advance(lasts + 10'000);
    seconds(1);
    EXPECT_TRUE(states.contains(vipForAWhile));
    EXPECT_EQ(demo::OnExpRate::raise(role(), 100), 105)
        << "the player gets 5 % more experience, as with a VIP level of his own";
}

TEST_F(Using, APillBringsExactlyOneLevelAndCantBeUsedAtTheLastLevel) {
    constexpr int32_t pill = 210201181, lastLevel = 81;
    demo::Role& role = enterGrown(38);
    demo::gainExp(role, demo::neededExp(role) - 100);
    int64_t expBefore = role.record.exp;
    give(pill, 3);
    SendEvent(Events::s_useitem, *held(pill), 1);  // uses the item
    until("the player has the next level", [&] { return role.record.lvl == 39; });
    EXPECT_EQ(role.record.exp, expBefore);

    // At the last level the player keeps the pill and his experience.
    while (role.record.lvl < lastLevel) demo::gainExp(role, demo::neededExp(role));
    demo::gainExp(role, 100'000);
    seconds(1);
    SendEvent(Events::s_useitem, *held(pill), 1);
    seconds(1);
    EXPECT_EQ(count(pill), 2);
    EXPECT_EQ(role.record.exp, 100'000);

    // When the player gives up five levels, he also keeps the experience.
    demo::sink(role, 5);
    EXPECT_EQ(role.record.lvl, lastLevel - 5);
    EXPECT_EQ(role.record.exp, 100'000);
}

}  // namespace

// What is used up has helped.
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

constexpr int32_t drink = 210200001, heals = 50;

struct Using : Play {
    demo::Bag& bag() { return role().get<demo::Bag>(); }
    void give(int32_t cid, int32_t some = 1) {
        ASSERT_TRUE(bag().add(cid, some));
        until("it is there", [&] { return count(cid) == bag().count(cid); });
    }
    static std::shared_ptr<PropsVO> held(int32_t cid) { return session<ItemDataManager>().getVoByCid(cid); }
};

// Whatever the server says that it can't waste, the client knows as well.
TEST_F(Using, TakesNoMoreThanHelpsAndTheClientCountsAlike) {
    makeGuild(enterGrown(70));
    for (const auto& [effect, use] : demo::OnUse::all()) {
        bool isCounted = use.helps != demo::OnUse::always && use.helps != demo::OnUse::once;
        EXPECT_EQ(isCounted, OfUse::find(effect) != nullptr) << effect;
    }
    for (const Value::Field& row : table("prop").fields()) {
        int32_t cid = row.key.i();
        const Value& item = table("item")[cid];
        bool isForOthers = item.i("job") && item.i("job") != myself().faction;
        if (!OfUse::find(row.value["effect"]["name"].view()) || ItemUses::isBottle(cid) || isForOthers) continue;
        SCOPED_TRACE(item.s("name"));
        bag().spend(cid, bag().count(cid));
        give(cid, 999);
        weaken(3 * heals);
        for (int round = 0; round < 2 && count(cid); ++round) {
            int64_t before = count(cid), helps = std::min(before, session<ItemUses>().ofUse(*held(cid)));
            SendEvent(Events::s_useitem, *held(cid), static_cast<int32_t>(before));
            seconds(.5);
            EXPECT_EQ(count(cid), before - helps);
        }
    }
}

TEST_F(Using, OffersAsManyAsHelp) {
    constexpr int32_t pill = 210204003, other = 210204002;
    enterGrown(70);
    until("he is whole", [] { return myself().hp == myself().maxhp; });  // whom an office has made stronger
    give(drink, 40);
    give(pill, 5);
    give(other, 3);
    auto before = count(drink);
    Hooks::usePros(held(drink));
    seconds(.5);
    EXPECT_FALSE(isShown("piliangsy"));
    EXPECT_TRUE(isToldOf("生命已满，用不上" + held(drink)->name));
    ItemDataManager::use(held(drink));  // as the quick slots do
    seconds(.5);
    EXPECT_EQ(count(drink), before);

    weaken(2 * heals + 1);
    Hooks::usePros(held(drink));
    waitFor("piliangsy");
    seconds(.5);
    EXPECT_EQ(text("piliangsy/lable_shuliang"), "3");
    tap("piliangsy/but_goumai");
    until("he is whole", [] { return myself().hp == myself().maxhp; });
    EXPECT_EQ(count(drink), before - 3);

    demo::OnUse::find("neigong")->does(role(), Value::object({{"value", 1'000'000}}), 1);  // all that he can learn
    seconds(.5);
    open("beibao");
    tap("beibao/beibao/but_yjsy");
    waitFor("yijianshiyong");
    seconds(.3);
    tap("yijianshiyong/but_goumai");
    until("the others are used", [&] { return !count(other); });
    EXPECT_EQ(count(pill), 5);
}

TEST_F(Using, AScrollLeadsHomeOnlyFromWhereHeCanBeStruck) {
    auto& player = enterGrown(70).get<demo::Player>();
    for (int32_t potion : {drink, 210200002}) bag().spend(potion, bag().count(potion));
    give(ItemConst::CHUANSONG_CID);
    player.travel(MAP_CAMP, {29, 24});
    waitForScene(MAP_CAMP);
    seconds(1);
    weaken(player.maxhp * 9 / 10);
    seconds(2);
    EXPECT_EQ(MapUtil::here(), MAP_CAMP);
    player.scene->place(player, player.scene->openNear({8, 22}));
    waitForScene(MAP_VILLAGE);
}

TEST_F(Using, TimeIsAddedToTime) {
    constexpr int32_t card = 210299006, lent = 127;
    enterGrown(20);
    give(card, 2);
    auto& states = role().get<demo::Player>().states;
    int64_t lasts = table("state")[lent].i("last") * 1000;
    for (int i = 0; i < 2; ++i) {
        SendEvent(Events::s_useitem, *held(card), 1);
        seconds(1);
    }
    EXPECT_FALSE(count(card));
    EXPECT_NEAR(static_cast<double>(states[lent].until - server->now()), static_cast<double>(2 * lasts), 3000);
    server->advance(lasts + 10'000);
    seconds(1);
    EXPECT_TRUE(states.contains(lent));
    EXPECT_EQ(demo::OnExpRate::raise(role(), 100), 105) << "he learns as with a level of his own";
}

TEST_F(Using, APillBringsAWholeLevelAndNothingIsLostAtTheLastOne) {
    constexpr int32_t pill = 210201181, last = 81;
    demo::Role& role = enterGrown(38);
    demo::gainExp(role, demo::neededExp(role) - 100);
    int64_t had = role.record.exp;
    give(pill, 3);
    SendEvent(Events::s_useitem, *held(pill), 1);
    until("he has risen", [&] { return role.record.lvl == 39; });
    EXPECT_EQ(role.record.exp, had);

    while (role.record.lvl < last) demo::gainExp(role, demo::neededExp(role));
    demo::gainExp(role, 100'000);
    seconds(1);
    SendEvent(Events::s_useitem, *held(pill), 1);
    seconds(1);
    EXPECT_EQ(count(pill), 2);
    EXPECT_EQ(role.record.exp, 100'000);
    demo::sink(role, 5);
    EXPECT_EQ(role.record.lvl, last - 5);
    EXPECT_EQ(role.record.exp, 100'000) << "he gives five levels, and no more";
}

}  // namespace

// Tests that the player can put on again what he has worn once, and that a temporary outfit that ends takes nothing
// else with it.
#include "features/companions/wardrobe/messages.h"
#include "features/items/bag/messages.h"
#include "features/mall/auction/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "PackageServer.h"
#include "Tasks.h"

namespace {

struct PackageWearing : PackageServer {
    demo::Bag& bag(Client& client) { return role(client).get<demo::Bag>(); }
};

// The player takes an axe off and puts it on again, although his level is lower now or his two classes were exchanged.
TEST_F(PackageWearing, WhatHeHasWornHeWearsAgain) {
    constexpr int32_t axe = 101100051, arm = 1, tooLow = -1305;
    PlayerRecord& record = role(a).record;
    auto wear = [&] { return ask(a, wearItem, WearItem{axe, OwnSlot(slotOf(axe))}); };
    auto takeOff = [&](int32_t set) { return ask(a, takeOffItem, OwnSlot(set + arm)); };
    record.lvl = 52;
    bag(a).give(axe);
    EXPECT_EQ(wear(), 0);
    record.lvl = 47;
    EXPECT_EQ(takeOff(SequenceUtil::sBody), 0);
    EXPECT_EQ(wear(), 0);
    EXPECT_EQ(bag(a).inSlot(SequenceUtil::sBody + arm)->cid, axe);

    record.funArr = {2, 1};
    bag(a).swapSets();
    EXPECT_EQ(takeOff(SequenceUtil::sBody1), 0);
    EXPECT_EQ(wear(), 0);
    EXPECT_EQ(bag(a).inSlot(SequenceUtil::sBody1 + arm)->cid, axe);

    // Each class has its own equipment. A necklace that any class can wear goes to the class that wears the worse one.
    constexpr int32_t poorNecklace = 107000031, goodNecklace = 107000051, neck = 8;
    auto wearNew = [&](int32_t cid) {
        bag(a).give(cid);
        return ask(a, wearItem, WearItem{cid, OwnSlot(slotOf(cid))});
    };
    record.lvl = 52;
    EXPECT_TRUE(wearNew(poorNecklace) == 0 && wearNew(goodNecklace) == 0);
    record.funArr = {1, 2};
    bag(a).swapSets();
    EXPECT_EQ(ask(a, wearItem, WearItem{poorNecklace, OwnSlot(slotOf(poorNecklace))}), 0);
    EXPECT_EQ(bag(a).inSlot(SequenceUtil::sBody + neck)->cid, poorNecklace);
    EXPECT_EQ(bag(a).inSlot(SequenceUtil::sBody1 + neck)->cid, goodNecklace);

    play(b, "wang", "风清扬");
    bag(b).give(axe);
    EXPECT_EQ(ask(b, wearItem, WearItem{axe, OwnSlot(bag(b).list(SequenceUtil::sBag).items.back().seq)}), tooLow);
}

// The player has two classes. Whichever is active, he must be able to wear all equipment that he gets for tasks and
// activities.
TEST_F(PackageWearing, WhatIsGivenToAClassCanBePutOn) {
    demo::Role& own = role(a);
    own.record.funArr = {1, 2};
    std::string refused;
    auto putOn = [&](const std::string& from) {
        for (const ItemRecord& piece : bag(a).list(SequenceUtil::sBag).items) {
            const Value& item = table("item")[piece.cid];
            bool isForClass = item.i("part") && item.i("job");
            own.record.lvl = std::max(own.record.lvl, item.i("lvl"));
            if (isForClass && ask(a, wearItem, WearItem{piece.cid, OwnSlot(piece.seq)}))
                refused += "\n" + from + ": " + item.s("name") + " as " + std::to_string(own.record.faction);
            if (const ItemRecord* remaining = bag(a).inSlot(piece.seq))
                bag(a).take(remaining->seq, remaining->counts, Went::Silent);
        }
    };
    for (int32_t job : own.record.funArr) {
        own.record.faction = job;
        for (const Value::Field& task : table("t_truck").fields()) {
            demo::reward(own, task.value);
            putOn(task.value.s("name"));
        }
        for (const Value::Field& activity : table("other_activity").fields())
            for (const Value& row : activity.value.items()) {
                demo::Award award = demo::awardFor(own, row);
                bag(a).reward(award.items, award.counts);
                putOn("activity " + activity.key.s());
            }
    }
    EXPECT_EQ(refused, "");
}

// Refining a ring of the second class makes the player stronger only while this class is active.
TEST_F(PackageWearing, RefiningMakesWhatHeWearsStronger) {
    constexpr int32_t ring = 104000004, second = SequenceUtil::sBody1 + 4;
    PlayerRecord& record = role(a).record;
    record.funArr = {1, 2};
    bag(a).wearNew(ring, second);
    for (int32_t job : record.funArr) {
        record.faction = job;
        ItemRecord worn = bag(a).at(second);
        std::vector<double> before = bag(a).property();
        ++worn.reglvl;
        bag(a).change(worn);
        EXPECT_EQ(bag(a).property() != before, job == 2);
    }
}

// An outfit lasts some days. A second one extends the time and keeps the level. In the auction it is sold only as long
// as it lasts.
TEST_F(PackageWearing, WhatPassesTakesNothingAlong) {
    constexpr int32_t outfit = 104501131, day = 86400;
    constexpr int32_t place = SequenceUtil::shizhuang + 113;
    auto wear = [&] { return ask(a, wearItem, WearItem{outfit, OwnSlot(slotOf(outfit))}); };
    bag(a).give(outfit);
    constexpr int32_t outfitDust = 210205021;  // raises the level of an outfit
    bag(a).give(outfitDust, 10);
    EXPECT_EQ(wear(), 0);
    EXPECT_EQ(ask(a, raiseOutfit, place), 0);

    // An outfit lasts seven days. One day is left of the first one, and the second one adds seven.
    server->advance(6 * int64_t{day} * 1000);
    bag(a).give(outfit, 2);
    EXPECT_EQ(wear(), 0);
    EXPECT_EQ(bag(a).at(place).reglvl, 1);
    EXPECT_NEAR(demo::keepsUntil(bag(a).at(place)), server->seconds() + 8 * day, 60);

    // The third outfit lasts one more day, and so does its offer in the auction.
    server->advance(6 * int64_t{day} * 1000);
    EXPECT_EQ(ask(a, offerInAuction, AuctionOffer{outfit, OwnSlot(slotOf(outfit)), 1500, 1}), 0);
    ask(a, listOwnOffers, 0, 0, 0);
    auto offer = a.take<ListingPage<true>>(listOwnOffers);
    ASSERT_EQ(offer->listings.size(), 1u);
    EXPECT_NEAR(offer->listings[0].timer, day, 60);
    EXPECT_GT(offer->listings[0].item.seq, offerSlots) << "the number must not be that of a slot of the buyer";
    play(b, "wang", "风清扬");
    constexpr int32_t coins = 4;
    bag(b).give(coins, 5000);
    server->advance(int64_t{day} * 1000);
    EXPECT_NE(ask(b, buyFromAuction, AuctionDeal{0, offer->listings[0].item.seq, 1}), 0);
    EXPECT_EQ(bag(b).count(coins), 5000);
}

}  // namespace

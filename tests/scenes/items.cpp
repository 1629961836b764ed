#include "Bag.h"
#include "base/HtmlUtil.h"
#include "combat/HookDataControl.h"
#include "Deeds.h"
#include "Drop.h"
#include "features/character/holyspirit/messages.h"
#include "features/chat/ChatLinks.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/items/recycling/messages.h"
#include "features/items/synthesis/events.h"
#include "features/mall/auction/messages.h"
#include "features/mall/window/events.h"
#include "features/mall/window/messages.h"
#include "Fighter.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/CoolManager.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Mall.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "log.h"
#include "Mailbox.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "Scene.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/panels/ItemTag.h"
#include "screens/panels/KuaiSuGouMaiView.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/whyDear.h"
#include "screens/widgets/User_eq.h"
#include "velm/DialogManager.h"
#include "velm/List.h"
#include "velm/StageObj.h"
#include "velm/UILabel.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/messages.h"
#include "world/player/Player.h"
#include "world/player/ThingPickControl.h"

#include <numeric>

namespace {

constexpr int32_t potion = 210200001, shoes = 105000001, ring = 104000001, gift = 210200100, woodSword = 101000001,
                  iron = 210300002, oil = 210201082;

// All texts of a tip, in their order.
std::string textsOf(const Node3D& node) {
    std::string all;
    if (auto* label = dynamic_cast<const UILabel*>(&node); label && !label->text().empty())
        all += removeHtml(label->text()) + " ";
    for (const auto& child : node.children())
        if (child->visible()) all += textsOf(*child);
    return all;
}

struct ItemsPlayed : Play {
    void logIn() {
        enterGame();
        until("his things are there", [] { return session<ItemDataManager>().userItemNum() > 0; });
    }
    demo::Bag& bag() { return role().get<demo::Bag>(); }
    int32_t slotOf(int32_t cid) {
        auto items = bag().list(SequenceUtil::sBag).items;
        return std::ranges::find(items, cid, &ItemRecord::cid)->seq;
    }
    void openBag() {
        open("beibao");
        waitFor("beibao/" + std::to_string(potion));
        seconds(.5);
    }
    // A tap waits for a second one before it shows the tip.
    void tapItem(int32_t cid) {
        tap("beibao/" + std::to_string(cid));
        waitFor("tips");
    }
};

TEST_F(ItemsPlayed, ShoesArePutOnAndStayOn) {
    logIn();
    auto& items = session<ItemDataManager>();
    EXPECT_EQ(count(potion), 20);
    openBag();
    picture("bag");
    tapItem(shoes);
    picture("tip_equipment");
    choose("装备");
    EXPECT_EQ(count(shoes), 0);
    ASSERT_TRUE(items.getDataByPart(11));
    tapItem(potion);
    picture("tip_potion");
    choose("拆分");
    tap("chaifen/lab_queding");
    until("there are two stacks", [&] { return items.getItemArrByItemCid(potion).size() == 2; });
    server->line.delay = 300;
    tap("beibao/beibao/but_zl");
    ItemDataManager::use(items.getVoByCid(potion));
    SendEvent(Events::s_diuqi, *items.getVoByCid(potion));
    until("they are one again", [&] { return items.getItemArrByItemCid(potion).size() == 1; });
    server->line.delay = 0;
    seconds(1);
    EXPECT_EQ(count(potion), 20) << "nobody knows what lies in its place by the time the server hears of it";

    ASSERT_TRUE(bag().add(ring));
    seconds(.5);
    logIn();
    EXPECT_TRUE(session<ItemDataManager>().getDataByPart(11));
    EXPECT_EQ(count(ring), 1);
}

// The only free place of his bag is the one that he has just emptied.
TEST_F(ItemsPlayed, WhatHasComeToAPlaceUnseenIsNotMeant) {
    constexpr int32_t pill = 210200114, tooGood = 101100051;
    logIn();
    int32_t meant = potion;
    for (auto [next, since] : std::initializer_list<std::pair<int32_t, double>>{{iron, 0}, {oil, .3}, {pill, 1.5}}) {
        while (bag().add(tooGood)) continue;
        seconds(1);
        OwnSlot seen = *session<ItemDataManager>().getVoByCid(meant);
        server->line.delay = 2000;
        SendEvent(Events::s_diuqi, seen);
        until("it is gone", [&] { return !bag().count(meant); });
        ASSERT_TRUE(bag().add(next));
        ASSERT_EQ(slotOf(next), seen.told);
        seconds(since);
        SendEvent(Events::s_diuqi, seen);
        server->line.delay = 0;
        seconds(2.5);
        EXPECT_EQ(bag().count(next), 1) << since << " s later";
        meant = next;
    }
}

TEST_F(ItemsPlayed, OfTwoEqualRingsBothArePutOn) {
    constexpr int32_t betterShoes = 105000002, betterRing = 104000002;
    auto& bag = enterGrown(30).get<demo::Bag>();
    seconds(1);
    for (int32_t cid : {betterShoes, betterRing, betterRing}) bag.give(cid);
    until("they are in the bag", [] { return count(betterRing) == 2; });
    SendEvent(Events::s_zhenglibag, int32_t{SequenceUtil::sBag});  // they are offered, and lie elsewhere now
    until(
        "he wears all", [] { return !count(betterShoes) && !count(betterRing); }, 20);
}

TEST_F(ItemsPlayed, ARingThatHeHasWorkedOnStaysWhereAnotherPlaceIsFree) {
    constexpr int32_t own = 104000003, better = 104000004;
    auto& bag = enterGrown(30).get<demo::Bag>();
    bag.wearNew(own);
    ItemRecord lucky = *bag.worn(4);
    lucky.lucky = 3;
    bag.change(lucky);
    bag.give(better, 2);
    until(
        "he wears one of them", [&] { return bag.count(better) == 1; }, 10);
    seconds(8);
    EXPECT_FALSE(bag.count(own)) << "that one he takes off himself";
}

TEST_F(ItemsPlayed, AnOutfitIsHisToGiveAwayUntilHeHasPutItOn) {
    constexpr int32_t outfit = 104501121;
    auto& bag = enterGrown(30).get<demo::Bag>();
    seconds(1);
    bag.give(outfit);
    waitFor("shengji");
    waitForEnd("shengji");
    EXPECT_EQ(bag.count(outfit), 1) << "silence is a no";
}

TEST_F(ItemsPlayed, WhatIsOfferedWaitsUntilHeCanSeeIt) {
    logIn();
    openBag();
    for (int32_t cid : {gift, shoes}) ASSERT_TRUE(bag().add(cid));
    seconds(7);
    EXPECT_EQ(count(shoes), 2) << "nobody puts them on behind his back";
    UIopenManager::closeDialog("beibao");
    waitFor("shiyongwuping", 10);  // before the shoes, or behind them
    waitForEnd("shiyongwuping", 6);
    until(
        "he wears them", [] { return count(shoes) == 1; }, 10);
}

TEST_F(ItemsPlayed, AnOfferCountsWhatIsLeft) {
    constexpr int32_t pill = 210204003;
    auto& bag = enterGrown(30).get<demo::Bag>();
    openBag();
    bag.give(pill, 3);
    seconds(.5);
    bag.spend(pill, 1);
    seconds(.5);
    UIopenManager::closeDialog("beibao");
    waitFor("shiyongwuping", 2);
    EXPECT_TRUE(isSaid(the("shiyongwuping"), "2"));
}

TEST_F(ItemsPlayed, AnOfferUsesOnlyWhatHasCome) {
    constexpr int32_t pill = 210204003;
    auto& bag = enterGrown(30).get<demo::Bag>();
    bag.give(pill, 10);
    waitFor("shiyongwuping", 5);
    waitForEnd("shiyongwuping", 10);
    bag.give(pill, 2);
    waitFor("shiyongwuping", 5);
    tap("shiyongwuping/check_tishi");
    until(
        "the two are used", [&] { return bag.count(pill) == 10; }, 3);
    seconds(1);
    EXPECT_EQ(bag.count(pill), 10) << "he keeps those for later";
}

// Also when nothing has come into his bag before.
TEST_F(ItemsPlayed, WhoGrowsPutsOnWhatHeHas) {
    logIn();
    demo::gainExp(role(), 100);
    until(
        "he wears the shoes", [] { return !count(shoes) && session<ItemDataManager>().getDataByPart(11); }, 10);
}

// An outfit never leaves the wardrobe, so nobody puts it there for him.
TEST_F(ItemsPlayed, WhatHeLeavesInHisBagIsOfferedOnce) {
    constexpr int32_t outfit = 104501121;
    demo::Role& role = enterGrown(46);
    bag().give(outfit);
    auto isOffered = [this] { return isShown("shengji") && isSaid(the("shengji"), "赤霄战袍"); };
    until("it is offered", isOffered, 10);
    waitForEnd("shengji", 10);
    demo::gainExp(role, demo::neededExp(role));
    until("he has grown", [] { return myself().lvl == 47; });
    for (int moment = 0; moment < 20; ++moment) {
        DialogManager::current().closeAll();  // what the new level has opened
        seconds(.5);
        EXPECT_FALSE(isOffered());
    }
    EXPECT_EQ(count(outfit), 1);
}

TEST_F(ItemsPlayed, GiftsAreOpenedAndThingsAreKeptInTheWarehouse) {
    logIn();
    openBag();
    tapItem(gift);
    choose("使用");
    EXPECT_EQ(count(gift), 0);
    EXPECT_EQ(count(potion), 30);
    EXPECT_EQ(myself().gift, 500);

    open("beibao", 3);
    tapItem(potion);
    picture("tip_deposit");
    for (int i = 0; i < 20; ++i) tap("tips/but_jiang");
    choose("存入");
    EXPECT_EQ(count(potion), 20);
    picture("warehouse");
    constexpr int32_t firstPlace = 30001;
    auto kept = session<ItemDataManager>().getVobyseq(firstPlace);
    ASSERT_TRUE(kept) << "or nobody could use it";
    EXPECT_EQ(kept->counts, 10);
    tap("cangku/" + std::to_string(potion));
    waitFor("tips");
    choose("取出");
    EXPECT_EQ(count(potion), 30);

    constexpr int32_t wayHome = 210200010;
    server->line.delay = 1500;
    tapItem(potion);
    int parts = the("tips").numChildren();
    choose("存入");
    tapItem(wayHome);
    seconds(.3);
    EXPECT_EQ(the("tips").numChildren(), parts) << "no veil lies over it because of the last thing";
    choose("存入");
    server->line.delay = 0;
    until(
        "both are kept", [&] { return !count(potion) && !count(wayHome); }, 5);
    for (int32_t item : {potion, wayHome}) {
        tap("cangku/" + std::to_string(item));
        choose("取出");
    }

    constexpr int32_t pill = 210200114;
    ASSERT_TRUE(bag().add(pill, 2));
    open("beibao");
    tap("beibao/beibao/but_yjsy");
    waitFor("yijianshiyong");
    seconds(.3);
    picture("use_all");
    tap("yijianshiyong/but_goumai");
    until(
        "all is used up", [&] { return !count(pill); }, 3);

    constexpr int32_t scroll = 210200079;  // it is read when it comes
    server->line.delay = 300;
    for (int i = 0; i < 2; ++i) {
        bag().give(scroll);
        seconds(.2);
    }
    server->line.delay = 0;
    until(
        "both are read", [&] { return !bag().count(scroll); }, 3);
}

TEST_F(ItemsPlayed, UsingAllMakesRoomForTheGifts) {
    auto& bag = enterGrown(70).get<demo::Bag>();
    for (int32_t cid : {210200114, 210204002, 210204003, 210204004}) ASSERT_TRUE(bag.add(cid));
    while (bag.add(woodSword)) {}
    openBag();
    tap("beibao/beibao/but_yjsy");
    waitFor("yijianshiyong");
    seconds(.3);
    tap("yijianshiyong/but_goumai");
    until(
        "the gift is open as well", [&] { return !bag.count(gift); }, 3);
}

TEST_F(ItemsPlayed, WhatIsUsedMeanwhileChangesNeitherQuestionNorTip) {
    constexpr int32_t magic = 210200002;
    enterGrown(30);
    weaken(100);
    openBag();
    tapItem(potion);
    choose("使用");
    waitFor("piliangsy");
    seconds(.5);
    ItemDataManager::use(session<ItemDataManager>().getVoByCid(magic));
    until("he drinks of it by himself", [&] { return count(magic) == 9; });
    tap("piliangsy/but_jiang");
    tap("piliangsy/but_goumai");
    until("one is used", [&] { return count(potion) == 19; });
    EXPECT_EQ(count(magic), 9);
    seconds(1);
    tapItem(potion);
    bag().spend(potion, 19);
    waitForEnd("tips", 2);
}

TEST_F(ItemsPlayed, RewardsWaitInTheMailWhenTheBagIsFull) {
    logIn();
    while (bag().add(woodSword)) continue;
    waitFor("mobile_shang/box_man", 1);
    bag().reward(std::vector<Value>{1, ring}, std::vector<Value>{50, 1});
    const auto& letters = server->accounts["test1"].gate->role->get<demo::Mailbox>().letters;
    auto late = std::ranges::find(letters, "背包已满", &demo::Mailbox::Letter::title);
    ASSERT_NE(late, letters.end());
    ASSERT_EQ(late->things.size(), 1u) << "ingots need no room";
    EXPECT_EQ(late->things[0].cid, ring);
    bag().spend(woodSword, 1);
    waitForEnd("mobile_shang/box_man", 1);
}

TEST_F(ItemsPlayed, WhatIsThrownAwayLiesThereAndIsPickedUpAgain) {
    logIn();
    openBag();
    tapItem(shoes);
    choose("丢弃");
    confirm();  // he wears none
    seconds(.5);
    EXPECT_EQ(count(shoes), 0);
    UIopenManager::closeDialog("beibao");
    auto& pickUp = session<ThingPickControl>();
    until(
        "it lies there", [&] { return pickUp.getPickdata() != nullptr; }, 5);
    picture("dropped");
    server->refused = {{pickUpItem, -1406}};
    tap("mobileSkill/btn_qzsq");
    until("he reads why", [] { return isToldOf(language(-1406)); });
    seconds(2);
    server->refused.clear();
    seconds(1);
    EXPECT_EQ(count(shoes), 0) << "nobody asks on and on for what was refused";
    tap("mobileSkill/btn_qzsq");
    until(
        "he has it again", [&] { return count(shoes) == 1; }, 5);
    EXPECT_FALSE(pickUp.getPickdata());

    session<HookDataControl>().pickAll();  // a second tap on the button
    auto& player = role().get<demo::Player>();
    demo::dropItems(*player.scene, {player.px + 3, player.py}, {demo::dropped(shoes)}, player.id);
    seconds(3);
    EXPECT_TRUE(pickUp.getPickdata()) << "he has asked for no more";
}

TEST_F(ItemsPlayed, WhatDoesntFitLeavesTheRestToBePickedUp) {
    logIn();
    while (bag().add(woodSword)) {}
    demo::Player& own = role().get<demo::Player>();
    for (int32_t cid : {woodSword, 4, 4})
        own.scene->add<demo::Drop>(server->newId(), demo::dropped(cid), own.cell(), 0, 0);
    for (size_t left : {2u, 1u})
        until(
            "he has the money, one after the other",
            [&] { return own.scene->near<demo::Drop>(own.cell(), 0).size() == left; }, 5);
}

TEST_F(ItemsPlayed, ThingsAreRecycledMadeAndBought) {
    logIn();
    seconds(1);
    EXPECT_FALSE(RedDot::isOn("beibao", 2));
    ASSERT_TRUE(bag().add(woodSword, 3) && bag().add(4, 1000));
    seconds(1);
    EXPECT_TRUE(RedDot::isOn("beibao", 2)) << "nobody needs a second one";
    open("beibao", 2);
    picture("recycling");
    tap("huishou/but_1");
    until(
        "they are gone", [&] { return count(woodSword) < 3; }, 5);
    EXPECT_GT(myself().gift, 1000);
    bag().give({.cid = woodSword, .lucky = 4}, Came::Found);
    seconds(1);
    EXPECT_FALSE(RedDot::isOn("beibao", 2)) << "none is left but one that he keeps";

    constexpr int32_t axe = 101100031, staff = 101200031;
    const int32_t useless = myself().faction == 1 ? staff : axe;
    ASSERT_TRUE(bag().add(useless));
    seconds(.5);
    open("beibao", 5);
    tap("fenjie/but_fr");
    picture("decomposing");
    tap("fenjie/but_fenjie");
    until(
        "it was taken apart", [&] { return !count(useless) && count(iron) >= 3; }, 5);
    tap("fenjie/but_fr");  // what is gone can't be chosen again
    open("beibao", 4);
    picture("synthesis");
    tap("zb_hecheng2/but_hc");
    tap("piliangsy/btn_zuidashuliang");
    tap("piliangsy/but_goumai");
    until(
        "six large potions are there", [&] { return count(210200003) == 6; }, 5);

    constexpr int32_t armour = 2, leather = 102000002, chain = 102000003, rivets = 210300002;
    bag().wearNew(leather);
    bag().give(rivets, 4);
    SendEvent(Events::s_reghc, 201, chain, 1);
    until(
        "what he wore has become better", [&] { return bag().count(chain) == 1; }, 5);
    EXPECT_FALSE(bag().worn(armour));

    open("new_shangcheng", 2);
    picture("mall");
    tap("shangchengdi/view_you/btn_zidong");
    seconds(.5);
    picture("mall_asks");
}

TEST_F(ItemsPlayed, WhatHeChoosesBeforeTheAnswerStaysChosen) {
    logIn();
    const int32_t axe = 101100031, staff = 101200031, useless = myself().faction == 1 ? staff : axe;
    bag().give(useless, 2);
    seconds(1);
    open("beibao", 5);
    tap("fenjie/grid/content/item0");
    server->line.delay = 1000;
    tap("fenjie/but_fenjie");
    tap("fenjie/grid/content/item0");
    seconds(3);
    EXPECT_EQ(bag().count(useless), 1);
    tap("fenjie/but_fenjie");
    until(
        "the other one is taken apart as well", [&] { return !bag().count(useless); }, 3);
}

TEST_F(ItemsPlayed, WhatIsDearToHimGoesOnlyWhenHeSaysSo) {
    logIn();
    const int32_t axe = 101100031, staff = 101200031, useless = myself().faction == 1 ? staff : axe;
    for (int32_t cid : {woodSword, useless}) {
        bag().give(cid, 2);
        ItemRecord lucky = bag().at(slotOf(cid));
        lucky.lucky = 4;
        bag().change(lucky);
    }
    seconds(1);
    open("beibao", 2);
    tap("huishou/but_1");
    until(
        "nobody needs the other one", [&] { return bag().count(woodSword) == 1; }, 5);
    open("beibao", 5);
    tap("fenjie/but_fr");
    tap("fenjie/but_fenjie");
    until(
        "the other one was taken apart", [&] { return bag().count(useless) == 1; }, 5);
    open("beibao");
    tapItem(useless);
    choose("丢弃");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "幸运"));
    picture("dear_thing");
    EXPECT_EQ(bag().count(useless), 1);
    confirm();
    until(
        "he means it", [&] { return !bag().count(useless); }, 3);
    constexpr int32_t blood = 210200142;
    bag().give(blood, 500);
    seconds(.5);
    tapItem(blood);
    choose("丢弃");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "确定要丢弃远古之血x500（稀有）吗"));
    tap("xinxitishi/but_2");

    constexpr int32_t leather = 102000002;
    bag().wearNew(leather);
    bag().give(leather, 1);
    seconds(.5);
    auto isWornNext = [] { return paying({leather, 1}, "", {}).text.find("正穿在身上") != std::string::npos; };
    EXPECT_FALSE(isWornNext());
    auto other = session<ItemDataManager>().getItemArrByItemCid(leather).at(0);
    ConnectionManager::getConnection().Send(recycleItems, std::vector<SlotCount>{{*other, 1}});
    EXPECT_TRUE(isWornNext()) << "the other one is on its way to be recycled";
}

TEST_F(ItemsPlayed, WhatWouldBringHimNothingCallsNobodyAndSaysSo) {
    constexpr int32_t shard = 210204007, exchange = 3, outfit = 104501121, womans = 104501122;
    enterGrown(60);
    bag().give(shard, 9);
    until("there is something for him", [] { return RedDot::isOn("rongzhuang", exchange); });
    for (const Value::Field& row : table("shenzhuang_hc").fields())
        if (row.value.i("paixu")) bag().wearNew(row.key.i());
    until("he wears all that is there", [] { return !RedDot::isOn("rongzhuang", exchange); });
    open("rongzhuang", exchange);
    waitFor("shenzhuang_duihuan");
    seconds(.5);
    tap("shenzhuang_duihuan/btn_zidong");
    EXPECT_TRUE(isSaid(the("xinxitishi"), "你已有赤月神剑或更好的"));
    tap("xinxitishi/but_2");

    EXPECT_EQ(whyInVain(potion), "") << "he may need it later";
    EXPECT_EQ(whyInVain(outfit), "");
    EXPECT_EQ(whyInVain(womans), "你穿不了赤霄战袍，");
    bag().give(outfit);
    until("it is there", [] { return count(outfit) == 1; });
    Hooks::usePros(session<ItemDataManager>().getVoByCid(outfit));
    EXPECT_TRUE(isSaid(the("xinxitishi"), "不能再交易"));
    confirm();
    until("he has it", [] { return whyInVain(outfit) == "你已拥有赤霄战袍，"; });
}

TEST_F(ItemsPlayed, WhatIsSoldForAWhileCostsWhatItDoesToday) {
    constexpr int32_t ring = 104000003, offersChanged = -3705;
    auto priceOfRing = [] { return KuaiSuGouMaiView::offerOf(ring)->money; };
    logIn();
    seconds(1);
    int64_t price = priceOfRing();
    passDays(1);
    until("the next day has another price", [&] { return priceOfRing() != price; });
    server->advance(86'400'000);
    SendEvent(Events::s_buxianshi, ring, 1);
    until("he has read that of the day before", [&] { return isToldOf(language(offersChanged)); });
    until("the first one comes again", [&] { return priceOfRing() == price; });
}

TEST_F(ItemsPlayed, TheMallShowsWhatIsRareUntilHeWasThere) {
    constexpr int32_t coins = 4, page = 2;
    logIn();
    EXPECT_FALSE(RedDot::isOn("new_shangcheng")) << "he can't pay anything";
    bag().give(coins, 400);
    until("there is something for him", [] { return RedDot::isOn("new_shangcheng"); });
    open("new_shangcheng", page);
    bag().give(coins, 2600);
    seconds(.5);
    tap("shangchengdi/view_you/btn_zuidashuliang");
    EXPECT_EQ(text("shangchengdi/view_you/lab_bangding"), "5") << "he has become rich meanwhile";
    for (int i = 0; i < 4; ++i) tap("shangchengdi/view_you/btn_jian");
    picture("mall_rare");
    EXPECT_EQ(text("shangchengdi/view_you/lab_sy"), language(21139, 5));
    tap("shangchengdi/view_you/btn_zidong");
    confirm();
    until("one is gone", [&] { return text("shangchengdi/view_you/lab_sy") == language(21139, 4); });

    server->held = {buyInMall};
    tap("shangchengdi/view_you/btn_zidong");
    confirm();
    seconds(1);
    picture("mall_waits");
    for (int i = 0; i < 3; ++i) tapAtOnce("shangchengdi/view_you/btn_zidong");
    EXPECT_FALSE(isShown("xinxitishi")) << "whoever is impatient buys again";
    expectLog("never answered with,502902");
    seconds(10);
    server->held.clear();
    auto& shelf = dynamic_cast<List&>(the("shangchengdi/list_shang"));
    shelf.scrollTo(shelf.length() - 1);
    tap("shangchengdi/btn_yuanbao");
    EXPECT_EQ(shelf.startIndex(), 0) << "what is chosen there is out of view";
    bag().give(ItemConst::YBjuan, 45);
    seconds(.5);
    tap("shangchengdi/view_you/btn_zuidashuliang");
    EXPECT_EQ(text("shangchengdi/view_you/lab_bangding"), "2") << "vouchers came, and don't count";
    tap("shangchengdi/but_guanbi");
    EXPECT_FALSE(RedDot::isOn("new_shangcheng"));

    server->line.delay = 1500;  // what is left comes while he is asked
    open("new_shangcheng", page);
    for (const char* button : {"btn_jia", "btn_jia", "btn_zidong"}) tap(std::string("shangchengdi/view_you/") + button);
    seconds(4);
    confirm();
    until("he has bought them all", [&] { return the("shangchengdi/view_you/btn_zidong").disabled(); });
}

TEST_F(ItemsPlayed, WhatIsWornGrowsStronger) {
    logIn();
    ASSERT_TRUE(bag().add(iron, 20) && bag().add(4, 5000) && bag().add(oil, 5));
    auto sum = [&] {
        auto all = bag().property();
        return std::accumulate(all.begin(), all.end(), 0.0);
    };
    double before = sum();
    open("zb_zhuzao");
    tap("zb_qianghdi/zb_qiangh/but_qianghua");
    auto& weapon = session<ItemDataManager>().EquptPartArr.at(0);
    until("the weapon's place is better", [&] { return weapon.reglvl == 1; });
    picture("forge");
    EXPECT_GT(sum(), before);
    for (int taps = 2; taps; --taps) {
        tap("zb_qianghdi/zb_qiangh/but_qianghua");
        seconds(.15);
    }
    until("each of two quick taps counts", [&] { return bag().count(iron) == 20 - 3; });
    server->line.delay = 100;
    for (int taps = 3; taps; --taps) {
        tapAtOnce("zb_qianghdi/zb_qiangh/but_qianghua");
        seconds(.05);
    }
    until("so do those that come before the answers", [&] { return bag().count(iron) == 20 - 6; });
    server->line.delay = 0;
    UIopenManager::closeDialog("zb_zhuzao");

    open("zhufuyou");
    tap("zhufuyou/but_shiyong1");
    until("oil brings luck", [] { return session<ItemDataManager>().getDataByPart(1)->lucky == 1; });
    picture("luck");
}

TEST_F(ItemsPlayed, SoulStonesAreSetAndGrow) {
    constexpr int32_t attack = 301000001;
    enterGrown(30);
    double before = bag().property().at(3);
    open("zb_zhuzao", 2);
    ASSERT_TRUE(bag().add(attack, 4));  // whoever has the panel open sees them come
    until("the stones are there", [&] { return count(attack) == 4; });
    const std::string page = "zb_qianghdi/zb_baoshi/";
    tap(page + "view_3");
    seconds(.3);
    tap(page + "kengweishuxing/list_bb/zb_hunshi_beibaolist/item1");
    seconds(.3);
    picture("soulstones_choose");
    tap(page + "but_xq");
    auto worn = [] { return myself().baoshiPart.size() > 12 ? myself().baoshiPart[12] : nullptr; };
    until("the first place has a stone", [&] { return worn() != nullptr; });
    EXPECT_EQ(bag().property().at(3), before + 2);
    int32_t shield = role().record.maxNeiGongMP;
    bag().change({.seq = SequenceUtil::hunshi + 31, .cid = 302000005});
    bag().changeWorn();
    EXPECT_EQ(role().record.maxNeiGongMP, shield + 100) << "others make his shield stronger";

    // Two more of the first level make it one of the second.
    seconds(.5);
    tap(page + "view_3");
    tap(page + "but_sj");
    picture("soulstones_ask");
    ASSERT_TRUE(bag().add(attack));  // he finds another one before he answers
    seconds(.5);
    tap("xinxitishi/but_1");
    until("it has grown", [&] { return worn() && worn()->equip_lvl == 2; });
    EXPECT_EQ(count(attack), 2);
    seconds(.5);
    picture("soulstones");
    tap(page + "view_3");
    tap(page + "but_xiexia");
    until("it is back in the bag", [&] { return !worn() && count(attack + 1) == 1; });
    tap(page + "view_3");
    const std::string choice = page + "kengweishuxing/list_bb/zb_hunshi_beibaolist";
    EXPECT_TRUE(isShown(choice));
    ASSERT_TRUE(bag().remove(attack, 2) && bag().remove(attack + 1));
    until("he can't choose what has gone", [&] { return !isShown(choice); });
}

TEST_F(ItemsPlayed, PlacesAreWashed) {
    constexpr int32_t stone = 210206001;
    enterGrown(30);
    ASSERT_TRUE(bag().add(stone, 20) && bag().add(4, 20000));
    bag().wearNew(woodSword);
    open("zb_zhuzao", 4);
    const std::string page = "zb_qianghdi/zb_xilian/";
    auto attributes = [&] {
        auto all = bag().property();
        return std::accumulate(all.begin(), all.end(), 0.0);
    };
    double before = attributes();
    tap(page + "but_zdqianghua");
    seconds(.5);
    picture("washing");
    EXPECT_FALSE(isShown(page + "zanwu2"));
    EXPECT_EQ(attributes(), before) << "not before it is taken";
    tap(page + "but_qianghua");
    seconds(.5);
    EXPECT_FALSE(isShown(page + "zanwu1"));
    EXPECT_GT(attributes(), before);

    // What is locked stays, and the next washing costs more.
    std::string kept = text(page + "list_shuxing/zb_xilian_list/lab_shuzhi");
    tap(page + "list_shuxing/zb_xilian_list/btn_zhenlv");
    seconds(.2);
    tap(page + "but_zdqianghua");
    seconds(.5);
    picture("washing_locked");
    EXPECT_EQ(text(page + "list_shuxing1/zb_xilian_list1/lab_shuzhi"), kept);
    EXPECT_EQ(bag().count(stone), 20 - 1 - 2);
    Hooks::showTips(session<ItemDataManager>().getDataByPart(1), true, "juese");
    EXPECT_NE(textsOf(the("tips")).find("洗炼属性"), std::string::npos);
}

TEST_F(ItemsPlayed, NobodyTakesAWashingThatHeHasntSeen) {
    enterGrown(30);
    ASSERT_TRUE(bag().add(210206001, 20) && bag().add(4, 20000));
    open("zb_zhuzao", 4);
    const std::string page = "zb_qianghdi/zb_xilian/";
    tap(page + "but_zdqianghua");
    seconds(1);
    server->line.delay = 500;
    tap(page + "but_zdqianghua");
    tap("xinxitishi/but_2");
    tap(page + "but_qianghua");
    seconds(3);
    EXPECT_TRUE(isShown(page + "zanwu1")) << "none was taken";
}

TEST_F(ItemsPlayed, WornEquipmentIsMadeFiner) {
    constexpr int32_t boots = 105000004, plan = 210206002;
    enterGrown(30);
    ASSERT_TRUE(bag().add(plan, 2));
    bag().wearNew(boots);
    seconds(.5);
    open("zb_zhuzao", 3);
    double before = bag().property().at(0);
    picture("crafting");
    tap("zb_qianghdi/zb_dazao/but_qianghua");
    until("they are finer", [] { return session<ItemDataManager>().getDataByPart(11)->reglvl == 1; });
    seconds(1);
    picture("crafting_done");
    EXPECT_EQ(bag().count(plan), 1);
    EXPECT_NE(bag().property().at(0), before);
}

TEST_F(ItemsPlayed, TheForgeKeepsAsManyCopiesAsItTakes) {
    constexpr int32_t cap = 103000003;  // the last step takes one
    enterGrown(30);
    ASSERT_TRUE(bag().add(cap, 3));
    auto kept = [] {
        return std::ranges::count_if(session<ItemDataManager>().getItemArrByItemCid(cap),
                                     [](const auto& copy) { return Hooks::canDaZao(*copy); });
    };
    seconds(.5);
    EXPECT_EQ(kept(), 0) << "he wears none";
    bag().wearNew(cap);
    seconds(.5);
    EXPECT_EQ(kept(), 1);
    bag().change({.seq = SequenceUtil::getBodySeq(3), .cid = cap, .reglvl = 5});
    seconds(.5);
    EXPECT_EQ(kept(), 0) << "it can't become any better";
}

TEST_F(ItemsPlayed, AHurriedTapDoesNotPayForThePieceThatIsChosenNext) {
    constexpr int32_t mail = 102000003, boots = 105000003, plan = 210206002;
    enterGrown(30);
    ASSERT_TRUE(bag().add(plan, 2));  // after the first step the mail needs two
    for (int32_t piece : {mail, boots}) bag().wearNew(piece);
    seconds(.5);
    open("zb_zhuzao", 3);
    const std::string button = "zb_qianghdi/zb_dazao/but_qianghua";
    tapAtOnce(button);
    seconds(.6);
    EXPECT_EQ(text("zb_qianghdi/zb_dazao/lab_name1"), "锁甲靴");
    tapAtOnce(button);
    seconds(1.5);
    EXPECT_EQ(bag().count(plan), 1);
    tapAtOnce(button);
    until("by now he has seen it", [&] { return !bag().count(plan); });
}

TEST_F(ItemsPlayed, ATipTellsWhereAllThatAPieceGivesComesFrom) {
    constexpr int32_t mail = 102000003, spiritStone = 210204006;
    enterGrown(30);
    ASSERT_TRUE(bag().add(spiritStone));
    bag().wearNew(mail);
    bag().change({.seq = SequenceUtil::getBodySeq(2), .cid = mail, .reglvl = 2});  // finer by a fifth
    for (int32_t hole : {1, 5}) bag().change({.seq = SequenceUtil::hunshi + 20 + hole, .cid = 301000001});
    ConnectionManager::getConnection().Send(raiseHolySpirit, 2);  // the holy spirit gives four in a hundred
    seconds(1);

    Hooks::showTips(session<ItemDataManager>().getDataByPart(2), true, "juese");
    seconds(.5);
    picture("tip_worn");
    std::string all = textsOf(the("tips/pan_sx"));
    for (const char* expected : {"宝石镶嵌:", "生命: 35&nbsp;+(7) ", "防御: 5-9&nbsp;+(1-1) ", "圣灵属性 生命: 1 ",
                                 "打造2级 基础属性+20%", "套装锁甲套装"})
        EXPECT_NE(all.find(expected), std::string::npos) << expected << " isn't in " << all;
    EXPECT_EQ(removeHtml(text("tips/lab_name")), "圣灵1锁子甲");
    for (int i = 0; i < 3; ++i) drag("tips/pan_sx", 0, -150);
    seconds(.5);
    picture("tip_worn_below");
}

TEST_F(ItemsPlayed, ATipShowsWhatAnOutfitLooksLike) {
    enterGrown(40);
    auto show = [&](int32_t cid) {
        Hooks::showTips(MoreUtil::getVobycid(cid), false, "");
        seconds(1);
        picture("tip_" + std::to_string(cid));
    };
    show(104501111);
    EXPECT_TRUE(isShown("tips/tips_texiao"));
    EXPECT_FALSE(isShown("tips/tips_texiao/clip_num"));
    show(109603003);
    EXPECT_TRUE(isShown("tips/tips_texiao/clip_num"));
    show(potion);
    EXPECT_FALSE(isShown("tips/tips_texiao"));
}

TEST_F(ItemsPlayed, OneLooksIntoAGiftBeforeItIsOpened) {
    constexpr int32_t supplies = 210299005, scroll = 210200010;
    logIn();
    ASSERT_TRUE(bag().add(supplies));
    until("it is there", [&] { return count(supplies) == 1; });
    int64_t before = bag().count(scroll);
    openBag();
    tapItem(supplies);
    choose("使用");
    waitFor("huodejiangli");
    picture("gift");
    EXPECT_EQ(bag().count(supplies), 1);
    tap("huodejiangli/btn_one");
    until("it is open", [&] { return bag().count(supplies) == 0; });
    EXPECT_EQ(bag().count(scroll), before + 5);
}

TEST_F(ItemsPlayed, SomeThingsHelpOnlySoOftenADay) {
    constexpr int32_t small = 210299002, large = 210299003, charm = 210299001, daily = 3;
    enterGrown(12);
    ASSERT_TRUE(bag().add(small, 5) && bag().add(large, 2) && bag().add(charm));
    until("they are there", [&] { return count(small) == 5; });
    int64_t coins = myself().gift;
    openBag();
    tapItem(small);
    choose("使用");
    waitFor("piliangsy");
    picture("bricks");
    EXPECT_EQ(text("piliangsy/lable_shuliang"), std::to_string(daily));
    tap("piliangsy/but_jiang");
    tap("piliangsy/but_goumai");
    until("two are used", [&] { return count(small) == 3; });
    EXPECT_EQ(myself().gift, coins + 4000);
    tapItem(large);
    choose("使用");
    until("they count together", [&] { return count(large) == 1; });
    tapItem(large);
    choose("使用");
    seconds(1);
    EXPECT_EQ(count(large), 1) << "that is enough for today";
    passDays(1);
    tapItem(large);
    choose("使用");
    until("tomorrow it helps again", [&] { return count(large) == 0; });

    for (int32_t cid : {charm, small}) SendEvent(Events::s_useitem, *session<ItemDataManager>().getVoByCid(cid), 1);
    UIopenManager::closeDialog("beibao");
    waitFor("PKdaojishi");
    EXPECT_EQ((*session<ItemUses>().userNumArr)[charm], 1) << "each counts by itself";
    auto& player = role().get<demo::Player>();
    auto lost = [&] {
        int64_t before = player.hp;
        demo::hurt(player, 10, demo::Hurt::Plain, player);
        return before - player.hp;
    };
    EXPECT_EQ(lost(), 0) << "nothing hurts him";
    picture("invincible");
    until("it is over", [&] { return lost() > 0; });
}

TEST_F(ItemsPlayed, WhoRunsOutOfPotionsGetsNewOnesWithoutAQuestion) {
    constexpr int32_t coins = 4, pile = 99, home = 210200010, anywhere = 210200011;
    enterGrown(12);
    auto& player = role().get<demo::Player>();
    player.travel(MAP_WOOD, {30, 34});
    waitForScene(MAP_WOOD);
    for (int32_t item : {potion, home, anywhere}) bag().spend(item, bag().count(item));
    bag().give(coins, 20000);
    seconds(1);
    demo::hurt(player, player.maxhp * 3 / 5, demo::Hurt::Plain, player);
    until("he drinks again", [&] { return bag().count(potion) > 0 && bag().count(potion) < 20; });
    demo::hurt(player, player.hp * 9 / 10, demo::Hurt::Plain, player);
    seconds(3);
    EXPECT_EQ(bag().count(anywhere) + bag().count(home), 0) << "he hasn't said that he wants any";
    open("shiqu");
    tap("fuzhu_fuzhu/check_suiji");
    tap("fuzhu/close");
    demo::hurt(player, player.hp * 9 / 10, demo::Hurt::Plain, player);
    until("he has scrolls to flee with", [&] { return bag().count(anywhere) >= pile - 1; });
    EXPECT_FALSE(isShown("goumai")) << "nobody is asked in the middle of a fight";
}

TEST_F(ItemsPlayed, ScrollsAreReadBelowTheThresholdsOfTheSettings) {
    using Fuzhu = FuzhuDatacontrol;
    constexpr int32_t home = 210200010, anywhere = 210200011;
    const struct {
        const char* what;
        int32_t anywhereBelow, homeBelow;
        std::vector<int32_t> life;  // in per cent, behind each blow
        int32_t readAnywhere, readHome;
    } rows[] = {
        {"life falls below one threshold, then below the other", 80, 30, {60, 20}, 1, 1},
        {"one blow goes through both", 80, 30, {20}, 0, 1},
        {"the thresholds are equal", 50, 50, {40, 20}, 1, 0},
    };
    enterGrown(12);
    auto& player = role().get<demo::Player>();
    Fuzhu::arr[Fuzhu::autoYao] = 0;
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        Fuzhu::arr[Fuzhu::autoChuanHp] = row.anywhereBelow;
        Fuzhu::arr[Fuzhu::autoBackHp] = row.homeBelow;
        for (int32_t scroll : {home, anywhere}) {
            bag().spend(scroll, bag().count(scroll));
            bag().give(scroll, 5);
            session<CoolManager>().clearCool(scroll);
        }
        weaken(0);
        player.travel(MAP_WOOD, {30, 34});
        waitForScene(MAP_WOOD);
        seconds(2);
        for (int32_t percent : row.life) {
            weaken(player.maxhp * (100 - percent) / 100);
            seconds(3);
        }
        EXPECT_EQ(5 - bag().count(anywhere), row.readAnywhere);
        EXPECT_EQ(5 - bag().count(home), row.readHome);
    }
}

TEST_F(ItemsPlayed, ATouchBesideATipLeavesTheBagOpen) {
    logIn();
    openBag();
    auto touchBeside = [&] {
        touch(Input::Press, {60, 200});
        touch(Input::Release, {60, 200});
        seconds(.5);
    };
    tapItem(shoes);
    waitFor("tips");
    touchBeside();
    EXPECT_FALSE(isShown("tips"));
    tap("beibao/btn_shuxing");
    waitFor("taozhuang");
    touchBeside();
    EXPECT_FALSE(isShown("taozhuang"));
    EXPECT_TRUE(isShown("beibao"));
    touchBeside();
    EXPECT_FALSE(isShown("beibao"));
}

TEST_F(ItemsPlayed, TheBagPointsAtWhatTheTaskWants) {
    logIn();
    auto task = [&](int32_t state) {
        session<TaskDataManager>().updateTask({.tID = 100000002, .tState = state, .exeType = TaskTrackItemVO::U_ADD});
    };
    task(TaskTrackItemVO::ACCEPTED);
    openBag();
    waitFor("beibao/xinshouzhiyin");
    picture("bag_points");
    drag("beibao/" + std::to_string(potion), 0, -300);
    waitForEnd("beibao/xinshouzhiyin");
    bag().give(4, 500);
    seconds(.5);
    EXPECT_FALSE(isShown("beibao/xinshouzhiyin")) << "he looks for something else";
    openBag();
    tapItem(shoes);
    waitFor("tips/xinshouzhiyin");
    picture("tip_points");
    tap("beibaodi/but_bb");
    task(TaskTrackItemVO::DELIVER);
    waitForEnd("beibao/xinshouzhiyin");
    tap("beibaodi/btn_hc");
    seconds(4);
    EXPECT_TRUE(isShown("beibaodi")) << "he looks at something else there";
    task(TaskTrackItemVO::DELIVER);
    waitForEnd("beibaodi");
}

TEST_F(ItemsPlayed, PiecesOfTheDivineOutfitMakeThreeSets) {
    constexpr int32_t pearl = 105300004;
    enterGrown(40);
    double before = bag().property().at(3);
    bag().wearNew(pearl);
    double alone = bag().property().at(3);
    for (int32_t piece : {109603002, 109602203, 109602502}) bag().wearNew(piece);  // a better one counts as well
    waitFor("tishi_shenghzuangtao");
    tap("tishi_shenghzuangtao/but_guanbi");
    User_eq::showSet(myself(), LevelSuits::Divine);
    seconds(.5);
    picture("sets_divine");
    std::string all = textsOf(the("shenzhuang_taozhuang"));
    EXPECT_NE(all.find("天罡·锋芒"), std::string::npos) << all;
    EXPECT_NE(all.find("赤月·守护"), std::string::npos) << all;
    EXPECT_GT(alone, before);
    tap("shenzhuang_taozhuang/btn_jieti");
    waitFor("taozhuang");
    UIopenManager::closeDialog("taozhuang");
    Hooks::showTips(session<ItemDataManager>().getDataByPart(53), true, "juese");
    seconds(.5);
    picture("tip_pearl");
    EXPECT_NE(textsOf(the("tips")).find("实际属性"), std::string::npos);
}

// The bag is sorted beside it, and where the chosen ring lay another one lies by now.
TEST_F(ItemsPlayed, NothingElseIsOfferedThanWasChosen) {
    enterGrown(30);
    auto& store = session<ItemDataManager>();
    for (int32_t better = 0; better < 7; ++better) bag().give({.cid = ring, .reglvl = better}, Came::Found);
    until("he has the rings", [&] { return count(ring) == 7; });
    auto chosen = store.getItemArrByItemCid(ring)[1];
    open("beibao");
    UIopenManager::Open(
        {.type = "paimaihang", .index = 1, .action = MenuParams::OPEN, .tag = ItemTag{chosen}, ._isCloseOther = false});
    seconds(.5);
    EXPECT_FALSE(the("paimaihang_chushou1/but_chushou").disabled());
    SendEvent(Events::s_zhenglibag, int32_t{SequenceUtil::sBag});
    seconds(1);
    auto other = asEquip(store.getVobyseq(chosen->id));
    ASSERT_TRUE(other && other->cid == ring && other->reglvl != asEquip(chosen)->reglvl);
    EXPECT_TRUE(the("paimaihang_chushou1/but_chushou").disabled());
}

TEST_F(ItemsPlayed, ThingsAreOfferedByAuction) {
    logIn();
    auto offer = [&] {
        UIopenManager::Open({.type = "paimaihang",
                             .index = 1,
                             .action = MenuParams::OPEN,
                             .tag = ItemTag{session<ItemDataManager>().getVoByCid(potion)}});
        seconds(.5);
        picture("auction_offer");
        tap("paimaihang_chushou1/but_chushou");
        seconds(.3);
        picture("auction_asks");
        tap("xinxitishi/but_1");
        until("they are on the shelf", [&] { return count(potion) == 0; });
    };
    offer();
    tap("paimaihang/btn_hj");
    seconds(.5);  // without a look at what others sell
    tap("paimaihang_huojia/list_goumai/item0/btn_xj");
    until("he has them back", [&] { return count(potion) > 0; });
    offer();
    for (int index : {0, 2}) {
        open("paimaihang", index);
        picture("auction" + std::to_string(index));
    }

    UIopenManager::closeDialog("paimaihang");
    ConnectionManager::getConnection().Send(cryOutOffer, potion);
    seconds(.5);
    picture("auction_cried");
    ChatObjVO cry;
    cry.otherName = "金创药";
    exeChatLink("open,paimaihang,0", cry);
    waitFor("paimaihang_goumai/list_goumai/item0");
    EXPECT_EQ(text("paimaihang_goumai/name_input"), cry.otherName);
    server->refused[searchAuction] = -2222;
    tap("paimaihang_goumai/but_ss");
    waitFor("paimaihang_goumai/lab_wu");
    server->refused.clear();

    enterGame("buyer");
    server->accounts["buyer"].gate->role->get<demo::Bag>().give(4, 100000);
    int64_t before = count(potion);
    open("paimaihang");
    waitFor("paimaihang_goumai/list_goumai/item0");
    tap("paimaihang_goumai/list_goumai/item0/but_shuaxin2");
    waitFor("goumai");
    seconds(.5);
    picture("auction_bought");
    tap("goumai/but_goumai");
    confirm();
    until("they are his", [&] { return count(potion) > before; });
}

TEST_F(ItemsPlayed, AMapLeadsToItsPlaceAndNoFurther) {
    constexpr int32_t map = 210200012;
    constexpr Cell herbs{29, 34};
    enterGrown(20).get<demo::Bag>().give(map);
    open("beibao");
    seconds(1);
    Hooks::usePros(session<ItemDataManager>().getVoByCid(map));
    until(
        "he is there", [&] { return avatar().pathPosition == herbs; }, 20);
    EXPECT_FALSE(isShown("beibao"));
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, herbs);
}

}  // namespace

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

constexpr int32_t shoes = 105000001, ring = 104000001, gift = 210200100, woodSword = 101000001, iron = 210300002,
                  oil = 210201082;

constexpr int32_t homeScroll = 210200010, randomScroll = 210200011, largeExpPill = 210200114, shieldPill = 210204003;
constexpr int32_t outfit = 104501121;

// All texts of a component and its children, in their order.
std::string textsOf(const Node3D& node) {
    std::string texts;
    if (auto* label = dynamic_cast<const UILabel*>(&node); label && !label->text().empty())
        texts += removeHtml(label->text()) + " ";
    for (const auto& child : node.children())
        if (child->visible()) texts += textsOf(*child);
    return texts;
}

// Items in the bag: they are used, worn, improved, bought and sold.
struct ItemsPlayed : Play {
    static constexpr auto useAction = "使用", dropAction = "丢弃", storeAction = "存入", takeOutAction = "取出",
                          splitAction = "拆分", wearAction = "装备";  // labels of buttons in the tip of an item

    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto moreButton = "shangchengdi/view_you/btn_jia";
    static constexpr auto warehouseWindow = "cangku";
    static constexpr auto outfitsWindow = "rongzhuang";
    static constexpr auto blessingOilWindow = "zhufuyou";
    static constexpr auto itemTip = "tips";
    static constexpr auto fewerInTipButton = "tips/but_jiang";
    static constexpr auto nameInTip = "tips/lab_name";
    static constexpr auto attributesInTip = "tips/pan_sx";
    static constexpr auto outfitInTip = "tips/tips_texiao";
    static constexpr auto attackInTip = "tips/tips_texiao/clip_num";
    static constexpr auto guideArrowInTip = "tips/xinshouzhiyin";
    static constexpr auto confirmSplitButton = "chaifen/lab_queding";
    static constexpr auto sortBagButton = "beibao/beibao/but_zl";
    static constexpr auto useAllButton = "beibao/beibao/but_yjsy";
    static constexpr auto setButton = "beibao/btn_shuxing";
    static constexpr auto guideArrowInBag = "beibao/xinshouzhiyin";
    static constexpr auto bagPage = "beibaodi";
    static constexpr auto bagTab = "beibaodi/but_bb";
    static constexpr auto synthesisTab = "beibaodi/btn_hc";
    static constexpr auto setWindow = "taozhuang";
    static constexpr auto useAllWindow = "yijianshiyong";
    static constexpr auto confirmUseAllButton = "yijianshiyong/but_goumai";
    static constexpr auto useSeveralWindow = "piliangsy";
    static constexpr auto useCountLabel = "piliangsy/lable_shuliang";
    static constexpr auto useFewerButton = "piliangsy/but_jiang";
    static constexpr auto largestUseCountButton = "piliangsy/btn_zuidashuliang";
    static constexpr auto useButton = "piliangsy/but_goumai";
    static constexpr auto equipmentOffer = "shengji";
    static constexpr auto itemOffer = "shiyongwuping";
    static constexpr auto useOfferedItemBox = "shiyongwuping/check_tishi";
    static constexpr auto bagFullMark = "mobile_shang/box_man";
    static constexpr auto pickUpButton = "mobileSkill/btn_qzsq";
    static constexpr auto recycleButton = "huishou/but_1";
    static constexpr auto chooseAllButton = "fenjie/but_fr";
    static constexpr auto decomposeButton = "fenjie/but_fenjie";
    static constexpr auto firstToDecompose = "fenjie/grid/content/item0";
    static constexpr auto synthesizeButton = "zb_hecheng2/but_hc";
    static constexpr auto mallWindow = "new_shangcheng";
    static constexpr auto closeMallButton = "shangchengdi/but_guanbi";
    static constexpr auto mallShelf = "shangchengdi/list_shang";
    static constexpr auto ingotsTab = "shangchengdi/btn_yuanbao";
    static constexpr auto buyInMallButton = "shangchengdi/view_you/btn_zidong";
    static constexpr auto largestNumberButton = "shangchengdi/view_you/btn_zuidashuliang";
    static constexpr auto numberLabel = "shangchengdi/view_you/lab_bangding";
    static constexpr auto fewerButton = "shangchengdi/view_you/btn_jian";
    static constexpr auto leftTodayLabel = "shangchengdi/view_you/lab_sy";
    static constexpr auto outfitExchangeWindow = "shenzhuang_duihuan";
    static constexpr auto exchangeButton = "shenzhuang_duihuan/btn_zidong";
    static constexpr auto forgeWindow = "zb_zhuzao";
    static constexpr auto enhanceButton = "zb_qianghdi/zb_qiangh/but_qianghua";
    static constexpr auto craftButton = "zb_qianghdi/zb_dazao/but_qianghua";
    static constexpr auto chosenPieceLabel = "zb_qianghdi/zb_dazao/lab_name1";
    static constexpr auto useOilButton = "zhufuyou/but_shiyong1";
    static constexpr auto giftContentWindow = "huodejiangli";
    static constexpr auto openGiftButton = "huodejiangli/btn_one";
    static constexpr auto countdown = "PKdaojishi";
    static constexpr auto settingsWindow = "shiqu";
    static constexpr auto buyScrollsBox = "fuzhu_fuzhu/check_suiji";
    static constexpr auto closeSettingsButton = "fuzhu/close";
    static constexpr auto newSetWindow = "tishi_shenghzuangtao";
    static constexpr auto closeNewSetButton = "tishi_shenghzuangtao/but_guanbi";
    static constexpr auto divineSetsWindow = "shenzhuang_taozhuang";
    static constexpr auto otherSetsButton = "shenzhuang_taozhuang/btn_jieti";
    static constexpr auto auctionWindow = "paimaihang";
    static constexpr auto offerButton = "paimaihang_chushou1/but_chushou";
    static constexpr auto ownOffersTab = "paimaihang/btn_hj";
    static constexpr auto takeBackFirstOfferButton = "paimaihang_huojia/list_goumai/item0/btn_xj";
    static constexpr auto firstAuctionOffer = "paimaihang_goumai/list_goumai/item0";
    static constexpr auto buyFirstAuctionOfferButton = "paimaihang_goumai/list_goumai/item0/but_shuaxin2";
    static constexpr auto searchInput = "paimaihang_goumai/name_input";
    static constexpr auto searchButton = "paimaihang_goumai/but_ss";
    static constexpr auto nothingFoundLabel = "paimaihang_goumai/lab_wu";

    void logIn() {
        enterGame();
        until("the client knows the player's items", [] { return session<ItemDataManager>().userItemNum() > 0; });
    }
    demo::Bag& bag() { return role().get<demo::Bag>(); }
    // The slot of the bag in which an item of this kind lies.
    int32_t slotOf(int32_t cid) {
        auto items = bag().list(SequenceUtil::sBag).items;
        return std::ranges::find(items, cid, &ItemRecord::cid)->seq;
    }
    // The slot of a window that shows an item of this kind.
    static std::string slotIn(const std::string& window, int32_t cid) { return window + "/" + std::to_string(cid); }
    static std::string slotInBag(int32_t cid) { return slotIn(bagWindow, cid); }
    void openBag() {
        open(bagWindow);
        waitFor(slotInBag(potion));
        seconds(.5);
    }
    // Opens the tip of an item. It appears after a short time, because a second tap would use the item.
    void tapItem(int32_t cid) {
        tap(slotInBag(cid));
        waitFor(itemTip);
    }
    // An axe or a staff that the player's class can't use.
    static int32_t weaponOfOtherClass() {
        constexpr int32_t warrior = 1, axe = 101100031, staff = 101200031;
        return myself().faction == warrior ? staff : axe;
    }
    // The sum of all attributes that worn equipment brings.
    double sumOfAttributes() {
        auto attributes = bag().property();
        return std::accumulate(attributes.begin(), attributes.end(), 0.0);
    }
    // Opens the tip of worn equipment. `part` is the slot on the body.
    static void showTipOfWorn(int32_t part) {
        Hooks::showTips(session<ItemDataManager>().getDataByPart(part), true, characterWindow);
    }
};

TEST_F(ItemsPlayed, ShoesArePutOnAndAStackIsSplitAndSorted) {
    constexpr int32_t feet = 11;
    logIn();
    auto& items = session<ItemDataManager>();
    EXPECT_EQ(count(potion), 20);
    openBag();
    picture("bag");
    tapItem(shoes);
    picture("tip_equipment");
    choose(wearAction);
    EXPECT_EQ(count(shoes), 0);
    ASSERT_TRUE(items.getDataByPart(feet));
    tapItem(potion);
    picture("tip_potion");
    choose(splitAction);
    tap(confirmSplitButton);
    until("there are two stacks", [&] { return items.getItemArrByItemCid(potion).size() == 2; });

    // The bag is sorted. Commands that follow at once are ignored, because other items may lie in the slots by now.
    server->line.delay = 300;  // milliseconds until answers arrive
    tap(sortBagButton);
    ItemDataManager::use(items.getVoByCid(potion));
    SendEvent(Events::s_diuqi, *items.getVoByCid(potion));  // drops the item
    until("there is one stack again", [&] { return items.getItemArrByItemCid(potion).size() == 1; });
    server->line.delay = 0;
    seconds(1);
    EXPECT_EQ(count(potion), 20) << "no potion was used or dropped";

    // The shoes are still worn after the next login.
    ASSERT_TRUE(bag().add(ring));
    seconds(.5);
    logIn();
    EXPECT_TRUE(session<ItemDataManager>().getDataByPart(feet));
    EXPECT_EQ(count(ring), 1);
}

// The player drops an item twice in quick succession, and only one slot of his bag is free. Before the second command
// arrives, another item comes into this slot. The server must not drop it.
TEST_F(ItemsPlayed, ACommandForASlotDoesntConcernAnItemThatHasComeIntoItLater) {
    constexpr int32_t axe = 101100051;
    logIn();
    int32_t dropped = potion;
    // The item that comes into the slot, and the seconds between its arrival and the second command
    for (auto [next, delay] :
         std::initializer_list<std::pair<int32_t, double>>{{iron, 0}, {oil, .3}, {largeExpPill, 1.5}}) {
        while (bag().add(axe)) continue;
        seconds(1);
        OwnSlot slot = *session<ItemDataManager>().getVoByCid(dropped);
        server->line.delay = 2000;         // milliseconds until answers arrive
        SendEvent(Events::s_diuqi, slot);  // drops the item
        until("the item is dropped", [&] { return !bag().count(dropped); });
        ASSERT_TRUE(bag().add(next));
        ASSERT_EQ(slotOf(next), slot.told);
        seconds(delay);
        SendEvent(Events::s_diuqi, slot);
        server->line.delay = 0;
        seconds(2.5);
        EXPECT_EQ(bag().count(next), 1) << "after " << delay << " s";
        dropped = next;
    }
}

TEST_F(ItemsPlayed, BetterShoesAndTwoEqualRingsArePutOnAutomatically) {
    constexpr int32_t betterShoes = 105000002, betterRing = 104000002;
    auto& bag = enterGrown(30).get<demo::Bag>();
    seconds(1);
    for (int32_t cid : {betterShoes, betterRing, betterRing}) bag.give(cid);
    until("they are in the bag", [] { return count(betterRing) == 2; });
    SendEvent(Events::s_zhenglibag, int32_t{SequenceUtil::sBag});  // sorts the bag while the items are offered
    until(
        "the player wears all of them", [] { return !count(betterShoes) && !count(betterRing); }, 20);
}

TEST_F(ItemsPlayed, ARingThatThePlayerHasImprovedIsntReplacedAutomatically) {
    constexpr int32_t improved = 104000003, better = 104000004, ringPart = 4;
    auto& bag = enterGrown(30).get<demo::Bag>();
    bag.wearNew(improved);
    ItemRecord lucky = *bag.worn(ringPart);
    lucky.lucky = 3;
    bag.change(lucky);
    bag.give(better, 2);
    until(
        "the player wears one of the better rings", [&] { return bag.count(better) == 1; }, 10);
    seconds(8);
    EXPECT_FALSE(bag.count(improved)) << "the improved ring is still worn";
}

TEST_F(ItemsPlayed, AnOutfitIsOnlyPutOnIfThePlayerAgrees) {
    auto& bag = enterGrown(30).get<demo::Bag>();
    seconds(1);
    bag.give(outfit);
    waitFor(equipmentOffer);
    waitForEnd(equipmentOffer);
    EXPECT_EQ(bag.count(outfit), 1) << "without an answer the outfit stays in the bag";
}

TEST_F(ItemsPlayed, OffersToUseNewItemsWaitUntilTheBagIsClosed) {
    logIn();
    openBag();
    for (int32_t cid : {gift, shoes}) ASSERT_TRUE(bag().add(cid));
    seconds(7);
    EXPECT_EQ(count(shoes), 2) << "the shoes aren't put on while the bag is open";
    UIopenManager::closeDialog(bagWindow);
    waitFor(itemOffer, 10);  // the gift may be offered before or after the shoes
    waitForEnd(itemOffer, 6);
    until(
        "the player wears the shoes", [] { return count(shoes) == 1; }, 10);
}

TEST_F(ItemsPlayed, AnOfferShowsHowManyItemsAreLeft) {
    auto& bag = enterGrown(30).get<demo::Bag>();
    openBag();
    bag.give(shieldPill, 3);
    seconds(.5);
    bag.spend(shieldPill, 1);
    seconds(.5);
    UIopenManager::closeDialog(bagWindow);
    waitFor(itemOffer, 2);
    EXPECT_TRUE(isSaid(the(itemOffer), "2"));
}

TEST_F(ItemsPlayed, AnOfferToUseNewItemsLeavesOlderOnesInTheBag) {
    auto& bag = enterGrown(30).get<demo::Bag>();
    bag.give(shieldPill, 10);
    waitFor(itemOffer, 5);
    waitForEnd(itemOffer, 10);
    bag.give(shieldPill, 2);
    waitFor(itemOffer, 5);
    tap(useOfferedItemBox);
    until(
        "the two new pills are used", [&] { return bag.count(shieldPill) == 10; }, 3);
    seconds(1);
    EXPECT_EQ(bag.count(shieldPill), 10) << "the player has refused to use the older ones";
}

TEST_F(ItemsPlayed, WithANewLevelThePlayerPutsOnEquipmentFromHisBag) {
    logIn();
    demo::gainExp(role(), 100);
    until(
        "the player wears the shoes", [] { return !count(shoes) && session<ItemDataManager>().getDataByPart(11); }, 10);
}

// An outfit that was put on can't be traded any more, so the player decides about it himself.
TEST_F(ItemsPlayed, AnOutfitThatThePlayerHasRefusedIsntOfferedAgain) {
    demo::Role& role = enterGrown(46);
    bag().give(outfit);
    auto isOffered = [this] {
        return isShown(equipmentOffer) && isSaid(the(equipmentOffer), "赤霄战袍");
    };  // the outfit's name
    until("the outfit is offered", isOffered, 10);
    waitForEnd(equipmentOffer, 10);
    demo::gainExp(role, demo::neededExp(role));
    until("the player has the next level", [] { return myself().lvl == 47; });
    for (int moment = 0; moment < 20; ++moment) {
        DialogManager::current().closeAll();  // closes notices about the new level
        seconds(.5);
        EXPECT_FALSE(isOffered());
    }
    EXPECT_EQ(count(outfit), 1);
}

TEST_F(ItemsPlayed, AGiftIsOpenedItemsAreStoredInTheWarehouseAndAllAreUsedAtOnce) {
    logIn();
    openBag();
    tapItem(gift);
    choose(useAction);
    EXPECT_EQ(count(gift), 0);
    EXPECT_EQ(count(potion), 30);
    EXPECT_EQ(myself().gift, 500);

    // The player puts ten potions into the warehouse, and takes them out again.
    open(bagWindow, 3);
    tapItem(potion);
    picture("tip_deposit");
    for (int i = 0; i < 20; ++i) tap(fewerInTipButton);
    choose(storeAction);
    EXPECT_EQ(count(potion), 20);
    picture("warehouse");
    constexpr int32_t firstSlot = 30001;
    auto stored = session<ItemDataManager>().getVobyseq(firstSlot);
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->counts, 10);
    tap(slotIn(warehouseWindow, potion));
    waitFor(itemTip);
    choose(takeOutAction);
    EXPECT_EQ(count(potion), 30);

    // While the server hasn't answered for the first item, the player can store another one.
    server->line.delay = 1500;  // milliseconds until answers arrive
    tapItem(potion);
    int parts = the(itemTip).numChildren();
    choose(storeAction);
    tapItem(homeScroll);
    seconds(.3);
    EXPECT_EQ(the(itemTip).numChildren(), parts) << "the tip of the second item isn't disabled";
    choose(storeAction);
    server->line.delay = 0;
    until(
        "both are stored", [&] { return !count(potion) && !count(homeScroll); }, 5);
    for (int32_t item : {potion, homeScroll}) {
        tap(slotIn(warehouseWindow, item));
        choose(takeOutAction);
    }

    // One button uses all items that can be used.
    ASSERT_TRUE(bag().add(largeExpPill, 2));
    open(bagWindow);
    tap(useAllButton);
    waitFor(useAllWindow);
    seconds(.3);
    picture("use_all");
    tap(confirmUseAllButton);
    until(
        "the largeExpPills are used", [&] { return !count(largeExpPill); }, 3);

    // The client reads scrolls with experience as soon as the player gets them. The second scroll comes before the
    // server has answered for the first one.
    constexpr int32_t expScroll = 210200079;
    server->line.delay = 300;
    for (int i = 0; i < 2; ++i) {
        bag().give(expScroll);
        seconds(.2);
    }
    server->line.delay = 0;
    until(
        "both expScrolls are read", [&] { return !bag().count(expScroll); }, 3);
}

// The bag is full, and the content of the gift needs room. The client must use other items before it opens the gift.
TEST_F(ItemsPlayed, TheButtonToUseAllItemsAlsoOpensAGiftThatNeedsRoom) {
    constexpr int32_t talentPill = 210204002, rebirthPill = 210204004;
    auto& bag = enterGrown(70).get<demo::Bag>();
    for (int32_t cid : {largeExpPill, talentPill, shieldPill, rebirthPill}) ASSERT_TRUE(bag.add(cid));
    while (bag.add(woodSword)) {}
    openBag();
    tap(useAllButton);
    waitFor(useAllWindow);
    seconds(.3);
    tap(confirmUseAllButton);
    until(
        "the gift is open", [&] { return !bag.count(gift); }, 3);
}

TEST_F(ItemsPlayed, AnOpenWindowKeepsItsItemWhenAnotherOneIsUsed) {
    constexpr int32_t manaPotion = 210200002;
    enterGrown(30);
    weaken(100);
    openBag();
    tapItem(potion);
    choose(useAction);
    waitFor(useSeveralWindow);
    seconds(.5);

    // While the player is asked how many potions he uses, the client uses a mana potion automatically.
    ItemDataManager::use(session<ItemDataManager>().getVoByCid(manaPotion));
    until("the mana potion is used", [&] { return count(manaPotion) == 9; });
    tap(useFewerButton);
    tap(useButton);
    until("one potion is used", [&] { return count(potion) == 19; });
    EXPECT_EQ(count(manaPotion), 9);

    // The tip of an item closes when the item is used up.
    seconds(1);
    tapItem(potion);
    bag().spend(potion, 19);
    waitForEnd(itemTip, 2);
}

TEST_F(ItemsPlayed, RewardsAreSentByMailWhenTheBagIsFull) {
    logIn();
    while (bag().add(woodSword)) continue;
    waitFor(bagFullMark, 1);
    bag().reward(std::vector<Value>{ingot, ring}, std::vector<Value>{50, 1});
    const auto& letters = server->accounts["test1"].gate->role->get<demo::Mailbox>().letters;
    auto letter = std::ranges::find(letters, "背包已满", &demo::Mailbox::Letter::title);  // "the bag is full"
    ASSERT_NE(letter, letters.end());
    ASSERT_EQ(letter->things.size(), 1u) << "ingots need no room in the bag";
    EXPECT_EQ(letter->things[0].cid, ring);
    bag().spend(woodSword, 1);
    waitForEnd(bagFullMark, 1);
}

TEST_F(ItemsPlayed, ADroppedItemLiesOnTheGroundAndCanBePickedUp) {
    logIn();
    openBag();
    tapItem(shoes);
    choose(dropAction);
    confirm();  // the player is asked because he wears no shoes
    seconds(.5);
    EXPECT_EQ(count(shoes), 0);
    UIopenManager::closeDialog(bagWindow);
    auto& pickUp = session<ThingPickControl>();
    until(
        "the shoes lie on the ground", [&] { return pickUp.getPickdata() != nullptr; }, 5);
    picture("dropped");

    // The server refuses to let the player pick the shoes up. The client doesn't try again by itself.
    constexpr int32_t notNow = -1406;
    server->refused = {{pickUpItem, notNow}};
    tap(pickUpButton);
    until("the player is told why", [] { return isToldOf(language(notNow)); });
    seconds(2);
    server->refused.clear();
    seconds(1);
    EXPECT_EQ(count(shoes), 0);
    tap(pickUpButton);
    until(
        "the player has the shoes again", [&] { return count(shoes) == 1; }, 5);
    EXPECT_FALSE(pickUp.getPickdata());

    // The player taps the button again when nothing lies on the ground. Shoes that are dropped later stay there.
    session<HookDataControl>().pickAll();
    auto& player = role().get<demo::Player>();
    demo::dropItems(*player.scene, {player.px + 3, player.py}, {demo::dropped(shoes)}, player.id);
    seconds(3);
    EXPECT_TRUE(pickUp.getPickdata());
}

TEST_F(ItemsPlayed, WithAFullBagMoneyIsStillPickedUp) {
    logIn();
    while (bag().add(woodSword)) {}
    demo::Player& own = role().get<demo::Player>();
    for (int32_t cid : {woodSword, coin, coin})
        own.scene->add<demo::Drop>(server->newId(), demo::dropped(cid), own.cell(), 0, 0);
    for (size_t itemsLeft : {2u, 1u})
        until(
            "the next coins are picked up",
            [&] { return own.scene->near<demo::Drop>(own.cell(), 0).size() == itemsLeft; }, 5);
}

TEST_F(ItemsPlayed, EquipmentIsRecycledDecomposedSynthesizedAndUpgraded) {
    constexpr int recyclingTab = 2, synthesisPage = 4, decomposingTab = 5;
    constexpr int32_t largePotion = 210200003;
    logIn();
    seconds(1);
    EXPECT_FALSE(RedDot::isOn(bagWindow, recyclingTab));
    ASSERT_TRUE(bag().add(woodSword, 3) && bag().add(coin, 1000));
    seconds(1);
    EXPECT_TRUE(RedDot::isOn(bagWindow, recyclingTab)) << "the player needs only one of three swords";
    open(bagWindow, recyclingTab);
    picture("recycling");
    tap(recycleButton);
    until(
        "the swords are recycled", [&] { return count(woodSword) < 3; }, 5);
    EXPECT_GT(myself().gift, 1000);
    bag().give({.cid = woodSword, .lucky = 4}, Came::Found);
    seconds(1);
    EXPECT_FALSE(RedDot::isOn(bagWindow, recyclingTab)) << "the player has improved this sword";

    // A weapon of another class is decomposed and brings iron.
    const int32_t useless = weaponOfOtherClass();
    ASSERT_TRUE(bag().add(useless));
    seconds(.5);
    open(bagWindow, decomposingTab);
    tap(chooseAllButton);
    picture("decomposing");
    tap(decomposeButton);
    until(
        "the weapon is decomposed", [&] { return !count(useless) && count(iron) >= 3; }, 5);
    tap(chooseAllButton);  // the weapon can't be chosen again

    // Large potions are made of small ones.
    open(bagWindow, synthesisPage);
    picture("synthesis");
    tap(synthesizeButton);
    tap(largestUseCountButton);
    tap(useButton);
    until(
        "the player has six large potions", [&] { return count(largePotion) == 6; }, 5);

    // Worn leather armour is upgraded to chain armour.
    constexpr int32_t body = 2, leather = 102000002, chain = 102000003;
    bag().wearNew(leather);
    bag().give(iron, 4);
    SendEvent(Events::s_reghc, 201, chain, 1);  // upgrades the armour
    until(
        "the player has the chain armour", [&] { return bag().count(chain) == 1; }, 5);
    EXPECT_FALSE(bag().worn(body));

    // In the mall the player is asked before he buys.
    open(mallWindow, 2);
    picture("mall");
    tap(buyInMallButton);
    seconds(.5);
    picture("mall_asks");
}

TEST_F(ItemsPlayed, AnItemThatIsChosenBeforeTheAnswerArrivesStaysChosen) {
    logIn();
    const int32_t useless = weaponOfOtherClass();
    bag().give(useless, 2);
    seconds(1);
    open(bagWindow, 5);
    tap(firstToDecompose);
    server->line.delay = 1000;  // milliseconds until answers arrive
    tap(decomposeButton);
    tap(firstToDecompose);
    seconds(3);
    EXPECT_EQ(bag().count(useless), 1);
    tap(decomposeButton);
    until(
        "the second weapon is decomposed as well", [&] { return !bag().count(useless); }, 3);
}

TEST_F(ItemsPlayed, ImprovedAndRareItemsAreOnlyLostAfterAQuestion) {
    constexpr int recyclingTab = 2, decomposingTab = 5;
    logIn();
    const int32_t useless = weaponOfOtherClass();

    // The player has an improved weapon and an ordinary one of each kind. Only the ordinary weapons are recycled and
    // decomposed.
    for (int32_t cid : {woodSword, useless}) {
        bag().give(cid, 2);
        ItemRecord lucky = bag().at(slotOf(cid));
        lucky.lucky = 4;
        bag().change(lucky);
    }
    seconds(1);
    open(bagWindow, recyclingTab);
    tap(recycleButton);
    until(
        "the other sword is recycled", [&] { return bag().count(woodSword) == 1; }, 5);
    open(bagWindow, decomposingTab);
    tap(chooseAllButton);
    tap(decomposeButton);
    until(
        "the other weapon is decomposed", [&] { return bag().count(useless) == 1; }, 5);

    // The player wants to drop the improved weapon. He is asked first, because the weapon has luck.
    open(bagWindow);
    tapItem(useless);
    choose(dropAction);
    EXPECT_TRUE(isSaid(the(messageWindow), "幸运"));  // "luck"
    picture("dear_thing");
    EXPECT_EQ(bag().count(useless), 1);
    confirm();
    until(
        "the weapon is dropped", [&] { return !bag().count(useless); }, 3);

    // The player is also asked before he drops rare items.
    constexpr int32_t blood = 210200142;
    bag().give(blood, 500);
    seconds(.5);
    tapItem(blood);
    choose(dropAction);
    EXPECT_TRUE(isSaid(the(messageWindow), "确定要丢弃远古之血x500（稀有）吗"));  // "drop 500 rare items?"
    tap(noButton);

    // A question names worn equipment only if no other piece of this kind is left in the bag.
    constexpr int32_t leather = 102000002;
    bag().wearNew(leather);
    bag().give(leather, 1);
    seconds(.5);
    auto isWornNext = [] { return paying({leather, 1}, "", {}).text.find("正穿在身上") != std::string::npos; };
    EXPECT_FALSE(isWornNext());
    auto other = session<ItemDataManager>().getItemArrByItemCid(leather).at(0);
    ConnectionManager::getConnection().Send(recycleItems, std::vector<SlotCount>{{*other, 1}});
    EXPECT_TRUE(isWornNext()) << "the other piece is just being recycled";
}

TEST_F(ItemsPlayed, ThePlayerIsWarnedBeforeHeGetsAnItemThatHeCantUse) {
    constexpr int32_t shard = 210204007, exchangeTab = 3, womansOutfit = 104501122;
    enterGrown(60);
    bag().give(shard, 9);
    until("a red dot shows that the player can exchange something",
          [] { return RedDot::isOn(outfitsWindow, exchangeTab); });
    for (const Value::Field& row : table("shenzhuang_hc").fields())
        if (row.value.i("paixu")) bag().wearNew(row.key.i());
    until("the red dot disappears when the player wears all of these items",
          [] { return !RedDot::isOn(outfitsWindow, exchangeTab); });
    open(outfitsWindow, exchangeTab);
    waitFor(outfitExchangeWindow);
    seconds(.5);
    tap(exchangeButton);
    EXPECT_TRUE(isSaid(the(messageWindow), "你已有赤月神剑或更好的"));  // "you have this sword or a better one"
    tap(noButton);

    // whyInVain() says why an item would be of no use, and nothing if it may be useful.
    EXPECT_EQ(whyInVain(potion), "");
    EXPECT_EQ(whyInVain(outfit), "");
    EXPECT_EQ(whyInVain(womansOutfit), "你穿不了赤霄战袍，");  // "you can't wear this outfit"
    bag().give(outfit);
    until("the outfit is in the bag", [] { return count(outfit) == 1; });
    Hooks::usePros(session<ItemDataManager>().getVoByCid(outfit));
    EXPECT_TRUE(isSaid(the(messageWindow), "不能再交易"));  // after that it can't be traded any more
    confirm();
    until("the outfit is in the wardrobe", [] { return whyInVain(outfit) == "你已拥有赤霄战袍，"; });
}

TEST_F(ItemsPlayed, OffersOfTheDayChangeAtMidnight) {
    constexpr int32_t silverRing = 104000003, offersChanged = -3705;
    auto priceToday = [] { return KuaiSuGouMaiView::offerOf(silverRing)->money; };
    logIn();
    seconds(1);
    int64_t price = priceToday();
    passDays(1);
    until("the next day has another price", [&] { return priceToday() != price; });

    // The server's next day begins before the client has the new offers. The old price isn't valid any more.
    server->advance(86'400'000);
    SendEvent(Events::s_buxianshi, silverRing, 1);  // buys the offer of the day
    until("the player is told that the offers have changed", [&] { return isToldOf(language(offersChanged)); });
    until("the first price is offered again", [&] { return priceToday() == price; });
}

TEST_F(ItemsPlayed, TheMallSellsALimitedNumberOfRareItems) {
    constexpr int rareTab = 2;
    logIn();
    EXPECT_FALSE(RedDot::isOn(mallWindow)) << "the player can't pay for anything";
    bag().give(coin, 400);
    until("a red dot shows that the player can buy something", [] { return RedDot::isOn(mallWindow); });
    open(mallWindow, rareTab);
    bag().give(coin, 2600);
    seconds(.5);
    tap(largestNumberButton);
    EXPECT_EQ(text(numberLabel), "5") << "the largest number follows the player's money";
    for (int i = 0; i < 4; ++i) tap(fewerButton);
    picture("mall_rare");
    EXPECT_EQ(text(leftTodayLabel), language(21139, 5));
    tap(buyInMallButton);
    confirm();
    until("the number that is left has changed", [&] { return text(leftTodayLabel) == language(21139, 4); });

    // While the server doesn't answer, more taps buy nothing.
    server->held = {buyInMall};
    tap(buyInMallButton);
    confirm();
    seconds(1);
    picture("mall_waits");
    for (int i = 0; i < 3; ++i) tapAtOnce(buyInMallButton);
    EXPECT_FALSE(isShown(messageWindow));
    expectLog("never answered with,502902");
    seconds(10);
    server->held.clear();

    // The player opens another tab, whose list begins at the top. The item there can't be paid with vouchers, so the 45
    // vouchers don't raise the largest number that he can buy.
    auto& shelf = dynamic_cast<List&>(the(mallShelf));
    shelf.scrollTo(shelf.length() - 1);
    tap(ingotsTab);
    EXPECT_EQ(shelf.startIndex(), 0);
    bag().give(ItemConst::YBjuan, 45);
    seconds(.5);
    tap(largestNumberButton);
    EXPECT_EQ(text(numberLabel), "2");
    tap(closeMallButton);
    EXPECT_FALSE(RedDot::isOn(mallWindow));

    // The server tells how many pieces are left only after the player has chosen a number and is asked about the price.
    server->line.delay = 1500;  // milliseconds until answers arrive
    open(mallWindow, rareTab);
    for (const char* button : {moreButton, moreButton, buyInMallButton}) tap(button);
    seconds(4);
    confirm();
    until("all of them are sold", [&] { return the(buyInMallButton).disabled(); });
}

TEST_F(ItemsPlayed, AWeaponIsEnhancedAndBlessed) {
    logIn();
    ASSERT_TRUE(bag().add(iron, 20) && bag().add(coin, 5000) && bag().add(oil, 5));
    double before = sumOfAttributes();
    open(forgeWindow);
    tap(enhanceButton);
    auto& weapon = session<ItemDataManager>().EquptPartArr.at(0);
    until("the weapon's slot has level 1", [&] { return weapon.reglvl == 1; });
    picture("forge");
    EXPECT_GT(sumOfAttributes(), before);

    // Each of several quick taps counts.
    for (int taps = 2; taps; --taps) {
        tap(enhanceButton);
        seconds(.15);
    }
    until("two taps have used three pieces of iron", [&] { return bag().count(iron) == 20 - 3; });
    server->line.delay = 100;  // milliseconds until answers arrive
    for (int taps = 3; taps; --taps) {
        tapAtOnce(enhanceButton);
        seconds(.05);
    }
    until("three taps before the answers have used three more", [&] { return bag().count(iron) == 20 - 6; });
    server->line.delay = 0;
    UIopenManager::closeDialog(forgeWindow);

    // Oil brings luck to the weapon.
    open(blessingOilWindow);
    tap(useOilButton);
    until("the weapon has luck", [] { return session<ItemDataManager>().getDataByPart(1)->lucky == 1; });
    picture("luck");
}

TEST_F(ItemsPlayed, SoulStonesAreSetRaisedAndTakenOut) {
    constexpr int32_t attackStone = 301000001, shieldStone = 302000005;
    constexpr size_t attack = 3;  // the index of the attribute
    enterGrown(30);
    double before = bag().property().at(attack);
    open(forgeWindow, 2);
    ASSERT_TRUE(bag().add(attackStone, 4));  // while the window is open
    until("the stones are there", [&] { return count(attackStone) == 4; });
    const std::string page = "zb_qianghdi/zb_baoshi/", firstHole = page + "view_3";
    const std::string stoneList = page + "kengweishuxing/list_bb/zb_hunshi_beibaolist";
    tap(firstHole);
    seconds(.3);
    tap(stoneList + "/item1");
    seconds(.3);
    picture("soulstones_choose");
    tap(page + "but_xq");
    auto worn = [] { return myself().baoshiPart.size() > 12 ? myself().baoshiPart[12] : nullptr; };
    until("the first hole has a stone", [&] { return worn() != nullptr; });
    EXPECT_EQ(bag().property().at(attack), before + 2);
    int32_t shield = role().record.maxNeiGongMP;
    bag().change({.seq = SequenceUtil::hunshi + 31, .cid = shieldStone});
    bag().changeWorn();
    EXPECT_EQ(role().record.maxNeiGongMP, shield + 100) << "another kind of stone makes the player's shield stronger";

    // A stone of the second level needs two more of the first level. The player gets another one while he is asked.
    seconds(.5);
    tap(firstHole);
    tap(page + "but_sj");
    picture("soulstones_ask");
    ASSERT_TRUE(bag().add(attackStone));
    seconds(.5);
    tap(yesButton);
    until("the stone has the second level", [&] { return worn() && worn()->equip_lvl == 2; });
    EXPECT_EQ(count(attackStone), 2);

    // The player takes the stone out again.
    seconds(.5);
    picture("soulstones");
    tap(firstHole);
    tap(page + "but_xiexia");
    until("the stone is back in the bag", [&] { return !worn() && count(attackStone + 1) == 1; });
    tap(firstHole);
    EXPECT_TRUE(isShown(stoneList));
    ASSERT_TRUE(bag().remove(attackStone, 2) && bag().remove(attackStone + 1));
    until("the empty list is closed", [&] { return !isShown(stoneList); });
}

// "Washing" gives random attributes to a slot of the equipment. The player sees them before he accepts them.
TEST_F(ItemsPlayed, NewAttributesOfASlotCountWhenThePlayerHasAcceptedThem) {
    constexpr int32_t washingStone = 210206001, weapon = 1;
    enterGrown(30);
    ASSERT_TRUE(bag().add(washingStone, 20) && bag().add(coin, 20000));
    bag().wearNew(woodSword);
    open(forgeWindow, 4);
    const std::string page = "zb_qianghdi/zb_xilian/", washButton = page + "but_zdqianghua",
                      acceptButton = page + "but_qianghua", noNewAttributes = page + "zanwu2",
                      noAttributes = page + "zanwu1";
    double before = sumOfAttributes();
    tap(washButton);
    seconds(.5);
    picture("washing");
    EXPECT_FALSE(isShown(noNewAttributes));
    EXPECT_EQ(sumOfAttributes(), before);
    tap(acceptButton);
    seconds(.5);
    EXPECT_FALSE(isShown(noAttributes));
    EXPECT_GT(sumOfAttributes(), before);

    // The player locks an attribute. It stays the same, and the next washing costs two stones.
    std::string kept = text(page + "list_shuxing/zb_xilian_list/lab_shuzhi");
    tap(page + "list_shuxing/zb_xilian_list/btn_zhenlv");
    seconds(.2);
    tap(washButton);
    seconds(.5);
    picture("washing_locked");
    EXPECT_EQ(text(page + "list_shuxing1/zb_xilian_list1/lab_shuzhi"), kept);
    EXPECT_EQ(bag().count(washingStone), 20 - 1 - 2);
    showTipOfWorn(weapon);
    EXPECT_NE(textsOf(the(itemTip)).find("洗炼属性"), std::string::npos);  // "attributes by washing"
}

TEST_F(ItemsPlayed, AttributesThatThePlayerHasntSeenAreNotAccepted) {
    constexpr int32_t washingStone = 210206001;
    enterGrown(30);
    ASSERT_TRUE(bag().add(washingStone, 20) && bag().add(coin, 20000));
    open(forgeWindow, 4);
    const std::string page = "zb_qianghdi/zb_xilian/", washButton = page + "but_zdqianghua",
                      acceptButton = page + "but_qianghua", noAttributes = page + "zanwu1";
    tap(washButton);
    seconds(1);

    // The player washes again, and taps the button to accept before the new attributes have come.
    server->line.delay = 500;  // milliseconds until answers arrive
    tap(washButton);
    tap(noButton);  // this button washes again, and the other one would accept the first attributes
    tap(acceptButton);
    seconds(3);
    EXPECT_TRUE(isShown(noAttributes));
}

TEST_F(ItemsPlayed, WornBootsAreCraftedToTheNextLevel) {
    constexpr int32_t boots = 105000004, plan = 210206002, feet = 11;
    enterGrown(30);
    ASSERT_TRUE(bag().add(plan, 2));
    bag().wearNew(boots);
    seconds(.5);
    open(forgeWindow, 3);
    double before = bag().property().at(0);
    picture("crafting");
    tap(craftButton);
    until("the boots have the next level", [] { return session<ItemDataManager>().getDataByPart(feet)->reglvl == 1; });
    seconds(1);
    picture("crafting_done");
    EXPECT_EQ(bag().count(plan), 1);
    EXPECT_NE(bag().property().at(0), before);
}

// The last level of crafting takes another cap of the same kind, which mustn't be recycled before.
TEST_F(ItemsPlayed, ACopyOfWornEquipmentIsKeptAsLongAsCraftingNeedsIt) {
    constexpr int32_t cap = 103000003, head = 3;
    enterGrown(30);
    ASSERT_TRUE(bag().add(cap, 3));
    auto neededCopies = [] {
        return std::ranges::count_if(session<ItemDataManager>().getItemArrByItemCid(cap),
                                     [](const auto& copy) { return Hooks::canDaZao(*copy); });
    };
    seconds(.5);
    EXPECT_EQ(neededCopies(), 0) << "the player wears no cap";
    bag().wearNew(cap);
    seconds(.5);
    EXPECT_EQ(neededCopies(), 1);
    bag().change({.seq = SequenceUtil::getBodySeq(head), .cid = cap, .reglvl = 5});
    seconds(.5);
    EXPECT_EQ(neededCopies(), 0) << "the worn cap has the last level";
}

TEST_F(ItemsPlayed, AQuickSecondTapDoesntCraftTheNextPieceOfEquipment) {
    constexpr int32_t mail = 102000003, boots = 105000003, plan = 210206002;
    enterGrown(30);
    ASSERT_TRUE(bag().add(plan, 2));  // the second level of the mail would need two
    for (int32_t piece : {mail, boots}) bag().wearNew(piece);
    seconds(.5);
    open(forgeWindow, 3);

    // After the first tap the client selects the next piece. A tap that follows at once is ignored.
    const std::string button = craftButton;
    tapAtOnce(button);
    seconds(.6);
    EXPECT_EQ(text(chosenPieceLabel), "锁甲靴");  // "the boots"
    tapAtOnce(button);
    seconds(1.5);
    EXPECT_EQ(bag().count(plan), 1);
    tapAtOnce(button);
    until("a later tap crafts the boots", [&] { return !bag().count(plan); });
}

TEST_F(ItemsPlayed, ATipShowsAllSourcesOfAnItemsAttributes) {
    constexpr int32_t mail = 102000003, spiritStone = 210204006, soulStone = 301000001, body = 2;
    enterGrown(30);
    ASSERT_TRUE(bag().add(spiritStone));
    bag().wearNew(mail);

    // The mail is crafted to level 2, which brings 20 %. It has two soul stones and a holy spirit, which brings 4 %.
    bag().change({.seq = SequenceUtil::getBodySeq(body), .cid = mail, .reglvl = 2});
    for (int32_t hole : {1, 5}) bag().change({.seq = SequenceUtil::hunshi + 20 + hole, .cid = soulStone});
    ConnectionManager::getConnection().Send(raiseHolySpirit, body);
    seconds(1);

    showTipOfWorn(body);
    seconds(.5);
    picture("tip_worn");
    std::string texts = textsOf(the(attributesInTip));
    for (const char* expected : {"宝石镶嵌:", "生命: 35&nbsp;+(7) ", "防御: 5-9&nbsp;+(1-1) ", "圣灵属性 生命: 1 ",
                                 "打造2级 基础属性+20%", "套装锁甲套装"})
        EXPECT_NE(texts.find(expected), std::string::npos) << expected << " isn't in " << texts;
    EXPECT_EQ(removeHtml(text(nameInTip)), "圣灵1锁子甲");
    for (int i = 0; i < 3; ++i) drag(attributesInTip, 0, -150);
    seconds(.5);
    picture("tip_worn_below");
}

TEST_F(ItemsPlayed, OnlyTheTipOfAnOutfitOrADivineWeaponShowsItsLooks) {
    constexpr int32_t dragonArmour = 104501111, divineSword = 109603003;
    enterGrown(40);
    auto show = [&](int32_t cid) {
        Hooks::showTips(MoreUtil::getVobycid(cid), false, "");
        seconds(1);
        picture("tip_" + std::to_string(cid));
    };
    show(dragonArmour);
    EXPECT_TRUE(isShown(outfitInTip));
    EXPECT_FALSE(isShown(attackInTip));
    show(divineSword);
    EXPECT_TRUE(isShown(attackInTip));
    show(potion);
    EXPECT_FALSE(isShown(outfitInTip));
}

TEST_F(ItemsPlayed, ThePlayerSeesTheContentOfAGiftBeforeHeOpensIt) {
    constexpr int32_t supplies = 210299005;
    logIn();
    ASSERT_TRUE(bag().add(supplies));
    until("the client knows the gift", [&] { return count(supplies) == 1; });
    int64_t before = bag().count(homeScroll);
    openBag();
    tapItem(supplies);
    choose(useAction);
    waitFor(giftContentWindow);
    picture("gift");
    EXPECT_EQ(bag().count(supplies), 1);
    tap(openGiftButton);
    until("the gift is open", [&] { return bag().count(supplies) == 0; });
    EXPECT_EQ(bag().count(homeScroll), before + 5);
}

TEST_F(ItemsPlayed, SomeItemsCanOnlyBeUsedSeveralTimesADay) {
    constexpr int32_t smallBrick = 210299002, largeBrick = 210299003, charm = 210299001, usesADay = 3;
    enterGrown(12);
    ASSERT_TRUE(bag().add(smallBrick, 5) && bag().add(largeBrick, 2) && bag().add(charm));
    until("the client knows the items", [&] { return count(smallBrick) == 5; });
    int64_t coins = myself().gift;
    openBag();
    tapItem(smallBrick);
    choose(useAction);
    waitFor(useSeveralWindow);
    picture("bricks");
    EXPECT_EQ(text(useCountLabel), std::to_string(usesADay));
    tap(useFewerButton);
    tap(useButton);
    until("two bricks are used", [&] { return count(smallBrick) == 3; });
    EXPECT_EQ(myself().gift, coins + 4000);
    tapItem(largeBrick);
    choose(useAction);
    until("a large brick is used as well", [&] { return count(largeBrick) == 1; });
    tapItem(largeBrick);
    choose(useAction);
    seconds(1);
    EXPECT_EQ(count(largeBrick), 1) << "the three uses of today are over";
    passDays(1);
    tapItem(largeBrick);
    choose(useAction);
    until("the large brick is used on the next day", [&] { return count(largeBrick) == 0; });

    // Other items have their own limits. The charm makes the player invincible for a while.
    for (int32_t cid : {charm, smallBrick})
        SendEvent(Events::s_useitem, *session<ItemDataManager>().getVoByCid(cid), 1);  // uses the item
    UIopenManager::closeDialog(bagWindow);
    waitFor(countdown);
    EXPECT_EQ((*session<ItemUses>().userNumArr)[charm], 1);
    auto& player = role().get<demo::Player>();
    auto lostLife = [&] {
        int64_t before = player.hp;
        demo::hurt(player, 10, demo::Hurt::Plain, player);
        return before - player.hp;
    };
    EXPECT_EQ(lostLife(), 0);
    picture("invincible");
    until("the charm has ended", [&] { return lostLife() > 0; });
}

// In a fight the client buys missing potions automatically. It buys missing scrolls only if the player has ticked this
// in the settings.
TEST_F(ItemsPlayed, MissingPotionsAreBoughtInAFightWithoutAQuestionButScrollsOnlyIfThePlayerWantsIt) {
    constexpr int32_t fullStack = 99;
    enterGrown(12);
    auto& player = role().get<demo::Player>();
    player.travel(MAP_WOOD, {30, 34});
    waitForScene(MAP_WOOD);
    for (int32_t item : {potion, homeScroll, randomScroll}) bag().spend(item, bag().count(item));
    bag().give(coin, 20000);
    seconds(1);
    demo::hurt(player, player.maxhp * 3 / 5, demo::Hurt::Plain, player);
    until("the client has bought potions and used some",
          [&] { return bag().count(potion) > 0 && bag().count(potion) < 20; });
    demo::hurt(player, player.hp * 9 / 10, demo::Hurt::Plain, player);
    seconds(3);
    EXPECT_EQ(bag().count(randomScroll) + bag().count(homeScroll), 0) << "the setting to buy scrolls is off";

    // The player switches the purchase of scrolls on.
    open(settingsWindow);
    tap(buyScrollsBox);
    tap(closeSettingsButton);
    demo::hurt(player, player.hp * 9 / 10, demo::Hurt::Plain, player);
    until("the client has bought scrolls", [&] { return bag().count(randomScroll) >= fullStack - 1; });
    EXPECT_FALSE(isShown(buyWindow));
}

TEST_F(ItemsPlayed, ScrollsAreReadWhenThePlayersLifeIsBelowTheThresholdsOfTheSettings) {
    using Fuzhu = FuzhuDatacontrol;
    const struct {
        const char* what;
        int32_t randomBelow, homeBelow;  // thresholds in percent, for a random place of the scene and for the village
        std::vector<int32_t> life;       // in percent, after each hit
        int32_t randomRead, homeRead;    // how many scrolls are read
    } rows[] = {
        {"life falls below one threshold, then below the other", 80, 30, {60, 20}, 1, 1},
        {"one hit takes the life below both thresholds", 80, 30, {20}, 0, 1},
        {"the thresholds are equal", 50, 50, {40, 20}, 1, 0},
    };
    enterGrown(12);
    auto& player = role().get<demo::Player>();
    Fuzhu::arr[Fuzhu::autoYao] = 0;  // no potions are used
    for (const auto& row : rows) {
        SCOPED_TRACE(row.what);
        Fuzhu::arr[Fuzhu::autoChuanHp] = row.randomBelow;
        Fuzhu::arr[Fuzhu::autoBackHp] = row.homeBelow;
        for (int32_t scroll : {homeScroll, randomScroll}) {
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
        EXPECT_EQ(5 - bag().count(randomScroll), row.randomRead);
        EXPECT_EQ(5 - bag().count(homeScroll), row.homeRead);
    }
}

TEST_F(ItemsPlayed, ATouchBesideATipClosesOnlyTheTip) {
    logIn();
    openBag();
    auto touchBeside = [&] {
        touch(Input::Press, {60, 200});
        touch(Input::Release, {60, 200});
        seconds(.5);
    };
    tapItem(shoes);
    waitFor(itemTip);
    touchBeside();
    EXPECT_FALSE(isShown(itemTip));
    tap(setButton);
    waitFor(setWindow);
    touchBeside();
    EXPECT_FALSE(isShown(setWindow));
    EXPECT_TRUE(isShown(bagWindow));
    touchBeside();
    EXPECT_FALSE(isShown(bagWindow));
}

TEST_F(ItemsPlayed, TheGuidesArrowShowsTheItemThatATaskNeeds) {
    constexpr int32_t dressingTask = 100000002;  // the player shall put on shoes
    logIn();
    auto setTaskState = [&](int32_t state) {
        session<TaskDataManager>().updateTask(
            {.tID = dressingTask, .tState = state, .exeType = TaskTrackItemVO::U_ADD});
    };
    setTaskState(TaskTrackItemVO::ACCEPTED);
    openBag();
    waitFor(guideArrowInBag);
    picture("bag_points");

    // The arrow disappears when the player scrolls, and doesn't come back when an item arrives.
    drag(slotInBag(potion), 0, -300);
    waitForEnd(guideArrowInBag);
    bag().give(coin, 500);
    seconds(.5);
    EXPECT_FALSE(isShown(guideArrowInBag));

    // When the bag is opened again, the arrow also shows the button in the tip.
    openBag();
    tapItem(shoes);
    waitFor(guideArrowInTip);
    picture("tip_points");

    // When the task is finished, the bag closes, unless the player looks at another page.
    tap(bagTab);
    setTaskState(TaskTrackItemVO::DELIVER);
    waitForEnd(guideArrowInBag);
    tap(synthesisTab);
    seconds(4);
    EXPECT_TRUE(isShown(bagPage));
    setTaskState(TaskTrackItemVO::DELIVER);
    waitForEnd(bagPage);
}

TEST_F(ItemsPlayed, DivineItemsBelongToSetsThatBringMoreAttributes) {
    constexpr int32_t dragonPearl = 105300004, divineSword = 109603002, divineBracelet = 109602203,
                      divineSeal = 109602502;
    constexpr int32_t pearlPart = 53;
    constexpr size_t attack = 3;  // the index of the attribute
    enterGrown(40);
    double before = bag().property().at(attack);
    bag().wearNew(dragonPearl);
    double withPearl = bag().property().at(attack);
    for (int32_t piece : {divineSword, divineBracelet, divineSeal}) bag().wearNew(piece);
    waitFor(newSetWindow);
    tap(closeNewSetButton);
    User_eq::showSet(myself(), LevelSuits::Divine);
    seconds(.5);
    picture("sets_divine");
    std::string texts = textsOf(the(divineSetsWindow));
    EXPECT_NE(texts.find("天罡·锋芒"), std::string::npos) << texts;
    EXPECT_NE(texts.find("赤月·守护"), std::string::npos) << texts;
    EXPECT_GT(withPearl, before);
    tap(otherSetsButton);
    waitFor(setWindow);
    UIopenManager::closeDialog(setWindow);
    showTipOfWorn(pearlPart);
    seconds(.5);
    picture("tip_pearl");
    EXPECT_NE(textsOf(the(itemTip)).find("实际属性"), std::string::npos);  // "the actual attributes"
}

// The player has chosen a ring that he wants to sell. Then the bag is sorted, and another ring comes into the slot of
// the chosen one.
TEST_F(ItemsPlayed, AnotherItemThanTheChosenOneCantBeOfferedInTheAuctionHouse) {
    enterGrown(30);
    auto& store = session<ItemDataManager>();
    for (int32_t level = 0; level < 7; ++level) bag().give({.cid = ring, .reglvl = level}, Came::Found);
    until("the client knows the rings", [&] { return count(ring) == 7; });
    auto chosen = store.getItemArrByItemCid(ring)[1];
    open(bagWindow);
    UIopenManager::Open({.type = auctionWindow,
                         .index = 1,
                         .action = MenuParams::OPEN,
                         .tag = ItemTag{chosen},
                         ._isCloseOther = false});
    seconds(.5);
    EXPECT_FALSE(the(offerButton).disabled());
    SendEvent(Events::s_zhenglibag, int32_t{SequenceUtil::sBag});  // sorts the bag
    seconds(1);
    auto other = asEquip(store.getVobyseq(chosen->id));
    ASSERT_TRUE(other && other->cid == ring && other->reglvl != asEquip(chosen)->reglvl);
    EXPECT_TRUE(the(offerButton).disabled());
}

TEST_F(ItemsPlayed, ThePlayerOffersPotionsInTheAuctionHouseAndAnotherPlayerBuysThem) {
    logIn();
    auto offerPotions = [&] {
        UIopenManager::Open({.type = auctionWindow,
                             .index = 1,
                             .action = MenuParams::OPEN,
                             .tag = ItemTag{session<ItemDataManager>().getVoByCid(potion)}});
        seconds(.5);
        picture("auction_offer");
        tap(offerButton);
        seconds(.3);
        picture("auction_asks");
        tap(yesButton);
        until("the potions are offered", [&] { return count(potion) == 0; });
    };
    offerPotions();
    tap(ownOffersTab);
    seconds(.5);  // without the list of other players' offers
    tap(takeBackFirstOfferButton);
    until("the player has the potions back", [&] { return count(potion) > 0; });
    offerPotions();
    for (int index : {0, 2}) {
        open(auctionWindow, index);
        picture("auction" + std::to_string(index));
    }

    // The player announces his offer in the chat. A tap on the announcement searches for it.
    UIopenManager::closeDialog(auctionWindow);
    ConnectionManager::getConnection().Send(cryOutOffer, potion);
    seconds(.5);
    picture("auction_cried");
    ChatObjVO announcement;
    announcement.otherName = "金创药";  // the potion
    exeChatLink("open,paimaihang,0", announcement);
    waitFor(firstAuctionOffer);
    EXPECT_EQ(text(searchInput), announcement.otherName);
    server->refused[searchAuction] = -2222;
    tap(searchButton);
    waitFor(nothingFoundLabel);
    server->refused.clear();

    // Another player buys the potions.
    enterGame("buyer");
    server->accounts["buyer"].gate->role->get<demo::Bag>().give(coin, 100000);
    int64_t before = count(potion);
    open(auctionWindow);
    waitFor(firstAuctionOffer);
    tap(buyFirstAuctionOfferButton);
    waitFor(buyWindow);
    seconds(.5);
    picture("auction_bought");
    tap(buyButton);
    confirm();
    until("the buyer has the potions", [&] { return count(potion) > before; });
}

TEST_F(ItemsPlayed, AMapOfHerbsLeadsThePlayerToThem) {
    constexpr int32_t herbMap = 210200012;
    constexpr Cell herbs{29, 34};
    enterGrown(20).get<demo::Bag>().give(herbMap);
    open(bagWindow);
    seconds(1);
    Hooks::usePros(session<ItemDataManager>().getVoByCid(herbMap));
    until(
        "the player has reached the herbs", [&] { return avatar().pathPosition == herbs; }, 20);
    EXPECT_FALSE(isShown(bagWindow));
    seconds(2);
    EXPECT_EQ(avatar().pathPosition, herbs);
}

}  // namespace

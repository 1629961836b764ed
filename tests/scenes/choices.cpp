#include "Bag.h"
#include "base/number.h"
#include "gamedata/events.h"
#include "log.h"
#include "Play.h"
#include "Reincarnations.h"
#include "screens/panels/ItemTag.h"
#include "velm/TextInput.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

// Each test selects something in a window. The selection must stay when the player gets an item, or when something else
// updates the window.
struct Choices : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto spiritsWindow = "shengling";
    static constexpr auto divineEquipmentWindow = "rongzhuang";
    static constexpr auto collectionWindow = "shoucang";
    static constexpr auto passwordWindow = "PassWordTwo";
    static constexpr auto thirdRecycledItem = "huishou/grid/item2";
    static constexpr auto recyclingMoneyLabel = "huishou/lab_qb";
    static constexpr auto reincarnationTab = "juese/btn_lunhui";
    static constexpr auto openPointsButton = "juese_lunhui/btn_fenpei";
    static constexpr auto previousTierButton = "juese_zuoqi/btn_zuo";
    static constexpr auto tierLabel = "juese_zuoqi/clip_jj";
    static constexpr auto addPointButton = "lunhui_fenpei/btn_jia1";
    static constexpr auto resetPointsButton = "lunhui_fenpei/but_haoyou";
    static constexpr auto confirmPointsButton = "lunhui_fenpei/but_paiming";
    static constexpr auto spentPointsLabel = "lunhui_fenpei/lab_11";
    static constexpr auto freePointsLabel = "lunhui_fenpei/yongyou";
    static constexpr auto firstPasswordKey = "mima_erji/jian_1";
    static constexpr auto passwordHintLabel = "mima_erji/lab_tishi";
    static constexpr auto auctionWindow = "paimaihang";
    static constexpr auto moreItemsButton = "paimaihang_chushou1/btn_jiahao";
    static constexpr auto fewerItemsButton = "paimaihang_chushou1/btn_jianhao";
    static constexpr auto totalPriceLabel = "paimaihang_chushou1/lab_zj";
    static constexpr auto priceInput = "paimaihang_chushou1/text_money";
    static constexpr auto raiseSpiritButton = "shengling1/btn_tp1";
    static constexpr auto inlayTab = "shengling_di/btn_chenghao";
    static constexpr auto moreButton = "shenzhuang_duihuan/btn_jia";
    static constexpr auto countInput = "shenzhuang_duihuan/lab_bangding";
    static constexpr auto tenthCollectionSlot = "shoucang/9";
    static constexpr auto collectButton = "shoucang/btn_jihuo";
    static constexpr auto outfitNameLabel = "yichu_shizhuang/lab_name";
    static constexpr auto secondOutfit = "yichu_shizhuang/list_sd/item1";
    static constexpr auto thirdStone = "zhuling_xq/beibao/zhuling_list/item2";
    static constexpr auto inlayButton = "zhuling_xq/btn_tp7";

    demo::Role& role = enterGrown(60);
    demo::Bag& bag = role.get<demo::Bag>();
    // Puts a potion into the bag. All open windows are updated then.
    void getAnotherItem() {
        bag.give(potion);
        seconds(1);
    }
    void loseConnection() {
        expectLog(connectionError);
        server->drop(demo::Door::Gate);
        waitForLostConnection();
        waitForReturn();
        seconds(3);
    }
};

TEST_F(Choices, AStoneToInlayStaysSelected) {
    constexpr int32_t spiritStone = 210204006, energy = 210204013, fineStone = 210204023, legendaryStone = 210204025;
    bag.give(spiritStone, 10);
    bag.give(energy, 50);
    bag.give(fineStone, 2);
    bag.give(legendaryStone);
    open(spiritsWindow);
    tap(raiseSpiritButton);
    seconds(1);
    picture("shengling_risen");
    tap(inlayTab);
    seconds(1);
    tap(thirdStone);
    getAnotherItem();
    tap(inlayButton);
    until(
        "the selected stone is inlaid", [&] { return !bag.count(legendaryStone); }, 3);
    EXPECT_EQ(bag.count(fineStone), 2) << "the other stones are still there";
}

TEST_F(Choices, TheNumberOfItemsToExchangeStays) {
    constexpr int32_t divineShard = 210204007, exchangeTab = 3;
    bag.give(divineShard, 5);
    open(divineEquipmentWindow, exchangeTab);
    seconds(1);
    for (int i = 0; i < 3; ++i) tap(moreButton);
    getAnotherItem();
    EXPECT_EQ(the<TextInput>(countInput).text(), "4");
}

TEST_F(Choices, ASlotOfTheCollectionStaysSelected) {
    open(collectionWindow);
    constexpr int32_t ring = 104000002;
    bag.give(ring);
    seconds(1);
    tap(tenthCollectionSlot);
    getAnotherItem();
    EXPECT_TRUE(isShown(collectButton));
    tap(collectButton);
    seconds(.3);
    EXPECT_FALSE(isShown(messageWindow)) << "the player has no item for this slot, and isn't asked about the ring";
    picture("shoucang_place");
}

// The player has allowed the client to recycle useless equipment. It keeps the pieces that a collection needs.
TEST_F(Choices, OnlyUselessItemsAreRecycledAutomatically) {
    constexpr int32_t useless = 101000001, collected = 101100001, forAllClasses = 102000003;
    role.record.tequanLvl = myself().tequanLvl = 3;
    FuzhuDatacontrol::arr[FuzhuDatacontrol::HuiShouIndex] = 1;
    for (int32_t piece : {collected, forAllClasses, useless}) bag.give(piece, 1, Came::Picked);
    until(
        "the useless sword is recycled", [&] { return !bag.count(useless); }, 3);
    for (int32_t piece : {collected, forAllClasses}) EXPECT_EQ(bag.count(piece), 1) << "a collection needs this piece";
}

TEST_F(Choices, AnItemThatIsExcludedFromRecyclingStaysExcluded) {
    constexpr int32_t sword = 101100001, armour = 102000001, recyclingTab = 2;
    bag.give(sword);
    bag.give(armour);
    open(bagWindow, recyclingTab);
    seconds(1);
    auto money = [&] { return text(recyclingMoneyLabel); };
    std::string moneyForAll = money();
    picture("recycling_choice");
    tap(thirdRecycledItem);  // excludes this item
    std::string moneyForOthers = money();
    EXPECT_NE(moneyForOthers, moneyForAll);
    getAnotherItem();
    EXPECT_EQ(money(), moneyForOthers);
    loseConnection();
    EXPECT_EQ(money(), moneyForOthers);
}

TEST_F(Choices, AnOutfitToRaiseStaysSelected) {
    constexpr int32_t violetOutfit = 104501111, crimsonOutfit = 104501121;
    bag.give(violetOutfit);
    bag.give(crimsonOutfit);
    open(wardrobeWindow);
    seconds(1);
    std::string first = text(outfitNameLabel);
    tap(secondOutfit);
    std::string second = text(outfitNameLabel);
    EXPECT_NE(second, first);
    SendEvent(Events::r_shizhuang);  // another player nearby has changed his outfit
    seconds(1);
    EXPECT_EQ(text(outfitNameLabel), second);
}

// The player must type a new password twice. After the first time he loses the connection.
TEST_F(Choices, TheFirstInputOfANewPasswordStays) {
    open(passwordWindow);
    seconds(1);
    for (int i = 0; i < 6; ++i) tap(firstPasswordKey);
    seconds(1);
    std::string secondHint = text(passwordHintLabel);
    loseConnection();
    EXPECT_EQ(text(passwordHintLabel), secondHint);
}

TEST_F(Choices, ATierOfMountsStaysSelected) {
    constexpr int32_t thirdMount = 600100003;
    bag.wearNew(thirdMount);
    open(mountWindow);
    seconds(1);
    EXPECT_EQ(text(tierLabel), "4阶");
    tap(previousTierButton);
    tap(previousTierButton);
    getAnotherItem();
    EXPECT_EQ(text(tierLabel), "2阶");
    picture("mount_second");
}

// The player types a price that is too high, and the client lowers it to the highest possible price. This price stays
// when he changes the number of potions with the buttons.
TEST_F(Choices, APriceInTheAuctionHouseStays) {
    UIopenManager::Open({.type = auctionWindow,
                         .index = 1,
                         .action = MenuParams::OPEN,
                         .tag = ItemTag{session<ItemDataManager>().getVoByCid(potion)}});
    seconds(1);
    type(priceInput, "999999999");
    tap(fewerItemsButton);
    seconds(.3);
    double price = toNumber(text(priceInput));
    EXPECT_LT(price, 999999999);
    EXPECT_EQ(toNumber(text(totalPriceLabel)), (bag.count(potion) - 1) * price);
    tap(priceInput);
    tap(moreItemsButton);
    seconds(.3);
    EXPECT_EQ(toNumber(text(priceInput)), price) << "the number of potions doesn't change the price of each";
}

// The player gets points for killing bosses and spends them on attributes. He adds them first, and then confirms.
TEST_F(Choices, AddedPointsOfAReincarnationStay) {
    auto& reincarnation = role.get<demo::Reincarnations>().now;
    reincarnation.points = 3;
    open(characterWindow);
    tap(reincarnationTab);
    seconds(1);
    tap(openPointsButton);
    tap(addPointButton);
    tap(addPointButton);

    // The player gets one more point, as for killing a boss. The two points that he has added before stay added.
    demo::OnUse::all().at("lunhui").does(role, Value::object({{"value", 1}}), 1);
    seconds(1);
    EXPECT_EQ(text(spentPointsLabel), "2");

    // While the client waits for the answer to his confirmation, the player adds another point.
    server->line.delay = 1000;
    tap(confirmPointsButton);
    tap(addPointButton);
    until(
        "two points are spent", [&] { return reincarnation.points == 1; }, 3);
    seconds(3);
    EXPECT_EQ(text(spentPointsLabel), "3") << "the point that the player has added since then stays";
    EXPECT_EQ(text(freePointsLabel), "0") << "the first two points aren't spent twice";
    server->line.delay = 0;

    // A reset costs 50 ingots and gives all points back.
    bag.give(ingot, 50);
    seconds(1);
    tap(resetPointsButton);
    tap(yesButton);
    seconds(1);
    EXPECT_EQ(text(spentPointsLabel), "0");
    EXPECT_EQ(text(freePointsLabel), "3");
}

}  // namespace

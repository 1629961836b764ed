#include "Bag.h"
#include "features/mall/auction/events.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "features/welfare/treasuremaps/CangbaotuControl.h"
#include "features/welfare/treasuremaps/messages.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/ConnectionManager.h"
#include "Play.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/Basebox.h"
#include "Tasks.h"
#include "velm/UIButton.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingSprite.h"
#include "world/notices/events.h"

namespace {

// The treasure hunt: the player draws prizes with keys.
struct TreasureHunt : Play {
    // Components of the windows that the tests use
    static constexpr auto auctionWindow = "paimaihang";
    static constexpr auto treasurePage = "baozhang";
    static constexpr auto freeDrawMark = "baozang_wabao/mf";
    static constexpr auto drawOnceButton = "baozang_wabao/btn_yici";
    static constexpr auto drawTenTimesButton = "baozang_wabao/btn_yici1";
    static constexpr auto drawFiftyTimesButton = "baozang_wabao/btn_shici";
    static constexpr auto buyMissingKeysBox = "baozang_wabao/zidongzhaohuan";
    static constexpr auto foundWindow = "baozang_wabaojl";
    static constexpr auto foundItems = "baozang_wabaojl/list_dbjiangli";
    static constexpr auto closeFoundButton = "baozang_wabaojl/btn_lq";
    static constexpr auto exchangeTab = "baozhang/btn_duihuan";
    static constexpr auto recordsTab = "baozhang/btn_3";
    static constexpr auto warehouseTab = "baozhang/btn_bwck";
    static constexpr auto secretTreasureTab = "baozhang/btn_mibao";
    static constexpr auto takeAllButton = "baozang_cangku/but_kuaijie";
    static constexpr auto turnSecretWheelButton = "baozhang_mibao/btn_cj";
    static constexpr auto firstPointsButton = "baozhang_mibao/list_xunbao/content/item0/duihuan";
    static constexpr auto secondExchangeGroup = "baozang_duihuan/list/item1";
    static constexpr auto exchangeSecondItemButton = "baozang_duihuan/list1/item1/btn_exchange";

    static constexpr auto treasureWindow = "baozang";  // the key that opens the window

    // The number of item slots in a component.
    static int slotsIn(const Node3D& part) {
        if (dynamic_cast<const Basebox*>(&part)) return 1;
        int count = 0;
        for (const auto& child : part.children()) count += slotsIn(*child);
        return count;
    }
};

TEST_F(TreasureHunt, PrizesComeIntoAWarehouseAndDrawsBringPointsForAWheel) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Bag>().give(BaozangGan::token, 60);
    seconds(1);
    open(treasureWindow);
    waitFor(treasurePage);
    picture("treasure");
    role.send(Events::s_tabaojifen, TreasureCounts{.free = 3});
    seconds(.5);
    EXPECT_FALSE(isShown(freeDrawMark)) << "without a privilege no draw is free";

    tap(drawTenTimesButton);
    waitFor(foundWindow);
    seconds(.5);
    picture("treasure_found");
    tap(closeFoundButton);
    EXPECT_EQ(BaozangGan::tokens(), 50);
    EXPECT_EQ(myself().ChoujiangJifen, 100);
    EXPECT_TRUE(BaozangGan::isCangBoo());

    // Two quick draws are shown together.
    for (int draw = 0; draw < 2; ++draw) {
        tap(drawOnceButton);
        seconds(.3);
    }
    waitFor(foundWindow);
    EXPECT_EQ(slotsIn(the(foundItems)), 2);
    tap(closeFoundButton);

    tap(exchangeTab);
    seconds(1);
    picture("treasure_exchange");
    tap(recordsTab);
    seconds(1);
    picture("treasure_records");

    tap(warehouseTab);
    seconds(1);
    picture("treasure_warehouse");
    tap(takeAllButton);
    until("the warehouse is empty", [] { return !BaozangGan::isCangBoo(); });

    // Each draw has also brought points. They are enough to turn the wheel of the secret treasure once.
    tap(secretTreasureTab);
    seconds(1);
    picture("treasure_secret");
    tap(turnSecretWheelButton);
    until("the wheel has stopped", [] { return MibaoMangeMain::mibao()->awarAll.size() == 1; });
    seconds(2);
    picture("treasure_won");
    EXPECT_EQ(MibaoMangeMain::cnums(), 0);
    passDays(7);
    EXPECT_EQ(the<UIButton>(firstPointsButton).label(), "前往") << "in the next week the player can get points again";
}

TEST_F(TreasureHunt, AScriptCanDrawWithoutTheWindowOfTheTreasureHunt) {
    enterGrown(30).get<demo::Bag>().give(BaozangGan::token);
    seconds(1);
    SendEvent(Events::s_choujiang, 1);  // draws once
    waitFor(foundWindow);
    EXPECT_EQ(myself().ChoujiangJifen, 10);
}

TEST_F(TreasureHunt, AKeyThatThePlayerIsSellingIsntReplacedByABoughtOne) {
    demo::Bag& bag = enterGrown(30).get<demo::Bag>();
    bag.give(BaozangGan::token);
    bag.give(ingot, 1000);
    seconds(1);
    open(auctionWindow, 1);
    open(treasureWindow);
    waitFor(treasurePage);

    // The player offers his only key for sale, and draws before the server has answered.
    server->line.delay = 2000;  // milliseconds until answers arrive
    auto token = session<ItemDataManager>().getVoByCid(BaozangGan::token);
    SendEvent(Events::s_sellPro, *token, token->cid, 100, 1);  // offers the item for sale
    tap(drawOnceButton);
    server->line.delay = 0;
    seconds(5);
    EXPECT_EQ(bag.count(ingot), 1000) << "the client hasn't bought another key for the draw";
}

TEST_F(TreasureHunt, ThePlayerIsAskedBeforeMissingKeysAreBought) {
    constexpr int32_t priceOfKey = 20;
    demo::Bag& bag = enterGrown(30).get<demo::Bag>();
    bag.give(BaozangGan::token, 44);  // 45 keys pay for fifty draws
    bag.give(ingot, 1000);
    seconds(1);
    open(treasureWindow);
    tap(buyMissingKeysBox);
    tap(drawFiftyTimesButton);
    EXPECT_TRUE(isToldOf("20元宝补足1个寻宝令"));  // "buy 1 missing key for 20 ingots?"

    // The player agrees, and ticks that he needn't be asked again.
    tap(dontAskAgainBox);
    tap(yesButton);
    waitFor(foundWindow);
    EXPECT_EQ(bag.count(ingot), 1000 - priceOfKey);
    tap(closeFoundButton);
    tap(drawOnceButton);
    waitFor(foundWindow);
    EXPECT_EQ(bag.count(ingot), 1000 - 2 * priceOfKey) << "the player isn't asked again about the same price";
    tap(closeFoundButton);
    tap(drawFiftyTimesButton);
    EXPECT_TRUE(isToldOf("900元宝补足45个寻宝令")) << "the player is asked about a higher price";
}

TEST_F(TreasureHunt, ThePlayerIsAskedBeforeHeExchangesAnItemThatHeCantWear) {
    constexpr int32_t mapPiece = 210200115;
    demo::Bag& bag = enterGrown(60).get<demo::Bag>();
    bag.give(BaozangGan::token, 45);
    bag.give(mapPiece);
    seconds(1);
    open(treasureWindow);
    tap(drawFiftyTimesButton);
    waitFor(foundWindow);
    tap(closeFoundButton);

    // The player turns the wheel of the secret treasure, and claims the rewards for his points.
    auto& connection = ConnectionManager::getConnection();
    for (int turn = 0; turn < 5; ++turn) {
        connection.Send(Events::send_mibaoaward_info);  // turns the wheel
        seconds(.2);
    }
    for (int32_t reward : {50, 150, 300}) {
        connection.Send(Events::send_mibaoxunaward_info, reward);  // claims a reward
        seconds(.2);
    }
    tap(exchangeTab);
    seconds(1);
    tap(secondExchangeGroup);
    seconds(.5);
    tap(exchangeSecondItemButton);
    seconds(1);
    EXPECT_TRUE(isToldOf("你穿不了"));  // "you can't wear it"
    EXPECT_EQ(bag.count(mapPiece), 1);
    confirm();
    until("the item is exchanged", [&] { return !count(mapPiece); });
}

// The player follows a treasure map to a cave.
struct TreasureMaps : Play {
    static constexpr auto useAction = "使用";  // labels of buttons in the tip of an item
    static constexpr auto guide = "cangbaotu_zhinan", placeLabel = "cangbaotu_zhinan/lab_10",
                          digButton = "cangbaotu_zhinan/btn_wabao", foldGuideButton = "cangbaotu_zhinan/but_guanbi",
                          foldedGuide = "yccangbaotu", unfoldGuideButton = "yccangbaotu/yccangbaotu",
                          cavePanel = "renwuyindao_cangbaotu", leaveCaveButton = "renwuyindao_cangbaotu/but_tuichu",
                          priceQuestion = "kaiqiqueren", payButton = "kaiqiqueren/btn_queren",
                          chestWindow = "cangbaotu_jiesuan", closeChestButton = "cangbaotu_jiesuan/but_lqjl";
};

TEST_F(TreasureMaps, ATreasureMapLeadsToACaveWithChests) {
    constexpr int32_t map = 210200212;
    constexpr Cell chests[] = {{39, 21}, {46, 19}, {42, 17}};
    demo::Role& role = enterGrown(40);
    auto& bag = role.get<demo::Bag>();
    bag.give(map);
    bag.give(coin, 5000);
    role.get<demo::Tasks>().take(TaskDataManager::Task_CangBaotu);
    seconds(1);
    open(bagWindow);
    EXPECT_TRUE(ItemUses::useTreasureMap());
    seconds(1);
    EXPECT_FALSE(isShown(guide)) << "the map belongs to another scene";
    UIopenManager::closeDialog(bagWindow);

    // In the right scene the map opens a guide, which can be folded.
    role.get<demo::Player>().travel(MAP_LONGCHENG, {29, 30});
    waitForScene(MAP_LONGCHENG);
    seconds(1);
    open(bagWindow);
    tap(std::string(bagWindow) + "/" + std::to_string(map));
    choose(useAction);
    waitFor(guide, 3);
    seconds(.5);
    picture("treasuremap");
    std::string place = text(placeLabel);
    tap(foldGuideButton);
    waitFor(foldedGuide, 3);
    seconds(.5);
    picture("treasuremap_folded");
    tap(unfoldGuideButton);
    waitFor(guide, 3);
    EXPECT_EQ(text(placeLabel), place);
    tap(showButtonsButton);
    waitFor(foldedGuide, 3);  // the buttons beside the small map need the space
    tap(unfoldGuideButton);
    waitFor(guide, 3);
    EXPECT_TRUE(isShown(showButtonsButton));

    // The guide leads the player to the treasure. The server refuses his first attempt to dig.
    tap(digButton);
    seconds(1);
    picture("treasuremap_way");
    until(
        "the player is at the place of the treasure", [] { return session<CangbaotuControl>().isThere(); }, 60);
    seconds(1);
    picture("treasuremap_there");
    server->refused[digForTreasure] = -1;
    tap(digButton);
    seconds(1);
    server->refused.clear();
    tap(digButton);  // the player can try it again
    waitForScene(MAP_CANGBAOTU);
    seconds(1);
    EXPECT_EQ(bag.count(map), 0);
    EXPECT_EQ(role.get<demo::Tasks>().ofType(TaskTrackItemVO::T_loop)->state, TaskTrackItemVO::DELIVER);
    picture("treasuremap_cave");

    // The player opens three chests. Before the third one he leaves the game and comes back, and the first one is still
    // open.
    for (Cell chest : chests) {
        const bool isLast = chest == chests[2];
        if (isLast) {
            stop();
            enterGame();
            waitFor(cavePanel);
            seconds(1);
            picture("treasuremap_again");
            constexpr int64_t firstChest = 800502201;
            auto* lid = dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, firstChest}));
            EXPECT_TRUE(lid && lid->isDied());
        }
        tapMap(chest);
        if (isLast) {  // this chest costs coins
            waitFor(priceQuestion);
            seconds(.5);
            picture("treasuremap_price");
            tap(payButton);
        }
        waitFor(chestWindow, 20);
        seconds(.5);
        picture("treasuremap_chest");
        tap(closeChestButton);
    }
    EXPECT_EQ(bag.count(coin) % 1000, 0);
    seconds(1);
    picture("treasuremap_open");
    tap(leaveCaveButton);
    waitForScene(MAP_LONGCHENG);
}

}  // namespace

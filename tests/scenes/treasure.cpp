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

struct TreasureHunt : Play {
    static int slotsIn(const Node3D& part) {
        if (dynamic_cast<const Basebox*>(&part)) return 1;
        int count = 0;
        for (const auto& child : part.children()) count += slotsIn(*child);
        return count;
    }
};

TEST_F(TreasureHunt, DrawsFillTheWarehouseAndTheirPointsBuy) {
    demo::Role& role = enterGrown(30);
    role.get<demo::Bag>().give(BaozangGan::token, 60);
    seconds(1);
    open("baozang");
    waitFor("baozhang");
    picture("treasure");
    role.send(Events::s_tabaojifen, TreasureCounts{3, 0});
    seconds(.5);
    EXPECT_FALSE(isShown("baozang_wabao/mf")) << "without a privilege it costs a token";

    tap("baozang_wabao/btn_yici1");
    waitFor("baozang_wabaojl");
    seconds(.5);
    picture("treasure_found");
    tap("baozang_wabaojl/btn_lq");
    EXPECT_EQ(BaozangGan::tokens(), 50);
    EXPECT_EQ(myself().ChoujiangJifen, 100);
    EXPECT_TRUE(BaozangGan::isCangBoo());

    for (int draw = 0; draw < 2; ++draw) {
        tap("baozang_wabao/btn_yici");
        seconds(.3);
    }  // before he has seen the first
    waitFor("baozang_wabaojl");
    EXPECT_EQ(slotsIn(the("baozang_wabaojl/list_dbjiangli")), 2);
    tap("baozang_wabaojl/btn_lq");

    tap("baozhang/btn_duihuan");
    seconds(1);
    picture("treasure_exchange");
    tap("baozhang/btn_3");
    seconds(1);
    picture("treasure_records");

    tap("baozhang/btn_bwck");
    seconds(1);
    picture("treasure_warehouse");
    tap("baozang_cangku/but_kuaijie");
    until("the warehouse is empty", [] { return !BaozangGan::isCangBoo(); });

    tap("baozhang/btn_mibao");
    seconds(1);
    picture("treasure_secret");
    tap("baozhang_mibao/btn_cj");
    until("the wheel has stopped", [] { return MibaoMangeMain::mibao()->awarAll.size() == 1; });
    seconds(2);
    picture("treasure_won");
    EXPECT_EQ(MibaoMangeMain::cnums(), 0);
    passDays(7);  // he keeps his points, and hunts for new ones
    EXPECT_EQ(the<UIButton>("baozhang_mibao/list_xunbao/content/item0/duihuan").label(), "前往");
}

TEST_F(TreasureHunt, APackageMayDrawWithoutTheGamesChest) {
    enterGrown(30).get<demo::Bag>().give(BaozangGan::token);
    seconds(1);
    SendEvent(Events::s_choujiang, 1);
    waitFor("baozang_wabaojl");
    EXPECT_EQ(myself().ChoujiangJifen, 10);
}

TEST_F(TreasureHunt, WhatHeHasJustSoldIsntBoughtAnew) {
    demo::Bag& bag = enterGrown(30).get<demo::Bag>();
    bag.give(BaozangGan::token);
    bag.give(1, 1000);
    seconds(1);
    open("paimaihang", 1);
    open("baozang");
    waitFor("baozhang");
    server->line.delay = 2000;
    auto token = session<ItemDataManager>().getVoByCid(BaozangGan::token);
    SendEvent(Events::s_sellPro, *token, token->cid, 100, 1);
    tap("baozang_wabao/btn_yici");
    server->line.delay = 0;
    seconds(5);
    EXPECT_EQ(bag.count(1), 1000);
}

TEST_F(TreasureHunt, WhoFillsUpWhatIsMissingAgreesToItsPrice) {
    demo::Bag& bag = enterGrown(30).get<demo::Bag>();
    bag.give(BaozangGan::token, 44);
    bag.give(1, 1000);
    seconds(1);
    open("baozang");
    tap("baozang_wabao/zidongzhaohuan");
    tap("baozang_wabao/btn_shici");
    EXPECT_TRUE(isToldOf("20元宝补足1个寻宝令"));
    tap("xinxitishi/denglu");
    tap("xinxitishi/but_1");
    waitFor("baozang_wabaojl");
    EXPECT_EQ(bag.count(1), 980);
    tap("baozang_wabaojl/btn_lq");
    tap("baozang_wabao/btn_yici");
    waitFor("baozang_wabaojl");
    EXPECT_EQ(bag.count(1), 960) << "as dear as the one that he has ticked";
    tap("baozang_wabaojl/btn_lq");
    tap("baozang_wabao/btn_shici");
    EXPECT_TRUE(isToldOf("900元宝补足45个寻宝令"));
}

TEST_F(TreasureHunt, NobodyExchangesUnreadForWhatHeCantUse) {
    constexpr int32_t piece = 210200115;
    demo::Bag& bag = enterGrown(60).get<demo::Bag>();
    bag.give(BaozangGan::token, 45);
    bag.give(piece);
    seconds(1);
    open("baozang");
    tap("baozang_wabao/btn_shici");
    waitFor("baozang_wabaojl");
    tap("baozang_wabaojl/btn_lq");
    auto& connection = ConnectionManager::getConnection();
    for (int turn = 0; turn < 5; ++turn) {
        connection.Send(Events::send_mibaoaward_info);
        seconds(.2);
    }
    for (int32_t reward : {50, 150, 300}) {
        connection.Send(Events::send_mibaoxunaward_info, reward);
        seconds(.2);
    }
    tap("baozhang/btn_duihuan");
    seconds(1);
    tap("baozang_duihuan/list/item1");
    seconds(.5);
    tap("baozang_duihuan/list1/item1/btn_exchange");
    seconds(1);
    EXPECT_TRUE(isToldOf("你穿不了"));
    EXPECT_EQ(bag.count(piece), 1);
    confirm();
    until("he means it", [&] { return !count(piece); });
}

struct TreasureMaps : Play {};

TEST_F(TreasureMaps, LeadToACaveFullOfChests) {
    constexpr int32_t map = 210200212, coins = 4;
    constexpr Cell chests[] = {{39, 21}, {46, 19}, {42, 17}};
    demo::Role& role = enterGrown(40);
    auto& bag = role.get<demo::Bag>();
    bag.give(map);
    bag.give(coins, 5000);
    role.get<demo::Tasks>().take(TaskDataManager::Task_CangBaotu);
    seconds(1);
    open("beibao");
    EXPECT_TRUE(ItemUses::useTreasureMap());
    seconds(1);
    EXPECT_FALSE(isShown("cangbaotu_zhinan")) << "it can't be read here";
    UIopenManager::closeDialog("beibao");

    role.get<demo::Player>().travel(MAP_LONGCHENG, {29, 30});
    waitForScene(MAP_LONGCHENG);
    seconds(1);
    open("beibao");
    tap("beibao/" + std::to_string(map));
    choose("使用");
    waitFor("cangbaotu_zhinan", 3);
    seconds(.5);
    picture("treasuremap");
    std::string place = text("cangbaotu_zhinan/lab_10");
    tap("cangbaotu_zhinan/but_guanbi");
    waitFor("yccangbaotu", 3);
    seconds(.5);
    picture("treasuremap_folded");
    tap("yccangbaotu/yccangbaotu");
    waitFor("cangbaotu_zhinan", 3);
    EXPECT_EQ(text("cangbaotu_zhinan/lab_10"), place);
    tap("xiaoditu/but_dakai");
    waitFor("yccangbaotu", 3);  // all activities need its room
    tap("yccangbaotu/yccangbaotu");
    waitFor("cangbaotu_zhinan", 3);
    EXPECT_TRUE(isShown("xiaoditu/but_dakai"));

    tap("cangbaotu_zhinan/btn_wabao");
    seconds(1);
    picture("treasuremap_way");
    until(
        "he is there", [] { return session<CangbaotuControl>().isThere(); }, 60);
    seconds(1);
    picture("treasuremap_there");
    server->refused[digForTreasure] = -1;
    tap("cangbaotu_zhinan/btn_wabao");
    seconds(1);
    server->refused.clear();
    tap("cangbaotu_zhinan/btn_wabao");  // he may dig once more
    waitForScene(MAP_CANGBAOTU);
    seconds(1);
    EXPECT_EQ(bag.count(map), 0);
    EXPECT_EQ(role.get<demo::Tasks>().ofType(TaskTrackItemVO::T_loop)->state, TaskTrackItemVO::DELIVER);
    picture("treasuremap_cave");

    for (Cell chest : chests) {
        if (chest == chests[2]) {
            stop();
            enterGame();
            waitFor("renwuyindao_cangbaotu");
            seconds(1);
            picture("treasuremap_again");
            constexpr int64_t first = 800502201;
            auto* lid = dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, first}));
            EXPECT_TRUE(lid && lid->isDied()) << "it stays open";
        }
        tapMap(chest);
        if (chest == chests[2]) {  // from now on they cost something
            waitFor("kaiqiqueren");
            seconds(.5);
            picture("treasuremap_price");
            tap("kaiqiqueren/btn_queren");
        }
        waitFor("cangbaotu_jiesuan", 20);
        seconds(.5);
        picture("treasuremap_chest");
        tap("cangbaotu_jiesuan/but_lqjl");
    }
    EXPECT_EQ(bag.count(coins) % 1000, 0);
    seconds(1);
    picture("treasuremap_open");
    tap("renwuyindao_cangbaotu/but_tuichu");
    waitForScene(MAP_LONGCHENG);
}

}  // namespace

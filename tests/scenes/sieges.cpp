#include "Bag.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/KuaFuDataControl.h"
#include "features/crossserver/battles/messages.h"
#include "features/crossserver/season/messages.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/social/team/events.h"
#include "Fighter.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Scenes.h"
#include "log.h"
#include "Meeting.h"
#include "net/ConnectionManager.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "Team.h"
#include "velm/DialogManager.h"
#include "world/map/MapUtil.h"
#include "world/replication/messages.h"

namespace {

struct ZombieSiege : Play {
    demo::Role* role = nullptr;
    demo::Player& player() { return role->get<demo::Player>(); }

    void enter() {
        role = &enterGrown(30);
        open("sangshi");
        waitFor("kuafurongyao_sangshi");
        picture("siege_page");
        tap("kuafurongyao_sangshi/btn_qianwang");
        waitFor("kuafu_3v3_pipei2");
        waitForScene(Map_SangShi);
    }
};

TEST_F(ZombieSiege, WhoLastsThroughAllWavesIsTheFirst) {
    enter();
    seconds(2);
    picture("siege_begins");
    seconds(8);
    picture("siege_wave");
    for (int left = 120; left && !isShown("sangshi_tishi"); --left) {
        killAll(*role);
        seconds(1);
    }
    waitFor("sangshi_tishi");
    picture("siege_won");
    EXPECT_EQ(text("sangshi_tishi/lab_name"), "荣获第一");
    EXPECT_EQ(role->get<demo::Bag>().count(210200142), 3);
    tap("sangshi_tishi/but_jx");
    waitForScene(MAP_VILLAGE);
    open("sangshi");
    EXPECT_EQ(text("kuafurongyao_sangshi/lab_num"), "剩余奖励次数 2");
    tap("kuafurongyao_sangshi/btn_pipei");
    waitFor("sangshi_pipei_list");
    picture("siege_ranking");
}

TEST_F(ZombieSiege, WhoWishesItNoLongerWaitsForADuel) {
    role = &enterGrown(30);
    auto waitsFor = [](int32_t id) { return session<KuaFuDataControl>().battle(id).state; };
    for (auto [one, other] : {std::pair{Map_1v1, Map_SangShi}, {Map_SangShi, Map_1v1}}) {
        SendEvent(Events::MobileKuaFuMate, one, 1);
        until("he waits", [&] { return waitsFor(one); });
        SendEvent(Events::MobileKuaFuMate, other, 1);
        until("he waits for the other one alone", [&] { return waitsFor(other) && !waitsFor(one); });
        SendEvent(Events::MobileKuaFuMate, other, 0);
        until("he waits no more", [&] { return !waitsFor(other); });
    }
    seconds(12);
    EXPECT_FALSE(isShown("kuafu_3v3_pipei2"));
}

// Also when nobody sees the page meanwhile.
TEST_F(ZombieSiege, ThePageTellsHowLongHeHasWaitedThisTime) {
    role = &enterGrown(30);
    auto wish = [this](int32_t waits) {
        SendEvent(Events::MobileKuaFuMate, Map_SangShi, waits);
        until("the server agrees", [&] { return session<KuaFuDataControl>().battle(Map_SangShi).state == waits; });
    };
    open("sangshi");
    wish(1);
    seconds(5);
    DialogManager::current().closeAll();
    wish(0);
    wish(1);
    open("sangshi");
    EXPECT_LT(text("kuafurongyao_sangshi/lab_pipei"), "匹配时间 00:00:04");
}

TEST_F(ZombieSiege, ItGoesOnAfterALostLine) {
    enter();
    auto points = [&] { return text("renwuyindao_sangshi/qian"); };
    seconds(8);
    killAll(*role);
    until("he has points", [&] { return points() == "积分 36"; });
    std::string left = text("renwuyindao_sangshi/time");
    expectLog("连接错误");
    role->gate->drop();
    until("he is away", [&] { return !player().scene; });
    until("he is back", [&] { return player().scene != nullptr; });
    waitForScene(Map_SangShi);
    until("they are still his", [&] { return points() == "积分 36"; });
    EXPECT_LT(text("renwuyindao_sangshi/time"), left);
    until("there are more of them", [&] {
        killAll(*role);
        return points() == "积分 96";
    });
    auto& items = session<ItemDataManager>();
    EXPECT_TRUE(items.userItemNum() && !items.getBodyitem().empty()) << "what he has here isn't what he has at home";
}

TEST_F(ZombieSiege, WhoIsCalledAgainIsInTime) {
    role = &enterGrown(30);
    expectLog("连接错误");
    server->held = {matchFound};
    ConnectionManager::getConnection().Send(joinBattleground, int32_t{Map_SangShi}, 1);
    seconds(12);
    server->held.clear();
    role->gate->drop();
    waitForScene(Map_SangShi);
    until("the first ones come for him", [&] {
        killAll(*role);
        return text("renwuyindao_sangshi/qian") == "积分 36";
    });
}

TEST_F(ZombieSiege, WhoStaysAwayIsntTheFirst) {
    constexpr int32_t badge = 210200142;
    enter();
    seconds(8);
    stop();
    for (int left = 60; left; --left) {
        server->advance(1000);
        server->step();
    }
    EXPECT_EQ(role->record.sceneId, MAP_VILLAGE);
    EXPECT_EQ(role->get<demo::Bag>().count(badge), 1);
}

// He has other things there, in the same places of the bag.
TEST_F(ZombieSiege, NothingOfHomeIsSoldOrTakenApartThere) {
    role = &enterGrown(30);
    open("beibao", 5);
    UIopenManager::Open({.type = "paimaihang", .index = 1, .action = MenuParams::OPEN, ._isCloseOther = false});
    ASSERT_TRUE(isShown("beibaodi/page/fenjie") && isShown("paimaihang"));
    ConnectionManager::getConnection().Send(joinBattleground, int32_t{Map_SangShi}, 1);
    waitForScene(Map_SangShi);
    seconds(1);
    EXPECT_FALSE(isShown("paimaihang"));
    EXPECT_TRUE(isShown("beibaodi") && !isShown("beibaodi/page/fenjie"));
}

TEST_F(ZombieSiege, HisTapsMeanWhatLiesInTheBagThere) {
    constexpr int32_t potion = 210200001;
    role = &enterGrown(30);
    ConnectionManager::getConnection().Send(joinBattleground, int32_t{Map_SangShi}, 1);
    waitForScene(Map_SangShi);
    seconds(1);
    auto piles = [] { return session<ItemDataManager>().getItemArrByItemCid(potion); };
    ASSERT_EQ(piles().size(), 1u);
    SendEvent(Events::s_chaifen, SlotCount{*piles()[0], 2});
    until("there are two piles", [&] { return piles().size() == 2; });
    weaken(100);
    int64_t before = heldOf(potion);
    SendEvent(Events::usebagall, std::vector{piles()[0]->id, 1, piles()[1]->id, 1});
    until("one of each is drunk", [&] { return heldOf(potion) == before - 2; });
}

// What he asks for there is answered when he has gone.
TEST_F(ZombieSiege, WhoIsLedAwayAtOnceKeepsHisBag) {
    constexpr int32_t potion = 210200001, late = 500;
    role = &enterGrown(30);
    server->line.delay = late;
    int64_t has = heldOf(potion), least = has;
    for (int32_t scene : {Map_SangShi, MAP_VILLAGE, Map_SangShi, MAP_VILLAGE}) {
        player().travel(scene, Cell{});
        until("he is on his way", [&] {
            least = std::min(least, heldOf(potion));
            return MapUtil::here() == scene;
        });
    }
    for (int left = 180; left; --left) {
        frames();
        least = std::min(least, heldOf(potion));
    }
    EXPECT_EQ(least, has);
}

// There the bag and the worn equipment have other numbers than elsewhere, and nothing else has.
TEST_F(ZombieSiege, WhoEntersTheGameThereSeesHisStones) {
    constexpr int32_t stone = 301000001;
    enter();
    role->get<demo::Bag>().wearNew(stone, SequenceUtil::hunshi + 1);
    enterGame();
    ASSERT_EQ(MapUtil::here(), Map_SangShi);
    until("they are listed", [] { return !session<ItemDataManager>().getContainer(SequenceUtil::hunshi).empty(); });
    EXPECT_EQ(session<ItemDataManager>().getContainer(SequenceUtil::hunshi)[0]->cid, stone);
}

TEST_F(ZombieSiege, WhoFallsIsBroughtBackAlive) {
    enter();
    seconds(1);
    while (player().hp > 0) demo::hurt(player(), player().maxhp * 9, demo::Hurt::Plain, player());
    waitFor("sangshi_tishi");
    seconds(.5);
    picture("siege_lost");
    waitForScene(MAP_VILLAGE);
    seconds(1);
    EXPECT_GT(player().hp, 0);
}

struct SiegeOfTeam : Meeting {};

TEST_F(SiegeOfTeam, ItsLeaderBringsItAndTheyMayGoOnAtOnce) {
    meet();
    second->hear({joinBattleground, Events::MobileKuaFuIntoBattleground, matchFound});
    expectLog("没有被处理");  // what his team and the siege tell him
    ConnectionManager::getConnection().Send(Events::creat_team_data, 0, 0);
    until("he has a team", [&] { return demo::Team::of(role()) != nullptr; });
    second->gate->Send(Events::s_shenq_team, myself().id);
    confirm();
    until("the other one is in it", [&] { return demo::Team::of(role())->members.size() == 2; });
    SendEvent(Events::MobileKuaFuMate, Map_SangShi, 1);
    until("both are called", [&] { return second->came.count(matchFound); });
    ask(Events::MobileKuaFuIntoBattleground, Map_SangShi);
    ask(beReady);
    waitForScene(Map_SangShi);
    until("they meet there", [&] { return seen(); });
    auto& player = role().get<demo::Player>();
    int64_t before = player.hp;
    demo::hurt(player, 1, demo::Hurt::Plain, server->accounts.findRole(id)->get<demo::Player>());
    EXPECT_EQ(player.hp, before) << "his friend's fire has hurt him";
    while (player.hp > 0) demo::hurt(player, player.maxhp * 9, demo::Hurt::Plain, player);
    waitFor("kuafu_3v3_chenggong");
    seconds(.5);
    picture("siege_team");
    EXPECT_FALSE(myself().teamId) << "abroad nobody is in a team";
    tap("kuafu_3v3_chenggong/putong_02");
    waitForScene(MAP_VILLAGE);
    until("he has it back", [] { return myself().teamId; });
    waitFor("kuafu_3V3_pipei");
    seconds(.5);
    picture("siege_again");
}

}  // namespace

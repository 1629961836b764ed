#include "Bag.h"
#include "features/chat/events.h"
#include "features/guild/city/LongChengControl.h"
#include "gamedata/Battlefield.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "Play.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/session.h"
#include "Tasks.h"
#include "velm/Button.h"

namespace {

// The dragon city, in which each player belongs to one of eight sides. The strongest side rules the city.
struct GuildCity : Play {
    // Windows, and paths of components in them, as tap() and text() expect them
    static constexpr auto cityKey = "longcheng";
    static constexpr auto cityWindow = "rongyaolongcheng";
    static constexpr auto shopWindow = "longchengbaoge";
    static constexpr auto buyFirstOfferButton = "longchengbaoge/list_shang/item0/btn_queren";
    static constexpr auto firstPriceLabel = "longchengbaoge/list_shang/item0/number_1";
    static constexpr auto firstOfferLeftLabel = "longchengbaoge/list_shang/item0/sl_1";
    static constexpr auto closeRulesButton = "longchengguize/but_fh";
    static constexpr auto guardTaskButton = "longchenghuwei/btn_chonghzi1";
    static constexpr auto chatWindow = "mobileChat";
    static constexpr auto sendButton = "mobileChat/but_6";
    static constexpr auto closeChatButton = "mobileChat/but_guanbi";
    static constexpr auto sideChatTab = "mobileChat/but_zhenying";
    static constexpr auto allChatTab = "mobileChat/but_zonghe";
    static constexpr auto chatInput = "mobileChat/lab_input";
    static constexpr auto managerWindow = "npc_longcheng1";
    static constexpr auto rightsButton = "npc_longcheng1/but_quanxian";
    static constexpr auto closeManagerButton = "npc_longcheng1/close";
    static constexpr auto firstTask = "npc_longcheng2/shop_listy/item0";
    static constexpr auto publishFirstTaskButton = "npc_longcheng2/shop_listy/item0/btn_shao";
    static constexpr auto accountsWindow = "npc_longcheng5";
    static constexpr auto claimPayButton = "npc_longcheng5/but_lingqu";
    static constexpr auto closeAccountsButton = "npc_longcheng5/close";
    static constexpr auto enemyWallWindow = "npc_longcheng6";
    static constexpr auto takeBrickButton = "npc_longcheng6/but_cq";
    static constexpr auto returnButton = "npc_longcheng6/but_cq1";
    static constexpr auto ownWallWindow = "npc_longcheng7";
    static constexpr auto buildButton = "npc_longcheng7/but_jianshe2";
    static constexpr auto goToCityButton = "rongyaolongcheng/btn_qianwang";
    static constexpr auto rulesButton = "rongyaolongcheng/but_wh";
    static constexpr auto closeCityButton = "rongyaolongcheng/close";
    static constexpr auto lordLabel = "rongyaolongcheng/lab_mingzi";
    static constexpr auto previewWindow = "yugao";
    static constexpr auto closePreviewButton = "yugao/but_guanbi";
    static constexpr auto closeOfflineExpButton = "lixianjingyan/guanbi";

    // The cells of the people whom the player talks to
    static constexpr Cell manager{45, 30}, accountant{47, 32}, shopkeeper{42, 28}, builder{44, 34}, guards{38, 31};

    static LongChengControl& city() { return session<LongChengControl>(); }
    static int32_t cityCoins() { return city().shopObj.longbi; }
    static int32_t publishedTask() { return city().liangcang.fabuid; }
    static int32_t carriedBrickLevel() { return city().zhuanInfo.lvl; }  // 0 if the player carries no brick
    static int32_t builtBricks() { return city().zhuanInfo.num; }

    // Enters the city with the help of its window.
    void enterCity() {
        constexpr int32_t firstDayOfCity = 6;
        setDay(role(), firstDayOfCity);
        until("the button of the city is shown", [] { return Hooks::isHaveOpenBut(cityKey); });
        open(cityKey);
        waitFor(cityWindow);
        picture("city");
        tap(rulesButton);
        seconds(.5);
        picture("city_rules");
        tap(closeRulesButton);
        tap(goToCityButton);
        waitForScene(MAP_LONGCHENG);
        seconds(1);
        picture("city_square");
    }
    void openChatOfSide() {
        UIopenManager::Open({.type = chatWindow, .action = MenuParams::OPEN});
        waitFor(sideChatTab);
        seconds(.5);
        tap(sideChatTab);
    }
};

TEST_F(GuildCity, OutsideTheCityThereIsNoChatForThePlayersSide) {
    demo::Role& role = enterGrown(40);
    enterCity();
    openChatOfSide();
    take(role, MAP_VILLAGE, {20, 20});
    waitForScene(MAP_VILLAGE);
    waitForEnd(sideChatTab);
    EXPECT_TRUE(the<UIButton>(allChatTab).selected());
}

TEST_F(GuildCity, ThePlayerPublishesATaskGetsHisPayAndBuysAnItem) {
    demo::Role& role = enterGrown(40);
    enterCity();
    openChatOfSide();

    // The player writes to his side.
    std::string lastMessage;
    auto listener = make<Owner>();
    listener->addEvent(Events::MobileZhuKongChat, [to = &lastMessage](const ChatObjVO& line) { *to = line.cont; });
    type(chatInput, "守住城门");
    tap(sendButton);
    until("the chat has got the message", [&] { return lastMessage == "守住城门"; });
    seconds(.2);
    picture("city_chat");
    tap(closeChatButton);
    waitForEnd(chatWindow);

    // The player is the lord of the city, and publishes a task for his side.
    tapMap(manager);
    waitFor(managerWindow);
    seconds(.5);
    picture("city_management");
    tap(rightsButton);
    waitFor(firstTask);
    seconds(.5);
    picture("city_rights");
    tap(publishFirstTaskButton);
    until("the task is published", [] { return publishedTask() == 1; });
    EXPECT_FALSE(city().canFaBu());
    EXPECT_GT(city().showTaskTime(), 3500);
    tap(closeManagerButton);

    // The accountant pays the player in the city's coins.
    tapMap(accountant);
    waitFor(accountsWindow);
    seconds(.5);
    picture("city_accounts");
    tap(claimPayButton);
    until("the player has got his pay", [] { return cityCoins() == 100; });
    EXPECT_EQ(city().shopObj.money, 0);
    tap(closeAccountsButton);

    // The player spends the coins in the shop.
    constexpr int32_t boughtItem = 210200003;
    tapMap(shopkeeper);
    waitFor(shopWindow);
    seconds(.5);
    picture("city_shop");
    tap(buyFirstOfferButton);
    waitFor(buyWindow);
    seconds(.5);
    picture("city_buying");
    tap(buyButton);
    waitFor(messageWindow);
    tap(yesButton);
    until("the player has paid for the item", [] { return cityCoins() == 80; });
    EXPECT_EQ(role.get<demo::Bag>().count(boughtItem), 10);
    EXPECT_EQ(text(firstOfferLeftLabel), "9/10");
}

TEST_F(GuildCity, ABrickFromAnEnemysWallIsBuiltIntoThePlayersOwnWall) {
    enterGrown(40);
    enterCity();
    tapMap(builder);
    waitFor(ownWallWindow);
    seconds(.5);
    picture("city_own_wall");
    tap(buildButton);
    waitFor(enemyWallWindow, 60);
    seconds(.5);
    picture("city_other_wall");
    tap(takeBrickButton);
    until("the player carries a brick", [] { return carriedBrickLevel() > 0; });
    seconds(.5);
    picture("city_brick");
    tap(returnButton);
    seconds(2);
    picture("city_way_home");
    waitFor(ownWallWindow, 60);
    tap(buildButton);
    until("the brick is part of the wall", [] { return builtBricks() == 1; });
    EXPECT_EQ(carriedBrickLevel(), 0);
    EXPECT_GT(cityCoins(), 0);
}

// The battle for the pillar opens on Sunday at 20:00 and begins half a minute later. The lord of the city pays less in
// its shop.
TEST_F(GuildCity, TheSideThatHoldsThePillarRulesTheCity) {
    constexpr int64_t opening = 1800187200000, minute = 60'000;
    demo::Role& grown = enterGrown(40);
    int64_t id = grown.record.id;
    stop();
    server->advance(opening - 10 * minute - server->now());
    enterGame();
    waitFor(previewWindow);
    tap(closePreviewButton);
    waitFor(offlineExpWindow);  // the player was away for days
    seconds(1);
    tap(closeOfflineExpButton);  // this claims the experience as well
    waitForEnd(offlineExpWindow);
    auto role = server->accounts.findRole(id);

    // The player enters the scene of the battle with a link of his task list, and waits there until it begins.
    Prompts::exeStr("(36000,800502120,0,0)");
    waitForScene(Map_LCZC);
    server->advance(opening - server->now());
    seconds(1);
    server->advance(30'000);
    seconds(1.5);
    picture("city_battle");

    // The pillar can be taken when its guard is dead.
    constexpr Cell pillar{26, 30};
    tapMap(pillar);
    until("the player is told to kill the guard first", [] { return isToldOf("先击败它"); });
    killAll(*role);
    until("the guard is dead", [] { return session<Battlefield>().phase.boosdied; });
    tapMap(pillar);
    until("the pillar belongs to the player's side",
          [] { return session<Battlefield>().phase.zhanling == myself().getLongChengIndex(); });
    seconds(.5);
    picture("city_pillar");

    // The player is the lord of the city now.
    role->get<demo::Player>().travel(MAP_LONGCHENG, {42, 32});
    waitForScene(MAP_LONGCHENG);
    open(cityKey);
    waitFor(cityWindow);
    EXPECT_EQ(text(lordLabel), myself().nickname);
    EXPECT_TRUE(city().IsMyZhenYing());
    picture("city_master");
    tap(closeCityButton);
    tapMap(shopkeeper);
    waitFor(shopWindow);
    seconds(.5);
    picture("city_discount");
    EXPECT_EQ(text(firstPriceLabel), "16");
}

TEST_F(GuildCity, TheGuardsOfTheCityOfferADailyTask) {
    constexpr int32_t thieves = 500000301;
    demo::Role& role = enterGrown(40);
    enterCity();
    tapMap(guards);
    waitFor(guardTaskButton);
    seconds(.5);
    picture("city_guards");
    tap(guardTaskButton);
    until("the player has the task", [&] { return the<Button>(guardTaskButton).label() == "继续任务"; });
    role.get<demo::Tasks>().finish(thieves);  // as if the player had done the task
    until("the task is done", [&] { return the<Button>(guardTaskButton).label() == "领取奖励"; });
    seconds(.5);
    picture("city_guards_done");
    tap(guardTaskButton);
    until("the player has his reward, and the next task is offered",
          [&] { return the<Button>(guardTaskButton).label() == "接受任务"; });
    EXPECT_EQ(cityCoins(), 15);
}

}  // namespace

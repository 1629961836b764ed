#include "features/draws/talismans/messages.h"
#include "features/social/team/messages.h"
#include "features/tasks/exchange/messages.h"
#include "features/tasks/tracker/events.h"
#include "features/tooltips/messages.h"
#include "Fights.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/events.h"
#include "log.h"
#include "OnOrder.h"
#include "screens/hooks.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "Tasks.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/Offering.h"
#include "velm/StageObj.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

namespace {

// When the player has finished a task or does nothing, the client leads him to the next goal. It mustn't do so while he
// is busy.
struct Staying : Fighting {
    // Components of the windows that the tests use
    static constexpr auto offlineKey = "offline";
    static constexpr auto mailWindow = "youjian";
    static constexpr auto traderWindow = "npc_jialanduihuan";
    static constexpr auto exchangesLeftLabel = "npc_jialanduihuan/lab_kq";
    static constexpr auto firstTraderItem = "npc_jialanduihuan/list1/item0/var_item";
    static constexpr auto exchangeButton = "npc_jialanduihuan_list/btn_exchange";
    static constexpr auto globeButton = "zhukong/qiugai";
    static constexpr auto helpWindow = "yongzhezhilu";
    static constexpr auto luckyPackWindow = "xingyundabao1";
    static constexpr auto talkWindow = "npc_renwu";
    static constexpr auto closeTalkButton = "npc_renwu/close";
    static constexpr auto constellationWindow = "xingchen1";

    static constexpr int32_t firstTask = 100000001, gateTask = 100000128;  // main tasks
    static constexpr int32_t levelTask = 100000037, dailyTask = 301000003, loopTask = 500000201, bountyTask = 200000011;
    static constexpr int32_t villa = 10202, trader = 800500046;

    void travel(int32_t scene) {
        take(*role, scene, {28, 38});
        waitForScene(scene);
        seconds(1);
    }
    // The player takes and finishes these tasks. The client would like to lead him to the reward of each.
    void finish(std::initializer_list<int32_t> tasksToFinish) {
        auto& tasks = role->get<demo::Tasks>();
        startAutoFight();
        for (int32_t task : tasksToFinish) {
            tasks.giveUp(task);
            tasks.take(task);
        }
        seconds(.2);
        for (int32_t task : tasksToFinish) tasks.finish(task);
        seconds(.2);
        stopAutoFight();
    }
};

TEST_F(Staying, FinishedTasksDontLeadThePlayerOutOfDungeonsAndHallsWithBosses) {
    constexpr int32_t darkHall = 14202, homeOfBosses = 14212, temple = 10902, island = 13510;
    grow();
    role->get<demo::Tasks>().giveUp(firstTask);

    // In a dungeon, at the seal, in the tower and in a team's dungeon
    for (const Bout& place : {fights[0], fights[2], fights[3], fights[6]}) {
        SCOPED_TRACE(place.what);
        enter(place);
        finish({levelTask, dailyTask, loopTask, bountyTask});
        seconds(5);
        EXPECT_TRUE(isIn(place));
        EXPECT_FALSE(isShown(messageWindow)) << "the player isn't asked whether he leaves";
        travel(MAP_CAMP);
        DialogManager::current().closeAll();
    }

    // In halls with bosses. When the player has left a hall, the client may lead him to the rewards.
    for (int32_t hall : {darkHall, homeOfBosses, temple, island}) {
        travel(hall);
        finish({levelTask, dailyTask, loopTask, bountyTask});
        seconds(30);  // also if the player does nothing for a while
        EXPECT_EQ(role->record.sceneId, hall);
        EXPECT_FALSE(isShown(messageWindow)) << hall;
        travel(MAP_CAMP);
        until("the client leads the player to a reward", [] { return isOnHisWay(); });
        DialogManager::current().closeAll();
    }
}

TEST_F(Staying, APlayerWhoseTaskEndsInAHallIsAskedWhetherHeReturns) {
    constexpr int32_t temple = 12300;
    grow();
    passDays(1);
    role->get<demo::Tasks>().giveUp(firstTask);
    travel(temple);
    role->get<demo::Tasks>().take(gateTask);
    seconds(1);
    role->get<demo::Tasks>().finish(gateTask);
    confirm();
    waitForScene(MAP_STATION);
}

TEST_F(Staying, TheQuestionAboutAFinishedTaskWaitsUntilTheWindowIsClosed) {
    constexpr int32_t valley = 10140;
    grow();
    travel(valley);
    open(mailWindow);
    finish({loopTask});
    seconds(5);
    EXPECT_TRUE(isShown(mailWindow));
    EXPECT_FALSE(isShown(messageWindow));
    press(Key::Escape);
    waitFor(messageWindow);
}

TEST_F(Staying, TheWindowOfATraderOpensWhenThePlayerHasClosedHisMail) {
    grow();
    const Value& row = MapUtil::getScene(villa)["npc"][trader];
    Cell place{row.i("posX"), row.i("posY")};
    take(*role, villa, {place.x, place.y + 6});
    waitForScene(villa);
    seconds(1);

    // The client leads the player to the trader. On the way the player opens his mail.
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = villa, .thingId = trader, .cell = place});
    open(mailWindow);
    seconds(5);
    EXPECT_TRUE(isShown(mailWindow));
    EXPECT_FALSE(isShown(traderWindow));
    press(Key::Escape);
    waitFor(traderWindow);
}

TEST_F(Staying, APlayerWhoTapsButtonsIsntLedOnBeforeHeHasStopped) {
    enterGame();
    Cell start = avatar().pathPosition;
    for (int i = 0; i < 8; ++i) {
        seconds(5);
        if (i % 2) tap(globeButton);
        else press(Key{'X'});
    }
    EXPECT_EQ(avatar().pathPosition, start);
    seconds(30);
    EXPECT_NE(avatar().pathPosition, start);
}

// The client closes windows that it has opened itself, such as an offer, and then leads the player on. It closes no
// window that the player wanted, even if the window opened without a tap, such as the one of a trader at the end of a
// walk.
TEST_F(Staying, OnlyWindowsThatTheClientHasOfferedAreClosedToLeadThePlayerOn) {
    enterGame();
    Cell start = avatar().pathPosition;
    UIopenManager::Open({mailWindow});
    seconds(90);
    EXPECT_TRUE(isShown(mailWindow));
    EXPECT_EQ(avatar().pathPosition, start);
    press(Key::Escape);

    // The client offers the player experience for the time outside the game. `guard` marks the window as an offer.
    {
        Offering guard;
        UIopenManager::Open({offlineKey});
    }
    seconds(40);
    EXPECT_TRUE(isShown(offlineExpWindow)) << "the player has time to read";
    EXPECT_EQ(avatar().pathPosition, start);
    until(
        "the client leads the player on", [&] { return avatar().pathPosition != start; }, 30);
    EXPECT_FALSE(isShown(offlineExpWindow));
}

TEST_F(Staying, APlayerWhoRestsAtACampfireIsntLedOn) {
    enterGame();
    role = server->accounts["test1"].roles[0].get();
    take(*role, MAP_CAMP, {24, 25});
    waitForScene(MAP_CAMP);
    Cell start = avatar().pathPosition;
    seconds(60);
    EXPECT_EQ(avatar().pathPosition, start);
}

TEST_F(Staying, AHelpThatThePlayerHasClosedIsntShownAgain) {
    // The player has the task to go through a gate, which opens only tomorrow.
    enterGrown(62);
    role = server->accounts["test1"].roles[0].get();
    role->get<demo::Tasks>().giveUp(firstTask);
    role->get<demo::Tasks>().take(gateTask);
    until(
        "a window shows what the player can do until then", [&] { return isShown(helpWindow); }, 60);
    press(Key::Escape);
    seconds(60);
    EXPECT_FALSE(isShown(helpWindow));
}

TEST_F(Staying, AWoundedPlayerRecoversBeforeTheClientLeadsHimOn) {
    enterGame();
    Cell start = avatar().pathPosition;
    weaken(myself().maxhp / 2);
    until(
        "the client leads the player on", [&] { return avatar().pathPosition != start; }, 120);
    EXPECT_GT(myself().hp * 10, myself().maxhp * 9);
}

// Small windows with offers lie in the same place as the window in which a character talks to the player.
TEST_F(Staying, AnOfferIsHiddenWhileSomebodyTalksToThePlayer) {
    constexpr int32_t ridge = 10150;
    auto& setLevel = demo::OnOrder::all().at("level");
    enterGame();
    role = server->accounts["test1"].roles[0].get();
    setLevel(*role, {51});
    role->get<demo::Tasks>().giveUp(firstTask);
    take(*role, ridge, {14, 20});
    waitForScene(ridge);
    role->send(luckyPackCame, LuckyPack{4, 1, 1000});  // this offer stays until the player accepts it
    waitFor(luckyPackWindow);
    role->get<demo::Tasks>().take(levelTask);
    setLevel(*role, {52});
    until("somebody talks to the player", [&] { return isShown(talkWindow) || isShown(constellationWindow); });
    ASSERT_TRUE(isShown(talkWindow));
    seconds(.5);
    EXPECT_FALSE(isShown(luckyPackWindow)) << "the offer would cover the text";

    // The window in which the character talks is hidden while the player looks at his mail, and then shown again.
    open(mailWindow);
    EXPECT_FALSE(isShown(talkWindow));
    press(Key::Escape);
    waitFor(talkWindow);

    // The player closes the window in which the character talks. This doesn't hand the task in, and the offer is shown
    // again.
    int handedIn = 0;
    auto listener = make<Owner>();
    listener->addEvent(Events::s_task_complete, [to = &handedIn](int32_t, std::optional<int32_t>) { ++*to; });
    tap(closeTalkButton);
    EXPECT_FALSE(isShown(talkWindow));
    EXPECT_EQ(handedIn, 0);
    waitFor(luckyPackWindow);
}

TEST_F(Staying, AWindowBesideTheWorldIsUpdatedAfterALostConnectionAndClosedByATap) {
    constexpr int32_t shell = 210281003;
    expectLog(connectionError);
    grow();
    role->get<demo::Bag>().give(shell, 20);
    const Value& place = MapUtil::getScene(villa)["npc"][trader];
    take(*role, villa, {place.i("posX"), place.i("posY") + 1});
    waitForScene(villa);
    seconds(1);
    Hooks::checkNpc(trader);
    waitFor(traderWindow);
    seconds(1);

    // The player exchanges something, but the connection breaks before the answer arrives.
    server->held = {exchangeWithNpc};
    tap(exchangeButton);
    seconds(.5);
    awayWhile([] {});
    until("the window shows that the exchange counts", [&] { return text(exchangesLeftLabel) == "今日还可兑换4次"; });

    // The player opens the tip of an item. The first tap beside the window closes only this tip. The second tap closes
    // the window, but the player doesn't walk to the tapped cell.
    tap(firstTraderItem);
    seconds(.5);
    touch(Input::Press, {20, 420});
    touch(Input::Release, {20, 420});
    seconds(.5);
    EXPECT_TRUE(isShown(traderWindow));
    Cell before = avatar().pathPosition;
    touch(Input::Press, {20, 420});
    touch(Input::Release, {20, 420});
    seconds(1);
    EXPECT_FALSE(isShown(traderWindow));
    EXPECT_EQ(avatar().pathPosition, before);
}

TEST_F(Staying, TheEscapeKeyClosesEachKindOfWindow) {
    grow();
    setDay(*role, 10);  // opens a window with an announcement
    // Each window with the function that opens it: an announcement (which is open already), the bag, a hint about VIP
    // levels, and the notice of a complete set.
    const std::pair<const char*, void (*)(demo::Role & role)> windows[] = {
        {"yugao", [](demo::Role&) {}},
        {"beibaodi", [](demo::Role&) { UIopenManager::Open({bagWindow}); }},
        {"viptiyan", [](demo::Role&) { UIopenManager::Open({"viptiyan"}); }},
        {"tishi_taozhuangtao1", [](demo::Role& role) { role.send(setCompleted, int32_t{3}, int32_t{100}); }},
    };
    for (const auto& [window, open] : windows) {
        open(*role);
        waitFor(window);
        seconds(.5);
        press(Key::Escape);
        waitForEnd(window, 2);
    }
}

TEST_F(Staying, InvitationsOfSeveralPlayersAreShownOneAfterTheOther) {
    grow();
    const std::string names[] = {"甲子", "乙丑", "丙寅", "丁卯"};
    for (const std::string& name : names) role->send(invitedToTeam, int64_t{1000} + name[0], name);
    for (const std::string& name : names) {
        until("the player is asked by " + name,
              [&] { return isShown(messageWindow) && isSaid(the(messageWindow), name); });
        tap(noButton);
    }
}

}  // namespace

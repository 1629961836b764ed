#include "Bag.h"
#include "combat/events.h"
#include "combat/Gathering.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "combat/SkillStore.h"
#include "combat/StateVO.h"
#include "config/ServerConfig.h"
#include "config/Setting.h"
#include "Deeds.h"
#include "engine/core/Engine3D.h"
#include "features/activities/frame/messages.h"
#include "features/chat/messages.h"
#include "features/dungeons/events.h"
#include "features/dungeons/messages.h"
#include "features/dungeons/tower/events.h"
#include "features/goals/achievements/messages.h"
#include "features/guild/messages.h"
#include "features/items/bag/messages.h"
#include "features/opsactivities/draws/messages.h"
#include "features/opsactivities/window/messages.h"
#include "features/social/mail/messages.h"
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"
#include "features/social/team/events.h"
#include "Fighter.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "log.h"
#include "login/messages.h"
#include "login/SceneLine.h"
#include "Mailbox.h"
#include "net/ConnectionManager.h"
#include "OnCommand.h"
#include "OnOrder.h"
#include "Play.h"
#include "screens/TaskDataManager.h"
#include "session/events.h"
#include "session/hud/events.h"
#include "session/hud/HudModes.h"
#include "session/messages.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapData.h"
#include "world/notices/events.h"
#include "world/player/events.h"
#include "world/player/Fight.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

// The client loses its connection to the server, or gets no answers. It connects again and goes on with the game.
struct LostLink : Play {
    // Components of the windows that the tests use
    static constexpr auto chatWindow = "mobileChat";
    static constexpr auto luckyWheelWindow = "choujiang";
    static constexpr auto errorMessage = "Malert";
    static constexpr auto errorText = "Malert/text";
    static constexpr auto closeErrorButton = "Malert/确定";
    static constexpr auto accountPage = "denglu1";
    static constexpr auto loginButton = "denglu1/btn_denglu";
    static constexpr auto equipmentOffer = "shengji";
    static constexpr auto bountyWindow = "xuanshang";
    static constexpr auto firstBounty = "xuanshang/list_xz/item0";
    static constexpr auto closeBountiesButton = "xuanshang/close";
    static constexpr auto forgeWindow = "zb_zhuzao";
    static constexpr auto enhanceButton = "zb_qiangh/but_qianghua";
    static constexpr auto closeForgeButton = "zb_qianghdi/close";
    static constexpr auto achievementsWindow = "chengjiu";
    static constexpr auto medalTab = "chengjiu/btn_xz";
    static constexpr auto closeAchievementsButton = "chengjiu/close";
    static constexpr auto getMedalButton = "chengjiuxunzhang/but_jihuo";
    static constexpr auto raiseMedalButton = "chengjiuxunzhang/but_shengji";
    static constexpr auto killerLabel = "fuhuo/_text";
    static constexpr auto mailWindow = "youjian";
    static constexpr auto closeMailButton = "youjian/close";
    static constexpr auto guildWindow = "hanghui";
    static constexpr auto firstGuildMember = "hanghui_chengyuan/list_zt/item0";
    static constexpr auto levelLabel = "zuoshang/level";
    static constexpr auto chatInput = "liaotian/lab_input";
    static constexpr auto sayButton = "liaotian/but_6";

    static constexpr int32_t loggedInElsewhere = -9902, serverClosed = -1014, heartbeatLost = -1555;  // errors
    demo::Account& account() { return server->accounts["hero"]; }

    void logIn() {
        stop();
        start(Value::object({{"userid", "hero"}}));
    }
    void waitForRoles() {
        until("the characters can be chosen", [&] {
            return account().gate && isShown(chooseCharacterWindow) && the(chooseCharacterWindow).mouseChildren;
        });
    }
    // Breaks all connections. Afterwards no kind of answer is held back any more.
    void breakAllConnections() {
        for (demo::Door door : {demo::Door::Login, demo::Door::Gate, demo::Door::Scene}) server->drop(door);
        until("the server knows that the connection is lost", [&] { return !account().gate; });
        server->held.clear();
    }
    void enter() {
        waitForRoles();
        tap(enterGameButton);
        waitForEnd(chooseCharacterWindow);
    }
    void reconnect() {
        server->drop(demo::Door::Gate);
        waitForLostConnection();
        waitForReturn();
    }
};

TEST_F(LostLink, AnOfferToPutOnEquipmentWaitsForTheConnection) {
    constexpr int32_t shoes = 105000001;  // the player has a pair in his bag
    expectLog("closed by the other side");
    logIn();
    waitForRoles();
    enter();
    waitForReturn();
    auto& bag = account().roles[0]->get<demo::Bag>();
    seconds(12);  // until the windows that open after the login are closed
    bag.give(shoes);
    waitFor(equipmentOffer, 10);

    // After three seconds the client puts the shoes on. The connection is lost just before.
    seconds(2.6);
    breakAllConnections();
    seconds(.5);
    waitForReturn();
    until(
        "the player wears the shoes", [&] { return bag.count(shoes) == 1; }, 20);
}

TEST_F(LostLink, TheClientConnectsAgainUnlessTheServerSaysThatItIsInVain) {
    // After these errors the client doesn't connect again by itself. They are shown to the player, who has to log in
    // himself.
    const std::pair<int32_t, const char*> shownErrors[] = {{loggedInElsewhere, "其他人登录此账号"},
                                                           {serverClosed, "游戏服务器已关闭"}};
    logIn();
    for (auto [code, why] : shownErrors) {
        waitForRoles();
        server->close(code);
        waitFor(errorMessage);
        EXPECT_NE(text(errorText).find(why), std::string::npos) << code << " " << text(errorText);
        seconds(2);
        EXPECT_FALSE(account().gate) << "the client doesn't connect automatically after " << code;
        if (code == loggedInElsewhere) picture("link_told");
        tap(closeErrorButton);
        waitFor(accountPage);
        seconds(.5);
        tap(loginButton);
    }

    // After these errors the client connects again by itself.
    for (int32_t code : {heartbeatLost, 0}) {
        waitForRoles();
        server->close(code);
        until("the server knows that the connection is lost", [&] { return !account().gate; });
        frames(2);
        if (!code) picture("link_waits");
    }
    waitForRoles();
    EXPECT_FALSE(isShown(errorMessage));

    // If somebody else logs in while the player enters the game, the client doesn't enter a scene any more.
    tap(enterGameButton);
    waitForEnd(chooseCharacterWindow);
    server->close(loggedInElsewhere);
    seconds(3);
    tap(closeErrorButton);
    waitFor(accountPage);
    EXPECT_FALSE(ServerConfig::serverErr) << "the next login isn't treated as a return to the game";
}

TEST_F(LostLink, TheLoginGoesOnWhenTheConnectionBreaksAtAnyOfItsSteps) {
    server->accounts.createRole(account(), {"云中鹤", 1, 1});
    expectLog(connectionError);

    // The connection breaks before the player has chosen a character, each time at another answer.
    for (Incoming answer : std::initializer_list<Incoming>{askForGate, enterGate, listSceneServers}) {
        server->held = {answer};  // this answer doesn't arrive
        logIn();
        seconds(2);
        breakAllConnections();
        enter();
    }

    // The connection breaks after the player has chosen a character.
    for (Incoming answer : std::initializer_list<Incoming>{chooseRole, ownRecordCame}) {
        logIn();
        waitForRoles();
        server->held = {answer};
        tap(enterGameButton);
        seconds(1);
        EXPECT_TRUE(isShown(chooseCharacterWindow)) << answer.id;
        breakAllConnections();
        enter();
    }
}

TEST_F(LostLink, TheLoginIsRepeatedWhenTheServerDoesntAnswer) {
    server->accounts.createRole(account(), {"云中鹤", 1, 1});
    logIn();
    waitForRoles();
    server->held = {ownRecordCame};  // this answer doesn't arrive
    tap(enterGameButton);
    seconds(19);
    server->held.clear();
    enter();
    until("the player is in the game", [] { return hasSession() && session<MapData>().sceneReady; });

    // The client also repeats the login when it returns to the game after a lost connection and gets no answer. Another
    // message of the server in the meantime doesn't count as the answer.
    expectLog(connectionError);
    server->held = {ownRecordCame};
    server->drop(demo::Door::Gate);
    waitForLostConnection();
    until("the client has chosen the character again", [&] { return account().gate && account().gate->role; });
    seconds(1);
    account().gate->role->send(roleListCame, std::vector{account().gate->role->summary()});
    seconds(19);
    server->held.clear();
    waitForReturn();
}

// Some answers of the server are lost with the connection. After its return the client asks for them again.
TEST_F(LostLink, AfterTheReturnToTheGameTheClientKnowsEverythingAgain) {
    auto& player = enterGrown(40).get<demo::Player>();
    role().get<demo::Bag>().give(potion, 3);
    demo::affect(player, StateVO::VIP_EXPE, 2, 600, player);  // VIP level 2 for ten minutes
    until("the player has a VIP level for a while", [] { return myself().vip == 2; });
    seconds(1);
    // Some of the things that the client knows about the player
    auto known = [] {
        const PlayerData& me = myself();
        auto& tasks = session<TaskDataManager>();
        return std::tuple(count(potion), me.vip, me.bdyuanbao, me.heroId.size(), me.eqvoarr.size(), me.NeiGongLvl,
                          tasks.getTaskid(), tasks.nextAchievement, DateUtil::kfDayNum());
    };
    auto before = known();
    stop();

    // The player enters the game again, but these answers don't arrive before the connection breaks.
    server->held = {
        listContainer, Events::skill_info_sendjichu, Events::s_opendtimenums, listMails, listTasks, listAchievements,
        listRanking};
    enterGame();
    EXPECT_EQ(count(potion), 0);
    constexpr int32_t byLevel = 1, ofTower = 5;                          // rankings
    SendEvent(Events::s_paihanglist, RankingRequest{byLevel, 0, 1, 8});  // asks for a ranking
    SendEvent(Events::s_create_team);                                    // creates a team
    seconds(.2);
    startAutoFight();
    expectLog("closed by the other side");
    server->held.clear();
    server->drop(demo::Door::Gate);
    waitForLostConnection();
    EXPECT_FALSE(isAutoFighting());

    // While the client logs in again, the player puts another item on a hotkey.
    constexpr int32_t manaPotion = 210200002;
    until("the client has logged in", [] { return ConnectionManager::getManager()->getMainConnection().IsConnect(); });
    session<SkillStore>().setHotkey(SkillStore::HotKeyPro1, manaPotion);
    waitForReturn();
    seconds(2);
    EXPECT_EQ(known(), before);
    EXPECT_EQ(session<SkillStore>().getHotKeyByIndex(SkillStore::HotKeyPro1), manaPotion);
    EXPECT_TRUE(myself().leader()) << "the player's team still exists";

    // The answer with the first ranking never came. The client asks for another ranking, and must not mistake the
    // answer for the first one.
    struct RankingListener : Owner {
        bool came = false;
        RankingListener() {
            addEvent(Events::tongtiantalist, [this] { came = true; });
        }
    };
    auto listener = make<RankingListener>();
    SendEvent(Events::s_paihanglist, RankingRequest{ofTower, 0, 1, 8});
    seconds(1);
    EXPECT_TRUE(listener->came);
}

// Each open window waits for an answer that is lost together with the connection. Without a new answer the list of
// bounties would stay empty, the buttons of the forge and of the medal would stay disabled, and the window of a dead
// player would stay open.
TEST_F(LostLink, OpenWindowsAreUpdatedWhenTheirAnswerWasLost) {
    constexpr int32_t iron = 210300002;
    auto& bag = enterGrown(40).get<demo::Bag>();
    bag.give(coin, 100);
    bag.give(iron, 2);
    closeNotices();
    expectLog("closed by the other side");
    // Taps the button, and breaks the connection before the answer arrives. If `button` is empty, it opens the window
    // with the bounties instead.
    auto loseAnswerOf = [&](const std::string& button) {
        constexpr int32_t never = 60000;
        server->line.delay = never;
        if (button.empty()) open(bountyWindow);
        else tap(button);
        seconds(.5);
        server->line = {};
        reconnect();
    };
    loseAnswerOf("");
    waitFor(firstBounty, 2);
    tap(closeBountiesButton);

    open(forgeWindow);
    loseAnswerOf(enhanceButton);
    until("the player can try again", [&] { return !the(enhanceButton).disabled(); });
    tap(closeForgeButton);

    open(achievementsWindow);
    tap(medalTab);
    loseAnswerOf(getMedalButton);
    waitFor(raiseMedalButton);
    tap(closeAchievementsButton);

    // The window of a dead player doesn't change when the client connects again.
    auto& player = role().get<demo::Player>();
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);  // the player dies
    waitFor(reviveWindow);
    std::string killer = text(killerLabel);
    reconnect();
    EXPECT_EQ(text(killerLabel), killer);
    EXPECT_TRUE(Engine3D::GRAY) << "the world around a dead player is grey";
    loseAnswerOf(reviveButton);
    EXPECT_GT(myself().hp, 0);
    waitForEnd(reviveWindow, 2);
}

TEST_F(LostLink, AfterTheReturnOpenWindowsAreFilledAndChangedSettingsAreSaved) {
    constexpr int32_t sideQuest = 600000001;
    demo::Role& role = enterGrown(40);
    makeGuild(role);
    closeNotices();
    open(mailWindow);
    tap(closeMailButton);
    role.get<demo::Mailbox>().send({.title = "奖励"});  // a letter with the title "reward"
    auto& tasks = session<TaskDataManager>();

    // The client believes that a task can be handed in, which the server doesn't know.
    tasks.updateTask({.tID = sideQuest, .tState = TaskTrackItemVO::DELIVER, .exeType = TaskTrackItemVO::U_ADD});
    server->held = {listGuildMembers};  // this answer doesn't arrive
    open(guildWindow);
    expectLog("closed by the other side");
    server->drop(demo::Door::Gate);
    waitForLostConnection();
    role.record.px -= 2;          // the server hasn't heard of the last steps
    Setting::team = 0;            // the player refuses invitations
    SendEvent(Events::s_xitong);  // saves the settings
    server->held.clear();
    waitForReturn();
    waitFor(firstGuildMember);
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, (Cell{role.record.px, role.record.py}));
    EXPECT_EQ(Setting::team, 0);
    EXPECT_EQ(server->accounts["test1"].settings.team, 0);
    EXPECT_FALSE(tasks.getTaskByID(sideQuest)) << "the client has got the list of tasks again";
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().state, MailSummary::Unread)
        << "the client marks no letter as read while the window for letters is closed";

    // A list of the account's characters that comes during the game doesn't open the window to choose one.
    role.send(roleListCame, std::vector{role.summary()});
    seconds(1);
    EXPECT_FALSE(isShown(chooseCharacterWindow));
}

TEST_F(LostLink, AfterTheReturnThePlayerGoesOnWithWhatHeDid) {
    constexpr int32_t dungeon = 20300;
    const std::set<Incoming> stateMessages{ownStateChanged, itemStatesChanged, fightStatesChanged};
    demo::Role& role = enterGrown(40);
    auto& player = role.get<demo::Player>();
    // The connection breaks, and `meanwhile` is called before the client notices it.
    auto lose = [&](auto meanwhile) {
        server->drop(demo::Door::Gate);
        meanwhile();
        waitForLostConnection();
        waitForReturn();
    };
    expectLog(connectionError);

    // The client mines for the player. It goes on after the return, even if the server doesn't repeat his states.
    demo::affect(player, StateVO::VIP_EXPE, 2, 600, player);  // VIP level 2 for ten minutes
    until("the player has a VIP level for a while", [] { return myself().vip == 2; });
    player.travel(MAP_WAKUANG, {24, 22});
    waitForScene(MAP_WAKUANG);
    auto isDigging = [] { return session<Gathering>().isOn(); };
    startAutoFight();
    until("the client mines", isDigging, 20);
    lose([&] { server->held = stateMessages; });
    until("the client mines again", isDigging, 20);
    EXPECT_EQ(myself().vip, 2) << "the client has kept the VIP level";
    server->held.clear();
    avatar().halt();

    // A player who has tapped the ore himself also goes on mining. This doesn't switch the automatic mode on.
    avatar().clickThing(*ThingUtil::getProBase());
    until("the player mines", isDigging);
    lose([] {});
    until("the player goes on mining", isDigging);
    EXPECT_FALSE(isAutoFighting());

    // The player puts the phone away for a moment. Afterwards he walks elsewhere, and isn't led back to the ore.
    for (auto kind : {Input::Background, Input::Foreground}) {
        game->window.happen({kind});
        seconds(.2);
    }
    Cell elsewhere{18, 22};
    avatar().moveTo(elsewhere);
    seconds(5);
    EXPECT_EQ(avatar().pathPosition, elsewhere);
    EXPECT_FALSE(isDigging());
    avatar().halt();

    // The client hunts monsters of one kind, and does so again after lost connections and a while in the background.
    const Value::Field& prey = table("scene")[MAP_WOOD]["monster"].fields()[0];
    player.travel(MAP_WOOD, {prey.value.i("posX"), prey.value.i("posY")});
    waitForScene(MAP_WOOD);
    fight().hunt(prey.key.i());
    startAutoFight();
    for (int i = 0; i < 2; ++i) lose([] {});
    until("the client fights again", [] { return isAutoFighting(); });
    EXPECT_EQ(session<HookDataControl>().mountsCid, prey.key.i());
    for (double absence : {5., 40.}) {  // seconds. After the longer time the client has closed the connection
        game->window.happen({Input::Background});
        seconds(absence);
        EXPECT_FALSE(isAutoFighting());
        game->window.happen({Input::Foreground});
        until("the client fights again", [] { return isAutoFighting(); });
        EXPECT_EQ(session<HookDataControl>().mountsCid, prey.key.i());
    }
    avatar().halt();

    // The player walks to another scene. He stops in the background and goes on afterwards.
    walkTo(MAP_VILLAGE, Cell{20, 20});
    auto isWalking = [] { return avatar().isMoving(); };
    until("the player walks", isWalking);
    game->window.happen({Input::Background});
    seconds(3);
    EXPECT_FALSE(isWalking());
    game->window.happen({Input::Foreground});
    until("the player walks on", isWalking);
    avatar().halt();

    // In a dungeon the player hides most of the buttons, and they are still hidden after the return. Then he leaves the
    // dungeon while the connection is lost, and the client sends this command again.
    ConnectionManager::getConnection().Send(enterDungeon, dungeon);
    waitForScene(dungeon + 1);
    SendEvent(Events::MobileJingJianMoShi, true);  // hides most of the buttons
    lose([] {});
    EXPECT_TRUE(session<HudModes>().mode().isJingJian);
    lose([] { SendEvent(Events::s_exitfuben); });
    until("the player has left the dungeon", [&] { return role.record.sceneId != dungeon + 1; });
    waitForScene(role.record.sceneId);

    // An account with two characters returns with the same one, even if the server lists the characters in another
    // order.
    demo::Account& own = server->accounts["test1"];
    server->accounts.createRole(own, {"云中鹤", 1, 1});
    std::ranges::reverse(own.roles);
    int64_t character = myself().id;
    lose([] {});
    EXPECT_EQ(myself().id, character);
}

// Objects that live as long as the session send commands when they are created. After a lost connection and at midnight
// these commands must be sent again, so that the objects don't keep old data.
TEST_F(LostLink, CommandsOfTheLoginAreSentAgainAfterALostConnection) {
    using demo::OnCommand;
    enterGrown(60);
    stop();
    OnCommand::asked.clear();
    enterGame();
    seconds(10);
    const std::set<int32_t> sentAtLogin = OnCommand::asked;
    OnCommand::asked.clear();
    expectLog("closed by the other side");
    reconnect();
    seconds(10);
    for (int32_t command : sentAtLogin) {
        // The chat server gets the scene only when the client connects to it, and this connection wasn't lost.
        if (command == tellChatScene.id) continue;
        EXPECT_TRUE(OnCommand::asked.contains(command)) << command;
    }
}

// At the login the server refuses to send the saved settings. The client must not overwrite them with its defaults. It
// asks for them again when the player opens a window.
TEST_F(LostLink, SettingsThatWerentReadArentOverwritten) {
    using Assist = FuzhuDatacontrol;
    enterGrown(24);
    const SettingsReply& saved = server->accounts["test1"].settings;
    auto& chosen = Assist::arr;
    const int32_t skill = chosen.back();
    Assist::addAutoSkill(skill, false);
    chosen[Assist::HpValue] = 20;
    Setting::deal = 0;
    SendEvent(Events::s_savefuzhudata);                // saves the settings for automatic fights
    SendEvent(Events::s_xitong);                       // saves the settings
    session<SkillStore>().setCurrFunHotKey(2, skill);  // puts the skill on a hotkey
    seconds(1);
    const std::vector<int32_t> bar = session<SkillStore>().getHotKey();
    stop();

    // At the next login the player changes two settings, which aren't saved until the others have come.
    server->refused = {
        {askSettings, -1}, {listHotkeys, -1}, {Events::skill_info_sendjichu, -1}, {Events::s_fuzhudata, -1}};
    enterGame();
    chosen[Assist::heroHpValue] = 57;
    Setting::team = 0;
    SendEvent(Events::s_savefuzhudata);
    SendEvent(Events::s_xitong);
    seconds(1);
    EXPECT_EQ(saved.team, 2);
    server->refused.clear();
    open(mailWindow);
    seconds(1);
    EXPECT_EQ(session<SkillStore>().getHotKey(), bar);
    EXPECT_EQ(std::pair(saved.team, saved.deal), std::pair(0, 0));
    stop();

    // At the third login the client gets all settings: the saved ones and the two that the player has changed.
    enterGame();
    EXPECT_EQ(std::pair(chosen[Assist::HpValue], chosen[Assist::heroHpValue]), std::pair(20, 57));
    EXPECT_LT(Assist::autoSkillIndex(skill), 0);
    EXPECT_EQ(session<SkillStore>().getHotKey(), bar);
}

TEST_F(LostLink, ALevelThatWasReachedDuringALostConnectionIsShown) {
    demo::Role& role = enterGrown(40);
    demo::affect(role.get<demo::Player>(), StateVO::VIP_EXPE, 2, 600, role.get<demo::Player>());
    until("the player has a VIP level for a while", [] { return myself().vip == 2; });
    closeNotices();
    expectLog("closed by the other side");

    // The player reaches level 41 and gets a VIP level of his own, but the messages about both don't arrive.
    server->held = {valuesChanged, fightStatesChanged, appearanceChanged};
    demo::OnOrder::all().at("level")(role, {41});
    demo::did(role, demo::Deed::Killed, minotaur);  // brings a VIP level
    seconds(.5);
    EXPECT_EQ(text(levelLabel), "40");
    server->held.clear();
    reconnect();
    until(
        "the new level is shown", [&] { return text(levelLabel) == "41"; }, 1);
    seconds(1);
    EXPECT_EQ(session<UserData>().vipNum(), 1) << "the VIP level is the player's own, not the one for a while";
}

TEST_F(LostLink, APlayerCanDrawAPrizeAgainWhenTheAnswerWasLost) {
    const struct {
        int32_t activity;  // 0: the draw has its own window
        Incoming answer;
        std::string button;
    } draws[] = {{ActivityVO::Wheel, turnLuckyWheel, "xingyundazhuanpan/btn_cz"},
                 {ActivityVO::Grab, drawFromPrizeWheel, "xingyunduobao/btn_duobao1"},
                 {ActivityVO::Lottery, claimOperation, "choujiang_huodong/btn_cj"},
                 {0, claimActivity, "zhuanpan/btn_cj"}};
    constexpr int32_t ticket = 210210604;
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(ingot, 500);
    role.get<demo::Bag>().spend(ingot, 100);
    role.get<demo::Bag>().give(ticket, 10);
    demo::did(role, demo::Deed::Charged, 1, 200);  // the player buys ingots
    seconds(1);
    expectLog("closed by the other side");
    for (const auto& [activity, answer, button] : draws) {
        if (activity) openPage(activity, button, "moneyactivity");
        else open(luckyWheelWindow);
        server->held = {answer};  // this answer doesn't arrive
        tap(button);
        seconds(3);
        EXPECT_TRUE(the(button).disabled()) << button;
        server->held.clear();
        reconnect();
        until("the player can draw again", [&] { return !the(button).disabled(); });
    }
}

TEST_F(LostLink, AChatMessageStaysInTheInputFieldWhileTheChatIsntConnected) {
    enterGame();
    open(chatWindow);
    expectLog("closed by the other side");
    server->drop(demo::Door::Chat);
    seconds(.5);
    type(chatInput, "有人吗");
    tap(sayButton);
    EXPECT_EQ(text(chatInput), "有人吗");
    seconds(5);
    tap(sayButton);
    EXPECT_EQ(text(chatInput), "") << "the message was sent";
}

// A port whose queue is full. A connection to it is neither accepted nor refused.
struct FullPort {
    int files[2]{socket(AF_INET, SOCK_STREAM, 0), socket(AF_INET, SOCK_STREAM, 0)};
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    FullPort() {
        auto* bytes = reinterpret_cast<sockaddr*>(&address);
        socklen_t size = sizeof address;
        EXPECT_FALSE(bind(files[0], bytes, size) || listen(files[0], 0) || getsockname(files[0], bytes, &size) ||
                     connect(files[1], bytes, size));
    }
    ~FullPort() {
        for (int file : files) close(file);
    }
};

TEST_F(LostLink, TheClientLogsInAgainWhenAScenesServerCantBeReached) {
    constexpr int32_t next = HeroMapId;
    enterGame();
    FullPort full;
    SceneLine::getInstance().add({{0, next, "127.0.0.1", ntohs(full.address.sin_port)}});
    demo::OnOrder::all().at("go")(role(), {next, 0, 0});
    seconds(15);
    EXPECT_FALSE(session<MapData>().sceneReady);
    until("the client has given up this connection", [] { return ServerConfig::serverErr; });
    waitForScene(next);
}

// The server can refuse a player who returns after a lost connection, because it is still saving his character. The
// client tries it again.
TEST_F(LostLink, TheReturnIsTriedAgainWhenTheServerRefusesIt) {
    enterGame();
    expectLog(connectionError);
    for (Incoming answer : std::initializer_list<Incoming>{chooseLine, ownRecordCame}) {
        server->refused = {{answer, -2222}};
        server->drop(demo::Door::Gate);
        seconds(5);
        EXPECT_TRUE(ServerConfig::serverErr) << answer.id;
        server->refused.clear();
        waitForReturn();
        EXPECT_FALSE(isShown(errorMessage));
    }
}

// The connection is so slow that the client takes it for broken, and connects again while answers are on their way.
TEST_F(LostLink, OverASlowConnectionAllDataArriveInTheEnd) {
    enterGrown(40);
    until("the client knows the player's items", [] { return count(potion) > 0; });
    const int64_t before = count(potion);
    stop();
    server->line = {.delay = 500, .width = 5000};
    enterGame();
    EXPECT_EQ(count(potion), 0);
    until(
        "the client knows the items again", [&] { return count(potion) == before; }, 60);
    seconds(10);
    EXPECT_FALSE(ServerConfig::serverErr);
}

TEST_F(LostLink, ThePlayerIsToldWhenTheServerCantBeReached) {
    expectLog(connectionError);
    start(Value::object({{"userid", "hero"}, {"port", 1}}));
    waitFor(errorMessage, 90);
    EXPECT_EQ(text(errorText), "与服务器的连接已断开，游戏将关闭。\n请检查网络后重新登录");  // "the connection is lost"
    tap(closeErrorButton);
    waitFor(accountPage);
}

}  // namespace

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

struct LostLink : Play {
    demo::Account& account() { return server->accounts["hero"]; }

    void logIn() {
        stop();
        start(Value::object({{"userid", "hero"}}));
    }
    void waitForRoles() {
        until("the characters can be chosen",
              [&] { return account().gate && isShown("chuangjue") && the("chuangjue").mouseChildren; });
    }
    void cut() {
        for (demo::Door door : {demo::Door::Login, demo::Door::Gate, demo::Door::Scene}) server->drop(door);
        until("the link is gone", [&] { return !account().gate; });
        server->held.clear();
    }
    void enter() {
        waitForRoles();
        tap("chuangjue/btn_jr");
        waitForEnd("chuangjue");
    }
    void waitForReturn() {
        until("he is back", [] { return !ServerConfig::serverErr && session<MapData>().sceneReady; });
    }
};

TEST_F(LostLink, WhatHeWouldPutOnByItselfWaitsForTheLine) {
    constexpr int32_t shoes = 105000001;  // he has a pair in his bag
    expectLog("closed by the other side");
    logIn();
    waitForRoles();
    enter();
    waitForReturn();
    auto& bag = account().roles[0]->get<demo::Bag>();
    seconds(12);  // until nothing lies over the world
    bag.give(shoes);
    waitFor("shengji", 10);
    seconds(2.6);  // of three
    cut();
    seconds(.5);
    waitForReturn();
    until(
        "he wears them", [&] { return bag.count(shoes) == 1; }, 20);
}

TEST_F(LostLink, WhatTheServerSaysIsToldOrMended) {
    const std::pair<int32_t, const char*> told[] = {{-9902, "其他人登录此账号"}, {-1014, "游戏服务器已关闭"}};
    logIn();
    for (auto [code, why] : told) {
        waitForRoles();
        server->close(code);
        waitFor("Malert");
        EXPECT_NE(text("Malert/text").find(why), std::string::npos) << code << " " << text("Malert/text");
        seconds(2);
        EXPECT_FALSE(account().gate) << "it tries again by itself after " << code;
        if (code == -9902) picture("link_told");
        tap("Malert/确定");
        waitFor("denglu1");
        seconds(.5);
        tap("denglu1/btn_denglu");
    }
    for (int32_t code : {-1555, 0}) {
        waitForRoles();
        server->close(code);
        until("the link is gone", [&] { return !account().gate; });
        frames(2);
        if (!code) picture("link_waits");
    }
    waitForRoles();
    EXPECT_FALSE(isShown("Malert"));

    // On his way into the game he doesn't enter a scene any more: it belongs to the other one.
    tap("chuangjue/btn_jr");
    waitForEnd("chuangjue");
    server->close(-9902);
    seconds(3);
    tap("Malert/确定");
    waitFor("denglu1");
    EXPECT_FALSE(ServerConfig::serverErr) << "who logs in next doesn't come back";
}

TEST_F(LostLink, AtAnyStepOfTheLoginTheWayGoesOn) {
    server->accounts.createRole(account(), {"云中鹤", 1, 1});
    expectLog("连接错误");
    for (Incoming answer : std::initializer_list<Incoming>{askForGate, enterGate, listSceneServers}) {
        server->held = {answer};
        logIn();
        seconds(2);
        cut();
        enter();
    }
    for (Incoming answer : std::initializer_list<Incoming>{chooseRole, ownRecordCame}) {
        logIn();
        waitForRoles();
        server->held = {answer};
        tap("chuangjue/btn_jr");
        seconds(1);
        EXPECT_TRUE(isShown("chuangjue")) << answer.id;
        cut();
        enter();
    }
}

TEST_F(LostLink, AServerThatSaysNothingIsAskedAgain) {
    server->accounts.createRole(account(), {"云中鹤", 1, 1});
    logIn();
    waitForRoles();
    server->held = {ownRecordCame};
    tap("chuangjue/btn_jr");
    seconds(19);
    server->held.clear();
    enter();
    until("he plays", [] { return hasSession() && session<MapData>().sceneReady; });

    // Also when he comes back, and whatever else it says meanwhile.
    expectLog("连接错误");
    server->held = {ownRecordCame};
    server->drop(demo::Door::Gate);
    until("he has noticed", [&] { return ServerConfig::serverErr; });
    until("he has chosen himself", [&] { return account().gate && account().gate->role; });
    seconds(1);
    account().gate->role->send(roleListCame, std::vector{account().gate->role->summary()});
    seconds(19);
    server->held.clear();
    waitForReturn();
}

// Also what the server had answered before it broke.
TEST_F(LostLink, WhoComesBackHasAllThatIsHis) {
    constexpr int32_t potion = 210200001;
    auto& player = enterGrown(40).get<demo::Player>();
    role().get<demo::Bag>().give(potion, 3);
    demo::affect(player, StateVO::VIP_EXPE, 2, 600, player);
    until("he tries to be VIP", [] { return myself().vip == 2; });
    seconds(1);
    auto known = [] {
        const PlayerData& me = myself();
        auto& tasks = session<TaskDataManager>();
        return std::tuple(count(potion), me.vip, me.bdyuanbao, me.heroId.size(), me.eqvoarr.size(), me.NeiGongLvl,
                          tasks.getTaskid(), tasks.nextAchievement, DateUtil::kfDayNum());
    };
    auto before = known();
    stop();
    server->held = {
        listContainer, Events::skill_info_sendjichu, Events::s_opendtimenums, listMails, listTasks, listAchievements,
        listRanking};
    enterGame();
    EXPECT_EQ(count(potion), 0);
    constexpr int32_t byLevel = 1, ofTower = 5;
    SendEvent(Events::s_paihanglist, RankingRequest{byLevel, 0, 1, 8});
    SendEvent(Events::s_create_team);
    seconds(.2);
    fight().startHook();
    expectLog("closed by the other side");
    server->held.clear();
    server->drop(demo::Door::Gate);
    until("he has noticed", [&] { return ServerConfig::serverErr; });
    EXPECT_FALSE(fight().isHook());
    constexpr int32_t other = 210200002;
    until("he logs in again", [] { return ConnectionManager::getManager()->getMainConnection().IsConnect(); });
    session<SkillStore>().setHotkey(SkillStore::HotKeyPro1, other);
    waitForReturn();
    seconds(2);
    EXPECT_EQ(known(), before);
    EXPECT_EQ(session<SkillStore>().getHotKeyByIndex(SkillStore::HotKeyPro1), other) << "what he did meanwhile counts";
    EXPECT_TRUE(myself().leader()) << "his team has waited for him";

    // What was never answered isn't taken for the question of the next answer.
    struct Climbers : Owner {
        bool came = false;
        Climbers() {
            addEvent(Events::tongtiantalist, [this] { came = true; });
        }
    };
    auto climbers = make<Climbers>();
    SendEvent(Events::s_paihanglist, RankingRequest{ofTower, 0, 1, 8});
    seconds(1);
    EXPECT_TRUE(climbers->came);
}

// Nothing else would fill the first window, free the second one's button, or take the third one away.
TEST_F(LostLink, WindowsFollowWhatTheLinkHasSwallowed) {
    constexpr int32_t coins = 4, iron = 210300002;
    auto& bag = enterGrown(40).get<demo::Bag>();
    bag.give(coins, 100);
    bag.give(iron, 2);
    closeNotices();
    expectLog("closed by the other side");
    auto comeBack = [&] {
        server->drop(demo::Door::Gate);
        until("he has noticed", [&] { return ServerConfig::serverErr; });
        waitForReturn();
    };
    auto cutOff = [&](const std::string& button) {
        constexpr int32_t never = 60000;
        server->line.delay = never;
        if (button.empty()) open("xuanshang");
        else tap(button);
        seconds(.5);
        server->line = {};
        comeBack();
    };
    cutOff("");
    waitFor("xuanshang/list_xz/item0", 2);
    tap("xuanshang/close");

    open("zb_zhuzao");
    cutOff("zb_qiangh/but_qianghua");
    until("he can try again", [&] { return !the("zb_qiangh/but_qianghua").disabled(); });
    tap("zb_qianghdi/close");

    open("chengjiu");
    tap("chengjiu/btn_xz");
    cutOff("chengjiuxunzhang/but_jihuo");
    waitFor("chengjiuxunzhang/but_shengji");
    tap("chengjiu/close");

    auto& player = role().get<demo::Player>();
    demo::hurt(player, player.maxhp * 100, demo::Hurt::Plain, player);
    waitFor("fuhuo");
    std::string byWhom = text("fuhuo/_text");
    comeBack();
    EXPECT_EQ(text("fuhuo/_text"), byWhom) << "it doesn't begin anew";
    EXPECT_TRUE(Engine3D::GRAY) << "as the world around him";
    cutOff("fuhuo/but_1");
    EXPECT_GT(myself().hp, 0);
    waitForEnd("fuhuo", 2);
}

// What he has set stays set, what is over ends, and closed windows let lie what comes anew.
TEST_F(LostLink, WhoComesBackGetsEverythingAnew) {
    constexpr int32_t sideQuest = 600000001;
    demo::Role& role = enterGrown(40);
    makeGuild(role);
    closeNotices();
    open("youjian");
    tap("youjian/close");
    role.get<demo::Mailbox>().send({.title = "奖励"});
    auto& tasks = session<TaskDataManager>();
    tasks.updateTask({.tID = sideQuest, .tState = TaskTrackItemVO::DELIVER, .exeType = TaskTrackItemVO::U_ADD});
    server->held = {listGuildMembers};
    open("hanghui");
    expectLog("closed by the other side");
    server->drop(demo::Door::Gate);
    until("he has noticed", [&] { return ServerConfig::serverErr; });
    role.record.px -= 2;  // where he thinks he has gone nobody has heard of
    Setting::team = 0;
    SendEvent(Events::s_xitong);
    server->held.clear();
    waitForReturn();
    waitFor("hanghui_chengyuan/list_zt/item0");
    seconds(1);
    EXPECT_EQ(avatar().pathPosition, (Cell{role.record.px, role.record.py}));
    EXPECT_EQ(Setting::team, 0);
    EXPECT_EQ(server->accounts["test1"].settings.team, 0);
    EXPECT_FALSE(tasks.getTaskByID(sideQuest)) << "he has handed it in";
    EXPECT_EQ(role.get<demo::Mailbox>().letters.back().state, MailSummary::Unread);

    role.send(roleListCame, std::vector{role.summary()});
    seconds(1);
    EXPECT_FALSE(isShown("chuangjue"));
}

// In the place where he is nothing has changed for him.
TEST_F(LostLink, WhoIsBackGoesOnWithWhatHeDid) {
    constexpr int32_t dungeon = 20300;
    const std::set<Incoming> ofStates{ownStateChanged, itemStatesChanged, fightStatesChanged};
    demo::Role& role = enterGrown(40);
    auto& player = role.get<demo::Player>();
    auto lose = [&](auto meanwhile) {
        server->drop(demo::Door::Gate);
        meanwhile();
        until("he has noticed", [&] { return ServerConfig::serverErr; });
        waitForReturn();
    };
    expectLog("连接错误");
    demo::affect(player, StateVO::VIP_EXPE, 2, 600, player);
    until("he tries to be VIP", [] { return myself().vip == 2; });
    player.travel(MAP_WAKUANG, {24, 22});
    waitForScene(MAP_WAKUANG);
    auto isDigging = [] { return session<Gathering>().isOn(); };
    fight().startHook();
    until("he digs", isDigging, 20);
    lose([&] { server->held = ofStates; });
    until("he digs again", isDigging, 20);
    EXPECT_EQ(myself().vip, 2) << "nobody has told it again";
    server->held.clear();
    avatar().halt();
    avatar().clickThing(*ThingUtil::getProBase());
    until("he digs by hand", isDigging);
    lose([] {});
    until("he goes on", isDigging);
    EXPECT_FALSE(fight().isHook());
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

    const Value::Field& prey = table("scene")[MAP_WOOD]["monster"].fields()[0];
    player.travel(MAP_WOOD, {prey.value.i("posX"), prey.value.i("posY")});
    waitForScene(MAP_WOOD);
    fight().hunt(prey.key.i());
    fight().startHook();
    for (int i = 0; i < 2; ++i) lose([] {});  // in a lift
    until("he fights on", [] { return fight().isHook(); });
    EXPECT_EQ(session<HookDataControl>().mountsCid, prey.key.i());
    for (double absence : {5., 40.}) {  // after the latter the link is closed
        game->window.happen({Input::Background});
        seconds(absence);
        EXPECT_FALSE(fight().isHook());
        game->window.happen({Input::Foreground});
        until("he is back, and fights on", [] { return fight().isHook(); });
        EXPECT_EQ(session<HookDataControl>().mountsCid, prey.key.i());
    }
    avatar().halt();
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = MAP_VILLAGE, .cell = Cell{20, 20}});
    auto walks = [] { return avatar().isMoving(); };
    until("he is on his way", walks);
    game->window.happen({Input::Background});
    seconds(3);
    EXPECT_FALSE(walks());
    game->window.happen({Input::Foreground});
    until("he goes on", walks);
    avatar().halt();

    ConnectionManager::getConnection().Send(enterDungeon, dungeon);
    waitForScene(dungeon + 1);
    SendEvent(Events::MobileJingJianMoShi, true);
    lose([] {});
    EXPECT_TRUE(session<HudModes>().mode().isJingJian);
    lose([] { SendEvent(Events::s_exitfuben); });  // nobody has heard it
    until("he is out of it", [&] { return role.record.sceneId != dungeon + 1; });
    waitForScene(role.record.sceneId);

    demo::Account& own = server->accounts["test1"];
    server->accounts.createRole(own, {"云中鹤", 1, 1});
    std::ranges::reverse(own.roles);  // some servers list the latest first
    int64_t himself = myself().id;
    lose([] {});
    EXPECT_EQ(myself().id, himself);
}

// Who asks in his constructor asks once, and goes on with what he knew before the line was lost, or before midnight.
TEST_F(LostLink, WhatIsAskedFirstIsAskedAnew) {
    using demo::OnCommand;
    enterGrown(60);
    stop();
    OnCommand::asked.clear();
    enterGame();
    seconds(10);
    std::set<int32_t> first = std::exchange(OnCommand::asked, {});
    expectLog("closed by the other side");
    server->drop(demo::Door::Gate);
    until("he has noticed", [&] { return ServerConfig::serverErr; });
    waitForReturn();
    seconds(10);
    first.erase(tellChatScene.id);  // the chat hears where he is when he enters it
    for (int32_t command : first) EXPECT_TRUE(OnCommand::asked.contains(command)) << command;
}

// What he has set before is refused at the login, and comes once he opens a window.
TEST_F(LostLink, NothingIsWrittenToWhatWasntRead) {
    using Assist = FuzhuDatacontrol;
    enterGrown(24);
    const SettingsReply& kept = server->accounts["test1"].settings;
    auto& chosen = Assist::arr;
    const int32_t skill = chosen.back();
    Assist::addAutoSkill(skill, false);
    chosen[Assist::HpValue] = 20;
    Setting::deal = 0;
    SendEvent(Events::s_savefuzhudata);
    SendEvent(Events::s_xitong);
    session<SkillStore>().setCurrFunHotKey(2, skill);
    seconds(1);
    const std::vector<int32_t> bar = session<SkillStore>().getHotKey();
    stop();

    server->refused = {
        {askSettings, -1}, {listHotkeys, -1}, {Events::skill_info_sendjichu, -1}, {Events::s_fuzhudata, -1}};
    enterGame();
    chosen[Assist::heroHpValue] = 57;
    Setting::team = 0;
    SendEvent(Events::s_savefuzhudata);
    SendEvent(Events::s_xitong);
    seconds(1);
    EXPECT_EQ(kept.team, 2) << "the others weren't read yet";
    server->refused.clear();
    open("youjian");
    seconds(1);
    EXPECT_EQ(session<SkillStore>().getHotKey(), bar);
    EXPECT_EQ(std::pair(kept.team, kept.deal), std::pair(0, 0));
    stop();

    enterGame();
    EXPECT_EQ(std::pair(chosen[Assist::HpValue], chosen[Assist::heroHpValue]), std::pair(20, 57));
    EXPECT_LT(Assist::autoSkillIndex(skill), 0);
    EXPECT_EQ(session<SkillStore>().getHotKey(), bar);
}

TEST_F(LostLink, WhoHasRisenUnheardSeesIt) {
    constexpr int32_t leadsToVip = 500910003;
    demo::Role& role = enterGrown(40);
    demo::affect(role.get<demo::Player>(), StateVO::VIP_EXPE, 2, 600, role.get<demo::Player>());
    until("he tries to be VIP", [] { return myself().vip == 2; });
    closeNotices();
    expectLog("closed by the other side");
    server->held = {valuesChanged, fightStatesChanged, appearanceChanged};
    demo::OnOrder::all().at("level")(role, {41});
    demo::did(role, demo::Deed::Killed, leadsToVip);
    seconds(.5);
    EXPECT_EQ(text("zuoshang/level"), "40");
    server->held.clear();
    server->drop(demo::Door::Gate);
    until("he has noticed", [&] { return ServerConfig::serverErr; });
    waitForReturn();
    until(
        "he reads his new level", [&] { return text("zuoshang/level") == "41"; }, 1);
    seconds(1);
    EXPECT_EQ(session<UserData>().vipNum(), 1) << "it is his own, not the one that he tried";
}

TEST_F(LostLink, ADrawWithoutAnAnswerDoesntHoldItsBoard) {
    const struct {
        int32_t activity;  // without an activity it has a window of its own
        Incoming answer;
        std::string button;
    } draws[] = {{ActivityVO::Wheel, turnLuckyWheel, "xingyundazhuanpan/btn_cz"},
                 {ActivityVO::Grab, drawFromPrizeWheel, "xingyunduobao/btn_duobao1"},
                 {ActivityVO::Lottery, claimOperation, "choujiang_huodong/btn_cj"},
                 {0, claimActivity, "zhuanpan/btn_cj"}};
    constexpr int32_t ingots = 1, ticket = 210210604;
    demo::Role& role = enterGrown(12);
    role.get<demo::Bag>().give(ingots, 500);
    role.get<demo::Bag>().spend(ingots, 100);
    role.get<demo::Bag>().give(ticket, 10);
    demo::did(role, demo::Deed::Charged, 1, 200);
    seconds(1);
    expectLog("closed by the other side");
    for (const auto& [activity, answer, button] : draws) {
        if (activity) openPage(activity, button, "moneyactivity");
        else open("choujiang");
        server->held = {answer};
        tap(button);
        seconds(3);
        EXPECT_TRUE(the(button).disabled()) << button;
        server->held.clear();
        server->drop(demo::Door::Gate);
        until("he has noticed", [&] { return ServerConfig::serverErr; });
        waitForReturn();
        until("he can draw again", [&] { return !the(button).disabled(); });
    }
}

TEST_F(LostLink, WhatNobodyInTheChatCanHearStaysWritten) {
    enterGame();
    open("mobileChat");
    expectLog("closed by the other side");
    server->drop(demo::Door::Chat);
    seconds(.5);
    type("liaotian/lab_input", "有人吗");
    tap("liaotian/but_6");
    EXPECT_EQ(text("liaotian/lab_input"), "有人吗");
    seconds(5);
    tap("liaotian/but_6");
    EXPECT_EQ(text("liaotian/lab_input"), "") << "it is said";
}

// A port whose queue is full: whoever comes there is neither let in nor sent away.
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

TEST_F(LostLink, WhoCantReachAScenesServerComesBackByANewLogin) {
    constexpr int32_t next = 10102;
    enterGame();
    FullPort full;
    SceneLine::getInstance().add({{0, next, "127.0.0.1", ntohs(full.address.sin_port)}});
    demo::OnOrder::all().at("go")(role(), {next, 0, 0});
    seconds(15);
    EXPECT_FALSE(session<MapData>().sceneReady);
    until("it is given up", [] { return ServerConfig::serverErr; });
    waitForScene(next);
}

// It may still be busy with keeping the character.
TEST_F(LostLink, AServerThatRefusesHimOnTheWayBackIsAskedAgain) {
    enterGame();
    expectLog("连接错误");
    for (Incoming answer : std::initializer_list<Incoming>{chooseLine, ownRecordCame}) {
        server->refused = {{answer, -2222}};
        server->drop(demo::Door::Gate);
        seconds(5);
        EXPECT_TRUE(ServerConfig::serverErr) << answer.id;
        server->refused.clear();
        waitForReturn();
        EXPECT_FALSE(isShown("Malert"));
    }
}

// So slow that the client takes it for broken when he enters, and begins anew while answers are under way.
TEST_F(LostLink, OverANarrowLineAllComesInTheEnd) {
    constexpr int32_t potion = 210200001;
    enterGrown(40);
    until("he has his things", [] { return count(potion) > 0; });
    const int64_t before = count(potion);
    stop();
    server->line = {500, 5000};
    enterGame();
    EXPECT_EQ(count(potion), 0);
    until(
        "his things are there", [&] { return count(potion) == before; }, 60);
    seconds(10);
    EXPECT_FALSE(ServerConfig::serverErr);
}

TEST_F(LostLink, AServerThatIsGoneIsGivenUp) {
    expectLog("连接错误");
    start(Value::object({{"userid", "hero"}, {"port", 1}}));
    waitFor("Malert", 90);
    EXPECT_EQ(text("Malert/text"), "与服务器的连接已断开，游戏将关闭。\n请检查网络后重新登录");
    tap("Malert/确定");
    waitFor("denglu1");
}

}  // namespace

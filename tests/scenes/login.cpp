#include "login/messages.h"
#include "Play.h"

#include "base/files.h"
#include "config/AIRUtils.h"
#include "config/GlobalVar.h"
#include "gamedata/ErrorUtil.h"
#include "log.h"
#include "platform/Application.h"

namespace {

// The pages of the web service that lists the game's servers
constexpr const char *listPage = "phonetool/GetServerList.aspx", *noticePage = "phonetool/Notice.aspx";

// The pages before the game: the player types an account and chooses a server.
struct Login : Play {
    // Components of the windows that the tests use
    static constexpr auto loadingWindow = "denglu";
    static constexpr auto noticeBoard = "gonggao";
    static constexpr auto closeNoticeBoardButton = "gonggao/btn_close";
    static constexpr auto accountPage = "denglu1";
    static constexpr auto accountInput = "denglu1/zhanghao";
    static constexpr auto loginButton = "denglu1/btn_denglu";
    static constexpr auto changeServerButton = "denglu1/btn_huanfu";
    static constexpr auto serverPage = "denglu2";
    static constexpr auto serverListButton = "denglu2/but_di";
    static constexpr auto enterServerButton = "denglu2/clip_game";
    static constexpr auto serverNameLabel = "denglu2/lab_fu";
    static constexpr auto serverList = "denglu3";
    static constexpr auto firstServer = "denglu3/list_you/item0";
    static constexpr auto secondServer = "denglu3/list_you/item1";
    static constexpr auto firstServerLabel = "denglu3/list_you/item0/lab_text";
    static constexpr auto secondServerLabel = "denglu3/list_you/item1/lab_text";
    static constexpr auto secondGroup = "denglu3/list_zuo/item1";
    static constexpr auto thirdGroup = "denglu3/list_zuo/item2";
    static constexpr auto newestServerLabel = "denglu3/btn_fu1/lab_text";
    static constexpr auto backToLoginButton = "chuangjue/btn_fh";
    static constexpr auto characterTitleLabel = "chuangjue/lab_biaoti";
    static constexpr auto messageLabel = "xinxitishi/zt1";

    ~Login() override { Application::exiting = AIRUtils::isTest = false; }

    // Whether the client is connected to the gate server with this account.
    bool isAtGate(const std::string& account) { return server->accounts[account].gate; }
    void closeBoard() {
        waitFor(noticeBoard);
        tap(closeNoticeBoardButton);
    }
    // The test's server as the web service describes it, with a name and more fields.
    Value listed(const std::string& name, const Value& more = {}) {
        Value entry = Value::object({{"Name", name},
                                     {"ID", 1},
                                     {"OperatorsId", 9},
                                     {"server", "127.0.0.1"},
                                     {"port", server->port(demo::Door::Login)},
                                     {"res", "http://127.0.0.1:" + server->ports().s("web") + "/"}});
        for (const auto& field : more.fields()) entry.set(field.name(), field.value);
        return entry;
    }
    // Starts the client and opens the page on which the player chooses a server. The web service lists `all`.
    void fetchServers(const std::vector<Value>& all) {
        server->pages[listPage] = all;
        server->pages[noticePage] = Value::list();
        start();
        waitFor(accountPage);
        if (text(accountInput).empty()) type(accountInput, "hero");
        tap(changeServerButton);
        waitFor(serverPage);
    }
    // Expects a message with this text and closes it.
    void answerNotice(const std::string& text) {
        EXPECT_NE(Play::text(messageLabel).find(text), std::string::npos) << Play::text(messageLabel);
        tap(yesButton);
        EXPECT_FALSE(isShown(messageWindow));
    }
};

TEST_F(Login, TheTypedAccountIsFilledInAtTheNextStart) {
    start();
    waitFor(accountPage);
    tap(loginButton);
    answerNotice("请输入用户名");  // "enter a name"
    type(accountInput, "hero1");
    picture("login_account");
    tap(loginButton);
    until("the gate knows the account", [&] { return isAtGate("hero1"); });
    EXPECT_FALSE(isShown(loadingWindow));

    stop();
    start();
    waitFor(accountPage);
    EXPECT_EQ(text(accountInput), "hero1");

    // If the server doesn't answer, the player can cancel the login.
    server->held = {askForGate};
    tap(loginButton);
    seconds(2);
    press(Key::Escape);
    waitFor(accountPage, 1);
}

TEST_F(Login, EnteringAndLeavingTheGameFreesAllObjects) {
    start(Value::object({{"userid", "hero"}}));
    for (int time = 0, living = 0; time < 5; ++time) {
        waitFor(chooseCharacterWindow);
        tap(backToLoginButton);
        waitFor(accountPage);
        seconds(.5);
        if (time < 2) living = Owner::living;  // the first rounds create objects that are kept
        EXPECT_EQ(Owner::living, living);
        EXPECT_EQ(text(accountInput), "hero");
        tap(loginButton);
    }
}

TEST_F(Login, ThePlayerChoosesAServerFromTheList) {
    start();
    waitFor(accountPage);
    type(accountInput, "hero2");
    tap(changeServerButton);
    waitFor(noticeBoard);
    picture("login_notices");
    closeBoard();
    picture("login_server");
    tap(serverListButton);
    frames(2);
    picture("login_servers");
    tap(firstServer);
    EXPECT_FALSE(isShown(serverList));
    tap(enterServerButton);
    until("the gate knows the account", [&] { return isAtGate("hero2"); });
    EXPECT_EQ(GlobalVar::severObj.s("Name"), "演示二服");

    // The chosen server is saved without its "flag", the key of the login.
    for (const std::string& file : listFolder(folder + "/storage/settings"))
        EXPECT_EQ(readFile(folder + "/storage/settings/" + file).value().find("flag"), std::string::npos) << file;
}

TEST_F(Login, APlayerWhoReturnsFromAnotherServerFindsHisCharacter) {
    constexpr const char *createTitle = "创建角色", *chooseTitle = "选择角色";
    enterGame("hero");
    stop();
    start();
    waitFor(accountPage);
    tap(changeServerButton);
    waitFor(noticeBoard);
    closeBoard();

    // The player goes to another server, on which he has no character yet.
    tap(serverListButton);
    frames(2);
    tap(secondGroup);
    frames(2);
    tap(secondServer);
    tap(enterServerButton);
    waitFor(chooseCharacterWindow);
    EXPECT_EQ(text(characterTitleLabel), createTitle);

    // The player creates no character there. He goes back, and logs in to the server on which he has one.
    tap(backToLoginButton);
    waitFor(accountPage);
    seconds(.5);
    tap(loginButton);
    waitFor(chooseCharacterWindow);
    EXPECT_EQ(text(characterTitleLabel), chooseTitle);
}

TEST_F(Login, ThePlayerCanTryAgainWhenTheListOfServersDoesntLoad) {
    server->pages[listPage] = {};
    start();
    waitFor(accountPage);
    type(accountInput, "hero3");
    tap(changeServerButton);
    waitFor(messageWindow);
    answerNotice("无法获取服务器列表");  // "the list of servers can't be loaded"
    server->pages[listPage] = Value::list();
    tap(changeServerButton);
    waitFor(messageWindow);
    answerNotice("暂时没有开放的服务器");  // "no server is open"
    server->pages.clear();                 // the web service works again
    tap(changeServerButton);
    closeBoard();
    EXPECT_TRUE(isShown(enterServerButton));
}

TEST_F(Login, ALongListOfServersHasPagesWithTheNewestServersFirst) {
    // 25 servers. The account has been used on number 3 and, more often, on number 7.
    std::vector<Value> all;
    for (int i = 1; i <= 25; ++i) {
        const int timesUsed = i == 3 || i == 7 ? i : 0;
        all.push_back(listed(std::to_string(i) + "服", Value::object({{"open_time", i}, {"my_service", timesUsed}})));
    }
    std::ranges::reverse(all);
    fetchServers(all);
    EXPECT_EQ(text(serverNameLabel), "7服");  // "server 7"
    tap(serverListButton);
    frames(2);
    picture("login_many_servers");
    EXPECT_EQ(text(newestServerLabel), "25服");  // "server 25"
    EXPECT_EQ(text(secondServerLabel), "3服") << "the servers that the account has used come first, ordered by use";
    const char* groups[] = {"我的服务器", "25 - 36服", "13 - 24服", "1 - 12服"};
    for (int i = 0; i < 4; ++i) EXPECT_EQ(text("denglu3/list_zuo/item" + std::to_string(i) + "/lab_text"), groups[i]);
    tap(thirdGroup);
    EXPECT_EQ(text(firstServerLabel), "24服");  // "server 24"
    tap(secondServer);
    EXPECT_EQ(text(serverNameLabel), "23服");  // "server 23"
    tap(serverListButton);
    frames(2);
    EXPECT_EQ(text(secondServerLabel), "3服") << "the list shows the servers of the account again";
}

TEST_F(Login, AMessageSaysWhyAServerCantBeEntered) {
    // A server of another group, a full one, one in maintenance, and one that opens later. The list begins with the
    // newest server, which is the last one here.
    fetchServers({listed("旧", Value::object({{"open_time", 1}, {"typeName", "老区"}})),
                  listed("满", Value::object({{"open_time", 2}, {"server_statue", 2}})),
                  listed("修", Value::object({{"open_time", 3}, {"login_type", "false"}})),
                  listed("新", Value::object({{"open_time", 1607389500000.0}, {"server_statue", "1"}}))});
    tap(enterServerButton);
    answerNotice("将于 2020-12-08 09:05:00 开放");  // "opens at this time"
    tap(serverListButton);
    frames(2);
    const char* why[] = {"将于 2020-12-08 09:05:00 开放", "服务器当前维护中", "服务器已满"};
    for (int i = 0; i < 3; ++i) {
        tap("denglu3/list_you/item" + std::to_string(i));
        answerNotice(why[i]);
    }

    // After a while in the background the client returns to the first page, because the servers may be open by then.
    game->window.happen({Input::Background});
    drawnOnceIn = 60;  // computes one frame of sixty, which saves time
    seconds(1000);
    drawnOnceIn = 1;
    game->window.happen({Input::Foreground});
    waitFor(accountPage);
}

// A test server needs other files of the game, which the client loads at its next start.
TEST_F(Login, ATestServerIsEnteredAfterARestartOfTheClient) {
    const std::vector<Value> all{listed("一服", Value::object({{"open_time", 1}})),
                                 listed("测试", Value::object({{"open_time", 2}, {"isTest", true}}))};
    // The client has ended itself, and the player starts it again.
    auto restart = [&] {
        EXPECT_TRUE(Application::exiting);
        stop();
        Application::exiting = AIRUtils::isTest = false;
        fetchServers(all);
    };
    // Enters the selected server and returns to the page on which servers are chosen.
    auto enterAndReturn = [&] {
        tap(enterServerButton);
        waitFor(chooseCharacterWindow);
        tap(backToLoginButton);
        waitFor(accountPage);
        seconds(.5);
        tap(changeServerButton);
        waitFor(serverPage);
    };
    fetchServers(all);
    tap(enterServerButton);
    EXPECT_NE(text(messageLabel).find("请重启"), std::string::npos);  // "please restart"
    tap(yesButton);
    restart();
    enterAndReturn();

    // To enter a normal server after a test server, the client must be restarted, too.
    tap(serverListButton);
    frames(2);
    tap(secondServer);
    EXPECT_EQ(text(serverNameLabel), "一服");  // "server 1"
    tap(enterServerButton);
    tap(yesButton);
    restart();
    EXPECT_FALSE(AIRUtils::isTest);
}

TEST_F(Login, TheListHasTheServersOfTwoOperatorsForSomeVersionsOfTheClient) {
    // The number 33 in this file makes the client ask the web service twice: for the servers of operator 33, and for
    // the servers of another operator.
    writeFile(folder + "/storage/cache/assets/config/config.txt", R"({"pid": 33})");
    fetchServers({listed("一服")});
    tap(serverListButton);
    frames(2);
    EXPECT_TRUE(isShown(secondServer)) << "the web service lists a server for each operator";
}

TEST_F(Login, TheFilesOfAServerWithItsOwnDomainAreLoadedBeforeItIsEntered) {
    constexpr int32_t tooShort = 212357;  // a text that this server's files change
    expectLog("current domain,fenqu");    // "fenqu" is the domain of the second server
    fetchServers({listed("一服", Value::object({{"open_time", 2}})),
                  listed("分区", Value::object({{"open_time", 1}, {"d", "fenqu"}}))});
    tap(enterServerButton);
    waitFor(chooseCharacterWindow);
    EXPECT_NE(language(tooShort), "太短");  // "too short"
    writeFile(folder + "/storage/cache/fenqu/assets/config/error.dat", std::to_string(tooShort) + "=太短");

    // The player goes back and chooses the other server.
    tap(backToLoginButton);
    waitFor(accountPage);
    seconds(.5);
    tap(changeServerButton);
    waitFor(serverPage);
    tap(serverListButton);
    frames(2);
    tap(secondServer);
    tap(enterServerButton);
    until("the gate knows the account", [&] { return isAtGate("hero"); });
    waitFor(chooseCharacterWindow);
    EXPECT_EQ(language(tooShort), "太短");
    EXPECT_TRUE(readFile(folder + "/storage/settings/__domain.json"));
}

}  // namespace

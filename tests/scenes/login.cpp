#include "login/messages.h"
#include "Play.h"

#include "base/files.h"
#include "config/AIRUtils.h"
#include "config/GlobalVar.h"
#include "gamedata/ErrorUtil.h"
#include "log.h"
#include "platform/Application.h"

namespace {

constexpr const char* listPage = "phonetool/GetServerList.aspx";

struct Login : Play {
    ~Login() override { Application::exiting = AIRUtils::isTest = false; }

    bool isAtGate(const std::string& account) { return server->accounts[account].gate; }
    void closeBoard() {
        waitFor("gonggao");
        tap("gonggao/btn_close");
    }
    // As the web service lists it, with these fields besides.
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
    void fetchServers(const std::vector<Value>& all) {
        server->pages[listPage] = all;
        server->pages["phonetool/Notice.aspx"] = Value::list();
        start();
        waitFor("denglu1");
        if (text("denglu1/zhanghao").empty()) type("denglu1/zhanghao", "hero");
        tap("denglu1/btn_huanfu");
        waitFor("denglu2");
    }
    void answerNotice(const std::string& text) {
        EXPECT_NE(Play::text("xinxitishi/zt1").find(text), std::string::npos) << Play::text("xinxitishi/zt1");
        tap("xinxitishi/but_1");
        EXPECT_FALSE(isShown("xinxitishi"));
    }
};

TEST_F(Login, ATypedAccountIsThereAgainTheNextTime) {
    start();
    waitFor("denglu1");
    tap("denglu1/btn_denglu");
    answerNotice("请输入用户名");
    type("denglu1/zhanghao", "hero1");
    picture("login_account");
    tap("denglu1/btn_denglu");
    until("the gate knows the account", [&] { return isAtGate("hero1"); });
    EXPECT_FALSE(isShown("denglu"));

    stop();
    start();
    waitFor("denglu1");
    EXPECT_EQ(text("denglu1/zhanghao"), "hero1");

    server->held = {askForGate};
    tap("denglu1/btn_denglu");
    seconds(2);
    press(Key::Escape);
    waitFor("denglu1", 1);
}

TEST_F(Login, ComingAndGoingLeavesNothingBehind) {
    start(Value::object({{"userid", "hero"}}));
    for (int time = 0, living = 0; time < 5; ++time) {
        waitFor("chuangjue");
        tap("chuangjue/btn_fh");
        waitFor("denglu1");
        seconds(.5);
        if (time < 2) living = Owner::living;
        EXPECT_EQ(Owner::living, living);
        EXPECT_EQ(text("denglu1/zhanghao"), "hero");
        tap("denglu1/btn_denglu");
    }
}

TEST_F(Login, AServerIsChosenFromTheList) {
    start();
    waitFor("denglu1");
    type("denglu1/zhanghao", "hero2");
    tap("denglu1/btn_huanfu");
    waitFor("gonggao");
    picture("login_notices");
    closeBoard();
    picture("login_server");
    tap("denglu2/but_di");
    frames(2);
    picture("login_servers");
    tap("denglu3/list_you/item0");
    EXPECT_FALSE(isShown("denglu3"));
    tap("denglu2/clip_game");
    until("the gate knows the account", [&] { return isAtGate("hero2"); });
    EXPECT_EQ(GlobalVar::severObj.s("Name"), "演示二服");
    for (const std::string& file : listFolder(folder + "/storage/settings"))
        EXPECT_EQ(readFile(folder + "/storage/settings/" + file).value().find("flag"), std::string::npos) << file;
}

TEST_F(Login, WhoHasOnlyLookedAtAnotherServerFindsHisCharacter) {
    enterGame("hero");
    stop();
    start();
    waitFor("denglu1");
    tap("denglu1/btn_huanfu");
    waitFor("gonggao");
    closeBoard();
    tap("denglu2/but_di");
    frames(2);
    tap("denglu3/list_zuo/item1");
    frames(2);
    tap("denglu3/list_you/item1");
    tap("denglu2/clip_game");
    waitFor("chuangjue");
    EXPECT_EQ(text("chuangjue/lab_biaoti"), "创建角色");
    tap("chuangjue/btn_fh");
    waitFor("denglu1");
    seconds(.5);
    tap("denglu1/btn_denglu");
    waitFor("chuangjue");
    EXPECT_EQ(text("chuangjue/lab_biaoti"), "选择角色");
}

TEST_F(Login, AListThatDoesNotComeLeavesAWayOn) {
    server->pages[listPage] = {};
    start();
    waitFor("denglu1");
    type("denglu1/zhanghao", "hero3");
    tap("denglu1/btn_huanfu");
    waitFor("xinxitishi");
    answerNotice("无法获取服务器列表");
    server->pages[listPage] = Value::list();
    tap("denglu1/btn_huanfu");
    waitFor("xinxitishi");
    answerNotice("暂时没有开放的服务器");
    server->pages.clear();
    tap("denglu1/btn_huanfu");
    closeBoard();
    EXPECT_TRUE(isShown("denglu2/clip_game"));
}

TEST_F(Login, ManyServersStandInPagesWithTheNewestFirst) {
    std::vector<Value> all;
    for (int i = 1; i <= 25; ++i)
        all.push_back(listed(std::to_string(i) + "服",
                             Value::object({{"open_time", i}, {"my_service", i == 3 || i == 7 ? i : 0}})));
    std::ranges::reverse(all);
    fetchServers(all);
    EXPECT_EQ(text("denglu2/lab_fu"), "7服");
    tap("denglu2/but_di");
    frames(2);
    picture("login_many_servers");
    EXPECT_EQ(text("denglu3/btn_fu1/lab_text"), "25服");
    EXPECT_EQ(text("denglu3/list_you/item1/lab_text"), "3服") << "the account's own, the most used one first";
    const char* groups[] = {"我的服务器", "25 - 36服", "13 - 24服", "1 - 12服"};
    for (int i = 0; i < 4; ++i) EXPECT_EQ(text("denglu3/list_zuo/item" + std::to_string(i) + "/lab_text"), groups[i]);
    tap("denglu3/list_zuo/item2");
    EXPECT_EQ(text("denglu3/list_you/item0/lab_text"), "24服");
    tap("denglu3/list_you/item1");
    EXPECT_EQ(text("denglu2/lab_fu"), "23服");
    tap("denglu2/but_di");
    frames(2);
    EXPECT_EQ(text("denglu3/list_you/item1/lab_text"), "3服") << "it begins with his own ones again";
}

TEST_F(Login, AServerThatNobodyCanEnterSaysWhy) {
    fetchServers({listed("旧", Value::object({{"open_time", 1}, {"typeName", "老区"}})),
                  listed("满", Value::object({{"open_time", 2}, {"server_statue", 2}})),
                  listed("修", Value::object({{"open_time", 3}, {"login_type", "false"}})),
                  listed("新", Value::object({{"open_time", 1607389500000.0}, {"server_statue", "1"}}))});
    tap("denglu2/clip_game");
    answerNotice("将于 2020-12-08 09:05:00 开放");
    tap("denglu2/but_di");
    frames(2);
    const char* why[] = {"将于 2020-12-08 09:05:00 开放", "服务器当前维护中", "服务器已满"};
    for (int i = 0; i < 3; ++i) {
        tap("denglu3/list_you/item" + std::to_string(i));
        answerNotice(why[i]);
    }

    // It may be open by the time he looks again.
    game->window.happen({Input::Background});
    drawnOnceIn = 60;
    seconds(1000);
    drawnOnceIn = 1;
    game->window.happen({Input::Foreground});
    waitFor("denglu1");
}

// A test server has files of its own, which a new start of the program takes.
TEST_F(Login, TestServersAreEnteredAfterANewStart) {
    const std::vector<Value> all{listed("一服", Value::object({{"open_time", 1}})),
                                 listed("测试", Value::object({{"open_time", 2}, {"isTest", true}}))};
    auto restart = [&] {
        EXPECT_TRUE(Application::exiting);
        stop();
        Application::exiting = AIRUtils::isTest = false;
        fetchServers(all);
    };
    auto enter = [&] {
        tap("denglu2/clip_game");
        waitFor("chuangjue");
        tap("chuangjue/btn_fh");
        waitFor("denglu1");
        seconds(.5);
        tap("denglu1/btn_huanfu");
        waitFor("denglu2");
    };
    fetchServers(all);
    tap("denglu2/clip_game");
    EXPECT_NE(text("xinxitishi/zt1").find("请重启"), std::string::npos);
    tap("xinxitishi/but_1");
    restart();
    enter();

    tap("denglu2/but_di");
    frames(2);
    tap("denglu3/list_you/item1");
    EXPECT_EQ(text("denglu2/lab_fu"), "一服");
    tap("denglu2/clip_game");
    tap("xinxitishi/but_1");
    restart();
    EXPECT_FALSE(AIRUtils::isTest);
}

TEST_F(Login, OneOperatorShowsAlsoTheServersOfAnother) {
    writeFile(folder + "/storage/cache/assets/config/config.txt", R"({"pid": 33})");
    fetchServers({listed("一服")});
    tap("denglu2/but_di");
    frames(2);
    EXPECT_TRUE(isShown("denglu3/list_you/item1")) << "each is asked for its own";
}

TEST_F(Login, AServerWithFilesOfItsOwnIsEnteredAfterTheyAreLoaded) {
    constexpr int32_t tooShort = 212357;
    expectLog("current domain,fenqu");
    fetchServers({listed("一服", Value::object({{"open_time", 2}})),
                  listed("分区", Value::object({{"open_time", 1}, {"d", "fenqu"}}))});
    tap("denglu2/clip_game");
    waitFor("chuangjue");
    EXPECT_NE(language(tooShort), "太短");
    writeFile(folder + "/storage/cache/fenqu/assets/config/error.dat", std::to_string(tooShort) + "=太短");
    tap("chuangjue/btn_fh");
    waitFor("denglu1");
    seconds(.5);
    tap("denglu1/btn_huanfu");
    waitFor("denglu2");
    tap("denglu2/but_di");
    frames(2);
    tap("denglu3/list_you/item1");
    tap("denglu2/clip_game");
    until("the gate knows the account", [&] { return isAtGate("hero"); });
    waitFor("chuangjue");
    EXPECT_EQ(language(tooShort), "太短");
    EXPECT_TRUE(readFile(folder + "/storage/settings/__domain.json"));
}

}  // namespace

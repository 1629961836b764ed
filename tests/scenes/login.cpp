#include "Play.h"

#include "app/GlobalVar.h"
#include "base/files.h"

namespace {

constexpr const char* listPage = "phonetool/GetServerList.aspx";

struct Login : Play {
    bool isAtGate(const std::string& account) { return server->accounts[account].gate; }
    void closeNotices() {
        waitFor("gonggao");
        tap("gonggao/btn_close");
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
}

TEST_F(Login, AServerIsChosenFromTheList) {
    start();
    waitFor("denglu1");
    type("denglu1/zhanghao", "hero2");
    tap("denglu1/btn_huanfu");
    waitFor("gonggao");
    picture("login_notices");
    closeNotices();
    picture("login_server");
    tap("denglu2/but_di");
    frames(2);
    picture("login_servers");
    tap("denglu3/list_you/item0");
    EXPECT_FALSE(isShown("denglu3"));
    tap("denglu2/clip_game");
    until("the gate knows the account", [&] { return isAtGate("hero2"); });
    EXPECT_EQ(GlobalVar::severObj.s("Name"), "演示一服");
    for (const std::string& file : listFolder(folder + "/storage/settings"))
        EXPECT_EQ(readFile(folder + "/storage/settings/" + file).value().find("flag"), std::string::npos) << file;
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
    closeNotices();
    EXPECT_TRUE(isShown("denglu2/clip_game"));
}

}  // namespace

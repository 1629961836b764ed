#include "config/GlobalVar.h"
#include "login/events.h"
#include "login/messages.h"
#include "Play.h"

namespace {

struct Roles : Play {
    void logIn(const Value& more = {}) {
        Value parameters = Value::object({{"userid", "test1"}});
        for (const auto& field : more.fields()) parameters.set(field.name(), field.value);
        stop();
        start(parameters);
        waitFor("chuangjue");
        seconds(.5);
    }
    void name(const std::string& text) { type("chuangjue/lab_mingzi", text); }
    void isRefused(const std::string& why) {
        tap("chuangjue/btn_jr");
        until(
            "it says " + why, [&] { return isShown("chuangjue/lab_sm") && text("chuangjue/lab_sm") == why; }, 1);
    }
    const demo::Role* played() { return server->accounts["test1"].gate->role.get(); }
    void enter() {
        tap("chuangjue/btn_jr");
        waitForEnd("chuangjue");
    }
};

TEST_F(Roles, ANewPlayerMakesACharacterAndFindsItAgain) {
    logIn();
    picture("role_new");
    name("云中鹤");
    tap("chuangjue/view_1/btn_nv");
    tap("chuangjue/view_1/btn_fa");
    enter();
    ASSERT_TRUE(played());
    EXPECT_EQ(played()->record.nickname, "云中鹤");
    EXPECT_EQ(played()->record.gender * 10 + played()->record.faction, 22);

    logIn();
    picture("role_one");
    EXPECT_EQ(text("chuangjue/lab_1"), "云中鹤");
    tap("chuangjue/btn_cj");
    tap("chuangjue/btn_fh");
    EXPECT_TRUE(isShown("chuangjue/btn_cj")) << "the way back from the form leads to the characters";
    tap("chuangjue/btn_cj");
    seconds(1);
    enter();

    logIn(Value::object({{"width", 1600}}));
    picture("role_two");
    EXPECT_FALSE(isShown("chuangjue/btn_cj"));
    tap("chuangjue/namedi1");
    enter();
    EXPECT_EQ(played()->record.nickname, "云中鹤");

    GlobalVar::returnRole = true;
    SendEvent(Events::restGame);
    waitFor("chuangjue");
}

TEST_F(Roles, NamesAreRefusedWithAWordAndAnotherTryIsPossible) {
    server->accounts.createRole(server->accounts["other"], {"云中鹤", 1, 1});
    logIn();
    struct {
        const char *name, *why;
    } cases[] = {
        {"", "名字至少需要2个字"},          {"云", "名字至少需要2个字"},        {"云_鹤", "名字不能包含特殊字符"},
        {"云。鹤", "名字不能包含特殊字符"}, {"开外挂", "名字不能包含特殊字符"}, {"云中鹤", "该用户名已经被注册"},
    };
    for (const auto& [typed, why] : cases) {
        name(typed);
        isRefused(why);
        EXPECT_NE(text("chuangjue/lab_mingzi"), typed) << "there is a proposal instead";
    }
    seconds(1);
    name("云中鹤");
    tapTwice("chuangjue/btn_jr");
    seconds(1);
    EXPECT_FALSE(played()) << "he hasn't read the next proposal yet";
    EXPECT_NE(text("chuangjue/lab_mingzi"), "云中鹤");
    server->refused[makeRole] = -1102;
    name("风清扬");
    isRefused("角色列表已满");
    EXPECT_EQ(text("chuangjue/lab_mingzi"), "风清扬");
}

TEST_F(Roles, ANewCharacterThatCannotEnterYetIsThereToTryAgain) {
    server->refused[ownRecordCame] = -1;
    logIn();
    name("风清扬");
    isRefused("操作失败");
    EXPECT_EQ(text("chuangjue/lab_1"), "风清扬");
    tap("chuangjue/btn_cj");
    EXPECT_NE(text("chuangjue/lab_mingzi"), "风清扬") << "that one is taken";
}

TEST_F(Roles, WhoIsRefusedTriesAgainWithTheSameOne) {
    for (const char* name : {"云中鹤", "风清扬"}) server->accounts.createRole(server->accounts["test1"], {name, 1, 1});
    logIn();
    tap("chuangjue/namedi1");
    server->refused[ownRecordCame] = -1;
    isRefused("操作失败");
    server->refused.clear();
    seconds(1);
    enter();
    EXPECT_EQ(played()->record.nickname, "云中鹤");
}

}  // namespace

#include "platform/ChannelSdk.h"

#include "base/files.h"
#include "base/Log.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/UserData.h"
#include "platform/Application.h"
#include "Play.h"

#include <filesystem>

namespace {

std::vector<std::string> asked;

// The game as a channel sells it: with its module, which has the accounts.
struct Channel : Play {
    Channel() {
        ChannelSdk::asked = [](const Value& action) { asked.push_back(action.s("action")); };
    }
    ~Channel() override {
        ChannelSdk::answers = usual;
        ChannelSdk::delay = 0;
        ChannelSdk::asked = nullptr;
        Application::modules.clear();
        asked.clear();
        GlobalConfig::isHasFlaot = false;
    }
    void logIn() {
        start();
        Application::modules = {"channel"};
        waitFor("denglu");
    }
    void chooseServer() {
        waitFor("gonggao");
        tap("gonggao/btn_close");
        tap("denglu2/clip_game");
        waitFor("chuangjue");
    }
    const Value usual = ChannelSdk::answers;
};

TEST_F(Channel, ItsAccountEntersAndComesBackToTheLogin) {
    logIn();
    chooseServer();
    EXPECT_TRUE(server->accounts["demo"].gate);
    EXPECT_EQ(ServerConfig::cm, 1);
    game->window.happen({.kind = Input::Opened, .text = "demo://gift"});
    frames(2);
    EXPECT_EQ(asked.back(), "handleOpenURL");
    asked.clear();
    tap("chuangjue/btn_fh");
    waitFor("denglu");
    chooseServer();
    EXPECT_EQ(asked, (std::vector<std::string>{"pay_function_logout", "pay_function_init", "pay_function_args",
                                               "pay_function_login"}));
}

TEST_F(Channel, EachCharacterOfWhoHasGivenHisNameGetsTheAward) {
    ChannelSdk::answers.set(
        "PAY_RenZheng",
        Value::object({{"code", "1"}, {"user_type", 1}, {"gift_qualification", 1}, {"anti_addiction", 1}}));
    logIn();
    chooseServer();
    tap("chuangjue/btn_jr");
    until("he has it", [] { return hasSession() && session<UserData>().fangAwardState == 1; });
}

TEST_F(Channel, TheBackKeyOfThePhoneAsksBeforeItEndsTheGame) {
    logIn();
    chooseServer();
    press(Key::Back);
    press(Key::Back);
    waitFor("Malert");
    picture("channel_leaves");
    tap("Malert/取消");
    waitForEnd("Malert");
    EXPECT_FALSE(Application::exiting);
    press(Key::Back);
    waitFor("Malert");
    tap("Malert/确定");
    frames(2);
    EXPECT_TRUE(std::exchange(Application::exiting, false));
}

TEST_F(Channel, WithAnAccountWindowOfItsOwnOneGoesBackToTheServers) {
    ChannelSdk::answers.set("PayInit", Value::object({{"code", "1"}, {"hasFloat", true}}));
    logIn();
    chooseServer();
    asked.clear();
    tap("chuangjue/btn_fh");
    chooseServer();
    EXPECT_TRUE(asked.empty());
    EXPECT_EQ(ServerConfig::cm, 1) << "nobody asks for his real name again";
}

TEST_F(Channel, WhateverItAnswersThereIsAWayOn) {
    server->pages["phonetool/token.aspx"] = Value::object({{"code", 7}});
    logIn();
    waitFor("xinxitishi");
    picture("channel_refused");
    tap("xinxitishi/but_1");
    seconds(1);  // two quick taps would count as one
    server->pages.clear();

    for (const char* code : {"0", ""}) {  // it refuses the player, or says nothing at all
        asked.clear();
        ChannelSdk::answers.set("PayLogin", *code ? Value::object({{"code", code}}) : Value());
        tap("denglu/btn_denglu");
        seconds(1);
        EXPECT_EQ(asked.size(), 3u);
    }
    ChannelSdk::answers = usual;
    ChannelSdk::delay = 3000;
    tap("denglu/btn_denglu");
    chooseServer();
}

TEST_F(Channel, TokensAndKeysAreNeitherLoggedNorKept) {
    static std::string logged;
    static auto before = Log::send;
    Log::send = [](Log::Severity severity, const std::string& line) {
        logged += line;
        before(severity, line);
    };
    Value login = usual["PayLogin"];
    login.set("token", "hidden-token");
    ChannelSdk::answers.set("PayLogin", login);
    server->pages["phonetool/GetServerList.aspx"] =
        std::vector<Value>{Value::object({{"Name", "一服"},
                                          {"server", "127.0.0.1"},
                                          {"port", server->port(demo::Door::Login)},
                                          {"flag", "hidden-key"},
                                          {"res", "http://127.0.0.1:" + server->ports().s("web") + "/"}})};
    logIn();
    chooseServer();
    Log::send = before;
    EXPECT_EQ(ServerConfig::flag, "hidden-key");
    EXPECT_EQ(logged.find("hidden"), std::string::npos) << logged;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder + "/storage"))
        EXPECT_EQ(readFile(entry.path()).value_or("").find("hidden-"), std::string::npos) << entry.path();
}

}  // namespace
